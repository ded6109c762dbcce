#include "ODM_DbTechPointFlagFilter.h"

#include "ODM_DbQuery.h"

namespace ODM {

void DbTechPointFlagFilterC::Restrict(DbQueryC& query) const
{
    if (query.HasPoint()) {
        query.Where("t.flags & ? = ?", m_uSet | m_uClear, m_uSet);
    }
}

}  // namespace ODM
