/*
 * Keeps the column fields, the map selection and the model's list of chosen columns in step, and
 * runs the task's command on them. Both ways of choosing meet in UpdateModelFromFields(): a field
 * event leads there directly, while a tap is first sorted out in the map selection and then
 * written into the fields. From there the model is refilled, the map selection is rebuilt and
 * RunCommand() computes a result or notes the obstacle. Two flags, for having a result and for
 * having stored it, decide whether the store key is offered. Model, command and point count must
 * be set before OnInitController().
 */
#include "GRD_ResultsController.h"

#include "ABLEx_ClearSelectedObjects.h"
#include "ABLEx_GsvTool.h"
#include "ABL_MapCommandIds.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "GRD_AppId.h"
#include "GRD_AppModel.h"
#include "GRD_ColumnListIterator.h"
#include "GRD_DataManagementColumnCtrl.h"
#include "GRD_TaskCommand.h"
#include "GRD_Texts.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GSV_GeospatialViewDialog.h"
#include "GSV_NavigationViewManager.h"
#include "GUI_ExitCode.h"
#include "GUI_Message.h"
#include "GUI_Resource.h"

#include <algorithm>

namespace GRD {

ResultsController::ResultsController()
{
    SetApplicationId(AT_AppId);
}

// Null when there is no model or one of another class. OnInitController() tests for that once, and
// the other methods dereference the result without a test.
AppModel* ResultsController::GetAppModel() const
{
    auto* const appModel = dynamic_cast<AppModel*>(GetModel());
    VERIFY(appModel != nullptr);
    return appModel;
}

// Also points the command at this controller's canvas, so whoever lent the command must give it
// its own canvas again once this controller has closed.
void ResultsController::SetCommand(TaskCmd* command)
{
    if (VERIFY(command != nullptr)) {
        m_cmd = command;
        m_cmd->SetGsvCanvas(&m_gsvCanvas);
    }
}

// The pages.

void ResultsController::OnInitController()
{
    API::Log(LOG, 3, "ResultsController::OnInitController()");
    // The point count starts at -1, so a forgotten SetPointCount() ends here, before a page is
    // created.
    if (!VERIFY(GetAppModel() != nullptr) || !VERIFY(m_cmd != nullptr) || !VERIFY(m_PointCount > 0)) {
        return;
    }
    // The pages come first because UpdateModelFromFields() reads the fields and writes to the map.
    CreatePages();
    UpdateModelFromFields();
    m_columnsObserver.Attach(GetAppModel()->GetColumnsSubject());
    TabbedControllerC::OnInitController();
    SetActivePage(m_iFirstPage);
}

void ResultsController::CreatePages()
{
    auto page = std::make_unique<ResultsPage>();
    // CreateCtrls() picks its rows by the model's task, so the page needs the model before that
    // call.
    VERIFY(page->SetModel(GetModel()));
    page->CreateCtrls();
    if (VERIFY(AddPage(page.get(), "Results",
                       GUI::GetAppResourceUrl(AT_AppId, "TabIcons/SurveyProjection_$SCALEFACTOR$.png")))) {
        m_pPage = page.release();
    }
    // GetSelectedColumn() counts from 1, hence the increment before use: the first field takes
    // column 1, the second column 2.
    int number = 0;
    for (DataManagementColumnComboLine* const field : m_pPage->GetColumnFields()) {
        StringC key;
        field->GetColumnListIterator().FormatColumnKey(key, *GetAppModel()->GetSelectedColumn(++number));
        VERIFY(field->SelectColumn(key));
        // Attached after the field is filled, so this first choice does not come back through
        // OnCtrlEvent().
        m_ctrlObserver.Attach(field->GetSubject());
    }
    auto* const map = new GSV::GeospatialViewDialogC;
    m_gsv = map->GetGsvCtrl();
    m_gsvCanvas.SetGsvCtrl(m_gsv);  // marks what is tapped, before the result gets its colours
    InitGsv();
    // Added second, which makes the map page 1 for SetFirstPage() and the results page 0.
    VERIFY(AddPage(map, StringC(0, HT_MapPage)));
}

void ResultsController::InitGsv()
{
    m_gsv->OfferViewType(GSV::VT_Plan);
    const unsigned task = GetAppModel()->GetTask();
    // Navigation is offered for a position or an inclination, not for spacing, building length or
    // alignment.
    if (task == AppModel::CM_ColumnPositionAtBase || task == AppModel::CM_ColumnInclinationGenerallyE ||
        task == AppModel::CM_ColumnInclinationPortalFrame) {
        m_gsv->OfferViewType(GSV::VT_Navigation);
        m_gsv->GetNavigationViewManager()->GetStakeCalculator()->SetMode(MAT::StakeCalculatorC::SM_Plan);
    }
    m_gsv->SetJob(GetAppModel()->GetMeasJobHelper());
    m_gsv->GetSelection()->SetMultiSelectionMode(true);
    m_showObserver.Attach(m_gsv->GetShownSubject());
    m_selectionObserver.Attach(m_gsv->GetSelection()->GetSubject());

    constexpr unsigned turning = 8;
    ABLEx::GsvTool menu(m_gsv);
    menu.AddStandardItems(turning);
    menu.AddPlainItem(new ABLEx::ClearSelectedObjectCommand, StringC(0, CM_CLEAR_SELECTED_OBJECT_TOK),
                      ABL::CMD_CLEAR_SELECTED_OBJECT);
    menu.AddPlainItem(new ABLEx::ClearSelectedObjectsCommand, StringC(0, CM_CLEAR_SELECTED_OBJECTS_TOK),
                      ABL::CMD_CLEAR_SELECTED_OBJECTS);
}

// Fields, map and model hold the same columns.

void ResultsController::OnCtrlEvent(int event, int ctrlId)
{
    API::Log(LOG, 3, "ResultsController.OnCtrlEvent(%d,%d)", event, ctrlId);
    if (event == GUI::EV_Chosen) {
        m_shownViews.clear();  // or the map would still show the place of another column beside this result
        UpdateModelFromFields();
    }
}

/// A column can be measured again, or moved, in the list that a field opens.
void ResultsController::OnColumnsChanged(int event)
{
    // A column measured again may leave the list of chosen columns equal to the former one. The
    // comparison in UpdateModelFromFields() would then keep the stored flag, so it is reset here
    // first.
    if (event == AppModel::CE_Tell) {
        m_bStored = false;
        OnCtrlEvent(GUI::EV_Chosen, 0);
    }
}

void ResultsController::UpdateModelFromFields()
{
    AppModel& model = *GetAppModel();
    // A copy, because the model's own list is emptied on the next line and the comparison below
    // needs the old one.
    const ColumnVecT former = model.GetSelectedColumns();
    model.ClearSelectedColumns();
    for (const DataManagementColumnComboLine* const field : m_pPage->GetColumnFields()) {
        // Empty fields leave no gap: with fields 1 and 3 filled, the column of field 3 becomes
        // number 2. The list is then shorter than the point count of 3, and the command does not
        // run.
        if (!field->IsEmpty()) {
            model.AddSelectedColumn(field->GetColumn());
        }
    }
    model.SetResultsEmpty();
    m_gsvCanvas.ClearResults();
    UpdateGsvFromModel();
    // The order counts too: going from A, B to B, A makes the result storable again. This must
    // precede RunCommand(), which sets the keys by this flag.
    m_bStored = m_bStored && model.GetSelectedColumns() == former;
    RunCommand();
}

void ResultsController::UpdateGsvFromModel()
{
    API::Log(LOG, 3, "ResultsController.UpdateGsvFromModel()");
    GSV::SelectionC& selection = *m_gsv->GetSelection();
    // Selecting anew in the model's order makes item n of the map selection belong to the n-th
    // chosen column, which UpdateModelFromGsv() and the choice of the dropped point rely on.
    selection.Clear(GSV::OT_Point);
    for (const ColumnPtrT& column : GetAppModel()->GetSelectedColumns()) {
        const auto point = column->GetTechPoint();
        selection.Select({point.GetDatabase(), GSV::OT_Point, point.GetUniqueId()});
    }
    m_gsvCanvas.HighlightSelectedColumns();
}

void ResultsController::UpdateModelFromGsv()
{
    API::Log(LOG, 3, "ResultsController.UpdateModelFromGsv()");
    const GSV::SelectionC& selection = *m_gsv->GetSelection();
    unsigned index = 0;
    for (DataManagementColumnComboLine* const field : m_pPage->GetColumnFields()) {
        // Item n goes into field n and surplus fields are emptied: with two points and three
        // fields, the third becomes empty.
        if (index < selection.GetCount(GSV::OT_Point)) {
            StringC key;
            field->GetColumnListIterator().FormatObjectKey(key, selection.GetItem(GSV::OT_Point, index++));
            field->SelectColumn(key);
        } else {
            field->SetEmpty();
        }
    }
    UpdateModelFromFields();
}

/// A second tap on a chosen column takes it out of the selection, but it is still the one that was tapped.
void ResultsController::KeepTapped(int id)
{
    GSV::SelectionC& selection = *m_gsv->GetSelection();
    for (const ColumnPtrT& column : GetAppModel()->GetSelectedColumns()) {
        const auto point = column->GetTechPoint();
        const GSV::ObjectKeyC key{point.GetDatabase(), GSV::OT_Point, point.GetUniqueId()};
        // Selecting it again makes it the last item, where GetTapped() looks. The event carries
        // the id as an int, hence the cast.
        if (static_cast<int>(point.GetUniqueId()) == id && !selection.IsSelected(key)) {
            selection.Select(key);
        }
    }
}

/// The newest of the selection.
GSV::ObjectKeyC ResultsController::GetTapped() const
{
    // Needs at least one selected point, or the unsigned count minus 1 would wrap around.
    // KeepTapped() has to run first, since a second tap on the only chosen column empties the
    // selection.
    const GSV::SelectionC& selection = *m_gsv->GetSelection();
    return selection.GetItem(GSV::OT_Point, selection.GetCount(GSV::OT_Point) - 1).GetKey();
}

/// Base and top of one column: a tap on it can't mean anything else, and would exchange them.
bool ResultsController::IsChoiceAt(const GSV::ObjectKeyC& place) const
{
    const ColumnVecT& chosen = GetAppModel()->GetSelectedColumns();
    // The choice must be complete: with only the base chosen, a tap at the same place still gets
    // through and can add the top.
    return m_PointCount > 1 && chosen.size() == static_cast<std::size_t>(m_PointCount) &&
           m_gsvCanvas.AreAtPlace(place, chosen);
}

/// In place of the tapped column when that one is not meant.
void ResultsController::TakeNextAtPlace()
{
    GSV::SelectionC& selection = *m_gsv->GetSelection();
    const GSV::ObjectKeyC tapped = GetTapped();
    const GSV::ObjectKeyC chosen = m_gsvCanvas.ChooseAtPlace(tapped, true);
    if (chosen == tapped) {
        return;
    }
    // The model still holds the choice from before the tap. A tapped column found there was chosen
    // earlier and stays; otherwise it is selected only through this tap and makes way for the
    // other one.
    const bool wasChosen = std::ranges::any_of(GetAppModel()->GetSelectedColumns(), [&](const ColumnPtrT& column) {
        const auto point = column->GetTechPoint();
        return GSV::ObjectKeyC{point.GetDatabase(), GSV::OT_Point, point.GetUniqueId()} == tapped;
    });
    if (!wasChosen) {
        selection.Deselect(tapped);
    }
    // Taking it out first puts it at the end even if it was selected already, so it counts as the
    // newest.
    selection.Deselect(chosen);
    selection.Select(chosen);
}

void ResultsController::OnGsvSelectionEvent(int id, int type)
{
    API::Log(LOG, 3, "ResultsController.OnGsvSelectionEvent(%d,%d)", id, type);
    GSV::SelectionC& selection = *m_gsv->GetSelection();
    if (type == ABLEx::SELECTION_CLEARED) {
        selection.Clear();
    } else if (type == GSV::OT_Point) {
        KeepTapped(id);
        if (IsChoiceAt(GetTapped())) {
            // Undoes what the tap did to the map selection. Fields and result stay as they are.
            UpdateGsvFromModel();
            return;
        }
        TakeNextAtPlace();
        const unsigned count = selection.GetCount(GSV::OT_Point);
        if (count > static_cast<unsigned>(m_PointCount)) {
            // With a point count of 2 and A, B, C selected, SM_DropOldest removes item 0 and
            // leaves B, C, while the other mode removes item 3 - 2 = 1 and leaves A, C. With a
            // point count of 1 both remove item 0.
            const unsigned dropped = m_eSelectionMode == SM_DropOldest ? 0 : count - 2;
            selection.Deselect(selection.GetItem(GSV::OT_Point, dropped).GetKey());
        }
    } else {
        return;
    }
    UpdateModelFromGsv();
}

void ResultsController::OnGsvShowEvent(int, int view)
{
    API::Log(LOG, 3, "ResultsController.OnGsvShowEvent(p1,%d)", view);
    AppModel& model = *GetAppModel();
    // insert() reports true only for a view not shown since the set was last cleared, so coming
    // back to a view keeps the user's zoom.
    if (m_shownViews.insert(view).second) {
        m_gsvCanvas.ZoomToColumns(model.GetSelectedColumns());
    }
    m_gsvCanvas.ClearResults();
    m_gsvCanvas.ClearColumns();
    m_gsvCanvas.DrawColumns(model.GetMeasuredColumns());
    m_gsvCanvas.ActivateColumns(*model.GetColumnList());
    // Selects and highlights the columns just redrawn. The command then has to run again because
    // its drawing was cleared above.
    UpdateGsvFromModel();
    RunCommand();
}

// The result.

void ResultsController::RunCommand()
{
    AppModel& model = *GetAppModel();
    const bool isComplete = model.GetSelectedColumns().size() == static_cast<std::size_t>(m_PointCount);
    // Reset before anything can fail, so a path that does not reach a successful Execute() leaves
    // no store key behind.
    m_bHasResult = false;
    m_cmd->ResetGsvNavi();
    model.SetResultsNumericEmpty();
    if (isComplete) {
        model.SetColumnNames(model.GetSelectedColumns());
        m_cmd->SetModel(&model);
        // A refusal by CanExecute() is an expected case whose reason goes into the note of the
        // results page. A failure of Execute() after that is not expected, hence the check.
        m_bHasResult = m_cmd->CanExecute() && VERIFY(m_cmd->Execute());
        if (m_bHasResult) {
            m_gsv->GetSelection()->Clear(GSV::OT_AppData);  // selected outlines would cover the colours of the result
        } else {
            VERIFY(model.SetItemVal(AppModel::MI_TaskDescription, m_cmd->GetObstacle()));
        }
    }
    UpdateFunctionKeys();
}

void ResultsController::UpdateFunctionKeys()
{
    SetKey(F1, StringC(0, HT_Continue));
    if (m_bHasResult && !m_bStored) {
        SetKey(F3, StringC(0, HT_Store));
    } else {
        RemoveKey(F3);
    }
    SetKey(SHIFT_F2, StringC(0, HT_View));
    RefreshKeys();
}

bool ResultsController::Store()
{
    // Stops at the first refusal: nothing is validated without an unstored result, and nothing is
    // stored when the validation fails.
    return m_bHasResult && !m_bStored && m_cmd->ValidateBeforeStore() && m_cmd->StoreResults();
}

void ResultsController::OnF1Pressed()
{
    // Closes without calling Store(), so a result that F3 has not stored is not written here.
    Close(EC_KEY_CONT);
}

void ResultsController::OnF3Pressed()
{
    if (Store()) {
        GUI::ShowInfoText(StringC(AT_AppId, I_GRD_RESULTS_STORED));
        // Only after success, so that a refused result keeps its key and can be tried again.
        m_bStored = true;
        UpdateFunctionKeys();
    }
}

void ResultsController::OnSHF2Pressed()
{
    m_gsv->ZoomAll();
}

void ResultsController::OnControllerClosed(int exitCode)
{
    m_gsvCanvas.ClearResults();
    TabbedControllerC::OnControllerClosed(exitCode);
}

}  // namespace GRD
