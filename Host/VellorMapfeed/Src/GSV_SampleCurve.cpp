#include "GSV_SampleCurve.h"

#include "GMP_MultipointCurve.h"
#include "GMP_Point3D.h"
#include "GMP_Polycurve.h"
#include "GSV_CoordPnt.h"

#include <algorithm>
#include <cmath>

namespace GSV {
namespace {

/// A chord over the angle a on a curve of length l leaves it by about l·a/8.
int CountChords(const GMP::SegmentC& segment)
{
    constexpr double deviation = 0.01;
    const int byAngle = segment.GetChordCount();
    if (byAngle <= 1) {
        return 1;
    }
    constexpr double tenDegrees = 0.17453292519943295;
    const double wholeDeviation = segment.GetLength() * tenDegrees * byAngle / 8.0;
    const double byDeviation = std::ceil(std::sqrt(wholeDeviation / deviation));
    return std::max(byAngle, static_cast<int>(std::min(byDeviation, 10000.0)));
}

void Append(CoordPntVecT& points, const GMP::Point3DC& point)
{
    const CoordPntC next(point);
    if (points.size() == 0 || !(points[points.size() - 1] == next)) {
        points.push_back(next);
    }
}

void Append(CoordPntVecT& points, const GMP::SegmentC& segment)
{
    if (segment.IsEmpty()) {
        return;
    }
    Append(points, *segment.GetFromPoint());
    if (const auto* bent = dynamic_cast<const GMP::MultipointCurveC*>(&segment)) {
        for (unsigned i = 1; i <= bent->GetPointCount(); ++i) {
            Append(points, bent->GetVertex(i));
        }
    } else {
        const int chords = CountChords(segment);
        const double length = segment.GetLength();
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
            if (polycurve->GetSegment(i, part) == S_OK) {
                Append(points, *part);
            }
        }
    }
    return points;
}

}  // namespace GSV
