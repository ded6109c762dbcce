/*
 * Adds three settings pages that share the set of the model, and judges that set as a whole in
 * CheckSet. A refusal tells the reason and opens the tab where it can be mended.
 */
#include "FWT_MonitoringSetEditor.h"

#include "API_Assert.h"
#include "FWT_MonitoringModel.h"
#include "FWT_MonitoringSetEditPages.h"
#include "FWT_Texts.h"
#include "GUI_Message.h"

namespace FWT {

void MonitoringSetEditorTabbedController::OnInitController()
{
    if (!VERIFY(dynamic_cast<MonitoringModel*>(GetModel()) != nullptr)) {
        return;
    }
    const auto set = GetSetModel()->GetSet();
    const auto add = [&]<class PageT>(PageT* page, int title) {
        page->SetPositionSet(set);
        VERIFY(AddPage(page, StringC(AT_AppId, title)));
    };
    add(new MonitoringSetEditGeneralDialog, TT_FWT_SET_GENERAL);
    add(new MonitoringSetEditPositDialog, TT_FWT_SET_POSITIONING);
    add(new MonitoringSetEditEdmDialog, TT_FWT_SET_EDM);
    // Called last because the tab with the points has to follow the three above.
    PositionSetEditorTabbedController::OnInitController();
}

bool MonitoringSetEditorTabbedController::CheckSet()
{
    constexpr unsigned number = 9999;
    // Counts from 0 in the order of the add calls, so 2 is MonitoringSetEditEdmDialog.
    constexpr int distancePage = 2;
    const auto set = std::dynamic_pointer_cast<MonitoringSet>(GetSetModel()->GetSet());
    if (!VERIFY(set != nullptr)) {
        return false;
    }
    if (set->GetAsSolid() && set->GetMasterReflects().IsEmpty()) {
        GUI::Tell(number, StringC(AT_AppId, M_FWT_NO_MASTER_REFLECTOR), GUI::MessageDialogC::MT_Error);
        ShowPoints();
        return false;
    }
    if (set->IsTracking()) {
        // One position passes, two are refused. The test comes before the settings below are
        // cleared, so a refused set keeps them.
        if (set->GetCollection()->Count() > 1) {
            GUI::Tell(number, StringC(AT_AppId, M_FWT_TRACKING_NOT_POSIBLE), GUI::MessageDialogC::MT_Error);
            SetActivePage(distancePage);
            return false;
        }
        set->SetUseTwoFaces(false);  // the pages have shown both as off
        set->SetSleepOn(false);
    }
    return true;
}

}  // namespace FWT
