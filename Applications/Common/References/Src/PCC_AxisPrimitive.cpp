/*
 * Projects points on a body around an axis, cuts that body with a plane and writes its axis.
 * Project splits a point into a distance along the axis and a radius, lets FindSurface name the
 * wall there, and then decides between wall, rim and end face. Scans take the same path but lose
 * the points beyond the ends of a pipe.
 */
#include "PCC_AxisPrimitive.h"

#include "IO_XmlStreamWriter.h"
#include "PCC_PlaneCut.h"
#include "PCC_Profiles.h"
#include "PCC_ReferenceSerializerXml.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace PCC {

namespace {

// Distance, the three projected coordinates and DistAlongLine. Compare and GetProjection must use
// the same list, or values are read back into the wrong fields.
constexpr auto FIELDS = {0, 1, 2, 3, 4};

/// Some vector of length 1 across this one.
Point ComputePerpendicular(const Point& vector)
{
    const double from[3] = {vector.x, vector.y, vector.z};
    int largest = 0;
    for (int i = 1; i < 3; ++i) {
        if (std::abs(from[i]) > std::abs(from[largest])) {
            largest = i;
        }
    }
    // Swapping two components and negating one makes the dot product 0. Since one of them is the
    // largest, the result has a length unless the input is zero: (0, 0, 2) gives (-1, 0, 0).
    const int next = (largest + 1) % 3;
    double to[3] = {};
    to[largest] = from[next];
    to[next] = -from[largest];

    Point perpendicular{to[0], to[1], to[2]};
    perpendicular.Normalize();
    return perpendicular;
}

void WriteAxisEnd(IO::XmlStreamWriterC& writer, const char* element, const Point& point, const StringC& name)
{
    writer.StartElement(element);
    if (!name.IsEmpty()) {
        writer.WriteAttribute("name", name.c_str());
    }
    ReferenceSerializerXml::WritePoint(writer, point);
    writer.EndElement();
}

}  // namespace

void AxisPrimitive::AddPoint(const Point& point, const StringC& name)
{
    // The first point becomes the origin; each later one replaces the direction and the second
    // name.
    if (IsUndefined(m_origin.x)) {
        m_origin = point;
        m_strNameA = name;
    } else {
        m_direction = point.Subtract(m_origin);
        m_strNameB = name;
    }
}

ProjectionData AxisPrimitive::Project(const Point& point)
{
    const FootT foot = ProjectPoint(point);
    // A body ends in a filled face. What was measured at the very end of a pipe still belongs to its wall.
    const bool isAlongside = m_bSolid ? foot.m_dAlong > 0.0 && foot.m_dAlong < m_length : !IsOutside(point);
    // Beyond an end, the wall is looked up at that end.
    const double along = std::clamp(foot.m_dAlong, 0.0, m_length);

    Point outward = point.Subtract(foot.m_foot);
    // On the axis no direction leads outward, so any perpendicular serves. The negated comparison
    // also catches NaN.
    if (!(outward.Normalize() >= 1e-5)) {
        outward = ComputePerpendicular(m_direction);
    }

    ProjectionData projection;
    projection.DistAlongLine = along;
    const SurfaceT surface = FindSurface(foot.m_dRadius, along);
    const double toEnd = std::min(along, m_length - along);
    // Inside a solid body the wall distance is negative, and the nearer of wall and end face wins.
    // With length 10, a point at 9.5 and a wall distance of -1, the end is 0.5 away: the distance
    // becomes -0.5 and the foot lies on the end face at the point's own radius.
    if (isAlongside && m_bSolid && toEnd < -surface.m_dDistance) {
        projection.Distance = -toEnd;
        projection.SetProjectedPoint(
            GetPointAt(2.0 * along < m_length ? 0.0 : m_length).MoveAlong(outward, foot.m_dRadius));
    } else if (isAlongside || IsAtRim(foot, surface)) {
        projection.Distance = surface.m_dDistance;
        projection.SetProjectedPoint(foot.m_foot.MoveAlong(outward, surface.m_dRadius));
    } else {
        // The end face is filled wherever the body is.
        const double radius = surface.m_dDistance < 0.0 ? foot.m_dRadius : surface.m_dRadius;
        // A point 2 beyond the end and within the wall's radius is projected straight back on the
        // face, at distance 2. Farther out, the nearest place is the rim. The distance is never
        // negative here.
        const Point nearest = GetPointAt(along).MoveAlong(outward, radius);
        projection.Distance = point.DistanceTo(nearest);
        projection.SetProjectedPoint(nearest);
    }
    return projection;
}

bool AxisPrimitive::IsPipe() const
{
    return !m_bSolid && GetWalls().size() == 1;
}

/// Just beyond the end, where a prism held to the wall comes to stand. What lies farther inside belongs to a lid.
bool AxisPrimitive::IsAtRim(const FootT& foot, const SurfaceT& surface) const
{
    constexpr double widest = 0.1;
    // How far the point lies before the start or past the end; negative between them.
    const double beyond = std::max(-foot.m_dAlong, foot.m_dAlong - m_length);
    // A point 0.03 past the end and 0.04 off a wall of radius 1 is 0.05 from the rim, below the
    // limit of 0.1, so Project reports 0.04 as its distance to the wall. For radii below 0.2 the
    // limit shrinks to half the radius.
    return std::hypot(beyond, surface.m_dDistance) < std::min(widest, 0.5 * surface.m_dRadius) && IsPipe();
}

std::vector<ProjectionData> AxisPrimitive::ProjectScan(const std::vector<Point>& points)
{
    std::vector<ProjectionData> projections = ProjectAll(points);
    const bool isPipe = IsPipe();
    for (std::size_t i = 0; i < points.size() && isPipe; ++i) {
        if (IsOutside(points[i])) {
            // An empty record has no Distance and so isn't valid, but it keeps its place: results
            // must match the points by index.
            projections[i] = {};
        }
    }
    return projections;
}

double AxisPrimitive::GetRadiusAt(const Point& point) const
{
    const FootT foot = ProjectPoint(point);
    return FindSurface(foot.m_dRadius, std::clamp(foot.m_dAlong, 0.0, m_length)).m_dRadius;
}

std::shared_ptr<ReferenceI> AxisPrimitive::CreateSection(const Point& point, const Point& normal, double)
{
    // A plane square to the axis needs no rings: the position of its point along the axis is
    // enough, and beyond the ends there is no section.
    if (IsSquareTo(normal)) {
        return IsOutside(point) ? nullptr : CreateSquareSection(ProjectPoint(point).m_dAlong);
    }
    // Chords of 2 degrees stray from the circle by about 0.00015 of the radius.
    constexpr int steps = 180;
    const Point across = ComputePerpendicular(m_direction);
    const Point up = CrossProduct(m_direction, across);
    const auto getRing = [&](const Point& centre, double radius) {
        PlaneCut::LineT ring;
        for (int i = 0; i < steps; ++i) {
            const double angle = 2.0 * std::numbers::pi * i / steps;
            ring.push_back(centre.MoveAlong(across, radius * std::cos(angle)).MoveAlong(up, radius * std::sin(angle)));
        }
        ring.push_back(Point(ring.front()));
        return ring;
    };
    std::vector<DrawnOutT> walls;
    for (const auto& [start, end] : GetWalls()) {
        // Both rings start at the same angle and have equally many points, so that equal indices
        // face each other along the wall.
        walls.push_back({getRing(m_origin, start), getRing(GetEndPoint(), end)});
    }
    return CutBody(walls, point, normal);
}

void AxisPrimitive::Compare(PointCloudI* cloud, const ProjectionData& projection)
{
    AppendScalars(cloud, projection, FIELDS);
}

ProjectionData AxisPrimitive::GetProjection(const PointCloudI& cloud, unsigned pointIndex)
{
    return ReadScalars(cloud, pointIndex, FIELDS);
}

void AxisPrimitive::WriteAxis(IO::XmlStreamWriterC& writer) const
{
    writer.StartElement("Axis");
    WriteAxisEnd(writer, "Start", m_origin, m_strNameA);
    WriteAxisEnd(writer, "End", GetEndPoint(), m_strNameB);
    writer.EndElement();
}

}  // namespace PCC
