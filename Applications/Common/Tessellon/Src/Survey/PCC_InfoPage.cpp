#include "PCC_InfoPage.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_StandardDialog.h"
#include "PCC_AppModel.h"
#include "PCC_DeviationLine.h"
#include "PCC_Tokens.h"

namespace PCC {

InfoPage::InfoPage(const AppConfigModel& settings)
{
    using M = AppModel;
    auto* dialog = new GUI::StandardDialogC;
    const auto add = [dialog](int item, const StringC& label, int kind = GUI::IC_Distance) {
        auto* line = new GUI::ComboLineCtrlC(item, label, kind);
        line->SetCtrlState(GUI::CS_FocusUnable);
        dialog->AddCtrl(line);
    };
    const auto text = [](int token) { return StringC(AT_AppId, token); };
    add(M::MI_Chainage, text(P_PCC_PRJ_CHAINAGE_TOK), GUI::IC_Chainage);
    auto* deviation = new DeviationLine(M::MI_DistDiff, text(P_PCC_PRJ_DISTANCE_TOK), settings);
    deviation->SetAnswer();
    dialog->AddCtrl(deviation);
    add(M::MI_OffsetHz, text(P_PCC_PRJ_OFFSET_HZ_TOK));
    add(M::MI_OffsetVt, text(P_PCC_PRJ_OFFSET_VT_TOK));
    add(M::MI_Easting, StringC(0, HT_Easting));
    add(M::MI_Northing, StringC(0, HT_Northing));
    add(M::MI_Height, StringC(0, HT_HeightLabel));
    add(M::MI_ProjectedEasting, text(P_PCC_PRJ_EASTING_TOK));
    add(M::MI_ProjectedNorthing, text(P_PCC_PRJ_NORTHING_TOK));
    add(M::MI_ProjectedHeight, text(P_PCC_PRJ_HEIGHT_TOK));
    VERIFY(dialog->Group(M::MI_OffsetHz, M::MI_OffsetVt));
    VERIFY(dialog->Group(M::MI_Easting, M::MI_Height));
    VERIFY(dialog->Group(M::MI_ProjectedEasting, M::MI_ProjectedHeight));
    VERIFY(AddDialog(1, dialog, true));
}

}  // namespace PCC
