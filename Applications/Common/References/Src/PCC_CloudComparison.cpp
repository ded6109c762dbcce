/*
 * Compares a whole cloud with a reference and later shifts the stored results as if the reference
 * had been offset. CompareCloud projects block by block, stores each projection through the
 * reference and adapts the block size to the time taken. OffsetReference needs those stored
 * projections: it reads them back, lets OffsetProjection move them and overwrites the fields.
 */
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
    return IsScan(&cloud) ? reference.ProjectScan(points) : reference.ProjectAll(points);
}

/// How many points are projected before the user is heard: many, since threads take time to start, but no more than
/// take a moment.
unsigned GetNextBlockSize(unsigned last, std::chrono::steady_clock::duration duration)
{
    using namespace std::chrono_literals;
    constexpr unsigned smallest = 256;
    constexpr unsigned largest = 65536;
    // 2048 points in 10 ms lead to 4096 next, in 200 ms to 512; between 20 and 100 ms the size
    // stays.
    return duration < 20ms ? std::min(2 * last, largest) : duration > 100ms ? std::max(last / 4, smallest) : last;
}

/// From a point that lies on the reference to its negative side, along the way that a point beside it is projected.
Point FindDirection(ReferenceI& reference, const Point& point)
{
    constexpr double step = 0.001;

    if (const Point normal = reference.FindNormal(point); DotProduct(normal, normal) > 0.0) {
        // The normal points to the positive side, hence the minus; an inverted sign turns it
        // round.
        return Point().MoveAlong(normal, reference.IsSignInverted() ? 1.0 : -1.0);
    }
    Point outward;  // distances grow fastest along the normal
    for (const auto axis : {&Point::x, &Point::y, &Point::z}) {
        Point ahead = point;
        Point behind = point;
        ahead.*axis += step;
        behind.*axis -= step;
        const ProjectionData ofAhead = reference.Project(ahead);
        const ProjectionData ofBehind = reference.Project(behind);
        // An axis on which a neighbour can't be projected adds nothing to the gradient.
        outward.*axis = ofAhead.IsValid() && ofBehind.IsValid() ? ofAhead.Distance - ofBehind.Distance : 0.0;
    }
    outward.Normalize();
    const Point beside = point.MoveAlong(outward, reference.IsSignInverted() ? -step : step);
    // The point itself has no way to its foot, being on the reference. One a millimetre beside it
    // has, and that way is the direction wanted.
    Point direction = reference.Project(beside).GetProjectedPoint().Subtract(beside);
    direction.Normalize();
    reference.Project(point);  // it remembers the last one
    return direction;
}

}  // namespace

bool CompareCloud(PointCloudI& cloud, ReferenceI& reference, ProgressCounter& progress)
{
    using ClockT = std::chrono::steady_clock;
    const unsigned count = cloud.GetPointCount();
    unsigned blockSize = 2048;
    for (unsigned begin = 0; begin < count;) {
        const ClockT::time_point start = ClockT::now();
        // Needs one projection for each point, in order, since begin moves on only in the loop
        // below.
        std::vector<ProjectionData> block =
            ProjectBlock(reference, cloud, begin, begin + std::min(blockSize, count - begin));
        blockSize = GetNextBlockSize(blockSize, ClockT::now() - start);
        for (ProjectionData& projection : block) {
            projection.SetPointIdx(static_cast<int>(begin++));
            reference.Compare(&cloud, projection);
            if (!progress.Step()) {
                // After a cancel no partial results stay in the cloud.
                cloud.ClearScalars();
                return false;
            }
        }
    }
    return true;
}

void OffsetProjection(ReferenceI& reference, ProjectionData& projection, const Point& point, double offset)
{
    constexpr double shortestDirection = 1e-6;

    if (!projection.IsValid()) {
        return;
    }
    Point direction = projection.GetProjectedPoint().Subtract(point);
    // So close to its foot, the difference of the two points gives no reliable direction.
    const bool isOnReference = direction.Normalize() < shortestDirection;
    if (isOnReference) {
        direction = FindDirection(reference, point);
    }
    // The direction runs from the point to the reference, so on the negative side the distance
    // changes sign to become a way along it. With offset 2, a distance of 5 becomes 3 and the foot
    // lies 3 along; -5 becomes -7 and the foot lies 7 along. Both feet have moved 2 to the
    // positive side.
    const bool isOnPositiveSide = isOnReference || projection.Distance >= 0;
    projection.Distance -= offset;
    projection.SetProjectedPoint(
        point.MoveAlong(direction, isOnPositiveSide ? projection.Distance : -projection.Distance));
}

void OffsetReference(PointCloudI& cloud, ReferenceI& reference, double offset)
{
    for (unsigned i = 0; i < cloud.GetPointCount(); ++i) {
        ProjectionData projection = reference.GetProjection(cloud, i);
        if (projection.IsValid()) {
            OffsetProjection(reference, projection, cloud.GetPoint(i), offset);
            // Overwrites directly, because Compare has no effect for a point that already has its
            // values. Repeated calls add up their offsets.
            cloud.SetScalar(ProjectionData::S_Distance, i, projection.Distance);
            cloud.SetScalar(ProjectionData::S_ProjectionX, i, projection.ProjectionX);
            cloud.SetScalar(ProjectionData::S_ProjectionY, i, projection.ProjectionY);
            cloud.SetScalar(ProjectionData::S_ProjectionZ, i, projection.ProjectionZ);
        }
    }
}

}  // namespace PCC
