/*
 * Measures points against a chain of straight segments. Project looks for the nearest place on
 * each segment and keeps the closest. The sign of the distance tells the side in plan, and the
 * remaining methods store, read back, write and convert the result or the chain.
 */
#include "PCC_Polyline3D.h"

#include "GMP_Line.h"
#include "GMP_Polycurve.h"
#include "IO_XmlStreamWriter.h"
#include "PCC_ReferenceSerializerXml.h"

#include <algorithm>
#include <cmath>

namespace PCC {

namespace {

constexpr auto FIELDS = {0, 1, 2, 3};

/// Nothing farther than 31.6 km belongs together.
constexpr double FARTHEST_SQUARE = 999999999.9;

}  // namespace

GMP::RefCountPtrC<GMP::Polyline3DC> Polyline3D::ToHostPolyline() const
{
    GMP::RefCountPtrC<GMP::Polyline3DC> polyline(new GMP::Polyline3DC);
    // Each pair of neighbours gives a segment, so fewer than two vertices leave the polyline
    // empty.
    for (size_t i = 1; i < m_vertices.size(); ++i) {
        polyline->AddSegment(GMP::LineC(m_vertices[i - 1].ToGmpPoint(), m_vertices[i].ToGmpPoint()));
    }
    return polyline;
}

ProjectionData Polyline3D::Project(const Point& point)
{
    ProjectionData projection;
    // One vertex has no direction and thus no sides, so the distance is not negative.
    if (m_vertices.size() == 1) {
        projection.SetProjectedPoint(m_vertices.front());
        projection.Distance = point.DistanceTo(m_vertices.front());
        return projection;
    }

    // If no segment is nearer than this, the projection is returned unset.
    double smallest = FARTHEST_SQUARE;
    for (size_t i = 1; i < m_vertices.size(); ++i) {
        const Point& start = m_vertices[i - 1];
        const Point& end = m_vertices[i];
        const Point way = end.Subtract(start);
        // A segment without length gives no number, and no comparison with that is true.
        const double part = DotProduct(point.Subtract(start), way) / DotProduct(way, way);
        // Places before the start or after the end are moved onto that vertex.
        const Point nearest = part >= 1.0 ? end : start.MoveAlong(way, std::max(part, 0.0));
        const Point toPoint = point.Subtract(nearest);
        const double square = DotProduct(toPoint, toPoint);
        // Of two segments equally near, the earlier one is kept and decides the sign.
        if (square < smallest) {
            smallest = square;
            // Height plays no part in the side. For a segment from (0, 0) to (10, 0), the point
            // (4, 3) gives 0 - 10 * 3, so it lies to the left and its distance is -3.
            const bool isRight = way.y * (point.x - end.x) - way.x * (point.y - end.y) >= 0.0;
            projection.Distance = isRight ? std::sqrt(square) : -std::sqrt(square);
            projection.SetProjectedPoint(nearest);
        }
    }
    return projection;
}

void Polyline3D::Compare(PointCloudI* cloud, const ProjectionData& projection)
{
    AppendScalars(cloud, projection, FIELDS);
}

ProjectionData Polyline3D::GetProjection(const PointCloudI& cloud, unsigned pointIndex)
{
    return ReadScalars(cloud, pointIndex, FIELDS);
}

void Polyline3D::WriteXml(IO::XmlStreamWriterC& writer)
{
    writer.StartElement("Polyline3D");
    for (const Point& vertex : m_vertices) {
        writer.StartElement("Pt");
        ReferenceSerializerXml::WritePoint(writer, vertex);
        writer.EndElement();
    }
    writer.EndElement();
}

}  // namespace PCC
