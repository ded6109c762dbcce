#pragma once

namespace GUI {

class ProgressDialogC;

ProgressDialogC* GetShownProgress();  ///< null when none is open

}  // namespace GUI
