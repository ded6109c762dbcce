/*
 * Keeps the controllers, dialogs and guards below one node of the screen tree and deletes them
 * with it. Adding records a child and tells it its parent or owner; what is open and in front is
 * StageC's business, so opening, closing and every question about the active child go there. A
 * child must be listed before it can be opened, because opening finds it by its id. Removal runs
 * the other way: close, take off the list, destroy, then let StageC settle.
 */
#include "GUI_AppBase.h"

#include "API_Assert.h"
#include "GUI_ActivateListener.h"
#include "GUI_Application.h"
#include "GUI_BaseDialog.h"
#include "GUI_Controller.h"
#include "GUI_Stage.h"
#include "GUI_TabbedDialog.h"

#include <algorithm>

namespace GUI {

AppBaseC::AppBaseC() : m_pChildren(std::make_unique<ChildrenT>()) {}

AppBaseC::~AppBaseC()
{
    DestroyChildren();
    // From here on the life record has no function left with which to destroy this object, whose
    // destructor is already running.
    m_pChildren->m_pLife->m_destroy = nullptr;
}

// Each list is emptied before its children are deleted, so a destructor that searches it finds
// nothing instead of a half-deleted sibling. Guards go last.
void AppBaseC::DestroyChildren()
{
    for (const auto& [id, controller] : std::exchange(m_pChildren->m_controllers, {})) {
        delete controller;
    }
    for (const auto& [id, dialog] : std::exchange(m_pChildren->m_dialogs, {})) {
        delete dialog;
    }
    for (ControllerC* guard : std::exchange(m_pChildren->m_guards, {})) {
        delete guard;
    }
}

// With a taken id nothing is released, and the controller is deleted with the parameter.
bool AppBaseC::AddController(int id, std::unique_ptr<ControllerC> controller, bool activate)
{
    // Given away before: opened at once, it may have closed and gone when the call returns.
    return GetController(id) == nullptr && AddController(id, controller.release(), activate);
}

// False leaves the controller with the caller. True means added, even when StageC then refuses to
// open it.
bool AppBaseC::AddController(int id, ControllerC* controller, bool activate)
{
    if (controller == nullptr || GetController(id) != nullptr) {
        return false;
    }
    m_pChildren->m_controllers.push_back({id, controller});
    controller->SetParent(this);
    if (activate) {
        SetActiveController(id, false);
    }
    return true;
}

// Only this node's own dialogs are checked, so a dialog inside a tab page may have the same id.
bool AppBaseC::AddDialog(int id, BaseDialogC* dialog, bool activate)
{
    if (dialog == nullptr || GetOwnDialog(id) != nullptr) {
        return false;
    }
    m_pChildren->m_dialogs.push_back({id, dialog});
    dialog->m_pOwner = this;
    if (activate) {
        SetActiveDialog(id, false);
    }
    return true;
}

// The id is ignored: guards have no lookup, and RemoveController does not reach them.
bool AppBaseC::AddGuardController(int, ControllerC* guard)
{
    if (guard == nullptr) {
        return false;
    }
    m_pChildren->m_guards.push_back(guard);
    guard->SetParent(this);
    return true;
}

ControllerC* AppBaseC::GetController(int id) const
{
    const auto& controllers = m_pChildren->m_controllers;
    const auto found = std::ranges::find(controllers, id, &ChildrenT::ControllerT::m_iId);
    return found != controllers.end() ? found->m_pController : nullptr;
}

BaseDialogC* AppBaseC::GetOwnDialog(int id) const
{
    const auto& dialogs = m_pChildren->m_dialogs;
    const auto found = std::ranges::find(dialogs, id, &ChildrenT::DialogT::m_iId);
    return found != dialogs.end() ? found->m_pDialog : nullptr;
}

int AppBaseC::FindId(const ControllerC* controller) const
{
    const auto& controllers = m_pChildren->m_controllers;
    const auto found = std::ranges::find(controllers, controller, &ChildrenT::ControllerT::m_pController);
    return found != controllers.end() ? found->m_iId : -1;
}

int AppBaseC::FindId(const BaseDialogC* dialog) const
{
    const auto& dialogs = m_pChildren->m_dialogs;
    const auto found = std::ranges::find(dialogs, dialog, &ChildrenT::DialogT::m_pDialog);
    return found != dialogs.end() ? found->m_iId : -1;
}

// Own dialogs win over those in tab pages. If 7 is both an own dialog and one in a page's
// controller, the own one is returned. Pages that are plain dialogs are passed over, having no
// controller to ask.
BaseDialogC* AppBaseC::GetDialog(int id) const
{
    if (BaseDialogC* dialog = GetOwnDialog(id)) {
        return dialog;
    }
    for (const auto& [dialogId, dialog] : m_pChildren->m_dialogs) {
        const auto* tabbed = dynamic_cast<const TabbedDialogC*>(dialog);
        for (int index = 0; tabbed != nullptr && index < tabbed->GetPageCount(); ++index) {
            const ControllerC* page = tabbed->GetPageController(index);
            BaseDialogC* found = page != nullptr ? page->GetDialog(id) : nullptr;
            if (found != nullptr) {
                return found;
            }
        }
    }
    return nullptr;
}

bool AppBaseC::RemoveController(int id)
{
    ControllerC* controller = GetController(id);
    if (controller == nullptr) {
        return false;
    }
    // Closing can run handlers that remove things themselves; the hold lasts until the list has
    // been used for the last time.
    const HoldC hold(StageC::GetLives(*this));
    // Read before closing, which changes the answer.
    const bool wasOpen = StageC::Get().IsOpen(*controller);
    StageC::Get().CloseForRemoval(*controller);
    // Compares the pointer, not the id, since a handler may have added another controller under
    // the same id by now.
    const auto isIt = [=](const auto& child) { return child.m_pController == controller; };
    if (std::erase_if(m_pChildren->m_controllers, isIt) > 0) {  // else its last handler has removed it
        StageC::Destroy(controller);
    }
    if (wasOpen) {
        StageC::Get().Settle();
    }
    return true;
}

bool AppBaseC::RemoveDialog(int id)
{
    BaseDialogC* dialog = GetOwnDialog(id);
    if (dialog == nullptr) {
        return false;
    }
    const HoldC hold(StageC::GetLives(*this));
    const bool wasOpen = dialog->m_bOpen;
    StageC::Get().CloseForRemoval(*dialog);
    const auto isIt = [=](const auto& child) { return child.m_pDialog == dialog; };
    if (std::erase_if(m_pChildren->m_dialogs, isIt) > 0) {
        StageC::Destroy(dialog);
    }
    if (wasOpen) {
        StageC::Get().Settle();
    }
    return true;
}

// When the id is taken, the new controller is deleted and the one already there is opened.
bool AppBaseC::Open(int id, std::unique_ptr<ControllerC> controller)
{
    if (!VERIFY(controller != nullptr)) {
        return false;
    }
    AddController(id, std::move(controller));
    return SetActiveController(id, true);
}

bool AppBaseC::SetActiveController(int id, bool run)
{
    ControllerC* controller = GetController(id);
    return controller != nullptr && StageC::Get().Open(*this, *controller, run);
}

bool AppBaseC::SetActiveDialog(int id, bool)
{
    BaseDialogC* dialog = GetOwnDialog(id);
    return dialog != nullptr && StageC::Get().Open(*this, *dialog);
}

ControllerC* AppBaseC::GetActiveController() const
{
    return StageC::Get().GetTopChild(*this);
}

// -1 when none is active: null is never added, so FindId can't find it.
int AppBaseC::GetActiveControllerID() const
{
    return FindId(GetActiveController());
}

BaseDialogC* AppBaseC::GetActiveDialog() const
{
    return StageC::Get().GetTopDialog(*this);
}

int AppBaseC::GetActiveDialogID() const
{
    return FindId(GetActiveDialog());
}

// An application needs no active flag of its own; being in front is enough.
bool AppBaseC::IsActive() const
{
    const bool isApplication = dynamic_cast<const ApplicationC*>(this) != nullptr;
    return (isApplication || m_pChildren->m_bActive) && StageC::Get().IsInFront(*this);
}

void AppBaseC::SetActivateListener(ActivateListenerI* listener)
{
    StageC::ReleaseListener(*this);
    m_pChildren->m_pListener.reset(listener);
    const bool isApplication = dynamic_cast<const ApplicationC*>(this) != nullptr;
    // A listener set late, when the node is already up, hears of it at once.
    if (isApplication ? IsActive() : m_pChildren->m_bUp) {
        StageC::TellListener(*this);
    }
}

void AppBaseC::OnActiveControllerClosed(int, int) {}

void AppBaseC::OnActiveDialogClosed(int, int) {}

// Goes from the active dialog down through the page in front of each tabbed dialog, and stops at
// one that is not initialised. With page 2 in front, the tabbed dialog and page 2 are refreshed,
// the other pages not.
void AppBaseC::OnUpdate()
{
    for (BaseDialogC* dialog = GetActiveDialog(); dialog != nullptr && dialog->IsInitialised();) {
        // The dialog is still needed after its refresh, to find the next one.
        const HoldC hold(StageC::GetLives(*dialog));
        dialog->RefreshControls();
        const auto* tabbed = dynamic_cast<const TabbedDialogC*>(dialog);
        dialog = tabbed != nullptr ? tabbed->GetPage(tabbed->GetActivePage()) : nullptr;
    }
}

}  // namespace GUI
