#pragma once

#include "API_Export.h"
#include "ODM_DbTechnicalPoint.h"

namespace TLY {

class InventoryModelC;

/// The point that was measured last under the application's records, where further items can stand, or its mean; null
/// when another application has measured since. Throws ODM::DbErrorC.
VELLOR_EXPORT ODM::DbTechnicalPointRefC FindLastMeasuredPoint(const InventoryModelC& model);

/// A new point at the place of another one, with a record of where it comes from. The sensor in use decides how it is
/// marked. Inside the caller's transaction.
VELLOR_EXPORT ODM::DbTechnicalPointRefC CreateBatchPoint(const ODM::DbTechnicalPointRefC& base, const StringC& pointId);

VELLOR_EXPORT void TellPointStored(const StringC& pointId);  ///< shown and heard

}  // namespace TLY
