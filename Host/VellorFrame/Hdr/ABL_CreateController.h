#pragma once

#include "API_Export.h"

namespace GUI {
class ControllerC;
}

namespace ABL {

/// What VellorOptic offers. Other libraries and applications have numbers of their own.
enum HostScreenT {
    HS_CoordinateSystem = 104,
    HS_Joystick = 112,
    HS_PointSurvey = 117,
    HS_Level = 140,
    HS_Atmosphere = 209,
    HS_Scale = 210,
};

/// A new screen, the caller's until it is added; null when unknown.
VELLOR_EXPORT GUI::ControllerC* CreateController(int id);

}  // namespace ABL
