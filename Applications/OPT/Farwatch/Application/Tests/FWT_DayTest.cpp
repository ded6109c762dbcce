/*
 * Plays a whole day of an unattended station, with power cuts, a hidden prism, a full card and a
 * dead line to office and service. The last test runs the station as a child program from one
 * power cut to the next, and each child kills itself when its time has come. What passes from one
 * child to the next lies in a common folder, while SiteC works out the state of the site anew from
 * the second of the day. A last child reads the folder and compares what was stored, told and sent
 * with what the day allowed.
 */
#include "FWT_MonitoringModel.h"
#include "FWT_Office.h"
#include "FWT_StationProgram.h"
#include "OS_EventLoop.h"
#include "SIM_World.h"
#include "TPI_Sensor.h"
#include "TST_ManualClock.h"
#include "TST_TempFolder.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>

namespace {

constexpr const char* BEGIN_VARIABLE = "FARWATCH_DAY_BEGIN";
constexpr const char* END_VARIABLE = "FARWATCH_DAY_END";

// The spans begin and end a minute before the full hour, so that no cycle is due just when
// something changes: the prism is hidden for the cycle at 6 hours and visible again for the one at
// 8 hours.
constexpr SpanT HIDDEN{6 * HOUR - 60, 8 * HOUR - 60};
constexpr SpanT CARD_FULL{12 * HOUR - 60, 13 * HOUR - 60};
constexpr SpanT LINE_CUT{14 * HOUR - 60, 20 * HOUR - 60};
constexpr SpanT SERVICE_AWAY{10 * HOUR - 60, 18 * HOUR - 60};
constexpr int LOST = 12 * HOUR;  // waited for room on the card when the power went
constexpr double DRIFT = 0.030;  // metres a day
// In the middle of a cycle, while waiting, right when the next one is due, during the question after the restart
// before, while the card is full, and while neither the office nor the service hears anything.
constexpr int POWER_CUTS[] = {3 * HOUR + 1206, 4 * HOUR + 300,  9 * HOUR, 9 * HOUR + 35,
                              12 * HOUR + 590, 16 * HOUR + 300, DAY};

double GetDrift(int second)
{
    // Half a day gives 0.015. DRIFT is a double, so nothing is lost to integer division.
    return DRIFT * second / DAY;
}

/// What happens on the site does not care about restarts.
class SiteC {
public:
    // Whatever the site does is derived from the second at which the program starts. The folder
    // keeps the office's log from one program to the next.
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
        world.PlacePrism("Drift", 1050.0 + GetDrift(now), 2000.0, 101.5);
        // The goal lies two days after the beginning, so the prism is still moving when the day
        // ends, and the time left is positive at each start. Way and time shrink together:
        // whatever the start, 0.030 m remain for each day that is left.
        world.MovePrism("Drift", 1050.0 + GetDrift(2 * DAY), 2000.0, 101.5, 2 * DAY - now);
        During(HIDDEN, [&world](bool hidden) { world.HidePrism("Shy", hidden); });
        During(CARD_FULL, [](bool full) { FillCard(full); });
        During(LINE_CUT, [this](bool cut) { m_office.SetCut(cut); });
        During(SERVICE_AWAY, [this](bool away) { m_service.SetMood(away ? ServiceC::SM_Refuses : ServiceC::SM_Well); });
    }

    template <class FunctionT>
    void At(int second, FunctionT function)
    {
        // A moment that has passed gets no timer; During has already put its effect in place. One
        // that is just now gets a timer of 0 ms.
        if (second >= m_iNow) {
            OS::EventLoopC::Get().StartTimer((second - m_iNow) * 1000, 0, function);
        }
    }

    /// In each turn of the event loop.
    void Serve()
    {
        m_office.Serve();
        TPI::Sensor()->StopRunning();  // nobody looks at the angles, which are read ten times a second for the screen
    }

private:
    // Sets the state that holds now, then plans the changes still to come. A start 620 s after 12
    // hours finds the card full at once, has no timer for the filling and one for the end of the
    // span at 13 hours less 60 s.
    template <class FunctionT>
    void During(const SpanT& span, FunctionT set)
    {
        set(span.Holds(m_iNow));
        At(span.m_iFrom, [set] { set(true); });
        At(span.m_iTo, [set] { set(false); });
    }

    int m_iNow;
    OfficeC m_office;
    ServiceC m_service;
};

/// The station from one start of the controller to the next power cut.
void RunStation(int from, int to)
{
    // The order matters: the folder and the clock come before the site, which starts timers, and
    // the site before the station, which needs the serial port that the office sets up. Only the
    // first start makes the job; later ones have to find it in the folder.
    const std::string root = std::getenv(ROOT_VARIABLE);
    UseRoot(root);
    const TST::ManualClockC clock((BEGIN + from) * 1'000'000);
    SiteC site(from, root);
    if (from == 0) {
        MakeJobWithSets(
            {{"Firm", 950.0, 2000.0, 101.5}, {"Shy", 1000.0, 1950.0, 101.5}, {"Drift", 1050.0, 2000.0, 101.5}},
            {{"F1", 960.0, 2030.0, 104.0}, {"F2", 1010.0, 2060.0, 99.0}, {"F3", 985.0, 1945.0, 101.0}});
    }
    // SIGKILL can't be caught, so no destructor runs and nothing is tidied up, as when the power
    // goes. After a failed expectation the program ends with 1 instead, which the parent can tell
    // from a kill.
    site.At(to, [] {
        if (testing::Test::HasFailure()) {
            _exit(1);
        }
        kill(getpid(), SIGKILL);
    });
    OpenStation(from == 0);
    // The condition is there to serve the site in each turn. It does not end the loop; the timer
    // above ends the program.
    OS::EventLoopC::Get().RunUntil([&site] {
        site.Serve();
        return false;
    });
}

// The seconds travel as text in the environment, where the two disabled tests read them. The
// result is a wait status, to be taken apart with WIFSIGNALED and its like.
int RunProgram(const std::string& test, const std::string& root, int from, int to)
{
    return RunTestProgram(
        "FarwatchDay.DISABLED_" + test,
        {{ROOT_VARIABLE, root}, {BEGIN_VARIABLE, std::to_string(from)}, {END_VARIABLE, std::to_string(to)}});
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
        const std::vector<MeasuredT> measured = GetMeasured(name);
        // One character for each cycle of the day, so that a failure shows at a glance which ones
        // are missing. A time outside the day makes at() throw.
        std::string cycles(DAY / INTERVAL, '-');
        std::string possible(DAY / INTERVAL, '-');
        for (std::size_t i = 0; i < measured.size(); ++i) {
            cycles.at(static_cast<std::size_t>(measured[i].m_dSecond) / INTERVAL) = 'x';
            EXPECT_TRUE(i == 0 || measured[i].m_dSecond > measured[i - 1].m_dSecond + 1.0)
                << "stored twice at " << measured[i].m_dSecond;
        }
        for (int due = 0; due < DAY; due += INTERVAL) {
            // The cycle that waited for the card is missing for each prism, those of the hidden
            // span for Shy alone.
            if (due != LOST && (name != std::string("Shy") || !HIDDEN.Holds(due))) {
                possible[static_cast<std::size_t>(due) / INTERVAL] = 'x';
            }
        }
        EXPECT_EQ(cycles, possible);
        std::vector<double> told = GetTold(name);
        EXPECT_TRUE(std::ranges::is_sorted(told));
        const auto isLost = [](double time) { return time >= LOST && time < LOST + INTERVAL; };
        // Has to go before the comparison, because the job does not have this one. Exactly one
        // such message may exist.
        EXPECT_EQ(std::erase_if(told, isLost), 1U) << "the office has it all the same";
        EXPECT_TRUE(std::ranges::equal(
            told, measured,
            [](double time, const MeasuredT& stored) { return std::abs(time - stored.m_dSecond) < 1.5; }))
            << told.size() << " of " << measured.size();
        // Nothing twice but the cycles that a power cut interrupted.
        EXPECT_LE(measured.size(), std::ranges::count(possible, 'x') + std::size(POWER_CUTS));
    }
    std::string setups(DAY / HOUR, '-');
    for (const double second : GetSetups()) {
        // The station is to be set up early in each hour. The character at 5, say, stands for the
        // sixth hour.
        EXPECT_LT(std::fmod(second, HOUR), INTERVAL / 2) << "late at " << second;
        setups.at(static_cast<std::size_t>(second) / HOUR) = 'x';
    }
    EXPECT_EQ(setups, "-xxxxxxxxxxx-xxxxxxxxxxx") << "not in the first hour, nor while the card is full";

    FWT::MonitoringModel model;
    ASSERT_EQ(model.Load("Wall", model.GetAppId()), FWT::MonitoringModel::E_OK);
    // One file for each cycle, but for those that a power cut caught between storing and sending.
    const std::vector<double> files = GetSent();
    constexpr std::size_t cycles = DAY / INTERVAL;
    EXPECT_TRUE(std::ranges::is_sorted(files));
    EXPECT_LE(files.size(), cycles);
    EXPECT_GE(files.size() + std::size(POWER_CUTS), cycles);
    // The last cycle is due one INTERVAL before midnight, when the prism is a little short of the
    // whole 0.030 m; the tolerance covers that.
    EXPECT_NEAR(model.GetSet()->GetCollection()->Find("Drift")->GetLastMeasured().GetEasting(), 1050.0 + DRIFT, 0.001);
}

TEST(FarwatchDay, NoDueCycleIsMissedAndNobodyTouchesAKey)
{
    // Seconds without power. After the cut at 9 hours the station starts 30 s later and is cut off
    // again after 5 s, at 9 hours and 35 s.
    constexpr int darkness = 30;
    const TST::TempFolderC folder;
    int from = 0;
    for (const int cut : POWER_CUTS) {
        const int status = RunProgram("Station", folder.GetPath(), from, cut);
        // Any other end, be it a failed expectation or a crash, stops the day here, since later
        // starts would build on a broken folder.
        ASSERT_TRUE(WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL) << cut;
        from = cut + darkness;
    }
    EXPECT_EQ(RunProgram("Results", folder.GetPath(), 0, DAY), 0);
}
