#pragma once

#include "API_String.h"

#include <vector>

namespace ABL {

/// Names of the measurement job's codes, in the order in which all lists show them.
/// @param kind of ODM::DbCodeDescriptorC; 0 = all
std::vector<StringC> GetCodeNames(int kind = 0);
std::vector<StringC> GetPointCodes();

}  // namespace ABL
