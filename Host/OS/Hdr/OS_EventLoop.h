#pragma once

#include "API_Export.h"

#include <functional>

namespace OS {

/// The GUI thread's one queue of posted calls, timers and incoming data. Each handler may run the loop again. An
/// exception that leaves a handler is reported, and the loop goes on.
class VELLOR_EXPORT EventLoopC {
public:
    static EventLoopC& Get();

    void Run();   ///< until Quit
    void Quit();  ///< ends the loops that run inside handlers, too; also from a signal handler

    /// Runs later, in order, never inside the call; from any thread.
    void Post(std::function<void()> function);

    /// Runs once, before the next handler or wait, also one inside the handler of the moment: ends what must not
    /// outlast it. From the GUI thread.
    void BeforeNext(std::function<void()> function);

    /// Period 0 = once. A timer that fell due several times meanwhile runs once.
    int StartTimer(int firstMs, int periodMs, std::function<void()> function);
    void StopTimer(int id);  ///< it never comes again, also when it was due

    /// Called as long as data wait, so a reader may leave some for the next call. It has to read before it runs the
    /// loop itself, or it is called again inside.
    void Watch(int descriptor, std::function<void()> function);
    void Unwatch(int descriptor);  ///< before the descriptor is closed

    /// Runs what waits, returns when nothing does. Timers that fall due meanwhile are left for later, or a slow one
    /// would hold the caller for ever.
    void ProcessPending();
    /// For modal windows and waits. With a manual clock, a loop that finds nothing to do moves it to the next timer.
    void RunUntil(const std::function<bool()>& done);
    void Sleep(int milliseconds);  ///< holds the thread, nothing is delivered; moves a manual clock on

    int GetDepth() const;  ///< handlers that are running now, inside each other

private:
    friend class ClockC;
    struct DataT;
    EventLoopC();
    void Wake();
    void Call(const std::function<void()>& handler);
    bool RunNext(long long timersUntil);
    bool RunPosted();
    bool RunTimer(long long until);
    bool RunWatched(int waitMs);
    void Wait(bool moveClock);

    DataT* m_pData;  ///< never destroyed: static objects post and stop timers until the very end
};

}  // namespace OS
