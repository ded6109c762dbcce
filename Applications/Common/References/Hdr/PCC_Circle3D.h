#pragma once

#include "PCC_Reference.h"

namespace PCC {

/// A circle in space. Points inside it have negative distances.
class Circle3D : public ReferenceI {
public:
    Circle3D() = default;
    /// The normal has length 1.
    Circle3D(const Point& centre, const Point& normal, double radius);

    const Point& GetCentre() const { return m_centre; }
    const Point& GetNormal() const { return m_normal; }
    double GetRadius() const { return m_dRadius; }

    ProjectionData Project(const Point& point) override;
    void Compare(PointCloudI* cloud, const ProjectionData& projection) override;
    ProjectionData GetProjection(const PointCloudI& cloud, unsigned pointIndex) override;
    void WriteXml(IO::XmlStreamWriterC& writer) override;

private:
    Point m_centre;
    Point m_normal{0.0, 0.0, 1.0};
    double m_dRadius = 1.0;
};

}  // namespace PCC
