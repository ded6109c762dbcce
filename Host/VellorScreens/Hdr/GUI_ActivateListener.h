#pragma once

#include "API_Export.h"

namespace GUI {

/// Hears when an application or screen comes to the front or leaves it.
class VELLOR_EXPORT ActivateListenerI {
public:
    virtual ~ActivateListenerI() = default;

    virtual void OnActivate() = 0;
    virtual void OnDeactivate() = 0;
};

}  // namespace GUI
