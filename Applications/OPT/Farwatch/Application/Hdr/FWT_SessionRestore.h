#pragma once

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
    void RestoreResectionTimer();
    void RestoreRemote();
    void ResendMessages();
    void RestoreMeasuring();

    Application& m_application;
    OBS::ObserverC m_guardObserver;
};

}  // namespace FWT
