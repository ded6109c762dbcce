#include "PCC_CloudComparison.h"

#include "PCC_PointCloud.h"
#include "PCC_ProgressCounter.h"
#include "PCC_Surface.h"

#include <vector>

namespace PCC {

namespace {

std::vector<ProjectionData> ProjectBlock(Surface& surface, const PointCloudI& cloud, unsigned begin, unsigned size)
{
    std::vector<Point> points;
    for (unsigned i = begin; i < std::min(begin + size, cloud.GetPointCount()); ++i) {
        points.push_back(cloud.GetPoint(i));
    }
    return surface.ProjectAll(points);
}

}  // namespace

bool CompareCloud(PointCloudI& cloud, ReferenceI& reference, ProgressCounter& progress)
{
    constexpr unsigned blockSize = 8192;

    // Meshes are projected on by all cores. Other references have little to do,
    // or keep a state from point to point.
    auto* surface = dynamic_cast<Surface*>(&reference);
    std::vector<ProjectionData> block;
    for (unsigned i = 0; i < cloud.GetPointCount(); ++i) {
        if (surface != nullptr && i % blockSize == 0) {
            block = ProjectBlock(*surface, cloud, i, blockSize);
        }
        ProjectionData projection = surface != nullptr ? block[i % blockSize] : reference.Project(cloud.GetPoint(i));
        projection.SetPointIdx(static_cast<int>(i));
        reference.Compare(&cloud, projection);
        if (!progress.Step()) {
            cloud.ClearScalars();
            return false;
        }
    }
    return true;
}

void OffsetReference(PointCloudI& cloud, ReferenceI& reference, double offset)
{
    constexpr double shortestDirection = 1e-6;

    cloud.OffsetScalarField(ProjectionData::S_Distance, -offset);
    for (unsigned i = 0; i < cloud.GetPointCount(); ++i) {
        const ProjectionData projection = reference.GetProjection(cloud, i);
        if (!projection.IsValid()) {
            continue;
        }
        const Point& point = cloud.GetPoint(i);
        Point direction = projection.GetProjectedPoint().Subtract(point);
        if (direction.Normalize() < shortestDirection) {
            continue;  // on the reference, where nothing tells its direction
        }
        const bool isOnPositiveSide = projection.Distance + offset >= 0;
        const double length = isOnPositiveSide ? projection.Distance : -projection.Distance;
        const Point moved = point.MoveAlong(direction, length);
        cloud.SetScalar(ProjectionData::S_ProjectionX, i, moved.x);
        cloud.SetScalar(ProjectionData::S_ProjectionY, i, moved.y);
        cloud.SetScalar(ProjectionData::S_ProjectionZ, i, moved.z);
    }
}

}  // namespace PCC
