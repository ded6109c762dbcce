#include "PCC_Circle3D.h"

#include "GMATEx_Transformations.h"
#include "PCC_ReferenceSerializerXml.h"

namespace PCC {

namespace {

constexpr auto FIELDS = {0, 1, 2, 3};

}

Circle3D::Circle3D(const Point& centre, const Point& normal, double radius)
    : m_centre(centre), m_normal(normal), m_dRadius(radius)
{
}

ProjectionData Circle3D::Project(const Point& point)
{
    const Point toPoint = point.Subtract(m_centre);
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
    ReferenceSerializerXml::WriteCircle(writer, *this);
}

}  // namespace PCC
