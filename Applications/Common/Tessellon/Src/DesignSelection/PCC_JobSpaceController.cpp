/*
 * Narrows the host's choice of jobs to the one page that fits the kind of design, by removing the
 * other tabs after the base class has built them.
 */
#include "PCC_JobSpaceController.h"

#include "API_Assert.h"
#include "GUI_TabbedDialog.h"
#include "PCC_Tokens.h"

namespace PCC {

JobSpaceController::JobSpaceController(int pageKind) : JobSpaceControllerC(AT_AppId), m_iPageKind(pageKind) {}

void JobSpaceController::OnInitController()
{
    JobSpaceControllerC::OnInitController();
    auto* tabs = dynamic_cast<GUI::TabbedDialogC*>(GetDialog(DLG_Tabs));
    if (!VERIFY(tabs != nullptr)) {
        return;
    }
    tabs->SetActivePage(m_iPageKind);
    // Backwards, because removing a page would shift the places of those after it. To keep page 2
    // of 5, it removes 4, 3, 1 and 0.
    for (int page = tabs->GetPageCount() - 1; page >= 0; --page) {
        if (page != m_iPageKind) {
            VERIFY(tabs->RemovePage(page));
        }
    }
}

}  // namespace PCC
