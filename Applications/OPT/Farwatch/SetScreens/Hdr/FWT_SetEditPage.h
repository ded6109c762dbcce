#pragma once

#include "API_Assert.h"
#include "FWT_PositionSetEditor.h"
#include "GUI_StandardDialog.h"

// What the pages are made of.
namespace GUI {
class CheckBoxCtrlC;
class ComboLineCtrlC;
}  // namespace GUI
namespace GUIEx {
class CheckBoxContainerCtrl;
}

namespace FWT {

/// A page of a set's settings. Shows them in RefreshControls and writes them back in UpdateData.
template <class SetT>
class SetEditPage : public GUI::StandardDialogC, public PositionSetEditorI {
public:
    void SetPositionSet(const std::shared_ptr<PositionSet>& set) override
    {
        m_spSet = std::dynamic_pointer_cast<SetT>(set);
        VERIFY(m_spSet != nullptr);
    }

protected:
    std::shared_ptr<SetT> m_spSet;
};

}  // namespace FWT
