#pragma once

#include "WP_SetoutData.h"

#include <memory>
#include <vector>

namespace WP {

/// The blocks of values that a setout of lines, slopes or layers has.
std::vector<std::unique_ptr<SetoutDataI>> CreateRoadSetoutData();

}  // namespace WP
