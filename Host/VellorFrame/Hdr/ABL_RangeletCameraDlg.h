#pragma once

#include "API_Export.h"
#include "GUI_Dialog.h"

namespace GUI {
class ComboLineCtrlC;
}

namespace ABL {

/// A page with the last distance of the handheld meter in place of its picture.
class VELLOR_EXPORT RangeletCameraDlgC : public GUI::DialogC {
public:
    RangeletCameraDlgC();

    bool CanShow() const;

    void RefreshControls() override;

private:
    GUI::ComboLineCtrlC* m_pDistance;  ///< held by the dialog
};

}  // namespace ABL
