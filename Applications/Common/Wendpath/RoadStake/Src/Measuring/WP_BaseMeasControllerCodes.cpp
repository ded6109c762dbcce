// Templates of codes, and the automatic survey that chooses them in turn.

#include "API_Assert.h"
#include "WP_BaseMeasController.h"
#include "WP_BaseMeasControllerData.h"
#include "WP_RoadTabbedDialog.h"

namespace WP {

// Opens the controller for saving or loading a template, each under its own id. Does nothing while
// there is no dialog.
void BaseMeasControllerC::OpenCodeTemplates(bool save)
{
    RoadTabbedDialogC* const dialog = GetRoadDialog();
    if (dialog == nullptr) {
        return;
    }
    ABL::TilebayDlgHelperC& codes = dialog->GetTilebayDlgHelper();
    const int id = save ? CTL_ID_TILEBAY_SAVE_TEMPLATE : CTL_ID_TILEBAY_LOAD_TEMPLATE;
    OpenController(id, std::unique_ptr<GUI::ControllerC>(save ? codes.GetSaveTemplateController()
                                                              : codes.GetLoadTemplateController()));
}

// Works as a switch: a running automatic survey is ended, whatever the focus method, otherwise one
// is started with it. The icon of the code page is changed in both cases, so that it shows the
// state.
void BaseMeasControllerC::OnToolItemAutoSurveyClicked(int focusMethod)
{
    RoadTabbedDialogC* const dialog = GetRoadDialog();
    if (dialog == nullptr) {
        return;
    }
    ABL::TilebayDlgHelperC& codes = dialog->GetTilebayDlgHelper();
    if (codes.IsAutoSurveyOn()) {
        codes.SwitchAutoSurvey(false, ABL::FM_NotUsed, 0);
        dialog->SetTilebayPageIcon(GetRoadIcon("TabIcons/TilebayPage_$SCALEFACTOR$.png"));
        return;
    }
    // FM_NotUsed belongs to switching off, so a start has to bring a real method.
    VERIFY(focusMethod != ABL::FM_NotUsed);
    codes.SwitchAutoSurvey(true, static_cast<ABL::AutoSurveyFocusMethodT>(focusMethod), 1);
    codes.AfterStart();
    dialog->SetTilebayPageIcon(GetRoadIcon("TabIcons/AutoSurveyRunPage_$SCALEFACTOR$.png"));
}

}  // namespace WP
