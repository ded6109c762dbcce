#include "IfcHoles.h"

#include "IfcPlacement.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <map>
#include <queue>

namespace {

/// As long as twice the area.
IfcPointT GetNormal(const std::vector<IfcPointT>& loop)
{
    IfcPointT normal{};
    for (std::size_t i = 2; i < loop.size(); ++i) {
        const IfcPointT part = Cross(Subtract(loop[i - 1], loop[0]), Subtract(loop[i], loop[0]));
        std::ranges::transform(normal, part, normal.begin(), std::plus());
    }
    return normal;
}

constexpr int TOUCHING = 300;  ///< micrometres; a hole may reach so far beyond the outline, or into another one

/// A constrained Delaunay triangulation. In whole micrometres it is always known on which side of an edge a corner
/// lies, also where the corners of many holes lie in one line, or nearly.
class DividerC {
public:
    /// The unit is a micrometre, or a little more for faces of kilometres.
    DividerC(const IfcLoopsT& loops, double unit)
    {
        const std::vector<IfcPointT>& outline = loops.front();
        const IfcPointT normal = Normalise(GetNormal(outline));
        const IfcPointT x =
            Normalise(Cross(std::abs(normal[2]) < 0.9 ? IfcPointT{0.0, 0.0, 1.0} : IfcPointT{0.0, 1.0, 0.0}, normal));
        const IfcPointT y = Cross(normal, x);
        std::size_t number = 0;
        std::vector<std::vector<PlaceT>> rings;
        for (const auto& loop : loops) {
            std::vector<PlaceT>& places = rings.emplace_back();
            for (const IfcPointT& corner : loop) {
                const IfcPointT offset = Subtract(corner, outline.front());
                places.push_back({std::llround(Dot(offset, x) / unit), std::llround(Dot(offset, y) / unit)});
                m_numbers.emplace(places.back(), number++);
            }
            const bool isHole = &loop != &outline;
            if (isHole == (Dot(GetNormal(loop), normal) > 0.0)) {
                std::ranges::reverse(places);
            }
        }
        m_bHoles = loops.size() > 1 || m_numbers.size() < number;
        for (const auto& places : rings) {
            for (std::size_t i = 0; i < places.size() && m_bHoles; ++i) {
                AddSide(places[i], places[(i + 1) % places.size()]);
            }
        }
    }

    /// Some files reach them by cuts from the outline, which comes back to the same corners.
    bool HasHoles() const { return m_bHoles; }

    std::vector<std::array<std::size_t, 3>> Divide()
    {
        while (!m_edges.empty()) {
            const auto [a, b] = m_edges.back();
            m_edges.pop_back();
            const auto c = FindThird(a, b);
            // In a plane there are fewer than two triangles for each corner.
            if (!c || m_triangles.size() > 2 * m_numbers.size()) {
                return {};
            }
            m_triangles.push_back({m_numbers[a], m_numbers[b], m_numbers[*c]});
            AddEdge(a, *c);
            AddEdge(*c, b);
        }
        return m_triangles;
    }

private:
    struct PlaceT {
        auto operator<=>(const PlaceT&) const = default;

        std::int64_t x, y;
    };
    using EdgeT = std::pair<PlaceT, PlaceT>;

    /// Of a loop. Where another one touches it, or reaches a little beyond it, it goes through that one's corner.
    void AddSide(const PlaceT& a, const PlaceT& b)
    {
        const double reach = TOUCHING * std::hypot(b.x - a.x, b.y - a.y);
        const auto [left, right] = std::minmax(a.x, b.x);
        const auto end = m_numbers.upper_bound({right + TOUCHING, 0});
        const auto touching = std::find_if(m_numbers.lower_bound({left - TOUCHING, 0}), end, [&](const auto& corner) {
            return GetAlong(a, b, corner.first) < 0 &&
                   std::abs(static_cast<double>(GetSide(a, b, corner.first))) < reach;
        });
        if (touching == end) {
            AddEdge(a, b);
            return;
        }
        m_triangles.push_back({m_numbers[a], m_numbers[b], touching->second});
        AddSide(a, touching->first);
        AddSide(touching->first, b);
    }

    /// Where there is nothing between two edges, both go.
    void AddEdge(const PlaceT& from, const PlaceT& to)
    {
        if (const auto back = std::ranges::find(m_edges, EdgeT(to, from)); back != m_edges.end()) {
            m_edges.erase(back);
        } else if (from != to) {
            m_edges.emplace_back(from, to);
        }
    }

    /// The corner that sees the edge under the widest angle: no other one lies in this triangle.
    std::optional<PlaceT> FindThird(const PlaceT& a, const PlaceT& b) const
    {
        using CornerT = std::pair<double, PlaceT>;  // with the cotangent of its angle
        std::vector<CornerT> corners;
        for (const auto& [c, next] : m_edges) {
            if (const std::int64_t side = GetSide(a, b, c); side > 0) {
                corners.emplace_back(static_cast<double>(GetAlong(a, b, c)) / static_cast<double>(side), c);
            }
        }
        std::priority_queue nearest(std::greater<CornerT>(), std::move(corners));
        while (!nearest.empty()) {
            const PlaceT c = nearest.top().second;
            if (IsFree(a, c) && IsFree(b, c)) {
                return c;
            }
            nearest.pop();
        }
        return std::nullopt;
    }

    bool IsFree(const PlaceT& a, const PlaceT& b) const
    {
        const auto isBetween = [](const EdgeT& edge, const PlaceT& c, const PlaceT& d) {
            const std::int64_t first = GetSide(edge.first, edge.second, c);
            const std::int64_t second = GetSide(edge.first, edge.second, d);
            return (first < 0 && second > 0) || (first > 0 && second < 0);
        };
        return std::ranges::none_of(m_edges, [&](const EdgeT& edge) {
            return isBetween(edge, a, b) && isBetween({a, b}, edge.first, edge.second);
        });
    }

    /// Below 0 where the way from one to the other goes by the place.
    static std::int64_t GetAlong(const PlaceT& from, const PlaceT& to, const PlaceT& place)
    {
        return (from.x - place.x) * (to.x - place.x) + (from.y - place.y) * (to.y - place.y);
    }

    /// Above 0 to the left.
    static std::int64_t GetSide(const PlaceT& from, const PlaceT& to, const PlaceT& place)
    {
        return (to.x - from.x) * (place.y - from.y) - (to.y - from.y) * (place.x - from.x);
    }

    bool m_bHoles;
    std::map<PlaceT, std::size_t> m_numbers;
    std::vector<std::array<std::size_t, 3>> m_triangles;
    std::vector<EdgeT> m_edges;  ///< what isn't divided yet lies to their left
};

}  // namespace

std::vector<std::array<std::size_t, 3>> DivideIfcFace(const IfcLoopsT& loops)
{
    constexpr std::size_t fewest = 8;    // corners of an outline with a cut to a hole
    constexpr double largest = 1e4;      // metres
    constexpr double mostUnits = 1.5e9;  // squares of twice as many have to fit
    if (loops.empty() || (loops.size() == 1 && loops.front().size() < fewest) ||
        std::ranges::any_of(loops, [](const auto& loop) { return loop.size() < 3; })) {
        return {};
    }
    double size = 0.0;
    for (const auto& loop : loops) {
        for (const IfcPointT& corner : loop) {
            const IfcPointT offset = Subtract(corner, loops.front().front());
            const double distance = std::sqrt(Dot(offset, offset));
            if (!(distance < largest)) {
                return {};
            }
            size = std::max(size, distance);
        }
    }
    DividerC divider(loops, std::max(1e-6, size / mostUnits));
    return divider.HasHoles() ? divider.Divide() : std::vector<std::array<std::size_t, 3>>();
}
