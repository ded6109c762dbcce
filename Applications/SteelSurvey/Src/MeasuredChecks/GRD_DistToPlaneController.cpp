/*
 * Projects a measured point onto a plane through three corners, which come from three chosen
 * columns or from a three-sided area of the design job. The select controller builds the pages and
 * lets its own command create the triangle on continue, then opens a measuring step that works
 * with that same command. Execute puts the distances and the foot in the plane into the model,
 * where the result rows and StoreResults find them. The triangle has to exist before Execute and
 * StoreResults, and both refuse without it.
 */
#include "GRD_DistToPlaneController.h"

#include "ABLEx_GsvTool.h"
#include "ABL_DBCommonFunctions.h"
#include "ABL_ReportDbError.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "GMP_Polycurve.h"
#include "GMP_Segment.h"
#include "GRD_AppId.h"
#include "GRD_AppModel.h"
#include "GRD_PointCheckController.h"
#include "GRD_Texts.h"
#include "GUIEx_GModelJvqPersistence.h"
#include "GUI_Message.h"
#include "ODM_DbError.h"

#include <algorithm>

namespace GRD {
namespace {

constexpr unsigned CORNERS = 3;

/// Nothing unless it has three sides.
std::vector<Point> ReadCorners(const StringC& area)
{
    // Takes the start point of each side, so a closed outline of three sides gives each corner
    // once. An outline that is not found or has another number of sides leaves the list empty, and
    // a side that can't be read is left out. After a database error the corners read so far are
    // returned; CreateTriangle turns down a list that is short of three.
    std::vector<Point> corners;
    try {
        const auto outline = ABL::DBCommonFunctionsC::FindLine(GetDesignJob(), area);
        GMP::RefCountPtrC<GMP::SegmentC> side;
        for (unsigned i = 0; outline.Get() != nullptr && outline->GetSegmentCount() == CORNERS && i < CORNERS; ++i) {
            if (outline->GetSegment(i, side) >= 0) {
                corners.emplace_back(*side->GetFromPoint());
            }
        }
    } catch (const ODM::DbErrorC& error) {
        ABL::ReportDbError(error);
    }
    return corners;
}

}  // namespace

double DistToPlaneCmd::GetToleranceFor(double) const
{
    return 9999999.9;
}

// The area of the design goes first when the model says that a line is used; otherwise the centres
// of the chosen columns serve, in their order. The number of corners is not checked here but in
// CreateTriangle.
std::vector<Point> DistToPlaneCmd::FindCorners() const
{
    if (GetAppModel()->IsLineUsed()) {
        return ReadCorners(GetAppModel()->GetItemWStr(AppModel::MI_LineName));
    }
    std::vector<Point> corners;
    for (const ColumnPtrT& column : GetAppModel()->GetSelectedColumns()) {
        corners.push_back(column->GetCenter());
    }
    return corners;
}

// Drops the old triangle first, so that a choice without a plane can't leave the previous one in
// use. Each corner needs a height as well as a position.
bool DistToPlaneCmd::CreateTriangle()
{
    m_triangle.reset();
    const std::vector<Point> corners = FindCorners();
    if (corners.size() != CORNERS || !std::ranges::all_of(corners, &Point::Is3D)) {
        return false;
    }
    m_triangle.emplace();
    for (const Point& corner : corners) {
        m_triangle->AddPoint({corner.GetX(), corner.GetY(), corner.GetZ()}, StringC());
    }
    // A triangle that can't be calculated is dropped again, so m_triangle holds a value only after
    // Calculate has succeeded. The other methods rely on that when they test nothing but
    // IsTriangleCreated.
    if (!m_triangle->Calculate()) {
        m_triangle.reset();
    }
    return IsTriangleCreated();
}

bool DistToPlaneCmd::CanExecute() const
{
    const AppModel& model = *GetAppModel();
    return IsTriangleCreated() && !model.IsItemEmpty(AppModel::MI_Easting) &&
           !model.IsItemEmpty(AppModel::MI_Northing) && !model.IsItemEmpty(AppModel::MI_Height);
}

// The coordinates in the model are input and output at once: the measured point is read from them,
// and the foot is written over it. Each run therefore needs the coordinates of a measured point
// put in anew. With corners (0;0;0), (10;0;0) and (0;10;0), a point (2;3;1.5) has its foot at
// (2;3;0), and the distance is 1.5 in size.
bool DistToPlaneCmd::Execute()
{
    if (!IsTriangleCreated()) {
        return false;
    }
    AppModel& model = *GetAppModel();
    // Kept as a copy because the model holds the foot by the time DrawResult needs the measured
    // point.
    const Point measured(model.GetNumber(AppModel::MI_Easting), model.GetNumber(AppModel::MI_Northing),
                         model.GetNumber(AppModel::MI_Height));
    const PCC::ProjectionData projection = m_triangle->Project({measured.GetX(), measured.GetY(), measured.GetZ()});
    API::Log(LOG, 4, " Projection  (%.5f;%.5f;%.5f);", projection.ProjectionX, projection.ProjectionY,
             projection.ProjectionZ);
    API::Log(LOG, 4, " Distance   %.5f", projection.Distance);
    API::Log(LOG, 4, " Distance a %.5f", projection.DistA);
    API::Log(LOG, 4, " Distance b %.5f", projection.DistB);
    API::Log(LOG, 4, " Distance c %.5f", projection.DistC);
    VERIFY(model.SetItemVal(AppModel::MI_TaskDescription, StringC(AT_AppId, H_GRD_DIST_PLANE_RES)));
    model.SetNumber(AppModel::MI_Delta1, projection.Distance);
    model.SetNumber(AppModel::MI_Delta2, projection.DistA);
    model.SetNumber(AppModel::MI_Delta3, projection.DistB);
    model.SetNumber(AppModel::MI_Delta4, projection.DistC);
    model.SetNumber(AppModel::MI_Easting, projection.ProjectionX);
    model.SetNumber(AppModel::MI_Northing, projection.ProjectionY);
    model.SetNumber(AppModel::MI_Height, projection.ProjectionZ);
    // Without a canvas only the drawing is left out; the numbers are already in the model and the
    // run still succeeds.
    if (GetGsvCanvas() != nullptr) {
        DrawResult(measured, projection);
    }
    return true;
}

// Creates the triangle anew from the present choice, so the drawing follows what is chosen. This
// also replaces the triangle that Execute would use, or removes it when the choice gives no plane.
void DistToPlaneCmd::Draw()
{
    if (CreateTriangle()) {
        DrawTriangle();
    }
}

void DistToPlaneCmd::DrawTriangle() const
{
    // The last turn joins vertex 2 to vertex 3 and relies on GetVertex to take 3 as the first
    // corner again. The canvas is tested in the condition, so nothing is drawn without one.
    for (unsigned side = 0; GetGsvCanvas() != nullptr && side < CORNERS; ++side) {
        GetGsvCanvas()->AddResultLine({Point(m_triangle->GetVertex(side)), Point(m_triangle->GetVertex(side + 1))},
                                      GsvCanvas::REFERENCE);
    }
}

/// The foot in the plane, and from there the ways to the sides a, b and c.
void DistToPlaneCmd::DrawResult(const Point& measured, const PCC::ProjectionData& projection) const
{
    // The caller has to make sure that there is a canvas. The triangle is drawn again because the
    // results are cleared just before.
    GsvCanvas& canvas = *GetGsvCanvas();
    canvas.ClearResults();
    DrawTriangle();
    const PCC::Point foot = projection.GetProjectedPoint();
    constexpr const char* names[] = {"a", "b", "c"};
    for (unsigned side = 0; side < CORNERS; ++side) {
        const Point onSide(m_triangle->ProjectOnEdge(foot, side));
        canvas.AddResultLine({Point(foot), onSide}, GsvCanvas::CONSTRUCTION, names[side]);
        // Joins the corner to the point on the side, so that the end of the way from the foot is
        // seen to belong to that side.
        canvas.AddResultLine({Point(m_triangle->GetVertex(side)), onSide}, GsvCanvas::CONSTRUCTION);
    }
    canvas.DrawResultDiff(measured, Point(foot), GetColour(0.0, projection.Distance));
}

// Easting, northing and height are stored as the projected point, since Execute has put the foot
// in their place by then.
bool DistToPlaneCmd::StoreResults(GUI::ModelC* surveyModel)
{
    if (!VERIFY(IsTriangleCreated())) {
        return false;
    }
    constexpr int length = ODM::DbVariantC::VU_Length;
    GUIEx::GModelJvqPersistence values(GUIEx::GModelJvqPersistence::PK_PointResult);
    values.AddItem(AppModel::MI_Delta1, "Distance", length)
        .AddItem(AppModel::MI_Delta2, "DistanceA", length)
        .AddItem(AppModel::MI_Delta3, "DistanceB", length)
        .AddItem(AppModel::MI_Delta4, "DistanceC", length)
        .AddItem(AppModel::MI_LineName, "AreaName")
        .AddItem(AppModel::MI_ColumnName1, "PtA")
        .AddItem(AppModel::MI_ColumnName2, "PtB")
        .AddItem(AppModel::MI_ColumnName3, "PtC")
        .AddItem(AppModel::MI_Easting, "Proy_E", length)
        .AddItem(AppModel::MI_Northing, "Proy_N", length)
        .AddItem(AppModel::MI_Height, "Proy_H", length);
    // The same keys as for the three names above, in the order in which the corners were added to
    // the triangle: corner 0 goes with PtA. The places come from the triangle, so they are there
    // for an area too, where no columns are used.
    constexpr const char* keys[] = {"PtA", "PtB", "PtC"};
    for (unsigned corner = 0; corner < CORNERS; ++corner) {
        AddPlace(values, keys[corner], Point(m_triangle->GetVertex(corner)));
    }
    return StorePointResult(surveyModel, "DistToPlane", values);
}

// The choice of the plane.

DistToPlaneSelectController::DistToPlaneSelectController()
    : ReferenceSelectController({{AppModel::MI_UseDesignLine, "DistPlaneUseLine"},
                                 {AppModel::MI_LineName, "DistPlaneLine"},
                                 {AppModel::MI_ColumnName1, "DistPlanePtA"},
                                 {AppModel::MI_ColumnName2, "DistPlanePtB"},
                                 {AppModel::MI_ColumnName3, "DistPlanePtC"}})
{
}

void DistToPlaneSelectController::OnInitController()
{
    GetAppModel()->Offer(AppModel::OF_Points);
    CreatePages(T_GRD_CHOOSE_PLANE, H_GRD_DIST_PLANE);
    constexpr int editLine = 1045;
    constexpr int lineFromPoints = 1024;
    ABLEx::GsvTool menu(GetGsvCanvas().GetGsv());
    menu.AddSeparator();
    menu.AddItem(editLine, StringC(0, HT_EditLine));
    menu.AddSeparator();
    menu.AddItem(lineFromPoints, StringC(0, HT_LineFromPoints));

    AddReferenceCtrls({GetDesignJob()}, FK_Area);
    AddColumnCombo(AppModel::MI_ColumnName1, I_GRD_SELECT_PT_1, P_GRD_SELECT_PT_1);
    AddColumnCombo(AppModel::MI_ColumnName2, I_GRD_SELECT_PT_2, P_GRD_SELECT_PT_2);
    AddColumnCombo(AppModel::MI_ColumnName3, I_GRD_SELECT_PT_3, P_GRD_SELECT_PT_3);
    VERIFY(GetInputDialog()->Group(AppModel::MI_UseDesignLine, AppModel::MI_ColumnName3));
    // Comes last because it loads the settings and then shows or hides the fields, which must
    // exist by then, above all the area field.
    ReferenceSelectController::OnInitController();
}

// Each check that fails leaves the user on this page. The plane is created before the settings are
// saved, so a choice that gives no plane is not remembered.
void DistToPlaneSelectController::OnContinue()
{
    using enum ResultRowT::KindT;
    if (!TakeSelection(true)) {
        return;
    }
    if (!m_cmd.CreateTriangle()) {
        GUI::Tell(M_GRD_ERR_INVALID_AREA_3P, StringC(AT_AppId, M_GRD_ERR_INVALID_AREA_3P));
        return;
    }
    SaveSettings();
    ResultRowVecT rows;
    // The name of the area heads the results only when an area was used; with three columns the
    // rows begin with the distance.
    if (GetAppModel()->IsLineUsed()) {
        rows = {{RK_Text, AppModel::MI_LineName, HT_Area}, {RK_Break}};
    }
    rows.insert(rows.end(), {{RK_Answer, AppModel::MI_Delta1, P_GRD_DISTANCE_TO_PLANE, AppModel::MI_Tolerance1},
                             {RK_Result, AppModel::MI_Delta2, P_GRD_DISTANCE_A},
                             {RK_Result, AppModel::MI_Delta3, P_GRD_DISTANCE_B},
                             {RK_Result, AppModel::MI_Delta4, P_GRD_DISTANCE_C},
                             {RK_Break},
                             {RK_Result, AppModel::MI_Easting, P_GRD_RES_EASTING_PRJ},
                             {RK_Result, AppModel::MI_Northing, P_GRD_RES_NORTHING_PRJ},
                             {RK_Result, AppModel::MI_Height, P_GRD_RES_HEIGHT_PRJ},
                             {RK_Break},
                             {RK_Note, AppModel::MI_TaskDescription}});
    auto measuring = std::make_unique<PointCheckController>(T_GRD_RES_DIST_PLANE, "GirderonDistToPlane", rows);
    // The step works with a member of this controller and not with a command of its own, so this
    // controller has to stay alive as long as the step uses it.
    measuring->SetTaskCmd(&m_cmd);
    OpenStep(std::move(measuring));
}

}  // namespace GRD
