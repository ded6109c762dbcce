#pragma once

#include "SIO_SdbPoint.h"

#include <filesystem>
#include <vector>

namespace ODM {
class DbDatabaseC;
}

namespace VLR {

inline constexpr const char* ROAD_JOB = "Sample road";
inline constexpr const char* TUNNEL_JOB = "Sample tunnel";

/// The south front of the sample site's building as it was built: a bulge, a dent and the noise of a scanner.
std::vector<SIO::SdbPointC> MakeFrontScan();

/// The same front as it was designed, as a scan to compare with.
void AddDesignedFront(ODM::DbDatabaseC* job);

/// The pit of the terrain job as it was dug: 30 mm too high at one place, 40 mm too deep at another.
void AddExcavationScan(ODM::DbDatabaseC* job);

/// Scans of the front, the road and the tunnel for a job. The design jobs are there already.
void AddSampleScans(ODM::DbDatabaseC* job, const std::filesystem::path& jobsFolder);

}  // namespace VLR
