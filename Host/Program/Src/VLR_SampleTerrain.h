#pragma once

#include "GMP_TerrainModel.h"

namespace ODM {
class DbDatabaseC;
}

namespace VLR {

inline constexpr const char* TERRAIN_JOB = "Sample terrain";

/// A pit of 20 by 12 m at height 97, its slopes 1 : 1.5 up to height 99.
GMP::TerrainModelC MakeExcavation();

void FillTerrain(ODM::DbDatabaseC* job);

}  // namespace VLR
