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
    const auto remove = [tabs](std::initializer_list<int> pages) {  // each moves the later ones up
        for (const int page : pages) {
            VERIFY(tabs->RemovePage(page));
        }
    };
    switch (m_iPageKind) {
        case PK_Dtm:
            remove({0, 1, 1, 1});
            break;
        case PK_Road:
            remove({0, 0, 1, 1});
            break;
        case PK_Tunnel:
            remove({0, 0, 0, 0});
            break;
        default:
            break;
    }
}

}  // namespace PCC
