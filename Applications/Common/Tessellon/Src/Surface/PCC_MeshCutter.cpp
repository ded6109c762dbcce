#include "PCC_MeshCutter.h"

#include "C3D_Surface.h"

#include <algorithm>

namespace PCC {

namespace {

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
    if (gaps == G_Open) {
        FindGaps();
    }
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

void MeshCutter::FindGaps()
{
    constexpr double muchLarger = 5.0;
    constexpr double largerThanUsual = 2.0;

    unsigned vertices = 0;
    unsigned count = 0;
    m_pSurface->getNumberVertices(vertices);
    m_pSurface->getNumberTriangles(count);
    std::vector<SizesT> sizes(vertices);
    std::vector<double> longestSides(count);
    unsigned corners[3] = {};
    for (unsigned i = 0; i < count; ++i) {
        longestSides[i] = GetLongestSide(GetTriangle(i));
        m_pSurface->getCorners(static_cast<int>(i), corners);
        for (const unsigned corner : corners) {
            sizes[corner].Add(longestSides[i]);
        }
    }
    const double usual = largerThanUsual * GetUsualSize(longestSides);
    m_gaps.resize(count);
    for (unsigned i = 0; i < count; ++i) {
        m_pSurface->getCorners(static_cast<int>(i), corners);
        std::array<double, 3> around;
        std::ranges::transform(corners, around.begin(), [&](unsigned corner) { return sizes[corner].Get(); });
        std::ranges::sort(around);
        m_gaps[i] = GetLongestSide(GetTriangle(i)) > std::max(usual, muchLarger * around[1]);
    }
}

PlaneCut MeshCutter::Cut(const Point& point, const Point& normal) const
{
    PlaneCut cut(point, normal);
    for (const unsigned triangle :
         m_pSurface->FindAtPlane({point.x, point.y, point.z}, {normal.x, normal.y, normal.z})) {
        if (m_gaps.empty() || !m_gaps[triangle]) {
            cut.AddTriangle(GetTriangle(triangle));
        }
    }
    return cut;
}

}  // namespace PCC
