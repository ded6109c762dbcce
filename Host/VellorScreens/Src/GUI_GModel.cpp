#include "GUI_GModel.h"

#include <algorithm>
#include <charconv>
#include <type_traits>

namespace GUI {

struct GModelC::ItemT {
    int m_iId;
    ValueTypeT m_eType;
    ValueT m_value;
    std::unique_ptr<OBS::SubjectC> m_pSubject;  ///< only a few are ever observed
};

GModelC::GModelC() : m_pLifeMark(std::make_shared<char>()) {}

GModelC::~GModelC() = default;

GModelC::ItemT* GModelC::FindItem(int id) const
{
    const auto found = std::ranges::lower_bound(m_itemsById, id, {}, &std::pair<int, ItemT*>::first);
    return found != m_itemsById.end() && found->first == id ? found->second : nullptr;
}

bool GModelC::AddItem(int id, ValueTypeT type)
{
    if (FindItem(id) != nullptr) {
        return false;
    }
    m_items.push_back(std::make_unique<ItemT>(ItemT{id, type, {}, nullptr}));
    const auto place = std::ranges::lower_bound(m_itemsById, id, {}, &std::pair<int, ItemT*>::first);
    m_itemsById.emplace(place, id, m_items.back().get());
    return true;
}

bool GModelC::GetItemType(int id, ValueTypeT& type) const
{
    const ItemT* item = FindItem(id);
    if (item == nullptr) {
        return false;
    }
    type = item->m_eType;
    return true;
}

std::vector<int> GModelC::GetItemIds() const
{
    std::vector<int> ids;
    for (const auto& item : m_items) {
        ids.push_back(item->m_iId);
    }
    return ids;
}

bool GModelC::SetValue(int id, ValueTypeT type, const ValueT& value)
{
    ItemT* item = FindItem(id);
    if (item == nullptr || (item->m_eType == VT_String ? VT_WString : item->m_eType) != type) {
        return false;
    }
    item->m_value = value;
    Notify(*item);
    return true;
}

template <class T>
bool GModelC::GetValue(int id, T& value) const
{
    const ItemT* item = FindItem(id);
    const T* held = item != nullptr ? std::get_if<T>(&item->m_value) : nullptr;
    if (held == nullptr) {
        return false;
    }
    value = *held;
    return true;
}

bool GModelC::GetItemVal(int id, signed char& value) const
{
    return GetValue(id, value);
}

bool GModelC::GetItemVal(int id, char& value) const
{
    signed char held = 0;
    if (!GetValue(id, held)) {
        return false;
    }
    value = static_cast<char>(held);
    return true;
}

bool GModelC::GetItemVal(int id, unsigned char& value) const
{
    return GetValue(id, value);
}

bool GModelC::GetItemVal(int id, short& value) const
{
    return GetValue(id, value);
}

bool GModelC::GetItemVal(int id, unsigned short& value) const
{
    return GetValue(id, value);
}

bool GModelC::GetItemVal(int id, int& value) const
{
    return GetValue(id, value);
}

bool GModelC::GetItemVal(int id, unsigned& value) const
{
    return GetValue(id, value);
}

bool GModelC::GetItemVal(int id, float& value) const
{
    return GetValue(id, value);
}

bool GModelC::GetItemVal(int id, double& value) const
{
    return GetValue(id, value);
}

bool GModelC::GetItemVal(int id, bool& value) const
{
    return GetValue(id, value);
}

bool GModelC::GetItemVal(int id, StringC& value) const
{
    return GetValue(id, value);
}

bool GModelC::SetItemEmpty(int id)
{
    ItemT* item = FindItem(id);
    if (item == nullptr) {
        return false;
    }
    item->m_value = std::monostate();
    Notify(*item);
    return true;
}

bool GModelC::IsItemEmpty(int id) const
{
    const ItemT* item = FindItem(id);
    return item == nullptr || std::holds_alternative<std::monostate>(item->m_value);
}

bool GModelC::IsItemEqual(int id, const GModelC& other) const
{
    const ItemT* mine = FindItem(id);
    const ItemT* others = other.FindItem(id);
    return mine != nullptr && others != nullptr && mine->m_value == others->m_value;
}

StringC GModelC::GetItemWStr(int id) const
{
    StringC text;
    GetValue(id, text);
    return text;
}

StringC GModelC::GetItemText(int id) const
{
    const ItemT* item = FindItem(id);
    if (item == nullptr) {
        return StringC();
    }
    const auto toText = [](const auto& value) -> StringC {
        using T = std::decay_t<decltype(value)>;
        if constexpr (std::is_same_v<T, StringC>) {
            return value;
        } else if constexpr (std::is_same_v<T, std::monostate>) {
            return StringC();
        } else if constexpr (std::is_integral_v<T>) {
            return StringC(std::to_string(value));
        } else {
            char text[400];
            return StringC(std::string(text, std::to_chars(text, std::end(text), value, std::chars_format::fixed).ptr));
        }
    };
    return std::visit(toText, item->m_value);
}

OBS::SubjectC* GModelC::GetItemSubject(int id)
{
    ItemT* item = FindItem(id);
    if (item == nullptr) {
        return nullptr;
    }
    if (item->m_pSubject == nullptr) {
        item->m_pSubject = std::make_unique<OBS::SubjectC>();
    }
    return item->m_pSubject.get();
}

void GModelC::Notify(ItemT& item)
{
    const int id = item.m_iId;
    if (item.m_pSubject != nullptr) {
        // The last holder may let go of the model inside.
        const std::weak_ptr<char> lifeMark = m_pLifeMark;
        item.m_pSubject->Notify(id, 1);
        if (lifeMark.expired()) {
            return;
        }
    }
    m_subject.Notify(id, 1);
}

}  // namespace GUI
