#pragma once

#include "API_Export.h"

namespace UTL {

/// Count of holders. A fresh object has none; it deletes itself when the last holder lets go.
class VELLOR_EXPORT RefCounterC {
public:
    RefCounterC() = default;
    RefCounterC(const RefCounterC&) {}  ///< nobody holds the copy
    RefCounterC& operator=(const RefCounterC&) { return *this; }

    virtual ~RefCounterC();
    virtual bool IncrementRefCount();
    virtual bool DecrementRefCount();  ///< false only for taking away what was never added

private:
    int m_iCount = 0;
};

}  // namespace UTL
