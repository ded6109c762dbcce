#pragma once

#include "PCC_PlaneCut.h"

#include <array>
#include <memory>
#include <vector>

namespace C3D {
class SurfaceC;
}

namespace PCC {

/// Cuts one mesh with plane after plane.
class MeshCutter {
public:
    enum GapsT {
        G_Closed,
        G_Open  ///< without triangles much larger than those around them, which only span what was not measured
    };

    MeshCutter(std::shared_ptr<const C3D::SurfaceC> surface, GapsT gaps);

    PlaneCut Cut(const Point& point, const Point& normal) const;

private:
    using TriangleT = std::array<Point, 3>;

    TriangleT GetTriangle(unsigned index) const;
    void FindGaps();

    std::shared_ptr<const C3D::SurfaceC> m_pSurface;
    std::vector<bool> m_gaps;  ///< triangles that aren't cut; empty when all are
};

}  // namespace PCC
