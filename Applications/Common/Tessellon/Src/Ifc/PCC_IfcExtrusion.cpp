/*
 * Measures points against an outline drawn out along an axis, cuts the body, and writes its
 * outline. A point is moved back along the axis to the start and into the profile's plane, where
 * the derived class gives the signed distance to its outlines; the nearest place is then carried
 * back to the world. All this rests on the placement and its inverse, so SetExtrusion must have
 * succeeded first.
 */
#include "PCC_IfcExtrusion.h"

#include "GMATEx_Transformations.h"
#include "IO_XmlStreamWriter.h"
#include "PCC_PlaneCut.h"
#include "PCC_Profiles.h"

#include <algorithm>
#include <cmath>

namespace PCC {

namespace {

// Compare stores these fields and GetProjection reads them back, so both must use the same list.
constexpr std::initializer_list<int> FIELDS = {ProjectionData::S_Distance, ProjectionData::S_ProjectionX,
                                               ProjectionData::S_ProjectionY, ProjectionData::S_ProjectionZ,
                                               ProjectionData::S_DistAlongLine};

/// The segment's end and, on an arc, places before it that are close enough to be joined by chords.
std::vector<GMAT::Vector2C> GetChordEnds(const GMATEx::PolylineTempl<double>::SegmentT& segment)
{
    constexpr double largestGap = 0.0001;

    std::vector<GMAT::Vector2C> ends;
    const double radius = std::abs(segment.m_dRadius);
    if (radius >= largestGap) {
        const double halfChord = segment.m_start.GetDistance(segment.m_end) / 2.0;
        // The smaller of the two possible arcs is taken, at most half a circle. The limit of 1
        // keeps rounding errors from making asin return NaN.
        const double sweep = 2.0 * std::asin(std::min(halfChord / radius, 1.0));
        // A chord over the angle 2 * acos((r - gap) / r) strays from the arc by just the gap. For
        // r = 0.01 that is 0.283, so a quarter circle of 1.571 takes 6 chords.
        const int count = static_cast<int>(std::ceil(sweep / (2.0 * std::acos((radius - largestGap) / radius))));
        // A negative radius turns left, that is anticlockwise, and so gets a positive step.
        const double step = sweep / count * (segment.m_dRadius > 0.0 ? -1.0 : 1.0);
        const GMAT::Vector2C ray = segment.m_start - segment.m_centre;
        for (int i = 1; i < count; ++i) {
            const double sine = std::sin(i * step);
            const double cosine = std::cos(i * step);
            ends.push_back(segment.m_centre + GMAT::Vector2C(ray.GetX() * cosine - ray.GetY() * sine,
                                                             ray.GetX() * sine + ray.GetY() * cosine));
        }
    }
    ends.push_back(segment.m_end);
    return ends;
}

}  // namespace

bool IfcExtrusion::SetExtrusion(const ExtrudableI& axis)
{
    // Inverted on a copy, and assigned only after all tests have passed, so a failure leaves the
    // body as it was.
    GMAT::Transformation4C toProfile = m_placement;
    if (!HasOutline() || !axis.IsValid() || !toProfile.Invert()) {
        return false;
    }
    // Assigns only the axis part of this object; outline and placement stay.
    static_cast<ExtrudableI&>(*this) = axis;
    m_toProfile = toProfile;
    return true;
}

Point IfcExtrusion::ToWorld(const GMAT::Vector2C& point, double station) const
{
    return GMATEx::TransformPoint(m_placement, {point.GetX(), point.GetY(), 0.0}).MoveAlong(m_direction, station);
}

ProjectionData IfcExtrusion::Project(const Point& point)
{
    const double station = ProjectPoint(point).m_dAlong;
    const Point atStart = point.MoveAlong(m_direction, -station);
    const Point inProfile = GMATEx::TransformPoint(m_toProfile, atStart);
    const auto outline = ProjectOnOutline({inProfile.x, inProfile.y});
    const bool isInside = outline.m_dDistance < 0.0;

    ProjectionData projection;
    projection.DistAlongLine = std::clamp(station, 0.0, m_length);
    Point foot = ToWorld(outline.m_point, projection.DistAlongLine);
    // Beyond an end or level with it, the nearest place is on the end face if the point lies
    // within the outline, otherwise on the face's edge.
    if (station <= 0.0 || station >= m_length) {
        if (isInside) {
            foot = atStart.MoveAlong(m_direction, projection.DistAlongLine);
        }
        projection.Distance = point.DistanceTo(foot);
    } else {
        projection.Distance = outline.m_dDistance;
        const double toEnd = std::min(station, m_length - station);
        // Inside the material an end may be nearer than the outline. With a length of 10, a
        // station of 9 and an outline 3 away, the distance is -1 and the foot lies on the end at
        // 10.
        if (isInside && HasEnds() && toEnd <= -outline.m_dDistance) {
            projection.Distance = -toEnd;
            foot = atStart.MoveAlong(m_direction, toEnd < station ? m_length : 0.0);
        }
    }
    projection.SetProjectedPoint(foot);
    return projection;
}

void IfcExtrusion::Compare(PointCloudI* cloud, const ProjectionData& projection)
{
    AppendScalars(cloud, projection, FIELDS);
}

ProjectionData IfcExtrusion::GetProjection(const PointCloudI& cloud, unsigned pointIndex)
{
    return ReadScalars(cloud, pointIndex, FIELDS);
}

std::shared_ptr<ReferenceI> IfcExtrusion::CreateSection(const Point& point, const Point& normal, double)
{
    // An askew cut doesn't keep the profile's shape, so the body is cut between its outlines at
    // both ends.
    if (!IsSquareTo(normal)) {
        std::vector<DrawnOutT> outlines;
        for (const OutlineT* outline : GetOutlines()) {
            outlines.push_back(
                {PlaceOutline(*outline, 0.0).GetVertices(), PlaceOutline(*outline, m_length).GetVertices()});
        }
        return CutBody(outlines, point, normal);
    }
    if (IsOutside(point)) {
        return nullptr;
    }
    const std::shared_ptr<IfcExtrusion> section = Copy();
    // The clamped station is 0 or more, which marks the copy as a section.
    section->m_dStation = Project(point).DistAlongLine;
    return section;
}

Polyline3D IfcExtrusion::PlaceOutline(const OutlineT& outline, double station) const
{
    // Each segment adds only what follows its start, so a closed outline ends on its first vertex
    // again. Needs at least one segment.
    std::vector<Point> vertices{ToWorld(outline.GetSegment(0).m_start, station)};
    for (unsigned i = 0; i < outline.GetSegmentCount(); ++i) {
        for (const GMAT::Vector2C& end : GetChordEnds(outline.GetSegment(i))) {
            vertices.push_back(ToWorld(end, station));
        }
    }
    return Polyline3D(std::move(vertices));
}

void IfcExtrusion::WriteProfileSegments(IO::XmlStreamWriterC& writer, const OutlineT& outline)
{
    for (unsigned i = 0; i < outline.GetSegmentCount(); ++i) {
        const auto& segment = outline.GetSegment(i);
        writer.StartElement("Segment")
            .WriteAttribute("x0", segment.m_start.GetX())
            .WriteAttribute("y0", segment.m_start.GetY())
            .WriteAttribute("x1", segment.m_end.GetX())
            .WriteAttribute("y1", segment.m_end.GetY());
        // Arcs are written with radius and centre, not as chords; a straight segment has neither.
        if (segment.m_dRadius != 0.0) {
            writer.WriteAttribute("radius", segment.m_dRadius)
                .WriteAttribute("centerX", segment.m_centre.GetX())
                .WriteAttribute("centerY", segment.m_centre.GetY());
        }
        writer.EndElement();
    }
}

}  // namespace PCC
