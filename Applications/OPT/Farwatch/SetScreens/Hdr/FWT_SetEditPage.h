#pragma once

#include "API_Assert.h"
#include "FWT_PositionSetEditor.h"
#include "GUI_StandardDialog.h"

#include <utility>

// What the pages are made of.
namespace GUI {
class CheckBoxCtrlC;
class ComboLineCtrlC;
}  // namespace GUI
namespace GUIEx {
class CheckBoxContainerCtrl;
}

namespace FWT {

/// A page of a set's settings. Shows them once, and writes them back in UpdateData.
template <class SetT>
class SetEditPage : public GUI::StandardDialogC, public PositionSetEditorI {
public:
    void SetPositionSet(const std::shared_ptr<PositionSet>& set) override
    {
        m_spSet = std::dynamic_pointer_cast<SetT>(set);
        VERIFY(m_spSet != nullptr);
        m_bShown = false;
    }

    /// After a look at another page, what was typed here still stands here, and counts as typed.
    void RefreshControls() override
    {
        if (!std::exchange(m_bShown, true)) {
            ShowSet();
        }
    }

protected:
    virtual void ShowSet() = 0;

    std::shared_ptr<SetT> m_spSet;

private:
    bool m_bShown = false;
};

}  // namespace FWT
