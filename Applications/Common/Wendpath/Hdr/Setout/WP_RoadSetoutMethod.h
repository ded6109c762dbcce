#pragma once

#include "WP_SetoutMethod.h"

namespace WP {

/// Base of the setouts of roads; those of tunnels have their own.
class RoadSetoutMethodI : public SetoutMethodI {};

}  // namespace WP
