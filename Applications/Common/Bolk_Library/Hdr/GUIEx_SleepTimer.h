#pragma once

#include "GUI_Timer.h"
#include "OBS_Observer.h"
#include "OBS_Subject.h"

namespace GUIEx {

/// Wakes its owner at a time of day, once or at a fixed interval. Follows the clock: a controller that slept meanwhile
/// wakes at once, and intervals stay on the grid of the first wake-up. What was missed is not made up for. When the
/// clock is set back, the wait still lasts no longer.
class SleepTimer {
public:
    SleepTimer();
    virtual ~SleepTimer() = default;
    SleepTimer(const SleepTimer&) = delete;
    SleepTimer& operator=(const SleepTimer&) = delete;

    void Start(unsigned seconds);
    void StartLoop(unsigned seconds);
    void Stop();
    bool IsActive() const { return m_bActive; }
    /// Goes on with a loop of before a restart, whose next wake-up was due then. What is overdue comes within ten
    /// seconds, and the others as if nothing had been.
    void ResumeLoop(unsigned seconds, double wakeUp);
    bool IsLoop() const { return m_uLoopInterval > 0; }
    double GetWakeUpTime() const;                             ///< local date-time; 0 when stopped
    OBS::SubjectC* GetSubject() { return &m_wakeUpSubject; }  ///< (1, 0) after each wake-up

    virtual void OnWakeUp() {}
    virtual void OnTimer(int, int);

private:
    void Arm(unsigned seconds);

    GUI::TimerC m_timer;
    OBS::ObserverC m_tickObserver;
    bool m_bActive = false;
    double m_dWakeUp = 0.0;         ///< date-time, UTC
    unsigned m_uLeftAfterStep = 0;  ///< seconds
    unsigned m_uLoopInterval = 0;   ///< seconds; 0 for a single wake-up
    OBS::SubjectC m_wakeUpSubject;
};

}  // namespace GUIEx
