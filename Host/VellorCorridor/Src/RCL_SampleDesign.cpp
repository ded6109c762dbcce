/*
 * Writes a sample road and a sample tunnel into a job. Both build their plan with PlanBuilderC,
 * and StoreAlignment adds the vertical profile and the stations. The road's other lines are
 * computed as parallels to its axis from one table of cross slopes, which also gives the
 * superelevation records; the tunnel gets outlines at fixed chainages. Each create function does
 * its writing in one transaction, commits at the end and gives back the layer to work with.
 */
#include "RCL_SampleDesign.h"

#include "GMAT_Angle.h"
#include "GMAT_Constants.h"
#include "GMP_MultipointCurve.h"
#include "GMP_Parabola2.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbLayerLink.h"
#include "ODM_DbRoadSuperElevation.h"
#include "ODM_DbTransaction.h"
#include "RCL_LineGeometry.h"
#include "RCL_PlanBuilder.h"

#include <algorithm>
#include <cmath>

namespace RCL {
namespace {

using ODM::DbFeatureRefC;
using PolylineT = GMP::RefCountPtrC<GMP::GeometryBaseC>;

// Factor from degrees to radians.
constexpr double DEGREE = GMAT::PI / 180.0;

// Stations are whole tenths of a millimetre. Rounding instead of cutting off keeps a chainage that
// is a hair too small in binary from losing a unit.
long long ToStation(double chainage)
{
    return std::llround(chainage * 10000.0);
}

/// A value that changes evenly between places along the line.
struct CourseT {
    double distance;
    double value;
};

// Needs a course that isn't empty and is sorted by distance. Before the first and behind the last
// place their values hold. On the left side of the road 340 lies halfway between -0.025 at 300 and
// 0.05 at 380 and gives 0.0125.
double GetValue(const std::vector<CourseT>& course, double distance)
{
    const auto next = std::ranges::upper_bound(course, distance, {}, &CourseT::distance);
    if (next == course.begin() || next == course.end()) {
        return next == course.begin() ? course.front().value : course.back().value;
    }
    const CourseT& last = *(next - 1);
    return last.value + (next->value - last.value) * (distance - last.distance) / (next->distance - last.distance);
}

// Tangent points are distance and height where straights and parabolas meet. Their number has to
// be even, so that the profile ends with a straight.
DbFeatureRefC StoreAlignment(ODM::DbDatabaseC* job, const char* name, const PlanBuilderC& plan,
                             const std::vector<GMP::Point3DC>& tangentPoints, double startChainage)
{
    // The bare pointer is for filling in the profile; the counted one holds the object.
    auto* line = new GMP::Polyline3DC(plan.GetLine());
    const PolylineT geometry(line);
    // Straights and parabolas in turn.
    const auto getGrade = [&](std::size_t i) {
        return (tangentPoints[i + 1].GetY() - tangentPoints[i].GetY()) /
               (tangentPoints[i + 1].GetX() - tangentPoints[i].GetX());
    };
    for (std::size_t i = 0; i + 1 < tangentPoints.size(); ++i) {
        const GMP::Point3DC& from = tangentPoints[i];
        const GMP::Point3DC& to = tangentPoints[i + 1];
        // Pieces with an even index are straights, those with an odd one parabolas.
        if (i % 2 == 0) {
            line->GetProfile()->AddSegment(GMP::LineC(from, to));
        } else {
            GMP::Parabola2C parabola;
            // The parameter is the length divided by the change of grade. From 400 to 620 the
            // grade goes from 0.025 to -0.03, so it is 220 / -0.055 = -4000, negative on a crest.
            // The neighbours i - 1 and i + 1 must be straights for this to hold.
            parabola.Create(from, to, (to.GetX() - from.GetX()) / (getGrade(i + 1) - getGrade(i - 1)));
            line->GetProfile()->AddSegment(parabola);
        }
    }
    DbFeatureRefC feature = DbFeatureRefC::Create(job, name, geometry);
    feature.SetStartStation(ToStation(startChainage));
    std::vector<long long> stations;
    // The builder counts from 0, so the start chainage is added: with 1000 the element at 300 gets
    // station 13000000.
    for (const double start : plan.GetStarts()) {
        stations.push_back(ToStation(startChainage + start));
    }
    feature.SetElementStations(stations);
    return feature;
}

void Link(const DbFeatureRefC& layer, const DbFeatureRefC& line, unsigned flags = 0)
{
    ODM::DbLayerLinkRefC link = ODM::DbLayerLinkC::Create(layer, line);
    if (flags != 0) {
        link.SetFlags(flags);
    }
}

/// Rise per metre to the outside, left and right of the centreline.
struct CrossSlopesT {
    std::vector<CourseT> left;
    std::vector<CourseT> right;
};

/// A line beside the centreline, so many metres below the road's surface.
DbFeatureRefC StoreParallel(ODM::DbDatabaseC* job, const StringC& name, const LineGeometryC& centreline,
                            const CrossSlopesT& slopes, double offset, double below)
{
    // Limits how far the sampled points may stray from the true line.
    constexpr double tolerance = 0.0005;

    const auto parts = centreline.Sample(tolerance, tolerance);
    std::vector<GMP::Point3DC> points;
    // Just the first part of the centreline is followed.
    for (const LineSpotT& spot : parts.front()) {
        // The centreline itself, offset 0, reads the right-hand course, but there the slope is
        // multiplied by 0.
        const double slope = GetValue(offset < 0.0 ? slopes.left : slopes.right, spot.distance);
        // A positive offset goes to the right of the direction. The slope counts from the
        // centreline outwards on both sides, so it is multiplied by the offset without its sign:
        // 0.05 at -4.5 raises the line by 0.225.
        points.emplace_back(spot.x + offset * spot.uy, spot.y - offset * spot.ux,
                            centreline.GetHeight(spot).height + slope * std::abs(offset) - below);
    }
    GMP::MultipointCurveC curve;
    // The curve is made from its two ends first, so the loop adds just the points between them.
    curve.Create(points.front(), points.back());
    for (std::size_t i = 1; i + 1 < points.size(); ++i) {
        curve.AddPoint(points[i]);
    }
    auto* line = new GMP::Polyline3DC;
    const PolylineT geometry(line);
    line->AddSegment(curve);
    return DbFeatureRefC::Create(job, name, geometry);
}

constexpr double ROAD_START = 1000.0;  // chainage

DbFeatureRefC StoreRoadAxis(ODM::DbDatabaseC* job, double east, double north, double height)
{
    // The builder counts angles from the x axis, so the bearing has to be converted.
    PlanBuilderC plan(east, north, GMAT::DirectionFromBearing(40.0 * DEGREE));
    // The lengths add up to 2000, the distance of the last tangent point below, so the profile
    // covers the whole line. Each curve lies between two clothoids that bring the curvature up
    // from 0 and back.
    plan.AddStraight(300.0);
    plan.AddClothoid(80.0, 0.0, 1.0 / 300.0);
    plan.AddArc(250.0, 1.0 / 300.0);
    plan.AddClothoid(80.0, 1.0 / 300.0, 0.0);
    plan.AddStraight(240.0);
    plan.AddClothoid(60.0, 0.0, -1.0 / 200.0);
    plan.AddArc(180.0, -1.0 / 200.0);
    plan.AddClothoid(60.0, -1.0 / 200.0, 0.0);
    plan.AddStraight(750.0);
    // Grades 2.5 %, -3 % and 1 %; both curves with parameter 4000.
    DbFeatureRefC axis = StoreAlignment(job, "Centreline", plan,
                                        {{0.0, height, 0.0},
                                         {400.0, height + 10.0, 0.0},
                                         {620.0, height + 9.45, 0.0},
                                         {1200.0, height - 7.95, 0.0},
                                         {1360.0, height - 9.55, 0.0},
                                         {2000.0, height - 3.15, 0.0}},
                                        ROAD_START);
    // 50 m of chainages occur twice.
    axis.SetStationEquations({{ToStation(2350.0), ToStation(2400.0), 1}});
    return axis;
}

/// A crown on straights; in curves the whole road falls to the inside.
const CrossSlopesT& GetRoadSlopes()
{
    // The distances are those at which the clothoids in StoreRoadAxis begin and end, so the slopes
    // change along the clothoids and hold in the curves. Whoever alters the elements there has to
    // alter these too. In the right-hand curve from 380 to 630 the left side rises by 5 % and the
    // right one falls by 5 %.
    static const CrossSlopesT slopes = {{{300, -0.025},
                                         {380, 0.05},
                                         {630, 0.05},
                                         {710, -0.025},
                                         {950, -0.025},
                                         {1010, -0.06},
                                         {1190, -0.06},
                                         {1250, -0.025}},
                                        {{300, -0.025},
                                         {380, -0.05},
                                         {630, -0.05},
                                         {710, -0.025},
                                         {950, -0.025},
                                         {1010, 0.06},
                                         {1190, 0.06},
                                         {1250, -0.025}}};
    return slopes;
}

/// A layer of the road with a line at each offset, so many metres below the surface.
DbFeatureRefC StoreRoadLayer(ODM::DbDatabaseC* job, const char* name, const DbFeatureRefC& axis, double below,
                             const std::vector<double>& offsets)
{
    // Parallels are computed from the stored axis, so all layers follow the same plan and profile.
    const auto centreline = LineGeometryC::Create(static_cast<const GMP::Polyline3DC&>(*axis.GetGeometry()), {});
    const DbFeatureRefC layer = DbFeatureRefC::Create(job, name, {});
    // Below the surface the centreline only gives chainages and offsets.
    const unsigned use = below == 0.0 ? 0U : unsigned{ODM::DbLayerLinkC::LLF_Excluded};
    // The axis is linked to each layer as its centreline; the excluded flag makes LoadLayer mark
    // it as not included. Lower layers therefore get a line of their own at offset 0.
    Link(layer, axis, ODM::DbLayerLinkC::LLF_Centreline | use);
    for (const double offset : offsets) {
        StringC lineName;
        lineName.Format("%s %.1f", name, offset);
        Link(layer, StoreParallel(job, lineName, *centreline, GetRoadSlopes(), offset, below));
    }
    return layer;
}

}  // namespace

DbFeatureRefC CreateSampleRoad(ODM::DbDatabaseC* job, double east, double north, double height)
{
    ODM::DbTransactionC transaction(job);
    transaction.Begin();

    // The axis comes first, as all layers link to it.
    const DbFeatureRefC axis = StoreRoadAxis(job, east, north, height);
    const DbFeatureRefC surface = StoreRoadLayer(job, "Road surface", axis, 0.0, {-4.5, -3.5, 3.5, 4.5});
    StoreRoadLayer(job, "Base course", axis, 0.25, {-5.0, 0.0, 5.0});
    StoreRoadLayer(job, "Subgrade", axis, 0.6, {-6.0, 0.0, 6.0});
    // The right-hand course alone is enough, as a record holds one cross fall. Its sign is turned:
    // a right side that falls by 5 % is stored as +0.05.
    for (const CourseT& place : GetRoadSlopes().right) {
        ODM::DbRoadSuperElevationC record;
        record.SetFeature(surface);
        // Adding the distance is correct because the last record is at 2250, before the station
        // equation.
        record.SetChainage(ROAD_START + place.distance);
        record.SetCrossFall(-place.value);
        record.Store(job);
    }
    transaction.Commit();
    return surface;
}

// Runs like CreateSampleRoad but stores outlines in place of parallels.
DbFeatureRefC CreateSampleTunnel(ODM::DbDatabaseC* job, double east, double north)
{
    ODM::DbTransactionC transaction(job);
    transaction.Begin();

    PlanBuilderC plan(east, north, GMAT::DirectionFromBearing(110.0 * DEGREE));
    plan.AddStraight(150.0);
    plan.AddClothoid(60.0, 0.0, 1.0 / 500.0);
    plan.AddArc(230.0, 1.0 / 500.0);
    plan.AddClothoid(60.0, 1.0 / 500.0, 0.0);
    // The four elements add up to 500 m, and two tangent points make a single straight with a fall
    // of 1.5 %. Starting at 0 makes chainage and distance the same.
    const DbFeatureRefC axis = StoreAlignment(job, "Tunnel axis", plan, {{0.0, 380.0, 0.0}, {500.0, 372.5, 0.0}}, 0.0);

    // Straight walls under a half circle, drawn clockwise from the left end of the floor. A lay-by widens it.
    const DbFeatureRefC layer = DbFeatureRefC::Create(job, "Inner lining", {});
    // The outline keeps 4.5 m to each side up to 200, and the next one at 260 has 6 m, so the
    // widening lies between them.
    for (const auto& [chainage, halfWidth] : {std::pair(0.0, 4.5), {200.0, 4.5}, {260.0, 6.0}, {500.0, 6.0}}) {
        // Coordinates are relative to the axis: x is the offset, y the height above it.
        const GMP::Point3DC floorLeft(-halfWidth, -1.2, GMP::UNDEFINED), floorRight(halfWidth, -1.2, GMP::UNDEFINED);
        const GMP::Point3DC left(-halfWidth, 1.8, GMP::UNDEFINED), right(halfWidth, 1.8, GMP::UNDEFINED);
        GMP::CircularArcC roof;
        // The radius equals half the width, which makes the arc a half circle with its centre at
        // height 1.8. The top is at 6.3 in the narrow part and 7.8 in the wide one.
        roof.Create(left, right, halfWidth, true);
        auto* outline = new GMP::Polyline2DC;
        const PolylineT geometry(outline);
        outline->AddSegment(GMP::LineC(floorLeft, left));
        outline->AddSegment(roof);
        outline->AddSegment(GMP::LineC(right, floorRight));
        // Closes the outline at the point where it began.
        outline->AddSegment(GMP::LineC(floorRight, floorLeft));
        StringC name;
        name.Format("Profile %.0f", chainage);
        DbFeatureRefC profile = DbFeatureRefC::Create(job, name, geometry);
        // The chainage is what makes ReadSource take this feature as a cross section and not as a
        // line along the road.
        profile.SetChainage(chainage);
        Link(layer, profile);
    }
    Link(layer, axis, ODM::DbLayerLinkC::LLF_Centreline);
    transaction.Commit();
    return layer;
}

}  // namespace RCL
