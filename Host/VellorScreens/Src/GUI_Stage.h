#pragma once

#include "GUI_AppBase.h"
#include "GUI_FunctionKey.h"
#include "GUI_Life.h"

#include <functional>
#include <memory>
#include <vector>

namespace GUI {

class ApplicationC;
class ControllerC;
class CtrlC;
class FunctionKeyEventI;
class TabbedDialogC;

/// The children of an application or controller.
struct AppBaseC::ChildrenT {
    struct ControllerT {
        int m_iId;
        ControllerC* m_pController;
    };
    struct DialogT {
        int m_iId;
        BaseDialogC* m_pDialog;
    };

    std::vector<ControllerT> m_controllers;
    std::vector<DialogT> m_dialogs;
    std::vector<ControllerC*> m_guards;       ///< that have not run yet
    std::vector<ControllerC*> m_waiting;      ///< come up with this object, the last one on top
    std::vector<BaseDialogC*> m_openDialogs;  ///< of a controller, the one in front last
    std::shared_ptr<ActivateListenerI> m_pListener;
    bool m_bListenerTold = false;
    bool m_bActive = false;
    bool m_bUp = false;  ///< has come up whole, its dialog included
    std::shared_ptr<LifeT> m_pLife = std::make_shared<LifeT>();
};

/// What is open, and the order in which screens hear of their opening and closing.
///
/// Each running application has one stack of its dialogs, its controllers and their children, each on what it covers.
/// After every opening and closing, Settle lets come up what lies on top.
///
/// Three sequences, which GUI_StackScenariosTest.cpp plays with what can come between:
///
/// 1. A screen opens another. Open puts it on the stack (Push). Settle hides what was up and lets the new one come up
///    (ComeUp): its guards, Init, OnControllerActivated, then its dialog from Init to RefreshControls. When one of
///    these handlers opens or closes something, the turn has changed (TurnT) and the rest is left out: what lies on top
///    now has come up meanwhile.
/// 2. A screen closes in the handler of its own key. Close holds it and all that it belongs to (HoldC), closes its
///    children and dialogs, takes it off the stack and tells the parent. Only then does Settle show what it covered,
///    unless the parent has opened something else. It is destroyed when the last hold ends.
/// 3. An application ends while a message of its screen waits for an answer. Its stack closes from the top, and the
///    application underneath comes up at once. The handler that asked still runs: the screens and the application live
///    until it has returned.
class StageC {
public:
    static StageC& Get();

    using FailedT = std::function<void(const std::exception& failure)>;
    bool Run(ApplicationC* application, std::function<void()> ended, FailedT failed);
    bool CloseApplication(ApplicationC& application, int exitCode);

    bool Open(AppBaseC& parent, ControllerC& child, bool run);
    bool Open(AppBaseC& parent, BaseDialogC& dialog);
    bool Close(ControllerC& controller, int exitCode, bool ask);
    bool Close(BaseDialogC& dialog, int exitCode, bool byKey = false);
    void CloseForRemoval(ControllerC& controller);  ///< without a word to its parent
    void CloseForRemoval(BaseDialogC& dialog);
    /// At once, or as soon as no code of it is running any more.
    static void Destroy(ControllerC* controller);
    static void Destroy(BaseDialogC* dialog);
    static void Destroy(CtrlC* ctrl);
    void Forget(const ControllerC& controller);  ///< is being destroyed
    void Forget(const BaseDialogC& dialog);
    void Settle();

    static void TellListener(AppBaseC& owner);
    static void ReleaseListener(AppBaseC& owner);

    // Pages of a tabbed dialog.
    bool ChangePage(TabbedDialogC& dialog, int index, bool byUser);
    void ShowNewPage(TabbedDialogC& dialog);  ///< another one has come to the front without a change of tab
    void ClosePage(ControllerC* controller, BaseDialogC* dialog);  ///< has left the row of tabs; one of the two

    ApplicationC* GetApplication() const;
    ControllerC* GetActiveController() const;
    BaseDialogC* GetFrontDialog() const;  ///< a tabbed dialog, not its page
    static BaseDialogC* GetPageDialog(const TabbedDialogC& dialog, int index);
    ControllerC* GetTopChild(const AppBaseC& parent) const;
    BaseDialogC* GetTopDialog(const AppBaseC& parent) const;
    bool IsOpen(const ControllerC& controller) const;
    bool IsInFront(const AppBaseC& object) const;  ///< its application is
    unsigned GetTurn() const { return m_uTurn; }   ///< changes when another screen comes to the front

    static std::vector<AppBaseC*> GetOwners(const BaseDialogC& dialog);  ///< page controller, tabbed controller
    static const BaseDialogC* GetHolderDialog(const AppBaseC& object);   ///< of a page, or of a box or line
    static LivesT GetLives(const BaseDialogC& dialog);
    static LivesT GetLives(const AppBaseC& object);
    LivesT GetLivesOfAll() const;  ///< of all that is open, each once

    // What the user does.
    static void StoreItem(const BaseDialogC& dialog, const CtrlC& ctrl);
    static void TellControllers(const BaseDialogC& dialog, int event, int ctrlId);
    void PressKey(int index) { DispatchKey(index, 0); }
    void PassKeyOn(const FunctionKeyI& handler, int index);
    std::vector<FunctionKeyEventI*> GetKeyOwners() const;  ///< from the inside out

private:
    struct OpenT {
        bool operator==(const OpenT&) const = default;

        AppBaseC* m_pParent = nullptr;
        ControllerC* m_pController = nullptr;  ///< one of the two
        BaseDialogC* m_pDialog = nullptr;
        bool m_bGuard = false;
    };
    struct RunT;
    struct TurnT;
    using RunPtrT = std::shared_ptr<RunT>;

    StageC();

    RunPtrT GetFront() const;
    RunPtrT FindRun(const AppBaseC& object) const;
    RunPtrT FindRunOf(const ControllerC& controller) const;
    void BringToFront();
    void CloseUnlessDone(const RunPtrT& run, const std::function<void()>& start);
    void Reopen(const RunPtrT& run);

    void Push(RunT& run, const OpenT& open);
    void TakeOff(RunT& run);
    bool TakeOff(RunT& run, BaseDialogC& dialog, int exitCode);

    void ComeUp(const RunPtrT& run, const OpenT& open);
    bool BringUp(ControllerC& controller, const TurnT& turn, bool skipRefresh);
    bool ShowDialog(BaseDialogC& dialog, const TurnT& turn, bool skipRefresh);
    bool ShowPage(TabbedDialogC& dialog, const TurnT& turn, bool skipRefresh);
    static bool IsPageInFront(const TabbedDialogC* dialog, const ControllerC& page);
    void ShowTopDialog(ControllerC& controller, const TurnT& turn, bool isReturning);
    void FinishShowing(BaseDialogC& dialog);
    static void TellTabChange(TabbedDialogC& dialog, int entered, int left);

    void Hide(RunT& run);
    void HideDialogs(ControllerC& controller);
    void HideDialog(BaseDialogC& dialog);
    void HidePage(ControllerC* controller, BaseDialogC* dialog);

    bool CloseQuietly(RunT& run, ControllerC& controller, int exitCode);
    void CloseQuietly(BaseDialogC& dialog, int exitCode);
    void CloseChildren(RunT& run, const ControllerC& controller, int exitCode);
    void CloseDialogs(ControllerC& controller, int exitCode);
    void ClosePageController(ControllerC& controller, int exitCode);
    void ClosePageControllers(BaseDialogC& dialog, int exitCode);
    void CloseOnTop(RunT& run, int exitCode);
    void CloseOwner(AppBaseC& owner, int exitCode);
    void TellParent(RunT& run, const OpenT& closed, int exitCode);

    void CollectKeyOwners(BaseDialogC* dialog, std::vector<FunctionKeyEventI*>& owners) const;
    void DispatchKey(int index, size_t firstOwner);

    std::vector<RunPtrT> m_runs;  ///< the one in front last
    unsigned m_uTurn = 0;
    size_t m_uKeyOwner = static_cast<size_t>(-1);  ///< place of the one whose key is being handled
};

}  // namespace GUI
