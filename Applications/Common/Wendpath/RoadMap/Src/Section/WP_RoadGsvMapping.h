#pragma once

#include <map>
#include <optional>
#include <unordered_map>
#include <utility>
#include <vector>

namespace WP {

/// Which map items stand for the nodes and edges of a cross section. Nodes go by the id of their line, edges by that of
/// the line at their left end: so an item lives on while the road is shown at one chainage after the other.
class Road2GsvMappingC {
public:
    enum TypeT { MIT_Node, MIT_Edge };

    /// In place of what stood for the element before.
    void Add(TypeT type, int gsvId, unsigned roadId);
    /// The map item of an element, which counts as in use from now on.
    std::optional<int> Use(TypeT type, unsigned roadId);
    std::optional<unsigned> FindRoadId(TypeT type, int gsvId) const;

    /// Before a section is drawn anew; TakeUnused then gives, and forgets, the items that were not used.
    void SetAllUnused();
    std::vector<int> TakeUnused();

private:
    struct ItemT {
        int m_iGsvId;
        bool m_bUnused;
    };
    using KeyT = std::pair<TypeT, unsigned>;

    std::map<KeyT, ItemT> m_items;
    std::unordered_map<int, KeyT> m_keys;
};

}  // namespace WP
