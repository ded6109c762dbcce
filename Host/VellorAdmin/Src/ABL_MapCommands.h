#pragma once

namespace ABL {

/// The host's entries of map menus. An entry that is missing would be reported whenever a menu is built.
void RegisterMapCommands();

}  // namespace ABL
