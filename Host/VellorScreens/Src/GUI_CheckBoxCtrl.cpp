#include "GUI_CheckBoxCtrl.h"

#include "GUI_ItemValue.h"

#include <nlohmann/json.hpp>

namespace GUI {

CheckBoxCtrlC::CheckBoxCtrlC(const StringC& label)
{
    SetLabel(label);
}

void CheckBoxCtrlC::SetValue(bool checked)
{
    m_bChecked = checked;
    SetInputChanged(false);
    CountRevision();
}

void CheckBoxCtrlC::Describe(nlohmann::json& state, int firstRow, int rows) const
{
    BaseCtrlC::Describe(state, firstRow, rows);
    state["class"] = "CheckBoxCtrl";
    state["value"] = m_bChecked;
}

bool CheckBoxCtrlC::Operate(const std::string& call, const nlohmann::json& arguments, std::string& error)
{
    if (call != "Toggle") {
        return BaseCtrlC::Operate(call, arguments, error);
    }
    if (!IsWritable(error)) {
        return false;
    }
    m_bChecked = !m_bChecked;
    SetInputChanged();
    RaiseEvent(EV_Ticked);
    return true;
}

void CheckBoxCtrlC::StoreItem(GModelC& model, int itemId) const
{
    WriteNumber(model, itemId, m_bChecked);
}

void CheckBoxCtrlC::ShowNumber(double value)
{
    SetValue(value != 0);
}

}  // namespace GUI
