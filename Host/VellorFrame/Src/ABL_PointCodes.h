#pragma once

#include "API_String.h"

#include <vector>

namespace ABL {

/// Names of the measurement job's point codes, in the order in which all lists show them.
std::vector<StringC> GetPointCodes();

}  // namespace ABL
