#pragma once

#include "GUI_BaseDialog.h"

namespace GUI {

class LayoutC;

/// A page of controls, one below the other in the order added. Controls come and go while it is shown, also inside
/// their own notification.
class VELLOR_EXPORT DialogC : public BaseDialogC {
public:
    explicit DialogC(const StringC& title = StringC(), int helpId = 0, int = 0);
    ~DialogC() override;

    /// Owned when true; another id than -1 is given to it first. False for null and for an id that is on the page
    /// already.
    bool AddCtrl(CtrlC* ctrl, int id = -1);
    bool InsertBeforeCtrl(CtrlC* existing, CtrlC* ctrl);
    // The one taken out is the caller's again and keeps its value.
    bool ReplaceCtrl(CtrlC* old, CtrlC* ctrl);
    bool RemoveCtrl(CtrlC* ctrl);
    void RemoveAllCtrls();  ///< deletes them

    /// Shows the controls from first to last as one block; blocks may nest and overlap. One of the two null, or both
    /// the same: a block of one. False when one is not on the page.
    bool Group(CtrlC* first, CtrlC* last);
    bool Group(int firstId, int lastId);

    void SetLayout(LayoutC* layout);  ///< in place of the column; owned with all that it holds
};

}  // namespace GUI
