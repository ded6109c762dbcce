#pragma once

#include "PCC_CanvasDrawer.h"

namespace PCC {

/// For references that aren't shown.
class NullDrawer : public CanvasDrawer {};

}  // namespace PCC
