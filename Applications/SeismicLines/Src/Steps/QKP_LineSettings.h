#pragma once

#include "GUI_Controller.h"
#include "OBS_Observer.h"
#include "SDI_Position.h"

namespace ABL {
class GpsPositionHelperI;
}

namespace QKP {

class LineSettingsDialogC;
class QuakepinModelC;

/// The second step: which track, and when to be reminded of the line width.
class LineSettingsControllerC : public GUI::ControllerC {
public:
    enum ControllerT { CTL_NearestTrack = 1 };

    explicit LineSettingsControllerC(QuakepinModelC* model);
    ~LineSettingsControllerC() override;

    void OnInitController() override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnF1Pressed() override;
    void OnF3Pressed() override;

private:
    void OnPositionChanged(int a, int b);
    void NearestTrackSearch();
    QuakepinModelC& GetSeismicModel() const;

    std::shared_ptr<ABL::GpsPositionHelperI> m_poGpsPosHelper;  ///< null without a receiver
    SDI::PositionC m_oPosition;                                 ///< empty while the receiver has none
    double m_dPositionTime = 0.0;
    LineSettingsDialogC* m_pLineSettingsDialog;  ///< held by this controller
    OBS::ObserverC m_oPositionCmd;
};

}  // namespace QKP
