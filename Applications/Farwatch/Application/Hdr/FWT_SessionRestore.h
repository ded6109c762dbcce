#pragma once

#include "GUI_Timer.h"
#include "OBS_Observer.h"

namespace FWT {

class Application;

/// Leads the application back to where it was when the power went. Asks first, and takes silence for a yes.
class SessionRestore {
public:
    explicit SessionRestore(Application& application);

private:
    void OnNotified(int notice);
    bool IsWorkInterrupted() const;
    void ConfirmRestore();
    void RestoreAppState();
    void RestoreRemote();
    void ResendMessages();
    void RestoreMeasuring();

    Application& m_application;
    GUI::TimerC m_timer;  ///< runs until the monitoring screen is in front
    OBS::ObserverC m_guardObserver;
    OBS::ObserverC m_timerObserver;
};

}  // namespace FWT
