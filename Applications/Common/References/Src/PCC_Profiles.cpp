/*
 * Treats several polylines as one reference, such as the separate outlines that CutBody gets from
 * one cut. Each profile is projected on, converted and written by Polyline3D itself.
 */
#include "PCC_Profiles.h"

#include "GMP_Polycurve.h"

namespace PCC {

namespace {

// Besides the distance and the projected point this holds number 4, DistAlongLine. Compare and
// GetProjection have to use the same list.
constexpr auto FIELDS = {0, 1, 2, 3, 4};

}

// Refuses an empty list, so each stored profile has at least one vertex.
bool Profiles::AddProfile(const std::vector<Point>& points)
{
    if (points.empty()) {
        return false;
    }
    m_profiles.emplace_back(points);
    return true;
}

// The result follows the order of the profiles, and a profile with a single vertex still gets its
// own empty polyline.
std::vector<GMP::RefCountPtrC<GMP::Polyline3DC>> Profiles::BuildPolylines() const
{
    std::vector<GMP::RefCountPtrC<GMP::Polyline3DC>> polylines;
    for (const auto& profile : m_profiles) {
        polylines.push_back(profile.ToHostPolyline());
    }
    return polylines;
}

ProjectionData Profiles::Project(const Point& point)
{
    ProjectionData nearest;
    for (auto& profile : m_profiles) {
        const ProjectionData projection = profile.Project(point);
        if (projection.Distance < nearest.Distance) {
            nearest = projection;
        }
    }
    return nearest;
}

void Profiles::Compare(PointCloudI* cloud, const ProjectionData& projection)
{
    AppendScalars(cloud, projection, FIELDS);
}

ProjectionData Profiles::GetProjection(const PointCloudI& cloud, unsigned pointIndex)
{
    return ReadScalars(cloud, pointIndex, FIELDS);
}

void Profiles::WriteXml(IO::XmlStreamWriterC& writer)
{
    for (auto& profile : m_profiles) {
        profile.WriteXml(writer);
    }
}

}  // namespace PCC
