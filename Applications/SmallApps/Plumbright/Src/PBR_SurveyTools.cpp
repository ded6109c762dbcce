/*
 * Builds the tools menu and passes the chosen tool on to the controller that opened it. The menu
 * can turn the telescope to the zenith or to the reference point. This controller only decides
 * what is on offer; the turning belongs to the parent, which gets its order once the menu has
 * closed.
 */
#include "PBR_SurveyTools.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_ExitCode.h"
#include "GUI_GraphMenuDialog.h"
#include "GUI_Resource.h"
#include "PBR_Models.h"
#include "PBR_Tokens.h"
#include "PBR_VerticalPlumb.h"
#include "TPI_InstrumentSetup.h"

namespace PBR {

void SurveyToolsController::OnInitController()
{
    auto* menu = new GUI::GraphMenuDialogC(StringC(0, HT_ToolsTitle));
    const auto add = [menu](const char* picture, int token, int item) {
        const auto getUrl = [picture](const char* end) {
            return GUI::GetAppResourceUrl(AT_AppId, StringC("ToolsMenu/") + picture + end);
        };
        menu->AddItem(getUrl("_$SCALEFACTOR$.png"), getUrl("Focus_$SCALEFACTOR$.png"), StringC(AT_AppId, token),
                      StringC(), 0, item);
    };
    add("PositZenith", MT_PBR_POSIT_ZENITH, MENU_PositToZenith);
    TPI::InstrumentSetupC setup;
    const auto& reference = static_cast<AppModel&>(*GetModel()).GetReferencePosition();
    // Without a setup there is no place to turn from, and with the reference at the station itself
    // there is no horizontal direction to it.
    if (setup.Get() && !(setup.GetStationPosition() == reference)) {
        add("PositReference", MT_PBR_POSIT_REFERENCE, MENU_PositToReference);
    }
    m_menuObserver.Attach(menu->GetSubject());
    if (!VERIFY(AddDialog(DLG_Menu, menu))) {
        // A menu that was not accepted still belongs to this method.
        delete menu;
        return;
    }
    VERIFY(SetActiveDialog(DLG_Menu));
    SetKey(SHIFT_F1, StringC());  // the application's settings would not reach the measuring screen below
    ControllerC::OnInitController();
}

void SurveyToolsController::OnChosen(int itemId)
{
    // Closed first: the turn covers the measuring screen.
    VerticalPlumbController& parent = m_parent;
    // The parent is held in a local, so nothing after this call reads a member of this controller.
    Close(EC_KEY_CONT);
    if (itemId == MENU_PositToZenith) {
        parent.PositTelescopeToZenith();
    } else {
        parent.PositTelescopeToReference();
    }
}

}  // namespace PBR
