#pragma once

namespace PCC {

class PointCloudI;
class ReferenceI;
struct ProgressCounter;

/// Compares all points of a cloud with a reference and adds the results to the cloud. False when cancelled; the cloud
/// has no results then.
bool CompareCloud(PointCloudI& cloud, ReferenceI& reference, ProgressCounter& progress);

/// Moves the compared reference towards its positive side: distances become smaller by the offset, and projected points
/// move along the line from the point to its projection.
void OffsetReference(PointCloudI& cloud, ReferenceI& reference, double offset);

}  // namespace PCC
