#pragma once

#include "API_Export.h"
#include "CVT_CoordinateSystem.h"

namespace ODM {
class DbDatabaseC;
class DbTransformationSetC;
}

namespace ABL {

/// The system of a job's record, with its models from whichever memory device has their files.
VELLOR_EXPORT CVT::CoordinateSystemC ReadCoordinateSystem(const ODM::DbTransformationSetC& set);

/// Whether equal coordinates mean the same place in both jobs. A job without a system is in that of the other one.
VELLOR_EXPORT bool IsSameGrid(const ODM::DbDatabaseC& a, const ODM::DbDatabaseC& b);

}  // namespace ABL
