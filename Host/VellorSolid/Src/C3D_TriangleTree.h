#pragma once

#include "C3D_Point3D.h"

#include <cstddef>
#include <vector>

namespace C3D {

class MeshC;

/// The point nearest to p of the triangle a, a + ab, a + ac.
Point3DT FindFoot(const Point3DT& a, const Point3DT& ab, const Point3DT& ac, const Point3DT& p);

/// Boxes around boxes around triangles, in one array. Changes nothing when asked, so any thread may ask.
class TriangleTreeC {
public:
    struct HitT {
        Point3DT m_foot;
        unsigned m_uTriangle;
    };

    explicit TriangleTreeC(const MeshC& mesh);

    /// Relative to the mesh's origin. Where several triangles are equally near, one whose plane has the point on the
    /// side on which it lies of the whole surface.
    /// @param likely a triangle that may be near, such as the last one found
    HitT FindNearest(const Point3DT& point, unsigned likely) const;

    /// Triangles whose box meets the plane dot(normal, p) = distance.
    std::vector<unsigned> FindAtPlane(const Point3DT& normal, double distance) const;

    std::size_t GetSize() const { return m_nodes.capacity() * sizeof(NodeT) + m_corners.capacity() * sizeof(CornersT); }

private:
    struct NodeT {
        float m_min[3];
        float m_max[3];
        unsigned m_uStart;  ///< of its triangles; of an inner node the place of its second child
        unsigned m_uCount;  ///< of triangles; 0 for an inner node, whose first child follows it
    };
    struct CornersT {
        Point3DT m_a, m_ab, m_ac;
        unsigned m_uTriangle;
    };
    struct BuilderT;
    struct SearchT;

    static double GetSquare(const NodeT& node, const Point3DT& point);

    std::vector<NodeT> m_nodes;
    std::vector<CornersT> m_corners;  ///< in the order of the leaves
    std::vector<unsigned> m_places;   ///< of each triangle in the list above
};

}  // namespace C3D
