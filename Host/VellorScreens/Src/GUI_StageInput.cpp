/*
 * Routes what the user does to the objects that should hear of it. StoreItem and TellControllers
 * go through the owners of a dialog, the first stopping at the owner that knows the control, the
 * second reaching all that are controllers. Function keys go through a list built by GetKeyOwners,
 * ordered from the page in front outwards to the application. DispatchKey looks for the key in
 * that list and calls its handler, and PassKeyOn resumes the search one place further out. The two
 * are linked by m_uKeyOwner, which holds the place being served while a handler runs.
 */
#include "GUI_Stage.h"

#include "API_Log.h"
#include "GUI_Application.h"
#include "GUI_Ctrl.h"
#include "GUI_GController.h"
#include "GUI_GModel.h"
#include "GUI_StageRun.h"
#include "GUI_TabbedPage.h"

#include <algorithm>

namespace GUI {

// The first owner whose items include the control's id takes the value, and later owners with the
// same id don't get it. A controller without m_pUserEventHandler is passed over.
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
        // The page goes in before the dialog that holds it. With tabs inside tabs the recursion
        // therefore puts the innermost page first, which is the order DispatchKey searches in.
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
    // An empty list makes DispatchKey and PassKeyOn return without doing anything.
    if (run == nullptr || !run->m_bMayShow) {
        return owners;
    }
    CollectKeyOwners(GetFrontDialog(), owners);
    AppBaseC* const inner = run->m_open.empty() ? nullptr : run->m_open.back().m_pController;
    for (AppBaseC* outer = inner; outer != nullptr && outer != run->m_pApplication; outer = GetParentOf(*outer)) {
        // Keys belong to a screen: those of one that is covered would store or measure behind the user's back.
        if (outer == inner || GetTopDialog(*outer) == nullptr) {
            owners.push_back(dynamic_cast<FunctionKeyEventI*>(outer));
        }
    }
    // The application comes last, so it gets a key only when nothing further in has it. The loop
    // above stops at it to avoid listing it twice.
    owners.push_back(run->m_pApplication);
    return owners;
}

namespace {

LivesT GetLivesOfKeys(const FunctionKeyI& handler)
{
    const auto* object = dynamic_cast<const AppBaseC*>(&handler);
    const auto* dialog = dynamic_cast<const BaseDialogC*>(&handler);
    return object != nullptr ? StageC::GetLives(*object) : dialog != nullptr ? StageC::GetLives(*dialog) : LivesT();
}

}  // namespace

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
    // A key that exists with an empty label ends the search here; a labelled key, or none, lets
    // the next owner out have its turn.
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
    // A hidden or disabled key swallows the press: owners further out are not tried, even if they
    // have the same key enabled.
    if (key != nullptr && (!key->Shown || !key->Enabled)) {
        return;
    }
    FunctionKeyI& handler = key != nullptr ? *key->Handler : *owners[place];

    // Put back on leaving, so that a handler which sends another key still finds its own place
    // afterwards.
    const RestoreC<size_t> keyOwner(m_uKeyOwner, place);
    // Owner and handler can be different objects, and the call may close either of them, so both
    // are held.
    const HoldC holdOwner(GetLivesOfKeys(*owners[place]));
    const HoldC holdHandler(GetLivesOfKeys(handler));
    try {
        CallKeyHandler(handler, index);
    } catch (const std::exception& exception) {
        constexpr int failure = 6;
        API::Log(nullptr, failure, "Exception in the handler of function key %d: %s", index + 1, exception.what());
    }
}

}  // namespace GUI
