#include "GSV_ItemStore.h"

#include "GSV_Colour.h"

#include <limits>

namespace GSV {

int ItemStoreC::Append(ItemT item, std::span<const CoordPntC> points)
{
    item.m_uFirst = static_cast<std::uint32_t>(m_pool.size());
    item.m_uCount = static_cast<std::uint32_t>(points.size());
    for (const CoordPntC& point : points) {
        m_pool.push_back({point.GetNorthing(), point.GetEasting(), point.GetHeight()});
    }
    m_items.push_back(item);
    ++m_uLive;
    NoteChange();
    return m_iFirstId + static_cast<int>(m_items.size()) - 1;
}

int ItemStoreC::Add(int layer, const LookT& look, std::span<const CoordPntC> points, const StringC& label)
{
    ItemT item;
    item.m_kind = look.m_kind;
    item.m_iForm = static_cast<std::int16_t>(look.m_iForm);
    item.m_uLineStyle = static_cast<std::uint8_t>(look.m_iLineStyle);
    item.m_uFlags = static_cast<std::uint8_t>(look.m_iFlags);
    item.m_uLayer = static_cast<std::uint8_t>(layer);
    item.m_uColour = InternColour(look.m_szColour);

    const int id = Append(item, points);
    if (!label.IsEmpty()) {
        m_labels[id] = label;
    }
    return id;
}

int ItemStoreC::AddFollower(int layer, const LookT& look, const FollowedT& followed)
{
    const int id = Add(layer, look, {}, StringC());
    m_followed[id] = followed;
    return id;
}

ItemT* ItemStoreC::Find(int layer, int id)
{
    const long long index = static_cast<long long>(id) - m_iFirstId;
    if (index < 0 || index >= static_cast<long long>(m_items.size())) {
        return nullptr;
    }
    ItemT& item = m_items[static_cast<std::size_t>(index)];
    return item.m_kind != ItemKindT::Removed && item.m_uLayer == layer ? &item : nullptr;
}

const ItemT* ItemStoreC::Find(int id) const
{
    const long long index = static_cast<long long>(id) - m_iFirstId;
    if (index < 0 || index >= static_cast<long long>(m_items.size())) {
        return nullptr;
    }
    const ItemT& item = m_items[static_cast<std::size_t>(index)];
    return item.m_kind != ItemKindT::Removed ? &item : nullptr;
}

void ItemStoreC::Drop(int id, ItemT& item)
{
    m_uWasted += item.m_uCount;
    item = ItemT();
    m_labels.erase(id);
    m_followed.erase(id);
    --m_uLive;
}

void ItemStoreC::ReleaseIfEmpty()
{
    if (m_uLive == 0) {
        m_iFirstId += static_cast<int>(m_items.size());
        m_items = {};
        m_pool = {};
        m_uWasted = 0;
    } else if (m_uWasted > 100000 && m_uWasted > m_pool.size() / 2) {
        Compact();
    }
}

void ItemStoreC::Compact()
{
    std::vector<PlacedT> pool;
    pool.reserve(m_pool.size() - m_uWasted);
    for (ItemT& item : m_items) {
        const auto points = GetPoints(item);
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
    Drop(id, *item);
    ReleaseIfEmpty();
    NoteChange();
    return true;
}

void ItemStoreC::Clear(int layer)
{
    int id = m_iFirstId;
    for (ItemT& item : m_items) {
        if (item.m_kind != ItemKindT::Removed && item.m_uLayer == layer) {
            Drop(id, item);
        }
        ++id;
    }
    ReleaseIfEmpty();
    NoteChange();
}

void ItemStoreC::ClearAll()
{
    m_labels.clear();
    m_followed.clear();
    m_uLive = 0;
    ReleaseIfEmpty();
    NoteChange();
}

void ItemStoreC::SetPoints(ItemT& item, std::span<const CoordPntC> points)
{
    if (points.size() > item.m_uCount) {
        m_uWasted += item.m_uCount;
        item.m_uFirst = static_cast<std::uint32_t>(m_pool.size());
        m_pool.resize(m_pool.size() + points.size());
    } else {
        m_uWasted += item.m_uCount - points.size();
    }
    item.m_uCount = static_cast<std::uint32_t>(points.size());
    PlacedT* place = m_pool.data() + item.m_uFirst;
    for (const CoordPntC& point : points) {
        *place++ = {point.GetNorthing(), point.GetEasting(), point.GetHeight()};
    }
    ReleaseIfEmpty();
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
    if (!m_colours.empty() && given == m_strLastColour) {
        return m_uLastColour;
    }
    const std::string shown = ToSvgColour(given);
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
