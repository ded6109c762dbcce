/*
 * Cleans point sets by comparing each point with a plane fitted to its nearest neighbours: one
 * function drops points too far off, the other shifts them onto the plane. Both build an index
 * first and then work on blocks in parallel, each block writing only the entries of its own
 * points.
 */
#include "C3D_PointFilter.h"

#include "C3D_Neighbours.h"
#include "C3D_Stage.h"
#include "C3D_Vector.h"

namespace C3D {

void DropOutliers(std::vector<Point3DT>& points, unsigned neighbours, double deviations, const StageC& stage,
                  std::vector<Point3DT> beside)
{
    const std::size_t count = points.size();
    if (neighbours == 0 || count + beside.size() < neighbours) {
        return;
    }
    // Appended behind the first `count` points, which alone are judged. This must come before the
    // index, which refers to the vector.
    points.insert(points.end(), beside.begin(), beside.end());
    std::vector<Point3DT>().swap(beside);
    const NeighboursC index(points, stage);
    // Not bool: its packed bits would be shared between threads.
    std::vector<char> isOff(count, 0);
    stage.ForBlocks(count, [&](std::size_t begin, std::size_t end) {
        std::vector<unsigned> near;
        for (std::size_t i = begin; i < end; ++i) {
            index.Find(points[i], neighbours, near);
            std::erase(near, static_cast<unsigned>(i));  // an outlier would pull the plane towards itself
            const PlaneFitT plane = FitPlane(points, near);
            const double distance = std::abs(Dot(points[i] - plane.m_middle, plane.m_axes[2]));
            // Neighbours without any spread: a millimetre is no outlier yet.
            constexpr double smallest = 0.001;
            // With 3 deviations and a spread of 0.0002 the limit is 0.003, not 0.0006.
            isOff[i] = distance > deviations * std::max(plane.m_spreads[2], smallest);
        }
    });
    std::size_t kept = 0;
    for (std::size_t i = 0; i < count; ++i) {
        if (isOff[i] == 0) {
            points[kept++] = points[i];
        }
    }
    // Cuts off the appended points as well.
    points.resize(kept);
}

void EvenOutNoise(std::vector<Point3DT>& points, const StageC& stage)
{
    constexpr unsigned neighbours = 30;
    if (points.size() < neighbours) {
        return;
    }
    // Planes are fitted to this copy, so the result doesn't depend on which points moved first.
    const std::vector<Point3DT> noisy = points;
    const NeighboursC index(noisy, stage);
    stage.ForBlocks(points.size(), [&](std::size_t begin, std::size_t end) {
        std::vector<unsigned> near;
        for (std::size_t i = begin; i < end; ++i) {
            index.Find(noisy[i], neighbours, near);
            const PlaneFitT plane = FitPlane(noisy, near);
            const Point3DT& normal = plane.m_axes[2];
            points[i] = noisy[i] - normal * Dot(noisy[i] - plane.m_middle, normal);
        }
    });
}

}  // namespace C3D
