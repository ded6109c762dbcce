// Makes a job as a year of monitoring leaves it, and prints how long everyday questions take.

#include "ODM_DbApplication.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbGenericResult.h"
#include "ODM_DbJob.h"
#include "ODM_DbOPTMeasurement.h"
#include "ODM_DbPointResult.h"
#include "ODM_DbTechPointAnnotationFilter.h"
#include "ODM_DbTechPointClassFilter.h"
#include "ODM_DbTechPointIdFilter.h"
#include "ODM_DbTechPointPositionFilter.h"
#include "ODM_DbTechPointRegionFilter.h"
#include "ODM_DbTechPointStatusFilter.h"
#include "ODM_DbTechPointTimeRangeFilter.h"
#include "ODM_DbTechnicalPoint.h"
#include "ODM_DbTechnicalPointFilterList.h"
#include "ODM_DbTechnicalPointGenResultAccessor.h"
#include "ODM_DbTransaction.h"
#include "ODM_ManyPoints.h"
#include "OS_EventLoop.h"
#include "SDI_OPTMeasData.h"
#include "SDI_Position.h"
#include "TST_TempFolder.h"

#include <chrono>
#include <cstdio>
#include <random>

namespace {

// The first 150,000 numbers share 50 names, so each target name gets 150,000 / 50 = 3,000 points;
// every later number has a name to itself. The labels and filters further down count on these
// figures, so change them together.
constexpr int POINTS = 300'000;
constexpr int TARGETS = 50;  // each measured again and again
constexpr int POINTS_OF_TARGETS = 150'000;
constexpr int POINTS_IN_TRANSACTION = 1000;

// Prints the mean of all repetitions, not the time of each. The function is held by value and
// called again and again as the same object, so a counter captured by a mutable lambda goes on
// from one repetition to the next.
template <class FunctionT>
void Measure(const char* name, FunctionT function, int repetitions = 1)
{
    const auto start = std::chrono::steady_clock::now();
    for (int i = 0; i < repetitions; ++i) {
        function();
    }
    const std::chrono::duration<double, std::milli> time = std::chrono::steady_clock::now() - start;
    std::printf("%-55s %10.3f ms\n", name, time.count() / repetitions);
}

SDI::PositionC MakePosition(double north, double east)
{
    SDI::PositionC position;
    position.SetCoordinateClass(SDI::PositionC::CC_Measured);
    position.SetCRS(SDI::CrsC(SDI::CrsC::CS_Grid, 1, 2));
    position.SetCoordinates(SDI::CoordinatePointC(north, east, 412.5));
    return position;
}

// Numbers 7, 57 and 107 all give "T7", whereas 150000 gives "P150000".
StringC GetId(int number)
{
    return StringC(number < POINTS_OF_TARGETS ? "T" + std::to_string(number % TARGETS) : "P" + std::to_string(number));
}

void StorePoint(ODM::DbDatabaseC* job, int number, const ODM::DbApplicationRefC& application, std::mt19937& random)
{
    std::uniform_real_distribution<double> metres(0.0, 10'000.0);
    // Looked up first because Create throws for an id that exists, and a target's id comes back
    // 3,000 times.
    auto pointId = ODM::DbAbstractPointC::Find(job, GetId(number));
    if (pointId.IsNull()) {
        pointId = ODM::DbAbstractPointC::Create(job, GetId(number));
    }
    const bool isTarget = number < POINTS_OF_TARGETS;
    // Targets lie on a fixed line and scatter by less than a centimetre, as 10,000 * 1e-6 is 0.01:
    // T7 stays within 70.00 to 70.01 north. The other points spread evenly over a square of 10 km.
    const double north = isTarget ? number % TARGETS * 10.0 + metres(random) * 1e-6 : metres(random);
    const double east = isTarget ? number % TARGETS * 7.0 + metres(random) * 1e-6 : metres(random);
    const auto point =
        ODM::DbTechnicalPointC::Create(job, pointId, MakePosition(5'200'000 + north, 600'000 + east), application);
    ODM::DbOPTMeasurementC::Create(point, SDI::OPTMeasDataC());
    const auto result = ODM::DbPointResultC::Create(job, "Target", application, point);
    result->GetGenericResult()->SetField("_Value", number);
    // Every tenth point carries its own name as an annotation, which the search for "P200000"
    // below relies on.
    if (number % 10 == 0) {
        ODM::DbTechnicalPointGenResultAccessorC(point).SetPointAnnotation(2, GetId(number).c_str());
    }
}

}  // namespace

int main()
{
    // Line buffering lets each result appear once it is measured, even through a pipe. It has to
    // be set before anything is printed.
    std::setvbuf(stdout, nullptr, _IOLBF, 0);
    // Declared before the job, so that it is destroyed after it.
    const TST::TempFolderC folder;
    const StringC jobs(folder.GetPath().string());
    const ODM::DbDatabaseInfoC info("Year");
    auto job = ODM::DbDatabaseC::Create(jobs, info);
    const auto application = ODM::DbApplicationC::Create(job.get(), "Monitoring", 2, 15030);
    std::mt19937 random(1);

    // One repetition stores 1,000 points in one transaction, so the printed milliseconds per call
    // are also microseconds per point.
    Measure(
        "store a point with measurement and result",
        [&, number = 0]() mutable {
            ODM::DbTransactionC transaction;
            transaction.Begin();
            for (int i = 0; i < POINTS_IN_TRANSACTION; ++i) {
                StorePoint(job.get(), number++, application, random);
            }
            transaction.Commit();
        },
        POINTS / POINTS_IN_TRANSACTION);
    std::printf("  (a thousand of them; %d points in all)\n", POINTS);
    Measure(
        "the same, one point in a transaction of its own",
        [&, number = POINTS]() mutable {
            ODM::DbTransactionC transaction;
            transaction.Begin();
            StorePoint(job.get(), number++, application, random);
            transaction.Commit();
        },
        100);

    // Closed before its size is read and before the next step opens it again. Whatever belongs to
    // the job, such as the extent below, has to be made from the new object.
    job.reset();
    std::printf("%-55s %10.0f MB\n", "size", std::filesystem::file_size(folder.GetPath() / "Year" / "Year.job") / 1e6);

    Measure("open the job", [&] { job = ODM::DbDatabaseC::Open(jobs, info); });
    const ODM::DbTechnicalPointExtentC points(job.get());
    Measure(
        "find a point by name",
        [&, number = POINTS_OF_TARGETS]() mutable {
            ODM::DbTechnicalPointC::Find(job.get(), GetId(number += 7))->GetPosition();
        },
        10'000);
    Measure(
        "find the first of 3,000 with a name", [&] { ODM::DbTechnicalPointC::Find(job.get(), "T7"); }, 100);

    const auto first = [&points](const ODM::DbFilterC* filter, const ODM::DbSortCriterionC& order) {
        auto point = points.Query(filter, order);
        for (int i = 0; i < 20; ++i, point.Next()) {
            point.Get();
        }
    };
    // Moves to the last match without fetching the records on the way, unlike the lambda above,
    // which gets twenty one by one.
    const auto all = [&points](const ODM::DbFilterC* filter, const ODM::DbSortCriterionC& order) {
        points.Query(filter, order).Last();
    };
    using OrderC = ODM::DbSortCriterionC;
    const ODM::DbTechPointStatusFilterC visible(0, 1);
    Measure(
        "first 20 of the list, newest first", [&] { first(&visible, OrderC(1)); }, 100);
    Measure(
        "first 20 of the list, by name", [&] { first(&visible, OrderC(0, OrderC::SC_Name)); }, 100);
    Measure(
        "first 20 of the list, by time", [&] { first(&visible, OrderC(0, OrderC::SC_Time)); }, 3);
    Measure(
        "first 20 of the list, by code", [&] { first(&visible, OrderC(0, OrderC::SC_Code)); }, 3);
    Measure(
        "whole list, by name", [&] { all(&visible, OrderC(0, OrderC::SC_Name)); }, 3);
    const ODM::DbTechPointClassFilterC withCoordinates(254);
    ODM::DbTechnicalPointFilterListC listed;
    listed.Add(&visible);
    listed.Add(&withCoordinates);
    const auto list = [&] { ODM::ReadPointRows(job.get(), listed, OrderC(0, OrderC::SC_Time)); };
    Measure("list of a screen, by time", list);
    // The flag is set by a timer callback, which needs the event loop to run; RunUntil returns
    // once it is true. The same list is then read again, for comparison with the run straight
    // after opening.
    bool isOver = false;
    OS::EventLoopC::Get().StartTimer(3000, 0, [&isOver] { isOver = true; });
    OS::EventLoopC::Get().RunUntil([&isOver] { return isOver; });
    Measure("the same, a few seconds after the job was opened", list, 10);
    Measure(
        "count all points", [&] { points.Count(&visible); }, 10);

    ODM::DbTechPointIdFilterC id;
    id.Set("T7");
    Measure(
        "the 3,000 points of one name", [&] { all(&id, OrderC()); }, 100);
    const ODM::DbTechPointClassFilterC control(2);
    Measure(
        "control points, of which there are none", [&] { all(&control, OrderC()); }, 10);
    // Matches one point: 200,000 is a multiple of ten, so it was annotated, and it is above the
    // targets, so its name is its own.
    const ODM::DbTechPointAnnotationFilterC item(2, "P200000");
    Measure(
        "an item by its annotation", [&] { all(&item, OrderC()); }, 100);

    // The middle of the square in which the points were scattered.
    const ODM::DbTechPointPositionFilterC place(MakePosition(5'205'000, 605'000));
    Measure(
        "nearest 20 points", [&] { first(&place, OrderC(0, OrderC::SC_Distance)); }, 100);
    const ODM::DbTechPointPositionFilterC far(MakePosition(0, 0));
    Measure(
        "nearest 20 points, from 5,000 km away", [&] { first(&far, OrderC(0, OrderC::SC_Distance)); }, 3);
    // 100 m by 100 m out of 10,000 hectares, so about 150,000 / 10,000 = 15 points are expected.
    // The targets end near 490 m north, far from here.
    const ODM::DbTechPointRegionFilterC region(SDI::CoordinatePointC(5'204'000, 604'000, GMP::UNDEFINED),
                                               SDI::CoordinatePointC(5'204'100, 604'100, GMP::UNDEFINED));
    Measure(
        "points in a hectare", [&] { all(&region, OrderC()); }, 100);
    double extent[4];
    Measure(
        "extent of the job", [&] { job->GetJob()->GetExtent(extent[0], extent[1], extent[2], extent[3]); }, 3);

    // Found anew, because the record from the beginning was created through the job object that
    // has since been closed.
    const auto results = ODM::DbApplicationC::Find(job.get(), "Monitoring")->GetPointResults();
    Measure(
        "first result of the application",
        [&] { ODM::DbApplicationC::Find(job.get(), "Monitoring", 15030)->GetPointResults().Query().Get(); }, 100);
    // Removes P150000 to P150099, one Delete for each call. It comes after the queries, so they
    // were timed on the full job.
    Measure(
        "delete a point",
        [&, number = POINTS_OF_TARGETS]() mutable {
            ODM::DbTechnicalPointC::Find(job.get(), GetId(number++))->Delete();
        },
        100);
    // The capture fetches the first result once, before the clock starts, so only reading the
    // field is timed. Results come in the order of storing, so it is that of point number 0, which
    // was not deleted.
    Measure(
        "read a field",
        [&, result = results.Query().Get()] {
            ODM::DbVariantC value;
            result->GetGenericResult()->GetField("_Value", value);
        },
        100'000);
    Measure(
        "transaction that changes nothing",
        [] {
            ODM::DbTransactionC transaction;
            transaction.Begin();
            transaction.Commit();
        },
        100'000);
}
