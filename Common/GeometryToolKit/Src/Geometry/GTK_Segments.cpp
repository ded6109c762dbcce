/*
 * Builds new elements from existing ones, between other ends, turned round or as a tangent, and
 * judges whether two neighbours meet without a corner. The kind of the source decides the way:
 * arcs, transition curves and parabolas are filled through Create(), which can refuse, while a
 * straight is constructed directly from its two points. The sources stay unchanged, and what is
 * newly built takes over the spatial reference of its source. A null pointer means that the kind
 * is not supported or that the shape was refused, so callers must test for it.
 */
#include "GTK_Segments.h"

#include "GMP_CircularArc.h"
#include "GMP_Line.h"
#include "GMP_Parabola2.h"
#include "GMP_TransitionCurve.h"
#include "GTK_Reference2D.h"
#include "MAT_Angle.h"

#include <algorithm>
#include <cmath>

namespace GTK {
namespace {

// The new segment arrives in a counted pointer, so when Create() fails it goes with that pointer
// and the caller gets null, not a half-filled element.
template <class SegmentT, class... ArgumentsT>
SegmentPtrT Make(const GMP::SegmentC& model, GMP::RefCountPtrC<SegmentT> segment, const ArgumentsT&... arguments)
{
    if (segment->Create(arguments...) != S_OK) {
        return {};
    }
    segment->SetSpatialReference(model.GetSpatialReference());
    return segment;
}

}  // namespace

const GMP::CircularArcC* GetArc(const GMP::SegmentC& segment)
{
    return dynamic_cast<const GMP::CircularArcC*>(&segment);
}

SegmentPtrT MakeBetween(const GMP::SegmentC& segment, const GMP::Point3DC& from, const GMP::Point3DC& to)
{
    constexpr double arcTolerance = 0.001;
    constexpr double transitionTolerance = 0.005;

    if (const auto* arc = GetArc(segment)) {
        return Make(segment, GMP::RefCountPtrC(new GMP::CircularArcC), from, to, arc->GetCenter(), arc->IsClockwise(),
                    arcTolerance);
    }
    if (const auto* curve = dynamic_cast<const GMP::TransitionCurveC*>(&segment)) {
        return Make(segment, GMP::RefCountPtrC(new GMP::TransitionCurveC(curve->GetGeometryType())), from, to,
                    curve->GetStartRadius(), curve->GetEndRadius(), curve->GetLength(), curve->IsClockwise(),
                    transitionTolerance);
    }
    if (const auto* parabola = dynamic_cast<const GMP::Parabola2C*>(&segment)) {
        return Make(segment, GMP::RefCountPtrC(new GMP::Parabola2C), from, to, parabola->GetParameter());
    }
    if (!IsLine(segment)) {
        return {};
    }
    const GMP::RefCountPtrC<GMP::LineC> line(new GMP::LineC(from, to));  // of any length, also 0
    line->SetSpatialReference(segment.GetSpatialReference());
    return line;
}

// With its ends swapped an arc must also turn the other way to cover the same piece of the circle:
// clockwise from A to B is counter-clockwise from B to A.
SegmentPtrT MakeReversed(const GMP::SegmentC& segment)
{
    const GMP::Point3DC& from = *segment.GetToPoint();
    const GMP::Point3DC& to = *segment.GetFromPoint();
    const auto* arc = GetArc(segment);
    if (arc != nullptr) {
        return Make(segment, GMP::RefCountPtrC(new GMP::CircularArcC), from, to, arc->GetCenter(), !arc->IsClockwise());
    }
    return IsLine(segment) ? MakeBetween(segment, from, to) : SegmentPtrT();
}

// The bearing is in radians, clockwise from the Y axis: pi/2 with a distance of 10 adds 10 to X
// and nothing to Y. A negative distance goes backwards, and the height stays that of the starting
// point.
GMP::Point3DC GetPointInBearing(const GMP::Point3DC& from, double bearing, double distance)
{
    return {from.GetX() + distance * std::sin(bearing), from.GetY() + distance * std::cos(bearing), from.GetZ()};
}

GMP::LineC MakeTangent(const GMP::SegmentC& segment, bool atStart)
{
    if (IsLine(segment)) {
        return static_cast<const GMP::LineC&>(segment);
    }
    const double bearing = GtkReference2DC::GetSegmentDirection(segment, atStart);
    const GMP::Point3DC joint = atStart ? *segment.GetFromPoint() : *segment.GetToPoint();
    // Both lines point in the direction of travel. For an element that ends at (5, 100) with
    // bearing 0 the line runs from (5, 99) to (5, 100).
    GMP::LineC line = atStart ? GMP::LineC(joint, GetPointInBearing(joint, bearing, 1.0))
                              : GMP::LineC(GetPointInBearing(joint, bearing, -1.0), joint);
    line.SetSpatialReference(segment.GetSpatialReference());
    return line;
}

bool IsSmoothJoint(const GMP::SegmentC& before, const GMP::SegmentC& after, double offset)
{
    constexpr double straight = 5e-6;
    constexpr double rounding = 0.005;  // of both ends of both elements

    const double turn = std::abs(MAT::AngleDifference(GtkReference2DC::GetSegmentDirection(after, true),
                                                      GtkReference2DC::GetSegmentDirection(before, false)));
    // Turn times reach is about the sideways shift that the turn causes. With an arc, lengths of
    // 20 and 50 and a turn of 0.0002, the shift is 0.004 and the joint is smooth; an offset of 30
    // makes it 0.006, a corner.
    const double reach = std::max(std::min(before.GetLength(), after.GetLength()), std::abs(offset));
    const bool hasArc = GetArc(before) != nullptr || GetArc(after) != nullptr;
    return turn < straight || (hasArc && turn * reach < rounding);
}

}  // namespace GTK
