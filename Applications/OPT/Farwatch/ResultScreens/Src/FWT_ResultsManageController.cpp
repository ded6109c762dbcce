/*
 * Offers a menu for the finished results: write a report, store the means, or leave. A choice
 * opens a further controller on the same ResultsModel, and the menu is made active again
 * beforehand, so the user can do one after the other. Leaving closes with EC_KEY_CONT, which the
 * owning ResultsController takes as the end of the sequence.
 */
#include "FWT_ResultsManageController.h"

#include "API_Assert.h"
#include "FWT_Exporter.h"
#include "FWT_ReportController.h"
#include "FWT_ResultsModel.h"
#include "FWT_ResultsOutputToDbController.h"
#include "FWT_Texts.h"
#include "GUIEx_RadioButtonMenuDialog.h"
#include "GUI_ExitCode.h"

namespace FWT {
namespace {

constexpr int DLG_Menu = 1;
enum MenuItemT { MI_Report = 1, MI_Store = 2, MI_Leave = 3 };

}  // namespace

// Checked here once, as OnActiveDialogClosed later casts the model without a test.
bool ResultsManageController::SetModel(GUI::ModelC* model)
{
    return VERIFY(dynamic_cast<ResultsModel*>(model) != nullptr) && ControllerC::SetModel(model);
}

void ResultsManageController::OnInitController()
{
    SetTitle(StringC(AT_AppId, T_FWT_MANAGE_RESULTS));
    auto* const menu = new GUIEx::RadioButtonMenuDialog(true);
    menu->SetText(StringC(AT_AppId, L_FWT_RESULTS_MENU_HELP));
    menu->AddItem(StringC(AT_AppId, P_FWT_GENERATE_REPORT), MI_Report);
    menu->AddItem(StringC(AT_AppId, P_FWT_STORE_AVERAGES), MI_Store);
    menu->AddItem(StringC(AT_AppId, P_FWT_EXIT_RESULTS), MI_Leave);
    menu->SelectItem(MI_Report);
    VERIFY(AddDialog(DLG_Menu, menu, true));
    ControllerC::OnInitController();
}

void ResultsManageController::OnActiveDialogClosed(int id, int exitCode)
{
    ControllerC::OnActiveDialogClosed(id, exitCode);
    const auto* const menu = dynamic_cast<GUIEx::RadioButtonMenuDialog*>(GetDialog(DLG_Menu));
    // Only a confirmed menu goes on; other exits are left to the base class, called above. The
    // test of the pointer comes last, so VERIFY is not reached for another dialog.
    if (id != DLG_Menu || exitCode != EC_KEY_CONT || !VERIFY(menu != nullptr)) {
        return;
    }
    auto& results = static_cast<ResultsModel&>(*GetModel());
    const int item = menu->GetSelectedItem();
    if (item == MI_Leave) {
        Close(EC_KEY_CONT);
        return;
    }
    VERIFY(SetActiveDialog(DLG_Menu, true));  // comes up again behind the screen that opens now
    if (item == MI_Report) {
        // Done before the report controller is created.
        Exporter::CopyFormatFile();
        Open(CTL_Reporter, std::make_unique<ReportController>(results));
    } else if (item == MI_Store) {
        auto store = std::make_unique<ResultsOutputToDbController>();
        VERIFY(store->SetModel(&results));
        Open(CTL_StorePoints, std::move(store));
    }
}

void ResultsManageController::OnActiveControllerClosed(int id, int exitCode)
{
    // Passed on with the same code, so that quitting from the report or store screen also closes
    // this menu and the screens before it.
    if (exitCode == EC_KEY_QUIT) {
        VERIFY(Close(EC_KEY_QUIT));
        return;
    }
    ControllerC::OnActiveControllerClosed(id, exitCode);
}

}  // namespace FWT
