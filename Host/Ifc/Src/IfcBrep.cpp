/*
 * Builds a body from faces given as loops of corners, where the first loop of a face is its
 * outline and the others are holes in it. Each outline becomes a mesh of one face, and prisms made
 * from the hole loops are cut out of it with CutIfcBody. What is left is gathered over the whole
 * shell and joined at the end, because closedness can be judged only there. A bad loop, a failed
 * cut or an open result gives nullptr, not a part of the body.
 */
#include "IfcBrep.h"

#include "IfcCuts.h"
#include "IfcPlacement.h"

#include <algorithm>
#include <numeric>

#include <ifcpp/IFC4/include/IfcBoolean.h>
#include <ifcpp/IFC4/include/IfcCartesianPoint.h>
#include <ifcpp/IFC4/include/IfcConnectedFaceSet.h>
#include <ifcpp/IFC4/include/IfcFace.h>
#include <ifcpp/IFC4/include/IfcFaceBound.h>
#include <ifcpp/IFC4/include/IfcPolyLoop.h>

namespace {

using LoopT = std::vector<vec3>;
using MeshPtrT = std::shared_ptr<IfcMeshT>;

LoopT GetLoop(const IfcFaceBound& bound, double metres)
{
    LoopT corners;
    if (const auto loop = std::dynamic_pointer_cast<IfcPolyLoop>(bound.m_Bound)) {
        std::ranges::transform(loop->m_Polygon, std::back_inserter(corners), [metres](const auto& point) {
            const IfcPointT place = GetPoint(point, metres);
            return carve::geom::VECTOR(place[0], place[1], place[2]);
        });
    }
    // Reversing turns the normal of the loop over; a missing flag counts as true.
    if (bound.m_Orientation != nullptr && !bound.m_Orientation->m_value) {
        std::ranges::reverse(corners);
    }
    return corners;
}

MeshPtrT MakeMesh(const std::vector<LoopT>& faces)
{
    carve::input::PolyhedronData data;
    for (const LoopT& face : faces) {
        std::vector<int> corners(face.size());
        // Faces share no points here: after a triangle, a face of four corners gets the indices 3
        // to 6.
        std::iota(corners.begin(), corners.end(), static_cast<int>(data.points.size()));
        std::ranges::for_each(face, [&](const vec3& corner) { data.addVertex(corner); });
        data.addFace(corners.begin(), corners.end());
    }
    return MeshPtrT(data.createMesh(carve::input::opts()));
}

/// Through the face.
MeshPtrT MakeHole(const LoopT& loop, const vec3& normal)
{
    // The first two are the caps, the sides follow. A loop of four corners makes six faces.
    std::vector<LoopT> faces(2);
    for (std::size_t i = 0; i < loop.size(); ++i) {
        const vec3& next = loop[(i + 1) % loop.size()];
        faces.push_back({loop[i] - normal, next - normal, next + normal, loop[i] + normal});
        // The lower cap runs backwards, so that each edge it shares with a side is passed in
        // opposite directions, as a consistent surface needs.
        faces[0].push_back(loop[loop.size() - 1 - i] - normal);
        faces[1].push_back(loop[i] + normal);
    }
    return MakeMesh(faces);
}

}  // namespace

MeshPtrT MakeIfcBrep(const IfcConnectedFaceSet& shell, double metres)
{
    IfcFacesT all;
    for (const auto& face : shell.m_CfsFaces) {
        std::vector<LoopT> loops;
        std::ranges::transform(face->m_Bounds, std::back_inserter(loops),
                               [metres](const auto& bound) { return GetLoop(*bound, metres); });
        // A bound that is no polygon comes back from GetLoop without corners, so it is refused
        // here too.
        if (loops.empty() || std::ranges::any_of(loops, [](const LoopT& loop) { return loop.size() < 3; })) {
            return nullptr;
        }
        const MeshPtrT outline = MakeMesh({loops.front()});
        IfcFacesT faces = GetIfcFaces(*outline);
        if (loops.size() > 1 && !faces.empty()) {
            std::vector<MeshPtrT> holes;
            std::transform(loops.begin() + 1, loops.end(), std::back_inserter(holes),
                           [&](const LoopT& loop) { return MakeHole(loop, faces.front().m_plane.N); });
            // The outline is an open mesh, so CutIfcBody accepts what is left only when that is
            // open as well.
            const MeshPtrT left = CutIfcBody(outline, holes);
            if (left == nullptr) {
                return nullptr;
            }
            faces = GetIfcFaces(*left);
        }
        all.insert(all.end(), faces.begin(), faces.end());
    }
    const MeshPtrT body = JoinIfcFaces(all);
    return body->isClosed() ? body : nullptr;
}
