/*
 * Runs the screen that turns the user's choices and an optional receiver position into a ground
 * scale and shift. Values live in the shared model, the calculation member works on them, and the
 * dialog shows the lines that fit the choices. Two observers bring in changes from the settings
 * and the receiver.
 */
#pragma once

#include "FSL_GroundScale.h"
#include "GUI_GController.h"
#include "OBS_Observer.h"

#include <memory>
#include <optional>

namespace ABL {
class GpsPositionHelperI;
}

namespace FSL {

class TransformationDialogC;

/// Second screen: how the ground scale factor is found, and which point keeps its coordinates.
class TransformationControllerC : public GUI::GControllerC {
public:
    explicit TransformationControllerC(FastsoilModelC* model);
    ~TransformationControllerC() override;

    void OnInitController() override;
    void OnUserEvent(int event, int line) override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnF1Pressed() override;
    void OnF2Pressed() override;
    void OnF4Pressed() override;
    void OnF5Pressed() override;

private:
    enum { CTL_ControlDataMng = 1 };
    struct GnssPositionT {
        SDI::PositionC m_position;
        double m_dTime;
    };

    void SetKeys();
    void UpdateControlStates();
    void Tell(const GroundScaleC::ResultT& result);
    void TakePosition(const SDI::PositionC& position);
    void OnGnssPosition(int a, int b);

    FastsoilModelC& m_model;
    // Takes the base system from the model when constructed, so the base must be chosen before
    // this controller exists.
    GroundScaleC m_calculation;
    TransformationDialogC* m_pDialog = nullptr;
    std::shared_ptr<ABL::GpsPositionHelperI> m_pReceiver;  ///< null without one
    std::optional<GnssPositionT> m_gnssPosition;
    OBS::ObserverC m_settingsObserver{[this](int, int) { UpdateControlStates(); }};
    OBS::ObserverC m_receiverObserver{[this](int a, int b) { OnGnssPosition(a, b); }};
};

}  // namespace FSL
