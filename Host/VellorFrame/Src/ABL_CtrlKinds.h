#pragma once

#include <vector>

namespace ABL {

/// All kinds that CreateCtrl knows.
std::vector<int> GetCtrlKinds();

}  // namespace ABL
