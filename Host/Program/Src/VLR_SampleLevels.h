#pragma once

namespace ODM {
class DbDatabaseC;
}

namespace VLR {

inline constexpr const char* LEVELS_JOB = "Levels";

/// Two bench marks and an open levelling line that begins at the first of them: two stations, up to point TP2.
void FillLevels(ODM::DbDatabaseC* job);

}  // namespace VLR
