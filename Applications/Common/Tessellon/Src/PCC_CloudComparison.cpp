/*
 * Measures a cloud against a reference and keeps the result as scalars of the cloud. CompareCloud
 * projects the points block by block, numbers each projection and hands it to the reference to
 * store. OffsetReference later reads the stored values back through the reference and shifts them,
 * so a comparison has to come first. OffsetProjection does the geometry for one point.
 */
#include "PCC_CloudComparison.h"

#include "PCC_PointCloud.h"
#include "PCC_ProgressCounter.h"
#include "PCC_Reference.h"

#include <algorithm>
#include <vector>

namespace PCC {

namespace {

std::vector<ProjectionData> ProjectBlock(ReferenceI& reference, const PointCloudI& cloud, unsigned begin, unsigned size)
{
    std::vector<Point> points;
    points.reserve(size);
    for (unsigned i = begin; i < std::min(begin + size, cloud.GetPointCount()); ++i) {
        points.push_back(cloud.GetPoint(i));
    }
    return reference.ProjectAll(points);
}

}  // namespace

bool CompareCloud(PointCloudI& cloud, ReferenceI& reference, ProgressCounter& progress)
{
    constexpr unsigned blockSize = 8192;

    std::vector<ProjectionData> block;
    for (unsigned i = 0; i < cloud.GetPointCount(); ++i) {
        if (i % blockSize == 0) {
            block = ProjectBlock(reference, cloud, i, blockSize);
        }
        // Relies on ProjectAll giving one entry per point, in order. Point 8192 starts the second
        // block and reads its entry 0.
        ProjectionData& projection = block[i % blockSize];
        projection.SetPointIdx(static_cast<int>(i));
        reference.Compare(&cloud, projection);
        if (!progress.Step()) {
            // A cancelled run drops what was stored, so that no half-compared cloud is left
            // behind.
            cloud.ClearScalars();
            return false;
        }
    }
    return true;
}

void OffsetProjection(ProjectionData& projection, const Point& point, double offset)
{
    constexpr double shortestDirection = 1e-6;

    if (!projection.IsValid()) {
        return;
    }
    // The side is taken before the offset changes the sign. Distance 0.05 less an offset of 0.08
    // gives -0.03, and moving by -0.03 along the direction to the old foot puts the new one on the
    // other side of the point.
    const bool isOnPositiveSide = projection.Distance >= 0;
    projection.Distance -= offset;
    Point direction = projection.GetProjectedPoint().Subtract(point);
    if (direction.Normalize() < shortestDirection) {
        return;  // on the reference, where nothing tells its direction
    }
    projection.SetProjectedPoint(
        point.MoveAlong(direction, isOnPositiveSide ? projection.Distance : -projection.Distance));
}

void OffsetReference(PointCloudI& cloud, ReferenceI& reference, double offset)
{
    for (unsigned i = 0; i < cloud.GetPointCount(); ++i) {
        ProjectionData projection = reference.GetProjection(cloud, i);
        if (projection.IsValid()) {
            OffsetProjection(projection, cloud.GetPoint(i), offset);
            cloud.SetScalar(ProjectionData::S_Distance, i, projection.Distance);
            cloud.SetScalar(ProjectionData::S_ProjectionX, i, projection.ProjectionX);
            cloud.SetScalar(ProjectionData::S_ProjectionY, i, projection.ProjectionY);
            cloud.SetScalar(ProjectionData::S_ProjectionZ, i, projection.ProjectionZ);
        }
    }
}

}  // namespace PCC
