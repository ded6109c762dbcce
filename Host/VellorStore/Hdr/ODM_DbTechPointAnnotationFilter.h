#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "ODM_DbFilter.h"

namespace ODM {

/// Points with exactly this annotation, with the same in any letter case, or with one that begins or, in any letter
/// case, ends like this; index 0 to 3. Index 2 finds an item id at once, and so is the newest point whose annotation
/// begins like this.
class VELLOR_EXPORT DbTechPointAnnotationFilterC : public DbFilterC {
public:
    enum MatchT { AM_Whole, AM_AnyCase, AM_End, AM_Beginning };

    DbTechPointAnnotationFilterC(int index, const StringC& text, MatchT match = AM_Whole)
        : m_iIndex(index), m_strText(text), m_eMatch(match)
    {
    }

    void Restrict(DbQueryC& query) const override;

private:
    int m_iIndex;
    StringC m_strText;
    MatchT m_eMatch;
};

}  // namespace ODM
