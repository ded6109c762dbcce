/*
 * Runs a simulated station through a long plan of faults and power cuts, then checks what it
 * measured, reported and sent. A parent process starts the station as a child, waits until the
 * child kills itself at the next planned cut, adds the dark time to darkness.txt and starts it
 * again from there. Once the plan's end is reached, another child compares the stored results with
 * the plan. The processes share a folder, a mapped file holding the last known time, and a seed
 * from which each draws the same plan, so the variables must stay the same for the whole year.
 */
#include "ABL_AppSystemInfo.h"
#include "FWT_Office.h"
#include "FWT_StationProgram.h"
#include "ODM_DbOPTInstrumentSetup.h"
#include "OS_Clock.h"
#include "OS_EventLoop.h"
#include "SIM_World.h"
#include "TPI_InstrumentSetup.h"
#include "TPI_Sensor.h"
#include "TST_ManualClock.h"
#include "TST_TempFolder.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cmath>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <random>
#include <thread>
#include <utility>

// A station that nobody visits, for a year in which everything goes wrong that can. It takes half an hour, so it is
// started by hand, in release and best on a RAM disk:
//
//   FARWATCH_YEAR_FOLDER=/dev/shm/year bin/FarwatchPartsTests --gtest_also_run_disabled_tests
//       --gtest_filter=FarwatchYear.DISABLED_NobodyTouchesAKey
//
// FARWATCH_YEAR_SEED draws another year, _DAYS a shorter one, _CUTS says how often a year the power goes, _NOISE by how
// many seconds of arc directions differ. In the folder, which has to exist, figures.txt follows memory and time;
// started again with it, the year goes on.

namespace {

// The parent sets this for each start: the second of the year at which the station wakes. 0 stands
// for the very first start, which also makes the job.
constexpr const char* BEGIN_VARIABLE = "FARWATCH_YEAR_BEGIN";
constexpr const char* DAYS_VARIABLE = "FARWATCH_YEAR_DAYS";
constexpr const char* CUTS_VARIABLE = "FARWATCH_YEAR_CUTS";
constexpr const char* NOISE_VARIABLE = "FARWATCH_YEAR_NOISE";
constexpr const char* SEED_VARIABLE = "FARWATCH_YEAR_SEED";
constexpr const char* FOLDER_VARIABLE = "FARWATCH_YEAR_FOLDER";

constexpr int LOWEST_CHARGE = 3;  // percent

// The order matters: GetTruth scales the drift by the index, so W1 only sinks while W5 moves the
// most.
const std::vector<PlacedT> WALL = {{"W1", 1050.0, 2000.0, 101.5},
                                   {"W2", 1048.0, 2020.0, 104.0},
                                   {"W3", 1045.0, 1980.0, 98.0},
                                   {"W4", 1040.0, 2035.0, 101.0},
                                   {"W5", 1052.0, 1970.0, 107.0}};
// These stay where they are for the whole year, so they are placed once per start and only hidden
// or shown afterwards.
const std::vector<PlacedT> GROUND = {{"F1", 960.0, 2030.0, 104.0},
                                     {"F2", 1010.0, 2060.0, 99.0},
                                     {"F3", 985.0, 1945.0, 101.0},
                                     {"F4", 955.0, 1990.0, 97.0}};

// In radians. At 50 m, about the distance of the wall, this is a quarter of a millimetre across
// the line of sight.
constexpr double ONE_SECOND = 4.85e-6;  // of arc
constexpr double DISTANCE_NOISE = 0.0005;

enum FaultT {
    FA_HiddenPrism,   // one of the wall
    FA_HiddenTarget,  // one of the firm ground
    FA_Tilt,
    FA_Away,  // the instrument, or its cable
    FA_Battery,
    FA_CardFull,
    FA_CardOut,  // or not readable yet
    FA_LineCut,
    FA_ServiceRefuses,
    FA_ServiceAnswersHalf,
    FA_ServiceSilent,
};
struct FaultKindT {
    FaultT m_kind;
    int m_iTimesAYear;
    int m_iLongest;  ///< seconds
};
// The draws follow this order, so adding, removing or moving an entry gives another year for the
// same seed, though the power cuts, which are drawn before, stay the same. A kind may stand here
// twice, as rare long faults beside frequent short ones.
constexpr FaultKindT FAULTS[] = {
    {FA_HiddenPrism, 80, 2 * DAY},
    {FA_HiddenTarget, 30, DAY},
    {FA_Tilt, 15, 6 * HOUR},
    {FA_Away, 60, DAY},
    {FA_Battery, 12, DAY},
    {FA_CardFull, 8, 12 * HOUR},
    {FA_CardOut, 12, 6 * HOUR},
    {FA_LineCut, 25, 5 * DAY},
    {FA_ServiceRefuses, 15, 5 * DAY},
    {FA_ServiceAnswersHalf, 12, DAY},
    {FA_ServiceSilent, 12, 2 * HOUR},
    {FA_ServiceSilent, 1, 4 * DAY},  // each round waits for an answer in real time
};

// A prism is drawn for every kind of fault, but it counts only for the two kinds that hide one.
struct HappeningT : SpanT {
    FaultT m_kind;
    const char* m_szPrism;
};

// A lasting jump of the station, which adds to those before it.
struct SettlingT {
    int m_iWhen;
    double m_dEast, m_dNorth, m_dHeight, m_dTurn;
};

/// All that will happen, drawn from one number.
struct PlanC {
    int m_iEnd = GetVariable(DAYS_VARIABLE, 365) * DAY;
    std::vector<int> m_cuts;
    std::vector<HappeningT> m_faults;
    std::vector<SettlingT> m_settlings;
    std::vector<int> m_changes;

    PlanC()
    {
        // The same seed has to give the same plan in every process, because the station, the
        // results and the parent each draw it anew. The distribution's algorithm is left to the
        // standard library, so another library may draw another year.
        std::mt19937 random(static_cast<unsigned>(GetVariable(SEED_VARIABLE, 1)));
        const auto draw = [&random](int from, int to) { return std::uniform_int_distribution(from, to)(random); };
        // Rounds up, so that a short plan still gets each kind of fault: 80 times a year makes 7
        // in 30 days, and once a year still makes 1 in a single day.
        const auto scale = [this](int timesAYear) { return (timesAYear * (m_iEnd / DAY) + 364) / 365; };
        for (int i = 0; i < scale(GetVariable(CUTS_VARIABLE, 200)); ++i) {
            m_cuts.push_back(draw(HOUR, m_iEnd - HOUR));
        }
        std::ranges::sort(m_cuts);
        // The end is the last cut. It is later than all that were drawn, so the list stays sorted,
        // and every start before the end finds a cut after it.
        m_cuts.push_back(m_iEnd);
        for (const FaultKindT& kind : FAULTS) {
            for (int i = 0; i < scale(kind.m_iTimesAYear); ++i) {
                const int from = draw(HOUR, m_iEnd);
                const auto& prisms = kind.m_kind == FA_HiddenTarget ? GROUND : WALL;
                const auto prism = static_cast<std::size_t>(draw(0, static_cast<int>(prisms.size()) - 1));
                // All is well in the end, so that what had to wait gets through.
                const int to = std::min(from + draw(60, kind.m_iLongest), m_iEnd - 6 * HOUR);
                // A fault drawn into the last six hours becomes empty instead of running
                // backwards. With an end at 31536000, one from 31530000 gets 31514400 as both its
                // start and its end, and Holds is then true for no second.
                m_faults.push_back({{std::min(from, to), to}, kind.m_kind, prisms[prism].m_szName});
                m_changes.insert(m_changes.end(), {m_faults.back().m_iFrom, m_faults.back().m_iTo});
            }
        }
        const auto shift = [&draw](double most) { return most * draw(-100, 100) / 100.0; };
        for (int i = 0; i < scale(60); ++i) {
            // The braces evaluate their elements from left to right, which keeps the order of the
            // draws fixed; arguments of a function call would not.
            m_settlings.push_back({draw(HOUR, m_iEnd), shift(0.003), shift(0.003), shift(0.002), shift(1e-4)});
            m_changes.push_back(m_settlings.back().m_iWhen);
        }
        std::ranges::sort(m_changes);
    }

    // Faults of one kind may overlap; it is on as long as one of them holds. Without a prism, any
    // fault of the kind counts.
    bool IsOn(FaultT kind, int second, const std::string& prism = {}) const
    {
        return std::ranges::any_of(m_faults, [&](const HappeningT& fault) {
            return fault.m_kind == kind && fault.Holds(second) && (prism.empty() || prism == fault.m_szPrism);
        });
    }
    int GetNextChange(int second) const
    {
        // Strictly later than the given second, or Change would start its timer with no delay
        // again and again. The limit of a day also keeps the delay in milliseconds within an int,
        // which ends at about 24 days.
        const auto next = std::ranges::upper_bound(m_changes, second);
        return std::min(next == m_changes.end() ? second + DAY : *next, second + DAY);
    }
    SettlingT GetSettled(int second) const
    {
        // Adds up everything since the beginning, so a station that starts in the middle of the
        // year stands where the one before it stood.
        SettlingT settled{second, 0.0, 0.0, 0.0, 0.0};
        for (const SettlingT& one : m_settlings) {
            if (one.m_iWhen <= second) {
                settled.m_dEast += one.m_dEast;
                settled.m_dNorth += one.m_dNorth;
                settled.m_dHeight += one.m_dHeight;
                settled.m_dTurn += one.m_dTurn;
            }
        }
        return settled;
    }
};

/// Where a prism of the wall is by then: each has its own way, some centimetres a year.
PlacedT GetTruth(std::size_t prism, double second)
{
    // Linear in time, which lets Change move a prism evenly between two changes and still match
    // this. After a year W5, with index 4, is 60 mm further east, 40 mm further south and 20 mm
    // lower.
    const double years = second / (365.0 * DAY);
    PlacedT place = WALL[prism];
    place.m_dEasting += 0.015 * static_cast<double>(prism) * years;
    place.m_dNorthing -= 0.010 * static_cast<double>(prism) * years;
    place.m_dHeight -= 0.020 * years;
    return place;
}

/// Outlives the station: what time it was when the power went.
struct BlackBoxT {
    // In microseconds, written in each turn of the event loop; the parent reads it after the kill
    // to learn when the darkness began.
    std::atomic<long long> m_iUtc;
    std::atomic<long long> m_iTurns;  ///< of the event loop
};

BlackBoxT& OpenBlackBox(const std::string& root)
{
    const int file = open((root + "/blackbox").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    // A new file is filled with zeros. One that already has this size keeps its contents, so the
    // turns are counted on across the restarts.
    static_cast<void>(!ftruncate(file, sizeof(BlackBoxT)));
    // Shared, so the parent sees what the child writes, and the last values outlive a SIGKILL
    // because the pages belong to the file and not to the process. The mapping also stays valid
    // after the file is closed.
    void* const memory = mmap(nullptr, sizeof(BlackBoxT), PROT_READ | PROT_WRITE, MAP_SHARED, file, 0);
    close(file);
    return *static_cast<BlackBoxT*>(memory);
}

// Applies the plan to everything around the station: prisms, instrument, battery, card, line and
// service. The clock has to be set before one is made, since the constructor already asks for the
// time, and the object must live as long as the event loop, whose timer calls back into it.
class SiteC {
public:
    SiteC(const PlanC& plan, const std::string& folder)
        : m_plan(plan), m_office(folder + "/office.txt"), m_service(folder)
    {
        SIM::WorldC& world = SIM::WorldC::Get();
        world.Reset();
        world.SetTimes(2.0, 0.5, 3.0);
        // Seeded with the time of the start, so the noise differs from one start to the next, yet
        // is the same when the year is run again with the same cuts.
        world.SetNoise(ONE_SECOND * GetVariable(NOISE_VARIABLE, 1), DISTANCE_NOISE, static_cast<unsigned>(GetNow()));
        for (const PlacedT& target : GROUND) {
            world.PlacePrism(target.m_szName, target.m_dEasting, target.m_dNorthing, target.m_dHeight);
        }
        // Brings the site into its present state before the application opens, and starts the
        // chain of timers.
        Change();
    }

    static int GetNow() { return static_cast<int>(OS::ClockC::Get().GetUtc() / 1'000'000 - BEGIN); }

    /// In each turn of the event loop.
    void Serve()
    {
        m_office.Serve();
        TPI::Sensor()->StopRunning();  // nobody looks at the angles, which are read ten times a second for the screen
    }

private:
    // Sets the whole state from the plan instead of switching single faults on and off, so it is
    // right at whatever second the station starts. At its end it starts the timer for the next
    // change.
    void Change()
    {
        const int now = GetNow();
        const int next = m_plan.GetNextChange(now);
        SIM::WorldC& world = SIM::WorldC::Get();
        const SettlingT settled = m_plan.GetSettled(now);
        world.PlaceStation(1000.0 + settled.m_dEast, 2000.0 + settled.m_dNorth, 100.0 + settled.m_dHeight, 1.5,
                           settled.m_dTurn);
        for (std::size_t i = 0; i < WALL.size(); ++i) {
            const PlacedT from = GetTruth(i, now);
            const PlacedT to = GetTruth(i, next);
            world.PlacePrism(from.m_szName, from.m_dEasting, from.m_dNorthing, from.m_dHeight);
            // The target is the true place at the next change, reached in exactly the time until
            // then, so the prism is also where GetTruth says in between.
            world.MovePrism(to.m_szName, to.m_dEasting, to.m_dNorthing, to.m_dHeight, next - now);
            world.HidePrism(from.m_szName, m_plan.IsOn(FA_HiddenPrism, now, from.m_szName));
        }
        for (const PlacedT& target : GROUND) {
            world.HidePrism(target.m_szName, m_plan.IsOn(FA_HiddenTarget, now, target.m_szName));
        }
        constexpr double tilted = 0.002;
        constexpr int charged = 100;
        world.SetTilt(m_plan.IsOn(FA_Tilt, now) ? tilted : 0.0, 0.0);
        world.Connect(SIM::SE_Opt, !m_plan.IsOn(FA_Away, now));
        world.SetBattery(m_plan.IsOn(FA_Battery, now) ? LOWEST_CHARGE : charged);
        FillCard(m_plan.IsOn(FA_CardFull, now));
        InsertCard(!m_plan.IsOn(FA_CardOut, now));
        m_office.SetCut(m_plan.IsOn(FA_LineCut, now));
        m_office.TakeEvents();  // they are in its log
        // When faults of the service overlap, silence goes before refusal, and refusal before half
        // an answer.
        m_service.SetMood(m_plan.IsOn(FA_ServiceSilent, now)        ? ServiceC::SM_Silent
                          : m_plan.IsOn(FA_ServiceRefuses, now)     ? ServiceC::SM_Refuses
                          : m_plan.IsOn(FA_ServiceAnswersHalf, now) ? ServiceC::SM_AnswersHalf
                                                                    : ServiceC::SM_Well);
        OS::EventLoopC::Get().StartTimer((next - now) * 1000, 0, [this] { Change(); });
    }

    const PlanC& m_plan;
    OfficeC m_office;
    ServiceC m_service;
};

/// An instrument keeps its setup without power.
void TakeUpSetup()
{
    ODM::DbOPTInstrumentSetupRefC last;
    // Goes through all stored setups to keep the last one. There is none at the very first start,
    // when the instrument has to be set up from scratch.
    for (auto setup = ODM::DbOPTInstrumentSetupExtentC(ABL::GetMeasurementJob()).Query(); !setup.IsAtEnd();
         setup.Next()) {
        last = setup.Get();
    }
    if (last.IsNull()) {
        SIM::WorldC::Get().SetUpStation("S1");
    } else {
        TPI::InstrumentSetupC(last->GetSetupData()).PutInForce();  // it may be away
    }
}

/// Once the card can be read, as the program that applications are started with does it.
void OpenStationAgain()
{
    // While the card is out there is no job, so this looks again every second. The setup is put in
    // force before the application opens, because nobody is there to do it afterwards.
    if (ABL::GetMeasurementJob() == nullptr) {
        OS::EventLoopC::Get().StartTimer(1000, 0, OpenStationAgain);
    } else {
        TakeUpSetup();
        OpenStation(false);
    }
}

/// Day, seconds of the computer, turns of the event loop, kilobytes in memory, open files, megabytes of the job's
/// folder.
void NoteFigures(const std::string& root, const BlackBoxT& box)
{
    namespace fs = std::filesystem;
    // Set at the first call, so the seconds count from the first line that this process writes,
    // not from its start.
    static const auto start = std::chrono::steady_clock::now();
    const std::chrono::duration<double> elapsed = std::chrono::steady_clock::now() - start;
    long size = 0;
    long resident = 0;
    // Both numbers are in pages, the second being those in memory; the factor 4 below takes a page
    // as 4 kilobytes. The process id goes in front of the other figures and tells one start from
    // the next.
    std::ifstream("/proc/self/statm") >> size >> resident;
    std::uintmax_t bytes = 0;
    for (const auto& entry : fs::recursive_directory_iterator(root)) {
        bytes += entry.is_regular_file() ? entry.file_size() : 0;
    }
    std::ofstream(root + "/figures.txt", std::ios::app)
        << getpid() << " " << SiteC::GetNow() / DAY << " " << elapsed.count() << " " << box.m_iTurns << " "
        << resident * 4 << " " << std::distance(fs::directory_iterator("/proc/self/fd"), {}) << " " << bytes / 1'000'000
        << "\n";
}

/// From one start of the controller to the next power cut, which comes somewhere in the work that is due then.
void RunStation(int from)
{
    const PlanC plan;
    // The first cut strictly after the start; those that fell into the darkness before it are
    // skipped. The start must lie before the end of the plan, or there would be no such cut.
    const int to = *std::ranges::upper_bound(plan.m_cuts, from);
    const std::string root = std::getenv(ROOT_VARIABLE);
    UseRoot(root);
    setenv("XDG_STATE_HOME", root.c_str(), 1);
    BlackBoxT& box = OpenBlackBox(root);
    const TST::ManualClockC clock((BEGIN + from) * 1'000'000);
    SiteC site(plan, root);
    // A start at a second divisible by five finds the card not readable for the first 20 seconds,
    // then as the plan has it. This exercises the waiting in OpenStationAgain.
    if (from % 5 == 0) {
        InsertCard(false);
        constexpr int late = 20'000;
        OS::EventLoopC::Get().StartTimer(late, 0, [&plan] { InsertCard(!plan.IsOn(FA_CardOut, SiteC::GetNow())); });
    }
    const auto figures = [&] { NoteFigures(root, box); };
    OS::EventLoopC::Get().StartTimer(HOUR * 1000, DAY * 1000, figures);
    bool isCutDue = false;
    // Kills from a thread of its own after up to 30 ms of real time, so the power goes in the
    // middle of whatever the loop is doing then. The delay follows from the time of the cut: 5000
    // * 7919 % 30000 gives 25000 microseconds. SIGKILL can't be caught, so nothing is flushed or
    // tidied up.
    const auto cut = [&isCutDue, to] {
        isCutDue = true;
        std::thread([to] {
            constexpr int mostMicroseconds = 30'000;
            std::this_thread::sleep_for(std::chrono::microseconds(to * 7919LL % mostMicroseconds));
            kill(getpid(), SIGKILL);
        }).detach();
    };
    if (from == 0) {
        MakeJobWithSets(WALL, GROUND);
        TakeUpSetup();
        OpenStation(true);
    } else {
        OpenStationAgain();
    }
    // The condition never becomes true: the process ends by the kill or, once a check has failed,
    // by _exit with 1, which the parent can tell from a power cut.
    OS::EventLoopC::Get().RunUntil([&] {
        box.m_iUtc = OS::ClockC::Get().GetUtc();
        ++box.m_iTurns;
        site.Serve();
        if (!isCutDue && SiteC::GetNow() >= to) {
            cut();
        }
        if (testing::Test::HasFailure()) {
            _exit(1);
        }
        return false;
    });
}

/// In seconds since the start of the station.
std::vector<SpanT> ReadDarkness(const std::string& root)
{
    std::vector<SpanT> spans;
    std::ifstream file(root + "/darkness.txt");
    // A missing file gives an empty list, which means that the year has not begun; reading stops
    // at a line without both numbers.
    for (SpanT span{}; file >> span.m_iFrom >> span.m_iTo;) {
        spans.push_back(span);
    }
    return spans;
}

// The part of the time between from and to without power. With darkness from 100 to 130 and from
// 500 to 530, the time from 120 to 510 has 10 + 10 = 20 dark seconds.
double GetDarkness(const std::vector<SpanT>& darkness, double from, double to)
{
    double dark = 0.0;
    for (const SpanT& span : darkness) {
        dark += std::max(0.0, std::min<double>(to, span.m_iTo) - std::max<double>(from, span.m_iFrom));
    }
    return dark;
}

/// When a prism could be measured, but for the darkness itself. What waits for room on the card is lost with the power.
std::vector<SpanT> GetPossible(const PlanC& plan, const std::string& prism, const std::vector<SpanT>& darkness)
{
    std::vector<SpanT> impossible;
    for (const HappeningT& fault : plan.m_faults) {
        // These excuse missing measurements for as long as they last. Faults of the line, the
        // service, the battery or the firm ground excuse nothing, so the station has to go on
        // measuring through them.
        if (fault.m_kind == FA_Tilt || fault.m_kind == FA_Away ||
            (fault.m_kind == FA_HiddenPrism && prism == fault.m_szPrism)) {
            impossible.push_back(fault);
        }
        for (const SpanT& dark : darkness) {
            // If the card is full from 1000 to 5000 and the power goes at 3000, what was measured
            // from 1000 to 3000 is lost. Without a cut during the fault, nothing may be missing.
            if (fault.m_kind == FA_CardFull && fault.Holds(dark.m_iFrom)) {
                impossible.push_back({fault.m_iFrom, dark.m_iFrom});
            }
            if (fault.m_kind == FA_CardOut && fault.Holds(dark.m_iFrom)) {
                impossible.push_back(fault);
            }
            // A station that wakes without its card can't open the job until the card is back.
            if (fault.m_kind == FA_CardOut && fault.Holds(dark.m_iTo)) {
                impossible.push_back({dark.m_iFrom, fault.m_iTo});
            }
        }
    }
    std::ranges::sort(impossible, {}, &SpanT::m_iFrom);
    std::vector<SpanT> possible;
    int from = 0;
    for (const SpanT& span : impossible) {
        if (span.m_iFrom > from) {
            possible.push_back({from, span.m_iFrom});
        }
        // The maximum matters when a short span lies within a longer one: 100 to 300, 200 to 250
        // and 400 to 500 leave 0 to 100, 300 to 400 and 500 to the end.
        from = std::max(from, span.m_iTo);
    }
    if (from < plan.m_iEnd) {
        possible.push_back({from, plan.m_iEnd});
    }
    return possible;
}

/// Where longer than an interval passed without one of these times, though it was possible.
std::vector<std::string> FindGaps(const std::vector<double>& seconds, const std::vector<SpanT>& possible,
                                  const std::vector<SpanT>& darkness)
{
    constexpr double longest = INTERVAL + 240.0;  // a station setup comes in between, and what is hidden takes time
    std::vector<std::string> gaps;
    auto next = seconds.begin();
    for (const SpanT& span : possible) {
        // The edges of a span count like measurements, so a silence at its beginning or end is
        // found too. In a span from 0 to 3000 with times at 500 and 1500 and no darkness, the gaps
        // are 500 to 1500 and 1500 to 3000, as both exceed 840 seconds.
        double last = span.m_iFrom;
        const auto check = [&](double second) {
            if (second - last - GetDarkness(darkness, last, second) > longest) {
                // The results test takes the two numbers out of this text again, so the separator
                // has to stay the same there.
                gaps.push_back(std::to_string(last) + " to " + std::to_string(second));
            }
            last = second;
        };
        // Goes on from where the span before ended, which needs both the times and the spans in
        // ascending order.
        next = std::lower_bound(next, seconds.end(), span.m_iFrom);
        for (; next != seconds.end() && *next < span.m_iTo; ++next) {
            check(*next);
        }
        check(span.m_iTo);
    }
    return gaps;
}

std::string Show(const std::vector<std::string>& lines)
{
    constexpr std::size_t most = 20;
    std::string text = std::to_string(lines.size()) + ":";
    for (std::size_t i = 0; i < std::min(lines.size(), most); ++i) {
        text += "\n" + lines[i];
    }
    return text;
}

std::vector<double> GetSeconds(const std::vector<MeasuredT>& measured)
{
    std::vector<double> seconds;
    std::ranges::transform(measured, std::back_inserter(seconds), &MeasuredT::m_dSecond);
    return seconds;
}

}  // namespace

TEST(FarwatchYear, DISABLED_Station)
{
    RunStation(GetVariable(BEGIN_VARIABLE));
}

TEST(FarwatchYear, DISABLED_Results)
{
    const std::string root = std::getenv(ROOT_VARIABLE);
    UseRoot(root);
    const PlanC plan;
    const std::vector<SpanT> darkness = ReadDarkness(root);
    const std::vector<double> setups = GetSetups();
    for (std::size_t prism = 0; prism < WALL.size(); ++prism) {
        const char* const name = WALL[prism].m_szName;
        SCOPED_TRACE(name);
        const std::vector<MeasuredT> measured = GetMeasured(name);
        const std::vector<double> seconds = GetSeconds(measured);
        std::vector<std::string> gaps = FindGaps(seconds, GetPossible(plan, name, darkness), darkness);
        EXPECT_TRUE(gaps.empty()) << "not measured, " << Show(gaps);

        std::vector<std::string> twice;
        std::vector<std::string> untold;
        std::vector<double> told = GetTold(name);
        // They come in the order of arrival, which differs from that of measuring when the line
        // was cut; the search below needs them sorted.
        std::ranges::sort(told);
        for (std::size_t i = 0; i < seconds.size(); ++i) {
            // Also catches a time that lies before its predecessor, so it checks the order of
            // storing as well.
            if (i > 0 && seconds[i] < seconds[i - 1] + 1.0) {
                twice.push_back(std::to_string(seconds[i]));
            }
            // The first report not more than 1.5 seconds early; it counts if it is not more than
            // 1.5 seconds late either. For a measurement at 100, one at 101.2 will do.
            const auto nearest = std::ranges::lower_bound(told, seconds[i] - 1.5);
            if (nearest == told.end() || *nearest > seconds[i] + 1.5) {
                untold.push_back(std::to_string(seconds[i]));
            }
        }
        EXPECT_TRUE(twice.empty()) << "stored twice, " << Show(twice);
        EXPECT_TRUE(untold.empty()) << "the office does not know, " << Show(untold);

        // Right after a setup, a station that has settled since the setup before sees the wall where it is.
        // Of one coordinate: half a millimetre along, a quarter across, and as much again from the station.
        const double accuracy = 0.0007 * GetVariable(NOISE_VARIABLE, 1);
        double squares = 0.0;
        int count = 0;
        std::vector<std::string> wrong;
        for (const double setup : setups) {
            // Only the first measurement after a setup is compared, and only if it comes within
            // one interval; later ones may already suffer from a new settling.
            const auto next = std::ranges::upper_bound(measured, setup, {}, &MeasuredT::m_dSecond);
            const bool isNext = next != measured.end() && next->m_dSecond < setup + INTERVAL;
            const double before = setup - 120.0;  // it began to measure then
            // If the station moved between the beginning of the setup and the measurement, the
            // setup does not describe where it stood, so the pair says nothing about accuracy.
            if (!isNext || std::ranges::any_of(plan.m_settlings, [&](const SettlingT& settling) {
                    return settling.m_iWhen > before && settling.m_iWhen < next->m_dSecond;
                })) {
                continue;
            }
            const PlacedT truth = GetTruth(prism, next->m_dSecond);
            for (const double error : {next->m_dEasting - truth.m_dEasting, next->m_dNorthing - truth.m_dNorthing,
                                       next->m_dHeight - truth.m_dHeight}) {
                // Three coordinates per setup go into one mean, which has to stay below 0.7 mm
                // with the usual noise, while a single error may reach six times that, 4.2 mm.
                squares += error * error;
                ++count;
                if (std::abs(error) > 6.0 * accuracy) {
                    wrong.push_back(std::to_string(next->m_dSecond) + " by " + std::to_string(error));
                }
            }
        }
        EXPECT_GT(count, 0);
        EXPECT_LT(std::sqrt(squares / count), accuracy);
        EXPECT_TRUE(wrong.empty()) << Show(wrong);
        std::printf("%s: %zu measured, %zu told, after %d setups off by %.2f mm\n", name, measured.size(), told.size(),
                    count / 3, 1000.0 * std::sqrt(squares / count));
    }
    const std::vector<double> sent = GetSent();
    // Files that had to wait must still arrive in the order of their times. Equal neighbours pass
    // here and are counted next; in a sorted list the same file sent twice stands side by side.
    EXPECT_TRUE(std::ranges::is_sorted(sent));
    const auto sentTwice = std::ranges::count_if(
        sent, [previous = -1.0](double file) mutable { return std::exchange(previous, file) == file; });
    EXPECT_LE(sentTwice, 2) << "but for a power cut between the service's answer and the note of it";
    std::vector<std::string> unsent;  // but for cycles that a power cut caught between storing and sending
    for (const std::string& gap : FindGaps(sent, GetPossible(plan, "", darkness), darkness)) {
        const double from = std::stod(gap);
        const double to = std::stod(gap.substr(gap.find(" to ") + 4));
        // A gap that touches any darkness is excused, since the cut may have lost that cycle.
        if (GetDarkness(darkness, from, to) == 0.0) {
            unsent.push_back(gap);
        }
    }
    EXPECT_TRUE(unsent.empty()) << "the service does not know, " << Show(unsent);
    std::printf("%zu files at the service, %zu setups, %zu power cuts\n", sent.size(), setups.size(), darkness.size());
}

/// Goes on where it was when it is started with a folder that holds a part of the year.
TEST(FarwatchYear, DISABLED_NobodyTouchesAKey)
{
    const TST::TempFolderC folder;
    const char* const kept = std::getenv(FOLDER_VARIABLE);
    const std::string root = kept != nullptr ? kept : folder.GetPath().string();
    const BlackBoxT& box = OpenBlackBox(root);
    const PlanC plan;
    // Draws only the lengths of the darkness. It begins anew when a year is continued, while the
    // plan stays as it was.
    std::mt19937 random(static_cast<unsigned>(GetVariable(SEED_VARIABLE, 1)));
    const std::vector<SpanT> before = ReadDarkness(root);
    int now = before.empty() ? 0 : before.back().m_iTo;
    while (now < plan.m_iEnd) {
        const int status = RunTestProgram("FarwatchYear.DISABLED_Station",
                                          {{ROOT_VARIABLE, root}, {BEGIN_VARIABLE, std::to_string(now)}});
        const int died = static_cast<int>(box.m_iUtc / 1'000'000 - BEGIN);
        // Any other end, such as a failed check or a crash, stops the year here, before a line is
        // added to darkness.txt.
        ASSERT_TRUE(WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL) << "on day " << died / DAY << " " << died;
        constexpr int shortest = 30;
        const bool isLong = random() % 10 == 0;
        // At least 30 seconds, so the next start lies behind the cut. About one time in ten up to
        // three hours are added, which makes 10829 seconds at most.
        now = died + shortest + (isLong ? static_cast<int>(random() % (3 * HOUR)) : 0);
        std::ofstream(root + "/darkness.txt", std::ios::app) << died << " " << now << "\n";
    }
    EXPECT_EQ(RunTestProgram("FarwatchYear.DISABLED_Results", {{ROOT_VARIABLE, root}}), 0);
}
