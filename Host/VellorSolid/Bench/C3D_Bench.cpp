// Times of meshing and comparing, on surfaces as large as those of real scans. With a folder as argument: a surface and
// points with their distances, as files for other programs (see compare). With "reference" and a number: a scan of so
// many million points as reference, with the memory that it takes and how long the user isn't heard. With "faces": the
// same for a design of two million faces.

#include "C3D_Calculation.h"
#include "C3D_Cloud.h"
#include "C3D_ProgressState.h"
#include "C3D_Surface.h"

#include <algorithm>
#include <array>
#include <atomic>
#include <chrono>
#include <cmath>
#include <cstdint>
#include <cstdio>
#include <fstream>
#include <random>
#include <thread>

#include <sys/resource.h>

namespace {

using namespace C3D;

// Times a single run by the wall clock. Threads started by the work have to be joined before it
// returns, or their time is missing.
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
    // A fixed seed: each run measures the same points.
    std::mt19937 random(1);
    std::normal_distribution<double> noise(0.0, 0.002);
    std::vector<Point3DT> points;
    for (int i = 0; i < rows; ++i) {
        for (int k = 0; k < columns; ++k) {
            // 40 m long; with 1000 columns a point each 4 cm. The 580 rows of a wall are 20 m /
            // 580 = 3.4 cm apart, those of a tunnel with a radius of 5 m about 5.4 cm.
            const double along = 40.0 * k / columns;
            const double angle = 2.0 * M_PI * i / rows;
            const double depth = 0.05 * std::sin(along) * std::cos(3.0 * angle) + noise(random);
            // Coordinates as large as those of a map. At 5e6 a float has steps of 0.5 m, so noise
            // of 2 mm survives in double precision alone.
            points.push_back(tunnel ? Point3DT{5e5 + along, 5e6 + (5.0 + depth) * std::cos(angle),
                                               100 + (5.0 + depth) * std::sin(angle)}
                                    : Point3DT{5e5 + along, 5e6 + depth, 100 + 20.0 * i / rows});
        }
    }
    return points;
}

// Calculation and surface belong to the caller, who uses them for several scans in turn; the
// surface keeps the last mesh.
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
    // Timed apart from the meshing. The distances asked for later need the search tree that is
    // built here.
    Measure("  orientation and search tree", [&] { calculation.FinishMesh(surface); });
    unsigned triangles = 0;
    surface.getNumberTriangles(triangles);
    std::printf("  %u triangles, peak %zu MB\n", triangles, calculation.GetPeakMemory() >> 20);
}

/// Waves of 10 cm, a triangle each 4 cm, two for each field.
void WriteWaves(const std::string& path, int fields = 500)
{
    constexpr double step = 0.04;
    // The same indices give the same floats, so neighbouring triangles have exactly equal corners
    // and can be joined when they are read.
    const auto getPoint = [](int i, int k) {
        return std::array{static_cast<float>(i * step), static_cast<float>(k * step),
                          static_cast<float>(0.1 * std::sin(i * step) * std::cos(k * step))};
    };
    std::ofstream file(path, std::ios::binary);
    const auto write = [&file](const auto& value) { file.write(reinterpret_cast<const char*>(&value), sizeof value); };
    // Binary STL: 80 bytes of header, the number of triangles, then 50 bytes for each: 12 for the
    // normal, 36 for the corners, 2 for the attribute. 500 fields a side make 500,000 triangles
    // and 25,000,084 bytes.
    write(std::array<char, 80>{});
    write(static_cast<std::uint32_t>(2 * fields * fields));
    for (int i = 0; i < fields; ++i) {
        for (int k = 0; k < fields; ++k) {
            const auto a = getPoint(i, k), b = getPoint(i + 1, k), c = getPoint(i + 1, k + 1), d = getPoint(i, k + 1);
            // Both halves share the diagonal from a to c and turn the same way, counterclockwise
            // from above, so their normals agree.
            for (const auto& triangle : {std::array{a, b, c}, std::array{a, c, d}}) {
                // The normal is left at zero; the order of the corners still tells the side.
                write(std::array<float, 3>{});
                write(triangle);
                // Each part is written on its own, because a struct of 50 bytes could be padded to
                // 52.
                write(std::uint16_t{});
            }
        }
    }
}

void WriteComparison(const std::string& folder)
{
    const std::string mesh = folder + "/mesh.stl";
    WriteWaves(mesh);
    const auto calculation = CalculationI::Create();
    SurfaceC surface;
    unsigned errors = 0;
    // Goes on with the surface as read from the file, so that the distances belong to the same
    // rounded corners another program gets.
    if (calculation->ImportMesh(CalculationI::MF_Stl, mesh.c_str(), surface, errors, nullptr) != CalculationI::CR_Ok) {
        std::puts("The surface cannot be read back.");
        return;
    }
    std::mt19937 random(1);
    // The waves cover 20 x 20 m, so the points keep half a metre from the border. With waves of
    // 0.1 m and heights up to 0.2 m there are points on both sides.
    std::uniform_real_distribution<double> place(0.5, 19.5), height(-0.2, 0.2);
    std::vector<Point3DT> points(1000000);
    // Braces evaluate from left to right, which fixes the order of the three draws and thus the
    // points.
    std::ranges::generate(points, [&] { return Point3DT{place(random), place(random), height(random)}; });
    std::vector<double> distances(points.size());
    Measure("search tree and 1,000,000 signed distances", [&] {
        // Has to be finished before the threads start, as they share the search tree.
        calculation->FinishMesh(surface);
        constexpr std::size_t block = 4096;
        std::atomic<std::size_t> next = 0;
        // Declared after the counter and therefore destroyed first: the threads are joined while
        // the counter still exists, and before the time is taken.
        std::vector<std::jthread> workers;
        for (unsigned i = 0; i < std::thread::hardware_concurrency(); ++i) {
            workers.emplace_back([&] {
                // Each thread takes the next block until the counter is past the end, so a fast
                // one does more of them. A million points are 245 blocks, the last with 576
                // points. No two threads write the same distance, so there is no lock.
                for (std::size_t begin = 0; (begin = next.fetch_add(block)) < points.size();) {
                    for (std::size_t k = begin; k < std::min(begin + block, points.size()); ++k) {
                        Point3DT foot, normal;
                        int triangle = 0;
                        calculation->ProjectPoint(surface, points[k], foot, triangle);
                        surface.getNormal(triangle, normal);
                        const double x = points[k].x - foot.x, y = points[k].y - foot.y, z = points[k].z - foot.z;
                        // The length comes from the foot, the sign from the side: positive where
                        // the normal points to, so 10 cm above a surface facing up is 0.1 and 10
                        // cm below it -0.1.
                        distances[k] = std::copysign(std::hypot(x, y, z), x * normal.x + y * normal.y + z * normal.z);
                    }
                }
            });
        }
    });
    std::FILE* file = std::fopen((folder + "/points.asc").c_str(), "w");
    for (std::size_t k = 0; file != nullptr && k < points.size(); ++k) {
        std::fprintf(file, "%.6f %.6f %.6f %.6f\n", points[k].x, points[k].y, points[k].z, distances[k]);
    }
    if (file != nullptr) {
        std::fclose(file);
    }
}

/// Notes the longest time between two reports, when a key would not be heard.
class ListenerC : public ProgressStateC {
public:
    void Progress(float fraction) override
    {
        const ClockT::time_point now = ClockT::now();
        const double silence = std::chrono::duration<double>(now - m_last).count();
        if (silence > m_dLongest) {
            m_dLongest = silence;
            // The progress at the report that ended the silence, not at the one before it.
            m_fAt = fraction;
        }
        m_last = now;
    }

    using ClockT = std::chrono::steady_clock;
    // Begins with the construction, so the wait for the first report counts as well. Make the
    // listener right before the work; what follows the last report isn't measured.
    ClockT::time_point m_last = ClockT::now();
    double m_dLongest = 0.0;
    float m_fAt = 0.0F;
};

/// A front of 50 x 20 m with windows 20 cm deep, cornices and noise of 2 mm, standing on a square 30 m deep; row by row
/// or in no order.
std::vector<Point3DT> MakeFront(std::size_t count, bool shuffled)
{
    std::mt19937 random(1);
    std::normal_distribution<double> noise(0.0, 0.002);
    // The front has 50 x 20 m and the square 50 x 30 m, together 50 x 50 m. A million points are
    // thus 5 cm apart.
    const double step = std::sqrt(50.0 * 50.0 / static_cast<double>(count));
    std::vector<Point3DT> points;
    // Some more than asked for, since each row is rounded up to whole steps.
    points.reserve(count + 10000);
    for (double along = 0.0; along < 50.0; along += step) {
        for (double up = 0.0; up < 20.0; up += step) {
            // The second half of each 3 m along and the upper 2 m of each 3.5 m: 2 m along and 2 m
            // up is in a window. A cornice can't meet one, as it takes the lowest 0.3 m of each 7
            // m.
            const bool isWindow = std::fmod(along, 3.0) > 1.5 && std::fmod(up, 3.5) > 1.5;
            const bool isCornice = std::fmod(up, 7.0) < 0.3;
            const double depth = isWindow ? 0.2 : isCornice ? -0.15 : 0.0;
            // The sides of the windows get no points, so neighbours in a row can differ by 20 cm
            // in depth.
            points.push_back({5e5 + along, 5e6 + depth + noise(random), 100.0 + up});
        }
        // The ground falls by 2 cm per metre, 0.6 m at its far end.
        for (double before = 0.2; before < 30.0; before += step) {
            points.push_back({5e5 + along, 5e6 - before, 100.0 - 0.02 * before + noise(random)});
        }
    }
    if (shuffled) {
        // Takes the same generator as the noise, so this order is repeatable, too.
        std::ranges::shuffle(points, random);
    }
    return points;
}

/// What is a "tunnel" or "shuffled"; else a front, row by row.
void MeshReference(std::size_t count, const std::string& what)
{
    const auto calculation = CalculationI::Create();
    SurfaceC surface;
    {
        // As many rows as columns, rounded down: 2,000,000 gives 1414 x 1414 = 1,999,396 points.
        const int rows = static_cast<int>(std::sqrt(static_cast<double>(count)));
        // Lives in a block of its own: the clouds get copies, and this list is freed before the
        // meshing starts.
        const std::vector<Point3DT> points =
            what == "tunnel" ? MakeScan(rows, rows, true) : MakeFront(count, what == "shuffled");
        // In clouds of 580,000 points; of 2,000,000 the fourth gets the remaining 260,000.
        for (std::size_t begin = 0; begin < points.size(); begin += 580000) {
            const auto cloud = std::make_shared<CloudC>();
            const auto first = points.begin() + static_cast<long>(begin);
            cloud->Append({first, first + static_cast<long>(std::min<std::size_t>(580000, points.size() - begin))});
            surface.AddCloud(cloud);
        }
    }
    MeshSettingsT settings;
    settings.tolerance = 0.03F;
    ListenerC listener;
    Measure(("reference " + what).c_str(), [&] {
        const unsigned result = calculation->Mesh(surface, settings, {3.0F, 5.0F, 5.0F, 100}, &listener);
        if (result != 0) {
            std::printf("failed: %u\n", result);
        }
    });
    std::printf("  longest silence %.2f s, at %.0f %%\n", listener.m_dLongest, 100.0 * listener.m_fAt);
    Measure("  orientation and search tree", [&] { calculation->FinishMesh(surface); });
    unsigned triangles = 0;
    surface.getNumberTriangles(triangles);
    rusage usage{};
    getrusage(RUSAGE_SELF, &usage);
    // Linux counts this in kilobytes, hence a shift by 10. It is the peak of the whole process,
    // the making of the scan included.
    std::printf("  %u triangles, peak %ld MB\n", triangles, usage.ru_maxrss >> 10);

    std::size_t beyond = 0, all = 0;
    double largest = 0.0;
    for (const auto& cloud : surface.GetClouds()) {
        // One point in seven is enough for the statistics; all counts the tested ones, not those
        // of the cloud.
        for (std::size_t i = 0; i < cloud->GetPoints().size(); i += 7, ++all) {
            const Point3DT& point = cloud->GetPoints()[i];
            Point3DT foot;
            int triangle = 0;
            calculation->ProjectPoint(surface, point, foot, triangle);
            const double distance = std::hypot(point.x - foot.x, point.y - foot.y, point.z - foot.z);
            beyond += distance > settings.tolerance;
            largest = std::max(largest, distance);
        }
    }
    // The 30 mm are plain text here and have to follow the tolerance set above.
    std::printf("  %zu of %zu points beyond 30 mm, the farthest %.0f mm\n", beyond, all, 1000.0 * largest);
}

/// A design of two million faces.
void ReadFaces()
{
    const std::string path = "/tmp/faces.stl";
    // 2 x 1000 x 1000 faces, a file of 100 MB.
    WriteWaves(path, 1000);
    const auto calculation = CalculationI::Create();
    SurfaceC surface;
    ListenerC listener;
    unsigned errors = 0;
    Measure("import of 2,000,000 faces",
            [&] { calculation->ImportMesh(CalculationI::MF_Stl, path.c_str(), surface, errors, &listener); });
    // The same listener goes on, so the silence printed below is the longest of import and search
    // tree together.
    Measure("  orientation and search tree", [&] { calculation->FinishMesh(surface, &listener); });
    std::printf("  longest silence %.2f s\n", listener.m_dLongest);
    std::remove(path.c_str());
}

}  // namespace

int main(int count, char** arguments)
{
    // The words are tested before the folder, so a folder called "faces" has to be given as
    // "./faces".
    if (count > 2 && std::string(arguments[1]) == "reference") {
        // "reference 20 tunnel" means about 20 million points; stoul throws if the second argument
        // is no number.
        MeshReference(std::stoul(arguments[2]) * 1000000, count > 3 ? arguments[3] : "");
        return 0;
    }
    if (count > 1 && std::string(arguments[1]) == "faces") {
        ReadFaces();
        return 0;
    }
    if (count > 1) {
        WriteComparison(arguments[1]);
        return 0;
    }
    const auto calculation = CalculationI::Create();
    SurfaceC surface;
    MeshScan("mesh 580,000 points of a wall, 5 mm", false, 0.005F, *calculation, surface);
    MeshScan("mesh 580,000 points of a tunnel, 5 mm", true, 0.005F, *calculation, surface);
    // The last mesh stays in the surface and is the one compared below, so the order of these
    // calls matters.
    MeshScan("mesh 580,000 points of a wall, all of them", false, 0.0F, *calculation, surface);

    // The same wall with 1000 rows instead of 580, so most points lie between those that were
    // meshed.
    const std::vector<Point3DT> points = MakeScan(1000, 1000, false);
    for (const unsigned threads : {1U, std::thread::hardware_concurrency()}) {
        char name[80];
        std::snprintf(name, sizeof name, "compare 1,000,000 points, %u threads", threads);
        Measure(name, [&] {
            std::vector<std::jthread> workers;
            for (unsigned i = 0; i < threads; ++i) {
                // The number is copied, because the loop changes it while the threads run.
                workers.emplace_back([&, i] {
                    // Multiplied before it is divided, so the shares meet without gap or overlap:
                    // three threads begin at 0, 333,333 and 666,666.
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
