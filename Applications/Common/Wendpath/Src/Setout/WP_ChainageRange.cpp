/*
 * Turns chainages of a line into display text and shows the line's first and last chainage in an
 * error box.
 */
#include "WP_ChainageRange.h"

#include "API_Assert.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_Format.h"
#include "RCL_Stringline.h"
#include "WP_Messages.h"
#include "WP_ScaleFactor.h"
#include "WP_Tokens.h"

namespace WP {

// The value is converted from grid to ground before it is formatted, so callers pass the grid
// chainage.
StringC FormatChainage(const RCL::ChainageC& chainage, const RCL::StringlineC& line)
{
    return GUI::FormatValue(GridChainToGround(chainage, &line).GetDbl(), GUI::IC_Chainage);
}

void ShowChainageRange(const RCL::StringlineC& line)
{
    RCL::ChainageInfoC info;
    if (VERIFY(line.GetChainageInfo(info))) {
        GenericMessageBox2Args(6603, M_WP_ERROR_6603_TOK, FormatChainage(info.start, line),
                               FormatChainage(info.end, line), GUI::MessageDialogC::MBR_Ok,
                               GUI::MessageDialogC::MT_Error);
    }
}

}  // namespace WP
