/*
 * Compares the measured height at the base of a column with its design height, allowing for a
 * plate, and shows the difference in the rows, on the map and in the stake panel. TakeDesignColumn
 * brings the chosen column and its design height into the model, and Compare then either runs the
 * command or clears the old answer. Choosing a column, entering a value and a change to the
 * columns all end in Compare. m_dDesignHeight remembers what the design said, which tells a height
 * typed by the user from one that changed in the design.
 */
#include "GRD_ColumnLevelAtBaseController.h"

#include "ABLEx_GsvTool.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "GRD_AppId.h"
#include "GRD_AppModel.h"
#include "GRD_DataManagementColumnCtrl.h"
#include "GRD_PointCheckController.h"
#include "GRD_Texts.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GSV_NavigationViewManager.h"
#include "GUIEx_GModelJvqPersistence.h"
#include "GUIEx_GModelPersistence.h"
#include "GUI_EditValueCtrl.h"

namespace GRD {
namespace {

// The fields whose events reach OnCtrlEvent: a chosen column brings its design height, an entered
// number a new comparison.
constexpr int INPUTS[] = {AppModel::MI_ColumnName1, AppModel::MI_Delta2, AppModel::MI_DesignHeight};
constexpr int CONFIG_VERSION = 1;

// Only the plate thickness is kept. Load and Save both build their storage here, so archive and
// items agree between them.
GUIEx::GModelPersistence MakeStorage()
{
    constexpr int archive = 104;
    GUIEx::GModelPersistence storage(AT_AppId, archive, GUIEx::GModelPersistence::AK_ConfigSet);
    storage.AddItems({AppModel::MI_Delta2});
    return storage;
}

}  // namespace

// The check.

double ColumnLevelAtBaseCmd::GetToleranceFor(double) const
{
    return 0.005;
}

// The plate thickness may be missing; Execute then counts it as 0. Asking is not without effect:
// when the answer is no, ResetGsvNavi is called.
bool ColumnLevelAtBaseCmd::CanExecute() const
{
    const AppModel& model = *GetAppModel();
    if (model.IsItemEmpty(AppModel::MI_Height) || model.IsItemEmpty(AppModel::MI_DesignHeight) ||
        model.GetItemWStr(AppModel::MI_ColumnName1).IsEmpty()) {
        ResetGsvNavi();
        return false;
    }
    return true;
}

// Leaves the heights and the thickness as they are, so Compare can run it again after each entry.
bool ColumnLevelAtBaseCmd::Execute()
{
    AppModel& model = *GetAppModel();
    const double plate = model.IsItemEmpty(AppModel::MI_Delta2) ? 0.0 : model.GetNumber(AppModel::MI_Delta2);
    // Zero when the measured height is one plate thickness below the design height, positive when
    // it is higher. Measured 99.983, design 100.000 and plate 0.020 give 0.003, which is within
    // 0.005; without the plate it would be -0.017.
    const double difference = model.GetNumber(AppModel::MI_Height) - model.GetNumber(AppModel::MI_DesignHeight) + plate;
    VERIFY(model.SetItemVal(AppModel::MI_TaskDescription, StringC(AT_AppId, H_GRD_COLUMN_LEVEL_AT_BASE)));
    model.SetNumber(AppModel::MI_Delta1, difference);
    model.SetNumber(AppModel::MI_Tolerance1, GetToleranceFor(0.0));
    if (GetGsvCanvas() != nullptr) {
        DrawResult(difference);
    }
    return true;
}

void ColumnLevelAtBaseCmd::DrawResult(double difference) const
{
    const AppModel& model = *GetAppModel();
    const Point measured(model.GetNumber(AppModel::MI_Easting), model.GetNumber(AppModel::MI_Northing),
                         model.GetNumber(AppModel::MI_Height));
    // At the same place in plan, so the arrow from the measured point is vertical.
    const Point wanted(measured.GetX(), measured.GetY(), model.GetNumber(AppModel::MI_DesignHeight));
    GsvCanvas& canvas = *GetGsvCanvas();
    canvas.ClearResults();
    canvas.DrawResultDiff(measured, wanted, GetColour(0.0, difference));
    // From above the arrow is a dot; the line to the design shows the colour.
    const Point design = model.GetSelectedColumn(1)->GetCenterDesignPt();
    // A column without a design point still gets the arrow and the dot.
    if (!design.IsEmpty()) {
        canvas.AddResultLine({design, wanted}, GetColour(0.0, difference));
    }
    canvas.DrawResultPlace(measured, GetColour(0.0, difference));
    if (MAT::StakeCalculatorC* const panel = GetPanel()) {
        constexpr int limits = 1;
        MAT::StakeDeltaC deltas;
        deltas.SetHeight(measured.GetZ());
        // The panel gets the opposite sign, the way still to go: 0.003 too high becomes -0.003.
        deltas.SetDeltaHeight(-difference);
        panel->SetVerticalTolerance(limits, GetToleranceFor(0.0), -GetToleranceFor(0.0));
        panel->SetDeltas(deltas);
        // Comes last, after both tolerance and deltas have been set.
        panel->Refresh();
    }
}

bool ColumnLevelAtBaseCmd::ValidateBeforeStore() const
{
    return ValidateDeviation(M_GRD_WRN_TOLERANCE_HEIGHT_DIFF);
}

bool ColumnLevelAtBaseCmd::StoreResults(GUI::ModelC* surveyModel)
{
    constexpr int length = ODM::DbVariantC::VU_Length;
    GUIEx::GModelJvqPersistence values(GUIEx::GModelJvqPersistence::PK_PointResult);
    // MI_Height is still the measured height here, as Execute does not replace it.
    values.AddItem(AppModel::MI_ColumnName1, "ColumnName")
        .AddItem(AppModel::MI_Delta1, "DeltaHeight", length)
        .AddItem(AppModel::MI_Delta2, "PlateThickness", length)
        .AddItem(AppModel::MI_Height, "MeasHeight", length)
        .AddItem(AppModel::MI_DesignHeight, "DesignHeight", length)
        .AddItem(AppModel::MI_Tolerance1, "Tolerance", length);
    return StorePointResult(surveyModel, "ColLevelAtBase", values);
}

// The screen.

ColumnLevelAtBaseController::ColumnLevelAtBaseController()
{
    SetTitle(StringC(AT_AppId, T_GRD_LEVEL_COLUMN_RES));
    SetTaskCmd(&m_cmd);
}

void ColumnLevelAtBaseController::OnInitController()
{
    AppModel& model = *GetAppModel();
    model.Offer(AppModel::OF_Design);
    MeasController::OnInitController();
    model.BeginTask();
    VERIFY(model.SetItemVal(AppModel::MI_TaskDescription, StringC(AT_AppId, H_GRD_COLUMN_LEVEL_AT_BASE)));
    LoadConfig();
    GetGsvCanvas().ActivateColumns(model.GetDesignColumns());
    // SetGsv checks that several objects can be selected on the map, which InitGsv switches on;
    // that has to have happened by now.
    m_binding.SetGsv(GetGsv());
    // The column field is the only one bound, so a tap goes there even while the thickness or the
    // height has the focus.
    m_binding.SetOption(GUIEx::GsvDataManagementBinding::BO_FirstVisible);
    m_binding.AddControl(GetComboLine(AppModel::MI_ColumnName1), StringC());
    for (const int id : INPUTS) {
        m_ctrlObserver.Attach(GetComboLine(id)->GetSubject());
    }
    m_columnsObserver.Attach(model.GetColumnsSubject());
    // Takes a column that the field may already show and makes the first comparison; without a
    // column it only compares.
    TakeDesignColumn();
}

void ColumnLevelAtBaseController::AddPages()
{
    using enum ResultRowT::KindT;
    MeasuredResultsPage::AddTo(*this, {{RK_Column, AppModel::MI_ColumnName1, P_GRD_RES_COL},
                                       {RK_Answer, AppModel::MI_Delta1, P_GRD_HT_DIFF, AppModel::MI_Tolerance1},
                                       {RK_Break},
                                       {RK_Length, AppModel::MI_Delta2, P_GRD_PLATE_THICKNESS},
                                       {RK_Length, AppModel::MI_DesignHeight, P_GRD_DESIGN_HT},
                                       {RK_Tolerance, AppModel::MI_Tolerance1, P_GRD_RES_TOL},
                                       {RK_Break},
                                       {RK_Note, AppModel::MI_TaskDescription}});
    constexpr double thickest = 100.0;
    // The difference adds the thickness, so a negative one would turn the correction round.
    GetComboLine(AppModel::MI_Delta2)->GetDistanceInputCtrl()->SetRange(0.0, thickest);
}

/// Shows the design, where the column is chosen.
void ColumnLevelAtBaseController::InitGsv()
{
    enum CommandT { CMD_TurnToHere = 1010, CMD_TurnToPoint = 1012 };
    GSV::GeospatialViewCtrlC& map = *GetGsv();
    map.GetNavigationViewManager()->GetStakeCalculator()->SetMode(MAT::StakeCalculatorC::SM_Height);
    // Without a design job the map keeps the jobs that it has.
    if (ODM::DbDatabaseC* const design = GetDesignJob()) {
        map.SetJobs({design});
    }
    // The binding set up in OnInitController requires this.
    map.GetSelection()->SetMultiSelectionMode(true);
    ABLEx::GsvTool menu(&map);
    menu.AddItem(CMD_TurnToHere, StringC(0, CM_TURN_TO_HERE_TOK));
    menu.AddItem(CMD_TurnToPoint, StringC(0, CM_TURN_TO_POINT_TOK));
}

void ColumnLevelAtBaseController::SetResultsApplication()
{
    NameResults("GirderonColLevelAtBase");
}

void ColumnLevelAtBaseController::LoadConfig()
{
    MakeStorage().Load(GetAppModel(), CONFIG_VERSION);
}

void ColumnLevelAtBaseController::SaveConfig()
{
    MakeStorage().Save(GetAppModel(), CONFIG_VERSION);  // with the card full the old thickness stays
}

// Thickness and design height are inputs that hold for the next measurement too, so they are read
// before the base class clears the numbers and put back afterwards.
void ColumnLevelAtBaseController::ClearNumbers()
{
    AppModel& model = *GetAppModel();
    const double plate = model.GetNumber(AppModel::MI_Delta2);
    const double designHeight = model.GetNumber(AppModel::MI_DesignHeight);
    MeasController::ClearNumbers();
    model.SetNumber(AppModel::MI_Delta2, plate);
    model.SetNumber(AppModel::MI_DesignHeight, designHeight);
}

void ColumnLevelAtBaseController::OnCtrlEvent(int event, int ctrlId)
{
    API::Log(LOG, 3, "OnCtrlEvent(%d,%d)", event, ctrlId);
    // A choice by a tap on the map comes here as well, since the binding raises the same event on
    // the field.
    if (event == GUI::EV_Chosen && ctrlId == AppModel::MI_ColumnName1) {
        TakeDesignColumn();
    } else if (event == GUI::EV_Entered) {
        SaveConfig();  // at once: after a power cut the plate would be that of another day
        Compare();
    }
}

/// The list that the field opens can correct the very column that is shown. A height typed on this page stays unless
/// that of the design changes.
void ColumnLevelAtBaseController::OnColumnsChanged(int event)
{
    if (event != AppModel::CE_Tell) {
        return;
    }
    // Both are read before TakeDesignColumn, which overwrites them.
    const double shown = GetAppModel()->GetNumber(AppModel::MI_DesignHeight);
    const double before = m_dDesignHeight;
    TakeDesignColumn();
    // NaN is not equal to itself, so a design that had no height and still has none needs the
    // second test. With 12.500 in the design and 12.480 typed, 12.480 comes back as long as the
    // design says 12.500; once it says 12.510, that stays.
    if (m_dDesignHeight == before || (GMP::IsNAN(m_dDesignHeight) && GMP::IsNAN(before))) {
        GetAppModel()->SetNumber(AppModel::MI_DesignHeight, shown);
        // TakeDesignColumn has already compared, but with the height of the design, so the result
        // must follow the restored one.
        Compare();
    }
}

void ColumnLevelAtBaseController::TakeDesignColumn()
{
    const auto* const field =
        dynamic_cast<const DataManagementColumnComboLine*>(GetComboLine(AppModel::MI_ColumnName1));
    const ColumnPtrT column = field != nullptr ? field->GetColumn() : nullptr;
    AppModel& model = *GetAppModel();
    // Emptied first, so that the chosen column becomes number 1, the one that DrawResult asks for.
    model.ClearSelectedColumns();
    if (column != nullptr) {
        VERIFY(model.SetItemVal(AppModel::MI_ColumnName1, column->GetName()));
        model.AddSelectedColumn(column);
        // Can be NaN, which OnColumnsChanged allows for.
        m_dDesignHeight = column->GetCenterDesignPt().GetZ();
        model.SetNumber(AppModel::MI_DesignHeight, m_dDesignHeight);
    }
    Compare();
}

void ColumnLevelAtBaseController::Compare()
{
    if (m_cmd.CanExecute()) {
        VERIFY(m_cmd.Execute());
        return;
    }
    // An answer to earlier inputs must not stay beside the new ones, neither in the row nor on the
    // map.
    VERIFY(GetAppModel()->SetItemEmpty(AppModel::MI_Delta1));
    GetGsvCanvas().ClearResults();
    const double height = GetAppModel()->GetNumber(AppModel::MI_Height);
    MAT::StakeDeltaC deltas;
    // The panel still shows the measured height while a column or design height is missing; the
    // second argument says whether there is one at all.
    deltas.SetHeight(height, !GMP::IsNAN(height));
    MAT::StakeCalculatorC& panel = *GetGsv()->GetNavigationViewManager()->GetStakeCalculator();
    panel.SetDeltas(deltas);
    panel.Refresh();
}

}  // namespace GRD
