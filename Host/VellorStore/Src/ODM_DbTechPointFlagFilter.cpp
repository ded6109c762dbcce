#include "ODM_DbTechPointFlagFilter.h"

#include "ODM_DbQuery.h"

namespace ODM {

void DbTechPointFlagFilterC::Restrict(DbQueryC& query) const
{
    if (query.HasPoint()) {
        // A point that never got a flag has no such field.
        query.Where("coalesce((SELECT value FROM field WHERE object = t.id AND key = '.Flags'), 0) & ? = ?",
                    m_uSet | m_uClear, m_uSet);
    }
}

}  // namespace ODM
