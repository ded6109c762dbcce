#pragma once

#include "API_Export.h"

namespace GUI {
class ControllerC;
}

namespace ABL {

/// A new screen, the caller's until it is added; null when unknown.
VELLOR_EXPORT GUI::ControllerC* CreateController(int id);

}  // namespace ABL
