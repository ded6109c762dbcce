#pragma once

#include "STO_StakeCalculator.h"

#include <optional>

namespace STO {

class ConfigModelC;

/// Quickens with the way to go, from the distance that the settings give; within the tolerance it changes its pitch.
void Beep(const std::optional<WayT>& way, const ConfigModelC& config);

void StopBeep();

}  // namespace STO
