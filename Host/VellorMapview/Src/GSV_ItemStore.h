#pragma once

#include "API_String.h"
#include "GSV_AppDataManager.h"
#include "GSV_ObjectKey.h"

#include <cstdint>
#include <functional>
#include <span>
#include <string>
#include <unordered_map>
#include <vector>

namespace GSV {

enum class ItemKindT : std::uint8_t { Removed, Point, Symbol, Line, Segment, Polyline, Arrow, DirectionArrow };

struct PlacedT {
    double north, east, height;
};

/// One item; small, because there may be millions.
struct ItemT {
    std::int32_t m_iId = 0;
    std::uint32_t m_uFirst = 0;  ///< of its coordinates in the pool
    std::uint32_t m_uCount = 0;
    std::uint16_t m_uColour = 0;  ///< in the table of colours
    std::int16_t m_iForm = 0;     ///< symbol, size of a point or style of an arrow
    ItemKindT m_kind = ItemKindT::Removed;
    std::uint8_t m_uLayer = 0;
    std::uint8_t m_uLineStyle = 0;
    std::uint8_t m_uFlags = 0;
};

AppDataKindT GetAppDataKind(const ItemT& item);
inline bool IsPointItem(const ItemT& item)
{
    return GetAppDataKind(item) == ADK_Point;
}

/// What a direction arrow follows: an item of the map or a line of a job.
struct FollowedT {
    int m_iItem = 0;
    ObjectKeyC m_object;
    double m_dSize = 2.0;
};

/// All items of one map in the order of their ids, and one pool for the coordinates.
class ItemStoreC {
public:
    struct LookT {
        ItemKindT m_kind = ItemKindT::Removed;
        int m_iForm = 0;
        int m_iLineStyle = 0;
        const char* m_szColour = nullptr;
        int m_iFlags = 0;
    };

    int Add(int layer, const LookT& look, std::span<const CoordPntC> points, const StringC& label);
    int AddFollower(int layer, const LookT& look, const FollowedT& followed);
    bool Remove(int layer, int id);
    void Clear(int layer);
    void ClearAll();

    /// The item of this layer; null for an unknown id.
    ItemT* Find(int layer, int id);
    const ItemT* Find(int layer, int id) const { return const_cast<ItemStoreC*>(this)->Find(layer, id); }
    const ItemT* Find(int id) const;

    void SetPoints(ItemT& item, std::span<const CoordPntC> points);
    void SetColour(ItemT& item, const char* colour) { item.m_uColour = InternColour(colour); }
    void SetLabel(int id, const StringC& label);

    std::span<const PlacedT> GetPoints(const ItemT& item) const
    {
        return {m_pool.data() + item.m_uFirst, item.m_uCount};
    }
    const std::string& GetColour(const ItemT& item) const { return m_colours[item.m_uColour]; }
    const std::vector<std::string>& GetColours() const { return m_colours; }
    const StringC* GetLabel(int id) const;
    const FollowedT* GetFollowed(int id) const;

    /// Removed ones included.
    const std::vector<ItemT>& GetItems() const { return m_items; }
    /// Called after items were removed.
    void SetRemovalHandler(std::function<void()> handler) { m_onRemoved = std::move(handler); }

    unsigned GetRevision() const { return m_uRevision; }
    void NoteChange() { ++m_uRevision; }

private:
    std::uint16_t InternColour(const char* colour);
    void Drop(ItemT& item);
    void FinishRemoval();
    void CompactPool();

    int m_iLastId = 0;
    std::vector<ItemT> m_items;
    std::size_t m_uRemoved = 0;  ///< still in the list
    std::vector<PlacedT> m_pool;
    std::size_t m_uWasted = 0;  ///< coordinates in the pool that no item uses any more
    std::function<void()> m_onRemoved;
    std::vector<std::string> m_colours;
    std::unordered_map<std::string, std::uint16_t> m_colourIndex;
    std::string m_strLastColour;  ///< as given; mostly the next one is the same
    std::uint16_t m_uLastColour = 0;
    std::unordered_map<int, StringC> m_labels;
    std::unordered_map<int, FollowedT> m_followed;
    unsigned m_uRevision = 0;
};

}  // namespace GSV
