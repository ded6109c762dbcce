/*
 * Measures the computer time that a monitoring round of fifty prisms costs, first with a nearly
 * empty job and then after Fill has put a long history into it. The constructor builds the
 * simulated site and stores the matching set, which the application then runs. MeasureRounds moves
 * the test's clock and reads a steady clock around that, so simulated hours cost only the work
 * done in them. At the end the application is started again on the filled job and has to go on
 * measuring.
 */
#include "FWT_Application.h"
#include "FWT_MeasModel.h"
#include "FWT_MonitoringMeasController.h"
#include "FWT_MonitoringModel.h"
#include "FWT_Targets.h"
#include "FWT_Texts.h"
#include "GMAT_DateTime.h"
#include "ODM_DbAbstractPoint.h"
#include "ODM_DbOPTMeasurement.h"
#include "ODM_StoreWhole.h"
#include "SDI_OPTMeasData.h"
#include "SDI_Position.h"
#include "TST_Screen.h"

#include <chrono>
#include <cmath>
#include <cstdlib>
#include <iostream>
#include <numbers>

namespace {

constexpr int INTERVAL = 600;
constexpr int PRISMS = 50;

class FarwatchCost : public TST::ScreenTestC {
protected:
    FarwatchCost()
    {
        m_world.SetTimes(2.0, 0.5, 3.0);
        m_world.PlaceStation(1000.0, 2000.0, 100.0, 1.5);
        m_world.SetUpStation("S1");
        const auto set = MakeMonitoringSet("Dam", INTERVAL);
        for (int i = 0; i < PRISMS; ++i) {
            // The prisms stand evenly on a circle of radius 80: number 0 at angle 0, number 25
            // opposite.
            const double bearing = 2.0 * std::numbers::pi * i / PRISMS;
            const SDI::CoordinatePointC place(2000.0 + 80.0 * std::cos(bearing), 1000.0 + 80.0 * std::sin(bearing),
                                              101.5);
            const std::string name = "P" + std::to_string(i);
            m_world.PlacePrism(name, place.GetEasting(), place.GetNorthing(), place.GetHeight());
            AddTarget(*set, name, place);
        }
        FWT::MonitoringModel().SaveSet(set, FWT::DB_APPL_MONITORING_SET);
    }

    /// Of the computer's time, with all that a round has to do.
    double MeasureRounds(int rounds)
    {
        const auto start = std::chrono::steady_clock::now();
        // Milliseconds in an int: 20 rounds are 12,000,000, and beyond 3579 rounds the product
        // would overflow.
        m_clock.Pass(rounds * INTERVAL * 1000);
        return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count() / rounds;
    }

    /// As if the station had measured for years before this day.
    static void Fill(int points)
    {
        ODM::StoreWhole(GetJob(), [points] {
            const auto run = ODM::DbApplicationC::Create(GetJob(), "TM_Measurements", 2, 15030);
            SDI::PositionC place;
            place.SetCoordinateClass(SDI::PositionC::CC_Measured);
            place.SetCRS(SDI::CrsC(SDI::CrsC::CS_Grid, 1, 2));
            SDI::OPTMeasDataC reading;
            reading.SetValidity(15);
            reading.SetSlopeDistance(80.0);
            // In days. 2,600,000 points are 52,000 rounds of 600 s, about 361 days, and the
            // history ends a day before now, clear of the rounds just measured.
            const double begin = GMAT::Now() - 1.0 - points / PRISMS * INTERVAL / 86400.0;
            for (int i = 0; i < points; ++i) {
                const StringC name(("P" + std::to_string(i % PRISMS)).c_str());
                // As 50 % 7 is 1, a prism gets another value in each round, 0 to 6 mm off.
                place.SetCoordinates({2000.0, 1000.0 + i % 7 * 0.001, 100.0});
                const auto point =
                    ODM::DbTechnicalPointC::Create(GetJob(), ODM::DbAbstractPointC::Find(GetJob(), name), place, run);
                // The integer division comes first, so all fifty points of a round bear the same
                // time.
                point->SetTimeStamp(begin + i / PRISMS * INTERVAL / 86400.0);
                reading.SetTime(point->GetTimeStamp());
                ODM::DbOPTMeasurementC::Create(point, reading)->SetApplication(run);
            }
        });
    }
};

/// For a person to look at; takes minutes.
TEST_F(FarwatchCost, DISABLED_RoundOfFiftyPrismsAfterYears)
{
    // Text that is no number counts as 0: Fill then stores nothing, and both measurements see the
    // same job.
    const char* const wanted = std::getenv("POINTS");
    const int points = wanted != nullptr ? std::atoi(wanted) : 2'600'000;
    constexpr int rounds = 20;
    auto* application = Start(new FWT::Application, FWT::AT_AppId);
    Act(R"([["Key", 0]])");
    Act(R"([["Key", 0]])");
    Act(R"([["Key", 0]])");
    // The result is dropped, so what only the first round costs does not count in the comparison.
    MeasureRounds(1);
    const double first = MeasureRounds(rounds);
    std::cout << "on the first day " << 1000.0 * first << " ms a round" << std::endl;
    auto start = std::chrono::steady_clock::now();
    // Each call starts the next stage after printing, so the stages don't overlap.
    const auto watch = [&start](const char* what) {
        const std::chrono::duration<double> elapsed = std::chrono::steady_clock::now() - start;
        std::cout << what << ": " << elapsed.count() << " s" << std::endl;
        start = std::chrono::steady_clock::now();
    };
    Fill(points);
    watch("filled");
    const double last = MeasureRounds(rounds);
    std::cout << "after " << points << " points " << 1000.0 * last << " ms a round" << std::endl;
    EXPECT_LT(last, 1.5 * first);

    End(EC_KEY_QUIT);
    // Leaves the rounds and the end of the first application out of the time for the restart.
    start = std::chrono::steady_clock::now();
    application = Start(new FWT::Application, FWT::AT_AppId);
    watch("started again");
    const auto& set = *application->GetSurvey()->GetMeasModel()->GetPositionSet();
    // A copy, since the set itself grows during the next two rounds.
    const unsigned before = set.GetSetCount();
    MeasureRounds(2);
    watch("two rounds more");
    EXPECT_GE(set.GetSetCount(), before + 1);
}

}  // namespace
