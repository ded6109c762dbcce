#include "PCC_MeshCutter.h"

#include "C3D_Surface.h"

#include <algorithm>
#include <bit>
#include <cstdint>
#include <numeric>
#include <unordered_map>

namespace PCC {

namespace {

struct HashT {
    std::size_t operator()(const Point& point) const
    {
        std::uint64_t hash = 0;
        for (const double value : {point.x, point.y, point.z}) {
            hash = (hash ^ std::bit_cast<std::uint64_t>(value)) * 0x9E3779B97F4A7C15U;
            hash ^= hash >> 32;
        }
        return hash;
    }
};

struct IsSameT {
    bool operator()(const Point& a, const Point& b) const { return a.x == b.x && a.y == b.y && a.z == b.z; }
};

double GetLongestSide(const std::array<Point, 3>& corners)
{
    return std::max(
        {corners[0].DistanceTo(corners[1]), corners[1].DistanceTo(corners[2]), corners[2].DistanceTo(corners[0])});
}

/// Of the triangles around a corner, the smallest two: in a border most others may span a gap, and one alone may be
/// small by chance.
struct SizesT {
    double m_dSmallest = NOT_SET;
    double m_dSecond = NOT_SET;

    void Add(double size)
    {
        m_dSecond = std::min(m_dSecond, std::max(size, m_dSmallest));
        m_dSmallest = std::min(m_dSmallest, size);
    }
    double Get() const { return IsUndefined(m_dSecond) ? m_dSmallest : m_dSecond; }
};

/// How far apart the points were measured at most places. Profiles of a tunnel stand a metre apart and have a point
/// each centimetre: there the smallest triangles lie within one profile, and the others span what was meant to be
/// spanned.
double GetUsualSize(std::vector<double>& longestSides)
{
    if (longestSides.empty()) {
        return 0.0;
    }
    const auto usual = longestSides.begin() + static_cast<std::ptrdiff_t>(longestSides.size() * 4 / 5);
    std::ranges::nth_element(longestSides, usual);
    return *usual;
}

}  // namespace

MeshCutter::MeshCutter(std::shared_ptr<const C3D::SurfaceC> surface, GapsT gaps) : m_pSurface(std::move(surface))
{
    unsigned count = 0;
    if (m_pSurface->getNumberTriangles(count) != 0) {
        return;
    }
    if (gaps == G_Open) {
        m_triangles = FindMeasuredTriangles(count);
    } else {
        m_triangles.resize(count);
        std::iota(m_triangles.begin(), m_triangles.end(), 0U);
    }
    std::vector<BoxTree::BoxT> boxes(m_triangles.size());
    for (std::size_t i = 0; i < boxes.size(); ++i) {
        for (const Point& corner : GetTriangle(m_triangles[i])) {
            boxes[i].Add(corner);
        }
    }
    m_tree = BoxTree(boxes);
}

MeshCutter::TriangleT MeshCutter::GetTriangle(unsigned index) const
{
    C3D::Point3DT corners[3] = {};
    m_pSurface->getTriangle(static_cast<int>(index), corners);
    TriangleT triangle;
    std::ranges::transform(corners, triangle.begin(), [](const C3D::Point3DT& corner) {
        return Point{corner.x, corner.y, corner.z};
    });
    return triangle;
}

std::vector<unsigned> MeshCutter::FindMeasuredTriangles(unsigned count) const
{
    constexpr double muchLarger = 5.0;
    constexpr double largerThanUsual = 2.0;

    std::unordered_map<Point, SizesT, HashT, IsSameT> sizes;
    sizes.reserve(count / 2);
    std::vector<double> longestSides(count);
    for (unsigned i = 0; i < count; ++i) {
        const TriangleT triangle = GetTriangle(i);
        longestSides[i] = GetLongestSide(triangle);
        for (const Point& corner : triangle) {
            sizes[corner].Add(longestSides[i]);
        }
    }
    const double usual = largerThanUsual * GetUsualSize(longestSides);
    std::vector<unsigned> found;
    found.reserve(count);
    for (unsigned i = 0; i < count; ++i) {
        const TriangleT triangle = GetTriangle(i);
        std::array<double, 3> around;
        std::ranges::transform(triangle, around.begin(), [&](const Point& corner) { return sizes[corner].Get(); });
        std::ranges::sort(around);
        if (GetLongestSide(triangle) <= std::max(usual, muchLarger * around[1])) {
            found.push_back(i);
        }
    }
    return found;
}

PlaneCut MeshCutter::Cut(const Point& point, const Point& normal) const
{
    PlaneCut cut(point, normal);
    m_tree.Visit([&](const BoxTree::BoxT& box) { return box.IsCutBy(point, normal); },
                 [&](unsigned number) { cut.AddTriangle(GetTriangle(m_triangles[number])); });
    return cut;
}

}  // namespace PCC
