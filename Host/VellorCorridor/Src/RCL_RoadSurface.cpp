/*
 * Models a road's cross section as a chain of nodes from left to right and finds the place on it
 * that belongs to a point, either straight above or below it or at right angles. AddLine keeps the
 * nodes sorted, and SetSides tells on which sides the layer has lines at all. Beyond the outermost
 * nodes both searches follow the ray from FindContinuation, except where IsMissing says that a
 * side has lost its lines.
 */
#include "RCL_RoadSurface.h"

#include "GMP_Undefined.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace RCL {
namespace {

/// Nearer to each other lines are above each other: rounding must not turn the face between them around.
constexpr double SAME_OFFSET = 1e-5;
/// Between lines nearer to each other there is no slope worth the name: they run at the same place, rounded.
constexpr double SHORTEST_SLOPE = 0.01;

}  // namespace

void RoadSurfaceC::Clear()
{
    m_nodes.clear();
    SetSides(false, false);
}

// The new line goes in front of the first one that lies clearly farther right, so lines at the
// same offset keep the order in which they were added. That order decides which way an upright
// face runs.
void RoadSurfaceC::AddLine(double offset, double height)
{
    const auto right =
        std::ranges::find_if(m_nodes, [offset](const NodeT& node) { return node.offset > offset + SAME_OFFSET; });
    m_nodes.insert(right, {offset, height});
}

void RoadSurfaceC::SetSides(bool left, bool right)
{
    m_bLeft = left;
    m_bRight = right;
}

// A line on the centreline itself counts for neither side.
bool RoadSurfaceC::Reaches(bool right) const
{
    return !m_nodes.empty() && (right ? m_nodes.back().offset > SAME_OFFSET : m_nodes.front().offset < -SAME_OFFSET);
}

bool RoadSurfaceC::Covers(double offset) const
{
    return !IsEmpty() && offset >= m_nodes.front().offset - SAME_OFFSET &&
           offset <= m_nodes.back().offset + SAME_OFFSET;
}

// True where the layer has lines on this side but none was added here. Offsets on the centreline
// are never missing.
bool RoadSurfaceC::IsMissing(double offset) const
{
    return (offset < -SAME_OFFSET && m_bLeft && !Reaches(false)) ||
           (offset > SAME_OFFSET && m_bRight && !Reaches(true));
}

// Goes inwards from the edge until two neighbours are at least 1 cm apart and takes their slope;
// the ray still starts at the outermost node. No result when there are fewer than two nodes or all
// neighbours are too close.
std::optional<RoadSurfaceC::RayT> RoadSurfaceC::FindContinuation(bool right) const
{
    const std::size_t count = m_nodes.size();
    for (std::size_t i = 1; i < count; ++i) {
        const NodeT& outer = m_nodes[right ? count - i : i - 1];
        const NodeT& inner = m_nodes[right ? count - i - 1 : i];
        const double x = outer.offset - inner.offset;
        const double y = outer.height - inner.height;
        if (const double length = std::hypot(x, y); length >= SHORTEST_SLOPE) {
            return RayT{right ? m_nodes.back() : m_nodes.front(), x / length, y / length};
        }
    }
    return std::nullopt;
}

RoadSurfaceC::PlaceT RoadSurfaceC::FindVertical(double offset, double height) const
{
    // On an upright face each height between its ends is on the surface, so the point's own height
    // is taken, limited to the face. This also avoids dividing by a width near 0.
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
            // Where faces overlap at this offset the one nearest to the point wins.
            if (GMP::IsNAN(nearest) || std::abs(here - height) < std::abs(nearest - height)) {
                nearest = here;
            }
        }
    }
    if (GMP::IsNAN(nearest) && !IsMissing(offset)) {
        // Nothing was found between the nodes, so an offset right of the first node lies beyond
        // the last one.
        const auto beyond = FindContinuation(offset > m_nodes.front().offset);
        if (beyond && std::abs(beyond->x) > SAME_OFFSET) {
            // With the outer nodes at (0, 10) and (4, 9.9) the slope is -0.025, and offset 5 gets
            // 9.875. Dividing by x makes this hold for the left side too, where x is negative.
            nearest = beyond->from.height + (offset - beyond->from.offset) * beyond->y / beyond->x;
        }
    }
    return {offset, nearest, height - nearest};
}

RoadSurfaceC::PlaceT RoadSurfaceC::FindPerpendicular(double offset, double height) const
{
    // That is 0.1 mm; shorter pieces would make the division by the square unreliable.
    constexpr double noLength = 1e-8;  // squared

    PlaceT place{GMP::UNDEFINED, GMP::UNDEFINED, GMP::UNDEFINED};
    if (IsMissing(offset)) {
        return place;
    }
    double nearest = std::numeric_limits<double>::infinity();
    bool isUpright = false;
    for (std::size_t i = 1; i < m_nodes.size(); ++i) {
        const NodeT& a = m_nodes[i - 1];
        const double width = m_nodes[i].offset - a.offset;
        const double rise = m_nodes[i].height - a.height;
        const double square = width * width + rise * rise;
        if (square < noLength) {
            continue;  // its place is the end of others
        }
        // Share of the way from a to the next node at which the perpendicular meets the piece. The
        // limits 0 and 1 put the place on an end when it would fall outside.
        const double at = std::clamp(((offset - a.offset) * width + (height - a.height) * rise) / square, 0.0, 1.0);
        const double distance = std::hypot(offset - a.offset - at * width, height - a.height - at * rise);
        if (distance < nearest) {
            nearest = distance;
            place = {a.offset + at * width, a.height + at * rise, 0.0};
            isUpright = std::abs(width) < SAME_OFFSET;
        }
    }
    for (const bool right : {false, true}) {
        const auto beyond = FindContinuation(right);
        // The extension matters just when the nearest place is at the edge, within 1 cm. Elsewhere
        // the surface itself is nearer.
        if (!beyond ||
            std::hypot(place.offset - beyond->from.offset, place.height - beyond->from.height) >= SHORTEST_SLOPE) {
            continue;
        }
        double along = (offset - beyond->from.offset) * beyond->x + (height - beyond->from.height) * beyond->y;
        if (IsMissing(beyond->from.offset + along * beyond->x)) {
            // The foot of the perpendicular may cross the centreline to a side without surface
            // even if the point does not. It is then moved back to offset 0: from -2 with x = 1
            // along becomes 2.
            along = -beyond->from.offset / beyond->x;
        }
        // At 0 or less the foot lies behind the edge, and the place on the surface stays.
        if (along > 0.0) {
            place = {beyond->from.offset + along * beyond->x, beyond->from.height + along * beyond->y, 0.0};
            isUpright = std::abs(beyond->x) < SAME_OFFSET;
        }
    }
    // Beside an upright face what lies left of it counts as above.
    const bool isBelow = isUpright ? place.offset < offset : height < place.height;
    place.above = std::copysign(std::hypot(offset - place.offset, height - place.height), isBelow ? -1.0 : 1.0);
    return place;
}

}  // namespace RCL
