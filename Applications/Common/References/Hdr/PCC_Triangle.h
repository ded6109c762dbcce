#pragma once

#include "PCC_Plane.h"

namespace PCC {

/// A plane that also tells how far its three edges are. Edge 0 runs from the first point to the second, edge 2 back to
/// the first.
class Triangle : public Plane {
public:
    Triangle() : Plane("Triangle") {}

    const Point& GetVertex(unsigned index) const { return m_points[index % 3].m_point; }
    /// The foot on the edge's line, which may lie beyond its ends.
    Point ProjectOnEdge(const Point& point, unsigned edge) const;

    ProjectionData Project(const Point& point) override;
    void Compare(PointCloudI* cloud, const ProjectionData& projection) override;
    ProjectionData GetProjection(const PointCloudI& cloud, unsigned pointIndex) override;
};

}  // namespace PCC
