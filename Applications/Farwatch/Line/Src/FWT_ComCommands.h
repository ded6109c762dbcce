#pragma once

#include "FWT_ComCommand.h"

#include <memory>
#include <vector>

namespace FWT {

struct StationState;

/// For the requests that are served at any time, from this state.
std::vector<std::unique_ptr<ComCommandI>> MakeCommands(StationState& state);

/// For the key of a message that the instrument shows.
std::unique_ptr<ComCommandI> MakeCloseModalDialog();

}  // namespace FWT
