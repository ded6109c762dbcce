/*
 * Gives the different kinds of plane their common behaviour: collecting named points, measuring
 * against the plane, and storing and writing the results. The derived kinds set m_normal in
 * Calculate, and until then a projection stays unset.
 */
#include "PCC_PlanePrimitive.h"

#include "IO_XmlStreamWriter.h"
#include "PCC_ReferenceSerializerXml.h"

#include <algorithm>
#include <iterator>

namespace PCC {

namespace {

// Positions in the VALUES table of ProjectionData: the distance and the projected point. Writing
// and reading must use the same list.
constexpr auto FIELDS = {0, 1, 2, 3};

}

bool PlanePrimitive::AddPointUpTo(unsigned count, const Point& point, const StringC& name)
{
    if (m_points.size() >= count) {
        return false;
    }
    // A point without coordinates is dropped but still reported as accepted; false is returned
    // only when the plane is full.
    if (!IsUndefined(point.x)) {
        m_points.push_back({point, name});
    }
    return true;
}

ProjectionData PlanePrimitive::Project(const Point& point)
{
    ProjectionData projection;
    if (m_normal) {
        // The distance is signed and positive on the side the normal points to. With an upward
        // normal, a point 5 above gives 5 and is moved by -5 to reach the plane.
        projection.Distance = DotProduct(*m_normal, point.Subtract(m_points.front().m_point));
        projection.SetProjectedPoint(point.MoveAlong(*m_normal, -projection.Distance));
    }
    return projection;
}

void PlanePrimitive::Compare(PointCloudI* cloud, const ProjectionData& projection)
{
    AppendScalars(cloud, projection, FIELDS);
}

ProjectionData PlanePrimitive::GetProjection(const PointCloudI& cloud, unsigned pointIndex)
{
    return ReadScalars(cloud, pointIndex, FIELDS);
}

std::vector<Point> PlanePrimitive::GetPlaces() const
{
    std::vector<Point> places;
    std::ranges::transform(m_points, std::back_inserter(places), &NamedPoint::m_point);
    return places;
}

void PlanePrimitive::WriteXml(IO::XmlStreamWriterC& writer)
{
    writer.StartElement(m_szXmlElement);
    for (const auto& point : m_points) {
        writer.StartElement("Point").WriteAttribute("name", point.m_strName.c_str());
        ReferenceSerializerXml::WritePoint(writer, point.m_point);
        writer.EndElement();
    }
    writer.EndElement();
}

}  // namespace PCC
