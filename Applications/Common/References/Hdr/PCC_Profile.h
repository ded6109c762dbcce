#pragma once

#include "PCC_Polyline3D.h"

namespace PCC {

/// A closed outline across an axis, made of points in any order.
class Profile : public ReferenceI {
public:
    void SetAxis(const Point& start, const Point& end);
    void AddPoint(const Point& point) { m_points.push_back(point); }
    /// Once, after axis and points were set; false, and nothing to project on, without points or axis.
    bool Create();

    /// Clockwise seen from the end of the axis, the first point again at the end; empty before Create.
    const Polyline3D& GetOutline() const { return m_outline; }
    const Point& GetAxisDirection() const { return m_axisDirection; }

    ProjectionData Project(const Point& point) override { return m_outline.Project(point); }
    void Compare(PointCloudI* cloud, const ProjectionData& projection) override;
    ProjectionData GetProjection(const PointCloudI& cloud, unsigned pointIndex) override;
    void WriteXml(IO::XmlStreamWriterC& writer) override;

private:
    std::vector<Point> m_points;
    Point m_axisDirection;  ///< of length 1 after Create
    Polyline3D m_outline;
};

}  // namespace PCC
