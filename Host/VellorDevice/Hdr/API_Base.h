#pragma once

#include "API_Export.h"

namespace API {

/// Second base of dialogs, stringlines and record accessors.
class VELLOR_EXPORT BaseC {
public:
    virtual ~BaseC() = default;
};

}  // namespace API
