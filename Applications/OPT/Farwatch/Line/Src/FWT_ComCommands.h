#pragma once

#include "FWT_ComCommand.h"

#include <memory>
#include <vector>

namespace GUIEx {
class MessageAutocloser;
}

namespace FWT {

struct StationState;

/// For the requests that are served at any time, from this state.
std::vector<std::unique_ptr<ComCommandI>> MakeCommands(StationState& state);

/// For the keys of the messages that the office was told of.
std::unique_ptr<ComCommandI> MakeCloseModalDialog(GUIEx::MessageAutocloser& messages);

}  // namespace FWT
