#pragma once

#include "API_Export.h"

namespace ODM {

class DbQueryC;

/// Base of all filters.
class VELLOR_EXPORT DbFilterC {
public:
    virtual ~DbFilterC() = default;
    /// Adds the filter's conditions.
    virtual void Restrict(DbQueryC& query) const = 0;
};

}  // namespace ODM
