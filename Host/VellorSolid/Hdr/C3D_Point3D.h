#pragma once

namespace C3D {

/// Job coordinates, metres.
struct Point3DT {
    double x, y, z;

    bool operator==(const Point3DT&) const = default;
};

/// Success of every operation that returns an int.
inline constexpr int C3DRC_S_OK = 0;

}  // namespace C3D
