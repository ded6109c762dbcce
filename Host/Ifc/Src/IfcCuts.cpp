#include "IfcCuts.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <span>

#include <ifcpp/geometry/Carve/CSG_Adapter.h>

namespace {

using MeshPtrT = std::shared_ptr<IfcMeshT>;

struct SizeT {
    double m_dVolume = 0.0;
    double m_dArea = 0.0;
};

SizeT GetSize(const IfcMeshT& mesh)
{
    SizeT size;
    const vec3 origin = mesh.vertex_storage.empty() ? vec3() : mesh.vertex_storage.front().v;
    for (const auto* part : mesh.meshes) {
        for (const auto* face : part->faces) {
            const vec3 corner = face->edge->vert->v;
            vec3 normal = carve::geom::VECTOR(0.0, 0.0, 0.0);
            for (const auto* edge = face->edge->next; edge->next != face->edge; edge = edge->next) {
                normal += cross(edge->vert->v - corner, edge->next->vert->v - corner);
            }
            size.m_dVolume += dot(corner - origin, normal) / 6.0;
            size.m_dArea += normal.length() / 2.0;
        }
    }
    size.m_dVolume = std::abs(size.m_dVolume);
    return size;
}

MeshPtrT Widen(const IfcMeshT& mesh, double distance)
{
    MeshPtrT wider(mesh.clone());
    const auto box = mesh.getAABB();
    wider->transform([&](vec3 point) {
        for (unsigned axis = 0; axis < 3; ++axis) {
            if (box.extent[axis] > 0.0) {
                point[axis] += distance * (point[axis] - box.pos[axis]) / box.extent[axis];
            }
        }
        return point;
    });
    return wider;
}

constexpr double SAME = 1e-6;  // cubic and square metres

/// What the hole can take at most.
double GetMostTaken(const IfcMeshT& body, const IfcMeshT& hole)
{
    const auto all = body.getAABB();
    const auto part = hole.getAABB();
    double shared = 1.0;
    for (unsigned axis = 0; axis < 3; ++axis) {
        const double from = std::max(all.min(axis), part.min(axis));
        shared *= std::max(std::min(all.max(axis), part.max(axis)) - from, 0.0);
    }
    return std::min(shared, GetSize(hole).m_dVolume);
}

/// Nothing when the foreign reader fails, or loses a part of the body.
MeshPtrT Subtract(const IfcMeshT& body, const IfcMeshT& hole)
{
    // It changes both.
    MeshPtrT whole(body.clone());
    MeshPtrT part(hole.clone());
    MeshPtrT left;
    CSG_Adapter::computeCSG(whole, part, carve::csg::CSG::A_MINUS_B, left, nullptr, nullptr);
    const bool isRight = left != nullptr && left->isClosed() &&
                         GetSize(body).m_dVolume - GetSize(*left).m_dVolume < GetMostTaken(body, hole) + SAME;
    return isRight ? left : nullptr;
}

constexpr double WIDER[] = {0.0, 0.0002, 0.0005};  // metres, by which a hole is tried
using WiderT = std::span<const double>;

struct CutT {
    MeshPtrT m_hole;  ///< as it was cut
    MeshPtrT m_left;  ///< nothing when no way led to a body
    SizeT m_size;     ///< of what is left
};

/// Where faces of both lie on each other, as those of a window and its wall do, the foreign reader may leave a skin, or
/// fail and give the body back as it was. With a hole that is larger by less than anyone measures it doesn't.
CutT CutAlone(const IfcMeshT& body, const IfcMeshT& hole, WiderT wider)
{
    constexpr double skin = 0.05;            // of the surface that both may share
    constexpr std::size_t manyFaces = 3000;  // each cut takes long

    const SizeT whole = GetSize(body);
    const double shared = std::min(whole.m_dArea, GetSize(hole).m_dArea);
    const bool isLarge = CSG_Adapter::getNumFaces(&body) > manyFaces;
    CutT best;
    for (const double distance : wider) {
        const MeshPtrT widened = Widen(hole, distance);
        const MeshPtrT left = Subtract(body, *widened);
        if (left == nullptr) {
            continue;
        }
        const SizeT size = GetSize(*left);
        const double less = best.m_size.m_dVolume - size.m_dVolume;
        const double byWidening = 2.0 * distance * shared;
        const bool isBetter = best.m_left == nullptr || less > byWidening ||
                              (less > -byWidening && best.m_size.m_dArea - size.m_dArea > skin * shared);
        if (isBetter) {
            best = {widened, left, size};
        }
        // Two that agree are enough.
        if ((!isBetter || isLarge) && whole.m_dVolume - best.m_size.m_dVolume > byWidening) {
            break;
        }
    }
    return best;
}

MeshPtrT Join(const std::vector<MeshPtrT>& bodies)
{
    std::size_t count = 0;
    for (const MeshPtrT& body : bodies) {
        count += body->vertex_storage.size();
    }
    std::vector<IfcMeshT::vertex_t> vertices;
    vertices.reserve(count);  // the parts point to them
    std::vector<IfcMeshT::mesh_t*> parts;
    for (const MeshPtrT& body : bodies) {
        IfcMeshT::vertex_t* const first = vertices.data() + vertices.size();
        vertices.insert(vertices.end(), body->vertex_storage.begin(), body->vertex_storage.end());
        for (const IfcMeshT::mesh_t* part : body->meshes) {
            parts.push_back(part->clone(body->vertex_storage.data(), first));
        }
    }
    return std::make_shared<IfcMeshT>(vertices, parts);
}

/// The same body, each triangle in four.
MeshPtrT Divide(const IfcMeshT& body)
{
    MeshPtrT whole(body.clone());
    CSG_Adapter::retriangulateMeshSet(whole);
    std::vector<vec3> points;
    std::ranges::transform(whole->vertex_storage, std::back_inserter(points), &IfcMeshT::vertex_t::v);
    std::map<std::pair<int, int>, int> middles;  // of edges
    const auto getMiddle = [&](int from, int to) {
        const auto [middle, isNew] = middles.try_emplace(std::minmax(from, to), static_cast<int>(points.size()));
        if (isNew) {
            constexpr double part = 0.4719;  // not where a regular row of holes has corners
            const vec3 start = points[static_cast<std::size_t>(from)];
            points.push_back(start + (points[static_cast<std::size_t>(to)] - start) * part);
        }
        return middle->second;
    };
    std::vector<int> faces;  // each with the number of its corners in front
    std::size_t count = 0;
    for (const auto* part : whole->meshes) {
        for (const auto* face : part->faces) {
            const auto getCorner = [&](const IfcMeshT::edge_t* edge) {
                return static_cast<int>(edge->vert - whole->vertex_storage.data());
            };
            const int a = getCorner(face->edge);
            const int b = getCorner(face->edge->next);
            const int c = getCorner(face->edge->next->next);
            const int ab = getMiddle(a, b);
            const int bc = getMiddle(b, c);
            const int ca = getMiddle(c, a);
            faces.insert(faces.end(), {3, a, ab, ca, 3, ab, b, bc, 3, ca, bc, c, 3, ab, bc, ca});
            count += 4;
        }
    }
    return std::make_shared<IfcMeshT>(points, count, faces);
}

/// Nothing when more or less is left than each hole leaves alone.
MeshPtrT CutTogether(const IfcMeshT& body, const std::vector<MeshPtrT>& holes)
{
    constexpr std::size_t many = 100;

    // The foreign reader compares all holes in a face with each other, so a crowded one is divided. Then each hole has
    // to be wider than it is: one that ends in several faces leaves a skin.
    MeshPtrT divided(body.clone());
    WiderT wider = WIDER;
    if (holes.size() > many) {
        wider = wider.subspan(1);
        for (std::size_t faces = std::max<std::size_t>(CSG_Adapter::getNumFaces(&body), 1); faces < holes.size();
             faces *= 4) {
            divided = Divide(*divided);
        }
    }
    const SizeT whole = GetSize(body);
    SizeT expected = whole;
    std::vector<MeshPtrT> widened;
    for (const MeshPtrT& hole : holes) {
        const CutT cut = CutAlone(body, *hole, wider);
        if (cut.m_left == nullptr || holes.size() == 1) {
            return cut.m_left;
        }
        expected.m_dVolume += cut.m_size.m_dVolume - whole.m_dVolume;
        expected.m_dArea += cut.m_size.m_dArea - whole.m_dArea;
        widened.push_back(cut.m_hole);
    }
    const MeshPtrT left = Subtract(*divided, *Join(widened));
    const SizeT size = left != nullptr ? GetSize(*left) : SizeT();
    const bool isExpected =
        std::abs(size.m_dVolume - expected.m_dVolume) < SAME && std::abs(size.m_dArea - expected.m_dArea) < SAME;
    return isExpected ? left : nullptr;
}

/// Holes that lie apart from each other; without those beside the body.
std::vector<std::vector<MeshPtrT>> GroupApart(const IfcMeshT& body, const std::vector<MeshPtrT>& holes)
{
    constexpr double apart = 0.002;  // metres, more than holes are widened
    std::vector<std::vector<MeshPtrT>> groups;
    std::vector<std::vector<IfcMeshT::aabb_t>> boxes;  // of each group
    const auto bodyBox = body.getAABB();
    for (const MeshPtrT& hole : holes) {
        auto box = hole->getAABB();
        box.expand(apart);
        if (!box.intersects(bodyBox)) {
            continue;
        }
        const auto isApart = [&box](const std::vector<IfcMeshT::aabb_t>& others) {
            return std::ranges::none_of(others, [&box](const auto& other) { return box.intersects(other); });
        };
        const auto group = static_cast<std::size_t>(std::ranges::find_if(boxes, isApart) - boxes.begin());
        groups.resize(std::max(groups.size(), group + 1));
        boxes.resize(groups.size());
        groups[group].push_back(hole);
        boxes[group].push_back(box);
    }
    return groups;
}

}  // namespace

MeshPtrT CutIfcBody(MeshPtrT body, const std::vector<MeshPtrT>& holes, bool once)
{
    // The foreign reader needs longer for each face that a body has already, so what lies apart is cut at once.
    const WiderT wider = WiderT(WIDER).first(once ? 1 : std::size(WIDER));
    for (const auto& group : GroupApart(*body, holes)) {
        if (const MeshPtrT left = once ? nullptr : CutTogether(*body, group)) {
            body = left;
            continue;
        }
        for (const MeshPtrT& hole : group) {
            body = CutAlone(*body, *hole, wider).m_left;
            if (body == nullptr) {
                return nullptr;
            }
        }
    }
    return body;
}
