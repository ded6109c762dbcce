/*
 * Builds the tools menu of the stake screen and reports what was chosen. GetTools gathers the
 * entries in the order of the menu: tools for codes, tools of the active setout that can run at
 * this moment, and the cut sheet. The controller keeps that list, shows it in a dialog and closes
 * with the command of the chosen entry. No command is run here; that is left to whoever handles
 * the closing.
 */
#include "WP_ExtrasMenu.h"

#include "ABL_CommandFactory.h"
#include "ABL_CommandRegistry.h"
#include "ABL_DefaultExecuteTester.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_Event.h"
#include "GUI_Resource.h"
#include "ODM_DbApplication.h"
#include "UTL_Command.h"
#include "WP_Config.h"
#include "WP_ConfigContainer.h"
#include "WP_MenuConfig.h"
#include "WP_PanelInfo.h"
#include "WP_RoadTabbedDialog.h"
#include "WP_SetoutMethod.h"
#include "WP_Tokens.h"

namespace WP {

namespace {

constexpr int DLG_ExtrasMenu = 13;

// Builds the addresses of both icons from one name: "LoadTemplate" gives
// ToolsMenu/LoadTemplate_$SCALEFACTOR$.png, and LoadTemplateFocus_$SCALEFACTOR$.png in the same
// folder for the focused entry. The scale factor stays in the name as a placeholder.
ToolT MakeTool(int command, int applicationId, const char* icon, int titleToken)
{
    const auto getUrl = [&](const char* focus) {
        StringC name;
        name.Format("ToolsMenu/%s%s_$SCALEFACTOR$.png", icon, focus);
        return GUI::GetAppResourceUrl(applicationId, name);
    };
    return {command, getUrl(""), getUrl("Focus"), StringC(0, titleToken)};
}

/// Codes and automatic survey, on the page of code buttons alone.
void AddCodeTools(RoadTabbedDialogC& dialog, std::vector<ToolT>& tools)
{
    constexpr int hostTools = 10010;
    ABL::TilebayDlgHelperC& codes = dialog.GetTilebayDlgHelper();
    constexpr int codePage = 72;
    if (!codes.IsAvailable() || dialog.FindPage(codePage) != dialog.GetActivePage()) {
        return;
    }
    tools.push_back(MakeTool(TL_StoreTemplate, hostTools, "StoreTemplate", HT_StoreCodeTemplate));
    tools.push_back(MakeTool(TL_LoadTemplate, hostTools, "LoadTemplate", HT_LoadCodeTemplate));
    // A running automatic survey can only be ended from the menu; the two ways of starting it are
    // offered while it is off.
    if (codes.IsAutoSurveyOn()) {
        tools.push_back(MakeTool(TL_ManualCodes, hostTools, "ManualSelectCode", 8921));
    } else {
        tools.push_back(MakeTool(TL_ZigZag, hostTools, "AutoSurveyZigZag", 8920));
        tools.push_back(MakeTool(TL_SameDirection, hostTools, "AutoSurveySameDirection", 9747));
    }
}

// Asks whether the command could run, without running it. The tester has the say when the command
// brings one, otherwise the command itself.
bool CanRun(const ABL::CommandFactoryI& factory)
{
    const std::unique_ptr<UTL::CommandI> command(factory.Create());
    const std::unique_ptr<UTL::ExecuteTesterI> tester(command->CreateTester());
    // The menu asks this for each tool as it is built, so a tester must not report to the user why
    // a tool is not possible. The cast gives null for other testers and for none.
    if (auto* const silent = dynamic_cast<ABL::DefaultExecuteTesterC*>(tester.get())) {
        silent->SetSilent(true);
    }
    return tester == nullptr ? command->CanExecute() : tester->CanExecute();
}

void AddSetoutTools(const MenuConfigC& menu, std::vector<ToolT>& tools)
{
    for (unsigned short i = 0; i < menu.GetItemCount(); ++i) {
        const MenuItemT& item = *menu.GetItem(i);
        // Skipped items are not looked up at all. An item is also left out when its command is not
        // registered, not available or can't run now, so the menu may be shorter than its
        // configuration.
        const ABL::CommandFactoryI* const factory = item.m_iCommandId == MenuItemT::SKIPPED
                                                        ? nullptr
                                                        : ABL::CommandRegistryC::Instance()->Find(item.m_iCommandId);
        if (factory != nullptr && factory->IsAvailable() && CanRun(*factory)) {
            tools.push_back(
                {item.m_iCommandId, item.GetIcon(), item.GetIconFocus(), StringC(TEXTS, factory->GetTitleToken())});
        }
    }
}

/// The application whose points go into the cut sheet; 0 for setouts without one.
int GetCutSheetApplication(int setoutType)
{
    // The types from 1 to 49, 51 to 99 and 101 to 149 each belong to one application. The limits
    // 50 and 100 fall between the ranges and give 0, as does anything from 150 on.
    return setoutType >= 1 && setoutType < 50     ? ODM::DbApplicationC::AT_Wendpath
           : setoutType > 50 && setoutType < 100  ? ODM::DbApplicationC::AT_Tunneling
           : setoutType > 100 && setoutType < 150 ? int{RAIL_APPLICATION}
                                                  : 0;
}

}  // namespace

std::vector<ToolT> GetTools(RoadTabbedDialogC& dialog)
{
    std::vector<ToolT> tools;
    AddCodeTools(dialog, tools);
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    const SetoutMethodI* const method = configs.GetActiveSetoutMethod();
    if (method != nullptr && method->GetExtraMenuConfig() != nullptr) {
        AddSetoutTools(*method->GetExtraMenuConfig(), tools);
    }
    const int application = GetCutSheetApplication(configs.GetActiveSetoutType());
    // The entry appears only when the command is registered, though whether it can run is not
    // asked here, unlike for the tools of the setout.
    if (application != 0 && ABL::CommandRegistryC::Instance()->Find(TL_CutSheet) != nullptr) {
        tools.push_back(MakeTool(TL_CutSheet, application, "ExportCutSheet", 10243));
    }
    return tools;
}

ExtrasMenuDlgC::ExtrasMenuDlgC(const std::vector<ToolT>& tools)
{
    SetId(DLG_ExtrasMenu);
    const StringC title = GetDialogTitleStr(DLG_ExtrasMenu);
    // A general title from the host's texts stands in when the dialog has none of its own.
    SetTitle(title.IsEmpty() ? StringC(0, HT_Tools) : title);
    const ConfigI* const config = ConfigContainerC::Instance()->GetActiveConfig();
    if (VERIFY(config != nullptr)) {
        // Applications other than these two get 0 as their help id.
        SetHelpId(config->GetApplicationId() == ODM::DbApplicationC::AT_Wendpath ? 505
                  : config->GetApplicationId() == RAIL_APPLICATION               ? 521
                                                                                 : 0);
    }
    for (const ToolT& tool : tools) {
        VERIFY(AddItem(tool.m_strIcon, tool.m_strFocusIcon, tool.m_strTitle, StringC(), 0, tool.m_iCommand));
    }
}

// The observer's function uses this controller, which is sound because the observer is its member
// and goes with it.
ExtrasMenuControllerC::ExtrasMenuControllerC(std::vector<ToolT> tools)
    : m_tools(std::move(tools)), m_choice([this](int event, int command) { OnItemChosen(event, command); })
{
}

void ExtrasMenuControllerC::OnInitController()
{
    auto* const menu = new ExtrasMenuDlgC(m_tools);
    // Attached before the dialog is added, so that a choice can't come in unobserved.
    m_choice.Attach(menu->GetSubject());
    VERIFY(AddDialog(DLG_ExtrasMenu, menu, true));
}

void ExtrasMenuControllerC::OnItemChosen(int event, int command)
{
    // Other events of the menu leave it open. The command becomes the exit code, by which the
    // parent knows the tool.
    if (event == GUI::EV_MenuChosen) {
        VERIFY(Close(command));
    }
}

}  // namespace WP
