/*
 * Turns points into triangles by one of two ways and offers the test that tells them apart. Points
 * with one height over a fitted plane are projected onto it and triangulated in two dimensions.
 * For other shapes, each point cuts a Voronoi cell out of its tangent plane, the cells' corners
 * become votes for triangles, an assembly takes those that fit together, and small holes are
 * closed last. Triangles are indices into the caller's points, so the order of the points must
 * stay as it is for as long as the triangles are used.
 */
#include "C3D_Triangulate.h"

#include "C3D_Delaunay.h"
#include "C3D_Neighbours.h"
#include "C3D_Stage.h"
#include "C3D_Vector.h"

#include <algorithm>
#include <map>

namespace C3D {
namespace {

/// Every n-th point, so that at most `count` are looked at.
std::size_t GetStep(std::size_t points, std::size_t count)
{
    // At least 1, because callers add the step to their index and a step of zero would keep them
    // in the loop for ever.
    return std::max<std::size_t>(1, points / count);
}

struct CoordinatesT {
    double u, v, h;
};

CoordinatesT GetCoordinates(const PlaneFitT& plane, const Point3DT& point)
{
    // Taking the middle away first keeps the products small, so that large coordinates do not cost
    // digits.
    const Point3DT difference = point - plane.m_middle;
    return {Dot(difference, plane.m_axes[0]), Dot(difference, plane.m_axes[1]), Dot(difference, plane.m_axes[2])};
}

/// The surface around a point, and the points that show it. Who measures profiles has many points in one line and the
/// next line far beside it: then more points are asked.
PlaneFitT FitAround(const std::vector<Point3DT>& points, const NeighboursC& index, std::size_t point,
                    std::vector<unsigned>& near)
{
    constexpr unsigned fewest = 12;
    constexpr unsigned most = 1000;
    constexpr double line = 0.1;  // of its length, the width of what shows no surface
    // Asks for 12, 36, 108, 324 and at last 972 points. It stops as soon as the second spread is
    // more than a tenth of the first, or when the index has no more points to give. `near` keeps
    // the points of the last search, and CollectVotes relies on its size.
    for (unsigned count = fewest;; count *= 3) {
        index.Find(points[point], count, near);
        const PlaneFitT plane = FitPlane(points, near);
        if (plane.m_spreads[1] > line * plane.m_spreads[0] || near.size() < count || 3 * count > most) {
            return plane;
        }
    }
}

/// Many places of the plane have two layers of points, such as both faces of a wall.
bool HasLayers(const std::vector<Point3DT>& points, const PlaneFitT& plane)
{
    constexpr double pointsInCell = 20.0;
    constexpr std::size_t enough = 200000;
    const std::size_t step = GetStep(points.size(), enough);
    const double used = static_cast<double>(points.size()) / static_cast<double>(step);
    // A side of length a has the standard deviation a / sqrt(12), so the product of two spreads
    // times 12 is the area.
    const double area = 12.0 * plane.m_spreads[0] * plane.m_spreads[1];  // a rectangle with these spreads
    // Makes a cell hold about 20 of the points looked at: 2000 of them on 100 square metres give
    // cells of 1 m. The lower limit keeps the divisions below away from zero when the points have
    // no area.
    const double size = std::max(std::sqrt(area * pointsInCell / used), 1e-6);

    std::map<std::pair<long, long>, std::vector<double>> cells;
    for (std::size_t i = 0; i < points.size(); i += step) {
        const auto [u, v, h] = GetCoordinates(plane, points[i]);
        cells[{std::lround(u / size), std::lround(v / size)}].push_back(h);
    }
    std::size_t full = 0;
    std::size_t layered = 0;
    for (auto& [place, heights] : cells) {
        // So few heights cannot tell two layers from scatter.
        if (heights.size() < 6) {
            continue;
        }
        ++full;
        std::ranges::sort(heights);
        // Ends as the index of the first height above the widest gap, so it is also the number of
        // heights below that gap.
        std::size_t widest = 1;
        for (std::size_t i = 1; i < heights.size(); ++i) {
            if (heights[i] - heights[i - 1] > heights[widest] - heights[widest - 1]) {
                widest = i;
            }
        }
        const double gap = heights[widest] - heights[widest - 1];
        const double thickest = std::max(heights[widest - 1] - heights.front(), heights.back() - heights[widest]);
        // The smaller layer needs a fifth of the heights, 4 of 20, so that a few stray points do
        // not count as a layer.
        const bool bothFull = std::min(widest, heights.size() - widest) * 5 >= heights.size();
        // Heights 0, 0.01, 0.02, 0.30, 0.31, 0.32 in a cell of 1 m have a gap of 0.28 and layers
        // 0.02 thick: 0.28 is above both 0.06 and 0.1, so the cell is layered.
        layered += bothFull && gap > 3.0 * thickest && gap > size / 10.0;
    }
    // More than a tenth of the full cells must be layered. Without a full cell this is 0 > 0,
    // hence no layers.
    return layered * 10 > full;
}

}  // namespace

bool IsHeightField(const std::vector<Point3DT>& points, const PlaneFitT& plane, const StageC& stage)
{
    constexpr std::size_t few = 100;
    if (points.size() < few) {
        return true;
    }
    // Surfaces that stand upright on the plane have no height over it.
    constexpr std::size_t samples = 5000;
    constexpr double steep = 0.26;  // cosine of 75 degrees
    const NeighboursC index(points, stage);
    std::vector<unsigned> near;
    std::size_t asked = 0;
    std::size_t upright = 0;
    for (std::size_t i = 0; i < points.size(); i += GetStep(points.size(), samples)) {
        // The sign of a fitted normal means nothing here, so the absolute value is compared. Below
        // 0.26 the surface around the point is more than about 75 degrees away from the plane.
        upright += std::abs(Dot(FitAround(points, index, i, near).m_axes[2], plane.m_axes[2])) < steep;
        ++asked;
    }
    // One upright sample in twenty is already too many: of 5000 asked, 250 give 5000 < 5000, which
    // is false. The layers are looked for only when this first test is passed.
    return upright * 20 < asked && !HasLayers(points, plane);
}

std::vector<TriangleT> TriangulateHeightField(const std::vector<Point3DT>& points, const PlaneFitT& plane,
                                              const StageC& stage)
{
    // Tenths of a millimetre; coarser only for what is larger than 26 km.
    constexpr double range = 1 << 27;
    double size = 0.0;
    std::vector<std::pair<double, double>> flat(points.size());
    for (std::size_t i = 0; i < points.size(); ++i) {
        const auto [u, v, h] = GetCoordinates(plane, points[i]);
        flat[i] = {u, v};
        size = std::max({size, std::abs(u), std::abs(v)});
    }
    // A cloud that reaches 20 km from the middle gets 134217727 / 20000, about 6711 steps per
    // metre. Taking 1 from the range keeps the rounded places below it, and the 1e-9 avoids
    // dividing by zero when the points coincide.
    const double scale = std::min(10000.0, (range - 1.0) / std::max(size, 1e-9));
    std::vector<PlaceT> places(points.size());
    std::ranges::transform(flat, places.begin(), [scale](const std::pair<double, double>& place) {
        return PlaceT{static_cast<std::int32_t>(std::lround(place.first * scale)),
                      static_cast<std::int32_t>(std::lround(place.second * scale))};
    });
    // The heights play no part in the choice of triangles; they come back through the indices into
    // `points`.
    return TriangulateDelaunay(places, stage);
}

void DropWideTriangles(const std::vector<Point3DT>& points, std::vector<TriangleT>& triangles, double gap)
{
    // Compares squares and so needs no root. A side exactly as long as the gap stays; a gap of
    // zero drops each triangle that has a side longer than zero.
    std::erase_if(triangles, [&](const TriangleT& triangle) {
        for (std::size_t i = 0; i < 3; ++i) {
            const Point3DT side = points[triangle[i]] - points[triangle[(i + 1) % 3]];
            if (Dot(side, side) > gap * gap) {
                return true;
            }
        }
        return false;
    });
}

namespace {

/// The Voronoi cell of a point among its neighbours in the tangent plane, cut out of a square half-plane by half-plane.
class CellC {
public:
    // The point itself is the origin, and the corners run counter-clockwise. Call Cut for the
    // neighbours first, then ForEachTriangle.
    explicit CellC(double size)
    {
        m_corners = {{-size, -size, -1}, {size, -size, -1}, {size, size, -1}, {-size, size, -1}};
    }

    /// Keeps what is nearer to the middle than to (u, v). False when nothing beyond that distance can matter any more.
    bool Cut(double u, double v, int neighbour)
    {
        // A place p is as near to (u, v) as to the middle when its dot product with (u, v) is half
        // the squared length. For (2, 0) that is 2, the line u = 1.
        const double half = (u * u + v * v) / 2.0;
        double farthest = 0.0;
        for (const CornerT& corner : m_corners) {
            farthest = std::max(farthest, corner.u * corner.u + corner.v * corner.v);
        }
        // `farthest` is a squared radius r * r, so this asks whether the neighbour is more than 2r
        // away. Its bisector then passes outside the farthest corner and cuts nothing.
        if (half > 2.0 * farthest) {
            return false;
        }
        m_next.clear();
        const std::size_t count = m_corners.size();
        for (std::size_t i = 0; i < count; ++i) {
            const CornerT& a = m_corners[i];
            const CornerT& b = m_corners[(i + 1) % count];
            const double beyondA = a.u * u + a.v * v - half;
            const double beyondB = b.u * u + b.v * v - half;
            if (beyondA <= 0.0) {
                m_next.push_back(a);
            }
            if ((beyondA <= 0.0) != (beyondB <= 0.0)) {
                // The share of the way from a to b at which the bisector is met: -1 and 3 give
                // 0.25. One value is above zero and the other is not, so the divisor cannot be
                // zero.
                const double part = beyondA / (beyondA - beyondB);
                // Leaving, the cut's own side begins; coming back, the old side goes on.
                m_next.push_back(
                    {a.u + (b.u - a.u) * part, a.v + (b.v - a.v) * part, beyondA <= 0.0 ? neighbour : a.m_iNeighbour});
            }
        }
        std::swap(m_corners, m_next);
        return true;
    }

    template <class VisitT>
    void ForEachTriangle(const VisitT& visit) const
    {
        for (std::size_t i = 0; i < m_corners.size(); ++i) {
            const int a = m_corners[i].m_iNeighbour;
            const int b = m_corners[(i + 1) % m_corners.size()].m_iNeighbour;
            // Corner i + 1 is where the sides of a and b meet, a place equally far from the point,
            // a and b, which is what makes them a Delaunay triangle. Sides left over from the
            // square belong to no neighbour and give none.
            if (a >= 0 && b >= 0 && a != b) {
                visit(static_cast<unsigned>(a), static_cast<unsigned>(b));
            }
        }
    }

private:
    struct CornerT {
        double u, v;
        int m_iNeighbour;  ///< on the other side of the edge that begins here; -1 the square
    };
    std::vector<CornerT> m_corners;
    std::vector<CornerT> m_next;
};

/// Moves points by some millionths of a metre: four corners of a square would have no single answer.
std::vector<Point3DT> Stir(const std::vector<Point3DT>& points)
{
    std::vector<Point3DT> stirred = points;
    // A fixed start makes the same cloud give the same triangles each time.
    std::uint64_t state = 1;
    const auto next = [&state] {
        state = state * 6364136223846793005U + 1442695040888963407U;
        // The upper 24 bits become a fraction from 0 to below 1, so the shift lies within 5
        // millionths to either side.
        return (static_cast<double>(state >> 40) / (1 << 24) - 0.5) * 1e-5;
    };
    for (Point3DT& point : stirred) {
        point = point + Point3DT{next(), next(), next()};
    }
    return stirred;
}

struct VoteT {
    TriangleT m_triangle;
    unsigned m_uVotes;
};

std::vector<VoteT> CollectVotes(const std::vector<Point3DT>& points, const StageC& stage)
{
    const NeighboursC index(points, stage);
    std::vector<Point3DT> normals(points.size());
    std::vector<unsigned> forStar(points.size());
    // This pass has to end before the next begins, as a point there reads the normals of
    // neighbours from other blocks. Here an index is written only by the block that holds it, so
    // no lock is needed.
    stage.ForBlocks(points.size(), [&](std::size_t begin, std::size_t end) {
        std::vector<unsigned> near;
        for (std::size_t i = begin; i < end; ++i) {
            normals[i] = FitAround(points, index, i, near).m_axes[2];
            forStar[i] = 2 * static_cast<unsigned>(near.size());
        }
    });

    std::vector<TriangleT> triangles;
    std::mutex mutex;
    stage.ForBlocks(points.size(), [&](std::size_t begin, std::size_t end) {
        std::vector<TriangleT> found;
        std::vector<unsigned> near;
        for (std::size_t i = begin; i < end; ++i) {
            index.Find(points[i], forStar[i], near);
            const Point3DT& normal = normals[i];
            // The axis must not be nearly parallel to the normal, or the cross product would
            // shrink towards zero and lose its direction.
            const Point3DT across = std::abs(normal.x) < 0.7 ? Point3DT{1, 0, 0} : Point3DT{0, 1, 0};
            const Point3DT u = Normalise(Cross(normal, across));
            const Point3DT v = Cross(normal, u);
            CellC cell(Length(points[near.back()] - points[i]));
            for (const unsigned other : near) {
                const Point3DT line = points[other] - points[i];
                const double length = Length(line);
                constexpr double sameSide = 0.5;
                constexpr double inPlane = 0.7;
                // Leaves out neighbours whose normal is 60 degrees or more away, and those lying
                // too steeply over the tangent plane, such as the opposite face of a thin wall. A
                // point at the same place has length 0 and drops out too, since 0 < 0 is false.
                if (other != i && std::abs(Dot(normal, normals[other])) > sameSide &&
                    std::abs(Dot(line, normal)) < inPlane * length) {
                    cell.Cut(Dot(line, u), Dot(line, v), static_cast<int>(other));
                }
            }
            cell.ForEachTriangle([&found, i](unsigned a, unsigned b) {
                TriangleT triangle = {static_cast<unsigned>(i), a, b};
                // Sorted corners make the finds of different cells equal, at the price of the
                // winding.
                std::ranges::sort(triangle);
                found.push_back(triangle);
            });
        }
        const std::lock_guard lock(mutex);
        triangles.insert(triangles.end(), found.begin(), found.end());
    });

    // Brings equal triangles together for counting and makes the result independent of the order
    // in which the blocks end. A triangle found by the cells of its three corners gets 3 votes.
    std::ranges::sort(triangles);
    std::vector<VoteT> votes;
    for (const TriangleT& triangle : triangles) {
        if (votes.empty() || votes.back().m_triangle != triangle) {
            votes.push_back({triangle, 0});
        }
        ++votes.back().m_uVotes;
    }
    return votes;
}

/// Takes triangles as long as no edge gets a third one and none folds back onto its neighbour.
class AssemblyC {
public:
    // Keeps a reference, so the points must outlive the assembly.
    explicit AssemblyC(const std::vector<Point3DT>& points) : m_points(points), m_edges(points.size()) {}

    bool Add(const TriangleT& triangle)
    {
        // The three edges are checked before one is entered, so a refused triangle leaves no
        // trace.
        for (std::size_t i = 0; i < 3; ++i) {
            if (!HasRoom(triangle[i], triangle[(i + 1) % 3], triangle[(i + 2) % 3])) {
                return false;
            }
        }
        for (std::size_t i = 0; i < 3; ++i) {
            const auto [low, high] = std::minmax(triangle[i], triangle[(i + 1) % 3]);
            m_edges[low].push_back({high, triangle[(i + 2) % 3]});
        }
        m_triangles.push_back(triangle);
        return true;
    }

    std::vector<TriangleT> m_triangles;

private:
    struct SideT {
        unsigned m_uHigh;
        unsigned m_uOpposite;
    };

    bool HasRoom(unsigned a, unsigned b, unsigned opposite) const
    {
        const auto [low, high] = std::minmax(a, b);
        int count = 0;
        for (const SideT& side : m_edges[low]) {
            // The second match means that the edge already has two triangles. The same triangle
            // offered again is refused as well, because it folds onto itself.
            if (side.m_uHigh == high && (++count == 2 || Folds(low, high, opposite, side.m_uOpposite))) {
                return false;
            }
        }
        return true;
    }

    bool Folds(unsigned a, unsigned b, unsigned c, unsigned d) const
    {
        const Point3DT edge = Normalise(m_points[b] - m_points[a]);
        const auto getHeight = [&](unsigned corner) {
            const Point3DT side = m_points[corner] - m_points[a];
            // What remains is the direction from the edge to the corner, at right angles to the
            // edge. Two of these give -1 where the surface goes on flat and 1 where it folds back
            // completely.
            return Normalise(side - edge * Dot(side, edge));
        };
        constexpr double sharpest = 0.5;  // an inner angle of 60 degrees
        return Dot(getHeight(c), getHeight(d)) > sharpest;
    }

    const std::vector<Point3DT>& m_points;
    std::vector<std::vector<SideT>> m_edges;  ///< by the lower vertex
};

/// Closes small holes that disagreement has left.
void FillHoles(const std::vector<Point3DT>& points, AssemblyC& assembly, const StageC& stage)
{
    constexpr std::size_t largest = 12;
    MeshC mesh;
    mesh.m_vertices = points;
    mesh.m_triangles = assembly.m_triangles;
    OrientTriangles(mesh, stage);
    for (std::vector<unsigned> ring : GetBoundaries(mesh.m_triangles)) {
        // A closed ring repeats its first point at the end, so 12 corners are 13 entries. Open
        // chains and longer rings stay as they are.
        if (ring.front() != ring.back() || ring.size() > largest + 1) {
            continue;
        }
        ring.pop_back();
        while (ring.size() >= 3) {
            const std::size_t count = ring.size();
            std::vector<std::size_t> ears(count);
            for (std::size_t i = 0; i < count; ++i) {
                ears[i] = i;
            }
            const auto getWidth = [&](std::size_t i) {
                return Length(points[ring[(i + count - 1) % count]] - points[ring[(i + 1) % count]]);
            };
            // Tries the ear with the shortest new edge first, which keeps long slivers out where
            // it can.
            std::ranges::sort(ears, {}, getWidth);
            const auto ear = std::ranges::find_if(ears, [&](std::size_t i) {
                // Add has already taken the triangle when it returns true, so the search itself
                // changes the assembly.
                return assembly.Add({ring[(i + count - 1) % count], ring[i], ring[(i + 1) % count]});
            });
            // Without a fitting ear the rest of the hole stays open, and the triangles taken so
            // far remain. At three corners the ring is closed: five corners need three rounds.
            if (ear == ears.end() || count == 3) {
                break;
            }
            ring.erase(ring.begin() + static_cast<long>(*ear));
        }
    }
}

}  // namespace

std::vector<TriangleT> TriangulateFreeSurface(const std::vector<Point3DT>& points, const StageC& stage)
{
    const std::vector<Point3DT> stirred = Stir(points);
    const std::vector<VoteT> votes = CollectVotes(stirred, stage);
    AssemblyC assembly(stirred);
    // Triangles on which all three corners agree go first, so that weaker ones have to fit in
    // between them and cannot take their edges.
    for (const unsigned wanted : {3U, 2U, 1U}) {
        for (const VoteT& vote : votes) {
            if (vote.m_uVotes == wanted) {
                assembly.Add(vote.m_triangle);
            }
        }
    }
    FillHoles(stirred, assembly, stage);
    // A member is not moved by a plain return, so without the call the triangles would be copied.
    return std::move(assembly.m_triangles);
}

}  // namespace C3D
