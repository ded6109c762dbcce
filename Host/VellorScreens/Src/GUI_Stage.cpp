#include "GUI_Stage.h"

#include "API_Log.h"
#include "GUI_ActivateListener.h"
#include "GUI_Application.h"
#include "GUI_Ctrl.h"
#include "GUI_CtrlList.h"
#include "GUI_GController.h"
#include "GUI_GModel.h"
#include "GUI_TabbedController.h"
#include "GUI_TabbedDialog.h"
#include "GUI_TabbedPage.h"
#include "OBS_Observer.h"
#include "OS_EventLoop.h"
#include "UTL_UtilitySettings.h"

#include <algorithm>
#include <optional>

namespace GUI {

/// One running application.
struct StageC::RunT {
    ApplicationC* m_pApplication;
    std::function<void()> m_ended;
    std::vector<OpenT> m_open = {};  ///< the one on top last
    std::optional<OpenT> m_up = {};  ///< what has come up, or is about to
    OpenT m_lastClosed = {};         ///< of the application's own children
    const AppBaseC* m_pTold = nullptr;
    ControllerC* m_pActive = nullptr;
    unsigned m_uTurn = 0;  ///< counts openings and closings
    bool m_bMayShow = false;
    bool m_bStarted = false;
    bool m_bClosing = false;
    bool m_bSkipRefresh = false;
};

/// Tells whether a handler has closed the screen that is coming up, or put something on it: the rest is left out then.
struct StageC::TurnT {
    explicit TurnT(const std::shared_ptr<RunT>& run) : m_pRun(run), m_uTurn(run->m_uTurn) {}
    bool HasChanged() const { return m_pRun->m_uTurn != m_uTurn; }

    std::shared_ptr<RunT> m_pRun;
    unsigned m_uTurn;
};

namespace {

template <class T>
struct RestoreC {
    RestoreC(T& variable, T value) : m_variable(variable), m_before(std::exchange(variable, value)) {}
    ~RestoreC() { m_variable = m_before; }
    T& m_variable;
    T m_before;
};

/// Whoever closes a screen may be its own observer or timer, of which nobody here knows.
void HoldForCaller(const LivesT& lives)
{
    if (lives.front()->m_iHolds == 0) {
        RunAfterThisHandler([hold = std::make_shared<HoldC>(lives)] {});
    }
}

AppBaseC* GetParent(const AppBaseC& object)
{
    const auto* controller = dynamic_cast<const ControllerC*>(&object);
    return controller != nullptr ? controller->GetParent() : nullptr;
}

/// The dialog that holds a box or line which is a controller as well.
const BaseDialogC* GetHolderDialog(const AppBaseC& object)
{
    const auto* ctrl = dynamic_cast<const CtrlC*>(&object);
    return ctrl != nullptr && ctrl->GetCtrlHolder() != nullptr ? ctrl->GetCtrlHolder()->GetHolderDialog() : nullptr;
}

/// The parent, or the controller on whose dialog a box or line stands.
const AppBaseC* GetOuter(const AppBaseC& object)
{
    if (const BaseDialogC* dialog = GetHolderDialog(object)) {
        const auto owners = StageC::GetOwners(*dialog);
        return owners.empty() ? nullptr : owners.front();
    }
    return GetParent(object);
}

bool IsWithin(const AppBaseC* object, const AppBaseC& outer)
{
    while (object != nullptr && object != &outer) {
        object = GetOuter(*object);
    }
    return object != nullptr;
}

}  // namespace

StageC& StageC::Get()
{
    static auto& stage = *new StageC;
    return stage;
}

StageC::StageC()
{
    // New units: what is on the screen is written anew.
    static OBS::ObserverC observer([this](int, int) {
        CountRevision();
        if (ControllerC* controller = GetActiveController()) {
            const HoldC hold(GetLives(*controller));
            controller->OnUpdate();
        }
    });
    observer.Attach(UTL::UtilitySettingsC::Get().GetSubject());
}

// Who is who.

StageC::RunPtrT StageC::GetFront() const
{
    return m_runs.empty() ? nullptr : m_runs.back();
}

StageC::RunPtrT StageC::FindRun(const AppBaseC& object) const
{
    const AppBaseC* outermost = &object;
    while (const AppBaseC* outer = GetOuter(*outermost)) {
        outermost = outer;
    }
    const auto* controller = dynamic_cast<const ControllerC*>(outermost);
    const AppBaseC* application = controller != nullptr ? controller->GetApplication() : outermost;
    const auto isIt = [&](const auto& run) { return run->m_pApplication == application; };
    const auto found = std::ranges::find_if(m_runs, isIt);
    return found != m_runs.end() ? *found : controller != nullptr ? GetFront() : nullptr;
}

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
    if (m_runs.empty() || m_runs.back()->m_open.empty() || !m_runs.back()->m_bMayShow) {
        return nullptr;
    }
    const OpenT& top = m_runs.back()->m_open.back();
    return top.m_pController != nullptr ? GetTopDialog(*top.m_pController) : top.m_pDialog;
}

bool StageC::IsOpen(const ControllerC& controller) const
{
    if (const TabbedDialogC* tabbed = controller.m_pTabbedDialog) {
        return tabbed->m_bOpen;
    }
    return FindRunOf(controller) != nullptr;
}

bool StageC::IsInFront(const ApplicationC& application) const
{
    return GetApplication() == &application && m_runs.back()->m_bMayShow;
}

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
            return run->m_lastClosed.m_pController;
        }
    }
    return nullptr;
}

BaseDialogC* StageC::GetTopDialog(const AppBaseC& parent) const
{
    const AppBaseC::ChildrenT& children = *parent.m_pChildren;
    if (const auto* application = dynamic_cast<const ApplicationC*>(&parent)) {
        const auto run = FindRun(*application);
        for (size_t i = run != nullptr ? run->m_open.size() : 0; i > 0; --i) {
            if (run->m_open[i - 1].m_pDialog != nullptr) {
                return run->m_open[i - 1].m_pDialog;
            }
        }
        return run != nullptr && run->m_open.empty() ? run->m_lastClosed.m_pDialog : nullptr;
    }
    if (!children.m_openDialogs.empty()) {
        return children.m_openDialogs.back();
    }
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
    const BaseDialogC* dialog = GetHolderDialog(object);
    if (dialog == nullptr && controller != nullptr) {
        dialog = controller->m_pTabbedDialog;
    }
    if (dialog != nullptr) {
        further = GetLives(*dialog);
    } else if (const AppBaseC* outer = GetParent(object)) {
        further = GetLives(*outer);
    } else if (controller != nullptr && controller->m_pApplication != nullptr) {
        further = GetLives(*controller->m_pApplication);
    }
    lives.insert(lives.end(), further.begin(), further.end());
    return lives;
}

// Applications.

bool StageC::Run(ApplicationC* application, std::function<void()> ended)
{
    if (application == nullptr ||
        std::ranges::any_of(m_runs, [=](auto& r) { return r->m_pApplication == application; })) {
        return false;
    }
    if (const auto before = GetFront()) {
        ReleaseListener(*before->m_pApplication);
    }
    const auto run = std::make_shared<RunT>(RunT{application, std::move(ended)});
    m_runs.push_back(run);
    ++m_uTurn;
    CountRevision();

    OS::EventLoopC::Get().Post([this, weak = std::weak_ptr<RunT>(run)] {
        if (const auto posted = weak.lock()) {
            posted->m_bMayShow = true;
            BringToFront();
        }
    });

    for (BaseDialogC* dialog : std::exchange(application->m_pChildren->m_openDialogs, {})) {
        Push(*run, {application, nullptr, dialog, false});
    }
    for (ControllerC* controller : std::exchange(application->m_pChildren->m_waiting, {})) {
        Push(*run, {application, controller, nullptr, false});
    }

    const HoldC hold(GetLives(*application));
    application->OnInitApplication();
    if (!run->m_bClosing) {
        application->OnRunApplication();
    }
    run->m_bStarted = true;
    Settle();
    return true;
}

void StageC::BringToFront()
{
    const auto run = GetFront();
    if (run != nullptr && run->m_bMayShow && !run->m_bClosing) {
        CountRevision();
        const HoldC hold(GetLives(*run->m_pApplication));
        TellListener(*run->m_pApplication);
        Settle();
    }
}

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
    if (run->m_bClosing) {
        return true;
    }
    run->m_bClosing = true;
    while (!run->m_open.empty()) {
        CloseOnTop(*run, exitCode);
    }
    ReleaseListener(application);
    application.OnApplicationClosed(exitCode);
    std::erase(m_runs, run);
    ++run->m_uTurn;
    ++m_uTurn;
    CountRevision();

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
    const OpenT last = std::exchange(run->m_lastClosed, OpenT());
    if (last.m_pController != nullptr || last.m_pDialog != nullptr) {
        Push(*run, last);
        Settle();
    } else {
        const HoldC hold(GetLives(*run->m_pApplication));
        run->m_pApplication->Close(EC_KEY_QUIT);
    }
}

// Opening.

bool StageC::Open(AppBaseC& parent, ControllerC& child, bool run)
{
    const auto stack = FindRun(parent);
    if (stack != nullptr && stack->m_bClosing) {
        return true;
    }
    const auto* controller = dynamic_cast<const ControllerC*>(&parent);
    auto& waiting = parent.m_pChildren->m_waiting;
    // The controller inside a box is never open itself; its children cover the screen in front.
    const bool isInside = controller != nullptr && GetParent(parent) == nullptr && !controller->GetRunInTabbedDialog();
    const bool isNow = stack != nullptr && (controller == nullptr || parent.m_pChildren->m_bActive ||
                                            (run && (isInside || IsOpen(*controller))));
    if (!isNow) {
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
    BaseDialogC* covered = open.empty() ? nullptr : open.back();
    std::erase(open, &dialog);
    open.push_back(&dialog);
    const auto run = FindRun(parent);
    if (run != nullptr && parent.m_pChildren->m_bActive) {
        const HoldC hold(GetLives(dialog));
        const TurnT turn(run);
        if (covered != nullptr) {
            HideDialog(*covered);
        }
        ++m_uTurn;
        if (ShowDialog(dialog, turn, false)) {
            FinishShowing(dialog);
        }
    }
    return true;
}

void StageC::Push(RunT& run, const OpenT& open)
{
    // One that is open below comes to the top with all that lies on it.
    std::vector<OpenT> moved;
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
        if (ControllerC* controller = open.m_pController) {
            controller->m_pParent = open.m_pParent;
            controller->m_bClosed = false;
            controller->m_bActivated = false;
        }
        run.m_open.push_back(open);
    } else {
        run.m_open.insert(run.m_open.end(), moved.begin(), moved.end());
    }
    ++run.m_uTurn;
    ++m_uTurn;
    run.m_bSkipRefresh = false;
}

void StageC::Settle()
{
    const std::shared_ptr<RunT> run = GetFront();
    if (run == nullptr || !run->m_bMayShow || run->m_bClosing) {
        return;
    }
    auto& guards = run->m_pApplication->m_pChildren->m_guards;
    if (!guards.empty() && (run->m_open.empty() || !run->m_open.back().m_bGuard)) {
        ControllerC* guard = guards.front();
        guards.erase(guards.begin());
        Push(*run, {run->m_pApplication, guard, nullptr, true});
    }
    if (run->m_open.empty()) {
        if (run->m_bStarted && run->m_pTold == nullptr) {
            Reopen(run);
        }
        return;
    }
    const OpenT top = run->m_open.back();
    if ((run->m_up && *run->m_up == top) || (top.m_pController != nullptr && top.m_pController == run->m_pTold)) {
        return;
    }
    Hide(*run);
    if (run->m_open.empty() || !(run->m_open.back() == top)) {
        Settle();  // a handler has changed it
        return;
    }
    run->m_up = top;
    CountRevision();
    ComeUp(run, top);
}

void StageC::ComeUp(const std::shared_ptr<RunT>& run, const OpenT& open)
{
    const TurnT turn(run);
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
    if (!turn.HasChanged()) {
        TellListener(controller);
    }
}

bool StageC::BringUp(ControllerC& controller, const TurnT& turn, bool skipRefresh)
{
    AppBaseC::ChildrenT& children = *controller.m_pChildren;
    RunT& run = *turn.m_pRun;
    while (!children.m_guards.empty() || !controller.m_bInitialised) {
        if (!children.m_guards.empty()) {
            ControllerC* guard = children.m_guards.front();
            children.m_guards.erase(children.m_guards.begin());
            Push(run, {&controller, guard, nullptr, true});
            Settle();
            return false;
        }
        controller.Init();
        if (turn.HasChanged()) {
            return false;
        }
    }

    children.m_bActive = true;
    if (!controller.GetRunInTabbedDialog()) {
        run.m_pActive = &controller;
    }
    controller.m_bClosed = false;
    const bool isReturning = std::exchange(controller.m_bActivated, true) && !controller.GetRunInTabbedDialog();
    const RestoreC<bool> returning(controller.m_bReturning, isReturning);
    controller.SetConfigKey();
    if (turn.HasChanged()) {
        return false;
    }
    controller.OnControllerActivated();
    if (turn.HasChanged()) {
        return false;
    }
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
    if (children.m_openDialogs.empty()) {
        children.m_openDialogs.push_back(dialog);
    }
    return ShowDialog(*dialog, turn, skipRefresh);
}

bool StageC::ShowDialog(BaseDialogC& dialog, const TurnT& turn, bool skipRefresh)
{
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
    dialog.m_bShown = true;
    dialog.m_bOpen = true;
    CountRevision();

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
        if (turn.HasChanged() || !dialog.m_bShown) {
            return !turn.HasChanged();
        }
    }
    auto* tabbed = dynamic_cast<TabbedDialogC*>(&dialog);
    return tabbed == nullptr || ShowPage(*tabbed, turn, skipRefresh);
}

bool StageC::ShowPage(TabbedDialogC& dialog, const TurnT& turn, bool skipRefresh)
{
    const int index = dialog.m_iActivePage;
    const TabbedDialogC::PageT* page = dialog.FindPageAt(index);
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
    controller.m_pParent = dialog.m_pOwner;
    if (!BringUp(controller, turn, skipRefresh)) {
        return false;
    }
    if (dialog.m_bShown && dialog.m_iActivePage == index) {
        controller.m_bPageActivated = true;
        controller.OnPageActivated();
    }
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
    if (BaseDialogC* page = GetPageDialog(*tabbed, tabbed->m_iActivePage)) {
        FinishShowing(*page);
    }
    if (tabbed->m_bShown && !tabbed->m_bTabTold && tabbed->GetPageCount() > 0) {
        TellTabChange(*tabbed, tabbed->m_iActivePage, -1);
    }
}

// Hiding.

void StageC::Hide(RunT& run)
{
    if (!run.m_up) {
        return;
    }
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
    if (BaseDialogC* dialog = GetTopDialog(controller)) {
        HideDialog(*dialog);
    }
}

void StageC::HideDialog(BaseDialogC& dialog)
{
    if (!std::exchange(dialog.m_bShown, false)) {
        return;
    }
    const HoldC hold(GetLives(dialog));
    dialog.m_pCtrlList->HideMaps();
    if (auto* tabbed = dynamic_cast<TabbedDialogC*>(&dialog)) {
        HidePage(*tabbed, tabbed->m_iActivePage);
    }
}

void StageC::HidePage(TabbedDialogC& dialog, int index)
{
    const TabbedDialogC::PageT* page = dialog.FindPageAt(index);
    if (page == nullptr) {
        return;
    }
    if (page->m_pController == nullptr) {
        HideDialog(*page->m_pDialog);
        return;
    }
    ControllerC& controller = *page->m_pController;
    const HoldC hold(GetLives(controller));
    HideDialogs(controller);
    if (std::exchange(controller.m_bPageActivated, false)) {
        controller.OnPageDeactivated();
    }
}

// Closing.

bool StageC::Close(ControllerC& controller, int exitCode, bool ask)
{
    HoldForCaller(GetLives(controller));
    const HoldC hold(GetLives(controller));
    const auto isRefused = [&] {
        return ask && !controller.ConfirmClose(exitCode == EC_KEY_ESC || exitCode == EC_KEY_QUIT);
    };
    if (controller.m_bClosing) {
        return true;
    }
    if (const TabbedDialogC* tabbed = controller.m_pTabbedDialog) {
        if (isRefused()) {
            return false;
        }
        if (tabbed->m_pOwner != nullptr && tabbed->m_bOpen) {
            tabbed->m_pOwner->OnActiveControllerClosed(-1, exitCode);
        }
        return true;
    }
    if (FindRunOf(controller) == nullptr) {
        // Never opened, or closed already.
        const bool waits = controller.m_pParent != nullptr &&
                           std::erase(controller.m_pParent->m_pChildren->m_waiting, &controller) > 0;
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
    const auto run = FindRunOf(controller);
    if (run == nullptr || controller.m_bClosing) {
        return true;
    }
    const OpenT closed = *std::ranges::find(run->m_open, &controller, &OpenT::m_pController);
    CloseQuietly(*run, controller, exitCode);
    TellParent(*run, closed, exitCode);
    Settle();
    return true;
}

void StageC::CloseQuietly(RunT& run, ControllerC& controller, int exitCode)
{
    const HoldC hold(GetLives(controller));
    controller.m_bClosing = true;
    controller.m_pChildren->m_waiting.clear();
    for (;;) {
        const auto child = std::ranges::find_if(run.m_open.rbegin(), run.m_open.rend(), [&](const OpenT& open) {
            return IsWithin(open.m_pParent, controller);
        });
        if (child == run.m_open.rend()) {
            break;
        }
        CloseQuietly(run, *child->m_pController, exitCode);
    }
    if (run.m_up && run.m_up->m_pController == &controller) {
        Hide(run);
    }
    CloseDialogs(controller, exitCode);
    controller.OnControllerClosed(exitCode);

    std::erase_if(run.m_open, [&](const OpenT& open) { return open.m_pController == &controller; });
    controller.m_pChildren->m_bActive = false;
    controller.m_bClosing = false;
    controller.m_bClosed = true;
    TakeOff(run);
}

/// Something has left the stack: what it covered is active again, and comes up later.
void StageC::TakeOff(RunT& run)
{
    ++run.m_uTurn;
    ++m_uTurn;
    CountRevision();
    run.m_pActive = run.m_open.empty() ? nullptr : run.m_open.back().m_pController;
    if (run.m_pActive != nullptr && run.m_pActive->m_bActivated) {
        run.m_pActive->m_pChildren->m_bActive = true;
    }
}

void StageC::CloseDialogs(ControllerC& controller, int exitCode)
{
    auto& open = controller.m_pChildren->m_openDialogs;
    while (!open.empty()) {
        BaseDialogC* dialog = open.back();
        open.pop_back();
        CloseQuietly(*dialog, exitCode);
    }
    for (const auto& [id, dialog] : std::vector(controller.m_pChildren->m_dialogs)) {
        if (auto* tabbed = dynamic_cast<TabbedDialogC*>(dialog)) {
            for (int index = 0; index < tabbed->GetPageCount(); ++index) {
                ClosePageController(*tabbed, index, exitCode);
            }
        }
    }
}

void StageC::CloseQuietly(BaseDialogC& dialog, int exitCode)
{
    const HoldC hold(GetLives(dialog));
    HideDialog(dialog);
    dialog.m_pCtrlList->LoseFocus();
    if (!std::exchange(dialog.m_bOpen, false)) {
        return;
    }
    dialog.OnDialogClosed(exitCode);
    if (auto* tabbed = dynamic_cast<TabbedDialogC*>(&dialog)) {
        for (int index = 0; index < tabbed->GetPageCount(); ++index) {
            if (const auto& page = tabbed->FindPageAt(index)->m_pDialog) {
                CloseQuietly(*page, exitCode);
            }
        }
    }
}

void StageC::ClosePageController(TabbedDialogC& dialog, int index, int exitCode)
{
    ControllerC* controller = dialog.FindPageAt(index)->m_pController.get();
    if (controller == nullptr || !controller->m_bInitialised || controller->m_bClosed) {
        return;
    }
    const HoldC hold(GetLives(*controller));
    CloseDialogs(*controller, exitCode);
    controller->m_bClosed = true;
    controller->m_pChildren->m_bActive = false;
    controller->OnControllerClosed(exitCode);
}

void StageC::TellParent(RunT& run, const OpenT& closed, int exitCode)
{
    AppBaseC& parent = *closed.m_pParent;
    const HoldC hold(GetLives(parent));
    if (closed.m_bGuard) {
        ControllerC* guard = closed.m_pController;
        DestroyWhenFree(guard->m_pChildren->m_pLife, [guard] { delete guard; });
        if (exitCode != EC_KEY_CONT) {
            CloseOwner(parent, exitCode);
        }
        return;
    }
    if (&parent == run.m_pApplication) {
        run.m_lastClosed = closed;
    }
    const unsigned turn = run.m_uTurn;
    {
        const RestoreC<const AppBaseC*> told(run.m_pTold, &parent);
        parent.OnActiveControllerClosed(parent.FindId(closed.m_pController), exitCode);
    }
    const auto* controller = dynamic_cast<const ControllerC*>(&parent);
    if (run.m_uTurn == turn && controller != nullptr && GetParent(parent) == nullptr) {
        run.m_bSkipRefresh = true;  // it would undo the choice that the box has just taken over
    }
}

void StageC::CloseOwner(AppBaseC& owner, int exitCode)
{
    if (auto* controller = dynamic_cast<ControllerC*>(&owner)) {
        controller->Close(exitCode);
    } else if (auto* application = dynamic_cast<ApplicationC*>(&owner)) {
        application->Close(exitCode);
    }
}

void StageC::CloseOnTop(RunT& run, int exitCode)
{
    const OpenT top = run.m_open.back();
    if (top.m_pController != nullptr) {
        CloseQuietly(run, *top.m_pController, exitCode);
        if (top.m_bGuard) {
            DestroyWhenFree(top.m_pController->m_pChildren->m_pLife, [guard = top.m_pController] { delete guard; });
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
    if (byKey && controller != nullptr && (open.size() <= 1 || exitCode == EC_KEY_QUIT) &&
        !controller->ConfirmClose(true)) {
        return false;
    }
    if (!dialog.m_bOpen || run == nullptr) {
        return true;
    }

    if (controller != nullptr) {
        CloseQuietly(dialog, exitCode);
        std::erase(open, &dialog);
    } else {
        const OpenT closed{&owner, nullptr, &dialog, false};
        if (run->m_up && *run->m_up == closed) {
            Hide(*run);
        }
        CloseQuietly(dialog, exitCode);
        std::erase(run->m_open, closed);
        TakeOff(*run);
        run->m_lastClosed = closed;
    }
    ++m_uTurn;
    const TurnT turn(run);
    {
        const RestoreC<const AppBaseC*> told(run->m_pTold, &owner);
        owner.OnActiveDialogClosed(owner.FindId(&dialog), exitCode);
    }
    if (turn.HasChanged()) {
        Settle();  // the handler has opened a screen or closed this one
    } else if (controller == nullptr) {
        if (run->m_open.empty() || exitCode == EC_KEY_QUIT) {
            CloseOwner(owner, exitCode);
        }
        Settle();
    } else if (open.empty() || exitCode == EC_KEY_QUIT) {
        CloseOwner(owner, exitCode);
    } else {
        ShowUncovered(*controller, turn);
    }
    return true;
}

/// The dialog that lay under the closed one.
void StageC::ShowUncovered(ControllerC& controller, const TurnT& turn)
{
    BaseDialogC* dialog = GetTopDialog(controller);
    if (dialog == nullptr || dialog->m_bShown || !controller.m_pChildren->m_bActive) {
        return;
    }
    const RestoreC<bool> returning(controller.m_bReturning, true);
    if (ShowDialog(*dialog, turn, false)) {
        FinishShowing(*dialog);
    }
}

void StageC::CloseForRemoval(ControllerC& controller)
{
    if (controller.m_pParent != nullptr) {
        std::erase(controller.m_pParent->m_pChildren->m_waiting, &controller);
    }
    if (const auto run = FindRunOf(controller)) {
        CloseQuietly(*run, controller, EC_KEY_ESC);
    }
    for (const auto& run : m_runs) {
        if (run->m_lastClosed.m_pController == &controller) {
            run->m_lastClosed = OpenT();
        }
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
    const bool wasShown = dialog.m_bShown;
    if (run != nullptr) {
        std::erase_if(run->m_open, [&](const OpenT& open) { return open.m_pDialog == &dialog; });
        if (run->m_up && run->m_up->m_pDialog == &dialog) {
            run->m_up.reset();
        }
    }
    CloseQuietly(dialog, EC_KEY_ESC);
    std::erase(owner.m_pChildren->m_openDialogs, &dialog);
    auto* controller = dynamic_cast<ControllerC*>(&owner);
    if (wasShown && run != nullptr && controller != nullptr && !owner.m_pChildren->m_openDialogs.empty()) {
        ShowUncovered(*controller, TurnT(run));
    }
}

void StageC::Forget(const ControllerC& controller)
{
    if (controller.m_pParent != nullptr) {
        std::erase(controller.m_pParent->m_pChildren->m_waiting, &controller);
    }
    for (const auto& run : m_runs) {
        const auto isGone = [&](const OpenT& open) {
            return open.m_pController == &controller || open.m_pParent == &controller;
        };
        const bool wasOpen = std::erase_if(run->m_open, isGone) > 0;
        if (run->m_up && isGone(*run->m_up)) {
            run->m_up.reset();
        }
        if (isGone(run->m_lastClosed)) {
            run->m_lastClosed = OpenT();
        }
        if (wasOpen) {
            TakeOff(*run);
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
    for (const auto& run : m_runs) {
        std::erase_if(run->m_open, [&](const OpenT& open) { return open.m_pDialog == &dialog; });
        if (run->m_up && run->m_up->m_pDialog == &dialog) {
            run->m_up.reset();
        }
        if (run->m_lastClosed.m_pDialog == &dialog) {
            run->m_lastClosed = OpenT();
        }
    }
}

void StageC::TellListener(AppBaseC& owner)
{
    AppBaseC::ChildrenT& children = *owner.m_pChildren;
    if (children.m_pListener != nullptr && !std::exchange(children.m_bListenerTold, true)) {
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

// Pages.

bool StageC::ChangePage(TabbedDialogC& dialog, int index, bool byUser)
{
    const int left = dialog.m_iActivePage;
    if (dialog.FindPageAt(index) == nullptr || index == left) {
        return false;
    }
    const HoldC hold(GetLives(dialog));
    auto* controller = dynamic_cast<TabbedControllerC*>(dialog.m_pOwner);
    if (byUser && (!dialog.CanChangeTab(index, left) ||
                   (controller != nullptr && !controller->CanChangeTab(index, left)) || dialog.m_iActivePage != left)) {
        return false;
    }
    CountRevision();
    const auto run = dialog.m_pOwner != nullptr ? FindRun(*dialog.m_pOwner) : nullptr;
    if (!dialog.m_bShown || run == nullptr) {
        dialog.m_iActivePage = index;
        return true;
    }
    HidePage(dialog, left);
    dialog.m_iActivePage = index;
    ++m_uTurn;
    const TurnT turn(run);
    if (!ShowPage(dialog, turn, false) || dialog.m_iActivePage != index || !dialog.m_bShown) {
        return true;
    }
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
    dialog.m_bTabTold = true;
    dialog.OnTabChange(entered, left);
    if (auto* controller = dynamic_cast<TabbedControllerC*>(dialog.m_pOwner)) {
        controller->OnTabChange(entered, left);
    }
}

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

void StageC::ClosePage(TabbedDialogC& dialog, int index)
{
    const HoldC hold(GetLives(dialog));
    HidePage(dialog, index);
    ClosePageController(dialog, index, EC_KEY_ESC);
    if (const auto& page = dialog.FindPageAt(index)->m_pDialog) {
        CloseQuietly(*page, EC_KEY_ESC);
    }
}

// Events.

void StageC::StoreItem(const BaseDialogC& dialog, const CtrlC& ctrl)
{
    for (AppBaseC* owner : GetOwners(dialog)) {
        auto* controller = dynamic_cast<GControllerC*>(owner);
        GModelC* items = controller != nullptr && controller->m_pUserEventHandler ? controller->GetItems() : nullptr;
        if (items != nullptr && items->HasItem(ctrl.GetId())) {
            ctrl.StoreItem(*items, ctrl.GetId());
            return;
        }
    }
}

void StageC::TellControllers(const BaseDialogC& dialog, int event, int ctrlId)
{
    for (AppBaseC* owner : GetOwners(dialog)) {
        if (auto* controller = dynamic_cast<ControllerC*>(owner)) {
            controller->OnUserEvent(event, ctrlId);
        }
    }
}

void StageC::CollectKeyOwners(BaseDialogC* dialog, std::vector<FunctionKeyEventI*>& owners) const
{
    if (dialog == nullptr) {
        return;
    }
    if (auto* tabbed = dynamic_cast<TabbedDialogC*>(dialog)) {
        CollectKeyOwners(GetPageDialog(*tabbed, tabbed->m_iActivePage), owners);
        if (ControllerC* page = tabbed->GetPageController(tabbed->m_iActivePage)) {
            owners.push_back(page);
        }
    }
    if (auto* keys = dynamic_cast<FunctionKeyEventI*>(dialog)) {
        owners.push_back(keys);
    }
}

std::vector<FunctionKeyEventI*> StageC::GetKeyOwners() const
{
    std::vector<FunctionKeyEventI*> owners;
    const auto run = GetFront();
    if (run == nullptr || !run->m_bMayShow) {
        return owners;
    }
    CollectKeyOwners(GetFrontDialog(), owners);
    AppBaseC* outer = run->m_open.empty() ? nullptr : run->m_open.back().m_pController;
    for (; outer != nullptr && outer != run->m_pApplication; outer = GetParent(*outer)) {
        owners.push_back(dynamic_cast<FunctionKeyEventI*>(outer));
    }
    owners.push_back(run->m_pApplication);
    return owners;
}

void StageC::PassKeyOn(const FunctionKeyI& handler, int index)
{
    const auto owners = GetKeyOwners();
    const auto found = std::ranges::find_if(owners, [&](const FunctionKeyI* owner) { return owner == &handler; });
    // A handler that is no owner itself stands for the one whose key it serves.
    const size_t place = found != owners.end() ? found - owners.begin() : m_uKeyOwner;
    if (place >= owners.size()) {
        return;
    }
    const KeyC* key = owners[place]->GetKey(index);
    if (key == nullptr || !key->Label.IsEmpty()) {
        DispatchKey(index, place + 1);
    }
}

void StageC::DispatchKey(int index, size_t firstOwner)
{
    const auto owners = GetKeyOwners();
    size_t place = firstOwner;
    while (place < owners.size() && owners[place]->GetKey(index) == nullptr) {
        ++place;
    }
    // Without a key the innermost handler is tried all the same: some keys work unlabelled.
    place = place < owners.size() ? place : firstOwner;
    if (place >= owners.size()) {
        return;
    }
    const KeyC* key = owners[place]->GetKey(index);
    if (key != nullptr && (!key->Shown || !key->Enabled)) {
        return;
    }
    FunctionKeyI& handler = key != nullptr ? *key->Handler : *owners[place];

    const RestoreC<size_t> keyOwner(m_uKeyOwner, place);
    const BaseDialogC* dialog = GetFrontDialog();
    const BaseDialogC* page = dialog;
    while (const auto* tabbed = dynamic_cast<const TabbedDialogC*>(page)) {
        page = GetPageDialog(*tabbed, tabbed->m_iActivePage);
    }
    const AppBaseC* controller = GetActiveController();
    const HoldC hold(page != nullptr         ? GetLives(*page)
                     : dialog != nullptr     ? GetLives(*dialog)
                     : controller != nullptr ? GetLives(*controller)
                                             : GetLives(*GetApplication()));
    try {
        CallKeyHandler(handler, index);
    } catch (const std::exception& exception) {
        constexpr int failure = 6;
        API::Log(nullptr, failure, "Exception in the handler of function key %d: %s", index + 1, exception.what());
    }
}

}  // namespace GUI
