#pragma once

#include "GUI_Controller.h"
#include "GUI_TabbedDialog.h"

namespace GUI {

/// A controller or a plain dialog.
struct TabbedDialogC::PageT {
    std::unique_ptr<BaseDialogC> m_pDialog;
    std::unique_ptr<ControllerC> m_pController;
    StringC m_strTitle;
    StringC m_strIcon;
    bool m_bVisible = true;
};

}  // namespace GUI
