#pragma once

class StringC;

namespace PCC {

class PointCloudI;
struct Point;
struct ProgressCounter;
struct ScanSelection;

/// What a cloud holds at most.
inline constexpr unsigned MAX_CLOUD_POINTS = 900000;

/// Adds this many points, evenly spread over the scan file; all when it has no more. False for a file that can't be
/// read.
bool FillCloudFromScan(PointCloudI& cloud, const StringC& path, unsigned pointsToRead);

/// Each scan gets its share of the cloud. Scans that can't be read are left out; false when nothing was read or the
/// user cancelled.
bool FillCloudFromScans(PointCloudI& cloud, const ScanSelection& selection, ProgressCounter& progress);

/// A regular grid in the box between two corners: 51 points to the east, 41 to the north, 11 up.
void FillCloudWithGrid(PointCloudI& cloud, const Point& corner, const Point& opposite);

}  // namespace PCC
