#pragma once

#include "SIO_SdbPoint.h"

#include <string>
#include <vector>

namespace ODM {
class DbDatabaseC;
}

namespace VLR {

inline constexpr const char* DESIGN_JOB = "Sample design";

/// The south front of the sample site's building as it was built: a bulge, a dent and the noise of a scanner.
std::vector<SIO::SdbPointC> MakeFrontScan();

/// A road and a tunnel. Made in the given jobs folder unless it is there already; throws ODM::DbErrorC.
void MakeDesignJob(const std::string& jobsFolder);

/// Scans of the front, the road and the tunnel for a job. The design job is there already.
void AddSampleScans(ODM::DbDatabaseC* job, const std::string& jobsFolder);

}  // namespace VLR
