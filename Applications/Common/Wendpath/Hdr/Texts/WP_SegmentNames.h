#pragma once

#include "API_String.h"

namespace WP {

/// @param elementType an RCL::ElementTypeT
void GetSegmentTypeStr(int elementType, StringC& text);

}  // namespace WP
