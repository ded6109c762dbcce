#pragma once

#include "API_Export.h"

namespace GMP {

/// Base of what counted pointers hold; counts on one thread. A new object and a copy start at 0; assigning leaves both
/// counts as they are. Objects on the stack are never put into a counted pointer.
class VELLOR_EXPORT RefCountC {
public:
    RefCountC() = default;
    RefCountC(const RefCountC&) {}
    RefCountC& operator=(const RefCountC&) { return *this; }
    virtual ~RefCountC() = default;

    /// Both give the count afterwards; the last Release deletes the object.
    unsigned AddRef() const { return ++m_uCount; }
    unsigned Release() const
    {
        const unsigned left = --m_uCount;
        if (left == 0) {
            delete this;
        }
        return left;
    }

private:
    mutable unsigned m_uCount = 0;
};

}  // namespace GMP
