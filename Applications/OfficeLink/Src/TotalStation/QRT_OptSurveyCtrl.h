#pragma once

#include "GUI_TabbedController.h"
#include "OBS_Observer.h"
#include "TBL_MeasErrorHandler.h"
#include "TBL_MeasuringController.h"

namespace QRT {

class MapViewCtrlC;
class QuarrantModelC;
struct StoreRequestC;

/// Exit code of a survey screen after which the office program's new station set-up is put in force.
constexpr int EC_NEW_SETUP = 201;

/// The office program hears of a failed measurement, and the user sees it there.
class MeasErrorHandlerC : public TBL::MeasErrorHandlerC {
public:
    explicit MeasErrorHandlerC(QuarrantModelC& model) : m_model(model) {}
    int HandleMeasError(unsigned code, unsigned kind, int) override;

private:
    QuarrantModelC& m_model;
};

/// Measures with the total station what the office program asks for.
class OptSurveyCtrlC : public TBL::MeasuringControllerC<GUI::TabbedControllerC> {
public:
    enum ControllerIdT { CTL_MeasStartController = 1, CTL_Joystick = 3, CTL_Level = 4, CTL_PositTelescope = 5 };

    explicit OptSurveyCtrlC(QuarrantModelC* model);

    void OnInitController() override;
    void OnControllerActivated() override;
    void OnControllerClosed(int exitCode) override;
    bool ConfirmClose(bool leaving) override;
    void OnActiveControllerClosed(int id, int exitCode) override;

    void OnF1Pressed() override;
    void OnF2Pressed() override;
    void OnF4Pressed() override;
    void OnF6Pressed() override;
    void OnSHF2Pressed() override;

    void UpdateDisplay(int state) override;
    bool Store() override;
    void OnMeasurementEvent(int event, int state) override;
    void OnSearchEvent(int event, int kind) override;
    void OnImageCaptured(bool ok) override;
    void OnTargetPointMeasFinished(int result) override;

private:
    void HandleDriverEvent(int event);
    void HandleCommandEvent(int event, int data);
    void HandleFunctionEvent(int id);
    void OnMeasConfigChanged();

    // What the office program asks the instrument for, in QRT_OptSurveyCtrlRequests.cpp.
    void MeasureDistance(int event);
    void EndTracking();
    void MeasureAngles(int event);
    void ChangeFace(int event);
    void PositionTelescope();
    void SwitchLaserPointer();
    void SwitchGuideLight();

    void StoreRequested(const StoreRequestC& request);
    bool IsTurnedAway() const;
    void TakeReflectorHeight(float height);
    bool StorePoint(const TPI::MeasDataC& measurement, const SDI::PositionC& position);
    void StartScanMeas();

    QuarrantModelC& m_model;
    MeasErrorHandlerC m_errorHandler;
    MapViewCtrlC* m_pMapCtrl = nullptr;  ///< held by its page
    int m_iReflectorType = 0;
    int m_iDistanceRequest = 0;      ///< the one that the distances answer
    bool m_bChangingFace = false;    ///< the office program waits for the end of it
    double m_dScanDefinition = 0.0;  ///< when it was begun
    OBS::ObserverC m_driverObserver{[this](int event, int) { HandleDriverEvent(event); }};
    OBS::ObserverC m_commandObserver{[this](int event, int data) { HandleCommandEvent(event, data); }};
    OBS::ObserverC m_functionObserver{[this](int id, int) { HandleFunctionEvent(id); }};
    OBS::ObserverC m_configObserver{[this](int, int) { OnMeasConfigChanged(); }};
};

}  // namespace QRT
