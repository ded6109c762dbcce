#pragma once

#include "GBL_Measurement.h"
#include "GUI_TabbedController.h"
#include "ODM_DbGenericResultAccessor.h"
#include "ODM_DbTechnicalPoint.h"

#include <deque>

namespace GSV {
class GeospatialViewCtrlC;
}

namespace PLS {

class PulseModelC;

/// What points of this application have beside their position.
class DbPointResultAccessorC : public ODM::DbGenericResultAccessorC {
public:
    const char* GetAccessorName() const override { return "PulseDbPointResult"; }
};

/// Runs the GNSS survey and stores a point for each event of the receiver, or on demand.
class SurveyControllerC : public GUI::TabbedControllerC, public GBL::MeasurementC {
public:
    enum ControllerIdT { CTL_MeasStart = 1, CTL_PointEdit = 2, CTL_Event = 3 };

    explicit SurveyControllerC(PulseModelC* model);

    void OnInitController() override;
    void OnControllerActivated() override;
    void OnControllerClosed(int exitCode) override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    bool ConfirmClose(bool leaving) override;

    void OnF1Pressed() override;
    void OnF3Pressed() override;  ///< an event for trying out, without a label
    void OnSHF2Pressed() override;
    void OnSHF3Pressed() override;
    void OnSHF5Pressed() override;

    void UpdateDisplay(int state) override;
    bool Store() override;
    void ReportAveraging() override;
    void OnReceiverEvent(int code, int input) override;

private:
    bool StorePoint();
    void ShowEvent();

    PulseModelC& m_model;
    std::deque<ODM::DbTechnicalPointRefC> m_eventPoints;  ///< stored, their screens are still to come
    GSV::GeospatialViewCtrlC* m_pMap = nullptr;           ///< held by its page
    int m_iTestEvents = 0;
};

}  // namespace PLS
