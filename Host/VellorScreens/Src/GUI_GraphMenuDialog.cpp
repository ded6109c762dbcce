#include "GUI_GraphMenuDialog.h"

#include "GUI_Event.h"

#include <algorithm>
#include <nlohmann/json.hpp>

namespace GUI {

GraphMenuDialogC::ItemT* GraphMenuDialogC::FindItem(int itemId)
{
    const auto found = std::ranges::find(m_items, itemId, &ItemT::m_iId);
    return found != m_items.end() ? &*found : nullptr;
}

bool GraphMenuDialogC::AddItem(const StringC& icon, const StringC&, const StringC& title, const StringC& description,
                               int, int itemId)
{
    ItemT* item = FindItem(itemId);
    if (item == nullptr) {
        item = &m_items.emplace_back();
    }
    *item = {itemId, false, icon, title, description};
    CountRevision();
    return true;
}

bool GraphMenuDialogC::RemoveItem(int itemId)
{
    ItemT* item = FindItem(itemId);
    if (item == nullptr || item->m_bRemoved) {
        return false;
    }
    item->m_bRemoved = true;
    CountRevision();
    return true;
}

void GraphMenuDialogC::RemoveAllItems()
{
    m_items.clear();
    CountRevision();
}

void GraphMenuDialogC::SetGroup(int itemId, const StringC& group)
{
    if (ItemT* item = FindItem(itemId)) {
        item->m_strGroup = group;
        CountRevision();
    }
}

bool GraphMenuDialogC::SetSelection(int itemId)
{
    const ItemT* item = FindItem(itemId);
    if (item == nullptr || item->m_bRemoved) {
        return false;
    }
    m_iSelected = itemId;
    CountRevision();
    return true;
}

void GraphMenuDialogC::OnItemChosen(int itemId)
{
    GetSubject()->Notify(EV_MenuChosen, itemId);
}

void GraphMenuDialogC::Describe(nlohmann::json& items) const
{
    for (const ItemT& item : m_items) {
        if (!item.m_bRemoved) {
            items.push_back({{"id", item.m_iId},
                             {"title", item.m_strTitle.ToUtf8()},
                             {"text", item.m_strDescription.ToUtf8()},
                             {"picture", item.m_strIcon.ToUtf8()},
                             {"selected", item.m_iId == m_iSelected}});
            if (!item.m_strGroup.IsEmpty()) {
                items.back()["group"] = item.m_strGroup.ToUtf8();
            }
        }
    }
}

}  // namespace GUI
