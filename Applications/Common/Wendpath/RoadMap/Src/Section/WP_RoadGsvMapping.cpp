/*
 * Keeps two maps in step, from road element to map item and back, so that a redraw can reuse
 * items. A drawing marks all as unused, claims those it needs with Use or Add, and collects the
 * rest with TakeUnused.
 */
#include "WP_RoadGsvMapping.h"

namespace WP {

void Road2GsvMappingC::Add(TypeT type, int gsvId, unsigned roadId)
{
    const KeyT key(type, roadId);
    if (const auto old = m_items.find(key); old != m_items.end()) {
        // The replaced item must not lead back to this element any more.
        m_keys.erase(old->second.m_iGsvId);
    }
    m_items[key] = {gsvId, false};
    m_keys[gsvId] = key;
}

std::optional<int> Road2GsvMappingC::Use(TypeT type, unsigned roadId)
{
    const auto item = m_items.find({type, roadId});
    if (item == m_items.end()) {
        return std::nullopt;
    }
    item->second.m_bUnused = false;
    return item->second.m_iGsvId;
}

std::optional<unsigned> Road2GsvMappingC::FindRoadId(TypeT type, int gsvId) const
{
    const auto key = m_keys.find(gsvId);
    return key == m_keys.end() || key->second.first != type ? std::nullopt : std::optional(key->second.second);
}

void Road2GsvMappingC::SetAllUnused()
{
    for (auto& [key, item] : m_items) {
        item.m_bUnused = true;
    }
}

std::vector<int> Road2GsvMappingC::TakeUnused()
{
    std::vector<int> unused;
    std::erase_if(m_items, [&](const auto& entry) {
        if (entry.second.m_bUnused) {
            unused.push_back(entry.second.m_iGsvId);
            // Both directions go together, or FindRoadId would still answer for an item that is
            // about to be removed.
            m_keys.erase(entry.second.m_iGsvId);
        }
        return entry.second.m_bUnused;
    });
    return unused;
}

}  // namespace WP
