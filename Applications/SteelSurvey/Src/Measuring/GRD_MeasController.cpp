#include "GRD_MeasController.h"

#include "ABLEx_ClearSelectedObjects.h"
#include "API_Assert.h"
#include "GRD_AppId.h"
#include "GRD_AppModel.h"
#include "GRD_TaskCommand.h"
#include "GRD_Texts.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "GUI_TabbedDialog.h"
#include "TBL_MeasResults.h"
#include "TBL_SurveyModel.h"
#include "TPI_Sensor.h"

namespace GRD {

void MeasController::SetTaskCmd(TaskCmd* command)
{
    if (VERIFY(command != nullptr)) {
        m_cmd = command;
        m_cmd->SetGsvCanvas(&GetGsvCanvas());
    }
}

void MeasController::OnInitController()
{
    VERIFY(m_cmd != nullptr && m_cmd->SetModel(GetModel()));
    MeasScreen::OnInitController();
    ClearResults();
    m_selectionObserver.Attach(GetGsv()->GetSelection()->GetSubject());
    m_positionObserver.Attach(GetSurveyModel()->GetPositionSubject());
    for (int page = 0; page < GetTabbedDialog()->GetPageCount(); ++page) {
        if (dynamic_cast<const TabPage*>(GetPage(page)) != nullptr) {
            SetActivePage(page);  // a few millimetres are no more than a dot on the map
            break;
        }
    }
}

void MeasController::OnControllerActivated()
{
    if (const Point place = m_place; !place.IsEmpty()) {
        TakePlace(place);
    }
    MeasScreen::OnControllerActivated();
}

void MeasController::RunCommand()
{
    if (VERIFY(m_cmd != nullptr) && m_cmd->CanExecute() && !m_cmd->Execute()) {
        ClearResults();
    }
}

void MeasController::ClearNumbers()
{
    GetAppModel()->SetResultsNumericEmpty();
}

void MeasController::ClearResults()
{
    m_place.SetEmpty();
    ClearNumbers();
    GetGsvCanvas().ClearResults();
    if (m_cmd != nullptr) {
        m_cmd->ResetGsvNavi();
        m_cmd->Draw();
    }
}

/// What the command can't compute here must not keep the result of the place before.
void MeasController::TakePlace(const Point& place)
{
    ClearResults();
    m_place = place;
    AppModel& model = *GetAppModel();
    model.SetNumber(AppModel::MI_Easting, place.GetX());
    model.SetNumber(AppModel::MI_Northing, place.GetY());
    model.SetNumber(AppModel::MI_Height, place.GetZ());
    RunCommand();
}

void MeasController::OnMeasurementEvent(int event, int state)
{
    if (event == TBL::ME_Started || event == TBL::ME_Failed) {
        ClearResults();  // when there is no distance, that of the column before must not pass for this one's
    }
    MeasScreen::OnMeasurementEvent(event, state);
}

void MeasController::OnF2Pressed()
{
    const bool clears = GetMeasState() == MS_Averaging;
    MeasScreen::OnF2Pressed();
    if (clears) {
        ClearResults();
    }
}

/// Of a new distance, or of the last one with another prism height. None once a tracked prism is lost.
void MeasController::TakeMeasured()
{
    GSV::SelectionC& selection = *GetGsv()->GetSelection();
    if ((m_uOptions & MO_PointsFromMap) != 0 && selection.GetItemCount() > 0) {
        selection.Clear();
    }
    TakePlace(Point(GetSurveyModel()->GetCurrentPosition().GetCoordinates()));
}

void MeasController::OnGsvSelectionEvent(int, int type)
{
    const GSV::SelectionC& selection = *GetGsv()->GetSelection();
    if (type == ABLEx::SELECTION_CLEARED) {
        ClearResults();
    } else if (type == GSV::OT_Point && (m_uOptions & MO_PointsFromMap) != 0 && selection.GetItemCount() > 0) {
        TPI::Sensor()->ResetDist();  // the distance from before belongs to another place
        const auto point = selection.GetItem(selection.GetItemCount() - 1).GetPointRef();
        if (const Point place = GetPlace(point); !place.IsEmpty()) {
            TakePlace(place);
        }
    }
}

bool MeasController::ValidateMeasData()
{
    return MeasScreen::ValidateMeasData() && m_cmd->ValidateBeforeStore();
}

bool MeasController::Store()
{
    if ((m_uOptions & MO_PointsFromMap) != 0 && GetGsv()->GetSelection()->GetItemCount() > 0) {
        GUI::ShowInfoText(StringC(AT_AppId, I_GRD_STORED_BEFORE));
        return false;
    }
    if (!StorePoint([this](const auto&) { return m_cmd->StoreResults(GetSurveyModel()); })) {
        return false;
    }
    // Who measures and stores with one key has not seen it yet.
    if (const GUI::ComboLineCtrlC* const result = GetComboLine(AppModel::MI_Delta1)) {
        const AppModel& model = *GetAppModel();
        GUI::ShowInfoText(GUI::FormatText(
            AT_AppId, I_GRD_CHECK_STORED, GetMeasResults()->GetStoredPoint()->GetName(), result->GetLabel(),
            GUI::FormatDeviation(model.GetNumber(AppModel::MI_Delta1), model.GetNumber(AppModel::MI_Tolerance1))));
    }
    ClearResults();
    UpdateDisplay(GetMeasState());
    return true;
}

}  // namespace GRD
