#include "GUI_BaseDialog.h"

#include "GUI_Ctrl.h"
#include "GUI_CtrlList.h"
#include "GUI_GController.h"
#include "GUI_GModel.h"
#include "GUI_Life.h"
#include "GUI_Message.h"
#include "GUI_Stage.h"
#include "OBS_Observer.h"

#include <algorithm>

namespace GUI {

BaseDialogC::BaseDialogC() : m_pCtrlList(std::make_unique<CtrlListC>(*this)), m_pLife(std::make_shared<LifeT>()) {}

BaseDialogC::~BaseDialogC()
{
    m_pLife->m_destroy = nullptr;
    StageC::Get().Forget(*this);
}

void BaseDialogC::SetTitle(const StringC& title)
{
    m_strTitle = title;
    CountRevision();
}

void BaseDialogC::SetText(const StringC& text)
{
    m_strText = text;
    CountRevision();
}

void BaseDialogC::SetHelpId(int number, int applicationId)
{
    m_iHelpNumber = number;
    m_iHelpApplicationId = applicationId;
    CountRevision();
}

bool BaseDialogC::Close(int exitCode)
{
    return StageC::Get().Close(*this, exitCode);
}

void BaseDialogC::ShowInfoText(const StringC& text)
{
    GUI::ShowInfoText(text);
}

std::vector<CtrlC*> BaseDialogC::GetCtrls() const
{
    return m_pCtrlList->GetAll();
}

CtrlC* BaseDialogC::GetCtrl(int id) const
{
    const auto ctrls = GetCtrls();
    const auto found = std::ranges::find_if(ctrls, [id](const CtrlC* ctrl) { return ctrl->GetId() == id; });
    return found != ctrls.end() ? *found : nullptr;
}

CtrlC* BaseDialogC::GetFirstCtrl() const
{
    const auto ctrls = GetCtrls();
    return ctrls.empty() ? nullptr : ctrls.front();
}

CtrlC* BaseDialogC::GetNextCtrl(const CtrlC* ctrl) const
{
    const auto ctrls = GetCtrls();
    const auto found = std::ranges::find(ctrls, ctrl);
    return found != ctrls.end() && found + 1 != ctrls.end() ? *(found + 1) : nullptr;
}

bool BaseDialogC::SetFocus(int ctrlId)
{
    CtrlC* ctrl = GetCtrl(ctrlId);
    return ctrl != nullptr && ctrl->SetFocus();
}

void BaseDialogC::Init()
{
    if (!std::exchange(m_bInitialised, true)) {
        const HoldC hold(StageC::GetLives(*this));
        OnInitDialog();
    }
}

int BaseDialogC::Validate(WidgetC*& ctrl)
{
    const HoldC hold(StageC::GetLives(*this));
    for (CtrlC* checked : GetCtrls()) {
        const int result = checked->IsHidden() ? 0 : checked->CheckInput();
        if (result != 0) {
            ctrl = checked;
            return result;
        }
    }
    return 0;
}

void BaseDialogC::SetItemModel(GModelC* model)
{
    m_items.SetModel(model);
    m_pItemsObserver = std::make_unique<OBS::ObserverC>([this](int itemId, int) { ShowItem(itemId); });
    if (model != nullptr) {
        m_pItemsObserver->Attach(model->GetItemsSubject());
    }
    ShowItems();
}

GModelC* BaseDialogC::GetItems() const
{
    if (m_items.GetModel() != nullptr) {
        return static_cast<GModelC*>(m_items.GetModel());
    }
    for (AppBaseC* owner : StageC::GetOwners(*this)) {
        const auto* controller = dynamic_cast<const GControllerC*>(owner);
        if (controller != nullptr && controller->GetItems() != nullptr) {
            return controller->GetItems();
        }
    }
    return nullptr;
}

void BaseDialogC::ShowItems()
{
    if (const GModelC* items = GetItems()) {
        for (const int itemId : items->GetItemIds()) {
            ShowItem(itemId);
        }
    }
}

void BaseDialogC::ShowItem(int itemId)
{
    // A control in whose own event the item is set keeps what it shows.
    CtrlC* ctrl = m_pCtrlList->Find(itemId);
    const GModelC* items = GetItems();
    if (ctrl != nullptr && !m_pCtrlList->IsInEvent(ctrl) && items != nullptr && items->HasItem(itemId)) {
        ctrl->ShowItem(*items, itemId);
    }
}

void BaseDialogC::RefreshControls()
{
    bool isReturning = false;
    for (const AppBaseC* owner : StageC::GetOwners(*this)) {
        const auto* controller = dynamic_cast<const ControllerC*>(owner);
        isReturning |= controller != nullptr && controller->IsReturning();
    }
    if (!isReturning) {
        ShowItems();
    }
    for (CtrlC* ctrl : m_pCtrlList->GetAll()) {
        const auto ctrls = m_pCtrlList->GetAll();  // an earlier one may have taken it out
        if (std::ranges::find(ctrls, ctrl) != ctrls.end()) {
            ctrl->Refresh();
        }
    }
}

void BaseDialogC::OnDialogClosed(int) {}

void BaseDialogC::OnFocusedCtrlChanged(int) {}

void BaseDialogC::OnCtrlFocusLost(int) {}

void BaseDialogC::OnCtrlFocusGot(int) {}

void BaseDialogC::OnCtrlTapped(int) {}

bool BaseDialogC::OnKeyDown(int)
{
    return true;
}

bool BaseDialogC::OnKeyUp(int)
{
    return true;
}

}  // namespace GUI
