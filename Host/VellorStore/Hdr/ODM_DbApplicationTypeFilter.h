#pragma once

#include "API_Export.h"
#include "ODM_DbFilter.h"

namespace ODM {

/// Application records of this type, and what refers to one.
class VELLOR_EXPORT DbApplicationTypeFilterC : public DbFilterC {
public:
    explicit DbApplicationTypeFilterC(int type, int = 0) : m_iType(type) {}

    void Restrict(DbQueryC& query) const override;

private:
    int m_iType;
};

}  // namespace ODM
