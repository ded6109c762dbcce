/*
 * Measures the lean of a column from two points, base and top, as differences in east, north and
 * height. One command does the work, and its two variants differ in description, record name and
 * permitted lean. Execute leaves the differences and the tolerance in the application model, where
 * validation and storing pick them up, so it has to run before them. The page offers points rather
 * than columns and opens the results once both are taken.
 */
#include "GRD_ColumnInclinationController.h"

#include "ABL_AppSystemInfo.h"
#include "API_Assert.h"
#include "GRD_AppId.h"
#include "GRD_AppModel.h"
#include "GRD_Texts.h"
#include "GUIEx_GModelJvqPersistence.h"

#include <algorithm>
#include <cmath>

namespace GRD {
namespace {

/// A reference holds within its job only, so a point of the design is named.
void AddPoint(GUIEx::GModelJvqPersistence& values, const char* key, const char* designKey,
              const ODM::DbTechnicalPointRefC& point)
{
    // A record holds each end under one of two keys, either as a reference or as a plain name, so
    // a reader has to look for both.
    if (point.GetDatabase() == ABL::GetMeasurementJob()) {
        values.AddPointValue(key, point);
    } else {
        values.AddTextValue(designKey, point->GetName());
    }
}

}  // namespace

// A column 6.0 high may lean by 6.0 / 300 = 0.02.
ColumnInclinationGenerallyECmd::ColumnInclinationGenerallyECmd()
    : ColumnInclinationCmd(H_GRD_COL_INCLINATION_STOREY_GEN_E, "GirderonColInclGenE", 300.0)
{
}

// Half the divisor allows twice the lean: 6.0 / 150 = 0.04.
ColumnInclinationPortalFrameCmd::ColumnInclinationPortalFrameCmd()
    : ColumnInclinationCmd(H_GRD_COL_INCLINATION_STOREY_PORTAL_FRAME, "GirderonColInclPortalFrame", 150.0)
{
}

double ColumnInclinationCmd::GetToleranceFor(double height) const
{
    // The absolute value keeps the tolerance positive when the point chosen as top lies below the
    // base.
    return std::abs(height) / m_dHeightPerMetre;
}

bool ColumnInclinationCmd::CanExecute() const
{
    const ColumnPtrT base = GetAppModel()->GetSelectedColumn(1);
    const ColumnPtrT top = GetAppModel()->GetSelectedColumn(2);
    // Both ends need a height, because the tolerance is derived from the height difference. The
    // same point twice would give a height of zero and so a tolerance of zero.
    if (base->IsEmpty() || top->IsEmpty() || base->GetCenter().Is2D() || top->GetCenter().Is2D() ||
        base->GetTechPoint() == top->GetTechPoint()) {
        // This query also acts: it resets the navigation display, so that no values of an earlier
        // pair stay there.
        ResetGsvNavi();
        return false;
    }
    return true;
}

bool ColumnInclinationCmd::Execute()
{
    AppModel& model = *GetAppModel();
    const ColumnPtrT base = model.GetSelectedColumn(1);
    const ColumnPtrT top = model.GetSelectedColumn(2);
    if (!VERIFY(!base->IsEmpty()) || !VERIFY(!top->IsEmpty())) {
        return false;
    }
    const Point from = base->GetCenter();
    const Point to = top->GetCenter();
    const double height = to.GetZ() - from.GetZ();
    VERIFY(model.SetItemVal(AppModel::MI_TaskDescription, StringC(AT_AppId, m_iDescription)));
    // Top minus base, so a positive value leans east, and in the next line north.
    model.SetNumber(AppModel::MI_Delta1, to.GetX() - from.GetX());
    model.SetNumber(AppModel::MI_Delta2, to.GetY() - from.GetY());
    model.SetNumber(AppModel::MI_Delta3, height);
    model.SetNumber(AppModel::MI_Tolerance1, GetToleranceFor(height));
    if (GetGsvCanvas() != nullptr) {
        DrawResult(from, to);
        GetGsvCanvas()->DrawResultColumn(
            top, GetColour(height, std::max(std::abs(to.GetX() - from.GetX()), std::abs(to.GetY() - from.GetY()))));
        ShowOnPanel(height, GetToleranceFor(height));
    }
    return true;
}

/// At the height of the top, from the place over the base.
void ColumnInclinationCmd::DrawResult(const Point& base, const Point& top) const
{
    const double height = top.GetZ() - base.GetZ();
    // Base, east corner and north corner are all lifted to the height of the top, so each coloured
    // line shows one component of the lean at its true length.
    const Point overBase(base.GetX(), base.GetY(), top.GetZ());
    const Point east(top.GetX(), base.GetY(), top.GetZ());
    const Point north(base.GetX(), top.GetY(), top.GetZ());
    GsvCanvas& canvas = *GetGsvCanvas();
    canvas.ClearResults();
    canvas.AddResultLine({top, east}, GsvCanvas::CONSTRUCTION);
    canvas.AddResultLine({top, north}, GsvCanvas::CONSTRUCTION);
    canvas.AddResultLine({base, top}, GsvCanvas::CONSTRUCTION);
    canvas.DrawResultDiff(overBase, east, GetColour(height, top.GetX() - base.GetX()));
    canvas.DrawResultDiff(overBase, north, GetColour(height, top.GetY() - base.GetY()));
}

bool ColumnInclinationCmd::ValidateBeforeStore() const
{
    // Execute left the height here. It is passed for both directions, since east and north share
    // one tolerance.
    const double height = GetAppModel()->GetNumber(AppModel::MI_Delta3);
    return ValidateEastAndNorth(height, height, M_GRD_WRN_TOLERANCE_EXCEED_INCLE_INCLN,
                                M_GRD_WRN_TOLERANCE_INCLE_INCLN);
}

bool ColumnInclinationCmd::StoreResults()
{
    const ColumnPtrT base = GetAppModel()->GetSelectedColumn(1);
    const ColumnPtrT top = GetAppModel()->GetSelectedColumn(2);
    // An empty end stops the chain before anything is recorded.
    return VERIFY(!base->IsEmpty()) && VERIFY(!top->IsEmpty()) &&
           StoreRecord(m_szRecord, [&](GUIEx::GModelJvqPersistence& values) {
               constexpr int length = ODM::DbVariantC::VU_Length;
               AddPoint(values, "Base", "DesignName1", base->GetTechPoint());
               AddPoint(values, "Top", "DesignName2", top->GetTechPoint());
               values.AddItem(AppModel::MI_Delta1, "DeltaE", length)
                   .AddItem(AppModel::MI_Delta2, "DeltaN", length)
                   .AddItem(AppModel::MI_Delta3, "ColumnHeight", length)
                   .AddItem(AppModel::MI_Tolerance1, "Tolerance", length);
           });
}

void ColumnInclinationController::OnInitController()
{
    // Base and top are single points of one column, so the lists are switched to points before the
    // combos are made.
    GetAppModel()->Offer(AppModel::OF_Points);
    CreatePages(T_GRD_CHOOSE_COLUMN, H_GRD_CHOOSE_OR_MEAS_POINTS);
    AddColumnCombo(AppModel::MI_ColumnName1, I_GRD_SELECT_COLUMN, P_GRD_PT_BASE);
    AddColumnCombo(AppModel::MI_ColumnName2, I_GRD_SELECT_COLUMN, P_GRD_PT_TOP);
    SelectController::OnInitController();
}

void ColumnInclinationController::OnContinue()
{
    if (TakeColumns(2)) {
        OpenResults(T_GRD_COLUMN_INCLINATION, 2, ResultsController::SM_DropOldest);
    }
}

}  // namespace GRD
