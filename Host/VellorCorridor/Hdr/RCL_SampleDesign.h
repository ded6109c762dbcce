#pragma once

#include "API_Export.h"
#include "ODM_DbFeature.h"

namespace ODM {
class DbDatabaseC;
}

namespace RCL {

/// A road of 2 km with curves, grades, superelevation, three layers and a chainage equation, written into the job.
/// Gives the topmost layer. Passes on database errors, and then nothing was written.
VELLOR_EXPORT ODM::DbFeatureRefC CreateSampleRoad(ODM::DbDatabaseC* job, double east = 600000.0, double north = 5200000.0,
                                                  double height = 420.0);
/// A tunnel of 500 m whose profile widens on the way.
VELLOR_EXPORT ODM::DbFeatureRefC CreateSampleTunnel(ODM::DbDatabaseC* job, double east = 601000.0, double north = 5201000.0);

}  // namespace RCL
