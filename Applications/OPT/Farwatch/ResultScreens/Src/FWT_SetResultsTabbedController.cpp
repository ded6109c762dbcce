/*
 * Builds the tabs for the results of a set: general counts, the table of points and a map. All of
 * them draw on one ResultsModel, which must be set before the controller starts, since the pages
 * are built from it. Each activation redraws the map from the model's current results, and F1
 * closes the screen once at least one point is marked.
 */
#include "FWT_SetResultsTabbedController.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "FWT_MapController.h"
#include "FWT_PositionResultsListIterator.h"
#include "FWT_ResultsMap.h"
#include "FWT_ResultsModel.h"
#include "FWT_SetResultsPointsTablePage.h"
#include "FWT_ShowMessage.h"
#include "FWT_Texts.h"
#include "FWT_ValuesPage.h"
#include "GSV_AppDataManager.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GSV_GeospatialViewDialog.h"
#include "GUI_ExitCode.h"
#include "GUI_MessageDialog.h"

#include <algorithm>

namespace FWT {

bool SetResultsTabbedController::SetModel(GUI::ModelC* model)
{
    // A model of another type is refused before the base class sees it, and the static_cast in
    // GetResultsModel relies on that.
    return VERIFY(dynamic_cast<ResultsModel*>(model) != nullptr) && TabbedControllerC::SetModel(model);
}

ResultsModel& SetResultsTabbedController::GetResultsModel() const
{
    return static_cast<ResultsModel&>(*GetModel());
}

void SetResultsTabbedController::OnInitController()
{
    SetTitle(StringC(AT_AppId, T_FWT_SET_RESULTS));
    SetKey(F1, StringC(0, HT_Continue));
    auto* const general =
        new ValuesPage(GetModel(), {{{ResultsModel::MI_SetName, StringC(AT_AppId, P_FWT_SET_ID), GUI::IC_String},
                                     {ResultsModel::MI_SetNumPts, StringC(AT_AppId, P_FWT_PTS_COUNT), GUI::IC_Int},
                                     {ResultsModel::MI_SetNumSets, StringC(AT_AppId, MD_FWT_SET_COUNT), GUI::IC_Int}}});
    VERIFY(AddPage(general, StringC(0, TT_GENERAL_TOK)));
    VERIFY(AddPage(new SetResultsPointsTablePage(GetResultsModel()), StringC(0, TT_DM_POINTS_TOK)));
    auto* const map = new GSV::GeospatialViewDialogC;
    // The pointer is taken while the dialog is at hand; MapController::Setup and later DrawMap
    // work through it.
    m_gsv = map->GetGsvCtrl();
    VERIFY(AddPage(map, StringC(0, TT_MAP_TOK)));
    MapController::Setup(*m_gsv);
    TabbedControllerC::OnInitController();
}

/// The screen serves again for another time and another set.
void SetResultsTabbedController::OnControllerActivated()
{
    DrawMap();
    TabbedControllerC::OnControllerActivated();
}

void SetResultsTabbedController::DrawMap()
{
    const auto set = GetResultsModel().GetMonitoringSet();
    if (!VERIFY(set != nullptr)) {
        return;
    }
    // Without this, the positions of the set shown before would stay on the map.
    m_gsv->GetAppDataManager()->Clear();
    const std::vector<PositionResults>& results = GetResultsModel().Results();
    for (const PositionPtrT& position : *set->GetCollection()) {
        // The result is matched by its design position and not by name. The loop runs over the set
        // and not over the results, so a position without a result is drawn too, with an empty
        // Point as its mean.
        const auto result = std::ranges::find(results, position, &PositionResults::DesignPos);
        // A prism that was hidden all the time has none.
        DrawMovedPosition(*position, result == results.end() ? Point() : result->AvgCoords, *set, *m_gsv, true);
    }
}

void SetResultsTabbedController::OnF1Pressed()
{
    constexpr unsigned number = 999;
    const int selected = GetResultsModel().GetResultsListIterator()->GetSelectedCount();
    if (selected == 0) {
        ShowMessage(GUI::MessageDialogC::MT_Error, number, StringC(AT_AppId, M_FWT_NO_PTS_SELECTED));
        return;
    }
    // The count goes into the model before closing, so that it is there for whoever reacts to
    // EC_KEY_CONT.
    GetResultsModel().SetItemVal(ResultsModel::MI_SetNumSelectedPts, selected);
    Close(EC_KEY_CONT);
}

}  // namespace FWT
