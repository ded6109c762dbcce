/*
 * Lets stretches of time pass one after another, each with a function to call at its end. The
 * clock is told of the added time, and timers of the event loop measure it; a manual clock can
 * jump through them. When the queue is empty, the clock is released.
 */
#include "OS_PassTime.h"

#include "OS_Clock.h"
#include "OS_EventLoop.h"

#include <algorithm>
#include <deque>

namespace OS {

class TimePassesC {
public:
    static TimePassesC& Get()
    {
        static auto& passes = *new TimePassesC;
        return passes;
    }

    void Add(long long milliseconds, std::function<void()> done)
    {
        ClockC::Get().StartPassing(milliseconds * 1000);
        m_passes.push_back({milliseconds, std::move(done)});
        // Further stretches wait in the queue; End starts them.
        if (m_passes.size() == 1) {
            Begin();
        }
    }

    long long Interrupt()
    {
        if (m_passes.empty()) {
            return 0;
        }
        EventLoopC::Get().StopTimer(m_iTimer);
        // The functions of the stretches are dropped without being called.
        m_passes.clear();
        return ClockC::Get().InterruptPassing() / 1'000'000;
    }

    bool IsIdle() const { return m_passes.empty(); }

private:
    struct PassT {
        long long m_iLeft;  ///< milliseconds
        std::function<void()> m_done;
    };

    void Begin()
    {
        constexpr long long longestTimer = 1'000'000'000;
        // Keeps the delay within an int: 2,592,000,000 ms (30 days) take two steps of
        // 1,000,000,000 and one of 592,000,000.
        const long long step = std::min(m_passes.front().m_iLeft, longestTimer);
        m_iTimer = EventLoopC::Get().StartTimer(static_cast<int>(step), 0, [this, step] { End(step); });
    }

    void End(long long step)
    {
        m_passes.front().m_iLeft -= step;
        if (m_passes.front().m_iLeft > 0) {
            Begin();
            return;
        }
        const std::function<void()> done = std::move(m_passes.front().m_done);
        m_passes.pop_front();
        if (m_passes.empty()) {
            ClockC::Get().EndPassing();
        } else {
            Begin();
        }
        // Called last, when queue and clock are settled, so it can let more time pass itself.
        if (done) {
            done();
        }
    }

    std::deque<PassT> m_passes;
    int m_iTimer = 0;
};

void PassTime(long long seconds, std::function<void()> done)
{
    TimePassesC::Get().Add(std::max(seconds, 0LL) * 1000, std::move(done));
}

long long InterruptTime()
{
    return TimePassesC::Get().Interrupt();
}

bool IsTimePassing()
{
    return !TimePassesC::Get().IsIdle();
}

}  // namespace OS
