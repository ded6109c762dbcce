/*
 * Turns loose points around an axis into a closed outline. SetAxis and the points come first, then
 * Create, which orders the points and hands them to the outline that WriteXml writes.
 */
#include "PCC_Profile.h"

#include "API_Assert.h"

namespace PCC {

namespace {

constexpr auto FIELDS = {0, 1, 2, 3, 4};

}

void Profile::SetAxis(const Point& start, const Point& end)
{
    m_axisDirection = end.Subtract(start);
}

bool Profile::Create()
{
    // This normalises the stored direction, which OrderPointsInPlane needs as a unit normal.
    if (m_points.empty() || !VERIFY(m_axisDirection.Normalize() > 1e-3)) {
        return false;
    }
    OrderPointsInPlane(m_axisDirection, m_points);
    // Repeats the first point to close the outline, unless the last already lies on it, as with a
    // single point.
    if (m_points.back().DistanceTo(m_points.front()) > 0.001) {
        m_points.push_back(Point(m_points.front()));
    }
    m_outline = Polyline3D(std::move(m_points));
    return true;
}

void Profile::Compare(PointCloudI* cloud, const ProjectionData& projection)
{
    AppendScalars(cloud, projection, FIELDS);
}

ProjectionData Profile::GetProjection(const PointCloudI& cloud, unsigned pointIndex)
{
    return ReadScalars(cloud, pointIndex, FIELDS);
}

void Profile::WriteXml(IO::XmlStreamWriterC& writer)
{
    if (!m_outline.GetVertices().empty()) {
        m_outline.WriteXml(writer);
    }
}

}  // namespace PCC
