#pragma once

#include "API_Export.h"
#include "ODM_DbFilter.h"

namespace ODM {

/// Lines and areas by geometry type: bit n for type n up to 12 (0x20 for every polyline in space), 0 or 0xFFFF for all.
class VELLOR_EXPORT DbFeatureTypeFilterC : public DbFilterC {
public:
    explicit DbFeatureTypeFilterC(unsigned types, int = 0) : m_uTypes(types) {}

    void Restrict(DbQueryC& query) const override;

private:
    unsigned m_uTypes;
};

}  // namespace ODM
