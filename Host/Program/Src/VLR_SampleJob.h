#pragma once

#include <filesystem>

namespace VLR {

inline constexpr const char* SAMPLE_JOB = "Sample";

/// A small site: known points, a code list with attributes, a building, a ground coordinate system and scans; beside it
/// jobs with a road and a tunnel, and a drawing of the building's front.
///
/// Makes what is missing in the jobs folder. Each piece is there whole or not at all, whenever the program is
/// interrupted. Throws std::exception.
void MakeSampleJobs(const std::filesystem::path& jobsFolder);

}  // namespace VLR
