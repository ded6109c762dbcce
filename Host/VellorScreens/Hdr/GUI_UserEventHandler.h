#pragma once

#include "API_Export.h"

namespace GUI {

/// With one, a GControllerC writes what the user changed into its model.
class VELLOR_EXPORT UserEventHandlerC {
public:
    virtual ~UserEventHandlerC() = default;
};

}  // namespace GUI
