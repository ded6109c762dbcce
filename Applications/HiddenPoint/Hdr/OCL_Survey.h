/*
 * Declares the screen that measures a rod's reflectors, joining a tabbed controller, the measuring
 * sequence and the hidden point's record through one template base. The rods themselves live in
 * the model passed to the constructor, which other screens share.
 */
#pragma once

#include "GUI_TabbedController.h"
#include "OBS_Observer.h"
#include "OCL_Measurement.h"
#include "TBL_MeasuringController.h"

namespace OCL {

/// Measures the reflectors of the rod one after the other. Closes with EC_KEY_CONT after the last one.
class SurveyControllerC : public TBL::MeasuringControllerC<GUI::TabbedControllerC, HiddenPtMeasurementC> {
public:
    enum ControllerIdT { CTL_Tools = 1, CTL_PositHzV = 2, CTL_AuxRod = 3 };
    enum PageIdT { PG_Info = 1, PG_User = 2, PG_Map = 3 };

    explicit SurveyControllerC(OCLModelC* model);

    void OnInitController() override;
    void OnControllerActivated() override;
    bool ConfirmClose(bool leaving) override;
    void OnActiveControllerClosed(int id, int exitCode) override;

    void OnF1Pressed() override;
    void OnF2Pressed() override;
    void OnF3Pressed() override;
    void OnF5Pressed() override;
    void OnSHF6Pressed() override;

    void UpdateDisplay(int state) override;
    void OnMeasurementEvent(int event, int state) override;
    bool Store() override;
    void OnTargetPointMeasFinished(int result) override;

private:
    bool PrepareInstrument();
    void UpdateRodPointInfo();
    void ReturnToReflector();
    bool FollowRodLength();
    void GoOn();
    void UpdateUserPage();
    void OnSurveyDialogAction();
    void EnterAuxiliaryRod();

    bool AcceptRodLength();
    bool AcceptRodQuality();
    bool AcceptRodDirection();
    // R3 lies between R1 and R2 although it is measured last, so its place can be computed once
    // those two are measured.
    void PositTo3rdPoint();

    // The callback captures this, so the observer has to be a member that goes when the controller
    // does.
    OBS::ObserverC m_userPageObserver{[this](int, int) { UpdateUserPage(); }};
};

}  // namespace OCL
