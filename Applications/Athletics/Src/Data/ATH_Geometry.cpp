/*
 * Turns measured points into circles, lines, a ground plane and a crossbar plane, and computes
 * distances and heights from them. Throws and jumps are measured in plan, so heights don't enter
 * their marks. Functions that build a figure return nothing when the points can't carry it, and
 * callers must check that before they compute a mark. No state is shared; the results depend on
 * the arguments and, for the ground and the crossbar, on the object built before.
 */
#include "ATH_Geometry.h"

#include "GMP_CircularArc.h"

#include <algorithm>
#include <cmath>

namespace ATH {
namespace {

using GMP::Point3DC;

constexpr double SMALLEST_AREA = 1e-6;  ///< square metres, twice the triangle of three points

/// Twice the area of the triangle; from the differences, because coordinates have seven digits.
double GetCross(const Point3DC& a, const Point3DC& b, const Point3DC& c)
{
    // Positive when c lies to the left of the way from a to b: (0,0), (1,0), (0,1) gives 1. Near 0
    // the three are almost in line.
    return (b.GetX() - a.GetX()) * (c.GetY() - a.GetY()) - (b.GetY() - a.GetY()) * (c.GetX() - a.GetX());
}

std::optional<CircleT> FindCircleOfArc(const Point3DC& left, const Point3DC& right, double radius)
{
    constexpr bool clockwise = true;
    GMP::CircularArcC arc;
    // Two points and a radius fit two circles. The fixed direction makes the order of the points
    // decide, so exchanging left and right puts the centre on the other side.
    if (!AreTwoEnds(left, right) || arc.Create(left, right, radius, clockwise) != S_OK) {
        return std::nullopt;
    }
    const Point3DC centre = arc.GetCenter();
    return CircleT{{centre.GetX(), centre.GetY(), (left.GetZ() + right.GetZ()) / 2.0}, std::abs(arc.GetRadius())};
}

}  // namespace

bool IsNone(double mark)
{
    // Written as a negation so that a mark that is not a number counts as none too.
    return !(std::abs(mark - NO_MARK) >= 1e-6);
}

bool AreTwoEnds(const Point3DC& one, const Point3DC& other)
{
    constexpr double shortest = 0.1;
    return GMP::PlanDistance(one, other) >= shortest;
}

double TruncateDecimals(double value, int decimals)
{
    if (IsNone(value)) {
        return NO_MARK;
    }
    double factor = 1.0;
    for (int i = 0; i < decimals; ++i) {
        factor *= 10.0;
    }
    // Towards zero, so a foul keeps the digits of its distance: at two decimals 71.239 gives 71.23
    // and -71.239 gives -71.23.
    return std::trunc(value * factor) / factor;
}

std::optional<CircleT> FindCircle(const PointsT& edge, double radius)
{
    // Two points need the given radius; with three the circle follows from the points, and the
    // radius is ignored.
    if (edge.size() == 2) {
        return FindCircleOfArc(edge[0], edge[1], radius);
    }
    if (edge.size() != 3) {
        return std::nullopt;
    }
    const Point3DC& origin = edge[0];
    const double cross = GetCross(edge[0], edge[1], edge[2]);
    if (!(std::abs(cross) >= SMALLEST_AREA)) {
        return std::nullopt;
    }
    const double x1 = edge[1].GetX() - origin.GetX(), y1 = edge[1].GetY() - origin.GetY();
    const double x2 = edge[2].GetX() - origin.GetX(), y2 = edge[2].GetY() - origin.GetY();
    const double square1 = x1 * x1 + y1 * y1;
    const double square2 = x2 * x2 + y2 * y2;
    // The centre as seen from the first point, where both squared distances to the others are
    // small numbers. For (0,0), (2,0), (0,2) cross is 4 and both squares are 4, so x = 8 / 8 = 1
    // and y = 1. As the first point is on the edge, the length of (x, y) is the radius, here
    // 1.414.
    const double x = (y2 * square1 - y1 * square2) / (2.0 * cross);
    const double y = (x1 * square2 - x2 * square1) / (2.0 * cross);
    const double height = (edge[0].GetZ() + edge[1].GetZ() + edge[2].GetZ()) / 3.0;
    return CircleT{{origin.GetX() + x, origin.GetY() + y, height}, std::hypot(x, y)};
}

double ComputeThrow(const Point3DC& landing, const Point3DC& centre, double radius)
{
    // From the edge of the circle: 50 m from the centre with a radius of 1.0675 gives 48.9325.
    // Negative inside the circle.
    return GMP::PlanDistance(landing, centre) - radius;
}

Point3DC FindTakeOff(const Point3DC& landing, const Point3DC& from, const Point3DC& to)
{
    const double dx = to.GetX() - from.GetX(), dy = to.GetY() - from.GetY();
    const double square = dx * dx + dy * dy;
    if (square == 0.0) {
        return from;
    }
    // Share of the way from one end to the other at which the landing point is square to the line.
    // For (0,0) to (4,0) and a landing at (1,7) it is 4 / 16 = 0.25, so the take-off is (1,0). It
    // isn't limited to 0 to 1: the line counts beyond its ends.
    const double part = ((landing.GetX() - from.GetX()) * dx + (landing.GetY() - from.GetY()) * dy) / square;
    return {from.GetX() + part * dx, from.GetY() + part * dy, from.GetZ() + part * (to.GetZ() - from.GetZ())};
}

double ComputeJump(const Point3DC& landing, const Point3DC& from, const Point3DC& to)
{
    const double length = GMP::PlanDistance(from, to);
    // Twice the area divided by the base is the distance square to the line: 28 / 4 = 7 for the
    // points in FindTakeOff, from which it is equally far. The side of the landing doesn't matter.
    return length == 0.0 ? GMP::PlanDistance(landing, from) : std::abs(GetCross(from, to, landing)) / length;
}

double GroundT::GetHeightAbove(double z) const
{
    // Dividing by the coefficient removes its scale, so any value but 0 describes the same ground.
    // A point below the ground gets a positive height as well.
    return m_dCoefficient == 0.0 ? NO_MARK : std::abs((m_dCoefficient * z + m_dConstant) / m_dCoefficient);
}

std::optional<MeasuredGroundT> FindGround(const PointsT& points)
{
    if (points.size() != 3) {
        return std::nullopt;
    }
    const double cross = GetCross(points[0], points[1], points[2]);
    if (!(std::abs(cross) >= SMALLEST_AREA)) {
        return std::nullopt;
    }
    const auto [lowest, highest] = std::ranges::minmax({points[0].GetZ(), points[1].GetZ(), points[2].GetZ()});
    const double mean = (points[0].GetZ() + points[1].GetZ() + points[2].GetZ()) / 3.0;
    // A level plane at the mean height. With cross 4 and mean 100.2 the constant is -400.8, and a
    // bar at 105.2 is (420.8 - 400.8) / 4 = 5 above it. The difference of the heights shows how
    // uneven the three points are.
    return MeasuredGroundT{{cross, -cross * mean}, highest - lowest};
}

std::optional<CrossbarC> CrossbarC::Create(const Point3DC& base1, const Point3DC& base2, double offset,
                                           const Point3DC& instrument)
{
    constexpr double shortestBar = 1e-8;
    constexpr double smallestOffset = 0.001;

    const double length = GMP::PlanDistance(base1, base2);
    if (!(length >= shortestBar) || instrument.IsEmpty()) {
        return std::nullopt;
    }
    CrossbarC bar;
    // Unit vector square to the bar in plan; with the middle it defines the upright plane that
    // Sight cuts.
    bar.m_dNormalX = (base2.GetY() - base1.GetY()) / length;
    bar.m_dNormalY = -(base2.GetX() - base1.GetX()) / length;
    bar.m_middle = {(base1.GetX() + base2.GetX()) / 2.0, (base1.GetY() + base2.GetY()) / 2.0,
                    (base1.GetZ() + base2.GetZ()) / 2.0};
    if (std::abs(offset) >= smallestOffset) {
        const double fromInstrument = (bar.m_middle.GetX() - instrument.GetX()) * bar.m_dNormalX +
                                      (bar.m_middle.GetY() - instrument.GetY()) * bar.m_dNormalY;
        // The sign of the offset is dropped: the plane moves away from the instrument. For bases
        // (0,10) and (4,10) the normal is (0,-1); seen from (2,0) fromInstrument is -10, so an
        // offset of 0.1 gives away = -0.1 and moves y to 10.1.
        const double away = std::copysign(std::abs(offset), fromInstrument);
        bar.m_middle.SetX(bar.m_middle.GetX() + away * bar.m_dNormalX);
        bar.m_middle.SetY(bar.m_middle.GetY() + away * bar.m_dNormalY);
    }
    return bar;
}

std::optional<Point3DC> CrossbarC::Sight(const Point3DC& eye, double bearing, double v) const
{
    constexpr double smallestAngle = 1e-5;  ///< between line of sight and plane

    // The bearing counts from Y towards X, and v from straight up, so a level sight has v = 90
    // degrees. Together with cos(v) this is a direction of length 1.
    const double x = std::sin(v) * std::sin(bearing);
    const double y = std::sin(v) * std::cos(bearing);
    const double approach = x * m_dNormalX + y * m_dNormalY;
    const double distance = (m_middle.GetX() - eye.GetX()) * m_dNormalX + (m_middle.GetY() - eye.GetY()) * m_dNormalY;
    // Nothing is hit when the sight runs almost along the plane, when the plane is behind the eye,
    // or when the eye is in it.
    if (!(std::abs(approach) >= smallestAngle) || !(distance / approach > 0.0)) {
        return std::nullopt;
    }
    // Length of the sight up to the plane. From (2,0,1.5) to the plane y = 10 with bearing 0 and v
    // = 45 degrees it is 10 / 0.7071 = 14.142, which gives (2,10,11.5). The point may lie beyond
    // the stands.
    const double along = distance / approach;
    return Point3DC{eye.GetX() + along * x, eye.GetY() + along * y, eye.GetZ() + along * std::cos(v)};
}

}  // namespace ATH
