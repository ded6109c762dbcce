#pragma once

#include "C3D_Point3D.h"

#include <memory>
#include <vector>

namespace C3D {

class StageC;

/// Nearest points of a set, which must not change meanwhile. From any thread.
class NeighboursC {
public:
    NeighboursC(const std::vector<Point3DT>& points, const StageC& stage);
    ~NeighboursC();

    /// Up to `count` numbers, nearest first, the point itself included when it is one of the set.
    void Find(const Point3DT& point, unsigned count, std::vector<unsigned>& numbers) const;

private:
    struct IndexT;
    std::unique_ptr<IndexT> m_pIndex;
};

/// Best plane through some points: their middle, and the directions of largest to smallest spread.
struct PlaneFitT {
    Point3DT m_middle;
    Point3DT m_axes[3];   ///< the last one is the normal
    double m_spreads[3];  ///< standard deviations
};
PlaneFitT FitPlane(const std::vector<Point3DT>& points, const std::vector<unsigned>& numbers);
PlaneFitT FitPlane(const std::vector<Point3DT>& points);

}  // namespace C3D
