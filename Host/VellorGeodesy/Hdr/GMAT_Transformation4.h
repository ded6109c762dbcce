#pragma once

#include "API_Export.h"

#include <array>

namespace GMAT {

/// 4×4 doubles, row by row; acts on columns (x, y, z, 1).
class VELLOR_EXPORT Transformation4C {
public:
    Transformation4C();  ///< identity
    Transformation4C(double m00, double m01, double m02, double m03, double m10, double m11, double m12, double m13,
                     double m20, double m21, double m22, double m23, double m30, double m31, double m32, double m33);
    Transformation4C(const double row0[4], const double row1[4], const double row2[4], const double row3[4]);

    const double* GetRow(int row) const { return m_rows[static_cast<std::size_t>(row)].data(); }
    /// In place; false, and unchanged, without an inverse.
    bool Invert();
    /// Divided by the fourth coordinate.
    void Transform(double& x, double& y, double& z) const;

private:
    std::array<std::array<double, 4>, 4> m_rows;
};

}  // namespace GMAT
