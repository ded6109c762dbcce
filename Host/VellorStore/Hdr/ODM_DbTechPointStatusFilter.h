#pragma once

#include "API_Export.h"
#include "ODM_DbFilter.h"

namespace ODM {

/// Status bits that must be set and clear; (0, 1) leaves out deleted points.
class VELLOR_EXPORT DbTechPointStatusFilterC : public DbFilterC {
public:
    DbTechPointStatusFilterC(unsigned set, unsigned clear) : m_uSet(set), m_uClear(clear) {}

    void Restrict(DbQueryC& query) const override;

private:
    unsigned m_uSet;
    unsigned m_uClear;
};

}  // namespace ODM
