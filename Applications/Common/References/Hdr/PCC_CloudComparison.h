#pragma once

namespace PCC {

struct Point;
struct ProjectionData;
class PointCloudI;
class ReferenceI;
struct ProgressCounter;

/// Compares all points of a cloud with a reference and adds the results to the cloud. False when cancelled; the cloud
/// has no results then.
bool CompareCloud(PointCloudI& cloud, ReferenceI& reference, ProgressCounter& progress);

/// Moves the reference towards the side that reads positive: the distance becomes smaller by the offset, and the
/// projected point moves along the line from the point to it, which is the normal for a point on the reference.
void OffsetProjection(ReferenceI& reference, ProjectionData& projection, const Point& point, double offset);
/// The same for all points of a compared cloud.
void OffsetReference(PointCloudI& cloud, ReferenceI& reference, double offset);

}  // namespace PCC
