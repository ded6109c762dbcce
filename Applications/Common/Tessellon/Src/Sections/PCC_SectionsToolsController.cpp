/*
 * Shows a menu whose one entry opens the report on the model of this controller. The choice
 * arrives through an observer attached to the menu, and the exit code of the report becomes that
 * of the menu.
 */
#include "PCC_SectionsToolsController.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_GraphMenuDialog.h"
#include "GUI_Resource.h"
#include "PCC_ReportController.h"
#include "PCC_Tokens.h"

namespace PCC {

void SectionsToolsController::OnInitController()
{
    constexpr int report = 1;
    SetTitle(StringC(0, HT_ToolsTitle));
    auto* menu = new GUI::GraphMenuDialogC;
    VERIFY(menu->AddItem(GUI::GetAppResourceUrl(AT_AppId, "ToolsMenu/Report_$SCALEFACTOR$.png"),
                         GUI::GetAppResourceUrl(AT_AppId, "ToolsMenu/ReportFocus_$SCALEFACTOR$.png"),
                         StringC(AT_AppId, MT_PCC_TOOLS_CREATE_REPORT_TOK),
                         StringC(AT_AppId, H_PCC_TOOLS_CREATE_REPORT_TOK), 0, report));
    m_menuObserver.Attach(menu->GetSubject());
    VERIFY(AddDialog(DLG_MenuGraph, menu, true));
}

// The item isn't looked at, as there is only one; a second entry would have to be told apart here.
void SectionsToolsController::OnMenuEvent(int event, int)
{
    if (event != EV_MenuChosen) {
        return;
    }
    auto report = std::make_unique<ReportController>();
    report->SetModel(GetModel());
    Open(CTL_Report, std::move(report));
}

void SectionsToolsController::OnActiveControllerClosed(int, int exitCode)
{
    // The menu doesn't come back after the report.
    Close(exitCode);
}

}  // namespace PCC
