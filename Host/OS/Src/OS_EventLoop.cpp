/*
 * Runs posted functions, timers and handlers of readable descriptors one at a time on the thread
 * that calls it. Run, RunUntil and ProcessPending all go through RunNext, which gives the three
 * kinds turns, and the first two call Wait when nothing is ready. Post hands work over under a
 * lock and wakes the waiting thread through an event descriptor. With a manual clock, Wait can
 * move the time to the next timer instead of waiting for it.
 */
#include "OS_EventLoop.h"

#include "API_Assert.h"
#include "OS_Clock.h"
#include "OS_Patience.h"

#include <sys/epoll.h>
#include <sys/eventfd.h>
#include <unistd.h>
#include <atomic>
#include <deque>
#include <limits>
#include <mutex>
#include <set>
#include <thread>

namespace OS {
namespace {

constexpr long long always = std::numeric_limits<long long>::max();

}

// Handlers run the loop again, so whatever runs is taken out before, and nothing is kept over a call.
struct EventLoopC::DataT {
    using FunctionT = std::function<void()>;

    struct TimerT {
        long long m_iDue;  ///< steady time of the clock, microseconds
        long long m_iPeriod;
        std::shared_ptr<FunctionT> m_pFunction;
    };

    std::mutex m_mutex;
    std::deque<FunctionT> m_posted;  ///< under the lock
    // Has no lock, so it belongs to the thread of the loop.
    std::vector<FunctionT> m_beforeNext;

    std::map<int, TimerT> m_timers;
    // Has to change together with m_timers: StopTimer finds the entry here by the due time kept
    // there.
    std::set<std::pair<long long, int>> m_due;  ///< due time and id, so that timers started earlier come first
    int m_iLastTimer = 0;

    // Shared, so that a handler can unwatch its own descriptor and still run to its end.
    std::unordered_map<int, std::shared_ptr<FunctionT>> m_watched;
    int m_iPoll = epoll_create1(EPOLL_CLOEXEC);
    int m_iWake = eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK);

    int m_iTurn = 0;  ///< which kind comes next, so that none keeps the others waiting
    int m_iDepth = 0;
    int m_iRunning = 0;
    std::atomic<bool> m_bQuit = false;
};

PatienceT& PatienceT::Get()
{
    static PatienceT patience;
    return patience;
}

EventLoopC& EventLoopC::Get()
{
    static auto* loop = new EventLoopC;
    return *loop;
}

EventLoopC::EventLoopC() : m_pData(new DataT)
{
    // The wake descriptor is polled like the others but is not in m_watched; RunWatched tells it
    // apart.
    epoll_event event{.events = EPOLLIN, .data = {.fd = m_pData->m_iWake}};
    VERIFY(epoll_ctl(m_pData->m_iPoll, EPOLL_CTL_ADD, m_pData->m_iWake, &event) == 0);
}

void EventLoopC::Run()
{
    const bool nested = m_pData->m_iRunning++ > 0;
    while (!m_pData->m_bQuit) {
        if (!RunNext(always)) {
            Wait(nested);
        }
    }
    // Only the outermost Run clears the flag, so one Quit ends all the nested ones.
    if (--m_pData->m_iRunning == 0) {
        m_pData->m_bQuit = false;
    }
}

void EventLoopC::Quit()
{
    m_pData->m_bQuit = true;
    Wake();
}

void EventLoopC::RunUntil(const std::function<bool()>& done)
{
    // Quit counts only while a Run is active, since nothing else would clear the flag.
    while (!done() && !(m_pData->m_bQuit && m_pData->m_iRunning > 0)) {
        if (!RunNext(always)) {
            Wait(true);
        }
    }
}

void EventLoopC::ProcessPending()
{
    // Taken once, so that timers falling due meanwhile, such as one with a short period, cannot
    // keep this going. Functions posted meanwhile still run.
    const long long now = ClockC::Get().GetSteady();
    while (RunNext(now)) {
    }
}

void EventLoopC::Sleep(int milliseconds)
{
    // Under a manual clock no real time is spent: the clock moves on by the same amount.
    if (ClockC::Get().IsManual()) {
        ClockC::Get().Advance(std::max(milliseconds, 0));
    } else {
        std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds));
    }
}

void EventLoopC::Post(std::function<void()> function)
{
    {
        const std::scoped_lock lock(m_pData->m_mutex);
        m_pData->m_posted.push_back(std::move(function));
    }
    Wake();
}

void EventLoopC::BeforeNext(std::function<void()> function)
{
    m_pData->m_beforeNext.push_back(std::move(function));
}

void EventLoopC::Wake()
{
    const std::uint64_t one = 1;
    static_cast<void>(!write(m_pData->m_iWake, &one, sizeof one));  // fails only when it is set already
}

// Ids start at 1. A period of 0 or less makes the timer run once, and a negative first delay
// counts as 0.
int EventLoopC::StartTimer(int firstMs, int periodMs, std::function<void()> function)
{
    const int id = ++m_pData->m_iLastTimer;
    const long long due = ClockC::Get().GetSteady() + std::max(firstMs, 0) * 1000LL;
    m_pData->m_timers[id] = {due, std::max(periodMs, 0) * 1000LL,
                             std::make_shared<DataT::FunctionT>(std::move(function))};
    m_pData->m_due.emplace(due, id);
    return id;
}

void EventLoopC::StopTimer(int id)
{
    // Ids that are unknown or have run out are ignored.
    if (const auto timer = m_pData->m_timers.find(id); timer != m_pData->m_timers.end()) {
        m_pData->m_due.erase({timer->second.m_iDue, id});
        m_pData->m_timers.erase(timer);
    }
}

void EventLoopC::Watch(int descriptor, std::function<void()> function)
{
    epoll_event event{.events = EPOLLIN, .data = {.fd = descriptor}};
    // Adding a descriptor twice would fail, so an earlier registration goes first; its absence
    // does no harm.
    epoll_ctl(m_pData->m_iPoll, EPOLL_CTL_DEL, descriptor, nullptr);
    if (VERIFY(epoll_ctl(m_pData->m_iPoll, EPOLL_CTL_ADD, descriptor, &event) == 0)) {
        m_pData->m_watched[descriptor] = std::make_shared<DataT::FunctionT>(std::move(function));
    }
}

void EventLoopC::Unwatch(int descriptor)
{
    if (m_pData->m_watched.erase(descriptor) > 0) {
        epoll_ctl(m_pData->m_iPoll, EPOLL_CTL_DEL, descriptor, nullptr);
    }
}

int EventLoopC::GetDepth() const
{
    return m_pData->m_iDepth;
}

void EventLoopC::Call(const std::function<void()>& handler)
{
    ++m_pData->m_iDepth;
    try {
        handler();
    } catch (const std::exception& exception) {
        // The other applications go on, with what they have not stored yet.
        API::ReportAssertion(exception.what(), __FILE_NAME__, __LINE__);
    }
    --m_pData->m_iDepth;
}

bool EventLoopC::RunNext(long long timersUntil)
{
    // The list is emptied before the calls, so a function added by one of them waits for the next
    // round.
    for (const auto& function : std::exchange(m_pData->m_beforeNext, {})) {
        function();
    }
    constexpr int kinds = 3;
    for (int tried = 0; tried < kinds; ++tried) {
        const int turn = m_pData->m_iTurn;
        // Moves on even when this kind has nothing. After a timer (1) has run, the next call
        // begins with descriptors (2).
        m_pData->m_iTurn = (turn + 1) % kinds;
        if (turn == 0 ? RunPosted() : turn == 1 ? RunTimer(timersUntil) : RunWatched(0)) {
            return true;
        }
    }
    return false;
}

bool EventLoopC::RunPosted()
{
    std::unique_lock lock(m_pData->m_mutex);
    if (m_pData->m_posted.empty()) {
        return false;
    }
    const DataT::FunctionT function = std::move(m_pData->m_posted.front());
    m_pData->m_posted.pop_front();
    // The function may post again, which needs this lock.
    lock.unlock();
    Call(function);
    return true;
}

bool EventLoopC::RunTimer(long long until)
{
    const long long now = ClockC::Get().GetSteady();
    auto& due = m_pData->m_due;
    if (due.empty() || due.begin()->first > std::min(now, until)) {
        return false;
    }
    const int id = due.begin()->second;
    due.erase(due.begin());
    const auto entry = m_pData->m_timers.find(id);
    auto& timer = entry->second;
    // This copy keeps the function alive when it stops its own timer.
    const auto function = timer.m_pFunction;
    if (timer.m_iPeriod == 0) {
        m_pData->m_timers.erase(entry);
    } else {
        // Skips missed periods but keeps the rhythm: due at 1,000 with a period of 300, a timer
        // run at 1,700 is next due at 1,900, not at 1,300.
        timer.m_iDue += ((now - timer.m_iDue) / timer.m_iPeriod + 1) * timer.m_iPeriod;
        due.emplace(timer.m_iDue, id);
    }
    Call(*function);
    return true;
}

// Handles one event at most. A wait of 0 only looks, and -1 waits without limit.
bool EventLoopC::RunWatched(int waitMs)
{
    epoll_event event{};
    if (epoll_wait(m_pData->m_iPoll, &event, 1, waitMs) != 1) {
        return false;
    }
    if (event.data.fd == m_pData->m_iWake) {
        // True, so that the queue is looked at once more: what woke it may have come after the last look.
        std::uint64_t count = 0;
        static_cast<void>(!read(m_pData->m_iWake, &count, sizeof count));
    } else if (const auto entry = m_pData->m_watched.find(event.data.fd); entry != m_pData->m_watched.end()) {
        const auto function = entry->second;
        Call(*function);
    }
    return true;
}

void EventLoopC::Wait(bool moveClock)
{
    const bool manual = ClockC::Get().IsManual();
    // Without a timer, or with a manual clock that may not be moved from here, only a descriptor
    // can end the wait.
    if (m_pData->m_due.empty() || (manual && !moveClock && !ClockC::Get().m_bPassing)) {
        RunWatched(-1);
        return;
    }
    const long long left = std::max(m_pData->m_due.begin()->first - ClockC::Get().GetSteady(), 0LL);
    // Rounds up, 1,500 microseconds to 2 ms, as a wait cut short would end before the timer is
    // due. The upper bound fits an int.
    const int milliseconds = static_cast<int>(std::min((left + 999) / 1000, 1000000000LL));
    if (!manual) {
        RunWatched(milliseconds);
        return;
    }
    // Whoever is at the other end of a line gets the time to answer; nobody else needs any.
    PatienceT& patience = PatienceT::Get();
    const bool isAnswerDue = m_pData->m_watched.size() > patience.m_serialPorts.size() || patience.m_iLeft > 0;
    patience.m_iLeft = std::max(patience.m_iLeft - 1, 0);
    const bool ran = RunWatched(isAnswerDue ? 1 : 0);
    // Time moves only if nothing ran or was posted, since either may have started an earlier
    // timer. Advance may be called under this lock because Wake does not take it.
    const std::scoped_lock lock(m_pData->m_mutex);
    if (!ran && m_pData->m_posted.empty()) {
        ClockC::Get().Advance(milliseconds);
    }
}

}  // namespace OS
