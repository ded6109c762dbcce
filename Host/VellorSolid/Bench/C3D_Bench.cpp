// Times of meshing and comparing, on surfaces as large as those of real scans.

#include "C3D_Calculation.h"
#include "C3D_Cloud.h"
#include "C3D_Surface.h"

#include <chrono>
#include <cmath>
#include <cstdio>
#include <random>
#include <thread>

namespace {

using namespace C3D;

template <class WorkT>
void Measure(const char* what, const WorkT& work)
{
    const auto start = std::chrono::steady_clock::now();
    work();
    const std::chrono::duration<double> seconds = std::chrono::steady_clock::now() - start;
    std::printf("%-50s %7.2f s\n", what, seconds.count());
}

/// A scanned wall with bulges, or a tunnel, with 2 mm of noise.
std::vector<Point3DT> MakeScan(int rows, int columns, bool tunnel)
{
    std::mt19937 random(1);
    std::normal_distribution<double> noise(0.0, 0.002);
    std::vector<Point3DT> points;
    for (int i = 0; i < rows; ++i) {
        for (int k = 0; k < columns; ++k) {
            const double along = 40.0 * k / columns;
            const double angle = 2.0 * M_PI * i / rows;
            const double depth = 0.05 * std::sin(along) * std::cos(3.0 * angle) + noise(random);
            points.push_back(tunnel ? Point3DT{5e5 + along, 5e6 + (5.0 + depth) * std::cos(angle), 100 + (5.0 + depth) * std::sin(angle)}
                                    : Point3DT{5e5 + along, 5e6 + depth, 100 + 20.0 * i / rows});
        }
    }
    return points;
}

void MeshScan(const char* name, bool tunnel, float tolerance, CalculationI& calculation, SurfaceC& surface)
{
    const auto cloud = std::make_shared<CloudC>();
    cloud->Append(MakeScan(580, 1000, tunnel));
    surface.SetClouds({cloud});
    MeshSettingsT settings;
    settings.tolerance = tolerance;
    Measure(name, [&] {
        const unsigned result = calculation.Mesh(surface, settings, {3.0F, 1.0F, 1.0F, 100}, nullptr);
        if (result != 0) {
            std::printf("failed: %u\n", result);
        }
    });
    Measure("  orientation and search tree", [&] { calculation.FinishMesh(surface); });
    unsigned triangles = 0;
    surface.getNumberTriangles(triangles);
    std::printf("  %u triangles, peak %zu MB\n", triangles, calculation.GetPeakMemory() >> 20);
}

}  // namespace

int main()
{
    const auto calculation = CalculationI::Create();
    SurfaceC surface;
    MeshScan("mesh 580,000 points of a wall, 5 mm", false, 0.005F, *calculation, surface);
    MeshScan("mesh 580,000 points of a tunnel, 5 mm", true, 0.005F, *calculation, surface);
    MeshScan("mesh 580,000 points of a wall, all of them", false, 0.0F, *calculation, surface);

    const std::vector<Point3DT> points = MakeScan(1000, 1000, false);
    for (const unsigned threads : {1U, std::thread::hardware_concurrency()}) {
        char name[80];
        std::snprintf(name, sizeof name, "compare 1,000,000 points, %u threads", threads);
        Measure(name, [&] {
            std::vector<std::jthread> workers;
            for (unsigned i = 0; i < threads; ++i) {
                workers.emplace_back([&, i] {
                    for (std::size_t k = points.size() * i / threads; k < points.size() * (i + 1) / threads; ++k) {
                        Point3DT foot;
                        int triangle = 0;
                        calculation->ProjectPoint(surface, points[k], foot, triangle);
                    }
                });
            }
        });
    }
}
