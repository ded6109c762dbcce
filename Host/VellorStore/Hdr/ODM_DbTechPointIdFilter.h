/*
 * Narrows a point query to one id, which Set stores and Restrict applies.
 */
#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "ODM_DbFilter.h"

namespace ODM {

/// Points with exactly this id.
class VELLOR_EXPORT DbTechPointIdFilterC : public DbFilterC {
public:
    // The unnamed second argument has no effect.
    void Set(const StringC& pointId, bool = false) { m_strPointId = pointId; }

    void Restrict(DbQueryC& query) const override;

private:
    StringC m_strPointId;
};

}  // namespace ODM
