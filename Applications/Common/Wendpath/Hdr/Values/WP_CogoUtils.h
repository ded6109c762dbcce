#pragma once

namespace GUI {
class ComboLineCtrlC;
}

namespace WP {

class CogoUtilsC {
public:
    virtual ~CogoUtilsC() = default;

    /// A line that shows a setout value, labelled and in the user's units; SetValue and SetText take the value as the
    /// setout model has it. The caller's; null for an item that no line shows.
    virtual GUI::ComboLineCtrlC* CreateComboLine(int item);
};

}  // namespace WP
