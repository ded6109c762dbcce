#pragma once

#include "GMP_Point3D.h"

#include <cmath>

namespace GMP {

/// A movement, turn or scaling of plan and heights.
struct MovementT {
    double xx = 1.0, xy = 0.0, x0 = 0.0;
    double yx = 0.0, yy = 1.0, y0 = 0.0;
    double zz = 1.0, z0 = 0.0;

    double GetDeterminant() const { return xx * yy - xy * yx; }
    bool Mirrors() const { return GetDeterminant() < 0.0; }
    /// Exactly 1 for a turn, so that lengths and radii survive it.
    double GetScale() const
    {
        const double scale = std::abs(GetDeterminant());
        return std::abs(scale - 1.0) < 1e-14 ? 1.0 : std::sqrt(scale);
    }
    /// Circles stay circles.
    bool KeepsShape() const
    {
        const double scale = std::abs(GetDeterminant());
        return std::abs(xx * xx + yx * yx - scale) <= 1e-12 * scale && std::abs(xx * xy + yx * yy) <= 1e-12 * scale;
    }
    void Apply(Point3DC& point) const
    {
        const double x = point.GetX();
        const double y = point.GetY();
        point.SetX(xx * x + xy * y + x0);
        point.SetY(yx * x + yy * y + y0);
        point.SetZ(zz * point.GetZ() + z0);
    }
    double Turn(double direction) const
    {
        const double x = std::cos(direction);
        const double y = std::sin(direction);
        return std::atan2(yx * x + yy * y, xx * x + xy * y);
    }
};

}  // namespace GMP
