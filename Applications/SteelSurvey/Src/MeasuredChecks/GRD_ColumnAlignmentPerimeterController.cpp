/*
 * Finds how far a measured point lies off a reference, which is either the line through the
 * centres of two columns or a named line of a job. The controller lets the user choose the
 * reference, and OnContinue checks it, saves the settings and opens the measuring step with the
 * command. Execute projects the point, puts offset, distance along and foot into the application
 * model and draws them; StoreResults later reads them from there. IsLineUsed picks the branch in
 * every one of these steps, so it must not change between Execute and StoreResults.
 */
#include "GRD_ColumnAlignmentPerimeterController.h"

#include "ABLEx_GsvTool.h"
#include "ABL_AppSystemInfo.h"
#include "ABL_DBCommonFunctions.h"
#include "ABL_ReportDbError.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GMP_Polycurve.h"
#include "GMP_Segment.h"
#include "GRD_AppId.h"
#include "GRD_AppModel.h"
#include "GRD_PointCheckController.h"
#include "GRD_Texts.h"
#include "GUIEx_GModelJvqPersistence.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbError.h"

#include <algorithm>

namespace GRD {
namespace {

using PolycurvePtrT = GMP::RefCountPtrC<GMP::PolycurveC>;

/// Measured lines count before designed ones.
GSV::JobVecT GetJobs()
{
    ODM::DbDatabaseC* const measured = ABL::GetMeasurementJob();
    ODM::DbDatabaseC* const design = GetDesignJob();
    // One entry when there is no design, or when the design is the measurement job itself, so that
    // no job is searched or shown twice.
    return design == nullptr || design == measured ? GSV::JobVecT{measured} : GSV::JobVecT{measured, design};
}

// Null both when no job has the line and when reading failed; the error has been reported by then,
// so callers treat the two alike.
PolycurvePtrT FindLine(const StringC& name)
{
    try {
        for (ODM::DbDatabaseC* const job : GetJobs()) {
            if (const PolycurvePtrT line = ABL::DBCommonFunctionsC::FindLine(job, name); line.Get() != nullptr) {
                return line;
            }
        }
    } catch (const ODM::DbErrorC& error) {
        ABL::ReportDbError(error);
    }
    return {};
}

/// That of the line below or above a foot on it.
double GetHeightOn(const Line& line, const Point& foot)
{
    const double length = line.GetStart().Distance2DTo(line.GetEnd());
    // A vertical line has no length in plan to divide by, so the height of its start is taken.
    // Written as a negation, the test catches NaN as well.
    if (!(length > 0.0)) {
        return line.GetStart().GetZ();
    }
    // The dot product over the length gives the distance along in plan, negative before the start.
    // From (0,0,10) to (4,0,12) with the foot at (1,0), it is 4 / 4 = 1, and the height becomes 10
    // + 1 / 4 * 2 = 10.5. Beyond the ends the slope simply goes on.
    const double along = ((foot.GetX() - line.GetStart().GetX()) * (line.GetEnd().GetX() - line.GetStart().GetX()) +
                          (foot.GetY() - line.GetStart().GetY()) * (line.GetEnd().GetY() - line.GetStart().GetY())) /
                         length;
    return line.GetStart().GetZ() + along / length * (line.GetEnd().GetZ() - line.GetStart().GetZ());
}

}  // namespace

// The same for whatever value is passed, so Execute can ask with 0.0.
double ColumnAlignmentPerimeterCmd::GetToleranceFor(double) const
{
    return 0.01;
}

Line ColumnAlignmentPerimeterCmd::GetColumnLine() const
{
    return {GetAppModel()->GetSelectedColumn(1)->GetCenter(), GetAppModel()->GetSelectedColumn(2)->GetCenter()};
}

// The height is not asked for, as the offset is one in plan. For a line only the name is checked;
// one that cannot be found makes Execute fail instead. Two columns have to differ and their
// centres must span a line.
bool ColumnAlignmentPerimeterCmd::CanExecute() const
{
    const AppModel& model = *GetAppModel();
    if (model.IsItemEmpty(AppModel::MI_Easting) || model.IsItemEmpty(AppModel::MI_Northing)) {
        return false;
    }
    return model.IsLineUsed() ? !model.GetItemWStr(AppModel::MI_LineName).IsEmpty()
                              : !GetColumnLine().IsEmpty() && model.GetSelectedColumn(1) != model.GetSelectedColumn(2);
}

/// Square to the line in plan, also where that rises: a point high up a column is as far off as its foot.
bool ColumnAlignmentPerimeterCmd::ProjectOnColumns(const Point& point, FootT& foot) const
{
    const Line line = GetColumnLine();
    if (!VERIFY(!line.IsEmpty())) {
        return false;
    }
    // The foot is found in plan and gets its height from the line afterwards. For a line from
    // (0,0,0) to (10,0,1) and a point at (4,0.03,8) the foot is (4,0,0.4), 4 along and 0.03 off,
    // though the point is 7.6 higher. Both distances are without a sign.
    foot.m_point = line.Project2D(point);
    foot.m_point.SetZ(GetHeightOn(line, foot.m_point));
    foot.m_dAlong = foot.m_point.Distance2DTo(line.GetStart());
    foot.m_dOffset = foot.m_point.Distance2DTo(point);
    return true;
}

bool ColumnAlignmentPerimeterCmd::ProjectOnLine(const Point& point, FootT& foot) const
{
    const PolycurvePtrT line = FindLine(GetAppModel()->GetItemWStr(AppModel::MI_LineName));
    GMP::Point3DC onLine;
    // A negative return value means failure. Distance along and offset go straight into the foot,
    // but its point is set only after success.
    if (line.Get() == nullptr || line->ProjectPoint(point.ToGMP(), GMP::CurveC::eProjAlongCurve, onLine,
                                                    GMP::CurveC::eExtendEmbedded, foot.m_dAlong, foot.m_dOffset) < 0) {
        return false;
    }
    foot.m_point = Point(onLine.GetX(), onLine.GetY(), onLine.GetZ());
    return true;
}

bool ColumnAlignmentPerimeterCmd::Execute()
{
    AppModel& model = *GetAppModel();
    // Copied first, because the model's coordinates are replaced by those of the foot below while
    // the drawing still needs the measured place.
    const Point measured(model.GetNumber(AppModel::MI_Easting), model.GetNumber(AppModel::MI_Northing),
                         model.GetNumber(AppModel::MI_Height));
    FootT foot;
    // Nothing in the model has changed yet when the projection fails.
    if (!(model.IsLineUsed() ? ProjectOnLine(measured, foot) : ProjectOnColumns(measured, foot))) {
        return false;
    }
    const int description = model.IsLineUsed() ? H_GRD_COL_ALG_PERIMETER_RES : H_GRD_COL_ALG_GENERALLY;
    VERIFY(model.SetItemVal(AppModel::MI_TaskDescription, StringC(AT_AppId, description)));
    model.SetNumber(AppModel::MI_Delta1, foot.m_dOffset);
    model.SetNumber(AppModel::MI_Delta2, foot.m_dAlong);
    model.SetNumber(AppModel::MI_Tolerance1, GetToleranceFor(0.0));
    // From here on the model holds the foot, which the result rows show and StoreResults writes.
    // Another Execute needs newly measured coordinates, or it would project the foot itself.
    model.SetNumber(AppModel::MI_Easting, foot.m_point.GetX());
    model.SetNumber(AppModel::MI_Northing, foot.m_point.GetY());
    model.SetNumber(AppModel::MI_Height, foot.m_point.GetZ());
    if (GetGsvCanvas() != nullptr) {
        // In plan at the foot but as high as the measured point. The arrow to it is therefore
        // level and as long as the offset, and the grey line covers the rest, the difference in
        // height.
        const Point beside(foot.m_point.GetX(), foot.m_point.GetY(), measured.GetZ());
        // Results pile up on the map until they are cleared, and Draw adds the reference without
        // clearing.
        GetGsvCanvas()->ClearResults();
        Draw();
        GetGsvCanvas()->AddResultLine({beside, foot.m_point}, GsvCanvas::ColumnSide);
        GetGsvCanvas()->DrawResultDiff(measured, beside, GetColour(0.0, foot.m_dOffset));
        GetGsvCanvas()->DrawResultPlace(measured, GetColour(0.0, foot.m_dOffset));
    }
    return true;
}

void ColumnAlignmentPerimeterCmd::Draw()
{
    if (GetGsvCanvas() == nullptr) {
        return;
    }
    if (GetAppModel()->IsLineUsed()) {
        const StringC name = GetAppModel()->GetItemWStr(AppModel::MI_LineName);
        if (const PolycurvePtrT line = FindLine(name); line.Get() != nullptr) {
            GetGsvCanvas()->DrawResultLine(*line, GsvCanvas::REFERENCE, name);
        }
    } else if (const Line line = GetColumnLine(); !line.IsEmpty()) {
        // For columns 10 apart, 0.2 * 10 = 2 goes to Enlarge, so that the reference can be seen
        // past the columns.
        constexpr double beyondBothEnds = 0.2;
        GetGsvCanvas()->AddResultLine(line.Enlarge(beyondBothEnds * line.Length()), GsvCanvas::REFERENCE);
    }
}

bool ColumnAlignmentPerimeterCmd::ValidateBeforeStore() const
{
    return ValidateDeviation(M_GRD_WRN_TOLERANCE_OFFSET);
}

/// Of a line with several segments the one beside the point.
Line ColumnAlignmentPerimeterCmd::GetAlignment() const
{
    if (!GetAppModel()->IsLineUsed()) {
        return GetColumnLine();
    }
    const PolycurvePtrT line = FindLine(GetAppModel()->GetItemWStr(AppModel::MI_LineName));
    // StoreResults refuses the empty line that is returned here and below.
    if (line.Get() == nullptr || line->IsEmpty()) {
        return {};
    }
    // Beyond an end the side that was lengthened.
    const double along = std::clamp(GetAppModel()->GetNumber(AppModel::MI_Delta2), 0.0, line->GetLength());
    GMP::RefCountPtrC<GMP::SegmentC> segment;
    if (line->GetSegmentAt(along, segment) < 0) {
        return {};
    }
    const GMP::Point3DC& from = *segment->GetFromPoint();
    const GMP::Point3DC& to = *segment->GetToPoint();
    return {{from.GetX(), from.GetY(), from.GetZ()}, {to.GetX(), to.GetY(), to.GetZ()}};
}

bool ColumnAlignmentPerimeterCmd::StoreResults(GUI::ModelC* surveyModel)
{
    // Looked up before anything is collected: without an alignment no result is stored.
    const Line alignment = GetAlignment();
    if (!VERIFY(!alignment.IsEmpty())) {
        return false;
    }
    constexpr int length = ODM::DbVariantC::VU_Length;
    GUIEx::GModelJvqPersistence values(GUIEx::GModelJvqPersistence::PK_PointResult);
    // MI_Easting and MI_Northing stand for the foot by now, not for the measured position.
    values.AddItem(AppModel::MI_Delta1, "Offset", length)
        .AddItem(AppModel::MI_Delta2, "DistAlong", length)
        .AddItem(AppModel::MI_Tolerance1, "Tolerance", length)
        .AddItem(AppModel::MI_LineName, "AlignName")
        .AddItem(AppModel::MI_ColumnName1, "PtA")
        .AddItem(AppModel::MI_ColumnName2, "PtB")
        .AddItem(AppModel::MI_Easting, "Proy_E", length)
        .AddItem(AppModel::MI_Northing, "Proy_N", length);
    // The centres of the two columns or, for a line, the ends of the segment beside the foot.
    AddPlace(values, "AlignPtA", alignment.GetStart());
    AddPlace(values, "AlignPtB", alignment.GetEnd());
    return StorePointResult(surveyModel, "AlgPerim", values);
}

// The choice of the line.

ColumnAlignmentPerimeterController::ColumnAlignmentPerimeterController()
    : ReferenceSelectController({{AppModel::MI_UseDesignLine, "AlgPerimUseLine"},
                                 {AppModel::MI_LineName, "AlgPerimLine"},
                                 {AppModel::MI_ColumnName1, "AlgPerimPtA"},
                                 {AppModel::MI_ColumnName2, "AlgPerimPtB"}})
{
}

void ColumnAlignmentPerimeterController::OnInitController()
{
    GetAppModel()->Offer(AppModel::OF_Points);
    CreatePages(T_GRD_CHOOSE_ALIGNMENT_LINE, H_GRD_COL_ALG_PERIMETER);
    constexpr int editLine = 1045;
    ABLEx::GsvTool menu(GetGsvCanvas().GetGsv());
    menu.AddSeparator();
    menu.AddItem(editLine, StringC(0, HT_EditLine));

    AddReferenceCtrls(GetJobs(), FK_Line);
    AddColumnCombo(AppModel::MI_ColumnName1, I_GRD_SELECT_COLUMN_1, P_GRD_SELECT_COLUMN_1);
    AddColumnCombo(AppModel::MI_ColumnName2, I_GRD_SELECT_COLUMN_2, P_GRD_SELECT_COLUMN_2);
    // Named by its first and last field, so the fields are added before the group.
    VERIFY(GetInputDialog()->Group(AppModel::MI_UseDesignLine, AppModel::MI_ColumnName2));
    ReferenceSelectController::OnInitController();
}

void ColumnAlignmentPerimeterController::OnContinue()
{
    using enum ResultRowT::KindT;
    // An incomplete choice keeps the user on this page, and the settings are not saved.
    if (!(GetAppModel()->IsLineUsed() ? TakeSelection(true) : TakeColumns(2))) {
        return;
    }
    SaveSettings();
    ResultRowVecT rows;
    if (GetAppModel()->IsLineUsed()) {
        rows = {{RK_Text, AppModel::MI_LineName, HT_Line}};
    } else {
        rows = {{RK_Text, AppModel::MI_ColumnName1, P_GRD_RES_COL_LN_A},
                {RK_Text, AppModel::MI_ColumnName2, P_GRD_RES_COL_LN_B}};
    }
    // MI_Tolerance1 appears twice, as the limit for the offset and as a row of its own. The
    // coordinates carry the labels of the projected point, since Execute puts the foot into them.
    rows.insert(rows.end(), {{RK_Break},
                             {RK_Answer, AppModel::MI_Delta1, P_GRD_RES_OFFSET, AppModel::MI_Tolerance1},
                             {RK_Tolerance, AppModel::MI_Tolerance1, P_GRD_RES_TOL},
                             {RK_Break},
                             {RK_Result, AppModel::MI_Easting, P_GRD_RES_EASTING_PRJ},
                             {RK_Result, AppModel::MI_Northing, P_GRD_RES_NORTHING_PRJ},
                             {RK_Result, AppModel::MI_Height, P_GRD_RES_HEIGHT_PRJ},
                             {RK_Break},
                             {RK_Note, AppModel::MI_TaskDescription}});
    auto measuring =
        std::make_unique<PointCheckController>(T_GRD_RES_PERIMETER_ALGN, "GirderonColAlignPerimeter", rows);
    // The step gets a pointer to a member of this controller, which therefore has to live as long
    // as the step.
    measuring->SetTaskCmd(&m_cmd);
    OpenStep(std::move(measuring));
}

}  // namespace GRD
