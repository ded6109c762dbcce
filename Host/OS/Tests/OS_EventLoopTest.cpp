/*
 * Drives the queue, the timers, the descriptors and the nested runs of the event loop, and checks
 * the order of calls mostly through a string to which the handlers append. Loop and clock are
 * shared objects reached through Get, so a test stops its periodic timers, unwatches its
 * descriptors and resets the clock before it ends. The fixture holds a manual clock, which makes
 * exact tick values possible. The PassTime tests let hours and months go by within seconds, and
 * the last tests post from a second thread.
 */
#include "OS_Clock.h"
#include "OS_EventLoop.h"
#include "OS_PassTime.h"
#include "TST_ExpectedReport.h"
#include "TST_ManualClock.h"
#include "TST_TempFolder.h"

#include <gtest/gtest.h>

#include <unistd.h>
#include <atomic>
#include <chrono>
#include <cmath>
#include <cstdlib>
#include <ctime>
#include <fstream>
#include <stdexcept>
#include <thread>

namespace {

class EventLoopTest : public testing::Test {
protected:
    std::function<void()> Note(const char* text)
    {
        // The function keeps a pointer to the text and to the fixture. It must not be called once
        // the test is over, so a periodic timer that uses it has to be stopped first.
        return [this, text] { m_strCalls += text; };
    }

    TST::ManualClockC m_time;
    OS::ClockC& m_clock = OS::ClockC::Get();
    OS::EventLoopC& m_loop = OS::EventLoopC::Get();
    std::string m_strCalls;
};

}  // namespace

TEST_F(EventLoopTest, PostedCallsRunLaterAndInOrder)
{
    // When the first call posts c, b is already in the queue, so c goes behind it. ProcessPending
    // also serves what was posted while it ran, hence "abc" after one call.
    m_loop.Post([this] {
        m_loop.Post(Note("c"));
        m_strCalls += "a";
    });
    m_loop.Post(Note("b"));
    EXPECT_EQ(m_strCalls, "");
    m_loop.ProcessPending();
    EXPECT_EQ(m_strCalls, "abc");
}

TEST_F(EventLoopTest, TimersFollowTheClock)
{
    // It is started first but due at 20, so it has to come after the two that are due at 10. Those
    // run in the order in which they were started, 1 before p.
    const int twice = m_loop.StartTimer(20, 0, Note("2"));
    m_loop.StartTimer(10, 0, Note("1"));
    const int periodic = m_loop.StartTimer(10, 10, Note("p"));
    m_clock.Advance(9);
    m_loop.ProcessPending();
    EXPECT_EQ(m_strCalls, "");
    m_clock.Advance(1);
    m_loop.ProcessPending();
    EXPECT_EQ(m_strCalls, "1p");
    // The tick goes from 10 to 45. Both 2 and p were due at 20, and 2 comes first because it was
    // started first.
    m_clock.Advance(35);  // due at 20, 30 and 40: once
    m_loop.ProcessPending();
    EXPECT_EQ(m_strCalls, "1p2p");
    m_clock.Advance(5);  // and then at 50, in step with its start
    m_loop.ProcessPending();
    EXPECT_EQ(m_strCalls, "1p2pp");
    m_loop.StopTimer(periodic);
    // This timer has fired already. Stopping it by its old number has to be harmless.
    m_loop.StopTimer(twice);
    m_clock.Advance(100);
    m_loop.ProcessPending();
    EXPECT_EQ(m_strCalls, "1p2pp");
}

TEST_F(EventLoopTest, AStoppedTimerNeverComesEvenWhenDue)
{
    int second = 0;
    // The number is captured by reference because the second timer gets it only in the next
    // statement. At 50 all the timers are overdue, and this handler has to keep the second from
    // running although its time has come.
    m_loop.StartTimer(5, 0, [&] { m_loop.StopTimer(second); });
    second = m_loop.StartTimer(5, 5, Note("x"));
    int self = 0;
    // The string is a part of the function object. If StopTimer destroyed the function at once,
    // the append below would read freed memory.
    self = m_loop.StartTimer(5, 5, [&, text = std::string("s")] {
        m_loop.StopTimer(self);  // its function has to live until it returns
        m_strCalls += text;
    });
    m_clock.Advance(50);
    m_loop.ProcessPending();
    EXPECT_EQ(m_strCalls, "s");
}

TEST_F(EventLoopTest, TheLoopRunsInsideItsHandlers)
{
    bool closed = false;
    const int poll = m_loop.StartTimer(10, 10, Note("."));
    m_loop.StartTimer(10, 0, [&] {  // a message box
        m_strCalls += "(";
        m_loop.RunUntil([&] { return closed; });
        m_strCalls += ")";
    });
    m_loop.StartTimer(35, 0, [&] { m_loop.Post([&] { closed = true; }); });
    m_loop.RunUntil([&] { return closed; });
    m_loop.StopTimer(poll);
    // At 10 the poll adds a dot and the box opens. The inner loop serves the poll at 20 and 30 and
    // the timer at 35, whose posted call sets the flag. Both loops wait for this one flag, so the
    // outer one ends too, before a dot at 40.
    EXPECT_EQ(m_strCalls, ".(..)");
}

TEST_F(EventLoopTest, TimePassesWithoutWaiting)
{
    // The timer posts its note instead of writing it. The notes of 10 and 20 must be there before
    // t at 25, and the one of 30 still belongs to the time passed, which gives "pptp".
    const int poll = m_loop.StartTimer(10, 10, [this] { m_loop.Post(Note("p")); });
    m_loop.StartTimer(25, 0, Note("t"));
    m_time.Pass(30);
    m_loop.StopTimer(poll);
    EXPECT_EQ(m_strCalls, "pptp");
}

TEST_F(EventLoopTest, SleepDeliversNothing)
{
    const unsigned before = m_clock.GetTickCount();
    const long long utc = m_clock.GetUtc();
    m_loop.StartTimer(1, 0, Note("t"));
    m_loop.Post(Note("p"));
    m_loop.Sleep(250);
    EXPECT_EQ(m_strCalls, "");
    EXPECT_EQ(m_clock.GetTickCount() - before, 250u);
    // Ticks are milliseconds and GetUtc counts microseconds, so the same 250 ms are 250'000 here.
    EXPECT_EQ(m_clock.GetUtc() - utc, 250'000);
    m_clock.SetManual(0);  // setting the clock is no reason for a tick count to jump
    EXPECT_EQ(m_clock.GetTickCount() - before, 250u);
    m_loop.ProcessPending();
    // Only the number of notes is checked, so the order of the timer and the posted call stays
    // open.
    EXPECT_EQ(m_strCalls.size(), 2u);
}

TEST_F(EventLoopTest, DescriptorsAreServedAsLongAsDataWait)
{
    int ends[2];
    ASSERT_EQ(pipe(ends), 0);
    // Each call takes a single byte, so the loop has to call again while the pipe holds more. At c
    // the handler removes itself while it runs, and d stays unread.
    m_loop.Watch(ends[0], [&] {
        char byte = 0;
        ASSERT_EQ(read(ends[0], &byte, 1), 1);
        m_strCalls += byte;
        if (byte == 'c') {
            m_loop.Unwatch(ends[0]);
        }
    });
    ASSERT_EQ(write(ends[1], "abcd", 4), 4);
    m_loop.ProcessPending();
    EXPECT_EQ(m_strCalls, "abc");
    close(ends[0]);
    close(ends[1]);
}

TEST_F(EventLoopTest, NobodyKeepsTheOthersWaiting)
{
    // A long computation posts its next step; the key that ends it still gets through.
    bool stopped = false;
    // As the step posts itself again, the queue never runs dry by itself. ProcessPending has to
    // look at the timers between the posted calls, or it would not return.
    std::function<void()> step = [&] {
        if (!stopped) {
            m_loop.Post(step);
        }
    };
    m_loop.Post(step);
    m_loop.StartTimer(0, 0, [&] { stopped = true; });
    m_loop.ProcessPending();
    EXPECT_TRUE(stopped);
}

TEST_F(EventLoopTest, ATimerSlowerThanItsPeriodHoldsNobody)
{
    // The handler starts at 10 and sleeps until 25, beyond its next turn at 20. If ProcessPending
    // went on until no timer was due, it would never finish, so exactly one s is expected.
    const int slow = m_loop.StartTimer(10, 10, [this] {
        m_loop.Sleep(15);
        m_strCalls += "s";
    });
    m_clock.Advance(10);
    m_loop.ProcessPending();
    m_loop.StopTimer(slow);
    EXPECT_EQ(m_strCalls, "s");
}

TEST_F(EventLoopTest, AnExceptionEndsItsHandlerAndNothingElse)
{
    const auto fail = [] { throw std::runtime_error("card full"); };
    // It has to exist before the handlers run, since it counts their reports: one from the posted
    // call and one from the timer.
    const TST::ExpectedReportC report("card full");
    m_loop.Post(fail);
    m_loop.StartTimer(0, 0, fail);
    m_loop.Post(Note("p"));
    m_loop.ProcessPending();
    EXPECT_EQ(m_strCalls, "p");
    EXPECT_EQ(report.GetCount(), 2);
    // The depth has to come down again even when a handler is left by an exception.
    EXPECT_EQ(m_loop.GetDepth(), 0);
}

TEST(PassTime, ADayPassesInOrderAndStaysOverARestart)
{
    OS::EventLoopC& loop = OS::EventLoopC::Get();
    OS::ClockC& clock = OS::ClockC::Get();
    const TST::TempFolderC folder;
    const auto file = folder.GetPath() / "ClockLead";
    clock.KeepLeadIn(file);

    std::string calls;
    const long long start = clock.GetUtc();
    const long long hour = 3'600'000'000;
    // Timers take milliseconds, so this one comes every 2 hours, while hour above is in
    // microseconds as GetUtc gives them.
    const int watch =
        loop.StartTimer(7'200'000, 7'200'000, [&] { calls += std::to_string((clock.GetUtc() - start) / hour) + " "; });
    loop.StartTimer(10'800'000, 0, [&] {  // a message that nobody answers
        bool closed = false;
        loop.StartTimer(10'800'000, 0, [&] { closed = true; });
        calls += "asks ";
        loop.RunUntil([&] { return closed; });
        calls += "goes on ";
    });
    // The two spans follow each other, and Quit comes after 4 + 5 = 9 hours. The question is asked
    // at 3 and answered at 6, and the watch at 4 and 6 runs inside its loop, which gives "2 asks 4
    // 6 goes on 8".
    OS::PassTime(4 * 3600);
    OS::PassTime(5 * 3600, [&] { loop.Quit(); });
    EXPECT_TRUE(OS::IsTimePassing());
    const auto before = std::chrono::steady_clock::now();
    loop.Run();
    EXPECT_LT(std::chrono::steady_clock::now() - before, std::chrono::seconds(5));
    loop.StopTimer(watch);
    EXPECT_EQ(calls, "2 asks 4 6 goes on 8 ");
    EXPECT_FALSE(OS::IsTimePassing() || clock.IsManual());

    // Hours by which the clock has moved since the start, rounded to hundredths. This hides up to
    // 18 seconds of real time spent in the test.
    const auto getHoursAhead = [&] {
        return std::round(static_cast<double>(clock.GetUtc() - start) / hour * 100) / 100;
    };
    EXPECT_EQ(getHoursAhead(), 9);
    // The lead belongs to the file: one that does not exist gives none, and going back to the
    // first brings the 9 hours back, as after a restart.
    clock.KeepLeadIn(folder.GetPath() / "none");
    EXPECT_EQ(getHoursAhead(), 0);
    clock.KeepLeadIn(file);
    EXPECT_EQ(getHoursAhead(), 9);
    clock.KeepLeadIn({});
}

TEST(PassTime, SummerTimeWaitsForTheEndOfARun)
{
    setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1);
    tzset();
    // In seconds, a day in the middle of January 2027. 180 days later it is July, where the zone
    // set above is 2 hours ahead of UTC instead of 1.
    constexpr long long january2027 = 1'800'000'000;
    constexpr int halfYear = 180 * 86400;
    const TST::TempFolderC folder;
    const auto file = folder.GetPath() / "ClockLead";
    // The file holds the lead over the system's time in microseconds. Written before KeepLeadIn
    // reads it, it puts the clock at the chosen day whatever the date is today.
    std::ofstream(file) << (january2027 - std::time(nullptr)) * 1'000'000;
    OS::ClockC& clock = OS::ClockC::Get();
    clock.KeepLeadIn(file);
    const auto getHours = [&] { return clock.GetLocalOffset(clock.GetUtc()) / 3600; };
    const auto passHalfYear = [&] {
        OS::PassTime(halfYear, [] { OS::EventLoopC::Get().Quit(); });
        OS::EventLoopC::Get().Run();
    };
    EXPECT_EQ(getHours(), 1);
    clock.HoldLocalOffset(true);
    OS::PassTime(halfYear / 2);
    OS::EventLoopC::Get().Post([&] {  // the instrument starts again in the middle
        // The posted call comes before noticeable time has passed, so nearly all of the 90 days
        // are left. With 90 more added, the run ends 180 days after its start.
        const long long left = OS::InterruptTime();
        EXPECT_NEAR(left, halfYear / 2, 5);
        clock.KeepLeadIn(file);
        clock.HoldLocalOffset(true);
        OS::PassTime(left + halfYear / 2, [] { OS::EventLoopC::Get().Quit(); });
    });
    OS::EventLoopC::Get().Run();
    EXPECT_NEAR(clock.GetUtc() / 1'000'000, january2027 + halfYear, 5);
    EXPECT_EQ(getHours(), 1);

    // Reading the file again drops the hold, so July shows its own 2 hours. Holding again finds
    // the winter's 1 hour of the run, and only giving up the hold ends that.
    clock.KeepLeadIn(file);
    EXPECT_EQ(getHours(), 2) << "whoever works before the run goes on";
    clock.HoldLocalOffset(true);
    EXPECT_EQ(getHours(), 1);
    clock.HoldLocalOffset(false);
    EXPECT_EQ(getHours(), 2);
    EXPECT_EQ(clock.GetLocalOffset(january2027 * 1'000'000) / 3600, 1) << "a file of the winter";

    passHalfYear();
    EXPECT_EQ(getHours(), 1) << "without a restart";
    clock.HoldLocalOffset(true);
    passHalfYear();
    EXPECT_EQ(getHours(), 1) << "a run that began in winter, in a program that ran in summer";

    clock.KeepLeadIn(file);
    clock.HoldLocalOffset(false);
    clock.HoldLocalOffset(true);
    // The clock now stands in July 2028. Letting go before holding again makes the new hold begin
    // with the offset of this day.
    EXPECT_EQ(getHours(), 2) << "nothing is left of a run that was given up";
    clock.HoldLocalOffset(false);
    unsetenv("TZ");
    tzset();
    clock.KeepLeadIn({});
}

TEST(EventLoop, WakesForOtherThreadsAndQuitEndsNestedLoops)
{
    OS::EventLoopC& loop = OS::EventLoopC::Get();
    std::thread worker;
    bool left = false;
    loop.Post([&] {
        worker = std::thread([&] { loop.Post([&] { loop.Quit(); }); });
        // Its condition is never true, so only the Quit posted by the other thread can end this
        // loop. The same Quit has to end the outer Run as well.
        loop.RunUntil([] { return false; });
        left = true;
    });
    loop.Run();
    worker.join();
    EXPECT_TRUE(left);

    const unsigned before = OS::ClockC::Get().GetTickCount();
    // A Quit must not linger: the next Run has to wait for this timer and not return at once.
    loop.StartTimer(20, 0, [&] { loop.Quit(); });
    loop.Run();
    EXPECT_GE(OS::ClockC::Get().GetTickCount() - before, 20u);
}
TEST(EventLoop, NoCallOfAnotherThreadStaysBehind)
{
    // One that comes while the loop turns from its queue to the descriptors, of which one has just been served.
    OS::EventLoopC& loop = OS::EventLoopC::Get();
    int ends[2];
    ASSERT_EQ(pipe(ends), 0);
    // Two bytes are written per round and one is read per call, so the descriptor is still ready
    // after the first call.
    loop.Watch(ends[0], [&] {
        char byte = 0;
        ASSERT_EQ(read(ends[0], &byte, 1), 1);
    });
    std::atomic<int> served = 0;
    // Only the worker uses it until join, and the main thread reads it afterwards, so it needs no
    // atomic.
    bool isLate = false;
    std::thread worker([&] {
        constexpr int calls = 30'000;
        for (int call = 1; call <= calls && !isLate; ++call) {
            EXPECT_EQ(write(ends[1], "ab", 2), 2);
            // The length of this pause changes with each call, 7, 14, 21 and so on up to 10000 and
            // then from 3 again, so that the post meets the loop at ever different moments.
            for (std::atomic<int> pause = call * 7 % 10000; pause > 0; --pause) {
            }
            loop.Post([&] { ++served; });
            // A call left behind would keep served below call for good. The 30 seconds turn that
            // into a failure instead of a hang.
            const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(30);
            for (int looks = 0; served < call && !isLate; ++looks) {
                constexpr int most = 1000;
                if (looks > most) {  // the loop may need this processor
                    std::this_thread::sleep_for(std::chrono::microseconds(50));
                }
                isLate = std::chrono::steady_clock::now() > end;
            }
        }
        loop.Post([&] { loop.Quit(); });
    });
    loop.Run();
    worker.join();
    loop.Unwatch(ends[0]);
    close(ends[0]);
    close(ends[1]);
    EXPECT_FALSE(isLate) << "after " << served << " calls";
}
