/*
 * Feeds the stake-out calculator with pairs of current and stake point and checks its guidance:
 * how far ahead and to the right the target lies, the turn towards it and whether it is within
 * tolerance. A result is computed once both points of a pair have been given, after which a new
 * pair is needed. The sun test runs under a fixture that sets the active coordinate system and the
 * clock, which are shared by the whole process, and resets them afterwards.
 */
#include "MAT_StakeCalculator.h"

#include "CVT_CoordinateSystem.h"
#include "GMAT_Constants.h"
#include "GMP_Line.h"
#include "MAT_Sun.h"
#include "OBS_Command.h"
#include "OBS_Observer.h"
#include "OS_Clock.h"
#include "SDI_Position.h"

#include <gtest/gtest.h>
#include <cmath>
#include <vector>

namespace {

constexpr double PI = GMAT::PI;
constexpr double X = 600000.0;
constexpr double Y = 5200000.0;

// Acts like a client that completes a result while being notified: it writes a station into the
// result and calls Refresh from within the callback.
class WatcherC : public OBS::CommandC {
public:
    explicit WatcherC(MAT::StakeCalculatorC& calculator)
        : m_calculator(calculator), m_observer(methodToParam(&WatcherC::OnNotified), this)
    {
        m_observer.Attach(calculator.GetSubject());
    }

    void OnNotified(int code, int)
    {
        // Noted before Refresh, so that a code sent from within Refresh lands behind this one.
        m_codes.push_back(code);
        if (code == MAT::StakeCalculatorC::NC_Computed) {
            m_calculator.GetResult().station = {1234.5, true};
            m_calculator.Refresh();
        }
    }

    std::vector<int> m_codes;

private:
    MAT::StakeCalculatorC& m_calculator;
    // Declared last, so it is destroyed before the code list that its callback fills.
    OBS::ObserverC m_observer;
};

/// Near Denver, 17 October 2003, 19:30:30 UTC: the worked example of a published solar position algorithm.
class DenverT : public testing::Test {
protected:
    DenverT()
    {
        CVT::ProjectionC utm;
        utm.kind = CVT::ProjectionC::PK_Utm;
        utm.zoneNumber = 13;
        CVT::CoordinateSystemC system(1);
        system.SetEllipsoid(L"WGS84", 6378137.0, 1.0 / 298.257223563);
        system.SetProjection(utm);
        CVT::SetActiveSystem(&system);
        OS::ClockC::Get().SetManual(1066419030LL * 1000000);
    }
    ~DenverT() override
    {
        // Both settings outlive the test and would reach the ones that run after it.
        CVT::SetActiveSystem(nullptr);
        OS::ClockC::Get().SetAutomatic();
    }

    static constexpr double EASTING = 484697.6377;
    static constexpr double NORTHING = 4399190.4585;
    static constexpr double AZIMUTH = 194.34024 * PI / 180.0;
    // Negative because the point lies west of the zone's central meridian, with an easting below
    // 500000, on the northern half of the globe.
    static constexpr double CONVERGENCE = -0.11418 * PI / 180.0;
    static constexpr double HUNDREDTH_OF_DEGREE = 0.01 * PI / 180.0;
};

}  // namespace

TEST(StakeCalculator, GuidesInEachDirection)
{
    using Calculator = MAT::StakeCalculatorC;
    struct CaseT {
        const char* m_szName;
        int m_iOrientation;
        bool m_bReverse;
        double m_dAhead, m_dRight;
    };
    // The point to stake lies 3 m east and 4 m north; the orientation point 10 m east; the last movement went south.
    const CaseT cases[] = {
        {"north", Calculator::OR_North, false, 4.0, 3.0},
        {"north, reversed", Calculator::OR_North, true, -4.0, -3.0},
        {"looking away from a station in the east", Calculator::OR_AtStation, false, -3.0, 4.0},
        {"looking towards it", Calculator::OR_ToStation, false, 3.0, -4.0},
        {"point in the east", Calculator::OR_Point, false, 3.0, -4.0},
        {"alignment to the west", Calculator::OR_Alignment, false, -3.0, 4.0},
        {"arrow", Calculator::OR_Arrow, false, -4.0, -3.0},
    };
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_szName);
        Calculator calculator;
        calculator.SetOrientation(c.m_iOrientation);
        calculator.SetReverse(c.m_bReverse);
        calculator.SetOrientationPoint({X + 10.0, Y, GMP::UNDEFINED});
        calculator.SetReferenceSegment(GMP::LineC({X + 50.0, Y + 7.0, 0.0}, {X + 20.0, Y + 7.0, 0.0}), true);
        calculator.SetStakePoint({X + 3.0, Y + 4.0, 0.0}, true);
        // The first pair is there to make a movement: from Y + 1 to Y is southwards, which the
        // arrow follows. The stake point has to be given again because the first computation used
        // it up.
        calculator.SetCurrentPoint({X, Y + 1.0, 0.0}, true);
        calculator.SetStakePoint({X + 3.0, Y + 4.0, 0.0}, true);
        calculator.SetCurrentPoint({X, Y, 0.0}, true);

        const auto& result = calculator.GetResult();
        EXPECT_TRUE(result.goInOut.valid && result.goLeftRight.valid && result.turnLeftRight.valid);
        // Looking west, for instance, 3 m east is 3 m behind and 4 m north is 4 m to the right: -3
        // and 4.
        EXPECT_NEAR(result.goInOut.value, c.m_dAhead, 1e-8);
        EXPECT_NEAR(result.goLeftRight.value, c.m_dRight, 1e-8);
        EXPECT_NEAR(result.goDistance.value, 5.0, 1e-8);
        // Positive turns go right: atan2(3, 4) = 0.6435 when looking north, and -2.4981 when
        // reversed.
        EXPECT_NEAR(result.turnLeftRight.value, std::atan2(c.m_dRight, c.m_dAhead), 1e-8);
        EXPECT_EQ(result.stationPending, c.m_iOrientation == Calculator::OR_Alignment);
        EXPECT_FALSE(result.chainageDifference.valid);
    }
}

TEST(StakeCalculator, NotifiesOnceForEachPair)
{
    MAT::StakeCalculatorC calculator;
    WatcherC watcher(calculator);
    calculator.SetCurrentPoint({X, Y, 0.0}, true);
    EXPECT_TRUE(watcher.m_codes.empty());
    calculator.SetStakePoint({X, Y + 2.0, 0.0}, true);
    EXPECT_EQ(watcher.m_codes, (std::vector{0, 1}));
    // The value written in the callback has survived Refresh.
    EXPECT_EQ(calculator.GetResult().station.value, 1234.5);

    // Invalid points make a pair as well; it is notified like the first and wipes the old
    // distance.
    calculator.SetStakePoint({}, false);
    calculator.SetCurrentPoint({}, false);
    EXPECT_EQ(watcher.m_codes.size(), 4u);
    EXPECT_FALSE(calculator.GetResult().goDistance.valid);
}

TEST(StakeCalculator, WithoutDirectionOnlyTheDistance)
{
    MAT::StakeCalculatorC calculator;
    // None of these has been given what it needs, and the current point doesn't move between
    // rounds, so a movement gives no direction either.
    for (const int orientation : {0, 1, 3, 4, 5, 6}) {
        calculator.SetOrientation(orientation);
        calculator.SetCurrentPoint({X, Y, 0.0}, true);
        calculator.SetStakePoint({X + 3.0, Y + 4.0, 0.0}, true);
        EXPECT_TRUE(calculator.GetResult().goDistance.valid) << orientation;
        EXPECT_FALSE(calculator.GetResult().goInOut.valid || calculator.GetResult().turnLeftRight.valid) << orientation;
    }
}

TEST(StakeCalculator, Tolerances)
{
    MAT::StakeCalculatorC calculator;
    calculator.SetCurrentPoint({X, Y, 100.0}, true);
    // The points are 0.05 apart in plan and 0.015 in height; as long as no tolerance is set,
    // neither counts as within.
    calculator.SetStakePoint({X + 0.03, Y + 0.04, 100.015}, true);
    EXPECT_FALSE(calculator.IsWithinHorizontalTolerance() || calculator.IsWithinVerticalTolerance());
    calculator.SetHorizontalTolerance(1, 0.051, 0.0);
    EXPECT_TRUE(calculator.IsWithinHorizontalTolerance());
    calculator.SetHorizontalTolerance(2, 0.05, 0.02);
    EXPECT_FALSE(calculator.IsWithinHorizontalTolerance());  // differences not known
    // Signs are ignored and the limits themselves still pass.
    calculator.SetDifferences(-0.05, 0.02);
    EXPECT_TRUE(calculator.IsWithinHorizontalTolerance());
    // Accepted although the larger limit comes first: 0.015 lies between -0.01 and 0.02.
    calculator.SetVerticalTolerance(1, 0.02, -0.01);
    EXPECT_TRUE(calculator.IsWithinVerticalTolerance());
    calculator.SetVerticalTolerance(1, 0.01, GMP::UNDEFINED);  // no upper limit
    EXPECT_TRUE(calculator.IsWithinVerticalTolerance());
    calculator.SetVerticalTolerance(1, GMP::UNDEFINED, 0.01);
    EXPECT_FALSE(calculator.IsWithinVerticalTolerance());

    MAT::StakeDeltaC deltas;
    EXPECT_TRUE(GMP::IsNAN(deltas.GetDistance()));
    deltas.SetDeltaNorthing(0.06);
    deltas.SetDeltaEasting(0.01);
    deltas.SetDeltaHeight(-0.5);
    calculator.SetDeltas(deltas);
    // The deltas now take the place of the differences, which would have passed: 0.06 north
    // exceeds 0.02.
    EXPECT_FALSE(calculator.IsWithinHorizontalTolerance());
    calculator.SetHorizontalTolerance(2, 0.01, 0.06);  // easting, northing
    EXPECT_TRUE(calculator.IsWithinHorizontalTolerance());
}

TEST_F(DenverT, SunStandsWhereTheAlmanacSays)
{
    SDI::PositionC position;
    position.SetCRS(SDI::CrsC(SDI::CrsC::CS_Grid, SDI::CrsC::GD_Local, SDI::CrsC::HK_Orthometric));
    position.SetCoordinates(SDI::CoordinatePointC(NORTHING, EASTING, 1830.0));
    double angle = 0.0;
    ASSERT_EQ(MAT::SunAzimuth(position, angle), 0);
    EXPECT_NEAR(angle, AZIMUTH, HUNDREDTH_OF_DEGREE);
    ASSERT_EQ(MAT::MeridianConvergence(position, angle), 0);
    EXPECT_NEAR(angle, CONVERGENCE, HUNDREDTH_OF_DEGREE / 100);

    MAT::StakeCalculatorC calculator;
    calculator.SetOrientation(MAT::StakeCalculatorC::OR_Sun);
    calculator.SetCurrentPoint({EASTING, NORTHING, 0.0}, true);
    calculator.SetStakePoint({EASTING, NORTHING + 10.0, 0.0}, true);
    // The azimuth counts from true north, the calculator from grid north: the sun stands at
    // 194.340 + 0.114 = 194.454° in the grid, and grid north is 165.546° to the right of it.
    EXPECT_NEAR(calculator.GetResult().turnLeftRight.value, 2.0 * PI - AZIMUTH + CONVERGENCE, HUNDREDTH_OF_DEGREE);

    CVT::SetActiveSystem(nullptr);
    angle = 4.5;
    EXPECT_EQ(MAT::SunAzimuth(position, angle), 17);
    EXPECT_EQ(MAT::MeridianConvergence(position, angle), 17);
    EXPECT_EQ(angle, 4.5);
}
