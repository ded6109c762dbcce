/*
 * Gives a cross section its drawing frame and the order in which its points are drawn.
 */
#include "PCC_Section.h"

#include "API_Assert.h"
#include "GMATEx_Transformations.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace PCC {

GMAT::Transformation4C Section::GetTransformation(unsigned pointIndex) const
{
    Point normal = m_Normal;
    VERIFY(GMATEx::Normalize(normal) > 1e-6);
    constexpr double nearlyVertical = 0.1;
    // An up direction nearly parallel to the normal would leave the frame undefined. From a
    // vertical part of 0.9 on, the y axis takes the place of the z axis.
    const Point up = 1.0 - std::abs(normal.z) <= nearlyVertical ? Point{0.0, 1.0, 0.0} : Point{0.0, 0.0, 1.0};
    const Point centre = pointIndex < m_Moves.size() ? m_Center.Subtract(m_Moves[pointIndex]) : m_Center;
    const auto frame = GMATEx::MakeLocalFrame(centre, centre.MoveAlong(normal, 1.0), up);
    return GMATEx::Multiply(GMATEx::SwapYZ(), frame);
}

std::vector<unsigned> Section::GetDrawingOrder() const
{
    std::vector<unsigned> order(m_Points.GetPointCount());
    std::iota(order.begin(), order.end(), 0U);
    // With five points, two of them with ids, 0 1 2 3 4 becomes 2 3 4 0 1.
    std::ranges::rotate(order, order.begin() + m_Points.GetIdCount());
    return order;
}

}  // namespace PCC
