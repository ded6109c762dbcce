#pragma once

#include "API_Export.h"
#include "OS_Stream.h"

#include <limits>

namespace GMP {

class Point3DC;

/// Box in x, y and z. An empty one has the largest double as its minimum and the negative of that as its maximum.
class VELLOR_EXPORT ExtentC {
public:
    ExtentC() { Reset(); }
    void Reset();
    /// An undefined z is left out.
    void Add(double x, double y, double z);
    void Add(const ExtentC& other);

    /// 0 x, 1 y, 2 z.
    double GetMin(int axis) const { return m_min[axis]; }
    double GetMax(int axis) const { return m_max[axis]; }
    bool IsEmpty() const { return m_min[0] > m_max[0]; }
    /// In plan, border inside.
    HRESULT Contains(const Point3DC& point, bool& contains) const;
    /// In plan, touching counts.
    bool Overlaps(const ExtentC& other) const;

private:
    double m_min[3];
    double m_max[3];
};

}  // namespace GMP
