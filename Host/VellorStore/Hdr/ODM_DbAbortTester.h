#pragma once

#include "API_Export.h"

namespace ODM {

/// Asked every few thousand records; true ends a query early, without an error.
class VELLOR_EXPORT DbAbortTesterI {
public:
    virtual ~DbAbortTesterI() = default;
    virtual bool IsAborted() = 0;
};

}  // namespace ODM
