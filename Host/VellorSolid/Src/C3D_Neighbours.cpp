/*
 * Finds the nearest points of a set with nanoflann's k-d tree, and fits planes by how points
 * spread around their middle. The tree reads the points through an adaptor that only refers to the
 * caller's vector. The stage can interrupt the building of the tree; afterwards it is let go, and
 * searches ask it nothing. Plane fits do without the tree: they sum up a covariance matrix, whose
 * eigenvectors become the axes and whose eigenvalues become the squared spreads.
 */
#include "C3D_Neighbours.h"

#include "C3D_Stage.h"
#include "C3D_Vector.h"

#include <algorithm>
#include <nanoflann.hpp>
#include <numeric>

namespace C3D {
namespace {

struct AdaptorT {
    std::size_t kdtree_get_point_count() const { return m_points.size(); }
    double kdtree_get_pt(std::size_t index, std::size_t axis) const
    {
        // Building the index asks here many times for each point, and nowhere else can it be stopped.
        if (constexpr unsigned often = 1 << 16; m_pBuilding != nullptr && ++m_uAsked % often == 0) {
            m_pBuilding->Check();
        }
        const Point3DT& point = m_points[index];
        return axis == 0 ? point.x : axis == 1 ? point.y : point.z;
    }
    template <class BoxT>
    bool kdtree_get_bbox(BoxT&) const
    {
        // Makes nanoflann work out the bounding box itself.
        return false;
    }
    const std::vector<Point3DT>& m_points;
    const StageC* m_pBuilding;  ///< null once the index is there
    // Counts only during building: once m_pBuilding is null the test ends before the increment, so
    // parallel searches don't write here.
    mutable unsigned m_uAsked = 0;
};

/// Jacobi rotations; the axes come out sorted by their spread.
void FindAxes(double m[3][3], PlaneFitT& fit)
{
    double v[3][3] = {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}};
    constexpr int enough = 30;
    for (int round = 0; round < enough; ++round) {
        const double rest = std::abs(m[0][1]) + std::abs(m[0][2]) + std::abs(m[1][2]);
        // Compared with the trace, which rotations keep, so the scale of the points doesn't
        // matter. A matrix of zeros ends here at once.
        if (rest <= 1e-15 * (m[0][0] + m[1][1] + m[2][2])) {
            break;
        }
        for (int p = 0; p < 2; ++p) {
            for (int q = p + 1; q < 3; ++q) {
                if (m[p][q] == 0.0) {
                    continue;
                }
                // Of the two rotations that turn m[p][q] into zero, t is the tangent of the
                // smaller one, at most 45 degrees. A diagonal of 2 and 2 with 1 beside it gives
                // theta 0, t 1 and c = s = 0.707; the diagonal becomes 1 and 3.
                const double theta = (m[q][q] - m[p][p]) / (2.0 * m[p][q]);
                const double t = (theta < 0.0 ? -1.0 : 1.0) / (std::abs(theta) + std::sqrt(theta * theta + 1.0));
                const double c = 1.0 / std::sqrt(t * t + 1.0);
                const double s = t * c;
                for (int k = 0; k < 3; ++k) {
                    const double a = m[k][p], b = m[k][q];
                    m[k][p] = c * a - s * b;
                    m[k][q] = s * a + c * b;
                }
                for (int k = 0; k < 3; ++k) {
                    const double a = m[p][k], b = m[q][k];
                    m[p][k] = c * a - s * b;
                    m[q][k] = s * a + c * b;
                }
                // The columns of v follow each rotation, so that column i stays the direction
                // belonging to m[i][i].
                for (auto& row : v) {
                    const double a = row[p], b = row[q];
                    row[p] = c * a - s * b;
                    row[q] = s * a + c * b;
                }
            }
        }
    }
    int order[3] = {0, 1, 2};
    std::ranges::sort(order, [&m](int a, int b) { return m[a][a] > m[b][b]; });
    for (int i = 0; i < 3; ++i) {
        const int column = order[i];
        fit.m_axes[i] = {v[0][column], v[1][column], v[2][column]};
        // Rounding can leave a variance just below zero, whose root would be NaN.
        fit.m_spreads[i] = std::sqrt(std::max(m[column][column], 0.0));
    }
}

}  // namespace

struct NeighboursC::IndexT {
    using TreeT =
        nanoflann::KDTreeSingleIndexAdaptor<nanoflann::L2_Simple_Adaptor<double, AdaptorT>, AdaptorT, 3, unsigned>;

    IndexT(const std::vector<Point3DT>& points, const StageC& stage)
        : m_adaptor{points, &stage}, m_tree(3, m_adaptor, nanoflann::KDTreeSingleIndexAdaptorParams(16))
    {
        m_tree.buildIndex();
        m_adaptor.m_pBuilding = nullptr;
    }
    // Must stay declared before the tree, which is constructed with it and keeps referring to it.
    AdaptorT m_adaptor;
    TreeT m_tree;
};

NeighboursC::NeighboursC(const std::vector<Point3DT>& points, const StageC& stage)
    : m_pIndex(std::make_unique<IndexT>(points, stage))
{
}

NeighboursC::~NeighboursC() = default;

void NeighboursC::Find(const Point3DT& point, unsigned count, std::vector<unsigned>& numbers) const
{
    // One for each thread, since searches may run side by side; its memory is reused by the next
    // call.
    thread_local std::vector<double> squares;
    numbers.resize(count);
    squares.resize(count);
    const double place[3] = {point.x, point.y, point.z};
    // A set smaller than count gives fewer hits, and the unused end is cut off.
    numbers.resize(m_pIndex->m_tree.knnSearch(place, count, numbers.data(), squares.data()));
}

template <class GetPointT>
PlaneFitT FitPlane(std::size_t count, const GetPointT& getPoint)
{
    PlaneFitT fit{};
    for (std::size_t i = 0; i < count; ++i) {
        fit.m_middle = fit.m_middle + getPoint(i);
    }
    // Without points the middle stays at zero and the spreads become 0, instead of a division by
    // zero.
    fit.m_middle = fit.m_middle * (1.0 / static_cast<double>(std::max<std::size_t>(count, 1)));
    double m[3][3] = {};
    for (std::size_t i = 0; i < count; ++i) {
        const Point3DT difference = getPoint(i) - fit.m_middle;
        const double d[3] = {difference.x, difference.y, difference.z};
        for (int row = 0; row < 3; ++row) {
            for (int column = 0; column < 3; ++column) {
                m[row][column] += d[row] * d[column] / static_cast<double>(count);
            }
        }
    }
    FindAxes(m, fit);
    return fit;
}

PlaneFitT FitPlane(const std::vector<Point3DT>& points, const std::vector<unsigned>& numbers)
{
    return FitPlane(numbers.size(), [&](std::size_t i) { return points[numbers[i]]; });
}

PlaneFitT FitPlane(const std::vector<Point3DT>& points)
{
    return FitPlane(points.size(), [&](std::size_t i) { return points[i]; });
}

}  // namespace C3D
