/*
 * Orders items by name, or by last use with the latest first, and puts null items behind the
 * others.
 */
#include "WP_LastUsedItem.h"

#include "API_Assert.h"

namespace WP {

bool LastUsedItemLessC::operator()(const GMP::RefCountPtrC<LastUsedItemC>& a,
                                   const GMP::RefCountPtrC<LastUsedItemC>& b) const
{
    if (!VERIFY(!a.IsNull() && !b.IsNull())) {
        return !a.IsNull() && b.IsNull();
    }
    return m_eOrder == SO_Name ? a->GetName() < b->GetName() : a->GetLastUsed() > b->GetLastUsed();
}

}  // namespace WP
