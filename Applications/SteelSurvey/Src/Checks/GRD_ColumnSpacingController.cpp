/*
 * Compares the distance of two columns along east and north with the designed distance. Execute
 * takes both spacings from the centres, turns them into deviations with a sign and leaves these in
 * the application model together with measured lengths and tolerances. If either column lacks a
 * design point, the deviations stay undefined, and colouring and validation adapt to that. The
 * check of the building length reuses all of this with its own tolerance, description and record
 * name.
 */
#include "GRD_ColumnSpacingController.h"

#include "API_Assert.h"
#include "CTT_Compare.h"
#include "GRD_AppId.h"
#include "GRD_AppModel.h"
#include "GRD_Texts.h"
#include "GUIEx_GModelJvqPersistence.h"

#include <cmath>

namespace GRD {
namespace {

struct SpacingT {
    double m_dEast;
    double m_dNorth;
};

// The sign is kept, as it tells on which side of the first column the second one stands.
SpacingT GetSpacing(const Point& first, const Point& second)
{
    return {second.GetX() - first.GetX(), second.GetY() - first.GetY()};
}

/// Negative when too long. A column on the other side of a grid line is not as far away as designed.
double GetDeviation(double design, double measured)
{
    const bool isOnGridLine = CTT::Equal(design, 0.0);  // then neither side is the right one
    // With a design of 6.0, 5.98 measured gives 0.02, too short. With -6.0 and -6.03 the sign of
    // the design turns 0.03 into -0.03, too long. A column at -1.0 instead of 6.0 gives 7.0, where
    // comparing bare lengths would give only 5.0. On a grid line any distance counts as too long.
    return isOnGridLine ? -std::abs(measured) : std::copysign(1.0, design) * (design - measured);
}

}  // namespace

ColumnSpacingCmd::ColumnSpacingCmd() : ColumnSpacingCmd(H_GRD_COLUMN_SPACING_RES, "GirderonColSpacing") {}

ColumnBuildingLengthCmd::ColumnBuildingLengthCmd()
    : ColumnSpacingCmd(H_GRD_BUILDING_LENGTH_RES, "GirderonOverallLength")
{
}

double ColumnSpacingCmd::GetToleranceFor(double length) const
{
    // Both branches meet at 5.0, since (5 + 45) * 0.0002 = 0.01. Beyond that the tolerance grows
    // with the length: 10.0 allows 0.011.
    return CTT::IsLessEqual(length, 5.0) ? 0.01 : (length + 45.0) * 0.0002;
}

double ColumnBuildingLengthCmd::GetToleranceFor(double length) const
{
    if (CTT::IsLessEqual(length, 30.0)) {
        return 0.02;
    }
    // The three ranges join without a step: (30 + 50) * 0.00025 = 0.02, and at 250 both formulas
    // give 0.075. Changing one factor alone would make the tolerance jump at a limit.
    return CTT::IsGreaterEqual(length, 250.0) ? (length + 500.0) * 0.0001 : (length + 50.0) * 0.00025;
}

bool ColumnSpacingCmd::CanExecute() const
{
    const ColumnPtrT first = GetAppModel()->GetSelectedColumn(1);
    const ColumnPtrT second = GetAppModel()->GetSelectedColumn(2);
    // Design points are not required here, because Execute can also report distances alone.
    return !first->IsEmpty() && !second->IsEmpty() && !first->GetCenter().IsEmpty() && !second->GetCenter().IsEmpty() &&
           first->GetTechPoint() != second->GetTechPoint();
}

bool ColumnSpacingCmd::Execute()
{
    AppModel& model = *GetAppModel();
    const ColumnPtrT first = model.GetSelectedColumn(1);
    const ColumnPtrT second = model.GetSelectedColumn(2);
    if (!VERIFY(!first->IsEmpty()) || !VERIFY(!second->IsEmpty())) {
        return false;
    }
    const SpacingT measured = GetSpacing(first->GetCenter(), second->GetCenter());
    const Point designFirst = first->GetCenterDesignPt();
    const Point designSecond = second->GetCenterDesignPt();
    const bool hasDesign = !designFirst.IsEmpty() && !designSecond.IsEmpty();
    // Without a design the measured spacing takes its place, so that the tolerances still have a
    // length to start from.
    const SpacingT design = hasDesign ? GetSpacing(designFirst, designSecond) : measured;

    VERIFY(model.SetItemVal(AppModel::MI_TaskDescription, StringC(AT_AppId, m_iDescription)));
    const double lengthEast = std::abs(design.m_dEast);
    const double lengthNorth = std::abs(design.m_dNorth);
    // Lengths are shown without a sign; the side a column stands on has already gone into the
    // deviation.
    model.SetNumber(AppModel::MI_Easting, std::abs(measured.m_dEast));
    model.SetNumber(AppModel::MI_Northing, std::abs(measured.m_dNorth));
    // Undefined rather than zero, as zero would claim a perfect fit. ValidateBeforeStore
    // recognises the missing design by these empty items.
    model.SetNumber(AppModel::MI_Delta1, hasDesign ? GetDeviation(design.m_dEast, measured.m_dEast) : GMP::UNDEFINED);
    model.SetNumber(AppModel::MI_Delta2, hasDesign ? GetDeviation(design.m_dNorth, measured.m_dNorth) : GMP::UNDEFINED);
    model.SetNumber(AppModel::MI_Tolerance1, GetToleranceFor(lengthEast));
    model.SetNumber(AppModel::MI_Tolerance2, GetToleranceFor(lengthNorth));
    if (GetGsvCanvas() != nullptr) {
        const auto getColour = [&](double length, int deviation) {
            // The deviations are read back from the model, so they have to be set before the
            // drawing. Without a design there is nothing to judge, and the neutral colour is used.
            return hasDesign ? GetColour(length, model.GetNumber(deviation)) : GsvCanvas::CONSTRUCTION;
        };
        DrawResult(first->GetCenter(), second->GetCenter(), getColour(lengthEast, AppModel::MI_Delta1),
                   getColour(lengthNorth, AppModel::MI_Delta2));
    }
    return true;
}

void ColumnSpacingCmd::DrawResult(const Point& first, const Point& second, const char* colourEast,
                                  const char* colourNorth) const
{
    // The corner shares east with the first column and north with the second, so the two legs from
    // it are the north and the east spacing. Both are drawn level at the first column's height,
    // and a construction line joins the end to the real second centre.
    const Point corner(first.GetX(), second.GetY(), first.GetZ());
    const Point end(second.GetX(), second.GetY(), first.GetZ());
    GsvCanvas& canvas = *GetGsvCanvas();
    canvas.ClearResults();
    canvas.AddResultLine({end, second}, GsvCanvas::CONSTRUCTION);
    canvas.DrawResultDistance(first, corner, colourNorth);
    canvas.DrawResultDistance(end, corner, colourEast);
}

bool ColumnSpacingCmd::ValidateBeforeStore() const
{
    const AppModel& model = *GetAppModel();
    if (model.IsItemEmpty(AppModel::MI_Delta1) || model.IsItemEmpty(AppModel::MI_Delta2)) {
        return true;  // no design to keep to
    }
    // Measured length plus deviation gives back the designed length from which Execute took the
    // tolerance: 5.98 + 0.02 = 6.0. On a grid line the two cancel to zero. This holds while the
    // column stands on the designed side.
    return ValidateEastAndNorth(model.GetNumber(AppModel::MI_Easting) + model.GetNumber(AppModel::MI_Delta1),
                                model.GetNumber(AppModel::MI_Northing) + model.GetNumber(AppModel::MI_Delta2),
                                M_GRD_WRN_TOLERANCE_EXCEED_DELTAE_DELTAN, M_GRD_WRN_TOLERANCE_DELTAE_DELTAN);
}

bool ColumnSpacingCmd::StoreResults()
{
    const ColumnPtrT first = GetAppModel()->GetSelectedColumn(1);
    const ColumnPtrT second = GetAppModel()->GetSelectedColumn(2);
    return VERIFY(!first->IsEmpty()) && VERIFY(!second->IsEmpty()) &&
           StoreRecord(m_szRecord, [&](GUIEx::GModelJvqPersistence& values) {
               constexpr int length = ODM::DbVariantC::VU_Length;
               // Each name is written on its own, so one column may have a design name in the
               // record while the other has none.
               if (!first->GetCenterDesign().IsNull()) {
                   values.AddTextValue("DesignName1", first->GetCenterDesign()->GetName());
               }
               if (!second->GetCenterDesign().IsNull()) {
                   values.AddTextValue("DesignName2", second->GetCenterDesign()->GetName());
               }
               values.AddPointValue("ColumnId1", first->GetTechPoint())
                   .AddPointValue("ColumnId2", second->GetTechPoint())
                   .AddItem(AppModel::MI_Easting, "MeasSpacingE", length)
                   .AddItem(AppModel::MI_Northing, "MeasSpacingN", length)
                   .AddItem(AppModel::MI_Delta1, "DeltaSpacingE", length)
                   .AddItem(AppModel::MI_Delta2, "DeltaSpacingN", length)
                   .AddItem(AppModel::MI_Tolerance1, "ToleranceE", length)
                   .AddItem(AppModel::MI_Tolerance2, "ToleranceN", length);
           });
}

void ColumnSpacingController::OnInitController()
{
    CreatePages(T_GRD_CHOOSE_COLUMN, H_GRD_CHOOSE_OR_MEAS_COLUMNS);
    AddColumnCombo(AppModel::MI_ColumnName1, I_GRD_SELECT_COLUMN_1, P_GRD_SELECT_COLUMN_1);
    AddColumnCombo(AppModel::MI_ColumnName2, I_GRD_SELECT_COLUMN_2, P_GRD_SELECT_COLUMN_2);
    VERIFY(GetInputDialog()->Group(AppModel::MI_ColumnName1, AppModel::MI_ColumnName2));
    SelectController::OnInitController();
}

void ColumnSpacingController::OnContinue()
{
    if (TakeColumns(2)) {
        OpenResults(T_GRD_COLUMN_SPACING_RES, 2, ResultsController::SM_DropOldest);
    }
}

// The combos come from the inherited initialisation; only the title and the selection mode of the
// results differ.
void ColumnBuildingLengthController::OnContinue()
{
    if (TakeColumns(2)) {
        OpenResults(T_GRD_BUILDING_LENGTH_RES, 2, ResultsController::SM_DropLastButOne);
    }
}

}  // namespace GRD
