/*
 * Supplies the point arithmetic that the references build on: distances and comparison with a
 * tolerance, normalising, centroids, and two ways of sorting points. OrderPointsInPlane is the
 * larger one and turns loose points of a cross-section into an outline.
 */
#include "PCC_Point.h"

#include "API_Assert.h"
#include "GMATEx_Transformations.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <tuple>

namespace PCC {

double Point::DistanceTo(const Point& other) const
{
    return std::hypot(x - other.x, y - other.y, z - other.z);
}

bool Point::IsEqual(const Point& other, double tolerance) const
{
    return std::abs(x - other.x) < tolerance && std::abs(y - other.y) < tolerance && std::abs(z - other.z) < tolerance;
}

// Changes the point itself and returns the length it had before, which ComputeLength uses as the
// axis length.
double Point::Normalize()
{
    GMAT::Vector3C vector(x, y, z);
    const double length = vector.Normalise();
    *this = {vector.GetX(), vector.GetY(), vector.GetZ()};
    return length;
}

Point PolarPoint(const Point& point, double distance, double bearing)
{
    // The bearing runs clockwise from the y axis: 0 leads along y, and half of pi along x. The
    // height is kept.
    return {point.x + distance * std::sin(bearing), point.y + distance * std::cos(bearing), point.z};
}

bool IsSamePoint(const Point& a, const Point& b)
{
    return a.IsEqual(b, 0.001);
}

Point ComputeCentroid(const std::vector<Point>& points)
{
    if (points.empty()) {
        // An empty list has no centre, and dividing by its count would give NaN.
        return {NOT_SET, NOT_SET, NOT_SET};
    }
    Point sum;
    for (const auto& point : points) {
        sum = sum.MoveAlong(point, 1.0);
    }
    const auto count = static_cast<double>(points.size());
    return {sum.x / count, sum.y / count, sum.z / count};
}

void SortAlongLine(std::vector<Point>& points, const Point& origin, const Point& direction)
{
    GMAT::Vector2C line(direction.x, direction.y);
    VERIFY(GMATEx::Normalize(line) > 1e-6);

    const auto getKey = [&](const Point& point) {
        const double x = point.x - origin.x;
        const double y = point.y - origin.y;
        const double square = x * x + y * y;
        // The key is the squared distance from the origin in plan, negative left of the line. For
        // the direction (0, 1), the point (3, 4) gets 25 and (-3, 4) gets -25, so the left side
        // comes first, from far to near.
        return x * line.GetY() - y * line.GetX() >= 0.0 ? square : -square;
    };
    std::sort(points.begin(), points.end(), [&](const Point& a, const Point& b) { return getKey(a) < getKey(b); });
}

void OrderPointsInPlane(const Point& normal, std::vector<Point>& points)
{
    if (points.empty()) {
        return;
    }
    const auto isBefore = [](const Point& a, const Point& b) {
        return std::tie(a.x, a.y, a.z) < std::tie(b.x, b.y, b.z);
    };
    std::sort(points.begin(), points.end(), isBefore);
    // unique compares neighbours only, which is why the points are sorted first.
    points.erase(std::unique(points.begin(), points.end(), IsSamePoint), points.end());

    const Point centroid = ComputeCentroid(points);
    // The up direction must not run along the normal, so y replaces z once the normal is within
    // 0.1 of vertical.
    const Point up = 1.0 - std::abs(normal.z) > 0.1 ? Point{0, 0, 1} : Point{0, 1, 0};
    const auto frame = GMATEx::MakeLocalFrame(centroid.MoveAlong(normal, 1.0), centroid, up);

    struct PlaceT {
        double m_dAngle;  ///< clockwise from the top
        double m_dDistance;
        Point m_point;
    };
    std::vector<PlaceT> places;
    places.reserve(points.size());
    for (const auto& point : points) {
        const Point local = GMATEx::TransformPoint(frame, point);
        // With x before y the angle starts at the local y axis and grows towards x. Negative
        // angles get a full turn added, so -90 degrees sorts as 270.
        const double angle = std::atan2(local.x, local.y);
        places.push_back({angle < 0.0 ? angle + 2.0 * std::numbers::pi : angle, std::hypot(local.x, local.y), point});
    }
    // On one ray the farther point comes first.
    std::sort(places.begin(), places.end(), [](const PlaceT& a, const PlaceT& b) {
        // The distances are swapped between the two sides to sort them in descending order.
        return std::tie(a.m_dAngle, b.m_dDistance) < std::tie(b.m_dAngle, a.m_dDistance);
    });
    std::transform(places.begin(), places.end(), points.begin(), [](const PlaceT& place) { return place.m_point; });
}

}  // namespace PCC
