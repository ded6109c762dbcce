#pragma once

#include "API_Export.h"
#include "C3D_Point3D.h"

#include <memory>
#include <vector>

namespace C3D {

class CloudC;
class MeshC;

/// Clouds and, once meshed, a mesh. Applications derive from it.
class VELLOR_EXPORT SurfaceC {
public:
    SurfaceC();
    virtual ~SurfaceC();

    bool AddCloud(const std::shared_ptr<CloudC>& cloud);  ///< false for null
    const std::vector<std::shared_ptr<CloudC>>& GetClouds() const { return m_clouds; }
    /// Keeps the mesh.
    void SetClouds(const std::vector<std::shared_ptr<CloudC>>& clouds) { m_clouds = clouds; }
    /// Drops an old mesh, before each run.
    void Prepare() { m_pMesh.reset(); }

    // 0 without a mesh.
    int getNumberVertices(unsigned& count) const;
    int getNumberTriangles(unsigned& count) const;

    /// Anticlockwise seen from the side that counts as positive; not 0 for a bad index. Indices stay the same until the
    /// next mesh.
    int getTriangle(int index, Point3DT corners[3]) const;
    int getNormal(int index, Point3DT& normal) const;  ///< to that side, unit length
    /// Whether a place on the triangle lies on the border, and which normal the mesh would have if it went on beyond.
    /// From any thread.
    /// @param distance how far it would go on
    bool FindBorder(const Point3DT& place, int triangle, double distance, Point3DT& normal) const;
    /// Whether that side is the outside of something open, as a tank without a lid, or a pit without the ground around.
    bool IsVessel() const;
    /// Numbers of the corners, below the number of vertices; triangles that touch share them.
    int getCorners(int index, unsigned corners[3]) const;
    /// Indices of all triangles that the plane meets, and of some beside it. The normal has unit length.
    std::vector<unsigned> FindAtPlane(const Point3DT& point, const Point3DT& normal) const;
    /// Edges of one triangle only, chained; a ring repeats its first point.
    int getContours(std::vector<std::vector<Point3DT>>& contours) const;

    // For the calculation.
    const std::shared_ptr<MeshC>& GetMesh() const { return m_pMesh; }
    void SetMesh(std::shared_ptr<MeshC> mesh) { m_pMesh = std::move(mesh); }

private:
    std::vector<std::shared_ptr<CloudC>> m_clouds;
    std::shared_ptr<MeshC> m_pMesh;
};

}  // namespace C3D
