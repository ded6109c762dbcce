#pragma once

#include "API_String.h"
#include "RCL_Chainage.h"

namespace RCL {
class StringlineC;
}  // namespace RCL

namespace WP {

/// As surveyors read it: on the ground.
StringC FormatChainage(const RCL::ChainageC& chainage, const RCL::StringlineC& line);
/// Tells the user that a chainage lies outside the line, and from where to where that runs.
void ShowChainageRange(const RCL::StringlineC& line);

}  // namespace WP
