/*
 * Compares the measured centre of one column with its design point, separately in east and north.
 * Execute puts the way to the design, the design coordinates and a fixed tolerance into the
 * application model and draws the two components. Validation and storing work from those model
 * values, so they belong after Execute. The page needs a single column, which carries both the
 * measured and the design centre.
 */
#include "GRD_ColumnPositionAtBaseController.h"

#include "API_Assert.h"
#include "GRD_AppId.h"
#include "GRD_AppModel.h"
#include "GRD_Texts.h"
#include "GUIEx_GModelJvqPersistence.h"

#include <algorithm>
#include <cmath>

namespace GRD {

// The same limit applies to every column, so the argument is ignored and callers pass 0.0.
double ColumnPositionAtBaseCmd::GetToleranceFor(double) const
{
    return 0.01;
}

bool ColumnPositionAtBaseCmd::CanExecute() const
{
    const ColumnPtrT column = GetAppModel()->GetSelectedColumn(1);
    // Without a design point there is nothing to compare with, so a measured column alone is not
    // enough here.
    if (column->IsEmpty() || column->GetCenter().IsEmpty() || column->GetCenterDesignPt().IsEmpty()) {
        ResetGsvNavi();
        return false;
    }
    return true;
}

bool ColumnPositionAtBaseCmd::Execute()
{
    AppModel& model = *GetAppModel();
    const ColumnPtrT column = model.GetSelectedColumn(1);
    if (!VERIFY(!column->IsEmpty())) {
        return false;
    }
    const Point design = column->GetCenterDesignPt();
    // Design minus measured, the way the column has to move. With the design at 100.000 and the
    // column at 100.006 the result is -0.006, a move to the west.
    const double east = design.GetX() - column->GetCenter().GetX();
    const double north = design.GetY() - column->GetCenter().GetY();
    VERIFY(model.SetItemVal(AppModel::MI_TaskDescription, StringC(AT_AppId, H_GRD_POSITION_COLUMN_AT_BASE_RES)));
    model.SetNumber(AppModel::MI_Delta1, east);
    model.SetNumber(AppModel::MI_Delta2, north);
    // These three items carry the design position here; the spacing check uses the first two for
    // measured distances.
    model.SetNumber(AppModel::MI_Easting, design.GetX());
    model.SetNumber(AppModel::MI_Northing, design.GetY());
    model.SetNumber(AppModel::MI_Height, design.GetZ());
    model.SetNumber(AppModel::MI_Tolerance1, GetToleranceFor(0.0));
    if (GetGsvCanvas() != nullptr) {
        DrawResult(column, east, north);
        ShowOnPanel(design.GetZ(), GetToleranceFor(0.0));
    }
    return true;
}

/// The way to the design along both axes of the grid, from corners that hang on the measured centre.
void ColumnPositionAtBaseCmd::DrawResult(const ColumnPtrT& column, double east, double north) const
{
    const Point measured = column->GetCenter();
    // Adding the differences back gives the design position in plan, but at the measured height,
    // so the drawing stays level even if the design lies higher or lower.
    const Point design(measured.GetX() + east, measured.GetY() + north, measured.GetZ());
    const Point north1(measured.GetX(), design.GetY(), measured.GetZ());
    const Point east1(design.GetX(), measured.GetY(), measured.GetZ());
    GsvCanvas& canvas = *GetGsvCanvas();
    canvas.ClearResults();
    canvas.AddResultLine({measured, north1}, GsvCanvas::CONSTRUCTION);
    canvas.AddResultLine({measured, east1}, GsvCanvas::CONSTRUCTION);
    // Both ends of this line have the design's northing and differ only in east, hence the colour
    // of the east deviation. The next line is its counterpart for north.
    canvas.DrawResultDiff(north1, design, GetColour(0.0, east));
    canvas.DrawResultDiff(east1, design, GetColour(0.0, north));
    canvas.DrawResultColumn(column, GetColour(0.0, std::max(std::abs(east), std::abs(north))));
}

bool ColumnPositionAtBaseCmd::ValidateBeforeStore() const
{
    // The tolerance does not depend on a length, so both lengths are zero.
    return ValidateEastAndNorth(0.0, 0.0, M_GRD_WRN_TOLERANCE_EXCEED_DELTAE_DELTAN, M_GRD_WRN_TOLERANCE_DELTAE_DELTAN);
}

bool ColumnPositionAtBaseCmd::StoreResults()
{
    const ColumnPtrT column = GetAppModel()->GetSelectedColumn(1);
    return VERIFY(!column->IsEmpty()) &&
           StoreRecord("GirderonColPositionAtBase", [&column](GUIEx::GModelJvqPersistence& values) {
               constexpr int length = ODM::DbVariantC::VU_Length;
               // The name is written only if a design point is linked; the design coordinates go
               // into the record either way.
               if (!column->GetCenterDesign().IsNull()) {
                   values.AddTextValue("DesignName", column->GetCenterDesign()->GetName());
               }
               values.AddPointValue("ColumnId", column->GetCenterMeasured())
                   .AddItem(AppModel::MI_Easting, "DesignE", length)
                   .AddItem(AppModel::MI_Northing, "DesignN", length)
                   .AddItem(AppModel::MI_Height, "DesignH", length)
                   .AddItem(AppModel::MI_Delta1, "DeltaE", length)
                   .AddItem(AppModel::MI_Delta2, "DeltaN", length)
                   .AddItem(AppModel::MI_Tolerance1, "Tolerance", length);
           });
}

void ColumnPositionAtBaseController::OnInitController()
{
    CreatePages(T_GRD_CHOOSE_COLUMN, H_GRD_CHOOSE_OR_MEAS_COLUMNS);
    AddColumnCombo(AppModel::MI_ColumnName1, I_GRD_SELECT_COLUMN, P_GRD_SELECT_COLUMN);
    SelectController::OnInitController();
}

void ColumnPositionAtBaseController::OnContinue()
{
    // The results page opens only after the column has been taken; otherwise the choice stays on
    // display.
    if (TakeColumns(1)) {
        OpenResults(T_GRD_POSITION_COLUMN_AT_BASE_RES, 1, ResultsController::SM_DropOldest);
    }
}

}  // namespace GRD
