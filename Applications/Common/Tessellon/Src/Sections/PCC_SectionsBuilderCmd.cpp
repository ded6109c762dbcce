/*
 * Turns measured clouds into cross sections that carry deviations from the design. Execute first
 * meshes the scans within the distance limits, then places a plane at each station along a
 * centreline, or along a straight axis if there is none, and cuts the mesh there. The cuts are
 * shifted to follow the design, ordered across the section, compared with the design and stored as
 * points with lines of indexes. Points measured singly skip the mesh and go straight into the
 * sections they lie close to. The mesh is kept in the sections model between runs, while the list
 * of sections is replaced only by a complete new one.
 */
#include "PCC_SectionsBuilderCmd.h"

#include "API_Assert.h"
#include "API_Log.h"
#include "GMATEx_Transformations.h"
#include "GUI_Message.h"
#include "GUI_MessageDialog.h"
#include "PCC_Alignment.h"
#include "PCC_AppConfigModel.h"
#include "PCC_AppModel.h"
#include "PCC_CloudComparison.h"
#include "PCC_ProgressCounter.h"
#include "PCC_ReferenceComposite.h"
#include "PCC_SectionsModel.h"
#include "PCC_Tokens.h"
#include "PCC_VellorSolid.h"
#include "PCC_WendpathLayer.h"

#include <algorithm>
#include <cmath>
#include <optional>

namespace PCC {
namespace {

constexpr const char* LOG = "PCC_Tessellon";

/// A chainage as plan distance from the start of the line.
bool ToDistance(const RCL::StringlineC& line, double& station)
{
    RCL::DoubleC distance;
    const bool converted = line.Convert(RCL::MVK_StaInternal, station, RCL::MVK_DistHz, distance);
    station = distance.GetDbl();
    return converted && distance.IsValid();
}

/// Square to the line.
bool PlaceOnLine(const RCL::StringlineC& line, double distance, Section& section)
{
    RCL::ChainageC chainage;
    const auto place = line.ComputePoint(distance);
    // Both lookups must succeed before place is read; a distance off the line ends here and gives
    // no section.
    if (!line.GetChainage(chainage, distance) || place.IsNull()) {
        return false;
    }
    const double direction = place->GetDirection(RCL::ALN_Horizontal).GetDbl();
    section.m_Chainage = chainage.GetDbl();
    section.m_Center = Point::FromGmpPoint(place->GetPoint());
    // Unit length and without a vertical part: the cutting plane stands upright, also where the
    // line climbs.
    section.m_Normal = {std::cos(direction), std::sin(direction), 0.0};
    return true;
}

/// Between a road and where it passes over itself: no line is so steep.
bool JoinsTwoLevels(const PlaneCut::CutT& cut, const ProjectionData& from, const ProjectionData& to)
{
    if (IsUndefined(from.OffsetVt) || IsUndefined(to.OffsetVt)) {
        return false;
    }
    // Height less vertical offset is the height of the line at each end, so this is how much the
    // line itself climbs along the edge. Ends at 100 with offset 0 and at 107 with offset 1 give a
    // rise of 6. If they are 4 apart in plan, the limit is 0.5 * 4 + 1 = 3, and the edge joins two
    // levels.
    const double rise = (cut.m_to.z - to.OffsetVt) - (cut.m_from.z - from.OffsetVt);
    constexpr double steepest = 0.5;
    constexpr double accuracy = 1.0;
    return std::abs(rise) > steepest * std::hypot(cut.m_to.x - cut.m_from.x, cut.m_to.y - cut.m_from.y) + accuracy;
}

/// How a point lies to the design.
struct LocatedT {
    ProjectionData m_nearest;  ///< also of who lies beyond
    bool m_bBeyond = false;    ///< its ends, or in a window: a scan has no deviation there

    // From the design to the point, as a vector. GetPlace moves cut points by the difference of
    // two of these.
    Point GetOffset(const Point& point) const { return point.Subtract(m_nearest.GetProjectedPoint()); }
};

// Gives one result for each point, in the same order. A point that the scan projection turns down
// is projected a second time without that restriction, and flagged, so its nearest place on the
// design is still known.
std::vector<LocatedT> Locate(ReferenceI& design, const std::vector<Point>& points)
{
    std::vector<LocatedT> located;
    std::vector<Point> beyond;
    for (const ProjectionData& projection : design.ProjectScan(points)) {
        if (!projection.IsValid()) {
            // The size of located is the index of the projection in hand, since it grows by one in
            // each round.
            beyond.push_back(points[located.size()]);
        }
        located.push_back({projection, !projection.IsValid()});
    }
    const std::vector<ProjectionData> nearest = design.ProjectAll(beyond);
    auto next = nearest.begin();
    for (LocatedT& place : located) {
        // The second list holds only the points that were turned down, so its iterator moves on
        // for those alone.
        if (place.m_bBeyond) {
            place.m_nearest = *next++;
        }
    }
    return located;
}

// Signed distance from the plane of the section, positive on the side the normal points to.
double GetDistanceAhead(const Section& section, const Point& point)
{
    return DotProduct(point.Subtract(section.m_Center), section.m_Normal);
}

/// Where a section cuts an edge of the measured mesh.
struct LocatedCutT {
    LocatedT m_point;
    LocatedT m_from, m_to;  ///< the ends of the edge
};

/// A triangle between measured points cuts the corners of a tunnel or of a wall, where nobody has seen a deviation: a
/// cut point is as far off the design as the measured points on both sides. None beside the design, as in a window.
std::optional<Point> GetPlace(const PlaneCut::CutT& cut, const LocatedCutT& located, const Point& normal)
{
    constexpr double besideSection = 0.01;
    const auto& [point, start, end] = located;
    const double length = cut.m_from.DistanceTo(cut.m_to);
    // Without an edge or without all three projections there is nothing to interpolate, and the
    // cut stays where the mesh has it.
    if (length == 0.0 || !point.m_nearest.IsValid() || !start.m_nearest.IsValid() || !end.m_nearest.IsValid()) {
        return cut.m_point;
    }
    if (JoinsTwoLevels(cut, start.m_nearest, end.m_nearest)) {
        return std::nullopt;
    }
    const Point own = point.GetOffset(cut.m_point);
    const Point from = start.GetOffset(cut.m_from);
    const Point to = end.GetOffset(cut.m_to);
    // How far an offset would carry the cut point out of the plane of the section.
    const auto getAhead = [&](const Point& offset) { return DotProduct(offset.Subtract(own), normal); };
    const auto isBeside = [&](const Point& offset) { return std::abs(getAhead(offset)) > besideSection; };
    // Linear between the ends: with offsets of 0.02 and 0.04, a cut 1 along an edge of 4 gets
    // 0.025.
    Point offset = from.MoveAlong(to.Subtract(from), cut.m_from.DistanceTo(cut.m_point) / length);
    // Where the design ends, what was measured beyond tells nothing, but the point on this side does.
    if (!point.m_bBeyond && start.m_bBeyond != end.m_bBeyond) {
        offset = start.m_bBeyond ? to : from;
    }
    if (isBeside(offset)) {
        // One end may stand for the other only if the cut point's own offset lies in the section
        // and exactly one end leads out of it.
        if (std::abs(DotProduct(own, normal)) > besideSection || isBeside(from) == isBeside(to)) {
            return std::nullopt;
        }
        offset = isBeside(from) ? to : from;
    }
    // Replaces the point's own offset by the one found, then takes out the part along the normal,
    // so that the result lies in the plane again.
    return cut.m_point.MoveAlong(offset.Subtract(own), 1.0).MoveAlong(normal, -getAhead(offset));
}

}  // namespace

// A null result is meaningful: callers then work along the straight axis of the sections model. A
// layer as reference takes precedence over the alignment.
GMP::RefCountPtrC<RCL::StringlineC> GetSectionsCentreline(const AppModel& model)
{
    if (const auto* layer = dynamic_cast<const WendpathLayerI*>(model.GetReference())) {
        return VERIFY(!layer->GetLayer().IsNull()) ? layer->GetLayer()->GetCentreline() : nullptr;
    }
    const auto* alignment = dynamic_cast<const Alignment*>(model.GetAlignment());
    return alignment != nullptr ? alignment->GetGeometry() : nullptr;
}

// Looks through a composite with a single child, so that questions about the design reach the
// child itself. With several children the composite answers.
const ReferenceI* GetSectionsDesign(const AppModel& model)
{
    const ReferenceI* design = model.GetReference();
    const auto* composite = dynamic_cast<const ReferenceComposite*>(design);
    return composite != nullptr && composite->GetChildren().size() == 1 ? composite->GetChildren().front().get()
                                                                        : design;
}

std::vector<double> GetStations(double start, double end, double interval)
{
    constexpr double shortest = 1e-3;  // also keeps a rounded length from giving the last section twice
    std::vector<double> stations;
    // From 0 to 10 by 3 gives 0, 3, 6, 9 and then the end, 10. From 0 to 9 the loop stops after 6,
    // because 9 is added below. Multiplying instead of adding up keeps rounding errors from
    // growing.
    for (int i = 0; interval >= shortest && start + i * interval < end - shortest; ++i) {
        stations.push_back(start + i * interval);
    }
    // The end always gets a section, also when the interval is too short for any other. A start
    // behind the end gives none.
    if (start <= end) {
        stations.push_back(end);
    }
    return stations;
}

AppModel& SectionsBuilderCmd::GetAppModel() const
{
    // The cast is unchecked; CanExecute is where the type of the model and the presence of a
    // sections model are tested.
    return static_cast<AppModel&>(*GetModel());
}

SectionsModel& SectionsBuilderCmd::GetSectionsModel() const
{
    return *GetAppModel().m_sectionsModel;
}

bool SectionsBuilderCmd::CanExecute() const
{
    const auto* model = dynamic_cast<const AppModel*>(GetModel());
    return model != nullptr && model->m_sectionsModel != nullptr;
}

// Both limits belong to the window.
bool SectionsBuilderCmd::IsInWindow(double distance) const
{
    const AppConfigModel& settings = *GetAppModel().GetConfigModel();
    return settings.GetCalcMinDist() <= distance && distance <= settings.GetCalcMaxDist();
}

bool SectionsBuilderCmd::Execute()
{
    API::Log(LOG, 4, "Cutting surface with cloud...");
    if (!VERIFY(GetAppModel().GetReference() != nullptr)) {
        return false;
    }
    ProgressDialogC3D progress(StringC(AT_AppId, L_PCC_CALC_MESHING_TOK));
    // Cutting starts only after meshing has succeeded, or was not needed.
    return MeshScans(progress) && CutSections(progress);
}

/// Half the width of a section.
double SectionsBuilderCmd::GetExtension() const
{
    constexpr double unknown = 500.0;
    if (!GetSectionsCentreline(GetAppModel()).IsNull()) {
        WP::RoadBusinessConfig config;
        // A corridor of 12 gives 6 to each side.
        return GetAppModel().GetConfigModel()->GetRoadParameters(config).Road.WorkingCorridor * 0.5;
    }
    const double radius = GetSectionsDesign(GetAppModel())->GetLargestRadius();
    // For a design with a radius the section reaches as far as a deviation may still count.
    return IsUndefined(radius) ? unknown : radius + GetAppModel().GetConfigModel()->GetCalcMaxDist();
}

/// What was measured beyond a drawing has no deviation. Without the points next to its ends the mesh would end just
/// before the first and the last section.
std::vector<Point> SectionsBuilderCmd::FindPointsBeyondEnds(const PointCloudI& cloud) const
{
    const SectionsModel& sections = GetSectionsModel();
    Point axis = sections.m_AxisPtB.Subtract(sections.m_AxisPtA);
    // Normalize returns the length from before and leaves a unit vector, so the products below are
    // distances along the axis.
    const double length = axis.Normalize();
    std::vector<Point> beyond;
    for (unsigned i = 0; i < cloud.GetPointCount(); ++i) {
        const double along = DotProduct(axis, cloud.GetPoint(i).Subtract(sections.m_AxisPtA));
        // On an axis of 100, a point at -0.3 or at 100.2 qualifies, one at 50 does not. Points
        // with a deviation are left out, as MeshScans judges those by itself and would otherwise
        // add them twice.
        if (IsUndefined(cloud.GetScalar(ProjectionData::S_Distance, i)) && (along < 0.0 || along > length)) {
            beyond.push_back(cloud.GetPoint(i));
        }
    }
    const std::vector<ProjectionData> projections = GetAppModel().GetReference()->ProjectAll(beyond);
    std::vector<Point> near;
    for (std::size_t i = 0; i < beyond.size(); ++i) {
        // The projections come in the order of the points, and the usual limits apply to them too.
        if (IsInWindow(projections[i].Distance)) {
            near.push_back(beyond[i]);
        }
    }
    return near;
}

/// Of all points within the limits. The mesh serves until somebody resets it.
bool SectionsBuilderCmd::MeshScans(ProgressDialogC3D& progress)
{
    API::Log(LOG, 4, "Calculating point cloud mesh...");
    std::vector<const PointCloudI*> scans{GetAppModel().GetComparedCloud(), GetAppModel().GetSurveyCloud()};
    std::erase_if(scans, [](const PointCloudI* cloud) { return !IsScan(cloud); });
    Surface& surface = GetSectionsModel().m_Surface;
    // No scans is no failure: points measured singly still make sections. A mesh with triangles is
    // taken as it is, so whoever changes the scans or the limits has to reset it.
    if (scans.empty() || surface.GetMeshInfo().TrianglesCount > 0) {
        return true;
    }
    // A surface without triangles may still hold points from an earlier attempt.
    surface.Clear();
    // Only sections along the straight axis need the points beyond the ends.
    const bool hasAxis = GetSectionsCentreline(GetAppModel()).IsNull();
    for (const PointCloudI* cloud : scans) {
        for (unsigned i = 0; i < cloud->GetPointCount(); ++i) {
            if (IsInWindow(cloud->GetScalar(ProjectionData::S_Distance, i))) {
                const Point& point = cloud->GetPoint(i);
                surface.AddPoint(point.x, point.y, point.z);
            }
        }
        if (hasAxis) {
            for (const Point& point : FindPointsBeyondEnds(*cloud)) {
                surface.AddPoint(point.x, point.y, point.z);
            }
        }
    }
    // Each point as it was measured; gaps are opened by what lies around them.
    constexpr int everyPoint = 4;
    surface.SetMeshingParameters({.MeshMethod = everyPoint, .FilterMinDistanceBetweenPoints = 2.0 * GetExtension()});
    const bool isMeshed = surface.CreateMesh(&progress);
    if (isMeshed) {
        // Works on the finished mesh, hence only after CreateMesh has succeeded.
        surface.OpenGaps();
    } else {
        progress.Hide();
        ShowMeshError();
    }
    API::Log(LOG, 4, "Calculating point cloud mesh end.");
    return isMeshed;
}

void SectionsBuilderCmd::ShowMeshError()
{
    constexpr unsigned fewestPoints = 3;
    Surface& surface = GetSectionsModel().m_Surface;
    const C3dResult result = surface.GetMeshResult();
    // A cancelled run gets no message. Clearing the surface makes the next run mesh from the
    // start.
    if (result.Code == C3dResult::Interrupted) {
        API::Log(LOG, 4, " cancel by user");
        surface.Clear();
        return;
    }
    StringC text;
    // Too few points is tested before the kind of error, since it is the more useful thing to
    // tell.
    if (surface.GetMeshInfo().VerticesCount < fewestPoints) {
        text.Format(StringC(AT_AppId, M_PCC_CALC_SURFACE_EMPTY_TOK), result.Message);
    } else if (result.Code == C3dResult::OutOfMemory) {
        text = StringC(AT_AppId, M_PCC_ERR_PLEXMOLD_MEMORY_LIMIT_TOK);
    } else {
        text.Format(StringC(AT_AppId, M_PCC_CALC_SURFACE_ERROR_TOK), result.Message);
    }
    GUI::Tell(8009, text);
}

// What the station means depends on the line: with one it is a plan distance and the chainage
// comes from the line, without one it is the distance from point A and the chainage at once.
bool SectionsBuilderCmd::PlaceSection(const RCL::StringlineC* line, double station, Section& section) const
{
    if (line != nullptr) {
        return PlaceOnLine(*line, station, section);
    }
    API::Log(LOG, 4, "Section %.3f", station);
    const SectionsModel& sections = GetSectionsModel();
    Point axis = sections.m_AxisPtB.Subtract(sections.m_AxisPtA);
    section.m_Chainage = station;
    // Two axis points in the same place give no direction; the x axis then stands in, so that the
    // normal keeps unit length.
    section.m_Normal = VERIFY(axis.Normalize() > 1e-3) ? axis : Point{1.0, 0.0, 0.0};
    section.m_Center = sections.m_AxisPtA.MoveAlong(section.m_Normal, station);
    return true;
}

bool SectionsBuilderCmd::CutSections(ProgressDialogC3D& progress)
{
    SectionsModel& sections = GetSectionsModel();
    double start = 0.0, end = 0.0, interval = 0.0;
    sections.GetRange(start, end, interval);
    const double extension = GetExtension();
    API::Log(LOG, 4, "Sections to calculate: %d", interval > 0.0 ? static_cast<int>((end - start) / interval) : 0);
    API::Log(LOG, 4, " start: %.3f , end: %.3f", start, end);
    API::Log(LOG, 4, " interval: %.3f", interval);
    API::Log(LOG, 4, " extension: %.3f", extension);
    const auto centreline = GetSectionsCentreline(GetAppModel());
    // The range is given as chainages, but the sections are placed by plan distance. The interval
    // needs no conversion and counts along that distance.
    if (!centreline.IsNull() && !(VERIFY(ToDistance(*centreline, start)) && VERIFY(ToDistance(*centreline, end)))) {
        return false;
    }
    if (centreline.IsNull()) {
        const Point &a = sections.m_AxisPtA, &b = sections.m_AxisPtB;
        API::Log(LOG, 4, "Axis Origen(%.3f;%.3f;%.3f)", a.x, a.y, a.z);
        API::Log(LOG, 4, "Axis End(%.3f;%.3f;%.3f)", b.x, b.y, b.z);
    }
    const std::vector<double> stations = GetStations(start, end, interval);
    ProgressCounter counter(&progress);
    counter.Init(stations.size());
    progress.SetText(StringC(AT_AppId, L_PCC_GENERATING_SECTIONS_TOK));

    // Deleted sections are remembered by their centre, so they stay away on recalculation as long
    // as a station falls on the same place.
    const auto isDeleted = [&sections](const Section& section) {
        constexpr double samePlace = 0.0001;
        return std::ranges::any_of(sections.m_Deleted, [&section](const Point& centre) {
            return centre.IsEqual(section.m_Center, samePlace);
        });
    };
    SectionListT made;  // those before stay until these are complete
    for (const double station : stations) {
        if (!counter.Step()) {
            break;
        }
        const auto section = Section::Create();
        // The order counts: the centre must be placed before it can be compared with the deleted
        // ones, and a deleted section is spared the costly cut.
        if (PlaceSection(centreline.Get(), station, *section) && !isDeleted(*section) &&
            CutSection(*section, extension)) {
            made.push_back(section);
        }
    }
    // Leaves the sections from before untouched.
    if (progress.IsCancelled()) {
        return false;
    }
    sections.m_Sections = std::move(made);
    return true;
}

bool SectionsBuilderCmd::CutSection(Section& section, double extension) const
{
    // Without a profile there is nothing to compare with: the section stays without points and is
    // kept only if empty sections are wanted.
    section.m_Profile = GetAppModel().GetReference()->CreateSection(section.m_Center, section.m_Normal, extension);
    if (section.m_Profile != nullptr) {
        // Must come before the cut points. Ids and moves are appended once for each single point,
        // so they match the point indexes only while these points are the first in the cloud.
        AssignSinglePoints(section);
        auto lines = FollowDesign(
            GetSectionsModel().m_Surface.CutWithPlane(section.m_Center, section.m_Normal).GetCuts(), section.m_Normal);
        const GMAT::Transformation4C toSection = section.GetTransformation();
        // The place across the section. Lines are turned to run towards growing x and then sorted
        // by where they begin, so the order doesn't depend on how the mesh was walked.
        const auto getPlace = [&toSection](const Point& point) { return GMATEx::TransformPoint(toSection, point).x; };
        for (auto& line : lines) {
            if (getPlace(line.back()) < getPlace(line.front())) {
                std::ranges::reverse(line);
            }
        }
        std::ranges::sort(lines, {}, [&getPlace](const auto& line) { return getPlace(line.front()); });
        AssignCutPoints(lines, section);
    }
    bool removeEmpty = true;
    VERIFY(GetSectionsModel().GetItemVal(SectionsModel::MI_SecRemoveEmpty, removeEmpty));
    return section.m_Points.GetPointCount() > 0 || !removeEmpty;
}

/// Those measured one by one. A surface between them would show deviations that nobody has measured, and miss those
/// that were: nobody hits the section exactly.
void SectionsBuilderCmd::AssignSinglePoints(Section& section) const
{
    const double reach = GetSectionsModel().GetReach();
    for (const PointCloudI* cloud : {GetAppModel().GetComparedCloud(), GetAppModel().GetSurveyCloud()}) {
        // Counts ids, not points, so a cloud without ids adds nothing here.
        for (unsigned i = 0; cloud != nullptr && i < cloud->GetIdCount(); ++i) {
            const Point& point = cloud->GetPoint(i);
            // AddPoint changes the section, so it runs only for points within reach, and the id
            // and the move follow only if it has taken the point.
            if (std::abs(GetDistanceAhead(section, point)) <= reach &&
                AddPoint(section, point, GetAppModel().GetReference()->GetProjection(*cloud, i))) {
                section.m_Points.AddId(cloud->GetId(i));
                section.m_Moves.push_back(FindMove(section, point));
            }
        }
    }
}

/// Along the design, to where the section cuts it: drawn where it was measured, a point would float above a slope.
Point SectionsBuilderCmd::FindMove(const Section& section, const Point& point) const
{
    constexpr double accuracy = 1e-4;
    constexpr int mostSteps = 20;

    const auto project = [this](const Point& place) {
        return GetAppModel().GetReference()->ProjectAll({place}).front();
    };
    const Point start = project(point).GetProjectedPoint();
    Point foot = start;
    // Each round steps square onto the plane and projects back onto the design. With a level
    // normal on a plane rising 1 in 10, a foot that is 1 off is 0.0099 off after one round and
    // 0.000098 after two, which is close enough. After 20 rounds the last foot is taken as it is.
    for (int i = 0; i < mostSteps && std::abs(GetDistanceAhead(section, foot)) > accuracy; ++i) {
        const Point across = foot.MoveAlong(section.m_Normal, -GetDistanceAhead(section, foot));
        const ProjectionData next = project(across);
        // The design doesn't reach to the section here, so the search is given up.
        if (!next.IsValid()) {
            return {};
        }
        foot = next.GetProjectedPoint();
    }
    return foot.Subtract(start);
}

// Moves each cut to its place by the design and splits a line where GetPlace gives none. No line
// returned is empty, on which CutSection relies when it reads front and back.
std::vector<std::vector<Point>> SectionsBuilderCmd::FollowDesign(const std::vector<std::vector<PlaneCut::CutT>>& lines,
                                                                 const Point& normal) const
{
    std::vector<Point> points;
    for (const auto& line : lines) {
        for (const PlaneCut::CutT& cut : line) {
            // Three entries for each cut, in this order; the loop below reads them back in the
            // same way. All are projected in one go.
            points.insert(points.end(), {cut.m_point, cut.m_from, cut.m_to});
        }
    }
    const std::vector<LocatedT> located = Locate(*GetAppModel().GetReference(), points);
    std::vector<std::vector<Point>> followed;
    auto next = located.begin();
    for (const auto& line : lines) {
        const std::size_t first = followed.size();
        bool isOpen = true;
        for (const PlaneCut::CutT& cut : line) {
            // Initialisers in braces are evaluated from left to right, so the three results land
            // in m_point, m_from and m_to.
            const std::optional<Point> place = GetPlace(cut, {*next++, *next++, *next++}, normal);
            if (place && isOpen) {
                followed.emplace_back();
            }
            // A gap leaves the line open, so the next cut with a place begins a new one.
            isOpen = !place;
            if (place) {
                followed.back().push_back(*place);
            }
        }
        const bool isClosed = line.size() > 2 && line.front().m_point.DistanceTo(line.back().m_point) == 0.0;
        if (isClosed && !isOpen && followed.size() == first + 1) {
            // The ends of an unbroken ring must be exactly equal, as AssignCutPoints tests for a
            // distance of zero.
            followed.back().back() = followed.back().front();
        } else if (isClosed && !isOpen) {  // what was a ring begins at the first gap
            // With cuts 0 to 9, where 9 is 0 again, and a gap at 4, the runs 0-3 and 5-9 become 5,
            // 6, 7, 8, 9, 1, 2, 3. The first point of the first run is left out because the last
            // run already ends there.
            followed.back().insert(followed.back().end(), followed[first].begin() + 1, followed[first].end());
            followed.erase(followed.begin() + static_cast<std::ptrdiff_t>(first));
        }
    }
    return followed;
}

// One projection for each point, in order, with the user's settings for sign and offset applied.
// The sign is turned first, so the offset acts on the turned distance.
std::vector<ProjectionData> SectionsBuilderCmd::Compare(const std::vector<Point>& points) const
{
    const AppModel& model = GetAppModel();
    ReferenceI& design = *model.GetReference();
    const bool isInverted = model.GetConfigModel()->GetInvertProjectionSign();
    bool isMoved = false;
    double offset = 0.0;
    model.GetItemVal(AppModel::MI_UseProjectionOffset, isMoved);
    model.GetItemVal(AppModel::MI_ProjectionOffset, offset);

    std::vector<ProjectionData> projections = design.ProjectScan(points);
    for (std::size_t i = 0; i < points.size(); ++i) {
        ProjectionData& projection = projections[i];
        // An invalid projection has no distance to turn.
        if (isInverted && projection.IsValid()) {
            projection.Distance = -projection.Distance;
        }
        if (isMoved) {
            OffsetProjection(design, projection, points[i], offset);
        }
    }
    return projections;
}

/// A road that doubles back, or passes over itself, is cut a second time where it comes by again: there its centreline
/// runs elsewhere.
bool SectionsBuilderCmd::LiesBesideSection(const Section& section, const Point& point,
                                           const ProjectionData& projection) const
{
    constexpr double tolerance = 0.1;
    constexpr double lowestBridge = 2.0;

    ReferenceI* const alignment = GetAppModel().GetAlignment();
    const ProjectionData place =
        alignment != nullptr && IsUndefined(projection.OffsetHz) ? alignment->Project(point) : projection;
    // Single points lie a little before or behind the section; they are moved into its plane so
    // that this doesn't count as distance.
    const Point across = point.MoveAlong(section.m_Normal, -GetDistanceAhead(section, point));
    const double distance = std::hypot(across.x - section.m_Center.x, across.y - section.m_Center.y);
    const double above = point.z - section.m_Center.z;
    const bool isOtherLevel = !IsUndefined(place.OffsetVt) && std::abs(above - place.OffsetVt) > lowestBridge;
    // Only the size of the offset counts, not the side. A point 5 from the centre with an offset
    // of -4.95 passes, with an offset of 2 it doesn't. At 6 above the centre with a vertical
    // offset of 0.5, the 5.5 between them mean another level.
    return IsUndefined(place.OffsetHz) || (std::abs(distance - std::abs(place.OffsetHz)) < tolerance && !isOtherLevel);
}

// Takes the projection by value, as it gets the index of the point in this section. Needs a
// profile, and leaves the section unchanged when it returns false.
bool SectionsBuilderCmd::AddPoint(Section& section, const Point& point, ProjectionData projection) const
{
    if (!IsInWindow(projection.Distance) || !LiesBesideSection(section, point, projection)) {
        return false;
    }
    // The count before adding is the index of the new point. Compare comes after AddPoint, so the
    // point with that index exists by then.
    projection.SetPointIdx(static_cast<int>(section.m_Points.GetPointCount()));
    section.m_Points.AddPoint(point);
    section.m_Profile->Compare(&section.m_Points, projection);
    return true;
}

/// Those within the limits, with their deviation from the design and their place on the alignment.
void SectionsBuilderCmd::AssignCutPoints(const std::vector<std::vector<Point>>& lines, Section& section) const
{
    VectorPointCloud& cloud = section.m_Points;
    for (const std::vector<Point>& line : lines) {
        const bool isClosed = line.size() > 2 && line.front().DistanceTo(line.back()) == 0.0;
        // The last point of a ring repeats the first and is not stored again; the ring is closed
        // by index below.
        const std::size_t count = line.size() - (isClosed ? 1 : 0);
        const std::vector<ProjectionData> projections = Compare(line);
        const unsigned first = cloud.GetPointCount();
        bool isConnected = false;
        for (std::size_t i = 0; i < count; ++i) {
            const unsigned index = cloud.GetPointCount();
            if (!AddPoint(section, line[i], projections[i])) {
                // A point turned down breaks the line, so no stretch is drawn across it.
                isConnected = false;
                continue;
            }
            if (!isConnected) {
                section.m_Lines.emplace_back();
            }
            section.m_Lines.back().push_back(index);
            isConnected = true;
        }
        // Tests the first point once more, because only if it was taken does first refer to it. A
        // ring of four points from index 10 gives 10, 11, 12, 13, 10; if it was broken after 11,
        // it gives 10, 11 and 12, 13, 10.
        if (isClosed && isConnected && IsInWindow(projections.front().Distance) &&
            LiesBesideSection(section, line.front(), projections.front())) {
            section.m_Lines.back().push_back(first);
        }
    }
    API::Log(LOG, 4, " points %d", static_cast<int>(cloud.GetPointCount()));
    VERIFY(cloud.GetPointCount() == cloud.GetScalarCount(ProjectionData::S_Distance));
    AssignAlignment(cloud);
}

void SectionsBuilderCmd::AssignAlignment(VectorPointCloud& cloud) const
{
    ReferenceI* alignment = GetAppModel().GetAlignment();
    // Nothing to do if each point already has its chainage from the comparison with the design.
    if (alignment == nullptr || cloud.GetScalarCount(ProjectionData::S_Chainage) == cloud.GetPointCount()) {
        return;
    }
    for (unsigned i = 0; i < cloud.GetPointCount(); ++i) {
        ProjectionData projection = alignment->Project(cloud.GetPoint(i));
        projection.SetPointIdx(static_cast<int>(i));
        alignment->Compare(&cloud, projection);
    }
    VERIFY(cloud.GetPointCount() == cloud.GetScalarCount(ProjectionData::S_Chainage));
}

double SectionsBuilderCmd::GetDeviation(const Point& place) const
{
    // Goes through Compare so that a single place gets the same sign and offset as the points of a
    // section.
    return Compare({place}).front().Distance;
}

// Fills in chainage and offsets from the best source there is: the alignment if there is one, else
// the projection on the profile, else the section itself.
ProjectionData SectionsBuilderCmd::ProjectOnSection(const Section& section, unsigned index) const
{
    const Point& point = section.m_Points.GetPoint(index);
    ProjectionData projection = section.m_Profile->GetProjection(section.m_Points, index);
    if (IsUndefined(projection.Chainage)) {
        // A point 0.03 ahead of the section at 120 gets 120.03.
        projection.Chainage = section.m_Chainage + GetDistanceAhead(section, point);
    }
    if (ReferenceI* alignment = GetAppModel().GetAlignment()) {
        const ProjectionData onAlignment = alignment->Project(point);
        projection.Chainage = onAlignment.Chainage;
        projection.OffsetHz = onAlignment.OffsetHz;
        projection.OffsetVt = onAlignment.OffsetVt;
    }
    if (IsUndefined(projection.OffsetHz)) {
        // In the section's own system x runs across and z upwards, so these serve as offsets from
        // its centre.
        const Point offsets = GMATEx::TransformPoint(section.GetTransformation(), point);
        projection.OffsetHz = offsets.x;
        projection.OffsetVt = offsets.z;
    }
    return projection;
}

}  // namespace PCC
