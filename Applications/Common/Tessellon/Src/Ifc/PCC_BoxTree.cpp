/*
 * Sorts box numbers into a binary tree stored as a flat array, each node directly before its
 * halves. m_uNext leads past a whole subtree, so the searches in the header need no recursion.
 * Only leaves have numbers, and an empty range marks a halved node.
 */
#include "PCC_BoxTree.h"

#include <algorithm>
#include <numeric>

namespace PCC {

void BoxTree::BoxT::Add(const Point& point)
{
    for (const auto axis : {&Point::x, &Point::y, &Point::z}) {
        m_minimum.*axis = std::min(m_minimum.*axis, point.*axis);
        m_maximum.*axis = std::max(m_maximum.*axis, point.*axis);
    }
}

double BoxTree::BoxT::GetSquare(const Point& point) const
{
    // On each axis at most one difference is positive; within the box's range 0.0 wins.
    const double x = std::max({m_minimum.x - point.x, point.x - m_maximum.x, 0.0});
    const double y = std::max({m_minimum.y - point.y, point.y - m_maximum.y, 0.0});
    const double z = std::max({m_minimum.z - point.z, point.z - m_maximum.z, 0.0});
    return x * x + y * y + z * z;
}

bool BoxTree::BoxT::IsAbove(const Point& point) const
{
    // There is no test against the lower z, so a point inside the box counts too.
    return m_minimum.x <= point.x && point.x <= m_maximum.x && m_minimum.y <= point.y && point.y <= m_maximum.y &&
           point.z <= m_maximum.z;
}

BoxTree::BoxTree(const std::vector<BoxT>& boxes) : m_numbers(boxes.size())
{
    std::iota(m_numbers.begin(), m_numbers.end(), 0U);
    if (!boxes.empty()) {
        AddNode(boxes, 0, static_cast<unsigned>(boxes.size()));
    }
}

void BoxTree::AddNode(const std::vector<BoxT>& boxes, unsigned begin, unsigned end)
{
    constexpr unsigned fewest = 8;

    BoxT around;
    for (unsigned i = begin; i < end; ++i) {
        around.Add(boxes[m_numbers[i]].m_minimum);
        around.Add(boxes[m_numbers[i]].m_maximum);
    }
    const bool isHalved = end - begin > fewest;
    // An index, because the calls below grow m_nodes and would invalidate a reference.
    const std::size_t place = m_nodes.size();
    m_nodes.push_back({around, 0, begin, isHalved ? begin : end});
    if (isHalved) {
        const Point size = around.m_maximum.Subtract(around.m_minimum);
        const auto axis = size.x >= std::max(size.y, size.z) ? &Point::x : size.y >= size.z ? &Point::y : &Point::z;
        const auto getMiddle = [&](unsigned number) {
            // Twice the middle, which sorts just the same.
            return boxes[number].m_minimum.*axis + boxes[number].m_maximum.*axis;
        };
        const unsigned half = begin + (end - begin) / 2;
        // Splits by count, so nine boxes become four and five, and even equal middles can't leave
        // a half empty.
        std::nth_element(m_numbers.begin() + begin, m_numbers.begin() + half, m_numbers.begin() + end,
                         [&](unsigned a, unsigned b) { return getMiddle(a) < getMiddle(b); });
        AddNode(boxes, begin, half);
        AddNode(boxes, half, end);
    }
    // Known only now that both halves are stored.
    m_nodes[place].m_uNext = static_cast<unsigned>(m_nodes.size());
}

}  // namespace PCC
