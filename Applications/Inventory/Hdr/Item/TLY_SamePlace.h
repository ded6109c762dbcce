#pragma once

#include "API_Export.h"
#include "ODM_DbTechnicalPoint.h"

namespace ABL {
class IdGeneratorC;
}

namespace TLY {

class InventoryModelC;

/// The point that was measured last under the application's records, where further items can stand, or its mean; null
/// when another application has measured since. Throws ODM::DbErrorC.
VELLOR_EXPORT ODM::DbTechnicalPointRefC FindLastMeasuredPoint(const InventoryModelC& model);

/// A new point at the place of another one, with a record of where it comes from. The sensor in use decides how it is
/// marked. Inside the caller's transaction.
VELLOR_EXPORT ODM::DbTechnicalPointRefC CreateBatchPoint(const ODM::DbTechnicalPointRefC& base, const StringC& pointId);

/// The point at whose place this one stands; null when it was measured itself. Throws ODM::DbErrorC.
VELLOR_EXPORT ODM::DbTechnicalPointRefC FindBase(const ODM::DbTechnicalPointRefC& point);

/// This id, or the next one that no point has; empty when none is left, which is told. Throws ODM::DbErrorC.
VELLOR_EXPORT StringC FindFreePointId(ODM::DbDatabaseC* job, const ABL::IdGeneratorC& ids, StringC id);

VELLOR_EXPORT void TellPointStored(const StringC& pointId);  ///< shown and heard

}  // namespace TLY
