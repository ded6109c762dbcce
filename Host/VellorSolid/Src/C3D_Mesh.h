#pragma once

#include "C3D_Memory.h"
#include "C3D_Point3D.h"

#include <array>
#include <memory>
#include <mutex>
#include <vector>

namespace C3D {

class BorderC;
class StageC;
class TriangleTreeC;

using TriangleT = std::array<unsigned, 3>;

/// Vertices relative to a corner of the surface, because job coordinates leave few digits behind the point.
class MeshC {
public:
    MeshC();
    ~MeshC();

    Point3DT GetCorner(unsigned triangle, int corner) const
    {
        return m_vertices[m_triangles[triangle][static_cast<std::size_t>(corner)]];
    }
    Point3DT GetAreaNormal(unsigned triangle) const;  ///< as long as twice the area
    const TriangleTreeC& GetTree();                   ///< made when it is missing; any thread may ask
    const BorderC& GetBorder();                       ///< the same
    void CountMemory();

    Point3DT m_origin{};
    std::vector<Point3DT> m_vertices;
    std::vector<TriangleT> m_triangles;
    bool m_bVessel = false;    ///< open, or a part of it is, and faces outwards all the same
    bool m_bAnySide = false;   ///< made from points that tell no side: each piece may face either way
    bool m_bMeasured = false;  ///< made from points, each of which lies a little beside its place
    std::unique_ptr<const TriangleTreeC> m_pTree;

private:
    std::once_flag m_borderMade;
    std::unique_ptr<const BorderC> m_pBorder;
    HeldMemoryC m_memory;
};

/// One side of a triangle.
struct EdgeT {
    unsigned m_uLow, m_uHigh;  ///< vertices
    unsigned m_uTriangle;
    bool m_bUp;  ///< the triangle runs from the lower to the higher vertex
};

/// All sides, those between the same vertices one after the other.
std::vector<EdgeT> GetEdges(const std::vector<TriangleT>& triangles);

/// A wall that nobody has drawn has its plus side to the south-east, south, south-west or west, however it was
/// measured. Few walls face the directions between, where that changes over.
bool IsMinusSide(const Point3DT& normal);

struct SidesT {
    std::vector<char> m_wrong;  ///< 1 for triangles to turn, else 0
    bool m_bVessel = false;     ///< see MeshC
};

/// So that all triangles of each piece face one way, the right one.
SidesT FindSides(const MeshC& mesh, const StageC& stage);
void TurnTriangles(MeshC& mesh, const std::vector<char>& which);
inline void OrientTriangles(MeshC& mesh, const StageC& stage)
{
    TurnTriangles(mesh, FindSides(mesh, stage).m_wrong);
}

/// Edges of one triangle only, chained in their direction.
std::vector<std::vector<unsigned>> GetBoundaries(const std::vector<TriangleT>& triangles);

}  // namespace C3D
