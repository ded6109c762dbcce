// Shows a large job and a large surface on the map, and prints how long the user waits.

#include "GSV_GeospatialViewCtrl.h"
#include "ODM_DbAbstractPoint.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbDatabaseInfo.h"
#include "ODM_DbTechnicalPoint.h"
#include "ODM_DbTransaction.h"
#include "SDI_Position.h"
#include "TST_TempFolder.h"

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <random>

namespace {

// Prints the mean time of one call in milliseconds. The first call counts like the others, so work
// that is done only once needs a measurement with one repetition. The number of repetitions must
// not be zero, as the total is divided by it.
template <class FunctionT>
void Measure(const char* name, FunctionT function, int repetitions = 10)
{
    const auto start = std::chrono::steady_clock::now();
    for (int i = 0; i < repetitions; ++i) {
        function();
    }
    const std::chrono::duration<double, std::milli> time = std::chrono::steady_clock::now() - start;
    std::printf("%-55s %10.3f ms\n", name, time.count() / repetitions);
}

// Stores a point at a random place in a square of 2 km, whose middle is at east 601000 and north
// 5201000, where the taps and the zoom below go. The generator has a fixed seed and lives on
// between calls, so the points differ from each other but not from run to run.
void StorePoint(ODM::DbDatabaseC* job, int number)
{
    static std::mt19937 random(1);
    std::uniform_real_distribution<double> metres(0.0, 2000.0);
    SDI::PositionC position;
    position.SetCRS(SDI::CrsC(SDI::CrsC::CS_Grid, SDI::CrsC::GD_Local, SDI::CrsC::HK_Orthometric));
    position.SetCoordinates({5'200'000.0 + metres(random), 600'000.0 + metres(random), 412.5});
    ODM::DbTechnicalPointC::Create(job, ODM::DbAbstractPointC::Create(job, StringC("P" + std::to_string(number))),
                                   position);
}

}  // namespace

int main(int count, char** arguments)
{
    // Text that is no number gives 0 points.
    const int points = count > 1 ? std::atoi(arguments[1]) : 100'000;
    const TST::TempFolderC folder;
    const auto job = ODM::DbDatabaseC::Create(StringC(folder.GetPath().string()), ODM::DbDatabaseInfoC("Large"));
    {
        // One transaction spans all the points; the points stored in the measurements below are
        // outside it.
        ODM::DbTransactionC transaction;
        transaction.Begin();
        for (int i = 0; i < points; ++i) {
            StorePoint(job.get(), i);
        }
        transaction.Commit();
    }
    std::printf("%d points\n", points);
    GSV::GeospatialViewCtrlC map;
    map.SetJobs({job.get()});
    std::size_t size = 0;
    const auto draw = [&] { size = map.GetSvg(800, 600).size(); };
    Measure("first drawing, with the reading of the job", draw, 1);
    std::printf("%-55s %10.0f kB\n", "size of the drawing", size / 1e3);
    Measure("next drawing", draw);
    // The counter lives in the lambda and goes on over the repetitions: ten calls use the numbers
    // from points to points + 9. The next measurement starts at points + 100, so no name comes
    // twice.
    Measure("store a point", [&, number = points]() mutable { StorePoint(job.get(), number++); });
    Measure("store a point and draw", [&, number = points + 100]() mutable {
        StorePoint(job.get(), number++);
        draw();
    });
    Measure("state of the map", [&] { map.GetJson(); });
    Measure(
        "ask whether it has changed", [&] { map.GetRevision(); }, 1000);
    Measure("tap", [&] { map.Tap(601'000.0, 5'201'000.0); });
    map.Zoom(20.0, 601'000.0, 5'201'000.0);
    Measure("drawing, zoomed in", draw);

    // Takes the job off the map, so that what follows times the surface alone.
    map.SetJobs({});
    map.ZoomAll();
    // 707 * 707 cells of two triangles each make 999698 faces.
    constexpr int rows = 707;
    GSV::AppDataManagerC* const items = map.GetAppDataManager();
    Measure(
        "add a surface of a million faces",
        [&] {
            // Integer division gives faces 0 and 1 the same cell. Face 3 is in cell 1, at east 1
            // and north 0: it runs from (0, 1) over (1, 2) and (1, 1) back to (0, 1), northing
            // first.
            for (int face = 0; face < rows * rows * 2; ++face) {
                const double east = face / 2 % rows;
                const double north = face / 2 / rows;
                GSV::CoordPntVecT corners({north, east, 0}, {north + 1, east + 1, 0});
                corners.push_back(face % 2 == 0 ? GSV::CoordPntC(north, east + 1, 0)
                                                : GSV::CoordPntC(north + 1, east, 0));
                corners.push_back({north, east, 0});
                items->AddLine(corners, GSV::LS_Solid, "grey", GSV::ADF_Selectable);
            }
        },
        1);
    map.ZoomAll();
    Measure("draw it", draw);
    std::printf("%-55s %10.0f kB\n", "size of the drawing", size / 1e3);
    // East of the diagonal in the cell at 300, 300, thus inside the even face 2 * (300 * 707 +
    // 300) = 424800.
    Measure("tap a face", [&] { map.Tap(300.3, 300.1); });
}
