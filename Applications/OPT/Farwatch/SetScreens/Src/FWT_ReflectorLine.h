#pragma once

#include "API_String.h"

namespace GUI {
class ComboLineCtrlC;
}

namespace FWT {

// The host's line for the choice of a reflector, for one that is stored with a set or position: the instrument keeps
// its own.

GUI::ComboLineCtrlC* CreateReflectorLine(int id, const StringC& label);
/// By internal name. One that this instrument doesn't have gives way to the one in use.
void ShowReflector(GUI::ComboLineCtrlC& line, const StringC& name);
StringC GetReflector(const GUI::ComboLineCtrlC& line);

}  // namespace FWT
