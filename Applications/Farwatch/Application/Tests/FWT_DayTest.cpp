/*
 * Plays a whole day of monitoring in simulated time and checks what is left of it. The visible
 * test starts this same program again for each stretch between two power cuts; the child builds
 * the site as it stands at that second, runs the application on a manual clock and kills itself at
 * the cut. Processes share nothing but a folder and three environment variables, so whatever a
 * later start knows was read from files. A last child compares the job, the office's log and the
 * service's log with the cycles that were possible.
 */
#include "ABL_AppSystemInfo.h"
#include "ABL_RunApplication.h"
#include "CPI_Sensor.h"
#include "FWT_AppConfigModel.h"
#include "FWT_Application.h"
#include "FWT_Message.h"
#include "FWT_MonitoringModel.h"
#include "FWT_Office.h"
#include "FWT_ResectionModel.h"
#include "FWT_Texts.h"
#include "GMAT_DateTime.h"
#include "GUI_Screen.h"
#include "ODM_DbAbstractPoint.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbOPTInstrumentSetup.h"
#include "ODM_DbOPTMeasurement.h"
#include "OS_Clock.h"
#include "OS_EventLoop.h"
#include "OS_HttpClient.h"
#include "SIM_World.h"
#include "TST_ManualClock.h"
#include "TST_TempFolder.h"
#include "TST_WebServer.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <fstream>
#include <string>
#include <vector>

namespace {

// These three carry the arguments of RunProgram into the child, which gets nothing else but a test
// filter.
constexpr const char* ROOT_VARIABLE = "FARWATCH_DAY_ROOT";
constexpr const char* BEGIN_VARIABLE = "FARWATCH_DAY_BEGIN";
constexpr const char* END_VARIABLE = "FARWATCH_DAY_END";

// Seconds since the station was started.
constexpr int HOUR = 3600;
constexpr int DAY = 24 * HOUR;
constexpr int INTERVAL = 600;  // of the set; the station is set up every hour
// Half open, so that a span ending at a second no longer holds there and two adjoining spans would
// not overlap.
struct SpanT {
    int m_iFrom, m_iTo;
    bool Holds(int second) const { return second >= m_iFrom && second < m_iTo; }
};
// The spans begin and end a minute before the hour, which keeps their edges away from the moments
// at which cycles fall due. This one runs from 21540 to 28740 and so covers the twelve cycles due
// from 21600 to 28200.
constexpr SpanT HIDDEN{6 * HOUR - 60, 8 * HOUR - 60};
constexpr SpanT CARD_FULL{12 * HOUR - 60, 13 * HOUR - 60};
constexpr SpanT LINE_CUT{14 * HOUR - 60, 20 * HOUR - 60};
constexpr SpanT SERVICE_AWAY{10 * HOUR - 60, 18 * HOUR - 60};
constexpr double DRIFT = 0.030;  // metres a day
// In the middle of a cycle, while waiting, right when the next one is due, during the question after the restart
// before, while the card is full, and while neither the office nor the service hears anything.
constexpr int POWER_CUTS[] = {3 * HOUR + 1206, 4 * HOUR + 300,  9 * HOUR, 9 * HOUR + 35,
                              12 * HOUR + 610, 16 * HOUR + 300, DAY};

// A long long, because RunStation multiplies it by a million for the clock, which an int could not
// hold.
constexpr long long BEGIN = 1'750'000'000;  // seconds since 1970

// Grows evenly: 0.015 m after twelve hours. The product is a double before the division, so
// nothing is cut off.
double GetDrift(int second)
{
    return DRIFT * second / DAY;
}

// The variable has to be set, as RunProgram does for its child; std::getenv gives null otherwise,
// which std::atoi does not take.
int GetVariable(const char* name)
{
    return std::atoi(std::getenv(name));
}

void UseRoot(const std::string& root)
{
    CPI::Sensor()->SetRoot(StringC(root));
}

ODM::DbDatabaseC* GetJob()
{
    return ABL::GetMeasurementJob();
}

/// Keeps the names of the files that it gets.
class ServiceC {
public:
    explicit ServiceC(const std::string& folder) : m_strLog(folder + "/service.txt")
    {
        // A client that hangs up during an answer would otherwise end the process by SIGPIPE.
        signal(SIGPIPE, SIG_IGN);
        OS::HttpClientC::ConnectTo("127.0.0.1", m_server.GetPort(), m_server.GetCertificate());
    }
    void SetAway(bool away) { m_bAway = away; }

private:
    // A request without credentials gets 401 and the challenge, upon which the client can repeat
    // it with them. A name is noted just for a POST that is answered with 200, so the log holds
    // what the sender may regard as delivered.
    std::string Answer(const std::string& request)
    {
        const bool isKnown = request.find("Authorization: ") != request.npos;
        // 9 is the length of "fileName=". The name reaches to the first '&' of the whole request,
        // so it has to be the first of several parameters.
        const std::size_t name = request.find("fileName=") + 9;
        if (!m_bAway && isKnown && request.starts_with("POST ")) {
            std::ofstream(m_strLog, std::ios::app) << request.substr(name, request.find('&') - name) << "\n";
        }
        // Being away comes before the check of the credentials: even a request without them gets
        // 500 then.
        const char* const status = m_bAway ? "500 Error" : isKnown ? "200 OK" : "401 Unauthorized";
        return std::string("HTTP/1.1 ") + status +
               "\r\nWWW-Authenticate: Basic realm=\"x\"\r\nConnection: close\r\nContent-Length: 0\r\n\r\n";
    }

    std::string m_strLog;
    std::atomic<bool> m_bAway = false;
    TST::TempFolderC m_folder;
    // Declared last, so that the log name and the flag that Answer uses exist before the server
    // does and are destroyed after it.
    TST::WebServerC m_server{m_folder.GetPath(), [this](const std::string& request, bool) { return Answer(request); }};
};

/// What happens on the site does not care about restarts.
class SiteC {
public:
    // Built anew in each child from the current second alone. The timers keep a pointer to this
    // object, so it has to live as long as the clock is moved on.
    SiteC(int now, const std::string& folder) : m_iNow(now), m_office(folder + "/office.txt"), m_service(folder)
    {
        SIM::WorldC& world = SIM::WorldC::Get();
        world.Reset();
        world.SetTimes(2.0, 0.5, 3.0);
        world.PlaceStation(1000.0, 2000.0, 100.0, 1.5);
        world.SetUpStation("S1");
        world.PlacePrism("F1", 960.0, 2030.0, 104.0);
        world.PlacePrism("F2", 1010.0, 2060.0, 99.0);
        world.PlacePrism("F3", 985.0, 1945.0, 101.0);
        world.PlacePrism("Firm", 950.0, 2000.0, 101.5);
        world.PlacePrism("Shy", 1000.0, 1950.0, 101.5);
        // The prism starts where it would be by now and heads for its place after two days, in the
        // time left until then, which gives the same speed after every restart. At 43200 it goes
        // from 1050.015 to 1050.060 in 129600 s, again 0.030 m a day, and it is still moving when
        // the day ends.
        world.PlacePrism("Drift", 1050.0 + GetDrift(now), 2000.0, 101.5);
        world.MovePrism("Drift", 1050.0 + GetDrift(2 * DAY), 2000.0, 101.5, 2 * DAY - now);
        During(HIDDEN, [&world](bool hidden) { world.HidePrism("Shy", hidden); });
        During(CARD_FULL, [this](bool full) { FillCard(full); });
        During(LINE_CUT, [this](bool cut) { m_office.SetCut(cut); });
        During(SERVICE_AWAY, [this](bool away) { m_service.SetAway(away); });
    }

    template <class FunctionT>
    void At(int second, FunctionT function)
    {
        // Moments that passed before this start, or during the darkness, are dropped; During has
        // already set the state that they led to.
        if (second >= m_iNow) {
            OS::EventLoopC::Get().StartTimer((second - m_iNow) * 1000, 0, function);
        }
    }

private:
    // Sets the present state first and then waits for the edges still ahead. A start at 43840 lies
    // within CARD_FULL: the card is full at once, the beginning is skipped, and the end comes
    // after 2900 s.
    template <class FunctionT>
    void During(const SpanT& span, FunctionT set)
    {
        set(span.Holds(m_iNow));
        At(span.m_iFrom, [set] { set(true); });
        At(span.m_iTo, [set] { set(false); });
    }
    /// No file grows any more.
    void FillCard(bool full)
    {
        // Writing beyond the limit raises SIGXFSZ, which ends a process by default. Ignored, it
        // lets the write fail with an error, as on a full card.
        signal(SIGXFSZ, SIG_IGN);
        rlimit limit{};
        getrlimit(RLIMIT_FSIZE, &limit);
        // The limit holds for each file of the process, also for the office's log, whose WitnessC
        // therefore keeps lines back until a write succeeds.
        constexpr rlim_t smallFiles = 4096;
        // Just the soft limit changes. The hard one stays, for an ordinary process could not raise
        // it again afterwards.
        limit.rlim_cur = full ? smallFiles : limit.rlim_max;
        setrlimit(RLIMIT_FSIZE, &limit);
    }

    int m_iNow;
    OfficeC m_office;
    ServiceC m_service;
};

// Handles the pending events after the keys, so that the next call finds the screen to which these
// have led.
void Act(const char* calls)
{
    std::string error;
    EXPECT_TRUE(GUI::ScreenC::Instance()->Act(calls, error)) << calls << error;
    OS::EventLoopC::Get().ProcessPending();
}

// Takes easting before northing like the prisms of SiteC, but coordinates are built with northing
// first, hence the swap. The name has to match a prism's.
void AddPosition(FWT::PositionSet& set, const char* name, double easting, double northing, double height)
{
    const auto position = FWT::Position::Create();
    position->SetName(name);
    position->SetReflectorName("ROUND");
    position->SetCoordinates({northing, easting, height});
    position->SetLastMeasured(position->GetCoordinates());
    set.GetCollection()->Add(position);
}

// Runs in the first child alone; the later ones find job and sets in the folder. The coordinates
// are those of the prisms at second 0, so Drift leaves its place from then on.
void MakeJobWithSets()
{
    StringC jobs;
    CPI::Sensor()->GetPath(ABL::AppSystemInfoC::eInternalMemory, CPI::SensorC::ftAddJobs, jobs);
    const ODM::DbDatabaseInfoC info("Dam");
    ODM::DbDatabaseC::Create(jobs, info);
    ABL::AppSystemInfoC::Instance()->ActivateJob(&info, ABL::AppSystemInfoC::eInternalMemory,
                                                 ABL::AppSystemInfoC::JM_MeasJob);
    const auto set = FWT::MonitoringSet::Create();
    set->SetName("Wall");
    set->SetMeasErrorTimeout(5);
    set->SetSleepOn(true);
    set->SetSleepSeconds(INTERVAL);
    AddPosition(*set, "Firm", 950.0, 2000.0, 101.5);
    AddPosition(*set, "Shy", 1000.0, 1950.0, 101.5);
    AddPosition(*set, "Drift", 1050.0, 2000.0, 101.5);
    FWT::MonitoringModel().SaveSet(set, FWT::DB_APPL_MONITORING_SET);
    const auto ground = FWT::ResectionSet::Create();
    ground->SetName("Ground");
    AddPosition(*ground, "F1", 960.0, 2030.0, 104.0);
    AddPosition(*ground, "F2", 1010.0, 2060.0, 99.0);
    AddPosition(*ground, "F3", 985.0, 1945.0, 101.0);
    FWT::ResectionModel().SaveSet(ground, FWT::DB_APPL_RESECTION_SET);
}

/// The station from one start of the controller to the next power cut.
void RunStation(int from, int to)
{
    std::string root = std::getenv(ROOT_VARIABLE);
    UseRoot(root);
    // In place before the site starts its timers and the application runs; its unit is the
    // microsecond.
    TST::ManualClockC clock((BEGIN + from) * 1'000'000);
    SiteC site(from, root);
    if (from == 0) {
        MakeJobWithSets();
        FWT::AppConfigModel config;
        config.Load();
        config.SetRemoteControl(true);
        config.Store();
    }
    // Started before the application, at the second of the cut. A failed expectation would be lost
    // with the killed process, so it turns the kill into an ordinary exit, which the parent does
    // not accept.
    site.At(to, [] {
        if (testing::Test::HasFailure()) {
            _exit(1);
        }
        // SIGKILL cannot be caught: no destructor runs and no buffer of the process is written,
        // much as when the power goes.
        kill(getpid(), SIGKILL);
    });
    ABL::RunApplication(new FWT::Application, nullptr, FWT::AT_AppId, 0, 0);
    OS::EventLoopC::Get().ProcessPending();
    // Later starts get no key at all, so whatever they measure they have taken up by themselves.
    if (from == 0) {
        // The only keys of the day: the service, the station setup, the set, and start.
        Act(R"([["Escape"], ["Toggle", 5], ["Key", 0]])");
        Act(R"([["Enter", 1, "op7"], ["Enter", 2, "pass"], ["Toggle", 3], ["Key", 6], ["Enter", 4, "dam.example"]])");
        Act(R"([["Key", 0], ["Toggle", 2], ["Key", 0]])");
        Act(R"([["Key", 0]])");
        Act(R"([["Toggle", 1], ["Key", 0]])");
        Act(R"([["Key", 0]])");
        Act(R"([["Key", 0]])");
    }
    // An hour more than needed. The timer of the cut ends the process within this call; if it
    // returned, the parent would miss the SIGKILL and fail.
    clock.Pass((to - from + HOUR) * 1000);
}

/// One of the disabled tests, as a program of its own.
int RunProgram(const std::string& test, const std::string& root, int from, int to)
{
    const std::string filter = "--gtest_filter=FarwatchDay.DISABLED_" + test;
    const pid_t child = fork();
    // The child replaces itself by a new run of the same program, so no static object or open file
    // of a former station stays in memory.
    if (child == 0) {
        setenv(ROOT_VARIABLE, root.c_str(), 1);
        setenv(BEGIN_VARIABLE, std::to_string(from).c_str(), 1);
        setenv(END_VARIABLE, std::to_string(to).c_str(), 1);
        execl("/proc/self/exe", "FarwatchPartsTests", filter.c_str(), "--gtest_also_run_disabled_tests",
              static_cast<char*>(nullptr));
        // Reached just when execl fails. _exit leaves out the cleanup that belongs to the parent's
        // test run.
        _exit(127);
    }
    int status = 0;
    // Hands back the raw status of waitpid, to be read with WIFSIGNALED and the like; 0 means an
    // exit with code 0.
    waitpid(child, &status, 0);
    return status;
}

/// The second of the day at which each measurement of a point was stored, in the order of storing.
std::vector<double> GetMeasured(const StringC& name)
{
    const double begin = GMAT::DateTimeFromTimeT(BEGIN);
    std::vector<double> seconds;
    for (auto point = ODM::DbAbstractPointC::Find(GetJob(), name)->GetTechnicalPoints().Query(); !point.IsAtEnd();
         point.Next()) {
        // Technical points without a measurement are passed over. Time stamps count in days, so a
        // difference of 0.25 becomes 21600.
        if (!point.Get()->GetMeasurement().IsNull()) {
            seconds.push_back((point.Get()->GetTimeStamp() - begin) * DAY);
        }
    }
    return seconds;
}

std::vector<std::string> ReadLines(const std::string& name)
{
    // A file that does not exist gives no lines, and the expectations about their number fail
    // then.
    std::ifstream file(std::getenv(ROOT_VARIABLE) + ("/" + name));
    std::vector<std::string> lines;
    for (std::string line; std::getline(file, line);) {
        lines.push_back(line);
    }
    return lines;
}

/// Seconds since the station was started, of "250615170640" or "20250615_170640".
double ReadTime(std::string text)
{
    // Without the underscore both forms end in the same twelve digits, of which each pair is one
    // part: 25, 06, 15, 17, 06, 40. The text needs at least these twelve.
    std::erase(text, '_');
    text = text.substr(text.size() - 12);
    const auto part = [&text](int at) { return std::stol(text.substr(static_cast<std::size_t>(at), 2)); };
    const double time = GMAT::ComposeDateTime(2000 + part(0), part(2), part(4), part(6), part(8), part(10));
    return (time - GMAT::DateTimeFromTimeT(BEGIN)) * DAY;
}

/// When the office was told that a position was measured. Each once, in the order in which it first came.
std::vector<double> GetTold(const std::string& name)
{
    constexpr std::size_t time = 8;
    std::vector<double> seconds;
    for (const std::string& line : ReadLines("office.txt")) {
        FWT::Message message;
        if (message.Read(line.substr(0, line.find('\r'))) && message.GetId() == FWT::Message::MSG_PositionMeasured &&
            message.GetParams()[0] == name && message.GetParams()[1] == "00") {
            const double second = ReadTime(message.GetParams()[time]);
            // A repeated message carries the same time as text and gives exactly the same number,
            // so comparing doubles for equality is enough here.
            if (std::ranges::find(seconds, second) == seconds.end()) {
                seconds.push_back(second);
            }
        }
    }
    return seconds;
}

}  // namespace

TEST(FarwatchDay, DISABLED_Station)
{
    RunStation(GetVariable(BEGIN_VARIABLE), GetVariable(END_VARIABLE));
}

TEST(FarwatchDay, DISABLED_Results)
{
    UseRoot(std::getenv(ROOT_VARIABLE));
    for (const char* name : {"Firm", "Shy", "Drift"}) {
        SCOPED_TRACE(name);
        const std::vector<double> measured = GetMeasured(name);
        // One character for each of the 144 cycles, so that a failed comparison shows which are
        // missing.
        std::string cycles(DAY / INTERVAL, '-');
        std::string possible(DAY / INTERVAL, '-');
        for (std::size_t i = 0; i < measured.size(); ++i) {
            // A measurement at 21655.4 marks cycle 36. One outside the day makes at() throw and
            // the test fail.
            cycles.at(static_cast<std::size_t>(measured[i]) / INTERVAL) = 'x';
            EXPECT_TRUE(i == 0 || measured[i] > measured[i - 1] + 1.0) << "stored twice at " << measured[i];
        }
        for (int due = 0; due < DAY; due += INTERVAL) {
            // The full card takes 6 cycles from each position and the hiding 12 more from Shy,
            // which leaves 138 for Firm and Drift and 126 for Shy.
            if (!CARD_FULL.Holds(due) && (name != std::string("Shy") || !HIDDEN.Holds(due))) {
                possible[static_cast<std::size_t>(due) / INTERVAL] = 'x';
            }
        }
        EXPECT_EQ(cycles, possible);
        const std::vector<double> told = GetTold(name);
        EXPECT_TRUE(std::ranges::is_sorted(told));
        // Every stored measurement has to have reached the office, also those made while the line
        // was cut. The tolerance allows for messages that carry whole seconds.
        EXPECT_TRUE(std::ranges::equal(told, measured, [](double a, double b) { return std::abs(a - b) < 1.5; }))
            << told.size() << " of " << measured.size();
        // Nothing twice but the cycles that a power cut interrupted.
        EXPECT_LE(measured.size(), std::ranges::count(possible, 'x') + std::size(POWER_CUTS));
    }
    std::string setups(DAY / HOUR, '-');
    for (auto setup = ODM::DbOPTInstrumentSetupExtentC(GetJob()).Query(); !setup.IsAtEnd(); setup.Next()) {
        const double second = (setup.Get()->GetTime() - GMAT::DateTimeFromTimeT(BEGIN)) * DAY;
        // S1 is the station of the simulated world; the setups counted here have other names and
        // must come within the first 300 s of their hour.
        if (setup.Get()->GetStationPoint()->GetName() != "S1") {
            EXPECT_LT(std::fmod(second, HOUR), INTERVAL / 2) << "late at " << second;
            setups.at(static_cast<std::size_t>(second) / HOUR) = 'x';
        }
    }
    EXPECT_EQ(setups, "-xxxxxxxxxxx-xxxxxxxxxxx") << "not in the first hour, nor while the card is full";

    FWT::MonitoringModel model;
    ASSERT_EQ(model.Load("Wall", model.GetAppId()), FWT::MonitoringModel::E_OK);
    // One file for each cycle, but for those that a power cut caught between storing and sending.
    const std::vector<std::string> files = ReadLines("service.txt");
    // With 144 cycles and 7 cuts between 137 and 144 files are accepted. The service is away for
    // 48 cycles, so most of their files must have been sent later.
    constexpr std::size_t cycles = DAY / INTERVAL;
    EXPECT_TRUE(std::ranges::is_sorted(files));
    EXPECT_LE(files.size(), cycles);
    EXPECT_GE(files.size() + std::size(POWER_CUTS), cycles);
    // The last cycle falls due at 85800, when the drift is 0.0298 m, well within the millimetre
    // allowed.
    EXPECT_NEAR(model.GetSet()->GetCollection()->Find("Drift")->GetLastMeasured().GetEasting(), 1050.0 + DRIFT, 0.001);
}

TEST(FarwatchDay, NoDueCycleIsMissedAndNobodyTouchesAKey)
{
    constexpr int darkness = 30;
    const TST::TempFolderC folder;
    int from = 0;
    for (const int cut : POWER_CUTS) {
        // The first child covers 0 to 12006, the second 12036 to 14700. The one that starts at
        // 32430 is cut after five seconds.
        const int status = RunProgram("Station", folder.GetPath(), from, cut);
        ASSERT_TRUE(WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL) << cut;
        from = cut + darkness;
    }
    EXPECT_EQ(RunProgram("Results", folder.GetPath(), 0, DAY), 0);
}
