#include "GUI_BaseCtrl.h"

#include "GUI_GModel.h"
#include "GUI_ItemValue.h"

#include <nlohmann/json.hpp>

namespace GUI {
namespace {

/// As the user reads it; empty for what is masked.
std::string GetShown(const BaseCtrlC& ctrl)
{
    nlohmann::json state;
    ctrl.Describe(state, 0, 0);
    for (const char* const input : {"text", "selected", "value"}) {
        if (state.contains(input)) {
            return state[input].dump();
        }
    }
    return {};
}

}  // namespace

bool BaseCtrlC::HasOtherInput() const
{
    return IsInputChanged() && (m_strRemembered.empty() || !IsWhollyShown() || GetShown(*this) != m_strRemembered);
}

void BaseCtrlC::RememberInput()
{
    if (!IsInputChanged()) {
        m_strRemembered = GetShown(*this);
    }
}

bool BaseCtrlC::SetCtrlState(CtrlStateT state)
{
    if (state < CS_Disabled || state > CS_ReadWrite) {
        return false;
    }
    m_eState = state;
    CountRevision();
    return true;
}

bool BaseCtrlC::AcceptsFocus() const
{
    return CtrlC::AcceptsFocus() && GetCtrlState() == CS_ReadWrite;
}

void BaseCtrlC::Describe(nlohmann::json& state, int firstRow, int rows) const
{
    CtrlC::Describe(state, firstRow, rows);
    state["state"] = GetCtrlState();
}

void BaseCtrlC::ShowItem(const GModelC& model, int itemId)
{
    if (model.IsItemEmpty(itemId)) {
        ShowNothing();
    } else if (IsTextItem(model, itemId)) {
        ShowText(model.GetItemWStr(itemId));
    } else {
        ShowNumber(ReadNumber(model, itemId));
    }
}

void BaseCtrlC::ShowNumber(double) {}

void BaseCtrlC::ShowText(const StringC&) {}

bool BaseCtrlC::IsWritable(std::string& error) const
{
    if (GetCtrlState() == CS_ReadWrite) {
        return true;
    }
    error = GetCtrlState() == CS_Disabled ? "The control is disabled." : "The control is read-only.";
    return false;
}

}  // namespace GUI
