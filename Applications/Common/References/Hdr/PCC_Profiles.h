#pragma once

#include "PCC_Polyline3D.h"

namespace PCC {

/// The outlines of a body that a plane cuts.
class Profiles : public ReferenceI {
public:
    /// In the order given, closed by the caller; false without points.
    bool AddProfile(const std::vector<Point>& points);
    const std::vector<Polyline3D>& GetProfiles() const { return m_profiles; }
    /// For the map, one for each profile.
    std::vector<GMP::RefCountPtrC<GMP::Polyline3DC>> BuildPolylines() const;

    const Point& GetNormal() const { return m_normal; }
    void SetNormal(const Point& normal) { m_normal = normal; }  ///< of the plane

    /// On the outline with the smallest signed distance: inside one of them is inside the body.
    ProjectionData Project(const Point& point) override;
    void Compare(PointCloudI* cloud, const ProjectionData& projection) override;
    ProjectionData GetProjection(const PointCloudI& cloud, unsigned pointIndex) override;
    void WriteXml(IO::XmlStreamWriterC& writer) override;

private:
    std::vector<Polyline3D> m_profiles;
    Point m_normal;
};

}  // namespace PCC
