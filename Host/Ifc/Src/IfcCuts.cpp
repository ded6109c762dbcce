#include "IfcCuts.h"

#include <algorithm>
#include <cmath>
#include <random>

namespace {

using MeshPtrT = std::shared_ptr<IfcMeshT>;

constexpr double BESIDE = 0.0137;  // metres

enum SideT { InPlane = 0, Above = 1, Below = 2, Both = 3 };

SideT GetSide(const IfcFaceT& face, const IfcPlaneT& plane, double same = IFC_SAME)
{
    int side = InPlane;
    for (const vec3& corner : face.m_corners) {
        const double height = carve::geom::distance(plane, corner);
        side |= height > same ? Above : height < -same ? Below : InPlane;
    }
    return static_cast<SideT>(side);
}

/// Above and below.
std::pair<IfcFaceT, IfcFaceT> Split(const IfcFaceT& face, const IfcPlaneT& plane)
{
    std::vector<vec3> above;
    std::vector<vec3> below;
    vec3 last = face.m_corners.back();
    double lastHeight = carve::geom::distance(plane, last);
    for (const vec3& corner : face.m_corners) {
        const double height = carve::geom::distance(plane, corner);
        if (std::min(height, lastHeight) < -IFC_SAME && std::max(height, lastHeight) > IFC_SAME) {
            above.push_back(last + (corner - last) * (lastHeight / (lastHeight - height)));
            below.push_back(above.back());
        }
        if (height >= -IFC_SAME) {
            above.push_back(corner);
        }
        if (height <= IFC_SAME) {
            below.push_back(corner);
        }
        last = corner;
        lastHeight = height;
    }
    return {IfcFaceT(above, face.m_plane), IfcFaceT(below, face.m_plane)};
}

/// A box, divided by the planes of a body's faces until each part lies inside or outside: a BSP tree.
class SpaceC {
public:
    enum PlaceT { Outside = -1, Inside = -2 };

    /// Without faces all of the box is inside. The attempt chooses their order.
    SpaceC(const IfcBoxT& box, IfcFacesT faces, unsigned attempt = 0)
    {
        std::shuffle(faces.begin(), faces.end(), std::minstd_rand(attempt + 1));
        for (unsigned axis = 0; axis < 3; ++axis) {
            for (const double side : {-1.0, 1.0}) {
                vec3 normal = carve::geom::VECTOR(0.0, 0.0, 0.0);
                normal[axis] = side;
                IfcPlaneT plane(normal, box.pos + box.extent * side);
                const auto isInPlane = [&](const IfcFaceT& face) { return GetSide(face, plane) == InPlane; };
                if (const auto face = std::ranges::find_if(faces, isInPlane); face != faces.end()) {
                    plane = dot(face->m_plane.N, normal) > 0.0 ? face->m_plane : -face->m_plane;
                    std::erase_if(faces, isInPlane);
                } else {
                    plane.d -= BESIDE;  // a face may lie a little askew there
                }
                m_nodes.push_back({plane, Outside, static_cast<int>(m_nodes.size()) + 1});
            }
        }
        if (faces.empty()) {
            m_nodes.back().m_iBelow = Inside;
        } else {
            Divide(std::move(faces));
        }
    }

    /// Adds the parts of a face behind which there is the wanted place; true when that is all of it.
    bool Take(const IfcFaceT& face, PlaceT wanted, IfcFacesT& taken, int from = 0) const
    {
        if (from < 0) {
            if (from == wanted) {
                taken.push_back(face);
            }
            return from == wanted;
        }
        const auto& [plane, above, below] = m_nodes[static_cast<std::size_t>(from)];
        const SideT side = GetSide(face, plane);
        if (side != Both) {
            const bool isAbove = side == Above || (side == InPlane && dot(face.m_plane.N, plane.N) < 0.0);
            return Take(face, wanted, taken, isAbove ? above : below);
        }
        const std::size_t count = taken.size();
        const auto halves = Split(face, plane);
        bool isWhole = Take(halves.first, wanted, taken, above);
        isWhole = Take(halves.second, wanted, taken, below) && isWhole;
        if (isWhole) {
            taken.erase(taken.begin() + static_cast<long>(count), taken.end());
            taken.push_back(face);
        }
        return isWhole;
    }

    /// The same, but the place has to be on both sides of the face.
    void TakeBetween(const IfcFaceT& face, PlaceT wanted, IfcFacesT& taken) const
    {
        IfcFacesT parts;
        Take(face.TurnOver(), wanted, parts);
        for (const IfcFaceT& part : parts) {
            Take(part.TurnOver(), wanted, taken);
        }
    }

private:
    struct NodeT {
        IfcPlaneT m_plane;
        int m_iAbove;  ///< another node, or a place
        int m_iBelow;
    };

    /// Above and below, without those that lie in the plane.
    using HalvesT = std::pair<IfcFacesT, IfcFacesT>;

    static HalvesT Sort(const IfcFacesT& faces, const IfcPlaneT& plane)
    {
        HalvesT halves;
        for (const IfcFaceT& face : faces) {
            const SideT side = GetSide(face, plane);
            if (side == Both) {
                const auto parts = Split(face, plane);
                halves.first.push_back(parts.first);
                halves.second.push_back(parts.second);
            } else if (side != InPlane) {
                (side == Above ? halves.first : halves.second).push_back(face);
            }
        }
        return halves;
    }

    /// Square to the longest side of what the faces lie in.
    static IfcPlaneT GetMiddle(const IfcFacesT& faces)
    {
        IfcBoxT box = faces.front().m_box;
        std::ranges::for_each(faces, [&box](const IfcFaceT& face) { box.unionAABB(face.m_box); });
        vec3 normal = carve::geom::VECTOR(0.0, 0.0, 0.0);
        normal[carve::geom::largestAxis(box.extent)] = 1.0;
        return IfcPlaneT(normal, box.pos);
    }

    /// Adds the node for what these faces lie in.
    void Divide(IfcFacesT faces)
    {
        constexpr std::size_t many = 300;  // a round body would be divided once for each
        IfcPlaneT plane = faces.size() > many ? GetMiddle(faces) : faces.front().m_plane;
        HalvesT halves = Sort(faces, plane);
        const auto [less, more] = std::minmax({halves.first.size(), halves.second.size()});
        if (faces.size() > many && (less == 0 || more > faces.size() * 3 / 4)) {
            plane = faces.front().m_plane;
            halves = Sort(faces, plane);
        }
        const std::size_t node = m_nodes.size();
        m_nodes.push_back({plane, Outside, Inside});
        IfcFacesT().swap(faces);
        if (!halves.first.empty()) {
            m_nodes[node].m_iAbove = static_cast<int>(m_nodes.size());
            Divide(std::move(halves.first));
        }
        if (!halves.second.empty()) {
            m_nodes[node].m_iBelow = static_cast<int>(m_nodes.size());
            Divide(std::move(halves.second));
        }
    }

    std::vector<NodeT> m_nodes;
};

struct HoleT {
    IfcFacesT m_faces;
    IfcBoxT m_box;
    SpaceC m_space;
};

class CutC {
public:
    CutC(const IfcMeshT& body, const std::vector<MeshPtrT>& holes, unsigned attempt)
        : m_body(GetIfcFaces(body)), m_box(body.getAABB()), m_uAttempt(attempt)
    {
        for (const MeshPtrT& hole : holes) {
            const MeshPtrT aligned = Align(*hole);
            const IfcFacesT faces = GetIfcFaces(*aligned);
            const IfcBoxT box = aligned->getAABB();
            // Where bodies touch, files cut them with sheets, and with splinters of micrometres.
            if (GetIfcThickness(faces, box.pos) > IFC_FLUSH) {
                m_holes.push_back({faces, box, SpaceC(box, faces, attempt)});
            }
        }
        for (const IfcFaceT& face : m_body) {
            Add(face, -1, 0);
        }
        for (int i = 0; i < static_cast<int>(m_holes.size()) && body.isClosed(); ++i) {
            AddInside(i);
        }
    }

    const IfcFacesT& GetLeft() const { return m_left; }

private:
    /// Where one of its faces nearly lies in one of the body, or of another hole, it ends there: no skin is left
    /// between.
    MeshPtrT Align(const IfcMeshT& hole) const
    {
        IfcBoxT box = hole.getAABB();
        box.expand(IFC_FLUSH);
        const IfcFacesT own = GetIfcFaces(hole);
        std::vector<std::vector<IfcPlaneT>> planes(1);  // those of the body first
        const auto add = [&](const IfcFacesT& faces) {
            for (const IfcFaceT& face : faces) {
                const auto isFlush = [&face](const IfcFaceT& other) {
                    return GetSide(other, face.m_plane, IFC_FLUSH) == InPlane;
                };
                if (box.intersects(face.m_box) && std::ranges::any_of(own, isFlush)) {
                    planes.back().push_back(face.m_plane);
                }
            }
        };
        add(m_body);
        planes.emplace_back();
        for (const HoleT& other : m_holes) {
            if (box.intersects(other.m_box)) {
                add(other.m_faces);
            }
        }
        MeshPtrT aligned(hole.clone());
        aligned->transform([&](const vec3& corner) {
            std::vector<IfcPlaneT> nearby;
            for (const auto& some : planes) {
                const auto getDistance = [&](const IfcPlaneT& plane) {
                    return std::abs(carve::geom::distance(plane, corner));
                };
                const auto start = static_cast<long>(nearby.size());
                std::ranges::copy_if(some, std::back_inserter(nearby),
                                     [&](const IfcPlaneT& plane) { return getDistance(plane) < IFC_FLUSH; });
                std::ranges::sort(nearby.begin() + start, nearby.end(), {}, getDistance);
            }
            return MoveToIfcPlanes(corner, nearby);
        });
        return aligned;
    }

    /// What the holes leave of a face of the body, or of one of them.
    void Add(const IfcFaceT& face, int own, int next)
    {
        IfcBoxT box = face.m_box;
        box.expand(IFC_SAME);
        for (; next < static_cast<int>(m_holes.size()); ++next) {
            const HoleT& hole = m_holes[static_cast<std::size_t>(next)];
            if (next == own || !hole.m_box.intersects(box)) {
                continue;
            }
            IfcFacesT parts;
            if (next < own) {
                hole.m_space.TakeBetween(face, SpaceC::Outside, parts);  // where both end in one plane it has the face
            } else {
                hole.m_space.Take(face, SpaceC::Outside, parts);
            }
            std::ranges::for_each(parts, [&](const IfcFaceT& part) { Add(part, own, next + 1); });
            return;
        }
        m_left.push_back(face);
    }

    /// The faces of a hole, as far as it lies in the body.
    void AddInside(int own)
    {
        const HoleT& hole = m_holes[static_cast<std::size_t>(own)];
        // Up to the top: the body has a face above each place inside.
        IfcBoxT column = hole.m_box;
        const double top = std::max(column.max(2), m_box.max(2));
        column.pos.z = (column.min(2) + top) / 2.0;
        column.extent.z = top - column.pos.z;
        column.expand(BESIDE);
        const SpaceC inColumn(column, {});
        IfcFacesT nearby;
        for (const IfcFaceT& face : m_body) {
            inColumn.Take(face, SpaceC::Inside, nearby);
        }
        if (nearby.empty()) {
            return;
        }
        const SpaceC body(column, nearby, m_uAttempt);
        for (const IfcFaceT& face : hole.m_faces) {
            IfcFacesT parts;
            body.TakeBetween(face.TurnOver(), SpaceC::Inside, parts);
            std::ranges::for_each(parts, [&](const IfcFaceT& part) { Add(part, own, 0); });
        }
    }

    const IfcFacesT m_body;
    const IfcBoxT m_box;
    const unsigned m_uAttempt;
    std::vector<HoleT> m_holes;
    IfcFacesT m_left;
};

}  // namespace

MeshPtrT CutIfcBody(const MeshPtrT& body, const std::vector<MeshPtrT>& holes)
{
    IfcBoxT box = body->getAABB();
    box.expand(IFC_FLUSH);
    std::vector<MeshPtrT> touching;
    std::ranges::copy_if(holes, std::back_inserter(touching),
                         [&](const MeshPtrT& hole) { return hole->getAABB().intersects(box); });
    if (touching.empty()) {
        return body;
    }
    // In a body of many faces a tiny one may get lost, and with it a part of what is left: in another order it doesn't.
    constexpr unsigned attempts = 4;
    for (unsigned attempt = 0; attempt < attempts; ++attempt) {
        const MeshPtrT left = JoinIfcFaces(CutC(*body, touching, attempt).GetLeft());
        if (left->isClosed() == body->isClosed()) {
            return left;
        }
    }
    return nullptr;
}
