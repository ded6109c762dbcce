/*
 * Hooks into a survey controller of the host and passes its events on through a subject of its
 * own. The first activation announces EV_Init and then runs OnDeferredInit, which finds the map,
 * announces EV_Ready, attaches the two observers and inserts the queued pages. After that,
 * distance and sensor events update the sensor position and are told to the listeners. Derived
 * classes extend OnDeferredInit and call this one first to have the map.
 */
#include "GRD_SurveyHandler.h"

#include "API_Assert.h"
#include "API_Log.h"
#include "GRD_AppId.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GUI_Controller.h"
#include "GUI_TabbedDialog.h"
#include "TBL_Measurement.h"
#include "TBL_SurveyModel.h"
#include "TPI_Sensor.h"

#include <utility>

namespace GRD {

SurveyHandler::SurveyHandler(GUI::ControllerC* controller) : m_controller(controller) {}

SurveyHandler::~SurveyHandler() = default;

GUI::TabbedDialogC* SurveyHandler::GetTabbedDialog() const
{
    return dynamic_cast<GUI::TabbedDialogC*>(m_controller->GetActiveDialog());
}

TBL::SurveyModelC* SurveyHandler::GetSurveyModel() const
{
    return dynamic_cast<TBL::SurveyModelC*>(m_controller->GetModel());
}

TBL::MeasurementC* SurveyHandler::GetMeasurement() const
{
    // The survey controller is itself the measurement, so this casts across to another of its base
    // classes; null when it has none.
    return dynamic_cast<TBL::MeasurementC*>(m_controller);
}

GSV::GeospatialViewCtrlC* SurveyHandler::FindGsv() const
{
    const GUI::TabbedDialogC* const dialog = GetTabbedDialog();
    if (!VERIFY(dialog != nullptr)) {
        return nullptr;
    }
    // The first map among the dialog's controls is taken.
    for (GUI::CtrlC* ctrl = dialog->GetFirstCtrl(); ctrl != nullptr; ctrl = dialog->GetNextCtrl(ctrl)) {
        if (auto* const map = dynamic_cast<GSV::GeospatialViewCtrlC*>(ctrl)) {
            return map;
        }
    }
    return nullptr;
}

void SurveyHandler::AddPage(std::unique_ptr<GUI::BaseDialogC> page, const StringC& title, const StringC& icon)
{
    m_pages.push_back({std::move(page), title, icon});
}

void SurveyHandler::InsertPages()
{
    // There is no test here because OnDeferredInit gets this far only after FindGsv found the map
    // in this very dialog.
    GUI::TabbedDialogC& dialog = *GetTabbedDialog();
    // The queue is emptied before the loop, so a page is never inserted twice.
    for (PageT& page : std::exchange(m_pages, {})) {
        // Each page goes to index 0: adding A and then B gives B, A and then the survey's own
        // pages.
        if (VERIFY(dialog.InsertPage(0, page.m_Dialog.get(), page.m_Title, page.m_Icon))) {
            // Only a successful insertion hands the page over to the dialog; otherwise the
            // unique_ptr deletes it.
            page.m_Dialog.release();
        }
    }
    dialog.SetActivePage(0);
}

void SurveyHandler::OnActivate()
{
    if (!std::exchange(m_bInitDone, true)) {  // only once, whether or not it finds the map
        // Listeners can still call AddPage now, as the pages are inserted only at the end of
        // OnDeferredInit.
        m_subject.Notify(EV_Init);
        OnDeferredInit(0, 0);
    }
}

void SurveyHandler::OnDeactivate()
{
    m_sensorObserver.Detach();
    m_distanceObserver.Detach();
}

void SurveyHandler::OnDeferredInit(int, int)
{
    m_gsv = FindGsv();
    // Without a map there is no EV_Ready, no observer is attached and the pages stay in the queue.
    if (!VERIFY(m_gsv != nullptr)) {
        return;
    }
    m_subject.Notify(EV_Ready);
    constexpr int afterTheSurvey = 2;  // which has its distance by then
    m_sensorObserver.Attach(TPI::Sensor()->GetMeasSubject(afterTheSurvey));
    if (VERIFY(GetMeasurement() != nullptr)) {
        m_distanceObserver.Attach(GetMeasurement()->GetDistSubject());
        InsertPages();
    }
}

void SurveyHandler::OnDistanceProcEvent(int event, int state)
{
    API::Log(LOG, 3, "SurveyHandler.OnDistanceProcEvent(%d,%d)", event, state);
    constexpr int handled = 1;
    if (state != handled) {
        return;
    }
    // The stored position belongs to the distance before. It is dropped before the listeners are
    // told, and OnOptSensorEvent sets the next one.
    if (event == TBL::ME_Completed) {
        m_sensorPosition = SDI::PositionC();
    }
    m_subject.Notify(EV_Distance, event);
}

void SurveyHandler::OnOptSensorEvent(int code, int argument)
{
    API::Log(LOG, 3, "SurveyHandler.OnOptSensorEvent(%d,%d)", code, argument);
    SDI::PositionC position;
    TPI::Sensor()->GetPosition(static_cast<unsigned short>(code), position);  // stays empty without a station
    const SDI::CoordinatePointC& place = position.GetCoordinates();
    API::Log(LOG, 3, " SensorPos (%f;%f;%f);", place.GetEasting(), place.GetNorthing(), place.GetHeight());
    // Stored before the notification, because listeners fetch it with GetSensorPosition.
    m_sensorPosition = position;
    m_subject.Notify(EV_Position);
}

}  // namespace GRD
