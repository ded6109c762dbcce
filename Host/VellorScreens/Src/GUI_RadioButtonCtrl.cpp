#include "GUI_RadioButtonCtrl.h"

#include "GUI_CtrlHolder.h"
#include "GUI_GModel.h"
#include "GUI_ItemValue.h"

#include <algorithm>
#include <nlohmann/json.hpp>

namespace GUI {

RadioButtonCtrlC::RadioButtonCtrlC(const StringC& label, int value) : m_iValue(value)
{
    SetLabel(label);
}

void RadioButtonCtrlC::SetSelected()
{
    for (RadioButtonCtrlC* button : GetSiblings()) {
        button->m_bSelected = button == this;
        button->SetInputChanged(false);
    }
    CountRevision();
}

RadioButtonCtrlC* RadioButtonCtrlC::GetSelectedSibling() const
{
    const auto siblings = GetSiblings();
    const auto found = std::find_if(siblings.begin(), siblings.end(), [](auto* button) { return button->m_bSelected; });
    return found != siblings.end() ? *found : nullptr;
}

bool RadioButtonCtrlC::SelectSibling(int value)
{
    for (RadioButtonCtrlC* button : GetSiblings()) {
        if (button->m_iValue == value) {
            button->SetSelected();
            return true;
        }
    }
    return false;
}

std::vector<RadioButtonCtrlC*> RadioButtonCtrlC::GetSiblings() const
{
    std::vector<RadioButtonCtrlC*> buttons;
    if (GetCtrlHolder() != nullptr) {
        // A block of its own may join a button with another control.
        for (const auto& block : GetCtrlHolder()->GetBlocks(this)) {
            buttons.clear();
            for (CtrlC* ctrl : block) {
                if (auto* button = dynamic_cast<RadioButtonCtrlC*>(ctrl)) {
                    buttons.push_back(button);
                }
            }
            if (buttons.size() > 1) {
                return buttons;
            }
        }
    }
    return {const_cast<RadioButtonCtrlC*>(this)};
}

void RadioButtonCtrlC::Describe(nlohmann::json& state, int firstRow, int rows) const
{
    BaseCtrlC::Describe(state, firstRow, rows);
    state["class"] = "RadioButtonCtrl";
    state["value"] = m_iValue;
    state["selected"] = m_bSelected;
}

bool RadioButtonCtrlC::Operate(const std::string& call, const nlohmann::json& arguments, std::string& error)
{
    if (call != "Toggle") {
        return BaseCtrlC::Operate(call, arguments, error);
    }
    if (!IsWritable(error)) {
        return false;
    }
    RadioButtonCtrlC* left = GetSelectedSibling();
    if (left == this) {
        return true;
    }
    SetSelected();
    SetInputChanged();
    const auto lifeMark = GetLifeMark();
    if (left != nullptr) {
        left->SetInputChanged();
        left->RaiseEvent(EV_Switched);
    }
    if (!lifeMark.expired()) {
        RaiseEvent(EV_Switched);
    }
    return true;
}

void RadioButtonCtrlC::ShowItem(const GModelC& model, int itemId)
{
    API::ValueTypeT type = API::VT_None;
    if (model.IsItemEmpty(itemId) || !model.GetItemType(itemId, type)) {
        return;
    }
    if (type != API::VT_Boolean) {
        SelectSibling(static_cast<int>(ReadNumber(model, itemId)));
    } else if (ReadNumber(model, itemId) != 0) {
        SetSelected();
    } else {
        m_bSelected = false;
        CountRevision();
    }
}

void RadioButtonCtrlC::StoreItem(GModelC& model, int itemId) const
{
    API::ValueTypeT type = API::VT_None;
    model.GetItemType(itemId, type);
    const RadioButtonCtrlC* selected = GetSelectedSibling();
    if (type == API::VT_Boolean) {
        WriteNumber(model, itemId, m_bSelected);
    } else if (selected != nullptr) {
        WriteNumber(model, itemId, selected->m_iValue);
    }
}

}  // namespace GUI
