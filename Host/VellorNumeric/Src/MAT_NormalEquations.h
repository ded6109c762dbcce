#pragma once

#include <array>

namespace MAT {

/// Least squares with few unknowns.
class NormalEquationsC {
public:
    static constexpr int MAX_UNKNOWNS = 4;
    using RowT = std::array<double, MAX_UNKNOWNS>;

    /// An unknown that is held stays 0.
    explicit NormalEquationsC(const std::array<bool, MAX_UNKNOWNS>& held);

    /// `row` · unknowns = misclosure
    void Add(const RowT& row, double misclosure, double weight);

    /// False when the observations don't fix every unknown.
    bool Solve();

    const RowT& GetSolution() const { return m_solution; }
    double GetCofactor(int i, int j) const { return m_matrix[i][j]; }

private:
    std::array<bool, MAX_UNKNOWNS> m_held;
    std::array<RowT, MAX_UNKNOWNS> m_matrix{};  ///< its inverse once solved
    RowT m_rightSide{};
    RowT m_solution{};
};

}  // namespace MAT
