/*
 * Keeps a stack of running applications, each a run with its own stack of open controllers and
 * dialogs, and decides which screen is to be seen. Run, Open and Push change these stacks; Settle
 * then compares the top of the front run with what is up, hides the old one and lets the new one
 * come up. Handlers called on the way may open or close something themselves, so lives are held
 * before a handler is called and the stacks or closing flags are looked at again afterwards. The
 * lookup functions walk from an object outwards to find its run, its owners and the lives to hold.
 */
#include "GUI_Stage.h"

#include "GUI_Application.h"
#include "GUI_Ctrl.h"
#include "GUI_CtrlHolder.h"
#include "GUI_StageRun.h"
#include "GUI_TabbedPage.h"
#include "OBS_Observer.h"
#include "OS_EventLoop.h"
#include "UTL_UtilitySettings.h"

#include <algorithm>

namespace GUI {

// The empty lambda owns the hold, so the objects stay alive until it has been run and destroyed,
// after the present handler. Only the first life, that of the innermost object, is looked at: if
// it is held already, no further hold is added. The list must not be empty.
void HoldForCaller(const LivesT& lives)
{
    if (lives.front()->m_iHolds == 0) {
        RunAfterThisHandler([hold = std::make_shared<HoldC>(lives)] {});
    }
}

AppBaseC* GetParentOf(const AppBaseC& object)
{
    const auto* controller = dynamic_cast<const ControllerC*>(&object);
    return controller != nullptr ? controller->GetParent() : nullptr;
}

// Looks first for a page controller, then for a control that is a controller as well: the second
// cast goes sideways from AppBaseC to CtrlC and gives null for a plain controller.
const BaseDialogC* StageC::GetHolderDialog(const AppBaseC& object)
{
    const auto* controller = dynamic_cast<const ControllerC*>(&object);
    if (controller != nullptr && controller->m_pTabbedDialog != nullptr) {
        return controller->m_pTabbedDialog;
    }
    const auto* ctrl = dynamic_cast<const CtrlC*>(&object);
    return ctrl != nullptr && ctrl->GetCtrlHolder() != nullptr ? ctrl->GetCtrlHolder()->GetHolderDialog() : nullptr;
}

// One step outwards. The dialog that holds the object goes before its parent, and if that dialog
// has no owner the walk ends here without trying the parent.
const AppBaseC* GetOuterOf(const AppBaseC& object)
{
    if (const BaseDialogC* dialog = StageC::GetHolderDialog(object)) {
        const auto owners = StageC::GetOwners(*dialog);
        return owners.empty() ? nullptr : owners.front();
    }
    return GetParentOf(object);
}

// An object counts as within itself, and null is within nothing. Push and CloseChildren pass the
// parent of an entry, so that direct children are found as well as deeper ones.
bool IsWithin(const AppBaseC* object, const AppBaseC& outer)
{
    while (object != nullptr && object != &outer) {
        object = GetOuterOf(*object);
    }
    return object != nullptr;
}

StageC& StageC::Get()
{
    // The object is created on first use and not destroyed at exit, so destructors of other static
    // objects can still reach it.
    static auto& stage = *new StageC;
    return stage;
}

StageC::StageC()
{
    // New units: what is on the screen is written anew.
    static OBS::ObserverC observer([this](int, int) {
        CountRevision();
        // An active controller writes its screen anew itself. The front dialog is refreshed here
        // only when there is no active controller, as with a dialog that belongs to the
        // application directly.
        if (ControllerC* controller = GetActiveController()) {
            const HoldC hold(GetLives(*controller));
            controller->OnUpdate();
        } else if (BaseDialogC* dialog = GetFrontDialog()) {
            const HoldC hold(GetLives(*dialog));
            dialog->RefreshControls();
        }
    });
    observer.Attach(UTL::UtilitySettingsC::Get().GetSubject());
}

StageC::RunPtrT StageC::GetFront() const
{
    return m_runs.empty() ? nullptr : m_runs.back();
}

// Walks outwards until nothing encloses the object. If that outermost object is a controller, its
// application is the one looked for, otherwise the object itself is taken for the application.
StageC::RunPtrT StageC::FindRun(const AppBaseC& object) const
{
    const AppBaseC* outermost = &object;
    while (const AppBaseC* outer = GetOuterOf(*outermost)) {
        outermost = outer;
    }
    const auto* controller = dynamic_cast<const ControllerC*>(outermost);
    const AppBaseC* application = controller != nullptr ? controller->GetApplication() : outermost;
    const auto isIt = [&](const auto& run) { return run->m_pApplication == application; };
    const auto found = std::ranges::find_if(m_runs, isIt);
    // A controller whose application is not running counts as part of the front run. An
    // application that is not running gives null, which Open for dialogs needs to know that the
    // dialog must wait for the start.
    return found != m_runs.end() ? *found : controller != nullptr ? GetFront() : nullptr;
}

// Finds the controller only if it lies on a stack itself, while FindRun also accepts one that is
// merely enclosed by a running application.
StageC::RunPtrT StageC::FindRunOf(const ControllerC& controller) const
{
    for (const auto& run : m_runs) {
        if (std::ranges::find(run->m_open, &controller, &OpenT::m_pController) != run->m_open.end()) {
            return run;
        }
    }
    return nullptr;
}

ApplicationC* StageC::GetApplication() const
{
    return m_runs.empty() ? nullptr : m_runs.back()->m_pApplication;
}

ControllerC* StageC::GetActiveController() const
{
    return m_runs.empty() ? nullptr : m_runs.back()->m_pActive;
}

BaseDialogC* StageC::GetFrontDialog() const
{
    // Until the posted message of Run has set m_bMayShow, a new application has no front dialog,
    // even if its stack is filled.
    if (m_runs.empty() || m_runs.back()->m_open.empty() || !m_runs.back()->m_bMayShow) {
        return nullptr;
    }
    const OpenT& top = m_runs.back()->m_open.back();
    return top.m_pController != nullptr ? GetTopDialog(*top.m_pController) : top.m_pDialog;
}

bool StageC::IsOpen(const ControllerC& controller) const
{
    // A page is open as long as its tabbed dialog is, whichever tab lies in front.
    if (const TabbedDialogC* tabbed = controller.m_pTabbedDialog) {
        return tabbed->m_bOpen;
    }
    return FindRunOf(controller) != nullptr;
}

bool StageC::IsInFront(const AppBaseC& object) const
{
    const auto run = FindRun(object);
    return run != nullptr && run == GetFront() && run->m_bMayShow;
}

// Children that still wait go before those on the stack, as they will lie on top once the parent
// comes up. Guards are passed over. For an application with an empty stack the answer is what
// closed last, the same entry that Reopen would bring back.
ControllerC* StageC::GetTopChild(const AppBaseC& parent) const
{
    if (!parent.m_pChildren->m_waiting.empty()) {
        return parent.m_pChildren->m_waiting.back();
    }
    if (const auto run = FindRun(parent)) {
        for (auto open = run->m_open.rbegin(); open != run->m_open.rend(); ++open) {
            if (open->m_pParent == &parent && open->m_pController != nullptr && !open->m_bGuard) {
                return open->m_pController;
            }
        }
        if (run->m_open.empty() && run->m_pApplication == &parent) {
            return run->m_closed.empty() ? nullptr : run->m_closed.back().m_pController;
        }
    }
    return nullptr;
}

BaseDialogC* StageC::GetTopDialog(const AppBaseC& parent) const
{
    const AppBaseC::ChildrenT& children = *parent.m_pChildren;
    if (const auto* application = dynamic_cast<const ApplicationC*>(&parent)) {
        const auto run = FindRun(*application);
        // Counts from the size down to 1 and reads at i - 1, since an unsigned index cannot go
        // below zero: with three entries it reads 2, 1, 0. Without a run it starts at 0 and the
        // loop is skipped.
        for (size_t i = run != nullptr ? run->m_open.size() : 0; i > 0; --i) {
            if (run->m_open[i - 1].m_pDialog != nullptr) {
                return run->m_open[i - 1].m_pDialog;
            }
        }
        // Only an empty stack falls back to what closed last. The result is null if that was a
        // controller.
        return run != nullptr && run->m_open.empty() && !run->m_closed.empty() ? run->m_closed.back().m_pDialog
                                                                               : nullptr;
    }
    if (!children.m_openDialogs.empty()) {
        return children.m_openDialogs.back();
    }
    // With no dialog open, the first one the controller has is taken.
    return children.m_dialogs.empty() ? nullptr : children.m_dialogs.front().m_pDialog;
}

BaseDialogC* StageC::GetPageDialog(const TabbedDialogC& dialog, int index)
{
    const TabbedDialogC::PageT* page = dialog.FindPageAt(index);
    if (page == nullptr) {
        return nullptr;
    }
    return page->m_pController != nullptr ? Get().GetTopDialog(*page->m_pController) : page->m_pDialog.get();
}

// Goes from the inside out. For a dialog of page controller P, in a tabbed dialog owned by
// controller C, the first round adds P and moves on to the tabbed dialog, the second adds C: the
// result is P, C.
std::vector<AppBaseC*> StageC::GetOwners(const BaseDialogC& dialog)
{
    std::vector<AppBaseC*> owners;
    for (const BaseDialogC* inner = &dialog; inner != nullptr;) {
        const auto* controller = dynamic_cast<const ControllerC*>(inner->m_pOwner);
        if (inner->m_pOwner != nullptr) {
            owners.push_back(inner->m_pOwner);
        }
        inner = controller != nullptr ? controller->m_pTabbedDialog : inner->m_pTabbedDialog;
    }
    return owners;
}

// The dialog's own life comes first, as HoldForCaller looks at the front of the list. The two
// overloads call each other outwards, so holding the result keeps all that encloses the dialog
// alive too.
LivesT StageC::GetLives(const BaseDialogC& dialog)
{
    LivesT lives = {dialog.m_pLife};
    const BaseDialogC* outer = dialog.m_pTabbedDialog;
    const auto further = outer != nullptr             ? GetLives(*outer)
                         : dialog.m_pOwner != nullptr ? GetLives(*dialog.m_pOwner)
                                                      : LivesT();
    lives.insert(lives.end(), further.begin(), further.end());
    return lives;
}

LivesT StageC::GetLives(const AppBaseC& object)
{
    LivesT lives = {object.m_pChildren->m_pLife};
    LivesT further;
    const auto* controller = dynamic_cast<const ControllerC*>(&object);
    if (const BaseDialogC* dialog = GetHolderDialog(object)) {
        further = GetLives(*dialog);
    } else if (const AppBaseC* outer = GetParentOf(object)) {
        // Holder dialog, parent and application are tried in this order, and just one of them is
        // followed, so each enclosing object is reached along a single path.
        further = GetLives(*outer);
    } else if (controller != nullptr && controller->m_pApplication != nullptr) {
        further = GetLives(*controller->m_pApplication);
    }
    lives.insert(lives.end(), further.begin(), further.end());
    return lives;
}

LivesT StageC::GetLivesOfAll() const
{
    LivesT all;
    for (const auto& run : m_runs) {
        for (const OpenT& open : run->m_open) {
            const LivesT lives =
                open.m_pController != nullptr ? GetLives(*open.m_pController) : GetLives(*open.m_pDialog);
            all.insert(all.end(), lives.begin(), lives.end());
        }
    }
    // Screens of one application share its life, so it turns up once for each of them. Sorting
    // puts equal pointers side by side, which unique needs: A, P, B, P ends as A, B and P, each
    // once.
    std::ranges::sort(all);
    const auto again = std::ranges::unique(all);
    all.erase(again.begin(), again.end());
    return all;
}

// Puts the application on top of the one in front and starts it. False means that it is null or
// running already. The first screen does not come up in here as a rule: Settle returns at once
// until the posted message has allowed showing.
bool StageC::Run(ApplicationC* application, std::function<void()> ended, FailedT failed)
{
    if (application == nullptr ||
        std::ranges::any_of(m_runs, [=](auto& r) { return r->m_pApplication == application; })) {
        return false;
    }
    if (const auto before = GetFront()) {
        ReleaseListener(*before->m_pApplication);
    }
    const auto run = std::make_shared<RunT>(RunT{application, std::move(ended), std::move(failed)});
    m_runs.push_back(run);
    ++m_uTurn;
    CountRevision();

    // The weak pointer does not keep a run alive that has ended before the message arrives.
    // BringToFront asks for the front run itself, which may be another one by then.
    OS::EventLoopC::Get().Post([this, weak = std::weak_ptr<RunT>(run)] {
        if (const auto posted = weak.lock()) {
            posted->m_bMayShow = true;
            BringToFront();
        }
    });

    // What was opened before the start moves to the stack. The controllers are pushed after the
    // dialogs and so lie above them, the last one on top.
    for (BaseDialogC* dialog : std::exchange(application->m_pChildren->m_openDialogs, {})) {
        Push(*run, {application, nullptr, dialog, false});
    }
    for (ControllerC* controller : std::exchange(application->m_pChildren->m_waiting, {})) {
        Push(*run, {application, controller, nullptr, false});
    }

    const HoldC hold(GetLives(*application));
    CloseUnlessDone(run, [&] {
        application->OnInitApplication();
        // OnInitApplication may have closed the application already, and then it must not run.
        if (!run->m_bClosing) {
            application->OnRunApplication();
        }
    });
    // From here on an empty stack makes Settle reopen something or end the application. Set
    // earlier, it would end an application that has not opened its first screen yet.
    run->m_bStarted = true;
    Settle();
    return true;
}

/// An application that fails before its first screen is up would stay in front, without a way out.
void StageC::CloseUnlessDone(const RunPtrT& run, const std::function<void()>& start)
{
    try {
        start();
    } catch (const std::exception& failure) {
        // The exchange marks the run as seen, so a failure that passes through two nested calls is
        // reported and closes the application only once. It is thrown on in either case.
        if (!std::exchange(run->m_bSeen, true)) {  // else somebody has begun to work with it
            if (run->m_failed) {
                run->m_failed(failure);
            }
            // Closing waits until the handler is over, because the failure still has to pass
            // through the code that is running now.
            RunAfterThisHandler([this, run] { CloseApplication(*run->m_pApplication, EC_KEY_QUIT); });
        }
        throw;
    }
}

// Serves a run that has just been allowed to show as well as one that lies in front again because
// the application above it has ended.
void StageC::BringToFront()
{
    const auto run = GetFront();
    if (run != nullptr && run->m_bMayShow && !run->m_bClosing) {
        CountRevision();
        const HoldC hold(GetLives(*run->m_pApplication));
        TellListener(*run->m_pApplication);
        Settle();
        // A dialog that was brought to the top meanwhile has waited.
        if (run->m_up && run->m_up->m_pController != nullptr && run->m_up->m_pController->m_pChildren->m_bUp) {
            ShowTopDialog(*run->m_up->m_pController, TurnT(run), false);
        }
    }
}

// Closes everything of one application from the top down, then takes its run away. True also when
// it is not running or is closing already; false only when ConfirmClose refuses.
bool StageC::CloseApplication(ApplicationC& application, int exitCode)
{
    const auto found = std::ranges::find_if(m_runs, [&](auto& run) { return run->m_pApplication == &application; });
    if (found == m_runs.end() || (*found)->m_bClosing) {
        return true;
    }
    const std::shared_ptr<RunT> run = *found;
    HoldForCaller(GetLives(application));
    const HoldC hold(GetLives(application));
    if (!application.ConfirmClose(exitCode)) {
        return false;
    }
    // ConfirmClose is foreign code and may have closed the application itself meanwhile.
    if (run->m_bClosing) {
        return true;
    }
    run->m_bClosing = true;
    while (!run->m_open.empty()) {
        CloseOnTop(*run, exitCode);
    }
    // Works on a copy, since closing calls handlers that may change the list. FindId then tells
    // whether the dialog still belongs to the application.
    for (const auto& [id, dialog] : std::vector(application.m_pChildren->m_dialogs)) {
        if (application.FindId(dialog) != -1) {
            ClosePageControllers(*dialog, exitCode);
        }
    }
    ReleaseListener(application);
    application.OnApplicationClosed(exitCode);
    // Erased only after OnApplicationClosed, so that the run can still be found from within that
    // handler.
    std::erase(m_runs, run);
    ++run->m_uTurn;
    ++m_uTurn;
    CountRevision();

    // The children go and m_ended is called only when nothing holds the application any more. The
    // lambdas keep the run itself alive until then.
    RunAfterThisHandler([run] {
        DestroyWhenFree(run->m_pApplication->m_pChildren->m_pLife, [run] {
            run->m_pApplication->DestroyChildren();
            if (run->m_ended) {
                run->m_ended();
            }
        });
    });
    BringToFront();  // the one underneath, as it was
    return true;
}

/// An application that stays with nothing open brings back what closed last, or ends.
void StageC::Reopen(const std::shared_ptr<RunT>& run)
{
    if (!run->m_closed.empty()) {
        // The copy is needed: Push erases the equal entry from m_closed, and a reference into that
        // list would change while the elements are being moved.
        Push(*run, OpenT(run->m_closed.back()));
        Settle();
    } else {
        const HoldC hold(GetLives(*run->m_pApplication));
        run->m_pApplication->Close(EC_KEY_QUIT);
    }
}

// Puts the child on the stack now or lets it wait for its parent. The result is true in each case,
// also when the application is closing and nothing is opened.
bool StageC::Open(AppBaseC& parent, ControllerC& child, bool run)
{
    const auto stack = FindRun(parent);
    if (stack != nullptr && stack->m_bClosing) {
        return true;
    }
    const auto* controller = dynamic_cast<const ControllerC*>(&parent);
    auto& waiting = parent.m_pChildren->m_waiting;
    // The controller inside a box is never open itself; its children cover the screen in front.
    const bool isInside =
        controller != nullptr && GetParentOf(parent) == nullptr && !controller->GetRunInTabbedDialog();
    // A running application opens its child at once, a controller only while it is active. With
    // run set, a controller that is open or sits inside a box will do too, unless it is closing.
    const bool isNow = stack != nullptr && (controller == nullptr || parent.m_pChildren->m_bActive ||
                                            (run && !controller->m_bClosing && (isInside || IsOpen(*controller))));
    if (!isNow) {
        // Erasing first keeps a child from waiting twice and makes the one asked for last the top
        // one.
        std::erase(waiting, &child);
        waiting.push_back(&child);
        return true;
    }
    std::erase(waiting, &child);
    if (stack->m_open.empty() || stack->m_open.back().m_pController != &child) {
        Push(*stack, {&parent, &child, nullptr, false});
        Settle();
    }
    return true;
}

// A dialog of an application is an entry of the stack in its own right. Those of a controller lie
// in its own list, the front one last, and share the single entry of the controller.
bool StageC::Open(AppBaseC& parent, BaseDialogC& dialog)
{
    if (dynamic_cast<const ApplicationC*>(&parent) != nullptr) {
        const auto run = FindRun(parent);
        if (run == nullptr) {
            parent.m_pChildren->m_openDialogs.push_back(&dialog);  // waits for the start
        } else if (!run->m_bClosing && (run->m_open.empty() || run->m_open.back().m_pDialog != &dialog)) {
            Push(*run, {&parent, nullptr, &dialog, false});
            Settle();
        }
        return true;
    }
    auto& open = parent.m_pChildren->m_openDialogs;
    if (!open.empty() && open.back() == &dialog && dialog.m_bShown) {
        return true;
    }
    std::erase(open, &dialog);
    open.push_back(&dialog);
    const auto run = FindRun(parent);
    auto* controller = dynamic_cast<ControllerC*>(&parent);
    // Otherwise the dialog just stays last in the list, where ShowTopDialog can find it later.
    if (run != nullptr && run == GetFront() && controller != nullptr && parent.m_pChildren->m_bActive) {
        ++m_uTurn;
        ShowTopDialog(*controller, TurnT(run), false);
    }
    return true;
}

void StageC::Push(RunT& run, const OpenT& open)
{
    // One that is open below comes to the top with all that lies on it.
    std::vector<OpenT> moved;
    // The entries are collected from bottom to top and so keep their order. With A, B, C, D on the
    // stack and C a child of B, pushing B gives A, D, B, C: the child C is on top, not B.
    std::erase_if(run.m_open, [&](const OpenT& other) {
        const bool isMoved = open.m_pController != nullptr ? other.m_pController == open.m_pController ||
                                                                 IsWithin(other.m_pParent, *open.m_pController)
                                                           : other.m_pDialog == open.m_pDialog;
        if (isMoved) {
            moved.push_back(other);
        }
        return isMoved;
    });
    if (!run.m_open.empty() && run.m_open.back().m_pController != nullptr && !run.m_up) {
        run.m_open.back().m_pController->m_pChildren->m_bActive = false;
    }
    if (moved.empty()) {
        // A controller may be opened again after it has closed. If m_bClosed stayed true,
        // CloseQuietly would leave out OnControllerClosed the next time.
        if (ControllerC* controller = open.m_pController) {
            controller->m_pParent = open.m_pParent;
            controller->m_bClosed = false;
            controller->m_bActivated = false;
        }
        run.m_open.push_back(open);
    } else {
        run.m_open.insert(run.m_open.end(), moved.begin(), moved.end());
    }
    std::erase(run.m_closed, open);
    // Both counters move, so that whoever compares turns around a handler notices that another
    // screen lies on top.
    ++run.m_uTurn;
    ++m_uTurn;
    run.m_bSkipRefresh = false;
}

// Brings the screen in line with the stack of the front run. It may be called at any time: if the
// top is up already, is closing or must not show yet, nothing happens.
void StageC::Settle()
{
    const std::shared_ptr<RunT> run = GetFront();
    if (run == nullptr || !run->m_bMayShow || run->m_bClosing) {
        return;
    }
    auto& guards = run->m_pApplication->m_pChildren->m_guards;
    // One guard at a time is laid on top. While it lies there no other follows; the second of two
    // is pushed by a later Settle, when the first has gone.
    if (!guards.empty() && (run->m_open.empty() || !run->m_open.back().m_bGuard)) {
        ControllerC* guard = guards.front();
        guards.erase(guards.begin());
        Push(*run, {run->m_pApplication, guard, nullptr, true});
    }
    if (run->m_open.empty()) {
        // While a parent is being told that something closed, an empty stack is left alone, as its
        // handler may still open the next screen.
        if (run->m_bStarted && run->m_pTold == nullptr) {
            Reopen(run);
        }
        return;
    }
    // A copy, because Hide calls handlers that can change the stack.
    const OpenT top = run->m_open.back();
    const bool isClosing = top.m_pController != nullptr ? top.m_pController->m_bClosing : top.m_pDialog->m_bClosing;
    // The third case is a controller that is just hearing of the closing of its child. It comes up
    // after its handler, if that has opened nothing else.
    if (isClosing || (run->m_up && *run->m_up == top) ||
        (top.m_pController != nullptr && top.m_pController == run->m_pTold)) {
        return;
    }
    Hide(*run);
    if (run->m_open.empty() || !(run->m_open.back() == top)) {
        Settle();  // a handler has changed it
        return;
    }
    // Set before ComeUp, so that a Settle called by one of its handlers finds this screen up
    // already and does not start it a second time.
    run->m_up = top;
    CountRevision();
    CloseUnlessDone(run, [&] { ComeUp(run, top); });
    // From now on a failure no longer closes the application by way of CloseUnlessDone.
    run->m_bSeen = true;
}

}  // namespace GUI
