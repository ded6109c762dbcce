#pragma once

#include <functional>
#include <vector>

namespace GUI {

class BaseDialogC;
class CtrlC;

/// What a control asks of the dialog or line that holds it.
class CtrlHolderI {
public:
    virtual void ForgetCtrl(CtrlC* ctrl) = 0;  ///< is being destroyed: nothing may be asked of it any more

    /// The user did something. Writes the item of the control, calls notify once, which tells the control's observers,
    /// and tells the controllers. The control may be gone after any of the three.
    virtual void HandleCtrlEvent(CtrlC* ctrl, int event, const std::function<void()>& notify) = 0;

    virtual bool FocusCtrl(CtrlC* ctrl) = 0;
    virtual bool HasCtrlFocus(const CtrlC* ctrl) const = 0;

    /// The controls of each block around the control, the smallest first, and all of the dialog last.
    virtual std::vector<std::vector<CtrlC*>> GetBlocks(const CtrlC* ctrl) const = 0;

    virtual BaseDialogC* GetHolderDialog() const = 0;  ///< null in a layout that no dialog has

protected:
    ~CtrlHolderI() = default;
};

}  // namespace GUI
