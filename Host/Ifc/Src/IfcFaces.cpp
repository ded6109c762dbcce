/*
 * Makes clean triangles of a mesh, and a mesh of few triangles out of faces. On the way in,
 * GetIfcFaces divides the polygons, turns them to the outside and lays them into common planes. On
 * the way back, JoinIfcFaces splits edges where other corners touch them, divides each face around
 * its middle and then merges the corners that aren't needed. Both rely on CornersC, which gives
 * places that nearly coincide one number, so that edges can be compared as pairs of numbers. The
 * steps build on each other: planes can only be shared once the sides are right, and edges only
 * split once all corners are known.
 */
#include "IfcFaces.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <numeric>

namespace {

/// Each place once.
class CornersC {
public:
    // The faces only give the size of the grid; their corners still have to be added. A wall of 10
    // m gets cells of 0.2 m. IFC_SAME keeps the cells above zero when all corners lie in one
    // place.
    CornersC(const IfcFacesT& faces, double together) : m_dTogether(together)
    {
        std::vector<IfcBoxT> boxes;
        std::ranges::transform(faces, std::back_inserter(boxes), &IfcFaceT::m_box);
        IfcBoxT box;
        box.fit(boxes.begin(), boxes.end());
        constexpr double cells = 50.0;  // from its middle
        m_start = box.min();
        m_dCell = std::max({box.extent.x, box.extent.y, box.extent.z, IFC_SAME}) / cells;
    }

    int Add(const vec3& place)
    {
        int corner = static_cast<int>(m_places.size());
        // Takes the lowest number that is near enough, and the place first added stays as it is.
        // Being near doesn't carry over: with 0 known, a place at 0.9 of the distance gets its
        // number, one at 1.8 a new one.
        Visit(place, place, [&](int known) {
            corner = (Get(known) - place).length() < m_dTogether ? std::min(known, corner) : corner;
        });
        // Only after the visit, as Visit is walking through these lists.
        if (corner == static_cast<int>(m_places.size())) {
            m_cells[GetCell(place)].push_back(corner);
            m_places.push_back(place);
        }
        return corner;
    }

    /// From one to just before another, with those between them.
    std::vector<int> GetWay(int from, int to) const
    {
        // The two corners must differ, as the length is divided by below.
        const vec3 way = Get(to) - Get(from);
        const double length = way.length();
        std::vector<std::pair<double, int>> found = {{0.0, from}};
        Visit(Get(from), Get(to), [&](int corner) {
            const vec3 offset = Get(corner) - Get(from);
            const double along = dot(offset, way) / length;
            // How far along the edge the corner lies, in metres, and then how far beside it. On an
            // edge of 4 m, a corner 1 m from its start has a dot product of 4, so it lies at 1.
            if (along > 0.0 && along < length && corner != to && corner != from &&
                (offset - way * (along / length)).length() < m_dTogether) {
                found.emplace_back(along, corner);
            }
        });
        // The start has 0.0 and all others more, so it stays in front.
        std::ranges::sort(found);
        std::vector<int> corners;
        std::ranges::transform(found, std::back_inserter(corners), &std::pair<double, int>::second);
        return corners;
    }

    const vec3& Get(int corner) const { return m_places[static_cast<std::size_t>(corner)]; }
    const std::vector<vec3>& GetPlaces() const { return m_places; }

private:
    using CellT = std::array<int, 3>;

    CellT GetCell(const vec3& place) const
    {
        const auto get = [&](unsigned axis) {
            return static_cast<int>(std::floor((place[axis] - m_start[axis]) / m_dCell));
        };
        return {get(0), get(1), get(2)};
    }

    /// All in the cells along the way, and some beside it.
    template <class ActionT>
    void Visit(const vec3& from, const vec3& to, const ActionT& act) const
    {
        IfcBoxT box;
        box.fit(from, to);
        // Without this, a place just across the border of a cell would be missed.
        box.expand(m_dTogether);
        const auto [x0, y0, z0] = GetCell(box.min());
        const auto [x1, y1, z1] = GetCell(box.max());
        for (int x = x0; x <= x1; ++x) {
            for (int y = y0; y <= y1; ++y) {
                // The map is sorted by x, y and then z, so one range holds a whole column and
                // empty cells cost nothing.
                const auto end = m_cells.upper_bound({x, y, z1});
                for (auto cell = m_cells.lower_bound({x, y, z0}); cell != end; ++cell) {
                    std::ranges::for_each(cell->second, act);
                }
            }
        }
    }

    vec3 m_start;
    double m_dCell;
    double m_dTogether;
    std::vector<vec3> m_places;
    std::map<CellT, std::vector<int>> m_cells;
};

struct TriangleT {
    std::array<int, 3> m_corners;
    // Points into the faces given to JoinIfcFaces, which have to outlive the triangles.
    const IfcPlaneT* m_pPlane;  ///< null for one that is gone

    bool Has(int corner) const { return std::ranges::count(m_corners, corner) > 0; }
};

/// Takes out the corners that change no face.
class SimplifierC {
public:
    // All the work is done here, on the caller's triangles. Those that go are only marked until
    // the end, because m_around holds their indices.
    SimplifierC(std::vector<TriangleT>& triangles, const std::vector<vec3>& places)
        : m_triangles(triangles), m_places(places), m_around(places.size())
    {
        for (std::size_t i = 0; i < triangles.size(); ++i) {
            for (const int corner : triangles[i].m_corners) {
                m_around[static_cast<std::size_t>(corner)].push_back(i);
            }
        }
        // A corner that goes can free its neighbours, so this runs until a whole round changes
        // nothing. The highest numbers come first: these are the middles that JoinIfcFaces put in.
        for (bool isSimpler = true; isSimpler;) {
            isSimpler = false;
            for (int corner = static_cast<int>(places.size()) - 1; corner >= 0; --corner) {
                isSimpler = TakeOut(corner) || isSimpler;
            }
        }
        std::erase_if(triangles, &IsGone);
    }

private:
    static bool IsGone(const TriangleT& triangle) { return triangle.m_pPlane == nullptr; }
    const vec3& Get(int corner) const { return m_places[static_cast<std::size_t>(corner)]; }

    /// Moves it to a neighbour, the nearest first.
    bool TakeOut(int corner)
    {
        std::vector<std::size_t>& around = m_around[static_cast<std::size_t>(corner)];
        std::erase_if(around, [this](std::size_t i) { return IsGone(m_triangles[i]); });
        std::vector<std::pair<double, int>> neighbours;
        for (const std::size_t i : around) {
            for (const int other : m_triangles[i].m_corners) {
                if (other != corner) {
                    neighbours.emplace_back((Get(other) - Get(corner)).length2(), other);
                }
            }
        }
        std::ranges::sort(neighbours);
        // Two triangles share an edge; where there is one, a sheet ends.
        for (std::size_t i = 0; i < neighbours.size(); i += 2) {
            // After sorting, equal neighbours lie side by side: 5, 5, 7, 7 passes, while 5, 7, 7
            // has an edge with one triangle and keeps the corner. So the outline of a sheet isn't
            // eaten away.
            if (i + 1 == neighbours.size() || neighbours[i] != neighbours[i + 1]) {
                return false;
            }
        }
        const auto found = std::ranges::find_if(neighbours, [&](const auto& other) {
            return std::ranges::all_of(around,
                                       [&](std::size_t i) { return CanMove(m_triangles[i], corner, other.second); });
        });
        if (found == neighbours.end()) {
            return false;
        }
        const int target = found->second;
        // The triangles that have both corners shrink to a line and go, the others are handed to
        // the target. The emptied list keeps this corner from being taken again.
        for (const std::size_t i : std::exchange(around, {})) {
            if (m_triangles[i].Has(target)) {
                m_triangles[i].m_pPlane = nullptr;
            } else {
                std::ranges::replace(m_triangles[i].m_corners, corner, target);
                m_around[static_cast<std::size_t>(target)].push_back(i);
            }
        }
        return true;
    }

    bool CanMove(TriangleT triangle, int corner, int target) const
    {
        constexpr double leastArea = 1e-8;  // square metres, twice
        // Such a triangle goes anyway, so its shape doesn't matter.
        if (triangle.Has(target)) {
            return true;
        }
        std::ranges::replace(triangle.m_corners, corner, target);
        const auto [a, b, c] = triangle.m_corners;
        const IfcPlaneT& plane = *triangle.m_pPlane;
        // The target has to lie in the plane of each triangle, and none may turn over or become a
        // sliver. A corner on a straight edge can thus slide along it, but that of a box can't:
        // each neighbour is off one of its three planes.
        return std::abs(carve::geom::distance(plane, Get(target))) < IFC_SAME &&
               dot(cross(Get(b) - Get(a), Get(c) - Get(a)), plane.N) > leastArea;
    }

    std::vector<TriangleT>& m_triangles;
    const std::vector<vec3>& m_places;
    std::vector<std::vector<std::size_t>> m_around;  ///< the triangles at each corner
};

/// Twice.
double GetArea(const IfcFaceT& triangle)
{
    const auto& corners = triangle.m_corners;
    return cross(corners[1] - corners[0], corners[2] - corners[0]).length();
}

/// Where a file rounds its corners, the triangles of one face lie in planes of their own, and their cuts don't meet.
/// Here they get the plane that was meant.
class FlattenerC {
public:
    /// As they are when they fit no planes, as those of a curved wall.
    IfcFacesT Flatten(const IfcFacesT& triangles)
    {
        std::vector<std::size_t> order(triangles.size());
        std::iota(order.begin(), order.end(), 0);
        // The largest first, as their planes are the least disturbed by rounding. FindPlane then
        // offers these to the smaller ones, and MoveToIfcPlanes lets them count most.
        std::ranges::sort(order, std::ranges::greater(), [&](std::size_t i) { return GetArea(triangles[i]); });
        CornersC corners(triangles, IFC_FLUSH / 10.0);
        std::vector<std::array<int, 3>> numbers(triangles.size());
        std::vector<IfcPlaneT> planes(triangles.size());
        std::vector<std::vector<IfcPlaneT>> around;  // each corner
        for (const std::size_t i : order) {
            planes[i] = FindPlane(triangles[i]);
            std::ranges::transform(triangles[i].m_corners, numbers[i].begin(),
                                   [&](const vec3& place) { return corners.Add(place); });
            // Add may have made new corners; this list has to keep one entry for each.
            around.resize(corners.GetPlaces().size());
            for (const int corner : numbers[i]) {
                around[static_cast<std::size_t>(corner)].push_back(planes[i]);
            }
        }
        std::vector<vec3> places;
        std::ranges::transform(corners.GetPlaces(), around, std::back_inserter(places), &MoveToIfcPlanes);
        IfcFacesT flat;
        for (std::size_t i = 0; i < triangles.size(); ++i) {
            std::vector<vec3> ring;
            for (const int corner : numbers[i]) {
                ring.push_back(places[static_cast<std::size_t>(corner)]);
                // Even one corner off its plane gives back all triangles as they came. Moving only
                // some of them would tear the surface.
                if (std::abs(carve::geom::distance(planes[i], ring.back())) > IFC_SAME / 10.0) {
                    return triangles;
                }
            }
            flat.emplace_back(ring, planes[i]);
            if (GetArea(flat.back()) < IFC_SAME * IFC_SAME) {
                flat.pop_back();
            }
        }
        return flat;
    }

private:
    /// That of a larger triangle, if there is one.
    IfcPlaneT FindPlane(const IfcFaceT& triangle)
    {
        constexpr double turn = 0.005;
        const vec3& normal = triangle.m_plane.N;
        // Both are needed: parallel planes have the same normal, and a small triangle can lie near
        // a plane that it is tilted against.
        const auto isSame = [&](const IfcPlaneT& plane) {
            return (plane.N - normal).length() < turn &&
                   std::ranges::all_of(triangle.m_corners, [&](const vec3& corner) {
                       return std::abs(carve::geom::distance(plane, corner)) < IFC_FLUSH;
                   });
        };
        // Normals that differ by less than a turn are at most one cell apart in x and in y. An x
        // of 0.7071 falls into cell 141, so 140 to 142 are searched. The sign of z isn't in the
        // key, but isSame compares whole normals.
        const int x = static_cast<int>(std::floor(normal.x / turn));
        const int y = static_cast<int>(std::floor(normal.y / turn));
        for (int i = x - 1; i <= x + 1; ++i) {
            const auto end = m_planes.upper_bound({i, y + 1});
            for (auto alike = m_planes.lower_bound({i, y - 1}); alike != end; ++alike) {
                const auto found = std::ranges::find_if(alike->second, isSame);
                if (found != alike->second.end()) {
                    return *found;
                }
            }
        }
        return m_planes[{x, y}].emplace_back(triangle.m_plane);
    }

    std::map<std::pair<int, int>, std::vector<IfcPlaneT>> m_planes;  ///< by the x and y of their normals
};

/// Without the places that no triangle needs.
std::shared_ptr<IfcMeshT> MakeMesh(const std::vector<TriangleT>& triangles, const std::vector<vec3>& places)
{
    std::vector<vec3> needed;
    // Below 0 means not needed so far. The first triangle, with the corners 5, 2 and 7, gives 3,
    // 0, 1, 2 in the list of numbers.
    std::vector<int> order(places.size(), -1);  // among them
    std::vector<int> numbers;                   // each triangle with the number of its corners in front
    for (const auto& [corners, plane] : triangles) {
        numbers.push_back(3);
        for (const int corner : corners) {
            int& number = order[static_cast<std::size_t>(corner)];
            if (number < 0) {
                number = static_cast<int>(needed.size());
                needed.push_back(places[static_cast<std::size_t>(corner)]);
            }
            numbers.push_back(number);
        }
    }
    return std::make_shared<IfcMeshT>(needed, triangles.size(), numbers);
}

/// Files turn single faces over. Here each looks to the side that most of those look to which it hangs together with.
void TurnAlike(IfcFacesT& triangles)
{
    CornersC corners(triangles, IFC_FLUSH / 10.0);
    using EdgeT = std::pair<int, int>;
    std::vector<std::array<EdgeT, 3>> edges(triangles.size());
    std::map<EdgeT, std::vector<std::size_t>> along;  // the triangles that run from one corner to the other
    for (std::size_t i = 0; i < triangles.size(); ++i) {
        for (std::size_t k = 0; k < 3; ++k) {
            // The direction counts: two triangles that look to the same side run along their
            // common edge in opposite directions.
            edges[i][k] = {corners.Add(triangles[i].m_corners[k]), corners.Add(triangles[i].m_corners[(k + 1) % 3])};
            along[edges[i][k]].push_back(i);
        }
    }
    std::vector<bool> isKnown(triangles.size());
    for (std::size_t start = 0; start < triangles.size(); ++start) {
        std::vector<std::pair<std::size_t, bool>> group;  // and whether each is turned against the first
        const auto add = [&](std::size_t i, bool isTurned) {
            if (!isKnown[i]) {
                isKnown[i] = true;
                group.emplace_back(i, isTurned);
            }
        };
        add(start, false);
        for (std::size_t place = 0; place < group.size(); ++place) {
            // A copy, because add may move the group to other memory while it is being walked
            // through.
            const auto [i, isTurned] = group[place];
            for (const auto& [from, to] : edges[i]) {
                const auto& same = along[{from, to}];
                const auto& other = along[{to, from}];
                // Only an edge of exactly two triangles tells how they lie to each other; where
                // three or more meet, nothing is passed on. The second lookup may insert an entry,
                // which leaves the first reference valid.
                if (same.size() + other.size() == 2) {
                    std::ranges::for_each(same, [&](std::size_t next) { add(next, !isTurned); });
                    std::ranges::for_each(other, [&](std::size_t next) { add(next, isTurned); });
                }
            }
        }
        const auto turned =
            static_cast<std::size_t>(std::ranges::count(group, true, &std::pair<std::size_t, bool>::second));
        for (const auto& [i, isTurned] : group) {
            // Turns the smaller part. Of 5 with 2 turned, 4 <= 5 holds and these 2 are turned;
            // with 3 turned it is the other 2. When both are equal, the first triangle stays.
            if (isTurned == (2 * turned <= group.size())) {
                triangles[i] = triangles[i].TurnOver();
            }
        }
    }
}

}  // namespace

vec3 MoveToIfcPlanes(const vec3& place, const std::vector<IfcPlaneT>& planes)
{
    constexpr double leastTurn = 0.1;
    vec3 moved = place;
    std::vector<vec3> ways;  // square to each other
    for (const IfcPlaneT& plane : planes) {
        vec3 way = plane.N;
        // Takes out what earlier planes have settled. What is left runs within all of them, so
        // moving along it doesn't spoil them. After three ways nothing is left, and further planes
        // are passed over.
        std::ranges::for_each(ways, [&way](const vec3& other) { way -= other * dot(other, way); });
        if (way.length() > leastTurn) {
            ways.push_back(way.normalized());
            // The way may be slanted to the normal, so it has to be longer than the distance. With
            // a dot product of 0.8, a place 0.4 mm off the plane moves by 0.5 mm.
            moved -= ways.back() * (carve::geom::distance(plane, moved) / dot(ways.back(), plane.N));
        }
    }
    // Planes that meet a millimetre or more away weren't meant for this corner, so it stays.
    return (moved - place).length() < 2.0 * IFC_FLUSH ? moved : place;
}

double GetIfcThickness(const IfcFacesT& triangles, const vec3& middle)
{
    double volume = 0.0;  // six times
    double area = 0.0;    // twice
    for (const IfcFaceT& triangle : triangles) {
        // The distance is negative for a middle on the inner side, so the volume grows when the
        // normals point outwards.
        volume -= GetArea(triangle) * distance(triangle.m_plane, middle);
        area += GetArea(triangle);
    }
    // This is twice the volume by the surface, as a sheet has two sides. A cube of 1 m sums up to
    // 6 and 12, which gives 1/3 m. Without any area it is 0.
    return area > 0.0 ? volume / area * 2.0 / 3.0 : 0.0;
}

IfcFacesT GetIfcFaces(const IfcMeshT& mesh)
{
    IfcFacesT faces;
    for (const auto* part : mesh.meshes) {
        for (const auto* face : part->faces) {
            std::vector<IfcMeshT::vertex_t*> corners;
            face->getVertices(corners);
            // Three corners are a triangle already; only larger polygons need the projection.
            std::vector<carve::triangulate::tri_idx> triangles = {{0, 1, 2}};
            if (corners.size() > 3) {
                std::vector<vec2> flat;
                face->getProjectedVertices(flat);
                triangles.clear();
                carve::triangulate::triangulate(flat, triangles);
            }
            for (const auto& triangle : triangles) {
                const vec3 a = corners[triangle.a]->v;
                const vec3 b = corners[triangle.b]->v;
                const vec3 c = corners[triangle.c]->v;
                const vec3 normal = cross(b - a, c - a);
                // A triangle without area has no normal that could be made one long.
                if (normal.length() > IFC_SAME * IFC_SAME) {
                    faces.push_back(IfcFaceT({a, b, c}, IfcPlaneT(normal.normalized(), a)));
                }
            }
        }
    }
    // Before the thickness is taken, as its sign means little while single faces look the wrong
    // way. In a flat sheet it is about 0, so that one isn't turned.
    if (!mesh.isClosed()) {
        TurnAlike(faces);
    }
    if (GetIfcThickness(faces, mesh.getAABB().pos) < -IFC_SAME) {  // a sheet has no outside
        std::ranges::transform(faces, faces.begin(), &IfcFaceT::TurnOver);
    }
    // Last, as planes are shared only by triangles that look to the same side.
    return FlattenerC().Flatten(faces);
}

std::shared_ptr<IfcMeshT> JoinIfcFaces(const IfcFacesT& faces)
{
    CornersC corners(faces, 10.0 * IFC_SAME);
    std::vector<std::vector<int>> rings;
    for (const IfcFaceT& face : faces) {
        // All corners have to be in before the first call of GetWay, or an edge would miss those
        // of later faces.
        std::ranges::transform(face.m_corners, std::back_inserter(rings.emplace_back()),
                               [&](const vec3& place) { return corners.Add(place); });
    }
    // A copy, so the middles added below don't become corners that GetWay could find.
    std::vector<vec3> places = corners.GetPlaces();
    std::vector<TriangleT> triangles;
    for (std::size_t i = 0; i < faces.size(); ++i) {
        std::vector<int> ring;
        for (std::size_t k = 0; k < rings[i].size(); ++k) {
            const int from = rings[i][k];
            const int to = rings[i][(k + 1) % rings[i].size()];
            // Corners nearer than 10 micrometres have become one, so the edge between them is left
            // out.
            if (from != to) {
                // Where a neighbour's corner lies on this edge, the ring goes through it, and both
                // faces get the same edges. Otherwise a gap without width would stay between them.
                std::ranges::copy(corners.GetWay(from, to), std::back_inserter(ring));
            }
        }
        // Around a corner of its own each of them has an area, wherever the others lie.
        const int middle = static_cast<int>(places.size());
        places.push_back(carve::geom::VECTOR(0.0, 0.0, 0.0));
        for (std::size_t k = 0; k < ring.size(); ++k) {
            places.back() += corners.Get(ring[k]) / static_cast<double>(ring.size());
            // A square becomes four triangles here. SimplifierC then moves the middle to one of
            // its corners, which leaves two.
            triangles.push_back({{middle, ring[k], ring[(k + 1) % ring.size()]}, &faces[i].m_plane});
        }
    }
    SimplifierC(triangles, places);
    return MakeMesh(triangles, places);
}
