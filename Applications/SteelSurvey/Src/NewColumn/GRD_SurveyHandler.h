#pragma once

#include "API_String.h"
#include "GUI_ActivateListener.h"
#include "OBS_Observer.h"
#include "OBS_Subject.h"
#include "SDI_Position.h"

#include <memory>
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
    /// What the subject tells, with a second value where one is named.
    enum EventT {
        EV_Init = 1,      ///< the survey is shown for the first time
        EV_Ready = 2,     ///< GetGsv has the map
        EV_Distance = 3,  ///< a TBL::MeasEventT
        EV_Position = 4,  ///< GetSensorPosition has another one
    };

    explicit SurveyHandler(GUI::ControllerC* controller);
    ~SurveyHandler() override;

    /// A page for the survey's dialog, before the survey is shown for the first time. It comes in front of those that
    /// are there, and the last one added is the first to be seen.
    void AddPage(std::unique_ptr<GUI::BaseDialogC> page, const StringC& title, const StringC& icon = StringC());

    void OnActivate() override;
    void OnDeactivate() override;

    virtual void OnDeferredInit(int, int);
    virtual void OnDistanceProcEvent(int event, int state);
    virtual void OnOptSensorEvent(int code, int argument);

    OBS::SubjectC* GetSubject() { return &m_subject; }
    GSV::GeospatialViewCtrlC* GetGsv() const { return m_gsv; }  ///< null before OnDeferredInit
    GUI::TabbedDialogC* GetTabbedDialog() const;
    TBL::SurveyModelC* GetSurveyModel() const;
    TBL::MeasurementC* GetMeasurement() const;
    /// Of the last distance; empty when that has no place.
    const SDI::PositionC& GetSensorPosition() const { return m_sensorPosition; }

private:
    struct PageT {
        std::unique_ptr<GUI::BaseDialogC> m_Dialog;
        StringC m_Title;
        StringC m_Icon;
    };

    GSV::GeospatialViewCtrlC* FindGsv() const;
    void InsertPages();

    GUI::ControllerC* m_controller;
    GSV::GeospatialViewCtrlC* m_gsv = nullptr;
    bool m_bInitDone = false;
    std::vector<PageT> m_pages;  ///< that the survey has not got yet
    SDI::PositionC m_sensorPosition;
    OBS::SubjectC m_subject;
    OBS::ObserverC m_distanceObserver{[this](int event, int state) { OnDistanceProcEvent(event, state); }};
    OBS::ObserverC m_sensorObserver{[this](int code, int argument) { OnOptSensorEvent(code, argument); }};
};

}  // namespace GRD
