#pragma once

#include "API_Export.h"
#include "GMP_Point3D.h"

#include <vector>

namespace GMP {

/// Crossings, in the order found.
class VELLOR_EXPORT PointCollectionC {
public:
    HRESULT Clear();
    unsigned GetCount() const { return static_cast<unsigned>(m_items.size()); }
    void Append(const Point3DC& point, double along, double alongOther)
    {
        m_items.push_back({point, along, alongOther});
    }
    /// With the distances from the starts of the intersecting and the other segment, negative behind them.
    bool GetItem(unsigned index, Point3DC& point, double* along = nullptr, double* alongOther = nullptr) const;

private:
    struct ItemT {
        Point3DC m_point;
        double m_dAlong;
        double m_dAlongOther;
    };
    std::vector<ItemT> m_items;
};

}  // namespace GMP
