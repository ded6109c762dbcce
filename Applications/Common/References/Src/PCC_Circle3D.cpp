/*
 * Measures the distance of points to a circle line in space and writes the circle as a closed
 * polyline. Both jobs take directions in the circle's plane from ComputeOrthogonalComplement where
 * the point or the circle gives none.
 */
#include "PCC_Circle3D.h"

#include "GMATEx_Transformations.h"
#include "PCC_Polyline3D.h"

#include <cmath>
#include <numbers>

namespace PCC {

namespace {

constexpr auto FIELDS = {0, 1, 2, 3};
constexpr double DEGREE = std::numbers::pi / 180.0;

/// In whole degrees: chords within 5 mm of the circle.
int ComputeStep(double radius)
{
    // From the height of an arc over its chord. Radius 1 gives 11.46 degrees, rounded down to the
    // even number 10. Very large radii, and tiny ones for which acos yields NaN, end at 2, so the
    // loop in WriteXml always advances.
    const double angle = 2.0 * std::acos((radius - 0.005) / radius) / DEGREE;
    return angle >= 2.0 ? static_cast<int>(angle) / 2 * 2 : 2;
}

}  // namespace

Circle3D::Circle3D(const Point& centre, const Point& normal, double radius)
    : m_centre(centre), m_normal(normal), m_dRadius(radius)
{
}

ProjectionData Circle3D::Project(const Point& point)
{
    const Point toPoint = point.Subtract(m_centre);
    // Drops the part along the normal, which must have length 1 for this.
    Point inPlane = toPoint.MoveAlong(m_normal, -DotProduct(m_normal, toPoint));
    const double radius = inPlane.DistanceTo({});
    if (radius > 0.0) {
        inPlane = Point().MoveAlong(inPlane, 1.0 / radius);
    } else {
        // Every point of the circle is as near as this one.
        std::vector<Point> basis{m_normal};
        GMATEx::ComputeOrthogonalComplement(basis);
        inPlane = basis[1];
    }
    const Point foot = m_centre.MoveAlong(inPlane, m_dRadius);

    ProjectionData projection;
    projection.SetProjectedPoint(foot);
    // The sign depends only on the radius within the plane, the amount also on the height. For
    // radius 5, a point 2 from the axis and 4 above the plane gets -5.
    projection.Distance = m_dRadius > radius ? -point.DistanceTo(foot) : point.DistanceTo(foot);
    return projection;
}

void Circle3D::Compare(PointCloudI* cloud, const ProjectionData& projection)
{
    AppendScalars(cloud, projection, FIELDS);
}

ProjectionData Circle3D::GetProjection(const PointCloudI& cloud, unsigned pointIndex)
{
    return ReadScalars(cloud, pointIndex, FIELDS);
}

void Circle3D::WriteXml(IO::XmlStreamWriterC& writer)
{
    std::vector<Point> vertices;
    std::vector<Point> basis{m_normal};
    // A normal without length gives no plane; the polyline is then written without vertices.
    if (GMATEx::ComputeOrthogonalComplement(basis) > 1e-10) {
        const int step = ComputeStep(m_dRadius);
        for (int degrees = 0; degrees < 360; degrees += step) {
            vertices.push_back(m_centre.MoveAlong(basis[1], m_dRadius * std::cos(degrees * DEGREE))
                                   .MoveAlong(basis[2], m_dRadius * std::sin(degrees * DEGREE)));
        }
        vertices.push_back(Point(vertices.front()));
    }
    Polyline3D(std::move(vertices)).WriteXml(writer);
}

}  // namespace PCC
