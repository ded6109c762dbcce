#pragma once

#include "API_Export.h"
#include "ODM_DbFilter.h"

namespace ODM {

/// Points whose flags (DbObjectC::SetFlags) have all bits of the first mask and none of the second.
class VELLOR_EXPORT DbTechPointFlagFilterC : public DbFilterC {
public:
    DbTechPointFlagFilterC(unsigned set, unsigned clear) : m_uSet(set), m_uClear(clear) {}

    void Restrict(DbQueryC& query) const override;

private:
    unsigned m_uSet;
    unsigned m_uClear;
};

}  // namespace ODM
