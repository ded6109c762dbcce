/*
 * Answers questions about a surface from its mesh: counts, corners, normals, borders, cuts with a
 * plane and outlines. The mesh stores its vertices relative to an origin, so positions going out
 * get the origin added and places coming in get it subtracted. There may be no mesh yet: counts
 * and contours then succeed with nothing, while access by index gives BAD_INDEX.
 */
#include "C3D_Surface.h"

#include "C3D_Border.h"
#include "C3D_Cloud.h"
#include "C3D_Mesh.h"
#include "C3D_TriangleTree.h"
#include "C3D_Vector.h"

#include <algorithm>

namespace C3D {
namespace {
constexpr int BAD_INDEX = 1;
}

SurfaceC::SurfaceC() = default;
SurfaceC::~SurfaceC() = default;

bool SurfaceC::AddCloud(const std::shared_ptr<CloudC>& cloud)
{
    if (cloud == nullptr) {
        return false;
    }
    m_clouds.push_back(cloud);
    return true;
}

int SurfaceC::getNumberVertices(unsigned& count) const
{
    count = m_pMesh != nullptr ? static_cast<unsigned>(m_pMesh->m_vertices.size()) : 0;
    return C3DRC_S_OK;
}

int SurfaceC::getNumberTriangles(unsigned& count) const
{
    count = m_pMesh != nullptr ? static_cast<unsigned>(m_pMesh->m_triangles.size()) : 0;
    return C3DRC_S_OK;
}

int SurfaceC::getTriangle(int index, Point3DT corners[3]) const
{
    // The sign is tested before the cast, which would turn -1 into a huge number.
    if (m_pMesh == nullptr || index < 0 || static_cast<std::size_t>(index) >= m_pMesh->m_triangles.size()) {
        return BAD_INDEX;
    }
    for (int i = 0; i < 3; ++i) {
        corners[i] = m_pMesh->m_origin + m_pMesh->GetCorner(static_cast<unsigned>(index), i);
    }
    return C3DRC_S_OK;
}

int SurfaceC::getNormal(int index, Point3DT& normal) const
{
    if (m_pMesh == nullptr || index < 0 || static_cast<std::size_t>(index) >= m_pMesh->m_triangles.size()) {
        return BAD_INDEX;
    }
    normal = Normalise(m_pMesh->GetAreaNormal(static_cast<unsigned>(index)));
    return C3DRC_S_OK;
}

bool SurfaceC::FindBorder(const Point3DT& place, int triangle, double distance, Point3DT& normal) const
{
    // There is no test for a mesh here, so callers must make sure of one.
    const Point3DT own = place - m_pMesh->m_origin;
    const BorderC& border = m_pMesh->GetBorder();
    normal = border.GetNormal(own, static_cast<unsigned>(triangle), distance);
    // Uses the normal found just before, which the caller gets even when the answer is false.
    return border.Contains(own, static_cast<unsigned>(triangle), normal);
}

bool SurfaceC::IsVessel() const
{
    return m_pMesh != nullptr && m_pMesh->m_bVessel;
}

int SurfaceC::getCorners(int index, unsigned corners[3]) const
{
    if (m_pMesh == nullptr || index < 0 || static_cast<std::size_t>(index) >= m_pMesh->m_triangles.size()) {
        return BAD_INDEX;
    }
    // Vertex numbers, not positions; they count within the mesh's own vertices.
    std::ranges::copy(m_pMesh->m_triangles[static_cast<std::size_t>(index)], corners);
    return C3DRC_S_OK;
}

std::vector<unsigned> SurfaceC::FindAtPlane(const Point3DT& point, const Point3DT& normal) const
{
    if (m_pMesh == nullptr) {
        return {};
    }
    // The plane's offset is measured from the mesh origin: with normal (1,0,0), origin x 100 and
    // point x 103 it is 3.
    return m_pMesh->GetTree().FindAtPlane(normal, Dot(normal, point - m_pMesh->m_origin));
}

int SurfaceC::getContours(std::vector<std::vector<Point3DT>>& contours) const
{
    contours.clear();
    if (m_pMesh != nullptr) {
        // Each boundary chain becomes a contour of its own.
        for (const std::vector<unsigned>& chain : GetBoundaries(m_pMesh->m_triangles)) {
            std::vector<Point3DT>& contour = contours.emplace_back();
            std::ranges::transform(chain, std::back_inserter(contour),
                                   [this](unsigned vertex) { return m_pMesh->m_origin + m_pMesh->m_vertices[vertex]; });
        }
    }
    return C3DRC_S_OK;
}

}  // namespace C3D
