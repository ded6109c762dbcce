#include "GUIEx_SleepTimer.h"

#include "GMAT_DateTime.h"
#include "UTLEx_TimeSpan.h"

#include <algorithm>

namespace GUIEx {
namespace {

/// Whole seconds; 0 or less when the time has passed.
long GetSecondsUntil(double time)
{
    long days = 0;
    long hours = 0;
    long minutes = 0;
    long seconds = 0;
    GMAT::DateTimeDifference(time, GMAT::Now(), days, hours, minutes, seconds);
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
    m_dWakeUpTime = GMAT::Now() + UTLEx::SecondsToDays(seconds);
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
    if (wakeUp < m_dWakeUpTime) {  // else the clock was set back
        m_dWakeUpTime = wakeUp;
        Arm(static_cast<unsigned>(std::max(GetSecondsUntil(wakeUp), soon)));
    }
}

void SleepTimer::Stop()
{
    m_timer.Stop();
    m_bActive = false;
    m_uLoopInterval = 0;
    m_dWakeUpTime = 0.0;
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
    if (GetSecondsUntil(m_dWakeUpTime) > static_cast<long>(m_uLeftAfterStep) + rounding) {
        m_dWakeUpTime = GMAT::Now() + UTLEx::SecondsToDays(m_uLeftAfterStep);
    }
    if (const long left = GetSecondsUntil(m_dWakeUpTime); left >= 1) {
        Arm(static_cast<unsigned>(left));
        return;
    }
    m_bActive = false;
    OnWakeUp();
    if (m_uLoopInterval > 0) {
        m_bActive = true;
        m_dWakeUpTime += UTLEx::SecondsToDays(m_uLoopInterval);
        if (const long late = -GetSecondsUntil(m_dWakeUpTime); late >= 0) {
            const auto missed = static_cast<unsigned>(late) / m_uLoopInterval + 1;
            m_dWakeUpTime += UTLEx::SecondsToDays(missed * m_uLoopInterval);
        }
        Arm(static_cast<unsigned>(std::max(GetSecondsUntil(m_dWakeUpTime), 1L)));
    }
    m_wakeUpSubject.Notify(1, 0);
}

}  // namespace GUIEx
