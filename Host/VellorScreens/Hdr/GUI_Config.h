/*
 * Lets callers read the user's distance decimals through the pointer from Instance().
 */
#pragma once

#include "API_Export.h"

namespace GUI {

class VELLOR_EXPORT ConfigC {
public:
    static ConfigC* Instance();

    int GetDecimalPlacesDistance() const;  ///< the user's

private:
    ConfigC() = default;
};

}  // namespace GUI
