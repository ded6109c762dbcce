#include "PWZ_PointGrid.h"

#include <algorithm>
#include <cmath>

namespace PWZ {
namespace {

std::int64_t GetIndex(double coordinate, double cell)
{
    return static_cast<std::int64_t>(std::floor(coordinate / cell));
}

}  // namespace

void PointGridC::Build(std::vector<PointC> points)
{
    m_points = std::move(points);
    m_cells.clear();
    m_dArea = 1.0;
    m_dHeightRange = 0.0;
    m_eastwards.clear();
    for (int i = 0; i < static_cast<int>(m_points.size()); ++i) {
        const PointC& point = m_points[i];
        m_eastwards.push_back({point.GetX(), point.GetY(), i});
        m_cells[GetKey(GetIndex(point.GetX(), CELL), GetIndex(point.GetY(), CELL))].push_back(i);
    }
    std::ranges::stable_sort(m_eastwards, {}, &PlaceT::m_dX);
    if (m_points.empty()) {
        return;
    }
    const auto count = static_cast<double>(m_points.size());
    double middleX = 0.0, middleY = 0.0;
    for (const PointC& point : m_points) {
        middleX += point.GetX() / count;
        middleY += point.GetY() / count;
    }
    double lowest = INFINITY, highest = -INFINITY;
    for (const PointC& point : m_points) {
        const double dX = point.GetX() - middleX;
        const double dY = point.GetY() - middleY;
        m_dArea = std::max(m_dArea, 2.0 * (dX * dX + dY * dY));
        if (point.Is3D()) {
            lowest = std::min(lowest, point.GetZ());
            highest = std::max(highest, point.GetZ());
        }
    }
    m_dHeightRange = std::max(0.0, highest - lowest);
}

int PointGridC::FindNearest(const PointC& place, double radius, double heightTolerance, int end) const
{
    int nearest = -1;
    double shortest = radius * radius;
    for (auto column = GetIndex(place.GetX() - radius, CELL); column <= GetIndex(place.GetX() + radius, CELL);
         ++column) {
        for (auto row = GetIndex(place.GetY() - radius, CELL); row <= GetIndex(place.GetY() + radius, CELL); ++row) {
            const auto cell = m_cells.find(GetKey(column, row));
            if (cell == m_cells.end()) {
                continue;
            }
            for (const int i : cell->second) {
                const double dX = m_points[i].GetX() - place.GetX();
                const double dY = m_points[i].GetY() - place.GetY();
                // Without a height on either side the comparison is false.
                const bool isOther = std::abs(m_points[i].GetZ() - place.GetZ()) > heightTolerance;
                if (i < end && !isOther && dX * dX + dY * dY <= shortest) {
                    nearest = shortest == dX * dX + dY * dY && nearest >= 0 ? nearest : i;
                    shortest = dX * dX + dY * dY;
                }
            }
        }
    }
    return nearest;
}

void PointGridC::ForEachPair(double length, double tolerance, const PairVisitorT& visit) const
{
    const double longest = length + tolerance;
    const double shortest = std::max(0.0, length - tolerance);
    const double middle = (longest * longest + shortest * shortest) / 2.0;
    const double halfWidth = longest * longest - middle;
    for (auto first = m_eastwards.begin(); first != m_eastwards.end(); ++first) {
        const auto end = std::upper_bound(first, m_eastwards.end(), first->m_dX + longest,
                                          [](double x, const PlaceT& place) { return x < place.m_dX; });
        for (auto second = first + 1; second < end; ++second) {
            const double dX = second->m_dX - first->m_dX;
            const double dY = second->m_dY - first->m_dY;
            // One test that nearly always fails is five times as quick as two that often don't.
            if (std::abs(dX * dX + dY * dY - middle) <= halfWidth && !visit(first->m_iPoint, second->m_iPoint)) {
                return;
            }
        }
    }
}

}  // namespace PWZ
