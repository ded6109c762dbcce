/*
 * Brings screens up and takes them down again. ComeUp starts the way up: BringUp prepares and
 * activates a controller, ShowDialog runs the steps of its dialog, and ShowPage does the same for
 * the page in front, which may lead back into BringUp. FinishShowing follows once all of that has
 * succeeded. Since nearly every step calls handlers that may open or close screens, the way up
 * compares a TurnT after them and gives up with false when the screen is no longer the one to
 * show. Hide and HidePage undo the flags that the way up has set, and ChangePage combines both
 * directions for tabs.
 */
#include "GUI_Stage.h"

#include "GUI_ActivateListener.h"
#include "GUI_CtrlList.h"
#include "GUI_StageRun.h"
#include "GUI_TabbedController.h"
#include "GUI_TabbedPage.h"

#include <algorithm>

namespace GUI {

void StageC::ComeUp(const std::shared_ptr<RunT>& run, const OpenT& open)
{
    const TurnT turn(run);
    // Good for one showing only: the flag is cleared before any handler can run.
    const bool skipRefresh = std::exchange(run->m_bSkipRefresh, false);
    if (open.m_pDialog != nullptr) {
        const HoldC hold(GetLives(*open.m_pDialog));
        run->m_pActive = nullptr;
        if (ShowDialog(*open.m_pDialog, turn, skipRefresh)) {
            FinishShowing(*open.m_pDialog);
        }
        return;
    }
    ControllerC& controller = *open.m_pController;
    const HoldC hold(GetLives(controller));
    if (!BringUp(controller, turn, skipRefresh)) {
        return;
    }
    if (BaseDialogC* dialog = GetTopDialog(controller)) {
        FinishShowing(*dialog);
    }
    // FinishShowing has called handlers too, so the turn is compared once more before the
    // controller counts as up and its listener hears of it.
    if (!turn.HasChanged()) {
        controller.m_pChildren->m_bUp = true;
        TellListener(controller);
    }
}

// False means that the caller must leave the rest out, because another screen was pushed, the turn
// changed or the page was left. True also covers a controller with no dialog, or with one that is
// shown already.
bool StageC::BringUp(ControllerC& controller, const TurnT& turn, bool skipRefresh)
{
    AppBaseC::ChildrenT& children = *controller.m_pChildren;
    RunT& run = *turn.m_pRun;
    const TabbedDialogC* tabbed = controller.m_pTabbedDialog;
    // A page may also be left or removed while it comes up, or have come up again meanwhile.
    const auto isDone = [&] {
        return turn.HasChanged() || controller.m_bPageActivated ||
               (tabbed != nullptr && !IsPageInFront(tabbed, controller));
    };
    // Guards come before Init, and Init may add some, hence the loop. Each pass through a guard
    // ends the attempt: with two guards waiting, the first attempt pushes one, the second the
    // other, and the third gets to Init.
    while (!children.m_guards.empty() || !controller.m_bInitialised) {
        if (!children.m_guards.empty()) {
            ControllerC* guard = children.m_guards.front();
            // Taken off the list before Push and Settle, which could otherwise meet the same guard
            // again in a nested attempt.
            children.m_guards.erase(children.m_guards.begin());
            Push(run, {&controller, guard, nullptr, true});
            Settle();
            return false;
        }
        controller.Init();
        if (isDone()) {
            return false;
        }
    }

    children.m_bActive = true;
    if (!controller.GetRunInTabbedDialog()) {
        run.m_pActive = &controller;
    }
    controller.m_bClosed = false;
    // The first activation finds m_bActivated false and is no return; later ones are. Pages in a
    // tabbed dialog never count as returning here.
    const bool isReturning = std::exchange(controller.m_bActivated, true) && !controller.GetRunInTabbedDialog();
    // Handlers can read m_bReturning until BringUp ends; each early return below puts the old
    // value back.
    const RestoreC<bool> returning(controller.m_bReturning, isReturning);
    controller.SetConfigKey();
    if (isDone()) {
        return false;
    }
    controller.OnControllerActivated();
    if (isDone()) {
        return false;
    }
    // Children that were waiting for this controller go on top of it now, so its own dialog is not
    // shown in this attempt. The list is emptied first, so that the next attempt doesn't push them
    // again.
    if (!children.m_waiting.empty()) {
        for (ControllerC* child : std::exchange(children.m_waiting, {})) {
            Push(run, {&controller, child, nullptr, false});
        }
        Settle();
        return false;
    }
    BaseDialogC* dialog = GetTopDialog(controller);
    if (dialog == nullptr || dialog->m_bShown) {
        return true;
    }
    // ShowTopDialog hides covered dialogs by going through this list, so the first dialog has to
    // be in it as well.
    if (children.m_openDialogs.empty()) {
        children.m_openDialogs.push_back(dialog);
    }
    return ShowDialog(*dialog, turn, skipRefresh);
}

// The result tells whether the caller may go on, not whether the dialog is visible: a dialog that
// is closing, or that a step has hidden without a change of turn, still gives true.
bool StageC::ShowDialog(BaseDialogC& dialog, const TurnT& turn, bool skipRefresh)
{
    if (dialog.m_bClosing) {
        return true;
    }
    const HoldC hold(GetLives(dialog));
    // What was typed survives a return, but a dialog that shows for the first time has nothing typed in it.
    std::vector<std::unique_ptr<RestoreC<bool>>> notReturning;
    bool isReturning = false;
    for (AppBaseC* owner : GetOwners(dialog)) {
        auto* controller = dynamic_cast<ControllerC*>(owner);
        if (controller != nullptr && !dialog.m_bInitialised) {
            notReturning.push_back(std::make_unique<RestoreC<bool>>(controller->m_bReturning, false));
        }
        isReturning |= controller != nullptr && controller->m_bReturning;
    }
    // Set before the steps, so that a handler which hides the dialog clears it again and the loop
    // below notices.
    dialog.m_bShown = true;
    dialog.m_bOpen = true;
    CountRevision();

    // The order matters: controls are set up after Init, filled from the items only if this is no
    // return, and refreshed after OnDialogActivated so that they reflect what it has changed.
    const std::function<void()> steps[] = {
        [&] { dialog.Init(); },
        [&] { dialog.m_pCtrlList->InitCtrls(); },
        [&] { isReturning ? void() : dialog.ShowItems(); },
        [&] { dialog.m_pCtrlList->TellFocus(); },
        [&] { dialog.OnDialogActivated(); },
        [&] { skipRefresh ? void() : dialog.RefreshControls(); },
    };
    for (const auto& step : steps) {
        step();
        // If OnDialogActivated opens a screen and the run's turn goes from 7 to 8, the refresh and
        // the page are left out and false is returned.
        if (turn.HasChanged() || !dialog.m_bShown) {
            return !turn.HasChanged();
        }
    }
    auto* tabbed = dynamic_cast<TabbedDialogC*>(&dialog);
    return tabbed == nullptr || ShowPage(*tabbed, turn, skipRefresh);
}

bool StageC::IsPageInFront(const TabbedDialogC* dialog, const ControllerC& page)
{
    return dialog->m_bShown && dialog->GetPageController(dialog->m_iActivePage) == &page;
}

bool StageC::ShowPage(TabbedDialogC& dialog, const TurnT& turn, bool skipRefresh)
{
    const TabbedDialogC::PageT* page = dialog.FindPageAt(dialog.m_iActivePage);
    if (page == nullptr) {
        return true;
    }
    if (page->m_pController == nullptr) {
        return page->m_pDialog->m_bShown || ShowDialog(*page->m_pDialog, turn, skipRefresh);
    }
    ControllerC& controller = *page->m_pController;
    if (controller.m_bPageActivated) {
        return true;
    }
    const HoldC hold(GetLives(controller));
    const auto owners = GetOwners(dialog);
    // Set at each showing, since the dialog may have got another owner since the last one.
    controller.m_pParent = owners.empty() ? nullptr : owners.front();
    // BringUp may have been entered again for the same page by a handler. Exchanging the flag
    // makes sure that just one of the nested calls reports OnPageActivated.
    if (BringUp(controller, turn, skipRefresh) && IsPageInFront(&dialog, controller) &&
        !std::exchange(controller.m_bPageActivated, true)) {
        controller.OnPageActivated();
    }
    // A page that was merely left while coming up is no reason to stop the dialog around it, so
    // only the turn decides.
    return !turn.HasChanged();
}

void StageC::FinishShowing(BaseDialogC& dialog)
{
    if (!dialog.m_bShown) {
        return;
    }
    const HoldC hold(GetLives(dialog));
    dialog.m_pCtrlList->ShowMaps();
    auto* tabbed = dynamic_cast<TabbedDialogC*>(&dialog);
    if (tabbed == nullptr) {
        return;
    }
    // The page is finished before the tab change is reported, so OnTabChange finds it complete.
    if (BaseDialogC* page = GetPageDialog(*tabbed, tabbed->m_iActivePage)) {
        FinishShowing(*page);
    }
    if (tabbed->m_bShown && !tabbed->m_bTabTold && tabbed->GetPageCount() > 0) {
        // There is no page left behind at the first showing, which -1 stands for.
        TellTabChange(*tabbed, tabbed->m_iActivePage, -1);
    }
}

void StageC::Hide(RunT& run)
{
    if (!run.m_up) {
        return;
    }
    // Copied and reset before any handler runs, so a nested Hide finds nothing up and returns.
    const OpenT up = *run.m_up;
    run.m_up.reset();
    if (up.m_pDialog != nullptr) {
        HideDialog(*up.m_pDialog);
        return;
    }
    const HoldC hold(GetLives(*up.m_pController));
    HideDialogs(*up.m_pController);
    ReleaseListener(*up.m_pController);
}

void StageC::HideDialogs(ControllerC& controller)
{
    controller.m_pChildren->m_bActive = false;
    controller.m_pChildren->m_bUp = false;
    if (BaseDialogC* dialog = GetTopDialog(controller)) {
        HideDialog(*dialog);
    }
}

void StageC::HideDialog(BaseDialogC& dialog)
{
    // Whoever clears the flag does the hiding; a second call, also one from a handler, does
    // nothing. ShowDialog stops its steps on the same flag.
    if (!std::exchange(dialog.m_bShown, false)) {
        return;
    }
    const HoldC hold(GetLives(dialog));
    dialog.m_pCtrlList->HideMaps();
    if (auto* tabbed = dynamic_cast<TabbedDialogC*>(&dialog)) {
        if (const TabbedDialogC::PageT* page = tabbed->FindPageAt(tabbed->m_iActivePage)) {
            HidePage(page->m_pController.get(), page->m_pDialog.get());
        }
    }
}

void StageC::HidePage(ControllerC* controller, BaseDialogC* dialog)
{
    if (controller == nullptr) {
        HideDialog(*dialog);
        return;
    }
    const HoldC hold(GetLives(*controller));
    HideDialogs(*controller);
    // Pairs with ShowPage: a page that never got as far as OnPageActivated is not told that it is
    // deactivated.
    if (std::exchange(controller->m_bPageActivated, false)) {
        controller->OnPageDeactivated();
    }
}

/// The controller is in front already.
void StageC::ShowTopDialog(ControllerC& controller, const TurnT& turn, bool isReturning)
{
    const HoldC hold(GetLives(controller));
    BaseDialogC* top = GetTopDialog(controller);
    // Goes through a copy because hiding calls handlers that may change the list. FindId makes
    // sure that a dialog is still registered before its pointer is used.
    for (BaseDialogC* dialog : std::vector(controller.m_pChildren->m_openDialogs)) {
        if (dialog != top && controller.FindId(dialog) != -1) {
            HideDialog(*dialog);
        }
    }
    if (top == nullptr || turn.HasChanged() || GetTopDialog(controller) != top || top->m_bShown) {
        return;
    }
    const HoldC holdDialog(GetLives(*top));
    const RestoreC<bool> returning(controller.m_bReturning, isReturning);
    if (ShowDialog(*top, turn, false)) {
        FinishShowing(*top);
    }
}

void StageC::TellListener(AppBaseC& owner)
{
    AppBaseC::ChildrenT& children = *owner.m_pChildren;
    if (children.m_pListener != nullptr && !std::exchange(children.m_bListenerTold, true)) {
        // The copy keeps the listener alive if the call replaces or removes it.
        const std::shared_ptr<ActivateListenerI> listener = children.m_pListener;
        listener->OnActivate();
    }
}

void StageC::ReleaseListener(AppBaseC& owner)
{
    AppBaseC::ChildrenT& children = *owner.m_pChildren;
    if (std::exchange(children.m_bListenerTold, false)) {
        const std::shared_ptr<ActivateListenerI> listener = children.m_pListener;
        listener->OnDeactivate();
    }
}

// False means that nothing was changed: there is no such page, it is in front already, or a change
// by the user was refused. Changes made by the program are not put to CanChangeTab.
bool StageC::ChangePage(TabbedDialogC& dialog, int index, bool byUser)
{
    const int left = dialog.m_iActivePage;
    if (dialog.FindPageAt(index) == nullptr || index == left) {
        return false;
    }
    const HoldC hold(GetLives(dialog));
    auto* controller = dynamic_cast<TabbedControllerC*>(dialog.m_pOwner);
    // The dialog is asked first, then the controller. Either may switch the page itself while
    // being asked, and then this request is dropped.
    if (byUser && (!dialog.CanChangeTab(index, left) ||
                   (controller != nullptr && !controller->CanChangeTab(index, left)) || dialog.m_iActivePage != left)) {
        return false;
    }
    CountRevision();
    const auto run = dialog.m_pOwner != nullptr ? FindRun(*dialog.m_pOwner) : nullptr;
    // Without a visible dialog it is enough to note the index; ShowPage starts from it when the
    // dialog comes up.
    if (!dialog.m_bShown || run == nullptr) {
        dialog.m_iActivePage = index;
        return true;
    }
    const TurnT turn(run);
    if (const TabbedDialogC::PageT* page = dialog.FindPageAt(left)) {
        HidePage(page->m_pController.get(), page->m_pDialog.get());
    }
    if (dialog.m_iActivePage != left || dialog.FindPageAt(index) == nullptr) {
        ShowNewPage(dialog);  // the page left has changed the others
        return true;
    }
    if (turn.HasChanged() && dialog.m_bShown) {
        return true;  // it has closed all, and all came up again
    }
    dialog.m_iActivePage = index;
    // This is the stage's own counter, not the one of the run, so the local turn doesn't take the
    // page change for a closed or opened screen.
    ++m_uTurn;
    if (!dialog.m_bShown) {
        return true;
    }
    if (!ShowPage(dialog, turn, false) || dialog.m_iActivePage != index || !dialog.m_bShown) {
        return true;
    }
    // Going from page 0 to 2 hides 0, sets the index to 2, shows and finishes 2 and reports (2, 0)
    // last. Finishing the whole dialog here could report (2, -1) instead.
    if (BaseDialogC* page = GetPageDialog(dialog, index)) {
        FinishShowing(*page);
    }
    if (dialog.m_iActivePage == index && dialog.m_bShown) {
        TellTabChange(dialog, index, left);
    }
    return true;
}

void StageC::TellTabChange(TabbedDialogC& dialog, int entered, int left)
{
    // Set before the handlers, so that a FinishShowing they cause doesn't report the tab a second
    // time.
    dialog.m_bTabTold = true;
    dialog.OnTabChange(entered, left);
    if (auto* controller = dynamic_cast<TabbedControllerC*>(dialog.m_pOwner)) {
        controller->OnTabChange(entered, left);
    }
}

// Called after pages were added or removed. If the page in front is up already, ShowPage leaves it
// as it is.
void StageC::ShowNewPage(TabbedDialogC& dialog)
{
    const auto run = dialog.m_pOwner != nullptr ? FindRun(*dialog.m_pOwner) : nullptr;
    if (!dialog.m_bShown || run == nullptr) {
        return;
    }
    const HoldC hold(GetLives(dialog));
    if (ShowPage(dialog, TurnT(run), false)) {
        FinishShowing(dialog);
    }
}

}  // namespace GUI
