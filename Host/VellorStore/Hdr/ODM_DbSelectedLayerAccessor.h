#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "ODM_DbFeature.h"

namespace ODM {

/// The layer chosen last in a design job.
class VELLOR_EXPORT DbSelectedLayerAccessorC {
public:
    explicit DbSelectedLayerAccessorC(DbDatabaseC* job) : m_pJob(job) {}

    /// False, and the argument unchanged, without one.
    bool LoadSelectedLayerName(StringC& name) const;
    bool LoadSelectedLayerId(unsigned& uniqueId) const;
    void Store(const DbFeatureC& layer);

private:
    DbDatabaseC* m_pJob;
};

}  // namespace ODM
