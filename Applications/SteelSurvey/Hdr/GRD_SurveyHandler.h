#pragma once

#include "API_String.h"
#include "GUI_ActivateListener.h"
#include "OBS_Observer.h"
#include "OBS_Subject.h"
#include "SDI_Position.h"

#include <vector>

namespace GSV {
class GeospatialViewCtrlC;
}
namespace GUI {
class BaseDialogC;
class ControllerC;
class TabbedDialogC;
}  // namespace GUI
namespace TBL {
class MeasurementC;
class SurveyModelC;
}  // namespace TBL

namespace GRD {

/// Listens to the host's point survey. Its map and pages are there from the first activation on; the survey owns this
/// object.
class SurveyHandler : public GUI::ActivateListenerI {
public:
    explicit SurveyHandler(GUI::ControllerC* controller);

    void OnActivate() override;
    void OnDeactivate() override;

    virtual void OnDeferredInit(int, int);
    virtual void OnDistanceProcEvent(int event, int state);
    virtual void OnOptSensorEvent(int code, int);

    GSV::GeospatialViewCtrlC* GetGsv() const { return m_gsv; }  ///< null before OnDeferredInit
    GUI::TabbedDialogC* GetTabbedDialog() const;
    TBL::SurveyModelC* GetSurveyModel() const;
    TBL::MeasurementC* GetMeasurement() const;

private:
    struct PageT {
        GUI::BaseDialogC* m_Dialog;
        StringC m_Title;
        StringC m_Icon;
    };

    GSV::GeospatialViewCtrlC* FindGsv() const;

    GUI::ControllerC* m_controller;
    GSV::GeospatialViewCtrlC* m_gsv = nullptr;
    std::vector<PageT> m_pages;  ///< to be put before the survey's own
    SDI::PositionC m_sensorPosition;
    OBS::SubjectC m_subject;
    OBS::ObserverC m_initObserver{[this](int a, int b) { OnDeferredInit(a, b); }};
    OBS::ObserverC m_distanceObserver{[this](int event, int state) { OnDistanceProcEvent(event, state); }};
    OBS::ObserverC m_sensorObserver{[this](int code, int b) { OnOptSensorEvent(code, b); }};
};

}  // namespace GRD
