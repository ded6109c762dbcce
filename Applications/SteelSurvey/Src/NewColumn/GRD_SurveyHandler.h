#pragma once

#include "GUI_ActivateListener.h"
#include "OBS_Observer.h"
#include "OBS_Subject.h"

namespace GSV {
class GeospatialViewCtrlC;
}
namespace GUI {
class ControllerC;
class TabbedDialogC;
}  // namespace GUI
namespace TBL {
class MeasurementC;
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
    virtual void OnOptSensorEvent(int code, int argument);

    GSV::GeospatialViewCtrlC* GetGsv() const { return m_gsv; }  ///< null before OnDeferredInit
    GUI::TabbedDialogC* GetTabbedDialog() const;
    TBL::MeasurementC* GetMeasurement() const;

private:
    GSV::GeospatialViewCtrlC* FindGsv() const;

    GUI::ControllerC* m_controller;
    GSV::GeospatialViewCtrlC* m_gsv = nullptr;
    OBS::SubjectC m_subject;
    OBS::ObserverC m_initObserver{[this](int a, int b) { OnDeferredInit(a, b); }};
    OBS::ObserverC m_distanceObserver{[this](int event, int state) { OnDistanceProcEvent(event, state); }};
    OBS::ObserverC m_sensorObserver{[this](int code, int argument) { OnOptSensorEvent(code, argument); }};
};

}  // namespace GRD
