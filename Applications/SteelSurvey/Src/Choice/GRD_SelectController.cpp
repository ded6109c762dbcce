/*
 * Lets the user choose the columns for a task, and a line or area where there is a field for one,
 * on an input page or on the map. CreatePages() has to come first, since AddColumnCombo() and
 * AddLineCtrl() put their fields into its dialog and tie them to the map through m_binding. A new
 * choice or a newly shown view ends in Redraw(), which copies the fields into the model and lets
 * the command draw. OpenResults() lends the same command to the results screen, and F5 opens the
 * measuring menu, whose column returns through TakeMeasured().
 */
#include "GRD_SelectController.h"

#include "ABLEx_GsvTool.h"
#include "ABL_DataManagementPointCtrl.h"
#include "ABL_ReportDbError.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "GMP_Curve.h"
#include "GRD_AppId.h"
#include "GRD_AppModel.h"
#include "GRD_Controllers.h"
#include "GRD_DataManagementColumnCtrl.h"
#include "GRD_TaskCommand.h"
#include "GRD_Texts.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GSV_GeospatialViewDialog.h"
#include "GUI_ExitCode.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "ODM_DbError.h"

#include <algorithm>

namespace GRD {
namespace {

// TakeSelection() reads the fields in this order, which becomes the order of the columns in the
// model.
constexpr int COLUMN_FIELDS[] = {AppModel::MI_ColumnName1, AppModel::MI_ColumnName2, AppModel::MI_ColumnName3};

bool HasLength(const ODM::DbFeatureRefC& line)
{
    constexpr double shortest = 0.001;
    try {
        // A null line gives an empty pointer, which the cast below turns into null, so it counts
        // as having no length, just as a geometry that is not a curve.
        const auto geometry = line.IsNull() ? GMP::RefCountPtrC<GMP::GeometryBaseC>() : line->GetGeometry();
        const auto* const curve = dynamic_cast<const GMP::CurveC*>(geometry.Get());
        // The limit itself is too short: a length of 0.001 fails, 0.002 passes.
        return curve != nullptr && curve->GetLength() > shortest;
    } catch (const ODM::DbErrorC& error) {
        ABL::ReportDbError(error);
        // A line that can't be read is treated like one without length, after the error has been
        // reported.
        return false;
    }
}

}  // namespace

void SelectInputPage::CreateDialog(const StringC& description)
{
    auto* const dialog = new GUIEx::StandardDialog;
    dialog->SetText(description);
    VERIFY(AddDialog(DLG_Input, dialog, true));
    SetUserEventHandler(new GUI::UserEventHandlerC);
}

SelectController::SelectController()
{
    SetApplicationId(AT_AppId);
}

AppModel* SelectController::GetAppModel() const
{
    auto* const appModel = dynamic_cast<AppModel*>(GetModel());
    VERIFY(appModel != nullptr);
    return appModel;
}

// The pages.

void SelectController::CreatePages(int titleToken, int descriptionToken)
{
    SetTitle(StringC(AT_AppId, titleToken));
    // The model must be set by now. The input page is added before the map, in the same order as
    // on the results screen, so OpenResults() can hand over the number of the active page.
    GetAppModel()->BeginTask();
    CreateInputPage(descriptionToken);
    CreateGsv();
}

void SelectController::CreateInputPage(int descriptionToken)
{
    auto page = std::make_unique<SelectInputPage>();
    page->CreateDialog(StringC(AT_AppId, descriptionToken));
    if (VERIFY(AddPage(page.get(), "Input"))) {
        m_InputPage = page.release();
    }
}

void SelectController::CreateGsv()
{
    auto* const map = new GSV::GeospatialViewDialogC;
    m_gsv = map->GetGsvCtrl();
    m_gsv->OfferViewType(GSV::VT_Plan);
    m_gsv->SetJob(GetAppModel()->GetMeasJobHelper());
    m_gsv->GetSelection()->SetMultiSelectionMode(true);

    constexpr unsigned newPointsAndTurning = 14;
    constexpr int distanceBetweenPoints = 1013;
    ABLEx::GsvTool menu(m_gsv);
    menu.AddStandardItems(newPointsAndTurning);
    menu.AddItem(distanceBetweenPoints, StringC(0, HT_DistanceBetweenPoints));

    VERIFY(AddPage(map, StringC(0, HT_MapPage)));
    m_binding.SetGsv(m_gsv);
    // The canvas is used only when a tap arrives, so it may get its map two lines further down.
    m_binding.SetPointChooser([this](const GSV::ObjectKeyC& tapped) { return m_gsvCanvas.ChooseAtPlace(tapped); });
    m_binding.SetOption(GUIEx::GsvDataManagementBinding::BO_FirstVisible);
    m_gsvCanvas.SetGsvCtrl(m_gsv);
    // Only shown views are observed here. Taps reach the fields through m_binding, which needs no
    // selection observer of this class.
    m_showObserver.Attach(m_gsv->GetShownSubject());
}

GUIEx::StandardDialog* SelectController::GetInputDialog() const
{
    return m_InputPage != nullptr
               ? dynamic_cast<GUIEx::StandardDialog*>(m_InputPage->GetDialog(SelectInputPage::DLG_Input))
               : nullptr;
}

DataManagementColumnComboLine* SelectController::AddColumnCombo(int ctrlId, int promptToken, int labelToken)
{
    auto* const field = new DataManagementColumnComboLine(GetAppModel()->GetColumnList(), GetAppModel());
    field->SetLabel(StringC(AT_AppId, labelToken));
    VERIFY(GetInputDialog()->AddCtrl(field, ctrlId));
    // Steps each field on by the distance of its id from MI_ColumnName1, so that the fields don't
    // all begin alike: that field itself takes no step, an id 2 higher takes two.
    for (int before = AppModel::MI_ColumnName1; before < ctrlId; ++before) {
        field->Next();
    }
    m_binding.AddControl(field, StringC(AT_AppId, promptToken));
    // Attached after the steps above, which therefore don't reach OnCtrlEvent().
    m_ctrlObserver.Attach(field->GetSubject());
    return field;
}

ABL::DataManagementFeatureCtrlC* SelectController::AddLineCtrl(const GSV::JobVecT& jobs, FeatureKindT kind)
{
    auto* const field =
        kind == FK_Line ? new ABL::DataManagementLineCtrlC(jobs) : new ABL::DataManagementFeatureCtrlC(jobs.front());
    field->SetLabel(StringC(0, kind == FK_Line ? HT_Line : HT_Area));
    // Both kinds share one id, so TakeSelection() can read either through the common class. A
    // dialog has room for one of them.
    VERIFY(GetInputDialog()->AddCtrl(field, AppModel::MI_LineName));
    m_binding.AddControl(field, StringC());
    m_ctrlObserver.Attach(field->GetSubject());
    return field;
}

void SelectController::OnInitController()
{
    // Without CreatePages() there is no input page, and the controller stays uninitialised.
    if (!VERIFY(GetAppModel() != nullptr) || !VERIFY(m_InputPage != nullptr)) {
        return;
    }
    UpdateFunctionKeys();
    VERIFY(m_InputPage->SetModel(GetModel()));
    // The command needs model and canvas before the first Redraw() asks it to draw.
    GetTaskCmd().SetModel(GetModel());
    GetTaskCmd().SetGsvCanvas(&m_gsvCanvas);
    m_gsvCanvas.ActivateColumns(*GetAppModel()->GetColumnList());
    TabbedControllerC::OnInitController();
}

// The choice.

DataManagementColumnComboLine* SelectController::GetColumnCombo(int ctrlId) const
{
    return dynamic_cast<DataManagementColumnComboLine*>(GetInputDialog()->GetCtrl(ctrlId));
}

ColumnPtrT SelectController::GetColumnFromCombo(int ctrlId) const
{
    const auto* const field = GetColumnCombo(ctrlId);
    const ColumnPtrT column = field != nullptr && !field->IsHidden() ? field->GetColumn() : nullptr;
    // A missing, hidden or empty field gives a new column instead of null, so callers can ask
    // IsEmpty() at once.
    return column != nullptr ? column : Column::Create();
}

bool SelectController::TakeSelection(bool withMessages)
{
    AppModel& model = *GetAppModel();
    // The list is rebuilt from the filled fields only, so the columns move up when an earlier
    // field is empty.
    model.ClearSelectedColumns();
    for (const int id : COLUMN_FIELDS) {
        if (const ColumnPtrT column = GetColumnFromCombo(id); !column->IsEmpty()) {
            model.AddSelectedColumn(column);
        }
    }
    model.SetColumnNames(model.GetSelectedColumns());

    const auto* const lines =
        dynamic_cast<const ABL::DataManagementFeatureCtrlC*>(GetInputDialog()->GetCtrl(AppModel::MI_LineName));
    // A task without a line is valid. The name is emptied so that none from an earlier choice
    // remains in the model.
    if (lines == nullptr || lines->IsHidden() || lines->IsEmpty()) {
        VERIFY(model.SetItemEmpty(AppModel::MI_LineName));
        return true;
    }
    // The columns are already in the model at this point; false only says that the line can't be
    // used.
    if (!HasLength(lines->GetFeature())) {
        if (withMessages) {
            GUI::Tell(M_GRD_ERR_EMPTY_LINE, StringC(AT_AppId, M_GRD_ERR_EMPTY_LINE), GUI::MessageDialogC::MT_Error);
        }
        return false;
    }
    VERIFY(model.SetItemVal(AppModel::MI_LineName, lines->GetFeature()->GetName()));
    return true;
}

bool SelectController::TakeColumns(int count)
{
    AppModel& model = *GetAppModel();
    bool isComplete = TakeSelection(true);
    std::vector<ODM::DbTechnicalPointRefC> points;  // one of them may be chosen as measured and as design
    for (int number = 1; number <= count; ++number) {
        points.push_back(model.GetSelectedColumn(number)->GetTechPoint());
        // The point is already in the list when it is counted, so 1 means that it has not occurred
        // before. Choosing A twice gives 2 for the second one and the choice is refused.
        isComplete = isComplete && !points.back().IsNull() && std::ranges::count(points, points.back()) == 1;
    }
    // The partial choice is taken out of the model again. For several columns the hint asks for
    // the first if that is missing, and otherwise for the second, also when the same column was
    // chosen twice.
    if (!isComplete) {
        model.ClearSelectedColumns();
        GUI::ShowInfoText(StringC(AT_AppId, count == 1                ? I_GRD_SELECT_COLUMN
                                            : points.front().IsNull() ? I_GRD_SELECT_COLUMN_1
                                                                      : I_GRD_SELECT_COLUMN_2));
    }
    return isComplete;
}

void SelectController::Redraw(bool withMessages)
{
    // Cleared even if the new choice turns out unusable, or the drawing of the former one would
    // stay beside it.
    m_gsvCanvas.ClearResults();
    if (TakeSelection(withMessages)) {
        GetTaskCmd().Draw();
    }
}

void SelectController::OnCtrlEvent(int event, int ctrlId)
{
    API::Log(LOG, 3, "SelectController.OnCtrlEvent(%d,%d)", event, ctrlId);
    // Columns that come and go behind a further screen change the fields as well, but that screen has the model.
    if (event == GUI::EV_Chosen && IsActive()) {
        m_gsvCanvas.HighlightSelectedColumns();
        Redraw(true);
    }
}

void SelectController::OnGsvShowEvent(int a, int view)
{
    API::Log(LOG, 3, "SelectController.OnGsvShowEvent(%d,%d)", a, view);
    m_gsvCanvas.ClearColumns();
    m_gsvCanvas.DrawColumns(GetAppModel()->GetMeasuredColumns());
    // Redrawn columns are made active again only if columns were active before; another activation
    // is left alone.
    if (m_gsvCanvas.GetActivation() == GsvCanvas::GA_Columns) {
        m_gsvCanvas.ActivateColumns(*GetAppModel()->GetColumnList());
    }
    m_gsvCanvas.HighlightSelectedColumns();
    // Without messages, or each change of view would repeat the error about a line that is too
    // short.
    Redraw(false);
}

// Keys and further screens.

void SelectController::UpdateFunctionKeys()
{
    SetKey(F1, StringC(0, HT_Continue));
    SetKey(F5, StringC(AT_AppId, K_GRD_MEAS_REMEAS_COLUMN));
    SetKey(SHIFT_F2, StringC(0, HT_View));
    RefreshKeys();
}

void SelectController::OnF1Pressed()
{
    OnContinue();
}

void SelectController::OnF5Pressed()
{
    const GUI::ComboLineCtrlC* const current = m_binding.GetCurrentCtrl();
    // Remembered until the menu closes, because TakeMeasured() puts the new column into this
    // field. With no current field it is the first one.
    m_iMeasureFieldId = current != nullptr ? current->GetId() : AppModel::MI_ColumnName1;
    const auto* const field = GetColumnCombo(m_iMeasureFieldId);
    // The current field may be the one for the line, which is no column field; the menu then gets
    // null.
    auto menu = CreateMeasureMenu(field != nullptr ? field->GetColumn() : nullptr);
    menu->SetModel(GetModel());
    Open(CTL_MeasMenu, std::move(menu));
}

void SelectController::OnSHF2Pressed()
{
    m_gsv->ZoomAll();
}

void SelectController::OpenResults(int titleToken, int pointCount, ResultsController::SelectionModeT mode)
{
    auto results = std::make_unique<ResultsController>();
    results->SetTitle(StringC(AT_AppId, titleToken));
    // This moves the command to the canvas of the results. All settings must be made before
    // OpenStep(), as the results screen tests command and point count when it starts.
    results->SetCommand(&GetTaskCmd());
    results->SetPointCount(pointCount);
    results->SetSelectionMode(mode);
    results->SetFirstPage(GetActivePage());  // who chose on the map sees the colours at once
    OpenStep(std::move(results));
}

void SelectController::OpenStep(std::unique_ptr<GUI::ControllerC> step)
{
    // The step shares this controller's model, and must have it before it is opened. Ownership
    // passes on with Open().
    VERIFY(step->SetModel(GetModel()));
    Open(CTL_Results, std::move(step));
}

void SelectController::TakeMeasured(const MeasuredI& measured)
{
    auto* const field = GetColumnCombo(m_iMeasureFieldId);
    if (field != nullptr && field->SelectColumn(measured.GetLastObjectKey())) {
        // The field was changed by code and not by a tap, so the map has to be brought in line
        // before the next field becomes current.
        m_binding.UpdateGsvFromCtrls();
        m_binding.MoveOn(*field);  // or the top of a column would be measured in place of its base
        TakeSelection(false);      // who leaves now finds it here when he comes in again
    } else {
        // The field still holds another column, and nobody should take its result for that of the new one.
        GUI::ShowInfoText(GUI::FormatText(AT_AppId, I_GRD_NO_PLACE, measured.GetColumn()->GetName()));
    }
}

void SelectController::OnActiveControllerClosed(int id, int exitCode)
{
    if (id == CTL_MeasMenu && exitCode == EC_KEY_CONT) {
        // Only a menu left with continue delivers a column; with another exit code the fields stay
        // as they are. The menu is read before the base class handles its closing.
        TakeMeasured(dynamic_cast<const MeasuredI&>(*GetController(CTL_MeasMenu)));
    } else if (id == CTL_Results) {
        GetTaskCmd().SetGsvCanvas(&m_gsvCanvas);  // the one of the results goes with them
    }
    TabbedControllerC::OnActiveControllerClosed(id, exitCode);
}

}  // namespace GRD
