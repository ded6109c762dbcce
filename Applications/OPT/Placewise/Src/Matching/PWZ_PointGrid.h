#pragma once

#include "PWZ_Point.h"

#include <climits>
#include <cstdint>
#include <functional>
#include <unordered_map>
#include <vector>

namespace PWZ {

/// Many points, to be found by their place and by the distances between them.
class PointGridC {
public:
    void Build(std::vector<PointC> points);

    const std::vector<PointC>& GetPoints() const { return m_points; }
    /// The nearest in plan within the radius and, where both have one, with a height within the tolerance; -1 for none.
    /// @param end of the points that are asked
    int FindNearest(const PointC& place, double radius, double heightTolerance, int end = INT_MAX) const;
    /// All pairs this far apart in plan. The visitor answers false to stop.
    using PairVisitorT = std::function<bool(int first, int second)>;
    void ForEachPair(double length, double tolerance, const PairVisitorT& visit) const;
    /// On which all would lie as densely as most of them do around their middle, whichever way a row of them runs.
    /// Never below a square metre.
    double GetArea() const { return m_dArea; }
    /// In which all heights would lie as densely as most of them do.
    double GetHeightRange() const { return m_dHeightRange; }

private:
    static constexpr double CELL = 1.0;

    static std::int64_t GetKey(std::int64_t column, std::int64_t row) { return (column << 32) ^ (row & 0xffffffff); }

    struct PlaceT {
        double m_dX;
        double m_dY;
        int m_iEastwards;  ///< its place in that order
    };
    /// From west to east, close together in memory: pairs take most of the time.
    struct StripT {
        double m_dSouth;
        double m_dNorth;
        std::vector<PlaceT> m_places;
    };

    void BuildStrips();
    void MeasureExtents();
    std::vector<int> FindEastOf(int first, double shortest, double longest) const;

    std::vector<PointC> m_points;
    std::vector<int> m_eastwards;  ///< the points from west to east
    std::vector<StripT> m_strips;  ///< with equally many points
    std::unordered_map<std::int64_t, std::vector<int>> m_cells;
    double m_dArea = 1.0;
    double m_dHeightRange = 0.0;
};

}  // namespace PWZ
