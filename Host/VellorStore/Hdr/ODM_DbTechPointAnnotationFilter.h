#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "ODM_DbFilter.h"

namespace ODM {

/// Points with exactly this annotation; index 0 to 3. Index 2 finds an item id at once.
class VELLOR_EXPORT DbTechPointAnnotationFilterC : public DbFilterC {
public:
    DbTechPointAnnotationFilterC(int index, const StringC& text) : m_iIndex(index), m_strText(text) {}

    void Restrict(DbQueryC& query) const override;

private:
    int m_iIndex;
    StringC m_strText;
};

}  // namespace ODM
