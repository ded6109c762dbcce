#pragma once

#include "PCC_Point.h"

#include <array>
#include <set>

namespace C3D {
class SurfaceC;
}

namespace PCC {

/// Where a mesh ends: its outline and the edges of its holes.
class MeshBorder {
public:
    explicit MeshBorder(const C3D::SurfaceC& surface);

    /// Whether this point of the triangle lies there.
    bool Contains(const Point& point, int triangle) const;

private:
    using VertexT = std::array<double, 3>;

    const C3D::SurfaceC& m_surface;
    std::set<VertexT> m_vertices;
    std::set<std::array<VertexT, 2>> m_edges;  ///< in both directions
};

}  // namespace PCC
