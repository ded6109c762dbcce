#pragma once

#include <cstddef>

namespace GMP {

/// Whether a way out crosses the ring an odd number of times; x and y are the members that hold them.
template <class VertexT, class RingT>
bool IsInPolygon(const VertexT& place, const RingT& ring, double VertexT::*x, double VertexT::*y)
{
    // Each side owns its lower end only, so that a corner level with the place counts once.
    bool isInside = false;
    for (std::size_t i = 0, before = ring.size() - 1; i < ring.size(); before = i++) {
        const VertexT &a = ring[before], &b = ring[i];
        if ((a.*y > place.*y) != (b.*y > place.*y) &&
            place.*x < a.*x + (b.*x - a.*x) * (place.*y - a.*y) / (b.*y - a.*y)) {
            isInside = !isInside;
        }
    }
    return isInside;
}

}  // namespace GMP
