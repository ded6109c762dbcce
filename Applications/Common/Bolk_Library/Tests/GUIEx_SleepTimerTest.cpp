/*
 * Tests a timer that wakes once or in a loop, the conversion of time spans, and a command that
 * runs later through the event loop. A manual clock is moved on by hand, so hours pass at once,
 * and the tests count or record the wake-ups. Several cases set the clock or the time zone in
 * between, since a wake-up must neither get lost nor pile up when that happens.
 */
#include "GMAT_DateTime.h"
#include "GUIEx_AsyncCommand.h"
#include "GUIEx_SleepTimer.h"
#include "OS_Clock.h"
#include "OS_EventLoop.h"
#include "TST_ManualClock.h"
#include "UTLEx_TimeSpan.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <ctime>

namespace {

struct CountingTimerT : GUIEx::SleepTimer {
    void OnWakeUp() override
    {
        ++m_iWakeUps;
        // Lets a test stop the loop from within its own wake-up.
        if (m_bStopInside) {
            Stop();
        }
    }
    int m_iWakeUps = 0;
    bool m_bStopInside = false;
};

// The manual clock counts in milliseconds, while the timer is given seconds.
constexpr int SECOND = 1000;

TEST(SleepTimer, WakesOnceAtItsTime)
{
    TST::ManualClockC clock;
    CountingTimerT timer;
    timer.Start(10000);
    clock.Pass(9990 * SECOND);
    EXPECT_EQ(timer.m_iWakeUps, 0);
    clock.Pass(12 * SECOND);
    EXPECT_EQ(timer.m_iWakeUps, 1);
    EXPECT_FALSE(timer.IsActive());
    clock.Pass(20000 * SECOND);
    EXPECT_EQ(timer.m_iWakeUps, 1);
}

TEST(SleepTimer, StaysOnTheGridOfItsFirstWakeUp)
{
    TST::ManualClockC clock;
    CountingTimerT timer;
    const double start = GMAT::Now();
    timer.StartLoop(600);
    // Ten wake-ups fit into 6030 seconds, the last due at 6000. The next is due at 6600 from the
    // start, not 600 after the current time.
    clock.Pass(6030 * SECOND);
    EXPECT_EQ(timer.m_iWakeUps, 10);
    EXPECT_NEAR(UTLEx::DaysToSeconds(timer.GetWakeUpTime() - start), 6600, 1);

    // The eleventh wake-up stops the loop, so the rest of the 6000 seconds brings no more.
    timer.m_bStopInside = true;
    clock.Pass(6000 * SECOND);
    EXPECT_EQ(timer.m_iWakeUps, 11);
    EXPECT_FALSE(timer.IsLoop());
}

TEST(SleepTimer, WaitsNoLongerWhenTheClockIsSetBack)
{
    constexpr long long hour = 3'600'000'000;
    TST::ManualClockC clock;
    CountingTimerT timer;
    timer.StartLoop(600);
    clock.Pass(200 * SECOND);
    // The clock goes back an hour, in microseconds, after 200 seconds. The next wake-up still
    // comes when 600 seconds have really passed, within the 410 that follow.
    OS::ClockC::Get().SetManual(OS::ClockC::Get().GetUtc() - hour);
    clock.Pass(410 * SECOND);
    EXPECT_EQ(timer.m_iWakeUps, 1);
    clock.Pass(1200 * SECOND);
    EXPECT_EQ(timer.m_iWakeUps, 3);
}

TEST(SleepTimer, DoesNotMakeUpForWhatItMissedWhenTheClockIsSet)
{
    constexpr long long hour = 3'600'000'000;
    constexpr long long tenYears = 315'360'000'000'000;
    for (const long long forward : {hour, tenYears}) {
        SCOPED_TRACE(forward);
        TST::ManualClockC clock;
        CountingTimerT timer;
        timer.StartLoop(600);
        OS::ClockC::Get().SetManual(OS::ClockC::Get().GetUtc() + forward);
        clock.Pass(6000 * SECOND);
        // 6000 seconds hold ten intervals of 600, and the jump itself may add or cost one. Making
        // up for an hour would add six.
        EXPECT_NEAR(timer.m_iWakeUps, 10, 1);
        // The next wake-up lies between now and one interval ahead, give or take a second.
        EXPECT_NEAR(UTLEx::DaysToSeconds(timer.GetWakeUpTime() - GMAT::Now()), 300, 301);
    }
}

TEST(SleepTimer, GoesOnAfterARestartAsIfNothingHadBeen)
{
    struct CaseT {
        const char* m_szName;
        int m_iDue;  // seconds after the restart
        std::vector<int> m_wakeUps;
    };
    // A missed wake-up is made up once, after about 5 seconds, and the old grid then goes on: -50
    // + 600 and -1250 + 3 * 600 both give 550. With -599 the grid point at 1 second is covered by
    // the one at 5, so 601 follows. A time more than one interval ahead is dropped and the loop
    // starts afresh.
    const CaseT cases[] = {
        {"not yet due", 130, {130, 730, 1330}},
        {"due while it restarted", -50, {5, 550, 1150}},
        {"several were missed", -1250, {5, 550, 1150}},
        {"due again at once", -599, {5, 601, 1201}},
        {"the clock was set back", 90'000, {600, 1200, 1800}},
    };
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_szName);
        TST::ManualClockC clock;
        GUIEx::SleepTimer timer;
        const double start = GMAT::Now();
        std::vector<long> wakeUps;
        OBS::ObserverC observer([&](int, int) { wakeUps.push_back(UTLEx::DaysToSeconds(GMAT::Now() - start)); });
        observer.Attach(timer.GetSubject());
        timer.ResumeLoop(600, start + c.m_iDue / 86400.0);
        clock.Pass(1900 * SECOND);
        // Stops here if there are too few wake-ups, as the loop below indexes both lists.
        ASSERT_GE(wakeUps.size(), c.m_wakeUps.size());
        for (std::size_t i = 0; i < c.m_wakeUps.size(); ++i) {
            EXPECT_NEAR(wakeUps[i], c.m_wakeUps[i], 1) << i;
        }
    }
}

TEST(TimeSpan, SecondsSurviveTheScreen)
{
    // Hours and days are fractions, so the way back must not lose a second to rounding.
    for (const unsigned seconds : {1U, 115U, 5400U, 86399U}) {
        EXPECT_EQ(UTLEx::HoursToSeconds(UTLEx::SecondsToHours(seconds)), seconds);
        EXPECT_EQ(UTLEx::DaysToSeconds(UTLEx::SecondsToDays(seconds)), seconds);
    }
}

TEST(AsyncCommand, RunsAfterItsCallerAndNeverAfterItsEnd)
{
    struct CommandT : GUIEx::AsyncCommand {
        explicit CommandT(int& sum) : m_sum(sum) {}
        void Execute(int event, int parameter) override { m_sum += event * parameter; }
        int& m_sum;
    };
    int sum = 0;
    auto command = std::make_unique<CommandT>(sum);
    command->Post(2, 3);
    EXPECT_EQ(sum, 0);
    OS::EventLoopC::Get().ProcessPending();
    EXPECT_EQ(sum, 6);
    // The command is destroyed while its call is still waiting, and the sum must stay 6.
    command->Post(2, 3);
    command.reset();
    OS::EventLoopC::Get().ProcessPending();
    EXPECT_EQ(sum, 6);
}

/// That of the day, or that of a run of measurements which ends.
TEST(SleepTimer, AnotherSummerTimeMovesNoWakeUp)
{
    // In TZ the sign is reversed: "CEST-2" is two hours ahead of UTC.
    const auto setZone = [](const char* zone) {
        setenv("TZ", zone, 1);
        tzset();
    };
    TST::ManualClockC clock;
    for (const auto& [before, after] : {std::pair("CEST-2", "CET-1"), std::pair("CET-1", "CEST-2")}) {
        setZone(before);
        CountingTimerT timer;
        timer.Start(7200);
        setZone(after);
        // Both times are taken after the change of zone, so the full 7200 seconds must remain
        // although local time moved by an hour.
        EXPECT_NEAR(UTLEx::DaysToSeconds(timer.GetWakeUpTime() - GMAT::Now()), 7200, 1);
        clock.Pass(7190 * SECOND);
        EXPECT_EQ(timer.m_iWakeUps, 0);
        clock.Pass(12 * SECOND);
        EXPECT_EQ(timer.m_iWakeUps, 1);
    }
    // The zone belongs to the whole process, so it is reset for the tests that follow.
    unsetenv("TZ");
    tzset();
}

}  // namespace
