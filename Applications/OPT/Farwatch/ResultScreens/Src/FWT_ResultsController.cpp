/*
 * Leads the user from choosing a point group through the time range and the calculation to the
 * results and what is done with them. The list of sets is the first dialog; the later screens are
 * controllers that Run creates on first use and that share one ResultsModel. LoadSetDefinition has
 * to put a set into that model before the time filter opens, and Calculate has to succeed before
 * the results open. OnActiveControllerClosed decides from the closed screen and its exit code
 * which one follows.
 */
#include "FWT_ResultsController.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "FWT_MonitoringModel.h"
#include "FWT_PositionSetDbListIterator.h"
#include "FWT_PositionSetListCtrl.h"
#include "FWT_ResultsManageController.h"
#include "FWT_ResultsModel.h"
#include "FWT_SetResultsTabbedController.h"
#include "FWT_ShowMessage.h"
#include "FWT_Texts.h"
#include "FWT_TimeRangeFilterController.h"
#include "GUIEx_ProgressDialog.h"
#include "GUI_ExitCode.h"
#include "GUI_MessageDialog.h"
#include "GUI_TableDialog.h"

namespace FWT {
namespace {

using MessageT = GUI::MessageDialogC;

constexpr int DLG_Table = 1;

}  // namespace

// The list works on a MonitoringModel of its own; the ResultsModel for the screens comes only in
// OnInitController.
ResultsController::ResultsController() : m_uxList(new PositionSetListDynCtrl)
{
    VERIFY(m_uxList->SetModel(new MonitoringModel));
    VERIFY(AddDialog(DLG_Table, new GUI::TableDialogC(m_uxList), true));
}

// The cast rests on OnInitController, which sets a ResultsModel. Not to be called earlier.
ResultsModel& ResultsController::GetResultsModel() const
{
    return static_cast<ResultsModel&>(*GetModel());
}

void ResultsController::OnInitController()
{
    SetTitle(StringC(AT_AppId, T_FWT_SELECT_POINT_GROUP));
    SetModel(new ResultsModel);
    SetKey(F1, StringC(0, HT_Continue));
    ControllerC::OnInitController();
}

void ResultsController::OnControllerActivated()
{
    ControllerC::OnControllerActivated();
    // Selects the set worked on last when the user returns to the list. If the model has no set, a
    // name kept from before still applies.
    if (const auto set = GetResultsModel().GetSet(); set != nullptr) {
        m_setToSelect = set->GetName();
    }
    if (!m_setToSelect.IsEmpty()) {
        m_uxList->SetSelectedStr(m_setToSelect);
    }
}

void ResultsController::OnF1Pressed()
{
    if (LoadSetDefinition()) {
        Run(CTL_TimeRangeFilter);
    }
}

// Reads the chosen set from the database and hands it to the ResultsModel. An empty list or a
// failed read ends without a message here; a set without points or without measurements is
// explained to the user.
bool ResultsController::LoadSetDefinition()
{
    constexpr unsigned number = 8006;
    PositionSetDbListIterator& sets = *m_uxList->GetIterator();
    MonitoringModel model;
    if (sets.IsEmpty() || model.ReadSet(sets.GetCurrentItem()) != MonitoringModel::E_OK) {
        return false;
    }
    if (model.GetSet()->GetPointsCount() == 0) {
        ShowMessage(MessageT::MT_Warning, number, StringC(AT_AppId, M_FWT_SET_WITH_NO_POINTS));
        return false;
    }
    // Must come before GetSetCount, which is asked of the results model for this set. If there are
    // no measurements, the set remains in the model nevertheless.
    GetResultsModel().SetSet(model.GetSet());
    if (GetResultsModel().GetSetCount() <= 0) {
        ShowMessage(MessageT::MT_Warning, number, StringC(AT_AppId, M_FWT_SET_WITH_NO_MEASURES));
        return false;
    }
    return true;
}

void ResultsController::Run(ControllerID id)
{
    API::Log(LOG, 3, "RC.Run(%d)", int{id});
    if (GetController(id) == nullptr) {
        // The cast gives the inner choice a common type: the two controller classes are unrelated
        // pointers to the conditional operator otherwise. Any id other than the two tested yields
        // the manage screen.
        ControllerC* const controller = id == CTL_TimeRangeFilter ? new TimeRangeFilterController
                                        : id == CTL_SetResults
                                            ? static_cast<ControllerC*>(new SetResultsTabbedController)
                                            : new ResultsManageController;
        VERIFY(controller->SetModel(GetModel()));
        VERIFY(AddController(id, controller));
    }
    VERIFY(SetActiveController(id, true));
}

/// Screens further on stay as they are while the user goes back and forth.
void ResultsController::OnActiveControllerClosed(int id, int exitCode)
{
    const bool goesOn = exitCode == EC_KEY_CONT;
    // Quitting any screen ends the whole sequence, and so does continuing from the last one. Going
    // back from the last one leads to the results, and from there to the time filter.
    if (exitCode == EC_KEY_QUIT || (id == CTL_ManageResults && goesOn)) {
        VERIFY(Close(exitCode));
    } else if (id == CTL_ManageResults) {
        Run(CTL_SetResults);
    } else if (id == CTL_SetResults) {
        Run(goesOn ? CTL_ManageResults : CTL_TimeRangeFilter);
    } else if (id == CTL_TimeRangeFilter && goesOn) {
        Calculate();
    } else if (id == CTL_TimeRangeFilter) {
        // Back from the filter leads to the list of sets. The filter is removed, so that Run
        // builds a new one for the set chosen next.
        RemoveController(id);
    }
}

void ResultsController::Calculate()
{
    constexpr unsigned number = 999;
    ResultsModel::Error result = ResultsModel::NoError;
    {
        GUIEx::ProgressDialog progress;
        progress.SetTitle(StringC(AT_AppId, L_FWT_CALCULATING));
        progress.Show();
        result = GetResultsModel().Calculate(progress);
    }
    if (result == ResultsModel::NoMeasures) {
        ShowMessage(MessageT::MT_Error, number, StringC(AT_AppId, M_FWT_NO_MEAS_IN_INTERVAL));
    } else if (result == ResultsModel::DbError || result == ResultsModel::NoPositions) {
        ShowMessage(MessageT::MT_Warning, number, StringC(AT_AppId, M_FWT_UNHANDLING_ERROR));
    }
    // Any failure leads back to the time filter, where another interval can be chosen.
    Run(result == ResultsModel::NoError ? CTL_SetResults : CTL_TimeRangeFilter);
}

}  // namespace FWT
