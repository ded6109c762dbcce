/*
 * Builds, inverts and applies 4×4 matrices for points in space. A point gets 1 as its fourth
 * coordinate, goes through all four rows and is divided by the fourth result, so the last row can
 * scale as well.
 */
#include "GMAT_Transformation4.h"

#include <algorithm>
#include <cmath>

namespace GMAT {

Transformation4C::Transformation4C() : Transformation4C(1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1) {}

Transformation4C::Transformation4C(double m00, double m01, double m02, double m03, double m10, double m11, double m12,
                                   double m13, double m20, double m21, double m22, double m23, double m30, double m31,
                                   double m32, double m33)
    : m_rows{{{m00, m01, m02, m03}, {m10, m11, m12, m13}, {m20, m21, m22, m23}, {m30, m31, m32, m33}}}
{
}

Transformation4C::Transformation4C(const double row0[4], const double row1[4], const double row2[4],
                                   const double row3[4])
{
    std::size_t row = 0;
    for (const double* values : {row0, row1, row2, row3}) {
        std::copy_n(values, 4, m_rows[row++].begin());
    }
}

bool Transformation4C::Invert()
{
    // Gauss-Jordan elimination on copies: each step done to the left matrix is also done to the
    // right one, which starts as identity and ends as the inverse. The member stays untouched
    // until all four columns have succeeded.
    auto left = m_rows;
    auto right = Transformation4C().m_rows;
    for (std::size_t column = 0; column < 4; ++column) {
        // The largest entry on or below the diagonal becomes the pivot, which avoids dividing by
        // zero and keeps rounding errors small.
        std::size_t pivot = column;
        for (std::size_t row = column + 1; row < 4; ++row) {
            if (std::abs(left[row][column]) > std::abs(left[pivot][column])) {
                pivot = row;
            }
        }
        // Written with a negation so that a NaN pivot is refused as well.
        if (!(std::abs(left[pivot][column]) > 1e-14)) {
            return false;
        }
        std::swap(left[pivot], left[column]);
        std::swap(right[pivot], right[column]);
        const double scale = 1.0 / left[column][column];
        for (std::size_t i = 0; i < 4; ++i) {
            left[column][i] *= scale;
            right[column][i] *= scale;
        }
        for (std::size_t row = 0; row < 4; ++row) {
            // Copied first, because the loop turns this entry into zero at i == column and the
            // other entries still need the factor.
            const double factor = left[row][column];
            for (std::size_t i = 0; row != column && i < 4; ++i) {
                left[row][i] -= factor * left[column][i];
                right[row][i] -= factor * right[column][i];
            }
        }
    }
    m_rows = right;
    return true;
}

void Transformation4C::Transform(double& x, double& y, double& z) const
{
    const double from[4] = {x, y, z, 1.0};
    // All four results are needed before the first is written back, since each is divided by the
    // last. If that one is zero, the results are infinite or NaN.
    double to[4];
    for (std::size_t row = 0; row < 4; ++row) {
        to[row] = m_rows[row][0] * from[0] + m_rows[row][1] * from[1] + m_rows[row][2] * from[2] + m_rows[row][3];
    }
    x = to[0] / to[3];
    y = to[1] / to[3];
    z = to[2] / to[3];
}

}  // namespace GMAT
