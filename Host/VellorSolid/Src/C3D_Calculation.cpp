#include "C3D_Calculation.h"

#include "C3D_Cloud.h"
#include "C3D_MeshFile.h"
#include "C3D_Neighbours.h"
#include "C3D_PointFilter.h"
#include "C3D_ProgressState.h"
#include "C3D_Simplify.h"
#include "C3D_Stage.h"
#include "C3D_Surface.h"
#include "C3D_Thin.h"
#include "C3D_TriangleTree.h"
#include "C3D_Triangulate.h"
#include "C3D_Vector.h"

#include <chrono>
#include <future>
#include <new>
#include <numeric>
#include <system_error>
#include <tuple>

namespace C3D {
namespace {

constexpr int FAILED = 1;

/// Corners of faces come once for each face, and a search for neighbours would find nothing but copies.
void DropRepeatedPoints(std::vector<Point3DT>& points)
{
    std::vector<unsigned> order(points.size());
    std::iota(order.begin(), order.end(), 0U);
    const auto getKey = [&points](unsigned i) { return std::tuple(points[i].x, points[i].y, points[i].z, i); };
    std::ranges::sort(order, [&](unsigned a, unsigned b) { return getKey(a) < getKey(b); });
    std::vector<bool> isCopy(points.size());
    for (std::size_t i = 1; i < order.size(); ++i) {
        isCopy[order[i]] = points[order[i]] == points[order[i - 1]];
    }
    std::size_t kept = 0;
    for (std::size_t i = 0; i < points.size(); ++i) {
        if (!isCopy[i]) {
            points[kept++] = points[i];
        }
    }
    points.resize(kept);
}

/// Vertices that no triangle uses go.
void DropUnusedVertices(MeshC& mesh)
{
    constexpr unsigned unused = ~0U;
    std::vector<unsigned> numbers(mesh.m_vertices.size(), unused);
    std::vector<Point3DT> used;
    for (TriangleT& triangle : mesh.m_triangles) {
        for (unsigned& vertex : triangle) {
            if (numbers[vertex] == unused) {
                numbers[vertex] = static_cast<unsigned>(used.size());
                used.push_back(mesh.m_vertices[vertex]);
            }
            vertex = numbers[vertex];
        }
    }
    mesh.m_vertices = std::move(used);
}

class CalculationC : public CalculationI {
public:
    void GetDefaultFilterSettings(FilterSettingsT& settings) override { settings = FilterSettingsT(); }
    void GetDefaultMeshSettings(MeshSettingsT& settings) override { settings = MeshSettingsT(); }
    void GetSecondMeshSettings(MeshSettingsT& settings) override
    {
        const float pointLimit = settings.pointLimit;
        settings = MeshSettingsT();
        settings.mode = 1;
        settings.pointLimit = pointLimit;
    }

    unsigned Mesh(SurfaceC& surface, const MeshSettingsT& settings, const FilterSettingsT& filter,
                  ProgressStateC* progress) override
    {
        surface.Prepare();
        auto mesh = std::make_shared<MeshC>();
        const unsigned result = Guard(progress, [&](StageStateT& state) {
            std::vector<Point3DT> points;
            bool allPoints = settings.value2 < 0.0F;
            std::size_t count = 0;
            for (const auto& cloud : surface.GetClouds()) {
                count += cloud->GetPointCount();
            }
            points.reserve(count);
            for (const auto& cloud : surface.GetClouds()) {
                points.insert(points.end(), cloud->GetPoints().begin(), cloud->GetPoints().end());
                allPoints = allPoints || cloud->GetFlag();
            }
            if (points.size() < 3) {
                return CR_Failed;
            }
            mesh->m_origin = points.front();
            for (Point3DT& point : points) {
                point = point - mesh->m_origin;
            }
            return MeshPoints(points, settings, filter, allPoints, state, *mesh);
        });
        if (result == CR_Ok) {
            surface.SetMesh(std::move(mesh));
        }
        return result;
    }

    bool GetResultText(unsigned result, std::wstring& text) override
    {
        switch (result) {
            case CR_OutOfMemory:
                text = L"The memory is not enough. Use fewer points or a larger tolerance.";
                return true;
            case CR_Failed:
                text =
                    L"No surface can be made of these points or this file. Choose other points, or export the file "
                    L"anew.";
                return true;
            case CR_PointsTooFarApart:
                text =
                    L"The points lie farther apart than the largest gap. Enter a larger one under \"Settings\", "
                    L"\"Meshing\".";
                return true;
            case CR_NotWritten:
                text = L"The file can't be written. Make room in the memory, or choose another device.";
                return true;
            default:
                return false;
        }
    }

    unsigned ImportMesh(int format, const char* path, SurfaceC& surface, unsigned& errors,
                        ProgressStateC* progress) override
    {
        errors = 0;
        surface.Prepare();
        std::shared_ptr<MeshC> mesh;
        const unsigned result = Guard(progress, [&](StageStateT& state) {
            const StageC stage(state, 0.0F, 1.0F);
            MeshCollectorC collector;
            const bool isRead = format == MF_Dxf   ? ReadDxfMesh(path, collector, stage)
                                : format == MF_Stl ? ReadStlMesh(path, collector, stage)
                                                   : false;
            errors = collector.GetErrors();
            mesh = collector.Finish();
            if (!isRead || mesh->m_triangles.empty()) {
                return CR_Failed;
            }
            mesh->CountMemory();
            return CR_Ok;
        });
        if (result == CR_Ok) {
            surface.SetMesh(std::move(mesh));
        }
        return result;
    }

    unsigned ExportMesh(int format, const char* path, const SurfaceC& surface) override
    {
        return Guard(nullptr, [&](StageStateT&) {
            const auto& mesh = surface.GetMesh();
            if (format != MF_Dxf || mesh == nullptr) {
                return CR_Failed;
            }
            return WriteDxfMesh(path, *mesh) ? CR_Ok : CR_NotWritten;
        });
    }

    unsigned FinishMesh(SurfaceC& surface, ProgressStateC* progress) override
    {
        const auto mesh = surface.GetMesh();
        if (mesh == nullptr) {
            return CR_Failed;
        }
        const unsigned result = Guard(progress, [&](StageStateT& state) {
            const StageC stage(state, 1.0F, 1.0F);
            // The tree doesn't mind which way triangles face.
            auto tree = std::async(std::launch::async, [&] { return std::make_unique<TriangleTreeC>(*mesh); });
            const SidesT sides = FindSides(*mesh, stage);
            mesh->m_pTree = tree.get();
            TurnTriangles(*mesh, sides.m_wrong);
            mesh->m_bVessel = sides.m_bVessel;
            mesh->CountMemory();
            NotePeak();
            return CR_Ok;
        });
        if (result != CR_Ok) {
            surface.Prepare();
        }
        return result;
    }

    int ProjectPoint(SurfaceC& surface, const Point3DT& point, Point3DT& foot, int& triangle) override
    {
        const auto& mesh = surface.GetMesh();
        if (mesh == nullptr || mesh->m_triangles.empty()) {
            return FAILED;
        }
        // Neighbours in a scan are neighbours on the surface: the last triangle is a good first guess.
        thread_local unsigned last = 0;
        const TriangleTreeC::HitT hit = mesh->GetTree().FindNearest(point - mesh->m_origin, last);
        last = hit.m_uTriangle;
        foot = hit.m_foot + mesh->m_origin;
        triangle = static_cast<int>(hit.m_uTriangle);
        return C3DRC_S_OK;
    }

    int CutWithPlane(SurfaceC& surface, const Point3DT& a, const Point3DT& b, const Point3DT& c,
                     std::vector<Point3DT>& points) override;

    void Reset() override {}
    std::size_t GetPeakMemory() const override { return m_uPeak; }

private:
    /// On a thread of its own, while the caller's listens to the user. No exception leaves the library.
    template <class WorkT>
    unsigned Guard(ProgressStateC* progress, const WorkT& work)
    {
        using namespace std::chrono_literals;
        try {
            StageStateT state;
            if (progress == nullptr) {
                return work(state);
            }
            std::future<ResultT> result = std::async(std::launch::async, [&] { return work(state); });
            do {
                progress->Report(state.m_fDone);
                state.m_bStopped = progress->IsInterrupted();
            } while (result.wait_for(10ms) != std::future_status::ready);
            return result.get();
        } catch (const InterruptedT&) {
            return CR_Interrupted;
        } catch (const std::bad_alloc&) {
            return CR_OutOfMemory;
        } catch (const std::system_error& error) {  // no room for another thread
            return error.code() == std::errc::resource_unavailable_try_again ? CR_OutOfMemory : CR_Failed;
        } catch (const std::exception&) {
            return CR_Failed;
        }
    }

    ResultT MeshPoints(std::vector<Point3DT>& points, const MeshSettingsT& settings, const FilterSettingsT& filter,
                       bool allPoints, StageStateT& state, MeshC& mesh)
    {
        constexpr std::size_t many = 1000000;

        const double gap = std::max(filter.value2, filter.value3);
        const bool isSimplified = !allPoints && settings.tolerance > 0.0F;
        double tolerance = settings.tolerance;
        ShapeT shape;
        if (isSimplified && points.size() > many) {
            tolerance *= 0.7;  // the rest is what thinning may cost
            shape = Thin(points, settings, filter, state);
        } else {
            DropRepeatedPoints(points);
            Filter(points, settings, filter, allPoints, state);
            shape.m_plane = FitPlane(points);
            shape.m_bHeights = IsHeightField(points, shape.m_plane, StageC(state, 0.4F, 0.4F));
        }
        if (points.size() < 3) {
            return CR_Failed;
        }
        const HeldMemoryC working(points.size() * 200);  // what triangulation and index take for each point
        NotePeak();
        const StageC triangulating(state, 0.4F, 0.7F);
        mesh.m_triangles = shape.m_bHeights ? TriangulateHeightField(points, shape.m_plane, triangulating)
                                            : TriangulateFreeSurface(points, triangulating);
        if (mesh.m_triangles.empty()) {
            return CR_Failed;
        }
        if (gap > 0.0) {
            DropWideTriangles(points, mesh.m_triangles, gap);
        }
        if (mesh.m_triangles.empty()) {
            return CR_PointsTooFarApart;
        }
        mesh.m_vertices = std::move(points);
        if (isSimplified) {
            const StageC simplifying(state, 0.7F, 1.0F);
            if (!shape.m_bHeights) {  // those over a plane face one way already
                OrientTriangles(mesh, simplifying);
            }
            SimplifyMesh(mesh.m_vertices, mesh.m_triangles, tolerance, simplifying);
        }
        DropUnusedVertices(mesh);
        mesh.m_bAnySide = !shape.m_bHeights;
        mesh.m_bMeasured = true;
        if (shape.m_bHeights && IsMinusSide(Cross(shape.m_plane.m_axes[0], shape.m_plane.m_axes[1]))) {
            TurnTriangles(mesh, std::vector<char>(mesh.m_triangles.size(), 1));
        }
        mesh.CountMemory();
        NotePeak();
        return CR_Ok;
    }

    struct ShapeT {
        PlaneFitT m_plane{};
        bool m_bHeights = false;  ///< over the plane the points have one height each
    };

    static void Filter(std::vector<Point3DT>& points, const MeshSettingsT& settings, const FilterSettingsT& filter,
                       bool allPoints, StageStateT& state)
    {
        if (!allPoints) {
            DropOutliers(points, static_cast<unsigned>(std::max(filter.count, 0)), filter.value1,
                         StageC(state, 0.0F, 0.3F));
            if (settings.mode == 1) {
                EvenOutNoise(points, StageC(state, 0.3F, 0.4F));
            }
        }
    }

    /// Filters, too.
    static ShapeT Thin(std::vector<Point3DT>& points, const MeshSettingsT& settings, const FilterSettingsT& filter,
                       StageStateT& state)
    {
        constexpr std::size_t enough = 200000;
        std::vector<Point3DT> sample;
        for (std::size_t i = 0; i < points.size(); i += points.size() / enough) {
            sample.push_back(points[i]);
        }
        const StageC stage(state, 0.0F, 0.4F);
        ShapeT shape{FitPlane(sample)};
        shape.m_bHeights = IsHeightField(sample, shape.m_plane, stage);

        ThinningT thinning{.m_dTolerance = settings.tolerance / 3.0,
                           .m_dGap = std::max(filter.value2, filter.value3),
                           .m_pHeights = shape.m_bHeights ? &shape.m_plane : nullptr,
                           .m_uNeighbours = static_cast<unsigned>(std::max(filter.count, 0)),
                           .m_dDeviations = filter.value1};
        if (settings.mode == 1) {
            DropRepeatedPoints(points);
            Filter(points, settings, filter, false, state);
            thinning.m_uNeighbours = 0;
        }
        ThinPoints(points, thinning, stage);
        DropRepeatedPoints(points);
        if (!shape.m_bHeights && settings.mode == 0) {
            Filter(points, settings, filter, false, state);
        }
        return shape;
    }

    void NotePeak() { m_uPeak = std::max(m_uPeak, GetAllocatedMemory()); }

    std::size_t m_uPeak = 0;
};

int CalculationC::CutWithPlane(SurfaceC& surface, const Point3DT& a, const Point3DT& b, const Point3DT& c,
                               std::vector<Point3DT>& points)
{
    points.clear();
    const Point3DT ab = b - a;
    const Point3DT ac = c - a;
    const Point3DT cross = Cross(ab, ac);
    constexpr double flat = 1e-9;
    const auto& mesh = surface.GetMesh();
    if (mesh == nullptr || !(Length(cross) > flat * Length(ab) * Length(ac))) {
        return FAILED;
    }
    const Point3DT normal = Normalise(cross);
    const double distance = Dot(normal, a - mesh->m_origin);

    std::vector<std::pair<unsigned, unsigned>> crossed;  // a vertex on the plane counts as an edge to itself
    const auto getHeight = [&](unsigned vertex) {
        constexpr double onPlane = 1e-7;
        const double height = Dot(normal, mesh->m_vertices[vertex]) - distance;
        return std::abs(height) < onPlane ? 0.0 : height;
    };
    for (const unsigned triangle : mesh->GetTree().FindAtPlane(normal, distance)) {
        const TriangleT& corners = mesh->m_triangles[triangle];
        const double heights[3] = {getHeight(corners[0]), getHeight(corners[1]), getHeight(corners[2])};
        for (std::size_t i = 0; i < 3; ++i) {
            const std::size_t next = (i + 1) % 3;
            if (heights[i] == 0.0) {
                crossed.emplace_back(corners[i], corners[i]);
            } else if (heights[i] * heights[next] < 0.0) {
                crossed.push_back(std::minmax(corners[i], corners[next]));
            }
        }
    }
    std::ranges::sort(crossed);
    crossed.erase(std::unique(crossed.begin(), crossed.end()), crossed.end());
    for (const auto& [from, to] : crossed) {
        const Point3DT& start = mesh->m_vertices[from];
        const double height = getHeight(from);
        const double part = from == to ? 0.0 : height / (height - getHeight(to));
        points.push_back(mesh->m_origin + start + (mesh->m_vertices[to] - start) * part);
    }
    return C3DRC_S_OK;
}

}  // namespace

std::unique_ptr<CalculationI> CalculationI::Create()
{
    return std::make_unique<CalculationC>();
}

}  // namespace C3D
