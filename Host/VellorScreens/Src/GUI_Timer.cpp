/*
 * Runs at most one event-loop timer, whose ticks notify the observers of m_subject.
 */
#include "GUI_Timer.h"

#include "OS_EventLoop.h"

namespace GUI {

TimerC::~TimerC()
{
    Stop();
}

void TimerC::Start(unsigned firstMs, int periodMs)
{
    Stop();
    const int first = static_cast<int>(firstMs);
    // A period of -1 repeats the first delay; others, 0 too, pass unchanged.
    const int period = periodMs == -1 ? first : periodMs;
    m_iTimer = OS::EventLoopC::Get().StartTimer(first, period, [this] { m_subject.Notify(0, 0); });
}

void TimerC::Stop()
{
    if (m_iTimer != 0) {
        OS::EventLoopC::Get().StopTimer(m_iTimer);
        m_iTimer = 0;
    }
}

}  // namespace GUI
