#include "GUI_ComboBoxCtrl.h"

#include "GUI_Arguments.h"
#include "GUI_GModel.h"
#include "GUI_ItemValue.h"

#include <algorithm>
#include <cmath>

namespace GUI {

int ComboBoxCtrlC::AddItem(const StringC& text, int id)
{
    return InsertItem(GetItemCount(), text, id) ? id : -1;
}

int ComboBoxCtrlC::AddItem(const StringC& text)
{
    int id = 0;
    for (const ItemT& item : m_items) {
        id = std::max(id, item.m_iId + 1);
    }
    return AddItem(text, id);
}

bool ComboBoxCtrlC::InsertItem(int index, const StringC& text, int id)
{
    if (index < 0 || index > GetItemCount() || FindItem(id) != nullptr) {
        return false;
    }
    m_items.insert(m_items.begin() + index, ItemT{id, text});
    CountRevision();
    return true;
}

bool ComboBoxCtrlC::RemoveItem(int id)
{
    const ItemT* item = FindItem(id);
    if (item == nullptr) {
        return false;
    }
    if (item == GetSelectedItem()) {
        m_eSelection = SelectionT::First;
    }
    m_items.erase(m_items.begin() + (item - m_items.data()));
    CountRevision();
    return true;
}

void ComboBoxCtrlC::Clear()
{
    m_items.clear();
    m_eSelection = SelectionT::First;
    CountRevision();
}

int ComboBoxCtrlC::GetItemId(int index) const
{
    return index >= 0 && index < GetItemCount() ? m_items[index].m_iId : -1;
}

bool ComboBoxCtrlC::SetSelectedId(int id)
{
    if (FindItem(id) == nullptr) {
        return false;
    }
    m_eSelection = SelectionT::Chosen;
    m_iChosenId = id;
    SetInputChanged(false);
    CountRevision();
    return true;
}

bool ComboBoxCtrlC::SetSelectedStr(const StringC& text)
{
    const ItemT* item = FindItem(text);
    return item != nullptr && SetSelectedId(item->m_iId);
}

int ComboBoxCtrlC::GetSelectedId() const
{
    const ItemT* item = GetSelectedItem();
    return item != nullptr ? item->m_iId : -1;
}

StringC ComboBoxCtrlC::GetSelectedStr() const
{
    const ItemT* item = GetSelectedItem();
    return item != nullptr ? item->m_strText : StringC();
}

const ComboBoxCtrlC::ItemT* ComboBoxCtrlC::FindItem(int id) const
{
    const auto found = std::find_if(m_items.begin(), m_items.end(), [id](auto& item) { return item.m_iId == id; });
    return found != m_items.end() ? &*found : nullptr;
}

const ComboBoxCtrlC::ItemT* ComboBoxCtrlC::FindItem(const StringC& text) const
{
    const auto found =
        std::find_if(m_items.begin(), m_items.end(), [&text](auto& item) { return item.m_strText == text; });
    return found != m_items.end() ? &*found : nullptr;
}

const ComboBoxCtrlC::ItemT* ComboBoxCtrlC::GetSelectedItem() const
{
    switch (m_eSelection) {
        case SelectionT::First:
            return m_items.empty() ? nullptr : &m_items.front();
        case SelectionT::Chosen:
            return FindItem(m_iChosenId);
        default:
            return nullptr;
    }
}

void ComboBoxCtrlC::Describe(nlohmann::json& state, int firstRow, int rows) const
{
    BaseCtrlC::Describe(state, firstRow, rows);
    state["class"] = "ComboBoxCtrl";
    state["text"] = GetSelectedStr().ToUtf8();
    state["value"] = GetSelectedId();
    auto& items = state["items"] = nlohmann::json::array();
    for (const ItemT& item : m_items) {
        items.push_back({{"id", item.m_iId}, {"text", item.m_strText.ToUtf8()}});
    }
}

bool ComboBoxCtrlC::Operate(const std::string& call, const nlohmann::json& arguments, std::string& error)
{
    if (call != "Choose") {
        return BaseCtrlC::Operate(call, arguments, error);
    }
    if (!IsWritable(error)) {
        return false;
    }
    const bool isId = arguments.is_array() && !arguments.empty() && arguments[0].is_number();
    const ItemT* item = isId ? FindItem(GetNumber(arguments, 0)) : FindItem(GetText(arguments, 0));
    if (item == nullptr) {
        error = "There is no such entry.";
        return false;
    }
    if (item != GetSelectedItem()) {
        SetSelectedId(item->m_iId);
        SetInputChanged();
        RaiseEvent(EV_Chosen);
    }
    return true;
}

void ComboBoxCtrlC::ShowItem(const GModelC& model, int itemId)
{
    // A value that no entry has leaves the choice alone, and so does the text of another entry of the same name.
    if (model.IsItemEmpty(itemId)) {
        return;
    }
    if (!IsTextItem(model, itemId)) {
        ShowNumber(ReadNumber(model, itemId));
    } else if (model.GetItemWStr(itemId) != GetSelectedStr()) {
        SetSelectedStr(model.GetItemWStr(itemId));
    }
}

void ComboBoxCtrlC::StoreItem(GModelC& model, int itemId) const
{
    const ItemT* item = GetSelectedItem();
    if (item == nullptr) {
        model.SetItemEmpty(itemId);
    } else if (IsTextItem(model, itemId)) {
        WriteText(model, itemId, item->m_strText);
    } else {
        WriteNumber(model, itemId, item->m_iId);
    }
}

void ComboBoxCtrlC::ShowNumber(double value)
{
    SetSelectedId(static_cast<int>(std::lround(value)));
}

void ComboBoxCtrlC::ShowNothing()
{
    m_eSelection = SelectionT::None;
    SetInputChanged(false);
    CountRevision();
}

}  // namespace GUI
