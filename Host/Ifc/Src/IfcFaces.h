#pragma once

#include <ifcpp/geometry/Carve/IncludeCarveHeaders.h>
#include <memory>
#include <vector>

using IfcMeshT = carve::mesh::MeshSet<3>;
using IfcBoxT = IfcMeshT::aabb_t;
using IfcPlaneT = carve::geom::plane<3>;

constexpr double IFC_SAME = 1e-6;     ///< metres; what is nearer lies in one place
constexpr double IFC_FLUSH = 0.0005;  ///< metres; what is nearer was meant to lie in one plane

/// Flat and convex, anticlockwise seen from outside.
struct IfcFaceT {
    IfcFaceT(const std::vector<vec3>& corners, const IfcPlaneT& plane) : m_corners(corners), m_plane(plane)
    {
        m_box.fit(corners.begin(), corners.end());
    }

    IfcFaceT TurnOver() const { return {{m_corners.rbegin(), m_corners.rend()}, -m_plane}; }

    std::vector<vec3> m_corners;
    IfcPlaneT m_plane;
    IfcBoxT m_box;
};
using IfcFacesT = std::vector<IfcFaceT>;

/// To where the planes meet. The first count most: a later one only when it crosses them.
vec3 MoveToIfcPlanes(const vec3& place, const std::vector<IfcPlaneT>& planes);
/// That of the sheet which has the same volume and surface; negative when they are turned inside out. What isn't closed
/// is closed towards the middle.
double GetIfcThickness(const IfcFacesT& triangles, const vec3& middle);
/// Triangles, their outside outside whatever the file says.
IfcFacesT GetIfcFaces(const IfcMeshT& mesh);
/// As few triangles as cover the faces, which may touch in any way. They share their corners.
std::shared_ptr<IfcMeshT> JoinIfcFaces(const IfcFacesT& faces);
