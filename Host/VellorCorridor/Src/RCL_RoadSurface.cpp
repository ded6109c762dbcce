#include "RCL_RoadSurface.h"

#include "GMP_Undefined.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace RCL {
namespace {

/// Nearer to each other lines are above each other: rounding must not turn the face between them around.
constexpr double SAME_OFFSET = 1e-5;

}  // namespace

void RoadSurfaceC::AddLine(double offset, double height)
{
    const auto right =
        std::ranges::find_if(m_nodes, [offset](const NodeT& node) { return node.offset > offset + SAME_OFFSET; });
    m_nodes.insert(right, {offset, height});
}

bool RoadSurfaceC::Covers(double offset) const
{
    return !IsEmpty() && offset >= m_nodes.front().offset - SAME_OFFSET &&
           offset <= m_nodes.back().offset + SAME_OFFSET;
}

RoadSurfaceC::PlaceT RoadSurfaceC::FindVertical(double offset, double height) const
{
    const auto getHeight = [offset, height](const NodeT& a, const NodeT& b) {
        const double width = b.offset - a.offset;
        return width > SAME_OFFSET ? a.height + (b.height - a.height) * (offset - a.offset) / width
                                   : std::clamp(height, std::min(a.height, b.height), std::max(a.height, b.height));
    };
    double nearest = GMP::UNDEFINED;
    for (std::size_t i = 1; i < m_nodes.size(); ++i) {
        const NodeT& a = m_nodes[i - 1];
        const NodeT& b = m_nodes[i];
        if (offset >= a.offset && offset <= b.offset) {
            const double here = getHeight(a, b);
            if (GMP::IsNAN(nearest) || std::abs(here - height) < std::abs(nearest - height)) {
                nearest = here;
            }
        }
    }
    if (GMP::IsNAN(nearest)) {
        const std::size_t end = offset < m_nodes.front().offset ? 1 : m_nodes.size() - 1;
        if (m_nodes[end].offset - m_nodes[end - 1].offset > SAME_OFFSET) {
            nearest = getHeight(m_nodes[end - 1], m_nodes[end]);
        }
    }
    return {offset, nearest, height - nearest};
}

RoadSurfaceC::PlaceT RoadSurfaceC::FindPerpendicular(double offset, double height) const
{
    constexpr double noLength = 1e-8;  // squared

    double nearest = std::numeric_limits<double>::infinity();
    PlaceT place{GMP::UNDEFINED, GMP::UNDEFINED, GMP::UNDEFINED};
    for (std::size_t i = 1; i < m_nodes.size(); ++i) {
        const NodeT& a = m_nodes[i - 1];
        const double width = m_nodes[i].offset - a.offset;
        const double rise = m_nodes[i].height - a.height;
        const double square = width * width + rise * rise;
        const double share =
            square < noLength ? 0.0 : ((offset - a.offset) * width + (height - a.height) * rise) / square;
        const double onEdge = std::clamp(share, 0.0, 1.0);
        const double distance = std::hypot(offset - a.offset - onEdge * width, height - a.height - onEdge * rise);
        if (!(distance < nearest)) {
            continue;
        }
        nearest = distance;
        const bool goesOn = (i == 1 && share < 0.0) || (i + 1 == m_nodes.size() && share > 1.0);
        const double at = goesOn ? share : onEdge;
        place = {a.offset + at * width, a.height + at * rise, 0.0};
        // Beside an upright face what lies left of it counts as above.
        const bool isBelow = std::abs(width) < SAME_OFFSET ? place.offset < offset : height < place.height;
        place.above = std::copysign(std::hypot(offset - place.offset, height - place.height), isBelow ? -1.0 : 1.0);
    }
    return place;
}

}  // namespace RCL
