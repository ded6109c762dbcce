/*
 * Turns a curve into points to be joined by straight chords. SampleCurve tells segments, points
 * and polycurves apart by dynamic_cast and sends each segment through the same Append; other
 * geometry gives no points. Append adds the start, the points between and the end, and CountChords
 * finds from the sharpest radius how many chords are needed.
 */
#include "GSV_SampleCurve.h"

#include "GMP_CircularArc.h"
#include "GMP_MultipointCurve.h"
#include "GMP_Parabola2.h"
#include "GMP_Point3D.h"
#include "GMP_Polycurve.h"
#include "GMP_TransitionCurve.h"
#include "GSV_CoordPnt.h"

#include <algorithm>
#include <cmath>

namespace GSV {
namespace {

/// Where the curve is sharpest, which is at an end; undefined for what has no bend.
double GetSmallestRadius(const GMP::SegmentC& segment)
{
    if (const auto* arc = dynamic_cast<const GMP::CircularArcC*>(&segment)) {
        return std::abs(arc->GetRadius());
    }
    if (const auto* transition = dynamic_cast<const GMP::TransitionCurveC*>(&segment)) {
        return std::fmin(transition->GetStartRadius(), transition->GetEndRadius());  // passes over an undefined one
    }
    if (const auto* parabola = dynamic_cast<const GMP::Parabola2C*>(&segment)) {
        return std::abs(parabola->GetParameter());
    }
    return GMP::UNDEFINED;
}

constexpr double DEVIATION = 0.01;  // that nobody sees

int CountChords(const GMP::SegmentC& segment)
{
    constexpr double tenDegrees = 0.17453292519943295;
    constexpr double most = 10000.0;

    const double radius = GetSmallestRadius(segment);
    // No bend, so one chord from start to end is exact.
    if (GMP::IsNAN(radius)) {
        return 1;
    }
    // A chord c leaves a circle by c²/8r.
    const double chord = std::min(radius * tenDegrees, std::sqrt(8.0 * radius * DEVIATION));
    // At radius 100, ten degrees are 17.45 m but the deviation allows only 2.83 m, so 50 m take 18
    // chords; at radius 1 the ten degrees decide with 0.17 m. Clamping comes before the cast,
    // since a tiny radius could give more than an int holds.
    return static_cast<int>(std::clamp(std::ceil(segment.GetLength() / chord), 1.0, most));
}

void Append(CoordPntVecT& points, const GMP::Point3DC& point)
{
    const CoordPntC next(point);
    // Segments that join exactly share one point instead of storing it twice.
    if (points.size() == 0 || !(points[points.size() - 1] == next)) {
        points.push_back(next);
    }
}

/// Further away than the drawing is exact.
bool IsGap(const CoordPntC& from, const GMP::Point3DC& to)
{
    // NaN when a height is missing; the gap is then measured in plan only.
    const double rise = to.GetZ() - from.GetHeight();
    return std::hypot(to.GetX() - from.GetEasting(), to.GetY() - from.GetNorthing(), GMP::IsNAN(rise) ? 0.0 : rise) >
           DEVIATION;
}

void Append(CoordPntVecT& points, const GMP::SegmentC& segment)
{
    if (segment.IsEmpty()) {
        return;
    }
    const GMP::Point3DC& start = *segment.GetFromPoint();
    // After an end at east 10, a start at 10.005 simply follows, while one at 10.02 gets an empty
    // point in between. This must come before the start is added, as it looks at the last point.
    if (points.size() > 0 && IsGap(points[points.size() - 1], start)) {
        points.push_back(CoordPntC());
    }
    Append(points, start);
    if (const auto* bent = dynamic_cast<const GMP::MultipointCurveC*>(&segment)) {
        // Vertices count from 1. Append drops the first one if it equals the start.
        for (unsigned i = 1; i <= bent->GetPointCount(); ++i) {
            Append(points, bent->GetVertex(i));
        }
    } else {
        const int chords = CountChords(segment);
        const double length = segment.GetLength();
        // Only the inner points are computed; both ends come from the segment itself, so
        // neighbours meet without rounding. A point that fails is left out, which makes one chord
        // longer.
        for (int i = 1; i < chords; ++i) {
            GMP::Point3DC point;
            if (segment.ComputePointAlongCurve(length * i / chords, 0.0, point) == S_OK) {
                Append(points, point);
            }
        }
    }
    Append(points, *segment.GetToPoint());
}

}  // namespace

CoordPntVecT SampleCurve(const GMP::GeometryBaseC& curve)
{
    CoordPntVecT points;
    if (const auto* segment = dynamic_cast<const GMP::SegmentC*>(&curve)) {
        Append(points, *segment);
    } else if (const auto* point = dynamic_cast<const GMP::Point3DC*>(&curve)) {
        Append(points, *point);
    } else if (const auto* polycurve = dynamic_cast<const GMP::PolycurveC*>(&curve)) {
        for (unsigned i = 0; i < polycurve->GetSegmentCount(); ++i) {
            GMP::RefCountPtrC<GMP::SegmentC> part;
            // A part that can't be had is skipped, and IsGap then sees the hole before the next
            // one.
            if (polycurve->GetSegment(i, part) == S_OK) {
                Append(points, *part);
            }
        }
    }
    return points;
}

}  // namespace GSV
