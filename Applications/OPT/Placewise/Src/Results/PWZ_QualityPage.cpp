/*
 * Shows the standard deviations of easting, northing, height and orientation in lines that cannot
 * take the focus. The item id ties each line to a value of the results model, which is set once
 * the dialog is complete.
 */
#include "PWZ_QualityPage.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_StandardDialog.h"
#include "PWZ_AppModel.h"

namespace PWZ {

using M = ResectionResultsModel;

QualityPage::QualityPage(AppModel* model)
{
    auto* const dialog = new GUI::StandardDialogC;
    const auto add = [dialog](int item, int label, int kind) {
        auto* const line = new GUI::ComboLineCtrlC(item, StringC(0, label), kind);
        line->SetCtrlState(GUI::CS_FocusUnable);
        VERIFY(dialog->AddCtrl(line));
    };
    add(M::MI_EastingSigma, HT_SigmaEasting, GUI::IC_Distance);
    add(M::MI_NorthingSigma, HT_SigmaNorthing, GUI::IC_Distance);
    add(M::MI_HeightSigma, HT_SigmaHeight, GUI::IC_Distance);
    add(M::MI_NewOrientationSigma, HT_SigmaOrientation, GUI::IC_Angle);
    // Runs from easting to height; the orientation line stays outside the group.
    VERIFY(dialog->Group(M::MI_EastingSigma, M::MI_HeightSigma));
    VERIFY(AddDialog(1, dialog, true));
    VERIFY(SetModel(model));
}

}  // namespace PWZ
