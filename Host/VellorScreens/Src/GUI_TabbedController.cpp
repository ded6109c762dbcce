/*
 * Runs a tabbed dialog as a controller. The dialog is kept under one fixed id and created in the
 * constructor, and the page methods pass their calls on to it, so they need a TabbedDialogC under
 * that id. The controller itself adds the saving and refreshing of pages on a tab change and the
 * question whether it may close.
 */
#include "GUI_TabbedController.h"

#include "GUI_Stage.h"
#include "GUI_TabbedDialog.h"

namespace GUI {

namespace {

constexpr int tabbedDialogId = 0;

}  // namespace

TabbedControllerC::TabbedControllerC(int)
{
    AddDialog(tabbedDialogId, new TabbedDialogC);
}

TabbedDialogC* TabbedControllerC::GetTabbedDialog() const
{
    return dynamic_cast<TabbedDialogC*>(GetDialog(tabbedDialogId));
}

bool TabbedControllerC::ReplaceTabbedDialog(TabbedDialogC* dialog)
{
    if (dialog == nullptr) {
        return false;
    }
    // The id must be free before the new dialog can take it.
    RemoveDialog(tabbedDialogId);
    return AddDialog(tabbedDialogId, dialog, IsActive());
}

bool TabbedControllerC::AddPage(ControllerC* page, const StringC& title, const StringC& icon)
{
    return GetTabbedDialog()->AddPage(page, title, icon);
}

bool TabbedControllerC::AddPage(BaseDialogC* page, const StringC& title, const StringC& icon)
{
    return GetTabbedDialog()->AddPage(page, title, icon);
}

ControllerC* TabbedControllerC::GetPage(int index) const
{
    return GetTabbedDialog()->GetPageController(index);
}

int TabbedControllerC::GetActivePage() const
{
    return GetTabbedDialog()->GetActivePage();
}

void TabbedControllerC::SetActivePage(int index)
{
    GetTabbedDialog()->SetActivePage(index);
}

bool TabbedControllerC::CanChangeTab(int, int)
{
    return true;
}

void TabbedControllerC::OnTabChange(int entered, int left)
{
    const HoldC hold(StageC::GetLives(*this));
    // The page left stores its data before the one entered refreshes, so the latter can show what
    // was just typed. At the first showing left is -1, no page is found and only the refresh
    // happens.
    BaseDialogC* pageLeft = GetTabbedDialog()->GetPage(left);
    if (pageLeft != nullptr && pageLeft->IsInitialised()) {
        const HoldC holdPage(StageC::GetLives(*pageLeft));
        pageLeft->UpdateData();
    }
    BaseDialogC* pageEntered = GetTabbedDialog()->GetPage(entered);
    if (pageEntered != nullptr && pageEntered->IsInitialised()) {
        const HoldC holdPage(StageC::GetLives(*pageEntered));
        pageEntered->RefreshControls();
    }
}

bool TabbedControllerC::ConfirmClose(bool leaving)
{
    ControllerC* page = GetPage(GetActivePage());
    const HoldC hold(StageC::GetLives(page != nullptr ? *page : *this));
    // Only the page in front is asked. With no page, or a page that is a plain dialog, closing is
    // agreed to.
    return page == nullptr || page->ConfirmClose(leaving);
}

}  // namespace GUI
