#pragma once

namespace GUI {
class ComboLineCtrlC;
class DialogC;
}  // namespace GUI

class StringC;

namespace TLY {

/// A line for a text of a file's header, which may stay empty. The dialog's.
GUI::ComboLineCtrlC* AddTextLine(GUI::DialogC& dialog, int label, const StringC& text);

}  // namespace TLY
