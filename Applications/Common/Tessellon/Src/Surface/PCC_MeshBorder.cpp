#include "PCC_MeshBorder.h"

#include "API_Assert.h"
#include "C3D_Surface.h"

namespace PCC {
namespace {

Point ToPoint(const C3D::Point3DT& point)
{
    return {point.x, point.y, point.z};
}

/// How much longer the way along the edge gets over this point; nothing for one that lies on it.
double GetDetour(const Point& point, const Point& from, const Point& to)
{
    return point.DistanceTo(from) + point.DistanceTo(to) - from.DistanceTo(to);
}

}  // namespace

MeshBorder::MeshBorder(const C3D::SurfaceC& surface) : m_surface(surface)
{
    std::vector<std::vector<C3D::Point3DT>> contours;
    VERIFY(surface.getContours(contours) == C3D::C3DRC_S_OK);
    for (const auto& contour : contours) {
        for (std::size_t i = 1; i < contour.size(); ++i) {
            const VertexT from{contour[i - 1].x, contour[i - 1].y, contour[i - 1].z};
            const VertexT to{contour[i].x, contour[i].y, contour[i].z};
            m_vertices.insert(from);
            m_vertices.insert(to);
            m_edges.insert({from, to});
            m_edges.insert({to, from});
        }
    }
}

bool MeshBorder::Contains(const Point& point, int triangle) const
{
    constexpr double rounding = 1e-6;

    C3D::Point3DT corners[3];
    if (m_edges.empty() || m_surface.getTriangle(triangle, corners) != C3D::C3DRC_S_OK) {
        return false;
    }
    const auto toVertex = [](const C3D::Point3DT& corner) { return VertexT{corner.x, corner.y, corner.z}; };
    for (int i = 0; i < 3; ++i) {
        const C3D::Point3DT &from = corners[i], &to = corners[(i + 1) % 3];
        // The triangle that holds a corner needn't be one with an edge on the border.
        if ((point.DistanceTo(ToPoint(from)) < rounding && m_vertices.contains(toVertex(from))) ||
            (GetDetour(point, ToPoint(from), ToPoint(to)) < rounding &&
             m_edges.contains({toVertex(from), toVertex(to)}))) {
            return true;
        }
    }
    return false;
}

}  // namespace PCC
