#include "PCC_CloudComparison.h"

#include "PCC_PointCloud.h"
#include "PCC_ProgressCounter.h"
#include "PCC_Reference.h"

#include <algorithm>
#include <chrono>
#include <vector>

namespace PCC {

namespace {

std::vector<ProjectionData> ProjectBlock(ReferenceI& reference, const PointCloudI& cloud, unsigned begin, unsigned end)
{
    std::vector<Point> points;
    points.reserve(end - begin);
    for (unsigned i = begin; i < end; ++i) {
        points.push_back(cloud.GetPoint(i));
    }
    return reference.ProjectAll(points);
}

/// How many points are projected before the user is heard: many, since threads take time to start, but no more than
/// take a moment.
unsigned GetNextBlockSize(unsigned last, std::chrono::steady_clock::duration duration)
{
    using namespace std::chrono_literals;
    constexpr unsigned smallest = 256;
    constexpr unsigned largest = 65536;
    return duration < 20ms ? std::min(2 * last, largest) : duration > 100ms ? std::max(last / 4, smallest) : last;
}

}  // namespace

bool CompareCloud(PointCloudI& cloud, ReferenceI& reference, ProgressCounter& progress)
{
    using ClockT = std::chrono::steady_clock;
    const unsigned count = cloud.GetPointCount();
    unsigned blockSize = 2048;
    for (unsigned begin = 0; begin < count;) {
        const ClockT::time_point start = ClockT::now();
        std::vector<ProjectionData> block =
            ProjectBlock(reference, cloud, begin, begin + std::min(blockSize, count - begin));
        blockSize = GetNextBlockSize(blockSize, ClockT::now() - start);
        for (ProjectionData& projection : block) {
            projection.SetPointIdx(static_cast<int>(begin++));
            reference.Compare(&cloud, projection);
            if (!progress.Step()) {
                cloud.ClearScalars();
                return false;
            }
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
