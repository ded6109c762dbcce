#pragma once

#include "QKP_Zones.h"

#include <memory>

namespace QKP {

/// Zones in their order, found by place. The inner zones of a parent follow it.
class ZoneSetC {
public:
    ZoneSetC();
    ~ZoneSetC();

    void Clear();
    void Add(std::shared_ptr<ExclusionZoneC> zone);
    int GetCount() const { return static_cast<int>(m_zones.size()); }
    const std::shared_ptr<ExclusionZoneC>& GetZone(int index) const { return m_zones[static_cast<std::size_t>(index)]; }

    /// Of the zones that contain the place, ascending. In a hole of a parent the parent does not count.
    std::vector<int> FindInside(VertexT place) const;
    /// Of the zones whose boxes overlap this one, ascending.
    std::vector<int> FindAround(const GMP::ExtentC& box) const;

private:
    struct TreeC;

    std::vector<std::shared_ptr<ExclusionZoneC>> m_zones;
    mutable std::unique_ptr<TreeC> m_pTree;  ///< made at the first search
};

}  // namespace QKP
