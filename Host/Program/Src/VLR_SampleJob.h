#pragma once

#include <filesystem>
#include <string>

namespace VLR {

inline constexpr const char* SAMPLE_JOB = "Sample";

/// A small site: known points, a code list with attributes, a building, a ground coordinate system and scans; beside it
/// a job with a road and a tunnel.
/// Made in the given jobs folder unless it is there already; throws ODM::DbErrorC.
void MakeSampleJob(const std::string& jobsFolder);

}  // namespace VLR
