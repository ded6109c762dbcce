#pragma once

namespace GUI {
class ComboLineCtrlC;
class DialogC;
}  // namespace GUI

class StringC;

namespace TLY {

/// A line for a name of a file or a text of its header. The dialog's.
GUI::ComboLineCtrlC* AddTextLine(GUI::DialogC& dialog, int label, const StringC& text, bool mayBeEmpty);

/// Whether all inputs are valid. Otherwise the user is told, and the first that isn't has the focus.
bool CheckInputs(GUI::DialogC& dialog);

}  // namespace TLY
