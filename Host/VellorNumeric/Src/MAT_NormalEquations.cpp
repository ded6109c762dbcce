/*
 * Sums weighted observation equations into normal equations and solves them by inverting the
 * matrix. Add every row first, then call Solve once, and read solution and cofactors after it
 * returns true, because Solve replaces the summed matrix with its inverse.
 */
#include "MAT_NormalEquations.h"

#include <cmath>

namespace MAT {

NormalEquationsC::NormalEquationsC(const std::array<bool, MAX_UNKNOWNS>& held) : m_held(held) {}

void NormalEquationsC::Add(const RowT& row, double misclosure, double weight)
{
    for (int i = 0; i < MAX_UNKNOWNS; ++i) {
        if (m_held[i]) {
            continue;
        }
        for (int j = 0; j < MAX_UNKNOWNS; ++j) {
            // Held unknowns get neither row nor column, so they can't influence the others.
            m_matrix[i][j] += m_held[j] ? 0.0 : weight * row[i] * row[j];
        }
        m_rightSide[i] += weight * row[i] * misclosure;
    }
}

bool NormalEquationsC::Solve()
{
    constexpr double smallestPivot = 1e-11;  // of a matrix with ones on its diagonal

    // Metres, radians and factors: without scaling, the pivots would say nothing.
    RowT scale;
    for (int i = 0; i < MAX_UNKNOWNS; ++i) {
        if (m_held[i]) {
            // The empty row would make the matrix singular; a one keeps it invertible, and the
            // right side of 0 keeps the unknown at 0.
            m_matrix[i][i] = 1.0;
        }
        scale[i] = 1.0 / std::sqrt(m_matrix[i][i]);
    }
    auto inverse = m_matrix;
    for (int i = 0; i < MAX_UNKNOWNS; ++i) {
        for (int j = 0; j < MAX_UNKNOWNS; ++j) {
            inverse[i][j] *= scale[i] * scale[j];
        }
    }
    // Gauss-Jordan in place; a positive definite matrix needs no exchange of rows.
    for (int p = 0; p < MAX_UNKNOWNS; ++p) {
        const double pivot = inverse[p][p];
        // An unknown that no row touches has diagonal 0, which scaling turns into an undefined
        // pivot; the negated comparison catches that too.
        if (!(pivot > smallestPivot)) {
            return false;
        }
        inverse[p][p] = 1.0;
        for (double& value : inverse[p]) {
            value /= pivot;
        }
        for (int i = 0; i < MAX_UNKNOWNS; ++i) {
            if (i == p) {
                continue;
            }
            const double factor = inverse[i][p];
            inverse[i][p] = 0.0;
            for (int j = 0; j < MAX_UNKNOWNS; ++j) {
                inverse[i][j] -= factor * inverse[p][j];
            }
        }
    }
    m_solution = {};
    for (int i = 0; i < MAX_UNKNOWNS; ++i) {
        for (int j = 0; j < MAX_UNKNOWNS; ++j) {
            // Scaling again by the same factors turns the inverse of the scaled matrix into that
            // of the original one.
            m_matrix[i][j] = inverse[i][j] * scale[i] * scale[j];
            m_solution[i] += m_matrix[i][j] * m_rightSide[j];
        }
    }
    return true;
}

}  // namespace MAT
