#include "GRD_SurveyHandler.h"

#include "API_Assert.h"
#include "API_Log.h"
#include "GRD_AppId.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GUI_Controller.h"
#include "GUI_TabbedDialog.h"
#include "TBL_Measurement.h"
#include "TPI_Sensor.h"

namespace GRD {

SurveyHandler::SurveyHandler(GUI::ControllerC* controller) : m_controller(controller)
{
    m_initObserver.Attach(&m_subject);
}

GUI::TabbedDialogC* SurveyHandler::GetTabbedDialog() const
{
    return dynamic_cast<GUI::TabbedDialogC*>(m_controller->GetActiveDialog());
}

TBL::MeasurementC* SurveyHandler::GetMeasurement() const
{
    return dynamic_cast<TBL::MeasurementC*>(m_controller);
}

GSV::GeospatialViewCtrlC* SurveyHandler::FindGsv() const
{
    const GUI::TabbedDialogC* const dialog = GetTabbedDialog();
    if (!VERIFY(dialog != nullptr)) {
        return nullptr;
    }
    for (GUI::CtrlC* ctrl = dialog->GetFirstCtrl(); ctrl != nullptr; ctrl = dialog->GetNextCtrl(ctrl)) {
        if (auto* const map = dynamic_cast<GSV::GeospatialViewCtrlC*>(ctrl)) {
            return map;
        }
    }
    return nullptr;
}

void SurveyHandler::OnActivate()
{
    if (m_gsv == nullptr) {
        m_subject.Notify(0);
    }
}

void SurveyHandler::OnDeactivate()
{
    m_sensorObserver.Detach();
    m_distanceObserver.Detach();
}

void SurveyHandler::OnDeferredInit(int, int)
{
    m_initObserver.Detach();  // only once, found or not
    m_gsv = FindGsv();
    if (!VERIFY(m_gsv != nullptr)) {
        return;
    }
    m_sensorObserver.Attach(TPI::Sensor()->GetMeasSubject(0));
    if (VERIFY(GetMeasurement() != nullptr)) {
        m_distanceObserver.Attach(GetMeasurement()->GetDistSubject());
        GetTabbedDialog()->SetActivePage(0);
    }
}

void SurveyHandler::OnDistanceProcEvent(int event, int state)
{
    API::Log(LOG, 3, "SurveyHandler.OnDistanceProcEvent(%d,%d)", event, state);
}

void SurveyHandler::OnOptSensorEvent(int code, int argument)
{
    API::Log(LOG, 3, "SurveyHandler.OnOptSensorEvent(%d,%d)", code, argument);
    SDI::PositionC position;
    TPI::Sensor()->GetPosition(static_cast<unsigned short>(code), position);  // stays empty without a station
    const SDI::CoordinatePointC& place = position.GetCoordinates();
    API::Log(LOG, 3, " SensorPos (%f;%f;%f);", place.GetEasting(), place.GetNorthing(), place.GetHeight());
}

}  // namespace GRD
