#pragma once

#include "API_Export.h"
#include "CVT_CoordinateSystem.h"

namespace ODM {
class DbTransformationSetC;
}

namespace ABL {

/// The system of a job's record, with its models from whichever memory device has their files.
VELLOR_EXPORT CVT::CoordinateSystemC ReadCoordinateSystem(const ODM::DbTransformationSetC& set);

}  // namespace ABL
