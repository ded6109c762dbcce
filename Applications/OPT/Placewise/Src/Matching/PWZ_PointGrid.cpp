/*
 * Finds points by place through square cells, and pairs by their distance through strips that run
 * from west to east. Build has to come first and replaces everything: it stores the points, then
 * derives the cells, the strips and the extents from them. Two numberings are in use, the index in
 * m_points, which callers see, and the place in m_eastwards, which FindEastOf takes and returns;
 * ForEachPair translates between them.
 */
#include "PWZ_PointGrid.h"

#include "GMAT_Constants.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace PWZ {
namespace {

std::int64_t GetIndex(double coordinate, double cell)
{
    // Rounds down, not towards zero: -0.3 lies in cell -1 and 0.3 in cell 0, so that the cells at
    // zero are no wider than others.
    return static_cast<std::int64_t>(std::floor(coordinate / cell));
}

/// The value below which this share of them lies; 0 without any.
double GetQuantile(std::vector<double>& values, double share)
{
    if (values.empty()) {
        return 0.0;
    }
    // The share must stay below 1, or the place would be the end. Half of four values gives index
    // 2. The values are reordered.
    const auto place = values.begin() + static_cast<std::ptrdiff_t>(share * static_cast<double>(values.size()));
    std::ranges::nth_element(values, place);
    return *place;
}

}  // namespace

void PointGridC::Build(std::vector<PointC> points)
{
    m_points = std::move(points);
    m_cells.clear();
    for (int i = 0; i < static_cast<int>(m_points.size()); ++i) {
        const PointC& point = m_points[i];
        m_cells[GetKey(GetIndex(point.GetX(), CELL), GetIndex(point.GetY(), CELL))].push_back(i);
    }
    BuildStrips();
    MeasureExtents();
}

/// A mast or a church in the next village says nothing about how densely the others lie.
void PointGridC::MeasureExtents()
{
    constexpr double most = 0.75;

    std::vector<double> eastings, northings, heights, squares;
    for (const PointC& point : m_points) {
        eastings.push_back(point.GetX());
        northings.push_back(point.GetY());
        if (point.Is3D()) {
            heights.push_back(point.GetZ());
        }
    }
    // Medians, which a few far points hardly move.
    const PointC middle(GetQuantile(eastings, 0.5), GetQuantile(northings, 0.5), 0.0);
    for (const PointC& point : m_points) {
        squares.push_back(std::pow(GetPlanDistance(middle, point), 2));
    }
    // The circle that holds three quarters of the points, enlarged to hold all at that density:
    // with a radius of 10 it is 314 / 0.75 = 419.
    m_dArea = std::max(1.0, GMAT::PI * GetQuantile(squares, most) / most);
    // From the eighth to the seven eighths, enlarged likewise: heights 0 to 15 in steps of 1 give
    // (14 - 2) / 0.75 = 16. Without heights it is 0.
    m_dHeightRange = (GetQuantile(heights, 0.5 + most / 2.0) - GetQuantile(heights, 0.5 - most / 2.0)) / most;
}

void PointGridC::BuildStrips()
{
    constexpr std::size_t pointsInStrip = 4096;

    m_eastwards.resize(m_points.size());
    std::iota(m_eastwards.begin(), m_eastwards.end(), 0);
    std::ranges::stable_sort(m_eastwards, {}, [this](int point) { return m_points[point].GetX(); });

    std::vector<PlaceT> northwards;
    for (const int point : m_eastwards) {
        // The size before adding is the point's place in m_eastwards.
        northwards.push_back({m_points[point].GetX(), m_points[point].GetY(), static_cast<int>(northwards.size())});
    }
    std::ranges::sort(northwards, {}, &PlaceT::m_dY);
    m_strips.clear();
    for (std::size_t begin = 0; begin < northwards.size(); begin += pointsInStrip) {
        const std::size_t end = std::min(begin + pointsInStrip, northwards.size());
        // The limits are read while the points still lie from south to north; the sort below ends
        // that order.
        StripT strip{
            northwards[begin].m_dY, northwards[end - 1].m_dY, {northwards.begin() + begin, northwards.begin() + end}};
        // This order is also that of the eastings, on which the binary search in FindEastOf
        // relies.
        std::ranges::sort(strip.m_places, {}, &PlaceT::m_iEastwards);
        m_strips.push_back(std::move(strip));
    }
}

int PointGridC::FindNearest(const PointC& place, double radius, double heightTolerance, int end) const
{
    int nearest = -1;
    double shortest = radius * radius;
    // Visits all cells that the square around the circle touches; the circle itself is tested
    // point by point.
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
                    // A point right at the radius counts. Of several equally near ones the first
                    // visited stays.
                    nearest = shortest == dX * dX + dY * dY && nearest >= 0 ? nearest : i;
                    shortest = dX * dX + dY * dY;
                }
            }
        }
    }
    return nearest;
}

// Each pair comes once, the western point first, with indices into m_points.
void PointGridC::ForEachPair(double length, double tolerance, const PairVisitorT& visit) const
{
    for (int first = 0; first < static_cast<int>(m_eastwards.size()); ++first) {
        // A negative lower limit would turn positive when squared and shut out the closest pairs,
        // hence the 0.
        for (const int second : FindEastOf(first, std::max(0.0, length - tolerance), length + tolerance)) {
            if (!visit(m_eastwards[first], m_eastwards[second])) {
                return;
            }
        }
    }
}

/// Both as numbers from west to east.
std::vector<int> PointGridC::FindEastOf(int first, double shortest, double longest) const
{
    // The ring as one interval of squared distances: from 3 to 5 the middle is 17 and the half
    // width 8, so 9 to 25 pass.
    const double middle = (longest * longest + shortest * shortest) / 2.0;
    const double halfWidth = longest * longest - middle;
    const PointC& point = m_points[m_eastwards[first]];
    std::vector<int> found;
    for (const StripT& strip : m_strips) {
        const double toSouth = point.GetY() - strip.m_dSouth;
        const double toNorth = strip.m_dNorth - point.GetY();
        const double nearest = std::max({0.0, -toSouth, -toNorth});
        // Also keeps the root for the eastern end from a negative value.
        if (nearest > longest) {
            continue;
        }
        // Only where the ring around the first point crosses the strip.
        const double farthest = std::max(toSouth, toNorth);
        // No point of the strip is farther off in northing than this, so the rest must come from
        // easting: with a shortest distance of 5 and at most 3 in northing, the search begins 4 to
        // the east.
        const double begin = point.GetX() + std::sqrt(std::max(0.0, shortest * shortest - farthest * farthest));
        const double end = point.GetX() + std::sqrt(longest * longest - nearest * nearest);
        for (auto place = std::ranges::lower_bound(strip.m_places, begin, {}, &PlaceT::m_dX);
             place != strip.m_places.end() && place->m_dX <= end; ++place) {
            const double dX = place->m_dX - point.GetX();
            const double dY = place->m_dY - point.GetY();
            // One test that nearly always fails is five times as quick as two that often don't.
            if (std::abs(dX * dX + dY * dY - middle) <= halfWidth && place->m_iEastwards > first) {
                found.push_back(place->m_iEastwards);
            }
        }
    }
    // The strips were visited from south to north; this brings their finds into one order from
    // west to east.
    std::ranges::sort(found);
    return found;
}

}  // namespace PWZ
