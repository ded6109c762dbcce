/*
 * Declares the screen that follows the telescope along the crossbar. A timer drives the display,
 * the keys store a height or turn the telescope to the bar, and the pole model behind both is the
 * one that the menu opened.
 */
#pragma once

#include "ATH_MeasuringController.h"
#include "GUI_Timer.h"

namespace ATH {

class PoleMeasDialogC;
class PoleModelC;

/// Shows the height that the telescope is pointed at, and declares it.
class PoleMeasControllerC : public DeclaringControllerC {
public:
    enum { DID_MeasureDlg = 1, CID_PositCtrl = 1, CID_Results = 2 };
    enum LineT {
        LN_AthleteId = CT_AthleteId,
        LN_Offset = 2,
        LN_HorizontalOffset = 3,
        LN_Height = 4,
        LN_Map = 5,
    };

    explicit PoleMeasControllerC(PoleModelC* model);

    void OnInitController() override;
    void OnControllerActivated() override;

    void OnF3Pressed() override;
    void OnF5Pressed() override;
    void OnSHF5Pressed() override;

private:
    PoleModelC& GetPoleModel() const;
    void SetKeys();
    void TurnToBar();
    void OnHeightTimer();

    PoleMeasDialogC* m_pDialog = nullptr;  ///< held by the controller
    // The last height announced to the model's observers, kept to recognise a change.
    double m_dShownHeight = NO_MARK;
    GUI::TimerC m_timer;
    // Declared after the timer, so it is destroyed before it.
    OBS::ObserverC m_timerObserver{[this](int, int) { OnHeightTimer(); }};
};

}  // namespace ATH
