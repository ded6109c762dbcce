/*
 * Closes controllers, dialogs and pages, and destroys their objects or removes the last pointers
 * to them. Close asks first where wanted, closes from the inside out, takes the entry off the
 * stack, tells the parent and then leaves it to Settle what comes up. The CloseQuietly methods do
 * the closing alone and also serve removal and the end of an application. Since handlers may close
 * or open something themselves, entries are copied, lives are held, and the stack is checked again
 * after each critical call. The flags m_bClosing, m_bClosed and m_bOpen keep a closing handler
 * from being called twice.
 */
#include "GUI_Stage.h"

#include "GUI_Application.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_CtrlList.h"
#include "GUI_StageRun.h"
#include "GUI_TabbedPage.h"
#include "OBS_Command.h"
#include "OS_EventLoop.h"

#include <algorithm>

namespace GUI {

// False only when ConfirmClose refuses. A controller that is closing or closed already gives true,
// so a second call from within a handler does no harm to the first.
bool StageC::Close(ControllerC& controller, int exitCode, bool ask)
{
    HoldForCaller(GetLives(controller));
    const HoldC hold(GetLives(controller));
    const auto isRefused = [&] {
        return ask && !controller.ConfirmClose(exitCode == EC_KEY_ESC || exitCode == EC_KEY_QUIT);
    };
    const bool isClosedPage = controller.m_bClosed && controller.m_pTabbedDialog != nullptr;
    if (controller.m_bClosing || isClosedPage) {
        return true;
    }
    if (const TabbedDialogC* tabbed = controller.m_pTabbedDialog) {
        if (isRefused()) {
            return false;
        }
        // A page does not close by itself: the owner of the tabbed dialog is told, with -1 in
        // place of an id, and decides. Whether the dialog is open is looked up after the question,
        // which may have closed it.
        if (tabbed->m_pOwner != nullptr && tabbed->m_bOpen) {
            tabbed->m_pOwner->OnActiveControllerClosed(-1, exitCode);
        }
        return true;
    }
    if (FindRunOf(controller) == nullptr) {
        // Never opened, or closed already.
        const bool waits = controller.m_pParent != nullptr &&
                           std::erase(controller.m_pParent->m_pChildren->m_waiting, &controller) > 0;
        // One that was waiting, or has no parent, still hears of its closing, once. One that has a
        // parent but neither waited nor lies on a stack is passed over.
        if (!controller.m_bClosed && (waits || controller.m_pParent == nullptr)) {
            if (isRefused()) {
                return false;
            }
            controller.m_bClosed = true;
            controller.OnControllerClosed(exitCode);
        }
        return true;
    }
    if (isRefused()) {
        return false;
    }
    // Looked up again, because ConfirmClose may have closed the controller or its whole
    // application.
    const auto run = FindRunOf(controller);
    if (run == nullptr || controller.m_bClosing) {
        return true;
    }
    // Copied before closing takes the entry off the stack: TellParent still needs its parent and
    // whether it was a guard.
    const OpenT closed = *std::ranges::find(run->m_open, &controller, &OpenT::m_pController);
    if (CloseQuietly(*run, controller, exitCode)) {
        TellParent(*run, closed, exitCode);
    }
    Settle();
    return true;
}

/// False when a handler has closed it meanwhile, together with its parent: nobody is to be told then.
bool StageC::CloseQuietly(RunT& run, ControllerC& controller, int exitCode)
{
    const HoldC hold(GetLives(controller));
    // While this is set, Settle does not bring the controller up and a nested Close returns at
    // once. It is put back at the end, as the same object may be opened again.
    const RestoreC<bool> closing(controller.m_bClosing, true);
    CloseChildren(run, controller, exitCode);
    if (run.m_up && run.m_up->m_pController == &controller) {
        Hide(run);
    }
    controller.m_pChildren->m_bActive = false;
    CloseDialogs(controller, exitCode);
    // The flag is set before the handler runs, so the handler cannot cause a second call of itself
    // by closing the controller again.
    if (!std::exchange(controller.m_bClosed, true)) {
        controller.OnControllerClosed(exitCode);
    }
    // The entry stays on the stack until the handlers are through, so the controller still counts
    // as open for them. If nothing is left to erase here, one of them has taken it off.
    if (std::erase_if(run.m_open, [&](const OpenT& open) { return open.m_pController == &controller; }) == 0) {
        return false;
    }
    TakeOff(run);
    return true;
}

void StageC::CloseChildren(RunT& run, const ControllerC& controller, int exitCode)
{
    controller.m_pChildren->m_waiting.clear();
    // Searches anew after each child, since its handlers may have changed the stack. The search
    // starts at the top: with A, its child B and B's child C open, closing A closes C first, then
    // B.
    for (;;) {
        const auto found = std::ranges::find_if(run.m_open.rbegin(), run.m_open.rend(), [&](const OpenT& open) {
            return IsWithin(open.m_pParent, controller);
        });
        if (found == run.m_open.rend()) {
            return;
        }
        const OpenT child = *found;
        // A guard is not kept for another opening: whoever closes it destroys it as well. If a
        // handler has closed it meanwhile, that has been done there.
        if (CloseQuietly(run, *child.m_pController, exitCode) && child.m_bGuard) {
            Destroy(child.m_pController);
        }
    }
}

/// Something has left the stack: what it covered is active again, and comes up later.
void StageC::TakeOff(RunT& run)
{
    ++run.m_uTurn;
    ++m_uTurn;
    CountRevision();
    // Null when the stack is empty or when a dialog of the application lies on top.
    run.m_pActive = run.m_open.empty() ? nullptr : run.m_open.back().m_pController;
    // One that has not been activated yet gets its flag while coming up. A closing one must stay
    // inactive, else Open would put a new child on the stack instead of letting it wait.
    if (run.m_pActive != nullptr && run.m_pActive->m_bActivated && !run.m_pActive->m_bClosing) {
        run.m_pActive->m_pChildren->m_bActive = true;
    }
}

void StageC::CloseDialogs(ControllerC& controller, int exitCode)
{
    auto& open = controller.m_pChildren->m_openDialogs;
    // Each dialog leaves the list before its handlers run. One that a handler opens meanwhile is
    // added to the list and closed by a later round.
    while (!open.empty()) {
        BaseDialogC* dialog = open.back();
        open.pop_back();
        CloseQuietly(*dialog, exitCode);
    }
    // Goes over all dialogs, also those that were not open, as their tabs may have page
    // controllers to close. The copy lets handlers change the list.
    for (const auto& [id, dialog] : std::vector(controller.m_pChildren->m_dialogs)) {
        if (controller.FindId(dialog) != -1) {  // else a handler has removed it
            ClosePageControllers(*dialog, exitCode);
        }
    }
}

// Does nothing for a dialog without tabs. A page that is a dialog may have tabs itself, hence the
// recursion.
void StageC::ClosePageControllers(BaseDialogC& dialog, int exitCode)
{
    const auto* tabbed = dynamic_cast<const TabbedDialogC*>(&dialog);
    const HoldC hold(GetLives(dialog));
    // The number of pages is asked for in each round, because closing a page controller may remove
    // pages.
    for (int index = 0; tabbed != nullptr && index < tabbed->GetPageCount(); ++index) {
        const TabbedDialogC::PageT& page = *tabbed->FindPageAt(index);
        if (page.m_pController != nullptr) {
            ClosePageController(*page.m_pController, exitCode);
        } else {
            ClosePageControllers(*page.m_pDialog, exitCode);
        }
    }
}

void StageC::CloseQuietly(BaseDialogC& dialog, int exitCode)
{
    const HoldC hold(GetLives(dialog));
    const RestoreC<bool> closing(dialog.m_bClosing, true);
    HideDialog(dialog);
    dialog.m_pCtrlList->LoseFocus();
    // Hiding and losing the focus happen in any case, but only a dialog that was open hears of its
    // closing. The exchange also keeps a handler from causing a second call.
    if (!std::exchange(dialog.m_bOpen, false)) {
        return;
    }
    dialog.OnDialogClosed(exitCode);
    if (auto* tabbed = dynamic_cast<TabbedDialogC*>(&dialog)) {
        for (int index = 0; index < tabbed->GetPageCount(); ++index) {
            // Null for a page that has a controller; those are left to ClosePageControllers.
            if (const auto& page = tabbed->FindPageAt(index)->m_pDialog) {
                CloseQuietly(*page, exitCode);
            }
        }
    }
}

// A page has no entry of its own on the stack here, so only its children are taken off it; then
// come its dialogs and last the controller itself.
void StageC::ClosePageController(ControllerC& controller, int exitCode)
{
    const HoldC hold(GetLives(controller));
    if (const auto run = FindRun(controller)) {
        CloseChildren(*run, controller, exitCode);  // also the guard of a page that never came up
    }
    // A page that was not initialised gets no closing handler, and one closed already does not get
    // it again.
    if (!controller.m_bInitialised || controller.m_bClosed) {
        return;
    }
    CloseDialogs(controller, exitCode);
    controller.m_pChildren->m_bActive = false;
    // Checked once more, since the handlers of its dialogs may have closed it in the meantime.
    if (!std::exchange(controller.m_bClosed, true)) {
        controller.OnControllerClosed(exitCode);
    }
}

void StageC::TellParent(RunT& run, const OpenT& closed, int exitCode)
{
    AppBaseC& parent = *closed.m_pParent;
    const HoldC hold(GetLives(parent));
    // Only EC_KEY_CONT lets the owner of a guard go on; the next Settle then takes the next guard
    // or shows the screen. Any other code closes the owner with it.
    if (closed.m_bGuard) {
        Destroy(closed.m_pController);
        if (exitCode != EC_KEY_CONT) {
            CloseOwner(parent, exitCode);
        }
        return;
    }
    // Only direct children of the application are remembered, for Reopen when the stack is empty.
    if (&parent == run.m_pApplication) {
        run.m_closed.push_back(closed);
    }
    // The child of a box: showing the values anew would undo the choice that the box takes over now.
    const auto* controller = dynamic_cast<const ControllerC*>(&parent);
    run.m_bSkipRefresh = controller != nullptr && GetParentOf(parent) == nullptr;
    // As long as this is set, Settle neither brings this parent up nor reopens anything on an
    // empty stack. Afterwards the former value returns, so that one parent can be told within
    // another's handler.
    const RestoreC<const AppBaseC*> told(run.m_pTold, &parent);
    parent.OnActiveControllerClosed(parent.FindId(closed.m_pController), exitCode);
}

void StageC::CloseOwner(AppBaseC& owner, int exitCode)
{
    if (auto* controller = dynamic_cast<ControllerC*>(&owner)) {
        controller->Close(exitCode);
    } else if (auto* application = dynamic_cast<ApplicationC*>(&owner)) {
        application->Close(exitCode);
    }
}

// One step of the loop in CloseApplication. No parent is told and nothing is added to m_closed,
// since the whole application goes. The stack must not be empty.
void StageC::CloseOnTop(RunT& run, int exitCode)
{
    const OpenT top = run.m_open.back();
    if (top.m_pController != nullptr) {
        if (CloseQuietly(run, *top.m_pController, exitCode) && top.m_bGuard) {
            Destroy(top.m_pController);
        }
        return;
    }
    if (run.m_up && *run.m_up == top) {
        Hide(run);
    }
    CloseQuietly(*top.m_pDialog, exitCode);
    std::erase(run.m_open, top);
    TakeOff(run);
}

bool StageC::Close(BaseDialogC& dialog, int exitCode, bool byKey)
{
    // The last dialog of a page goes with the tabbed dialog.
    auto* controller = dynamic_cast<ControllerC*>(dialog.m_pOwner);
    BaseDialogC* tabbed = dialog.m_pTabbedDialog;
    // With two dialogs open on a page, the one in front closes alone. With one left, the call goes
    // on to the tabbed dialog, and from there outwards if that lies on a page itself.
    if (controller != nullptr && controller->m_pChildren->m_openDialogs.size() <= 1) {
        tabbed = controller->m_pTabbedDialog;
    }
    if (tabbed != nullptr) {
        return Close(*tabbed, exitCode, byKey);
    }
    if (!dialog.m_bOpen || dialog.m_pOwner == nullptr) {
        return false;
    }
    HoldForCaller(GetLives(dialog));
    const HoldC hold(GetLives(dialog));
    AppBaseC& owner = *dialog.m_pOwner;
    const std::shared_ptr<RunT> run = FindRun(owner);
    auto& open = owner.m_pChildren->m_openDialogs;
    // Asks only after a key, and only when the controller would go too: with its last dialog or on
    // EC_KEY_QUIT.
    if (byKey && controller != nullptr && (open.size() <= 1 || exitCode == EC_KEY_QUIT) &&
        !controller->ConfirmClose(true)) {
        return false;
    }
    // ConfirmClose may have closed the dialog meanwhile, and then there is nothing left to do.
    if (!dialog.m_bOpen || run == nullptr) {
        return true;
    }

    if (!TakeOff(*run, dialog, exitCode)) {
        return true;
    }
    // The counter moves before the turn is taken, so that only changes made by the owner's handler
    // show up in HasChanged.
    ++m_uTurn;
    const TurnT turn(run);
    {
        const RestoreC<const AppBaseC*> told(run->m_pTold, &owner);
        owner.OnActiveDialogClosed(owner.FindId(&dialog), exitCode);
    }
    if (turn.HasChanged()) {
        Settle();  // the handler has opened a screen or closed this one
        return true;
    }
    // For a controller its own list of dialogs counts, for an application the whole stack. With D1
    // and D2 open in an active controller, closing D2 by EC_KEY_ESC shows D1 again; closing D1
    // then closes the controller.
    const bool isLast = controller != nullptr ? open.empty() : run->m_open.empty();
    if (isLast || exitCode == EC_KEY_QUIT) {
        CloseOwner(owner, exitCode);
    } else if (controller != nullptr && controller->m_pChildren->m_bActive) {
        ShowTopDialog(*controller, turn, true);
    }
    // An application has no dialog list to go back to here, so Settle brings up whatever now lies
    // on top of its stack.
    if (controller == nullptr) {
        Settle();
    }
    return true;
}

/// False when a handler has closed its controller or application meanwhile.
bool StageC::TakeOff(RunT& run, BaseDialogC& dialog, int exitCode)
{
    // The dialog must have an owner. One of a controller leaves the controller's list and the
    // stack stays as it is; one of an application is an entry of the stack, and is remembered in
    // m_closed for Reopen.
    AppBaseC& owner = *dialog.m_pOwner;
    if (const auto* controller = dynamic_cast<const ControllerC*>(&owner)) {
        CloseQuietly(dialog, exitCode);
        std::erase(owner.m_pChildren->m_openDialogs, &dialog);
        return IsOpen(*controller);
    }
    const OpenT closed{&owner, nullptr, &dialog, false};
    if (run.m_up && *run.m_up == closed) {
        Hide(run);
    }
    CloseQuietly(dialog, exitCode);
    if (std::erase(run.m_open, closed) == 0) {
        return false;
    }
    TakeOff(run);
    run.m_closed.push_back(closed);
    return true;
}

// Neither asks nor tells the parent. The controller also leaves the closed lists of all runs,
// since Reopen would otherwise bring up an object that is gone.
void StageC::CloseForRemoval(ControllerC& controller)
{
    if (controller.m_pParent != nullptr) {
        std::erase(controller.m_pParent->m_pChildren->m_waiting, &controller);
    }
    if (const auto run = FindRunOf(controller)) {
        CloseQuietly(*run, controller, EC_KEY_ESC);
    }
    for (const auto& run : m_runs) {
        std::erase_if(run->m_closed, [&](const OpenT& closed) { return closed.m_pController == &controller; });
    }
}

void StageC::CloseForRemoval(BaseDialogC& dialog)
{
    if (dialog.m_pOwner == nullptr) {
        return;
    }
    const HoldC hold(GetLives(dialog));
    AppBaseC& owner = *dialog.m_pOwner;
    const auto run = FindRun(owner);
    // Read before CloseQuietly hides the dialog, to know at the end whether the one beneath it has
    // to be shown instead.
    const bool wasShown = dialog.m_bShown;
    if (run != nullptr) {
        const auto isIt = [&](const OpenT& open) { return open.m_pDialog == &dialog; };
        if (run->m_up && isIt(*run->m_up)) {
            // Only the note of what is up is dropped; the hiding itself follows in CloseQuietly.
            run->m_up.reset();
        }
        std::erase_if(run->m_closed, isIt);
        if (std::erase_if(run->m_open, isIt) > 0) {
            TakeOff(*run);
        }
    }
    CloseQuietly(dialog, EC_KEY_ESC);
    ClosePageControllers(dialog, EC_KEY_ESC);
    std::erase(owner.m_pChildren->m_openDialogs, &dialog);
    auto* controller = dynamic_cast<ControllerC*>(&owner);
    if (wasShown && run != nullptr && controller != nullptr && !owner.m_pChildren->m_openDialogs.empty()) {
        ShowTopDialog(*controller, TurnT(run), true);
    }
}

namespace {

template <class T>
bool IsBeingCalled(const T* object)
{
    // Null gives false, so callers may pass a page or page controller that does not exist.
    const auto* command = dynamic_cast<const OBS::CommandC*>(object);
    return command != nullptr && command->IsBeingCalled();
}

bool IsRunning(const BaseDialogC& dialog)
{
    bool isRunning = IsBeingCalled(&dialog);
    for (const CtrlC* ctrl = dialog.GetFirstCtrl(); ctrl != nullptr && !isRunning; ctrl = dialog.GetNextCtrl(ctrl)) {
        isRunning = IsBeingCalled(ctrl);
    }
    const auto* tabbed = dynamic_cast<const TabbedDialogC*>(&dialog);
    for (int index = 0; tabbed != nullptr && index < tabbed->GetPageCount(); ++index) {
        isRunning |= IsBeingCalled(tabbed->GetPage(index)) || IsBeingCalled(tabbed->GetPageController(index));
    }
    return isRunning;
}

}  // namespace

void StageC::Destroy(ControllerC* controller)
{
    bool isRunning = IsBeingCalled(controller);
    for (const auto& [id, dialog] : controller->m_pChildren->m_dialogs) {
        isRunning |= IsRunning(*dialog);
    }
    // A command in progress may stand further up in the call chain without a hold of its own. The
    // added hold makes DestroyWhenFree wait until that handler has returned.
    if (isRunning) {
        HoldForCaller(GetLives(*controller));
    }
    DestroyWhenFree(controller->m_pChildren->m_pLife, [controller] { delete controller; });
}

void StageC::Destroy(BaseDialogC* dialog)
{
    if (IsRunning(*dialog)) {
        HoldForCaller(GetLives(*dialog));
    }
    DestroyWhenFree(dialog->m_pLife, [dialog] { delete dialog; });
}

void StageC::Destroy(CtrlC* ctrl)
{
    // Boxes and lines may be controllers as well, whose child or own code is running.
    const auto* line = dynamic_cast<const ComboLineCtrlC*>(ctrl);
    const auto* controller = dynamic_cast<const AppBaseC*>(ctrl);
    // A line that is not a controller itself may contain an input control that is one, and then
    // the life of that control decides.
    if (controller == nullptr && line != nullptr) {
        controller = dynamic_cast<const AppBaseC*>(line->GetInputCtrl());
    }
    if (controller != nullptr) {
        // Other controls have no life to wait for: they go after the present handler if their
        // command is being called, else at once.
        DestroyWhenFree(controller->m_pChildren->m_pLife, [ctrl] { delete ctrl; });
    } else if (IsBeingCalled(ctrl)) {
        RunAfterThisHandler([ctrl] { delete ctrl; });
    } else {
        delete ctrl;
    }
}

// Called while the controller is being destroyed, so it only removes pointers and calls none of
// its closing handlers.
void StageC::Forget(const ControllerC& controller)
{
    if (controller.m_pParent != nullptr) {
        std::erase(controller.m_pParent->m_pChildren->m_waiting, &controller);
    }
    for (const auto& run : m_runs) {
        const auto isGone = [&](const OpenT& open) {
            // Entries of its children go as well, since their parent pointer would be left
            // dangling.
            return open.m_pController == &controller || open.m_pParent == &controller;
        };
        const bool wasOpen = std::erase_if(run->m_open, isGone) > 0;
        if (run->m_up && isGone(*run->m_up)) {
            run->m_up.reset();
        }
        std::erase_if(run->m_closed, isGone);
        if (wasOpen) {
            TakeOff(*run);
            // Posted, not called, so that no other screen comes up in the middle of the
            // destruction.
            OS::EventLoopC::Get().Post([this] { Settle(); });
        }
        if (run->m_pActive == &controller) {
            run->m_pActive = nullptr;
        }
    }
}

void StageC::Forget(const BaseDialogC& dialog)
{
    if (dialog.m_pOwner != nullptr) {
        std::erase(dialog.m_pOwner->m_pChildren->m_openDialogs, &dialog);
    }
    // The dialog may still be noted as open, up or closed in a run, and each of these pointers has
    // to go before the object does.
    for (const auto& run : m_runs) {
        std::erase_if(run->m_open, [&](const OpenT& open) { return open.m_pDialog == &dialog; });
        if (run->m_up && run->m_up->m_pDialog == &dialog) {
            run->m_up.reset();
        }
        std::erase_if(run->m_closed, [&](const OpenT& closed) { return closed.m_pDialog == &dialog; });
    }
}

void StageC::ClosePage(ControllerC* controller, BaseDialogC* dialog)
{
    // Hidden first, so that the page is off the screen before its closing handlers run. A page
    // controller closes its dialogs itself; a page that is a dialog needs both calls, the second
    // for page controllers on tabs within it.
    HidePage(controller, dialog);
    if (controller != nullptr) {
        ClosePageController(*controller, EC_KEY_ESC);
    } else {
        const HoldC hold(GetLives(*dialog));
        CloseQuietly(*dialog, EC_KEY_ESC);
        ClosePageControllers(*dialog, EC_KEY_ESC);
    }
}

}  // namespace GUI
