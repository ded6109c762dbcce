#pragma once

#include "API_Export.h"
#include "SDI_CoordinatePoint.h"

#include <vector>

namespace GMP {
class Point3DC;
}

namespace GSV {

/// A map point, metres. In plan views east and north; in section views east is the distance across or along, and north
/// is 0. An item at an empty point exists but is not drawn.
class VELLOR_EXPORT CoordPntC : public SDI::CoordinatePointC {
public:
    CoordPntC() = default;
    /// North first: a section point is (0.0, offset, height).
    CoordPntC(double north, double east, double height) : CoordinatePointC(north, east, height) {}
    CoordPntC(const SDI::CoordinatePointC& point) : CoordinatePointC(point) {}
    CoordPntC(const GMP::Point3DC& point);  ///< x is east, y is north
};

class CoordPntVecT {
public:
    CoordPntVecT() = default;
    CoordPntVecT(const CoordPntC& from, const CoordPntC& to) : m_points{from, to} {}

    std::size_t size() const { return m_points.size(); }
    CoordPntC& operator[](std::size_t index) { return m_points[index]; }
    const CoordPntC& operator[](std::size_t index) const { return m_points[index]; }
    void push_back(const CoordPntC& point) { m_points.push_back(point); }
    auto begin() const { return m_points.begin(); }
    auto end() const { return m_points.end(); }

private:
    std::vector<CoordPntC> m_points;
};

}  // namespace GSV
