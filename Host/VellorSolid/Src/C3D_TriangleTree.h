#pragma once

#include "C3D_Point3D.h"

#include <cstddef>
#include <vector>

namespace C3D {

class MeshC;

/// The point nearest to p of the triangle a, a + ab, a + ac.
Point3DT FindFoot(const Point3DT& a, const Point3DT& ab, const Point3DT& ac, const Point3DT& p);

/// Boxes around boxes around triangles, eight at a time. Single precision tells which triangles may be the nearest,
/// double precision which one is. Changes nothing when asked, so any thread may ask.
class TriangleTreeC {
public:
    struct HitT {
        Point3DT m_foot;
        unsigned m_uTriangle;
    };

    /// The mesh has to stay as it is.
    explicit TriangleTreeC(const MeshC& mesh);

    /// Relative to the mesh's origin. Where several triangles are equally near, one whose plane has the point on the
    /// side on which it lies of the whole surface.
    /// @param likely a triangle that may be near, such as the last one found
    HitT FindNearest(const Point3DT& point, unsigned likely) const;

    /// Triangles whose box meets the plane dot(normal, p) = distance.
    std::vector<unsigned> FindAtPlane(const Point3DT& normal, double distance) const;
    /// Triangles whose box meets the cube around the point, which has sides of twice the reach.
    std::vector<unsigned> FindAround(const Point3DT& point, double reach) const;

    std::size_t GetSize() const
    {
        return m_nodes.capacity() * sizeof(NodeT) + m_leaves.capacity() * sizeof(LeafT) +
               m_order.capacity() * sizeof(unsigned);
    }

private:
    using FloatsT [[gnu::vector_size(32)]] = float;
    static constexpr unsigned WIDTH = 8;
    static constexpr unsigned LEAF = 1U << 31;

    // Relative to the middle of the surface.
    struct alignas(sizeof(FloatsT)) NodeT {
        FloatsT m_min[3], m_max[3];
        unsigned m_children[WIDTH];  ///< places of nodes, or of leaves with the bit LEAF
    };
    struct alignas(sizeof(FloatsT)) LeafT {
        FloatsT m_a[3], m_ab[3], m_ac[3];
    };
    struct BuilderT;

    // Of C3D_TriangleTreeSearch.cpp.
    struct SearchT;
    struct WaitingT;
    struct EightT;
    void Prefetch(unsigned place) const;
    template <class MeetsT>
    std::vector<unsigned> Collect(const MeetsT& meets) const;
    static void Walk(const TriangleTreeC& tree, const float* point, SearchT& search);

    const MeshC& m_mesh;
    Point3DT m_middle{};
    double m_dSize = 0.0;  ///< the largest coordinate
    std::vector<NodeT> m_nodes;
    std::vector<LeafT> m_leaves;
    std::vector<unsigned> m_order;  ///< triangles of the leaves, eight for each but the last
};

}  // namespace C3D
