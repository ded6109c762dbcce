#pragma once

#include "FWT_PositionSetEditor.h"
#include "OBS_Observer.h"

namespace FWT {

class ResectionModel;

/// Edits the job's set for the station setup. Its model is a ResectionModel, whose set it loads or creates itself.
class ResectionSetEditorTabbedController : public PositionSetEditorTabbedController {
public:
    enum ExitCodeT {
        EC_RESECTION_STORE = 1001,
        EC_RESECTION_SETUP = 1002,  ///< stored, and the setup is wanted now
    };

    ResectionSetEditorTabbedController();

    void OnInitController() override;
    void OnControllerClosed(int exitCode) override;
    void OnF1Pressed() override;
    void OnF4Pressed() override;

private:
    ResectionModel& GetResectionModel() const;
    bool Store();
    void OfferNoScale() const;
    void TakeReflector();

    OBS::ObserverC m_setObserver;  ///< of the instrument's configuration
    bool m_bScaleBefore = false;   ///< the stored set computes it
};

}  // namespace FWT
