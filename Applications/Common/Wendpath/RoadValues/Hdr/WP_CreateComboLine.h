#pragma once

namespace GUI {
class ComboLineCtrlC;
}

namespace WP {

/// The line that shows a SetoutItemT on stake pages and follows it. The caller's; null for an item that none shows.
GUI::ComboLineCtrlC* CreateComboLine(int item);

}  // namespace WP
