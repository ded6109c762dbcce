/*
 * Counts holders and deletes the object when the count falls to zero; a decrement at zero is
 * refused with false.
 */
#include "UTL_RefCounter.h"

namespace UTL {

RefCounterC::~RefCounterC() = default;

bool RefCounterC::IncrementRefCount()
{
    ++m_iCount;
    return true;
}

bool RefCounterC::DecrementRefCount()
{
    if (m_iCount == 0) {
        return false;
    }
    if (--m_iCount == 0) {
        delete this;
    }
    return true;
}

}  // namespace UTL
