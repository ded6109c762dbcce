#pragma once

#include "API_Export.h"

#include <memory>

namespace ABL {

/// Base of objects that libraries hand out by number. Receivers narrow them with dynamic_pointer_cast.
class VELLOR_EXPORT BusinessI {
public:
    virtual ~BusinessI() = default;
};

/// Empty for an unknown id or when the factory is not available.
VELLOR_EXPORT std::shared_ptr<BusinessI> CreateBusiness(int id);

}  // namespace ABL
