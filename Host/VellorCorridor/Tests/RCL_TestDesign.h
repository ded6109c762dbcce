/*
 * Builds lines, roads and tunnels with known geometry, so that tests can work out the expected
 * numbers by hand. Points, arcs or a drive become a polyline, and MakeLine turns that into a
 * stringline. MakeParallel shifts such a line sideways and in height, and the road builders use it
 * to set edges beside a centreline. Roads and tunnels end up as layers, in which the ids tell the
 * lines apart, while BuiltRoadT keeps bare polylines and computes points on its own surface.
 */
#pragma once

#include "GMP_CircularArc.h"
#include "GMP_Line.h"
#include "RCL_Layer.h"

#include <cmath>
#include <numbers>
#include <vector>

// Small designs for tests.
namespace RCL {

/// Straight from point to point. Chainage 1000 at the start.
inline GMP::RefCountPtrC<StringlineC> MakeLine(const GMP::RefCountPtrC<GMP::PolycurveC>& polyline, unsigned id = 1)
{
    StringlineSourceC source;
    source.uniqueId = id;
    source.polyline = polyline;
    source.startChainage = 1000.0;
    GMP::RefCountPtrC<StringlineC> line(new StringlineC);
    line->Define(source);
    return line;
}

// Joins n points by n - 1 straights; fewer than two points give an empty polyline. Double points
// are passed on as straights without length, which some tests rely on.
inline GMP::RefCountPtrC<GMP::PolycurveC> MakeOutline(const std::vector<GMP::Point3DC>& points)
{
    GMP::RefCountPtrC<GMP::PolycurveC> polyline(new GMP::Polyline3DC);
    for (std::size_t i = 1; i < points.size(); ++i) {
        polyline->AddSegment(GMP::LineC(points[i - 1], points[i]));
    }
    return polyline;
}

inline GMP::RefCountPtrC<StringlineC> MakeLine(const std::vector<GMP::Point3DC>& points, unsigned id = 1)
{
    return MakeLine(MakeOutline(points), id);
}

inline GMP::RefCountPtrC<StringlineC> MakeArc(const GMP::Point3DC& from, const GMP::Point3DC& to, double radius,
                                              bool clockwise)
{
    GMP::CircularArcC arc;
    arc.Create(from, to, radius, clockwise);
    GMP::RefCountPtrC<GMP::PolycurveC> polyline(new GMP::Polyline3DC);
    polyline->AddSegment(arc);
    return MakeLine(polyline);
}

/// A line drawn as one drives: straight on and around curves.
class DriveC {
public:
    explicit DriveC(const GMP::Point3DC& start, double grade = 0.0)
        : m_place(start), m_dGrade(grade), m_pLine(new GMP::Polyline3DC)
    {
    }

    // The length is measured in plan; the height changes by grade times length on top of it.
    DriveC& Straight(double length)
    {
        const GMP::Point3DC to = GetPlace(length * std::cos(m_dDirection), length * std::sin(m_dDirection), length);
        m_pLine->AddSegment(GMP::LineC(m_place, to));
        m_place = to;
        return *this;
    }

    /// @param degrees up to 180, positive to the right
    DriveC& Turn(double radius, double degrees)
    {
        // Angles run anticlockwise from east, so a turn to the right is negative.
        const double turn = -degrees * std::numbers::pi / 180.0;
        // Must be taken before the direction changes, and fromCentre after it. Going north,
        // Turn(50, 90) has its centre to the east at (50, 0); the new direction is east, the end
        // lies north of the centre, and so the arc ends at (50, 50).
        const double toCentre = m_dDirection + std::copysign(std::numbers::pi / 2.0, turn);
        m_dDirection += turn;
        const double fromCentre = m_dDirection - std::copysign(std::numbers::pi / 2.0, turn);
        const GMP::Point3DC centre = GetPlace(radius * std::cos(toCentre), radius * std::sin(toCentre), 0.0);
        const GMP::Point3DC to =
            GetPlace(radius * (std::cos(toCentre) + std::cos(fromCentre)),
                     radius * (std::sin(toCentre) + std::sin(fromCentre)), radius * std::abs(turn));
        GMP::CircularArcC arc;
        arc.Create(m_place, to, centre, degrees > 0.0);
        m_pLine->AddSegment(arc);
        m_place = to;
        return *this;
    }

    /// The way since the start, or since the last call.
    GMP::RefCountPtrC<StringlineC> Finish()
    {
        const auto line = MakeLine(m_pLine);
        // Place and direction remain, so the next line starts where this one ended.
        m_pLine = new GMP::Polyline3DC;
        return line;
    }

private:
    // The way is the length driven, which on a curve is more than the distance from x and y.
    GMP::Point3DC GetPlace(double x, double y, double way) const
    {
        return {m_place.GetX() + x, m_place.GetY() + y, m_place.GetZ() + m_dGrade * way};
    }

    GMP::Point3DC m_place;
    double m_dGrade;
    double m_dDirection = std::numbers::pi / 2.0;  ///< north
    GMP::RefCountPtrC<GMP::PolycurveC> m_pLine;
};

/// The same straights or arcs further right and higher.
inline GMP::RefCountPtrC<StringlineC> MakeParallel(const StringlineC& line, double offset, double rise, unsigned id)
{
    GMP::RefCountPtrC<GMP::PolycurveC> polyline(new GMP::Polyline3DC);
    GMP::RefCountPtrC<GMP::SegmentC> segment;
    // Runs until GetSegment has no further segment to give. Only the segments are carried over,
    // not a profile.
    for (unsigned i = 0; line.GetPolyline()->GetSegment(i, segment) == S_OK; ++i) {
        GMP::Point3DC from, to;
        segment->ComputePointAlongCurve(0.0, offset, from);
        segment->ComputePointAlongCurve(segment->GetLength(), offset, to);
        from.SetZ(from.GetZ() + rise);
        to.SetZ(to.GetZ() + rise);
        // The centre stays and the radius follows from the shifted ends, so an offset towards the
        // centre must be smaller than the radius. Segments other than circular arcs become
        // straights.
        if (const auto* arc = dynamic_cast<const GMP::CircularArcC*>(segment.Get())) {
            GMP::CircularArcC parallel;
            parallel.Create(from, to, arc->GetCenter(), arc->IsClockwise());
            polyline->AddSegment(parallel);
        } else {
            polyline->AddSegment(GMP::LineC(from, to));
        }
    }
    return MakeLine(polyline, id);
}

/// A road that falls by 2.5 % to both sides of its centreline. Built exactly so, every deviation is 0.000.
struct BuiltRoadT {
    struct PlaceT {
        double m_dDistance, m_dOffset;
        GMP::Point3DC m_point;
    };

    const char* m_szName;
    double m_dFrom, m_dTo;                                         ///< where it is looked at
    std::vector<double> m_offsets;                                 ///< there
    std::vector<GMP::RefCountPtrC<GMP::PolycurveC>> m_lines = {};  ///< the centreline first

    static constexpr double FALL = 0.025;

    // The first call must add the centreline with offset 0, because GetPlaces measures along the
    // first line. An offset of 4 or -4 puts an edge 0.1 m lower.
    BuiltRoadT& Add(const StringlineC& along, double offset)
    {
        m_lines.push_back(MakeParallel(along, offset, -FALL * std::abs(offset), 1)->GetPolyline());
        return *this;
    }
    std::vector<PlaceT> GetPlaces(double step) const
    {
        const auto centreline = MakeLine(m_lines.front());
        std::vector<PlaceT> places;
        // The step must be greater than 0, or the loop does not end.
        for (double distance = m_dFrom; distance <= m_dTo; distance += step) {
            for (const double offset : m_offsets) {
                // The same fall as in Add puts the point on the built surface: at -3 it is 0.075 m
                // below the centreline, on the straight slope to the edge at -4.
                places.push_back({distance, offset,
                                  centreline->ComputePoint(distance, offset, -FALL * std::abs(offset))->GetPoint()});
            }
        }
        return places;
    }
};

inline std::vector<BuiltRoadT> MakeRoadsThatComeByAgain()
{
    // At a northing of 5200000 neighbouring doubles are about 1e-9 m apart, so the roads also show
    // what rounding does to large coordinates.
    const GMP::Point3DC start(600000, 5200000, 400);
    const std::vector<double> offsets = {-4, -3, -0.5, 0, 1, 4};
    // The return type is a plain value, so the road is copied out before the temporary that Add
    // refers to is gone.
    const auto makeRoad = [&](const char* name, double from, double to, const StringlineC& centreline) {
        return BuiltRoadT{name, from, to, offsets}.Add(centreline, 0).Add(centreline, -4).Add(centreline, 4);
    };
    // Turns of more than 180 degrees are split in two, as Turn requires.
    const auto hairpin = DriveC(start, 0.02).Straight(500).Turn(50, 100).Turn(50, 95).Straight(100).Finish();
    const auto roundabout = DriveC(start).Turn(20, 180).Turn(20, 180).Finish();
    // After 240 degrees the road crosses its first straight, some 113 m from the start, after
    // about 496 m of driving and so 19 m higher.
    const auto loop = DriveC(start, 0.05).Straight(200).Turn(50, 120).Turn(50, 120).Straight(130).Finish();
    // Two full circles, the second about 5 m above the first: 125.66 m of way at 4 %.
    const auto ramp = DriveC(start, 0.04).Turn(20, 180).Turn(20, 180).Turn(20, 180).Turn(20, 180).Finish();
    std::vector<BuiltRoadT> roads = {
        makeRoad("hairpin", 0, 770, *hairpin),
        makeRoad("roundabout", 0.5, 125, *roundabout),
        makeRoad("under its own bridge", 0, 530, *loop),
        makeRoad("ramp of a car park", 1, 250, *ramp),
    };
    // A lane that is there only on the way back, 93 m away. The outermost one goes on beyond its line.
    DriveC drive(start, 0.01);
    // This line is dropped; Finish is called just to let the way back start as a line of its own.
    drive.Straight(200).Turn(46.5, 180).Finish();
    const auto back = drive.Straight(200).Finish();
    const auto both = DriveC(start, 0.01).Straight(200).Turn(46.5, 180).Straight(200).Finish();
    roads.push_back(makeRoad("lane on the way back", 0, 540, *both).Add(*back, 8));
    // No line is built at -8, and at 8 only along the way back. GetPlaces still lets the surface
    // fall on evenly, to 0.2 m below the centreline.
    roads.back().m_offsets = {-8, -4, 0, 4, 8};
    return roads;
}

/// 10 m wide; both halves fall by 2 % to the outside.
inline GMP::RefCountPtrC<LayerC> MakeRoad(const GMP::RefCountPtrC<StringlineC>& centreline)
{
    // The lines go in from left to right. The edges take ids 2 and 3, so the centreline needs
    // another one.
    GMP::RefCountPtrC<LayerC> layer(new LayerC);
    layer->AddStringline(MakeParallel(*centreline, -5.0, -0.1, 2));
    layer->AddStringline(centreline);
    layer->AddStringline(MakeParallel(*centreline, 5.0, -0.1, 3));
    layer->SetCentrelineId(centreline->GetUniqueId());
    return layer;
}

struct TunnelProfileT {
    double m_dChainage;
    GMP::RefCountPtrC<GMP::PolycurveC> m_pOutline;
};

inline GMP::RefCountPtrC<LayerC> MakeTunnel(const GMP::RefCountPtrC<StringlineC>& axis,
                                            const std::vector<TunnelProfileT>& profiles)
{
    GMP::RefCountPtrC<LayerC> layer(new LayerC);
    unsigned id = 100;
    for (const TunnelProfileT& profile : profiles) {
        StringlineSourceC source;
        // Profiles are numbered from 101 on, so the id of the axis must not be among these.
        source.uniqueId = ++id;
        source.profile = profile.m_pOutline;
        // This is a chainage, not a distance: an axis from MakeLine starts at 1000.
        source.profileChainage = profile.m_dChainage;
        GMP::RefCountPtrC<StringlineC> line(new StringlineC);
        line->Define(source);
        layer->AddStringline(line);
    }
    layer->AddStringline(axis);
    layer->SetCentrelineId(axis->GetUniqueId());
    return layer;
}

}  // namespace RCL
