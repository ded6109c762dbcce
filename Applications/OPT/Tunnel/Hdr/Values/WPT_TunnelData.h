#pragma once

#include "WP_SetoutItems.h"

namespace WPT {

/// Where a point lies on the profile, and where the user wants one.
class TunnelDataC : public WP::SetoutItemsC {
public:
    TunnelDataC();
};

/// Names of the profiles around a point.
class CheckDataC : public WP::SetoutItemsC {
public:
    CheckDataC();
};

}  // namespace WPT
