/*
 * Gathers points into clouds, measures other points against the triangle mesh and cuts that mesh
 * with planes. Project, ProjectAll and ProjectScan find the nearest place through ProjectOnMesh
 * and then correct it near the border, the first two by IncludeRim, the last by IgnoreBorder.
 * While a triangle is picked, it takes over projection, comparison and XML output. m_bTurned
 * decides the sign of the deviations, and m_pCutter is kept from one cut to the next; both belong
 * to one mesh, so FaceUp and OpenGaps have to be called after each meshing.
 */
#include "PCC_Surface.h"

#include "API_Assert.h"
#include "API_Log.h"
#include "C3D_Calculation.h"
#include "C3D_Cloud.h"
#include "C3D_Surface.h"
#include "IO_XmlStreamWriter.h"
#include "PCC_MeshCutter.h"
#include "PCC_Parallel.h"
#include "PCC_PointCloud.h"
#include "PCC_Profiles.h"
#include "PCC_Triangle.h"

#include <cmath>
#include <utility>

namespace PCC {

namespace {

constexpr const char* CHANNEL = "PCC_Tessellon";

// Compare writes these fields and GetProjection reads them back, so both have to use this one
// list.
constexpr std::initializer_list<int> FIELDS = {ProjectionData::S_Distance, ProjectionData::S_ProjectionX,
                                               ProjectionData::S_ProjectionY, ProjectionData::S_ProjectionZ};

/// So near to a mesh a prism belongs to it, also beyond its border.
constexpr double CLOSE = 0.1;

C3D::Point3DT ToC3D(const Point& point)
{
    return {point.x, point.y, point.z};
}

GMP::Point3DC ToGmp(const C3D::Point3DT& point)
{
    return {point.x, point.y, point.z};
}

}  // namespace

Surface::Surface() : m_pSurface(std::make_shared<C3D::SurfaceC>()) {}

Surface::~Surface() = default;

void Surface::AddPoint(double x, double y, double z)
{
    // With 1,200,000 points, two full clouds are made on the way and the last 40,000 wait for
    // AddImportedPoints. Points come one at a time, so the size can't jump past the limit.
    constexpr std::size_t cloudSize = 580000;

    m_pending.push_back({x, y, z});
    if (m_pending.size() == cloudSize) {
        AddImportedPoints();
    }
}

void Surface::AddImportedPoints()
{
    VERIFY(AddPointsToSurface());
}

bool Surface::AddPointsToSurface()
{
    if (m_pending.empty()) {
        return true;
    }
    API::Log(CHANNEL, 3, " adding points to surface: %ld", m_pending.size());
    auto cloud = std::make_shared<C3D::CloudC>();
    cloud->Append(m_pending);
    // Before meshing this is the number of points; TakeMesh later puts the number of vertices in
    // its place.
    m_meshInfo.VerticesCount += cloud->GetPointCount();
    m_pending.clear();
    return m_pSurface->AddCloud(cloud);
}

bool Surface::AddPointsFromScan(const StringC& path, ProgressCounter* progress)
{
    API::Log(CHANNEL, 4, "Adding from scan...");
    std::vector<std::shared_ptr<C3D::CloudC>> clouds;
    const bool isRead = ReadScanClouds(path, clouds, progress);
    for (const auto& cloud : clouds) {
        m_pSurface->AddCloud(cloud);
    }
    if (isRead) {
        // Counted over all clouds instead of added up: 100 points from before and 50 from the scan
        // give 150.
        m_meshInfo.VerticesCount = GetPointCount();
    }
    API::Log(CHANNEL, 4, "Adding from scan end");
    return isRead;
}

unsigned Surface::GetPointCount() const
{
    unsigned count = 0;
    for (const auto& cloud : m_pSurface->GetClouds()) {
        count += cloud->GetPointCount();
    }
    return count;
}

const MeshInfo& Surface::GetMeshInfo()
{
    AddImportedPoints();
    return m_meshInfo;
}

void Surface::ResetMeshInfo()
{
    // CreateMesh refuses to run until this is 0. The clouds stay, so the same points can be meshed
    // again.
    m_meshInfo.TrianglesCount = 0;
    m_result = {};
}

void Surface::ResetSurfaceEx()
{
    m_meshInfo = {};
    // A new object instead of an emptied one: whoever holds the old one from GetSurfaceEx keeps it
    // as it was.
    m_pSurface = std::make_shared<C3D::SurfaceC>();
    m_pPicked.reset();
    ForgetMesh();
}

// The cutter holds on to its surface and to the gaps found in it, so it has to go whenever the
// mesh changes. The next cut then makes one that leaves no triangles out, until OpenGaps is called
// again.
void Surface::ForgetMesh()
{
    m_pCutter.reset();
}

void Surface::Clear()
{
    // This leaves the waiting points and the last result alone, so they are dropped separately
    // below.
    ResetSurfaceEx();
    m_pending.clear();
    ResetMeshInfo();
}

void Surface::FaceUp()
{
    double up = 0.0;  // the area in plan
    for (unsigned i = 0; i < m_meshInfo.TrianglesCount; ++i) {
        C3D::Point3DT corners[3];
        VERIFY(m_pSurface->getTriangle(static_cast<int>(i), corners) == C3D::C3DRC_S_OK);
        // Twice the signed area in plan. Corners (0,0), (1,0), (0,1) run counterclockwise seen
        // from above and add 1; in the reverse order they add -1. Upright walls add nothing, so
        // the ground decides even if some triangles hang over.
        up += (corners[1].x - corners[0].x) * (corners[2].y - corners[0].y) -
              (corners[1].y - corners[0].y) * (corners[2].x - corners[0].x);
    }
    // The triangles stay as they are; only the reading of their normals changes, in GetNormal,
    // FindBeyond and CreateTriangle.
    m_bTurned = up < 0.0;
}

Point Surface::GetNormal(int triangle) const
{
    C3D::Point3DT normal{};
    VERIFY(m_pSurface->getNormal(triangle, normal) == C3D::C3DRC_S_OK);
    const double side = m_bTurned ? -1.0 : 1.0;
    return {side * normal.x, side * normal.y, side * normal.z};
}

bool Surface::IsPositiveOutside() const
{
    return m_pSurface->IsVessel() && !m_bTurned;
}

// The triangle goes in as the place where the search starts and comes out as the one that was
// found. Without a calculation or a foot point, the projection stays as constructed, and callers
// have to test it.
ProjectionData Surface::ProjectOnMesh(const Point& point, int& triangle) const
{
    ProjectionData projection;
    C3D::CalculationI* c3D = m_business.GetC3D();
    C3D::Point3DT foot{};
    if (c3D == nullptr || c3D->ProjectPoint(*m_pSurface, ToC3D(point), foot, triangle) != C3D::C3DRC_S_OK) {
        return projection;
    }
    const Point offset = point.Subtract({foot.x, foot.y, foot.z});
    const double distance = std::hypot(offset.x, offset.y, offset.z);
    // The distance has no sign of its own. With the foot at the origin, the normal (0,0,1) and the
    // point (0,0,-2), the product is -2 and the deviation becomes -2.
    const bool isBehind = DotProduct(offset, GetNormal(triangle)) < 0;
    projection.Distance = isBehind ? -distance : distance;
    projection.SetProjectedPoint({foot.x, foot.y, foot.z});
    return projection;
}

ProjectionData Surface::Project(const Point& point)
{
    if (m_pPicked) {
        return m_pPicked->Project(point);
    }
    // The member keeps the triangle for the next call, which finds a nearby point sooner, and for
    // FindNormal and GetProjectionTriangle.
    const ProjectionData nearest = ProjectOnMesh(point, m_iProjectionTriangle);
    return IncludeRim(point, nearest, m_iProjectionTriangle);
}

/// Hands over the index of each point, its projection and the triangle that holds it; from several threads.
template <class UseT>
void Surface::ProjectEach(const std::vector<Point>& points, UseT use)
{
    // Parts of neighbours, because the search starts from the triangle found last.
    ForParts(points.size(), [&](std::size_t begin, std::size_t end) {
        // Local to each part, so that threads don't share the start of their searches; -1 means
        // that there is none yet.
        int triangle = -1;
        for (std::size_t i = begin; i < end; ++i) {
            const ProjectionData projection = ProjectOnMesh(points[i], triangle);
            use(i, projection, triangle);
        }
        // True for the part with the last point only, so a single thread writes the member, and it
        // ends up as if the points had been projected one by one.
        if (end == points.size()) {
            m_iProjectionTriangle = triangle;
        }
    });
}

std::vector<ProjectionData> Surface::ProjectAll(const std::vector<Point>& points)
{
    if (m_pPicked) {
        return m_pPicked->ProjectAll(points);
    }
    std::vector<ProjectionData> projections(points.size());
    // The vector has its full size beforehand and each index is written once, so the threads need
    // no lock.
    ProjectEach(points, [&](std::size_t i, const ProjectionData& projection, int triangle) {
        projections[i] = IncludeRim(points[i], projection, triangle);
    });
    return projections;
}

std::vector<ProjectionData> Surface::ProjectScan(const std::vector<Point>& points)
{
    if (m_pPicked) {
        return m_pPicked->ProjectScan(points);
    }
    std::vector<ProjectionData> projections(points.size());
    ProjectEach(points, [&](std::size_t i, const ProjectionData& projection, int triangle) {
        // IgnoreBorder reckons with the distance and the foot, so without a valid projection the
        // entry stays as constructed.
        if (projection.IsValid()) {
            projections[i] = IgnoreBorder(points[i], projection, triangle);
        }
    });
    return projections;
}

/// Beyond the border the nearest point lies aside, and its distance would pass for a deviation. Empty elsewhere.
std::optional<Surface::BeyondT> Surface::FindBeyond(const Point& point, const ProjectionData& nearest,
                                                    int triangle) const
{
    constexpr double unnoticed = 1e-4;

    if (std::abs(nearest.Distance) < unnoticed) {
        return std::nullopt;
    }
    const Point foot = nearest.GetProjectedPoint();
    C3D::Point3DT side{};
    if (!m_pSurface->FindBorder(ToC3D(foot), triangle, std::min(std::abs(nearest.Distance), CLOSE), side)) {
        return std::nullopt;
    }
    // Turned in the same way as GetNormal, so that the distance before the plane has the sign of
    // the other deviations.
    const Point normal = Point().MoveAlong({side.x, side.y, side.z}, m_bTurned ? -1.0 : 1.0);
    const double before = DotProduct(point.Subtract(foot), normal);
    // The distance to the foot is the hypotenuse: 0.05 in all and 0.03 before the plane leave 0.04
    // beside the border. Rounding can make the difference slightly negative, and the root of that
    // would be no number; hence the maximum with 0.
    const double beside = std::sqrt(std::max(0.0, nearest.Distance * nearest.Distance - before * before));
    // Straight before the edge nothing leads aside, and the nearest point is right as it is.
    if (beside < unnoticed) {
        return std::nullopt;
    }
    return BeyondT{normal, before, beside};
}

/// On the plane of the mesh, also where that has ended.
ProjectionData Surface::ProjectOnPlane(const Point& point, const BeyondT& beyond)
{
    ProjectionData projection;
    // For a point 0.05 from the border, 0.03 before the plane and 0.04 beside, the deviation
    // becomes 0.03 instead of 0.05, and the projected point moves off the border by 0.04.
    projection.Distance = beyond.m_dBefore;
    projection.SetProjectedPoint(point.MoveAlong(beyond.m_normal, -beyond.m_dBefore));
    return projection;
}

/// Of a scan, what lies close beyond the border counts; farther out there is nothing to compare with.
ProjectionData Surface::IgnoreBorder(const Point& point, const ProjectionData& nearest, int triangle) const
{
    constexpr double close = 0.002;
    constexpr double share = 0.5;

    const auto beyond = FindBeyond(point, nearest, triangle);
    if (!beyond) {
        return nearest;
    }
    // The limit grows with the deviation. At 0.01 before the plane it is 0.005, so 0.004 beside
    // still counts and 0.006 gives an empty projection. At 0.001 before the plane the fixed 0.002
    // applies.
    return beyond->m_dBeside <= std::max(close, share * std::abs(beyond->m_dBefore)) ? ProjectOnPlane(point, *beyond)
                                                                                     : ProjectionData();
}

bool Surface::IsClose(const ProjectionData& nearest)
{
    return std::abs(nearest.Distance) < CLOSE;
}

/// A corner that was built a little too far out still belongs to its floor or wall when a prism is held to it.
ProjectionData Surface::IncludeRim(const Point& point, const ProjectionData& nearest, int triangle) const
{
    // The distance is tested first, which spares distant points the search for a border. They keep
    // their nearest point on the mesh, whereas IgnoreBorder may drop them.
    const auto beyond = IsClose(nearest) ? FindBeyond(point, nearest, triangle) : std::nullopt;
    return beyond ? ProjectOnPlane(point, *beyond) : nearest;
}

/// At an edge of the mesh the distances around would lead aside.
Point Surface::FindNormal(const Point& point)
{
    // Project has to run before GetNormal, because it sets the triangle whose normal is taken. A
    // picked triangle would leave that member untouched, so it gets the empty point, as does a
    // failed projection.
    return m_pPicked == nullptr && Project(point).IsValid() ? GetNormal(m_iProjectionTriangle) : Point();
}

void Surface::Compare(PointCloudI* cloud, const ProjectionData& projection)
{
    if (!VERIFY(cloud != nullptr) || !VERIFY(cloud->GetPointCount() > 0)) {
        return;
    }
    if (m_pPicked) {
        m_pPicked->Compare(cloud, projection);
        return;
    }
    AppendScalars(cloud, projection, FIELDS);
}

ProjectionData Surface::GetProjection(const PointCloudI& cloud, unsigned pointIndex)
{
    return m_pPicked ? m_pPicked->GetProjection(cloud, pointIndex) : ReadScalars(cloud, pointIndex, FIELDS);
}

/// Some from all over it. What was imported as faces has no points, and what is to be meshed has no faces yet.
std::vector<Point> Surface::GetPlaces() const
{
    constexpr std::size_t enough = 1000;

    std::vector<Point> places;
    for (const auto& cloud : m_pSurface->GetClouds()) {
        const std::vector<C3D::Point3DT>& points = cloud->GetPoints();
        // The step keeps it to at most 1000 places per cloud: 5000 points give a step of 6 and 834
        // places. The added 1 keeps the step from being 0 for small clouds, which are taken whole.
        for (std::size_t i = 0; i < points.size(); i += points.size() / enough + 1) {
            places.push_back({points[i].x, points[i].y, points[i].z});
        }
    }
    C3D::Point3DT corners[3];
    // The same step over the triangles, but each gives three places, so up to 3000 in all.
    for (std::size_t i = 0; i < m_meshInfo.TrianglesCount; i += m_meshInfo.TrianglesCount / enough + 1) {
        VERIFY(m_pSurface->getTriangle(static_cast<int>(i), corners) == C3D::C3DRC_S_OK);
        for (const C3D::Point3DT& corner : corners) {
            places.push_back({corner.x, corner.y, corner.z});
        }
    }
    return places;
}

void Surface::WriteXml(IO::XmlStreamWriterC& writer)
{
    if (m_pPicked) {
        m_pPicked->WriteXml(writer);
        return;
    }
    writer.StartElement("Surface");
    writer.StartElement("MeshingParameters");
    writer.WriteAttribute("filterMinDistanceBetweenPoints", m_parameters.FilterMinDistanceBetweenPoints);
    writer.WriteAttribute("meshStrategy", static_cast<unsigned>(m_parameters.MeshMethod));
    writer.WriteAttribute("deviationError", m_parameters.MeshDeviationError);
    writer.EndElement();
    writer.StartElement("MeshInfo");
    writer.WriteAttribute("vertices", static_cast<int>(m_meshInfo.VerticesCount));
    writer.WriteAttribute("triangles", static_cast<int>(m_meshInfo.TrianglesCount));
    if (m_meshInfo.VerticesCount < GetPointCount()) {  // it lies beside those that it left out
        writer.WriteAttribute("largestDeviation", m_parameters.MeshDeviationError);
    }
    writer.EndElement();
    writer.EndElement();
}

// Null when the plane misses the mesh.
std::shared_ptr<ReferenceI> Surface::CreateSection(const Point& point, const Point& normal, double)
{
    const auto lines = CutWithPlane(point, normal).GetLines();
    if (lines.empty()) {
        return nullptr;
    }
    auto outlines = std::make_shared<Profiles>();
    outlines->SetNormal(normal);
    for (const PlaneCut::LineT& line : lines) {
        outlines->AddProfile(line);
    }
    return outlines;
}

PlaneCut Surface::CutWithPlane(const Point& point, const Point& normal)
{
    // Made once and used for plane after plane. A cutter that OpenGaps has put here is used as it
    // is, and so its gaps stay open.
    if (m_pCutter == nullptr) {
        m_pCutter = std::make_unique<MeshCutter>(m_pSurface, MeshCutter::G_Closed);
    }
    return m_pCutter->Cut(point, normal);
}

void Surface::OpenGaps()
{
    // The gaps are found at once, over all triangles, so the mesh has to exist by now.
    m_pCutter = std::make_unique<MeshCutter>(m_pSurface, MeshCutter::G_Open);
}

bool Surface::CollectTriangles(std::vector<std::vector<GMP::Point3DC>>& triangles) const
{
    unsigned count = 0;
    if (m_pSurface->getNumberTriangles(count) != C3D::C3DRC_S_OK) {
        return false;
    }
    triangles.reserve(triangles.size() + count);
    for (unsigned i = 0; i < count; ++i) {
        C3D::Point3DT corners[3];
        if (m_pSurface->getTriangle(static_cast<int>(i), corners) != C3D::C3DRC_S_OK) {
            // What was appended before the failure stays in the list.
            return false;
        }
        triangles.push_back({ToGmp(corners[0]), ToGmp(corners[1]), ToGmp(corners[2])});
    }
    return true;
}

bool Surface::GetContours(std::vector<std::vector<GMP::Point3DC>>& contours) const
{
    std::vector<std::vector<C3D::Point3DT>> found;
    if (m_pSurface->getContours(found) != C3D::C3DRC_S_OK) {
        return false;
    }
    for (const auto& line : found) {
        auto& contour = contours.emplace_back();
        std::transform(line.begin(), line.end(), std::back_inserter(contour), ToGmp);
    }
    return true;
}

bool Surface::CreateTriangle(int index)
{
    // Let go first, so that the mesh answers again for -1 and also when the index turns out to be
    // wrong.
    m_pPicked.reset();
    if (index == -1) {
        m_iProjectionTriangle = -1;
        return true;
    }
    C3D::Point3DT corners[3];
    if (m_pSurface->getTriangle(index, corners) != C3D::C3DRC_S_OK) {
        return false;
    }
    if (m_bTurned) {
        // Exchanging two corners reverses the way round, and with it the side that the triangle
        // faces. Its deviations then have the same sign as those of the turned mesh.
        std::swap(corners[1], corners[2]);
    }
    // Read only while there is a picked triangle, so it needn't be reset when that goes.
    m_iPicked = index;
    m_pPicked = std::make_unique<Triangle>();
    for (const C3D::Point3DT& corner : corners) {
        m_pPicked->AddPoint({corner.x, corner.y, corner.z}, {});
    }
    return m_pPicked->Calculate();
}

}  // namespace PCC
