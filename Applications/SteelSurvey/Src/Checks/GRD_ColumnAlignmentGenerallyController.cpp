/*
 * Checks how far a third column stands off the line through two others, seen in plan. The page
 * fills three combos, and once the choice is taken the results page opens. Execute projects the
 * third centre onto the line, puts offset and tolerance into the shared application model and
 * draws the result. StoreResults later reads those two values back from the model, so Execute has
 * to run first for the same choice.
 */
#include "GRD_ColumnAlignmentGenerallyController.h"

#include "API_Assert.h"
#include "GRD_AppId.h"
#include "GRD_AppModel.h"
#include "GRD_ColumnListIterator.h"
#include "GRD_DataManagementColumnCtrl.h"
#include "GRD_Texts.h"
#include "GUIEx_GModelJvqPersistence.h"

#include <algorithm>

namespace GRD {
namespace {

/// That of the first point that has one: all is drawn there.
double GetHeight(std::initializer_list<Point> points)
{
    // The order of the list is the order of preference, and 0.0 is the height when no point is 3D.
    const auto* const found = std::ranges::find_if(points, &Point::Is3D);
    return found != points.end() ? found->GetZ() : 0.0;
}

Point AtHeight(const Point& point, double height)
{
    return {point.GetX(), point.GetY(), height};
}

}  // namespace

// The tolerance does not depend on any length, which is why Execute can pass 0.0.
double ColumnAlignmentGenerallyCmd::GetToleranceFor(double) const
{
    return 0.01;
}

bool ColumnAlignmentGenerallyCmd::CanExecute() const
{
    // An empty column stands for a missing choice; a column that is chosen may still lack a
    // centre, so both are tested.
    const auto isUsable = [this](int number) {
        const ColumnPtrT column = GetAppModel()->GetSelectedColumn(number);
        return !column->IsEmpty() && !column->GetCenter().IsEmpty();
    };
    const auto isOther = [this](int number, int other) {  // an end stands in line with itself
        return GetAppModel()->GetSelectedColumn(number)->GetTechPoint() !=
               GetAppModel()->GetSelectedColumn(other)->GetTechPoint();
    };
    // The usability tests come first, so technical points are compared only for columns that are
    // filled. All three pairs are compared: equal ends would give no line, and an end checked
    // against its own line would show no offset.
    return isUsable(1) && isUsable(2) && isUsable(3) && isOther(1, 2) && isOther(3, 1) && isOther(3, 2);
}

bool ColumnAlignmentGenerallyCmd::Execute()
{
    AppModel& model = *GetAppModel();
    if (!VERIFY(CanExecute())) {
        return false;
    }
    const Point first = model.GetSelectedColumn(1)->GetCenter();
    const Point second = model.GetSelectedColumn(2)->GetCenter();
    const Point checked = model.GetSelectedColumn(3)->GetCenter();
    // Worked out in plan, so heights do not count. With the ends at (0, 0) and (10, 0) and the
    // checked centre at (4, 0.012), the foot is (4, 0) and the offset 0.012, which is beyond 0.01.
    // The offset is a distance and does not tell the side.
    const Point foot = Line(first, second).Project2D(checked);
    const double offset = checked.Distance2DTo(foot);
    VERIFY(model.SetItemVal(AppModel::MI_TaskDescription, StringC(AT_AppId, H_GRD_COL_ALG_GENERALLY)));
    model.SetNumber(AppModel::MI_Delta1, offset);
    model.SetNumber(AppModel::MI_Tolerance1, GetToleranceFor(0.0));
    if (GetGsvCanvas() != nullptr) {
        const double height = GetHeight({checked, second, first});
        // Clearing has to come before Draw, which only adds its lines and would otherwise be wiped
        // out.
        GetGsvCanvas()->ClearResults();
        Draw();
        GetGsvCanvas()->DrawResultDiff(AtHeight(checked, height), AtHeight(foot, height), GetColour(0.0, offset));
        GetGsvCanvas()->DrawResultColumn(model.GetSelectedColumn(3), GetColour(0.0, offset));
    }
    return true;
}

void ColumnAlignmentGenerallyCmd::Draw()
{
    const AppModel& model = *GetAppModel();
    const Point first = model.GetSelectedColumn(1)->GetCenter();
    const Point second = model.GetSelectedColumn(2)->GetCenter();
    // Draw needs only the two ends, so the reference line can be shown before a third column is
    // chosen.
    if (GetGsvCanvas() == nullptr || first.IsEmpty() || second.IsEmpty()) {
        return;
    }
    constexpr double beyondBothEnds = 0.2;
    const double height = GetHeight({model.GetSelectedColumn(3)->GetCenter(), first, second});
    const Line line(AtHeight(first, height), AtHeight(second, height));
    GsvCanvas& canvas = *GetGsvCanvas();
    // Ends 10 apart are enlarged by 2. The line itself is const and keeps its ends, so the two
    // construction lines below still start straight over or under the column centres.
    canvas.AddResultLine(line.Enlarge(beyondBothEnds * Line(first, second).Length()), GsvCanvas::REFERENCE);
    canvas.AddResultLine({line.GetStart(), first}, GsvCanvas::CONSTRUCTION);
    canvas.AddResultLine({line.GetEnd(), second}, GsvCanvas::CONSTRUCTION);
}

bool ColumnAlignmentGenerallyCmd::ValidateBeforeStore() const
{
    return ValidateDeviation(M_GRD_WRN_TOLERANCE_OFFSET);
}

bool ColumnAlignmentGenerallyCmd::StoreResults()
{
    const ColumnPtrT first = GetAppModel()->GetSelectedColumn(1);
    const ColumnPtrT second = GetAppModel()->GetSelectedColumn(2);
    const ColumnPtrT checked = GetAppModel()->GetSelectedColumn(3);
    return VERIFY(CanExecute()) && StoreRecord("GirderonColAlignGenerally", [&](GUIEx::GModelJvqPersistence& values) {
               constexpr int length = ODM::DbVariantC::VU_Length;
               values.AddItem(AppModel::MI_Delta1, "Offset", length)
                   .AddItem(AppModel::MI_Tolerance1, "Tolerance", length)
                   .AddItem(AppModel::MI_ColumnName1, "ColumnNameA")
                   .AddItem(AppModel::MI_ColumnName2, "ColumnNameB")
                   .AddItem(AppModel::MI_ColumnName3, "ColumnName");
               AddPlace(values, "AlignPtA", first->GetCenter());
               AddPlace(values, "AlignPtB", second->GetCenter());
               // The offset is a matter of plan, so east and north are enough for the checked
               // column.
               values.AddRealValue("Pt_E", checked->GetCenter().GetX());
               values.AddRealValue("Pt_N", checked->GetCenter().GetY());
           });
}

void ColumnAlignmentGenerallyController::OnInitController()
{
    AppModel& model = *GetAppModel();
    model.Offer(AppModel::OF_Columns);
    CreatePages(T_GRD_CHOOSE_COLUMN, H_GRD_CHOOSE_OR_MEAS_COLUMNS);
    AddColumnCombo(AppModel::MI_ColumnName1, I_GRD_SELECT_COLUMN_1, P_GRD_SELECT_COLUMN_1);
    AddColumnCombo(AppModel::MI_ColumnName2, I_GRD_SELECT_COLUMN_2, P_GRD_SELECT_COLUMN_2);
    auto* const checked = AddColumnCombo(AppModel::MI_ColumnName3, I_GRD_SELECT_COLUMN, P_GRD_SELECT_COLUMN);
    if (!model.GetMeasuredColumns().empty()) {  // the design stands in line with itself
        StringC key;
        // The combo selects by key, so the key is formatted by the combo's own iterator to match
        // its entries.
        checked->GetColumnListIterator().FormatColumnKey(key, *model.GetMeasuredColumns().front());
        VERIFY(checked->SelectColumn(key));
    }
    VERIFY(GetInputDialog()->Group(AppModel::MI_ColumnName1, AppModel::MI_ColumnName2));
    SelectController::OnInitController();
}

void ColumnAlignmentGenerallyController::OnContinue()
{
    if (TakeColumns(2)) {
        OpenResults(T_GRD_COLUMN_ALIGNENT_RES, 3, ResultsController::SM_DropLastButOne);
    }
}

}  // namespace GRD
