/*
 * Fills a cloud from scan files or with a regular grid. FillCloudFromScans limits the total and
 * gives each scan a share by its size; FillCloudFromScan reads one file in blocks and thins it
 * evenly to that share. Both use GetShare, once to divide the cloud among scans and once to pick
 * single points. Progress counts the points planned, so a scan that can't be read still moves it
 * on.
 */
#include "PCC_CloudFilling.h"

#include "API_Assert.h"
#include "API_Log.h"
#include "CPI_Result.h"
#include "IO_Path.h"
#include "PCC_PointCloud.h"
#include "PCC_ProgressCounter.h"
#include "PCC_ScanSelection.h"
#include "SIO_SdbReader.h"

#include <algorithm>

namespace PCC {

namespace {

constexpr const char* CHANNEL = "PCC_Tessellon";

/// Of `wanted` points that are spread over `total`, those among the first `count`.
std::size_t GetShare(std::size_t wanted, std::size_t count, std::size_t total)
{
    // Divides last, since count / total alone would be 0 up to the final point. With 3 wanted of
    // 10, the share goes up at counts 4, 7 and 10. The total must not be 0.
    return wanted * count / total;
}

}  // namespace

bool FillCloudFromScan(PointCloudI& cloud, const StringC& path, unsigned pointsToRead)
{
    constexpr unsigned blockSize = 10000;

    API::Log(CHANNEL, 3, "ReadFromSdb: %S\n", path);
    SIO::SdbReaderC reader;
    unsigned total = 0;
    if (reader.Open(path, 1) != CPI::RC_OK || reader.GetNumberOfPoints(total) != CPI::RC_OK) {
        return false;
    }
    // Asking for more than the file has gives wanted == total, so the share goes up at each point
    // and all are taken.
    const std::size_t wanted = std::min(pointsToRead, total);

    SIO::SdbChunkIteratorC place(blockSize);
    std::vector<SIO::SdbPointC> points;
    points.reserve(blockSize);
    SIO::VectorBasedPointIteratorC<> target(points);
    std::size_t done = 0;
    while (total > 0 && place.HasMore()) {
        unsigned read = 0;
        if (!VERIFY(CPI::RC_OK == reader.ReadPoints(place, target, read))) {
            // Points from earlier blocks stay in the cloud.
            return false;
        }
        for (const SIO::SdbPointC& point : points) {
            ++done;
            // A point is taken when the share goes up at it. Counting runs on across blocks, so
            // their borders don't disturb the spacing.
            if (GetShare(wanted, done, total) > GetShare(wanted, done - 1, total)) {
                cloud.AddPoint({point.x, point.y, point.z});
            }
        }
        place.Next();
        target.Reset();
    }
    return true;
}

bool FillCloudFromScans(PointCloudI& cloud, const ScanSelection& selection, ProgressCounter& progress)
{
    const std::size_t quota = std::min(selection.TotalPointCount, MAX_CLOUD_POINTS);
    progress.Init(quota);
    for (const auto& scan : selection.Scans) {
        const bool isLast = scan == selection.Scans.back();
        // The last scan takes what is left, which makes up for rounding and for scans that failed.
        // Three equal scans and a quota of 10 give 3, 3 and 10 - 6 = 4. Points that were in the
        // cloud before count too, and the inner min keeps the unsigned difference from wrapping
        // when they exceed the quota.
        const std::size_t share = isLast ? quota - std::min<std::size_t>(quota, cloud.GetPointCount())
                                         : GetShare(quota, scan->GetPointCount(), selection.TotalPointCount);
        const StringC path = IO::Path::Combine(scan->GetScanDataFilePath(), scan->GetScanDataFileName());
        VERIFY(FillCloudFromScan(cloud, path, static_cast<unsigned>(share)));
        if (!progress.Advance(share)) {
            return false;
        }
    }
    return cloud.GetPointCount() > 0;
}

void FillCloudWithGrid(PointCloudI& cloud, const Point& corner, const Point& opposite)
{
    constexpr int stepsEast = 50;
    constexpr int stepsNorth = 40;
    constexpr int stepsUp = 10;

    const Point low{std::min(corner.x, opposite.x), std::min(corner.y, opposite.y), std::min(corner.z, opposite.z)};
    const Point size{std::abs(opposite.x - corner.x), std::abs(opposite.y - corner.y), std::abs(opposite.z - corner.z)};
    // A box that is flat along one axis would give coinciding points, so it gets none.
    if (size.x == 0 || size.y == 0 || size.z == 0) {
        return;
    }
    // The loops include both ends, so the faces of the box are covered: 51 * 41 * 11 = 23001
    // points.
    for (int east = 0; east <= stepsEast; ++east) {
        for (int north = 0; north <= stepsNorth; ++north) {
            for (int up = 0; up <= stepsUp; ++up) {
                cloud.AddPoint({low.x + size.x * east / stepsEast, low.y + size.y * north / stepsNorth,
                                low.z + size.z * up / stepsUp});
            }
        }
    }
}

}  // namespace PCC
