#pragma once

#include "API_Export.h"
#include "ODM_DbFeature.h"

namespace ODM {
class DbDatabaseC;
}

namespace RCL {

/// A road of 2 km with curves, grades, superelevation, three layers and a chainage equation, written into the job.
/// Gives the topmost layer. Passes on database errors, and then nothing was written.
VELLOR_EXPORT ODM::DbFeatureRefC CreateSampleRoad(ODM::DbDatabaseC* job);
/// A tunnel of 500 m whose profile widens on the way.
VELLOR_EXPORT ODM::DbFeatureRefC CreateSampleTunnel(ODM::DbDatabaseC* job);

}  // namespace RCL
