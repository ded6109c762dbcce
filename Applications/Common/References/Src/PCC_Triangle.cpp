/*
 * Projects points onto the plane of a triangle and adds the distances from the foot to the three
 * edges. Compare and GetProjection share one field list, so what is stored can be read back.
 */
#include "PCC_Triangle.h"

namespace PCC {

namespace {

constexpr auto FIELDS = {0, 1, 2, 3, 5, 6, 7};

}

// The edge counts as an endless line, so the foot may lie beyond its corners. Edge 2 runs from the
// last vertex back to the first.
Point Triangle::ProjectOnEdge(const Point& point, unsigned edge) const
{
    const Point& start = GetVertex(edge);
    const Point way = GetVertex(edge + 1).Subtract(start);
    return start.MoveAlong(way, DotProduct(point.Subtract(start), way) / DotProduct(way, way));
}

ProjectionData Triangle::Project(const Point& point)
{
    ProjectionData projection = Plane::Project(point);
    if (projection.IsValid()) {
        const Point foot = projection.GetProjectedPoint();
        projection.DistA = foot.DistanceTo(ProjectOnEdge(foot, 0));
        projection.DistB = foot.DistanceTo(ProjectOnEdge(foot, 1));
        projection.DistC = foot.DistanceTo(ProjectOnEdge(foot, 2));
    }
    return projection;
}

void Triangle::Compare(PointCloudI* cloud, const ProjectionData& projection)
{
    AppendScalars(cloud, projection, FIELDS);
}

ProjectionData Triangle::GetProjection(const PointCloudI& cloud, unsigned pointIndex)
{
    return ReadScalars(cloud, pointIndex, FIELDS);
}

}  // namespace PCC
