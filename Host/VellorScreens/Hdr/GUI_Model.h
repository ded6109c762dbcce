#pragma once

#include "UTL_RefCounter.h"

namespace GUI {

/// Base of all models. A new one has no holder, and the last holder deletes it.
class VELLOR_EXPORT ModelC : public UTL::RefCounterC {};

}  // namespace GUI
