/*
 * Keeps the selected items in the order they were chosen and counts changes in m_uRevision, by
 * which a change can be noticed without comparing lists. Keys from callers pass through MakeItem
 * before they are searched or stored, so that one object has one key. Tap builds on Select and
 * Deselect and is the one that notifies observers; the other methods change the list silently.
 */
#include "GSV_Selection.h"

#include <algorithm>

namespace GSV {

SelectionC::SelectionC(KindOfItemT kindOfItem) : m_kindOfItem(std::move(kindOfItem)) {}

// Brings a key into its stored form. Application items get their kind from the callback, and a
// point takes the unique id of the point its key leads to, so that two keys for one point compare
// equal.
GLL::SelectionItemC SelectionC::MakeItem(ObjectKeyC object) const
{
    if (object.type == OT_AppData) {
        return GLL::SelectionItemC(object, m_kindOfItem(static_cast<int>(object.id)));
    }
    const GLL::SelectionItemC item(object);
    if (object.type == OT_Point) {
        // The id of a point id leads to its first technical point.
        if (const auto point = item.GetPointRef(); !point.IsNull()) {
            object.id = point.GetUniqueId();
        }
    }
    return GLL::SelectionItemC(object);
}

std::vector<GLL::SelectionItemC>::const_iterator SelectionC::Find(const ObjectKeyC& object) const
{
    return std::ranges::find(m_items, object, &GLL::SelectionItemC::GetKey);
}

unsigned SelectionC::GetCount(ObjectTypeT type) const
{
    return static_cast<unsigned>(
        std::ranges::count_if(m_items, [type](const auto& item) { return item.GetKey().type == type; }));
}

unsigned SelectionC::GetCount(AppDataKindT kind) const
{
    return static_cast<unsigned>(std::ranges::count_if(
        m_items, [kind](const auto& item) { return item.GetKey().type == OT_AppData && item.GetKind() == kind; }));
}

GLL::SelectionItemC SelectionC::GetItem(unsigned index) const
{
    // An index past the end gives a default item instead of an error.
    return index < m_items.size() ? m_items[index] : GLL::SelectionItemC();
}

GLL::SelectionItemC SelectionC::GetItem(ObjectTypeT type, unsigned index) const
{
    for (const auto& item : m_items) {
        // The index is lowered only on a match, since && stops earlier. With index 1 the first
        // match lowers it to 0 and the second is returned.
        if (item.GetKey().type == type && index-- == 0) {
            return item;
        }
    }
    return {};
}

GLL::SelectionItemC SelectionC::GetItem(AppDataKindT kind, unsigned index) const
{
    for (const auto& item : m_items) {
        if (item.GetKey().type == OT_AppData && item.GetKind() == kind && index-- == 0) {
            return item;
        }
    }
    return {};
}

void SelectionC::Select(const ObjectKeyC& object)
{
    const GLL::SelectionItemC item = MakeItem(object);
    if (Find(item.GetKey()) != m_items.end()) {
        return;
    }
    // Reached only for something new, so selecting the same object again changes neither list nor
    // revision.
    if (!m_bSeveral) {
        m_items.clear();
    }
    m_items.push_back(item);
    ++m_uRevision;
}

void SelectionC::Deselect(const ObjectKeyC& object)
{
    if (const auto found = Find(MakeItem(object).GetKey()); found != m_items.end()) {
        m_items.erase(found);
        ++m_uRevision;
    }
}

bool SelectionC::IsSelected(const ObjectKeyC& object) const
{
    return Find(MakeItem(object).GetKey()) != m_items.end();
}

void SelectionC::Clear()
{
    m_items.clear();
    // Counts as a change even if the list was empty.
    ++m_uRevision;
}

void SelectionC::Clear(ObjectTypeT type)
{
    std::erase_if(m_items, [type](const auto& item) { return item.GetKey().type == type; });
    ++m_uRevision;
}

void SelectionC::SetSelectableTypes(const ObjectTypeSetC& types)
{
    m_selectable.clear();
    for (int type = 0; type < OT_None; ++type) {
        m_selectable.push_back(types.Contains(static_cast<ObjectTypeT>(type)));
    }
}

bool SelectionC::IsSelectable(ObjectTypeT type) const
{
    const auto index = static_cast<std::size_t>(type);
    // Until types are set, the empty list allows all of them. Afterwards a type outside the list
    // is refused.
    return m_selectable.empty() || (index < m_selectable.size() && m_selectable[index]);
}

// With several allowed, a second tap takes the object out again; otherwise it stays selected.
// Observers hear of each tap, even one that changed nothing, and get the key as it was passed in.
void SelectionC::Tap(const ObjectKeyC& object)
{
    if (m_bSeveral && IsSelected(object)) {
        Deselect(object);
    } else {
        Select(object);
    }
    m_subject.Notify(static_cast<int>(object.id), object.type);
}

void SelectionC::Forget(const std::function<bool(const ObjectKeyC&)>& gone)
{
    // The test sees keys in their stored form.
    if (std::erase_if(m_items, [&gone](const auto& item) { return gone(item.GetKey()); }) > 0) {
        ++m_uRevision;
    }
}

}  // namespace GSV
