/*
 * Builds a read-only page that shows a point's chainage, deviation and offsets, then its measured
 * and its projected coordinates. Each line is tied to an item id, through which it gets its value
 * from the model; the page itself holds no values.
 */
#include "PCC_InfoPage.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_StandardDialog.h"
#include "PCC_AppModel.h"
#include "PCC_DeviationLine.h"
#include "PCC_Tokens.h"
#include "UTL_UtilitySettings.h"

#include <utility>

namespace PCC {

InfoPage::InfoPage(const AppConfigModel& settings)
{
    using M = AppModel;
    auto* dialog = new GUI::StandardDialogC;
    // Most values are lengths, hence the default kind; only the chainage passes another one.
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
    VERIFY(dialog->Group(M::MI_OffsetHz, M::MI_OffsetVt));
    using CoordinateT = std::pair<int, StringC>;
    // Item and label travel as a pair, so a swap can't separate them. First and second are copies
    // because they may be swapped.
    const auto addPlace = [&](CoordinateT first, CoordinateT second, const CoordinateT& height) {
        // With order 1 the lines read northing, easting, height; the height stays last.
        if (UTL::UtilitySettingsC::Get().GetCoordinateOrder() == 1) {
            std::swap(first, second);
        }
        for (const auto& [item, label] : {first, second, height}) {
            add(item, label);
        }
        // Uses the pair after the swap, so the group starts at the line that was added first.
        VERIFY(dialog->Group(first.first, height.first));
    };
    addPlace({M::MI_Easting, StringC(0, HT_Easting)}, {M::MI_Northing, StringC(0, HT_Northing)},
             {M::MI_Height, StringC(0, HT_HeightLabel)});
    addPlace({M::MI_ProjectedEasting, text(P_PCC_PRJ_EASTING_TOK)},
             {M::MI_ProjectedNorthing, text(P_PCC_PRJ_NORTHING_TOK)},
             {M::MI_ProjectedHeight, text(P_PCC_PRJ_HEIGHT_TOK)});
    VERIFY(AddDialog(1, dialog, true));
}

}  // namespace PCC
