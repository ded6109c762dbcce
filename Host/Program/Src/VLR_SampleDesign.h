#pragma once

namespace ODM {
class DbDatabaseC;
}

namespace VLR {

inline constexpr const char* DESIGN_JOB = "Sample design";
inline constexpr const char* UTM_JOB = "Sample UTM";

/// What is to stand on the sample site: columns, a pipeline, tracks, a street between bench marks, control points, and
/// coded lines and areas to give out. Host/Program/Sample.md says where the simulated site differs from it.
void FillDesign(ODM::DbDatabaseC* job);
/// Points in the national grid, with six digits before the point.
void FillUtm(ODM::DbDatabaseC* job);

}  // namespace VLR
