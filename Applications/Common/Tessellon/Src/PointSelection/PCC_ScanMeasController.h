#pragma once

#include "GUI_Controller.h"
#include "OBS_Observer.h"
#include "PCC_ScanSelection.h"

namespace PCC {

/// Measures a scan with the host's own applications. Closes with EC_KEY_CONT when there is a new one.
class ScanMeasController : public GUI::ControllerC {
public:
    const ScanSelection& GetScanSelection() const { return m_selection; }

    void OnControllerActivated() override;
    void OnControllerClosed(int exitCode) override;

    virtual void OnApplicationStartedEvent(int applicationId, int);
    virtual void OnApplicationClosedEvent(int applicationId, int);

private:
    /// Of the newest scan; takes over all since the start.
    int CollectNewScans();
    void DeleteUnmeasuredScans();
    void Start(int applicationId);

    double m_dStartTime = 0.0;
    ScanSelection m_selection;
    OBS::ObserverC m_startedObserver{[this](int id, int b) { OnApplicationStartedEvent(id, b); }};
    OBS::ObserverC m_closedObserver{[this](int id, int b) { OnApplicationClosedEvent(id, b); }};
};

}  // namespace PCC
