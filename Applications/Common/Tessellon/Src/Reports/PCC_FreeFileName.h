#pragma once

namespace GUIEx {
class FileNewComboLineCtrlC;
}

namespace PCC {

/// Numbers the proposed name until no file has it: the report of another comparison stays what it was, and so does the
/// drawing that was compared with.
void ProposeFreeName(GUIEx::FileNewComboLineCtrlC& file);

}  // namespace PCC
