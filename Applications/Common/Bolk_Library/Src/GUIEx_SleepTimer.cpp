#include "GUIEx_SleepTimer.h"

#include "GMAT_DateTime.h"
#include "OS_Clock.h"
#include "UTLEx_TimeSpan.h"

#include <algorithm>

namespace GUIEx {
namespace {

/// Of the local time, in days. It changes in spring and autumn, and when a run of measurements ends that held it.
double GetOffset()
{
    const OS::ClockC& clock = OS::ClockC::Get();
    return clock.GetLocalOffset(clock.GetUtc()) / 86400.0;
}

double GetNow()
{
    return GMAT::Now() - GetOffset();
}

/// Whole seconds; 0 or less when the time has passed.
long GetSecondsUntil(double time)
{
    long days = 0;
    long hours = 0;
    long minutes = 0;
    long seconds = 0;
    GMAT::DateTimeDifference(time, GetNow(), days, hours, minutes, seconds);
    return ((days * 24 + hours) * 60 + minutes) * 60 + seconds;
}

}  // namespace

SleepTimer::SleepTimer() : m_tickObserver([this](int event, int parameter) { OnTimer(event, parameter); })
{
    m_tickObserver.Attach(m_timer.GetSubject());
}

void SleepTimer::Start(unsigned seconds)
{
    m_bActive = true;
    m_uLoopInterval = 0;
    m_dWakeUp = GetNow() + UTLEx::SecondsToDays(seconds);
    Arm(seconds);
}

void SleepTimer::StartLoop(unsigned seconds)
{
    Start(seconds);
    m_uLoopInterval = seconds;
}

void SleepTimer::ResumeLoop(unsigned seconds, double wakeUp)
{
    constexpr long soon = 10;
    StartLoop(seconds);
    if (wakeUp < GetWakeUpTime()) {  // else the clock was set back
        m_dWakeUp = wakeUp - GetOffset();
        Arm(static_cast<unsigned>(std::max(GetSecondsUntil(m_dWakeUp), soon)));
    }
}

double SleepTimer::GetWakeUpTime() const
{
    return m_dWakeUp == 0.0 ? 0.0 : m_dWakeUp + GetOffset();
}

void SleepTimer::Stop()
{
    m_timer.Stop();
    m_bActive = false;
    m_uLoopInterval = 0;
    m_dWakeUp = 0.0;
}

/// Half of the way at a time: the last steps are short, whatever the timer's own clock has lost.
void SleepTimer::Arm(unsigned seconds)
{
    constexpr unsigned longestStep = 3600;
    const unsigned step = seconds <= 1 ? seconds : std::min(seconds / 2 + seconds % 2, longestStep);
    m_uLeftAfterStep = seconds - step;
    m_timer.Start(step * 1000, 0);
}

void SleepTimer::OnTimer(int, int)
{
    constexpr long rounding = 2;
    if (GetSecondsUntil(m_dWakeUp) > static_cast<long>(m_uLeftAfterStep) + rounding) {
        m_dWakeUp = GetNow() + UTLEx::SecondsToDays(m_uLeftAfterStep);
    }
    if (const long left = GetSecondsUntil(m_dWakeUp); left >= 1) {
        Arm(static_cast<unsigned>(left));
        return;
    }
    m_bActive = false;
    OnWakeUp();
    if (m_uLoopInterval > 0) {
        m_bActive = true;
        m_dWakeUp += UTLEx::SecondsToDays(m_uLoopInterval);
        if (const long late = -GetSecondsUntil(m_dWakeUp); late >= 0) {
            const auto missed = static_cast<unsigned>(late) / m_uLoopInterval + 1;
            m_dWakeUp += UTLEx::SecondsToDays(missed * m_uLoopInterval);
        }
        Arm(static_cast<unsigned>(std::max(GetSecondsUntil(m_dWakeUp), 1L)));
    }
    m_wakeUpSubject.Notify(1, 0);
}

}  // namespace GUIEx
