/*
 * Builds an outline of lines and arcs and measures how far a point lies from it.
 * CreateOutlinePolyline replaces each rounded corner by two points and a radius, and the
 * constructor turns every pair of neighbouring points into a segment. Project then measures the
 * point against each segment and keeps the nearest place, with a sign for inside or outside. The
 * sign is right only for an anticlockwise outline.
 */
#include "GMATEx_Polyline.h"

#include "API_Assert.h"

#include <algorithm>
#include <cmath>
#include <limits>

using GMAT::Vector2C;

namespace GMATEx {

namespace {

using SegmentT = PolylineTempl<double>::SegmentT;

struct CandidateT : PolylineTempl<double>::ProjectionT {
    double m_dAside;  ///< of the point, from the line through the segment's ends
};

double Dot(const Vector2C& a, const Vector2C& b)
{
    return a.GetX() * b.GetX() + a.GetY() * b.GetY();
}

double Cross(const Vector2C& a, const Vector2C& b)
{
    // Positive when b points to the left of a; the side tests below rest on this sign.
    return a.GetX() * b.GetY() - a.GetY() * b.GetX();
}

SegmentT MakeSegment(const Vector2C& start, const Vector2C& end, double radius)
{
    const Vector2C way = end - start;
    VERIFY(Dot(way, way) > 1e-12);
    if (radius == 0.0) {
        return {start, radius, start, end};
    }
    Vector2C toCentre = radius > 0.0 ? Vector2C(way.GetY(), -way.GetX()) : Vector2C(-way.GetY(), way.GetX());
    toCentre.Normalise();
    // From (0,0) to (6,0) with radius 5 the height is sqrt(25 - 9) = 4 and the centre (3,-4); with
    // -5 it is (3,4). The arc is thus never more than a half circle. The chord must not exceed the
    // diameter, or the root is NaN.
    const double height = std::sqrt(radius * radius - Dot(way, way) / 4.0);
    return {(start + end) * 0.5 + toCentre * height, radius, start, end};
}

/// The point's distance from a place on the chord, negative to the left of it.
CandidateT MeasureFromChord(const SegmentT& segment, const Vector2C& point, const Vector2C& place)
{
    // This is the distance from the line times the length of the chord, hence the division below.
    const double left = Cross(segment.m_end - segment.m_start, point - segment.m_end);
    const double distance = point.GetDistance(place);
    return {{left > 0.0 ? -distance : distance, place}, std::abs(left) / segment.m_start.GetDistance(segment.m_end)};
}

CandidateT ProjectOnLine(const SegmentT& segment, const Vector2C& point)
{
    const Vector2C way = segment.m_end - segment.m_start;
    const double part = Dot(point - segment.m_start, way) / Dot(way, way);
    // At the far end m_end itself is taken, not a computed place, so that it equals the start of
    // the next segment exactly: IsNearer compares the points with ==.
    return MeasureFromChord(segment, point, part >= 1.0 ? segment.m_end : segment.m_start + way * std::max(part, 0.0));
}

CandidateT ProjectOnArc(const SegmentT& segment, const Vector2C& point)
{
    const Vector2C& centre = segment.m_centre;
    Vector2C ray = point - centre;
    const double fromCentre = ray.Normalise();

    // The arc is hit where the ray from the centre passes between its ends.
    const double side = segment.m_dRadius > 0.0 ? -1.0 : 1.0;
    // A positive radius means clockwise travel around the centre, so both cross products are
    // negative and side turns them. An arc from (0,0) to (6,0) around (3,-4) and a ray (0,1) give
    // 3 and 3: between.
    const bool isBetween =
        side * Cross(segment.m_start - centre, ray) > 0.0 && side * Cross(ray, segment.m_end - centre) > 0.0;
    if (!isBetween) {
        const bool isStartNearer = point.GetDistance(segment.m_start) < point.GetDistance(segment.m_end);
        return MeasureFromChord(segment, point, isStartNearer ? segment.m_start : segment.m_end);
    }
    const double outside = fromCentre - std::abs(segment.m_dRadius);
    // With a positive radius the centre lies outside the outline, so a point beyond the arc is
    // inside: (3,2) is 6 from the centre (3,-4), and radius 5 gives -1.
    return {{segment.m_dRadius > 0.0 ? -outside : outside, centre + ray * std::abs(segment.m_dRadius)}, 0.0};
}

bool IsNearer(const CandidateT& found, const CandidateT& nearest)
{
    const double distance = std::abs(found.m_dDistance);
    const double smallest = std::abs(nearest.m_dDistance);
    // Both edges of a corner can end up at the corner itself. With edges (0,0)-(10,0)-(0,2) and
    // the point (12,1), the first says inside with 1 aside, the second outside with about 1.37,
    // and the second wins.
    if (distance == smallest && found.m_point == nearest.m_point) {
        // Outside a sharp corner a point can lie on the inner side of one of its edges: the one whose line is closer.
        return found.m_dAside >= nearest.m_dAside;
    }
    return distance <= smallest;
}

}  // namespace

PolylineTempl<double>::PolylineTempl(const std::vector<Vector2C>& points, const std::vector<double>& radii)
{
    for (size_t i = 1; i < points.size(); ++i) {
        // The radius at i - 1 belongs to the way from point i - 1 to point i; a surplus one at the
        // end is not used.
        m_segments.push_back(MakeSegment(points[i - 1], points[i], radii[i - 1]));
    }
}

PolylineTempl<double>::ProjectionT PolylineTempl<double>::Project(const Vector2C& point) const
{
    CandidateT nearest{{std::numeric_limits<double>::max(), {0.0, 0.0}}, 0.0};
    for (const auto& segment : m_segments) {
        const auto found = segment.m_dRadius == 0.0 ? ProjectOnLine(segment, point) : ProjectOnArc(segment, point);
        if (IsNearer(found, nearest)) {
            nearest = found;
        }
    }
    return nearest;
}

}  // namespace GMATEx

namespace PCC {

std::unique_ptr<GMATEx::PolylineTempl<double>> CreateOutlinePolyline(std::vector<Vector2C> vecPoints, int filletCount,
                                                                     const int* nodes, const double* radius)
{
    constexpr double smallestRadius = 0.001;

    if (!VERIFY(vecPoints.size() > 2) || !VERIFY(vecPoints.size() > static_cast<size_t>(filletCount))) {
        return nullptr;
    }
    std::vector<double> radii(vecPoints.size(), 0.0);
    int inserted = 0;
    for (int i = 0; i < filletCount; ++i) {
        const double size = std::abs(radius[i]);
        if (size < smallestRadius) {
            continue;
        }
        // Each rounding adds a point, so with nodes 1 and 2 the second corner has moved to 3. This
        // holds only for ascending nodes.
        const int position = nodes[i] + inserted;
        const int count = static_cast<int>(vecPoints.size());
        if (!VERIFY(position >= 0 && position + 1 < count)) {
            return nullptr;
        }
        // The last point repeats the first.
        const Vector2C corner = vecPoints[position];
        Vector2C back = vecPoints[position > 0 ? position - 1 : count - 2] - corner;
        Vector2C ahead = vecPoints[position + 1] - corner;
        back.Normalise();
        ahead.Normalise();
        // Both cuts are as long as the radius, so the chord can't exceed the diameter. The corner
        // (10,0) between (0,0) and (10,10) with radius -2 becomes (8,0) and (10,2), with the
        // centre at (8,2).
        vecPoints[position] = corner + ahead * size;
        vecPoints.insert(vecPoints.begin() + position, corner + back * size);
        // The arc starts at the inserted point; the old entry moves on to the edge behind it.
        radii.insert(radii.begin() + position, radius[i]);
        ++inserted;
    }
    // Rounding node 0 moves the first point, and the repeated last one has to follow to keep the
    // outline closed.
    vecPoints.back() = vecPoints.front();
    return std::make_unique<GMATEx::PolylineTempl<double>>(vecPoints, radii);
}

}  // namespace PCC
