#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "ODM_DbFilter.h"

namespace ODM {

/// Points with an id between two, both included, as people count and type: 9 lies between 1 and 10, A9 between a1 and
/// a10. An empty end is open.
class VELLOR_EXPORT DbTechPointNumberRangeFilterC : public DbFilterC {
public:
    DbTechPointNumberRangeFilterC(const StringC& from, const StringC& to) : m_strFrom(from), m_strTo(to) {}

    void Restrict(DbQueryC& query) const override;

private:
    StringC m_strFrom;
    StringC m_strTo;
};

}  // namespace ODM
