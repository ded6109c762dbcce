#pragma once

#include "API_Export.h"
#include "GUI_ExitCode.h"

#include <memory>

namespace GUI {

class ActivateListenerI;
class BaseDialogC;
class ControllerC;

/// Base of applications and controllers: their children by id. One id may name a dialog and a controller at once.
class VELLOR_EXPORT AppBaseC {
public:
    AppBaseC();
    AppBaseC(const AppBaseC&) = delete;
    AppBaseC& operator=(const AppBaseC&) = delete;
    virtual ~AppBaseC();

    /// False for null or an id in use; what is refused is destroyed.
    bool AddController(int id, std::unique_ptr<ControllerC> controller, bool activate = false);

    // Owned when true; what is refused stays the caller's.
    bool AddController(int id, ControllerC* controller, bool activate = false);
    bool AddDialog(int id, BaseDialogC* dialog, bool activate = false);
    /// Runs before this object is first shown, one after the other. A guard is no child: its closing leads on to the
    /// screen, and nobody is told of it.
    bool AddGuardController(int id, ControllerC* guard);

    ControllerC* GetController(int id) const;
    BaseDialogC* GetDialog(int id) const;

    /// Unregistered at once; destroyed at once or, while code of it runs, right after. One that is open closes first
    /// with EC_KEY_ESC, and this object is not told.
    bool RemoveController(int id);
    bool RemoveDialog(int id);

    /// Adds a screen and shows it, also from inside a handler of what covers this object. One that is kept under this
    /// id comes up again in its place, and the new one is destroyed. False, and reported, for null.
    bool Open(int id, std::unique_ptr<ControllerC> controller);

    /// False for an unknown id. The child comes up inside the call when this object is active, or with run when it is
    /// open and covered; else it waits and comes up with this object.
    bool SetActiveController(int id, bool run = false);
    bool SetActiveDialog(int id, bool run = false);

    // The child on top, also while a child of its own covers it, or the one that will come up with this object.
    ControllerC* GetActiveController() const;
    int GetActiveControllerID() const;
    BaseDialogC* GetActiveDialog() const;
    int GetActiveDialogID() const;

    bool IsActive() const;  ///< this object or a dialog of it, not a child controller, is in front
    void SetActivateListener(ActivateListenerI* listener);  ///< owned

    /// Results are read here, and the next child is opened here. A controller's base removes the closed child unless it
    /// is open again, an application's does nothing.
    virtual void OnActiveControllerClosed(int id, int exitCode);
    virtual void OnActiveDialogClosed(int id, int exitCode);
    virtual void OnUpdate();  ///< present values into the dialog, also after a change of the user's units

private:
    friend class ControllerC;
    friend class GControllerC;
    friend class StageC;
    struct ChildrenT;

    void DestroyChildren();
    BaseDialogC* GetOwnDialog(int id) const;
    int FindId(const ControllerC* controller) const;
    int FindId(const BaseDialogC* dialog) const;

    std::unique_ptr<ChildrenT> m_pChildren;
};

}  // namespace GUI
