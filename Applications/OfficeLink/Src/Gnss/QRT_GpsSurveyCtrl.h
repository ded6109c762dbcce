#pragma once

#include "GBL_Measurement.h"
#include "GUI_TabbedController.h"
#include "OBS_Observer.h"
#include "SDI_GpsMeasData.h"
#include "SDI_Position.h"

#include <memory>

namespace QRT {

class GpsSurveyDialogC;
class MapViewCtrlC;
class QuarrantModelC;
struct StoreRequestC;

/// Occupies and stores with the receiver what the office program asks for, and passes its positions on.
class GpsSurveyControllerC : public GUI::TabbedControllerC, public GBL::MeasurementC {
public:
    enum ControllerIdT { CTL_MeasStartController = 1 };

    explicit GpsSurveyControllerC(QuarrantModelC* model);

    void OnInitController() override;
    void OnControllerActivated() override;
    void OnControllerClosed(int exitCode) override;
    bool ConfirmClose(bool leaving) override;

    void OnF1Pressed() override;
    void OnF6Pressed() override;
    void OnSHF2Pressed() override;
    void OnSHF3Pressed() override;

    void UpdateDisplay(int state) override;
    void OnPositionUpdate(int code, int data) override;
    bool StopOccupation() override;

private:
    /// What the office program was told at the end of an occupation. It gives the point its name later.
    struct ReportedT {
        SDI::GpsMeasDataC m_measurement;
        SDI::PositionC m_position;
    };

    void HandleDriverEvent(int event);
    void HandleCommandEvent(int event, int data);
    void HandleFunctionEvent(int id);

    bool MakeRoomForNext();
    void BeginOccupation();
    void ReportOccupation();
    void StoreRequested(const StoreRequestC& request);
    bool StoreMeasurement();
    bool StorePoint(const ReportedT* reported);

    QuarrantModelC& m_model;
    GpsSurveyDialogC* m_pSurveyDlg = nullptr;  ///< held by this screen, as the map by its page
    MapViewCtrlC* m_pMapCtrl = nullptr;
    bool m_bInfoSent = false;
    StringC m_strOccupied;  ///< name of the point that was occupied last
    SDI::AntennaC m_antennaOccupied;
    std::shared_ptr<ReportedT> m_reported;
    OBS::ObserverC m_driverObserver{[this](int event, int) { HandleDriverEvent(event); }};
    OBS::ObserverC m_commandObserver{[this](int event, int data) { HandleCommandEvent(event, data); }};
    OBS::ObserverC m_functionObserver{[this](int id, int) { HandleFunctionEvent(id); }};
};

}  // namespace QRT
