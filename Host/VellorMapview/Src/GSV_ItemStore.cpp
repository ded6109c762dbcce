/*
 * Items lie in one vector sorted by id, and each points by start and count into a shared pool of
 * coordinates; labels, followed objects and colour names are kept in tables beside them. Removal
 * only marks an item and counts its coordinates as wasted, and list and pool are tidied once
 * enough has gathered. Adding, removing or setting points can move items or coordinates, so
 * pointers and spans must not be kept across such calls.
 */
#include "GSV_ItemStore.h"

#include "GSV_Colour.h"

#include <limits>

namespace GSV {

AppDataKindT GetAppDataKind(const ItemT& item)
{
    switch (item.m_kind) {
        case ItemKindT::Point:
        case ItemKindT::Symbol:
            return ADK_Point;
        case ItemKindT::Line:
        case ItemKindT::Segment:
            return ADK_Line;
        case ItemKindT::Polyline:
            return ADK_Polyline;
        default:
            // Removed items end here too, so callers have to skip them first.
            return ADK_Arrow;
    }
}

int ItemStoreC::Add(int layer, const LookT& look, std::span<const CoordPntC> points, const StringC& label)
{
    ItemT item;
    // Ids only rise, even after ClearAll, so appending keeps the vector sorted, as Find needs it.
    item.m_iId = ++m_iLastId;
    // Taken before the points are appended: with 10 places in the pool, 3 new points give start 10
    // and count 3.
    item.m_uFirst = static_cast<std::uint32_t>(m_pool.size());
    item.m_uCount = static_cast<std::uint32_t>(points.size());
    item.m_kind = look.m_kind;
    item.m_iForm = static_cast<std::int16_t>(look.m_iForm);
    item.m_uLineStyle = static_cast<std::uint8_t>(look.m_iLineStyle);
    item.m_uFlags = static_cast<std::uint8_t>(look.m_iFlags);
    item.m_uLayer = static_cast<std::uint8_t>(layer);
    item.m_uColour = InternColour(look.m_szColour);
    for (const CoordPntC& point : points) {
        m_pool.push_back({point.GetNorthing(), point.GetEasting(), point.GetHeight()});
    }
    m_items.push_back(item);
    if (!label.IsEmpty()) {
        m_labels[item.m_iId] = label;
    }
    NoteChange();
    return item.m_iId;
}

int ItemStoreC::AddFollower(int layer, const LookT& look, const FollowedT& followed)
{
    const int id = Add(layer, look, {}, StringC());
    m_followed[id] = followed;
    return id;
}

const ItemT* ItemStoreC::Find(int id) const
{
    if (m_items.empty()) {
        return nullptr;
    }
    // Mostly no id is missing before this one.
    const long long index = static_cast<long long>(id) - m_items.front().m_iId;
    // With ids 1, 2, 3 the guess for id 3 is index 2 and hits. With 1, 2, 5 the guess for id 5 is
    // index 4, past the end, and the binary search finds it.
    auto item = index >= 0 && index < static_cast<long long>(m_items.size()) ? m_items.begin() + index : m_items.end();
    if (item == m_items.end() || item->m_iId != id) {
        item = std::ranges::lower_bound(m_items, id, {}, &ItemT::m_iId);
    }
    return item != m_items.end() && item->m_iId == id && item->m_kind != ItemKindT::Removed ? &*item : nullptr;
}

ItemT* ItemStoreC::Find(int layer, int id)
{
    const ItemT* item = std::as_const(*this).Find(id);
    return item != nullptr && item->m_uLayer == layer ? const_cast<ItemT*>(item) : nullptr;
}

// The slot stays in the list, so Clear can go on iterating. Call it once for an item, or the
// counts go wrong, and FinishRemoval afterwards.
void ItemStoreC::Drop(ItemT& item)
{
    m_uWasted += item.m_uCount;
    item.m_uCount = 0;
    item.m_kind = ItemKindT::Removed;
    m_labels.erase(item.m_iId);
    m_followed.erase(item.m_iId);
    ++m_uRemoved;
}

/// Screens that redraw some items at every position run for months.
void ItemStoreC::FinishRemoval()
{
    if (m_uRemoved == m_items.size()) {
        m_items = {};
        m_pool = {};
        m_uRemoved = 0;
        m_uWasted = 0;
    } else if (m_uRemoved > 1000 && m_uRemoved > m_items.size() / 2) {
        // Erasing keeps the order of ids. With 1,001 removed, a list of 1,500 is tidied, one of
        // 3,000 not yet.
        std::erase_if(m_items, [](const ItemT& item) { return item.m_kind == ItemKindT::Removed; });
        m_uRemoved = 0;
    }
    CompactPool();
    NoteChange();
    // Last, when list and pool are consistent again; Clear gets here even if the layer had no
    // items.
    if (m_onRemoved) {
        m_onRemoved();
    }
}

void ItemStoreC::CompactPool()
{
    // Copying waits until half the pool is waste: of 30,000 places, 12,000 wasted ones stay,
    // 15,000 are dropped.
    if (m_uWasted < 10000 || m_uWasted < m_pool.size() / 2) {
        return;
    }
    std::vector<PlacedT> pool;
    pool.reserve(m_pool.size() - m_uWasted);
    for (ItemT& item : m_items) {
        const auto points = GetPoints(item);
        // Only after GetPoints, which still needs the old start in the old pool.
        item.m_uFirst = static_cast<std::uint32_t>(pool.size());
        pool.insert(pool.end(), points.begin(), points.end());
    }
    m_pool = std::move(pool);
    m_uWasted = 0;
}

bool ItemStoreC::Remove(int layer, int id)
{
    ItemT* item = Find(layer, id);
    if (item == nullptr) {
        return false;
    }
    Drop(*item);
    FinishRemoval();
    return true;
}

void ItemStoreC::Clear(int layer)
{
    for (ItemT& item : m_items) {
        if (item.m_kind != ItemKindT::Removed && item.m_uLayer == layer) {
            Drop(item);
        }
    }
    FinishRemoval();
}

void ItemStoreC::ClearAll()
{
    m_labels.clear();
    m_followed.clear();
    // Counting all items as removed makes FinishRemoval empty list and pool without dropping each
    // one.
    m_uRemoved = m_items.size();
    FinishRemoval();
}

void ItemStoreC::SetPoints(ItemT& item, std::span<const CoordPntC> points)
{
    // Points that fit overwrite the old ones, others go to the end of the pool. An item with 5
    // points wastes 2 when given 3, and all 5 when given 8.
    if (points.size() > item.m_uCount) {
        m_uWasted += item.m_uCount;
        item.m_uFirst = static_cast<std::uint32_t>(m_pool.size());
        m_pool.resize(m_pool.size() + points.size());
    } else {
        m_uWasted += item.m_uCount - points.size();
    }
    item.m_uCount = static_cast<std::uint32_t>(points.size());
    // Only after the resize, which may move the pool.
    PlacedT* place = m_pool.data() + item.m_uFirst;
    for (const CoordPntC& point : points) {
        *place++ = {point.GetNorthing(), point.GetEasting(), point.GetHeight()};
    }
    CompactPool();
    NoteChange();
}

void ItemStoreC::SetLabel(int id, const StringC& label)
{
    if (label.IsEmpty()) {
        m_labels.erase(id);
    } else {
        m_labels[id] = label;
    }
    NoteChange();
}

const StringC* ItemStoreC::GetLabel(int id) const
{
    const auto found = m_labels.find(id);
    return found == m_labels.end() ? nullptr : &found->second;
}

const FollowedT* ItemStoreC::GetFollowed(int id) const
{
    const auto found = m_followed.find(id);
    return found == m_followed.end() ? nullptr : &found->second;
}

std::uint16_t ItemStoreC::InternColour(const char* colour)
{
    const std::string_view given = colour != nullptr ? colour : "black";
    // Before the first colour, index 0 has no entry yet, hence the check for an empty table.
    if (!m_colours.empty() && given == m_strLastColour) {
        return m_uLastColour;
    }
    const std::string shown = ToSvgColour(given);
    // The size of the table is the index that push_back gives a new colour. Entries are never
    // removed, because items refer to them by index.
    const auto [place, isNew] = m_colourIndex.try_emplace(shown, static_cast<std::uint16_t>(m_colours.size()));
    if (isNew) {
        // A colour scale has some hundred steps; should somebody really use more than 65,535, they become the first.
        if (m_colours.size() > std::numeric_limits<std::uint16_t>::max()) {
            place->second = 0;
        } else {
            m_colours.push_back(shown);
        }
    }
    m_strLastColour = given;
    m_uLastColour = place->second;
    return m_uLastColour;
}

}  // namespace GSV
