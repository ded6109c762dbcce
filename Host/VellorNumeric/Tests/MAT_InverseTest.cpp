/*
 * Checks Inverse, which turns two positions into the angles and distances between them, and Polar,
 * which turns these back into a position, by hand-made figures and by going there and back.
 * Orientation, instrument and reflector height and scale must be the same both ways or the target
 * isn't met. The return code tells how much was found: 11 for plan and height, 10 for plan alone,
 * 9 when there is no direction and 2 when nothing can be computed.
 */
#include "GMAT_Constants.h"
#include "MAT_Angle.h"
#include "MAT_Inverse.h"
#include "SDI_OPTMeasData.h"
#include "SDI_OPTSetupData.h"
#include "SDI_Position.h"

#include <gtest/gtest.h>
#include <cmath>

namespace {

constexpr double PI = GMAT::PI;

SDI::PositionC MakePosition(double easting, double northing, double height)
{
    SDI::PositionC position;
    position.SetCRS(SDI::CrsC(SDI::CrsC::CS_Grid, SDI::CrsC::GD_Local, SDI::CrsC::HK_Orthometric));
    // CoordinatePointC takes the northing first, this helper the easting.
    position.SetCoordinates(SDI::CoordinatePointC(northing, easting, height));
    return position;
}

SDI::OPTMeasDataC MakeMeasurement(double hz, double v, double slopeDistance, float reflectorHeight)
{
    SDI::OPTMeasDataC measurement;
    measurement.SetHz(hz);
    measurement.SetV(v);
    measurement.SetSlopeDistance(slopeDistance);
    measurement.SetReflectorHeight(reflectorHeight, 3);
    measurement.SetValidity(1 | 2 | 4 | 8);
    return measurement;
}

}  // namespace

TEST(Inverse, TurnsTheTelescope)
{
    // 30 m east, 40 m north, the reflector 50 m above the axis
    MAT::InverseC result;
    const auto station = MakePosition(600000, 5200000, 400);
    // The axis is at 400 + 1.5 = 401.5 and the reflector at 449.5 + 2 = 451.5, so it is 50 m up
    // over 50 m of plan.
    ASSERT_EQ(MAT::Inverse(result, station, MakePosition(600030, 5200040, 449.5), 1.0, 1.5, 2.0), 11);
    EXPECT_NEAR(result.azimuth, std::atan(0.75), 1e-12);
    // 0.6435 - 1 is negative and is brought into the turn as 5.9267.
    EXPECT_NEAR(result.hz, std::atan(0.75) - 1.0 + 2.0 * PI, 1e-12);
    EXPECT_NEAR(result.v, PI / 4.0, 1e-12);
    EXPECT_NEAR(result.GetDistance(MAT::DK_Horizontal), 50.0, 1e-9);
    EXPECT_NEAR(result.GetDistance(MAT::DK_Slope), 50.0 * std::sqrt(2.0), 1e-9);
    // From mark to mark, without the instrument and reflector heights.
    EXPECT_NEAR(result.heightDifference, 49.5, 1e-9);
}

TEST(Inverse, WhatIsMissingStaysUndefined)
{
    MAT::InverseC result;
    const auto station = MakePosition(600000, 5200000, 400);
    EXPECT_EQ(MAT::Inverse(result, station, MakePosition(600030, 5200040, GMP::UNDEFINED)), 10);
    EXPECT_NEAR(result.horizontalDistance, 50.0, 1e-9);
    EXPECT_TRUE(GMP::IsNAN(result.v) && GMP::IsNAN(result.slopeDistance) && GMP::IsNAN(result.heightDifference));

    // Straight above the station no azimuth exists, and v is undefined along with it. The reused
    // result must lose its former azimuth.
    EXPECT_EQ(MAT::Inverse(result, station, MakePosition(600000, 5200000, 410)), 9);
    EXPECT_EQ(result.horizontalDistance, 0.0);
    EXPECT_EQ(result.slopeDistance, 10.0);
    EXPECT_TRUE(GMP::IsNAN(result.azimuth) && GMP::IsNAN(result.hz) && GMP::IsNAN(result.v));

    EXPECT_EQ(MAT::Inverse(result, station, SDI::PositionC()), 2);
    EXPECT_TRUE(GMP::IsNAN(result.horizontalDistance));
}

TEST(Polar, IsTheWayBack)
{
    const auto station = MakePosition(434512.3456, 5812398.7654, 187.432);
    const auto target = MakePosition(434391.127, 5812466.93, 196.541);
    MAT::InverseC aim;
    ASSERT_EQ(MAT::Inverse(aim, station, target, 0.7, 1.625, 1.5), 11);

    double hz = aim.hz;
    double v = aim.v;
    for (const int face : {1, 2}) {
        SCOPED_TRACE(face);
        SDI::PositionC out;
        out.SetCoordinateClass(SDI::PositionC::CC_Measured);
        ASSERT_EQ(MAT::Polar(station, MakeMeasurement(hz, v, aim.slopeDistance, 1.5f), out, 0.7, 1.625), 11);
        EXPECT_EQ(out.Compare(target, 1e-7, 1e-7), 14);
        EXPECT_EQ(out.GetCoordinateClass(), SDI::PositionC::CC_Measured);
        // Swaps the face at the end of both rounds, so after the loop hz and v are in face 1
        // again.
        MAT::ConvertFace(hz, v);
    }

    SDI::PositionC out;
    const auto noHeight = MakePosition(434512.3456, 5812398.7654, GMP::UNDEFINED);
    // Without a station height the plan is still computed, and out has two dimensions.
    EXPECT_EQ(MAT::Polar(noHeight, MakeMeasurement(hz, v, aim.slopeDistance, 1.5f), out, 0.7, 1.625), 10);
    EXPECT_EQ(out.GetNumOfDimensions(), 2);
    SDI::OPTMeasDataC anglesOnly = MakeMeasurement(hz, v, 0.0, 1.5f);
    anglesOnly.SetValidity(1 | 2);
    EXPECT_EQ(MAT::Polar(station, anglesOnly, out, 0.7, 1.625), 2);
}

TEST(Polar, IsTheWayBackInAScaledGrid)
{
    constexpr double scale = 0.9996;
    const auto station = MakePosition(600000, 5200000, 400);
    const auto target = MakePosition(600080, 5200060, 500);
    MAT::InverseC aim;
    ASSERT_EQ(MAT::Inverse(aim, station, target, 0.0, 1.6, 1.6, scale), 11);
    // 100 m in the grid are 100 / 0.9996 = 100.04 m on the ground, against a rise of 100 m.
    EXPECT_NEAR(std::tan(aim.v), 100.0 / scale / 100.0, 1e-9) << "the ground is wider than the grid";
    SDI::OPTMeasDataC measurement = MakeMeasurement(aim.hz, aim.v, aim.slopeDistance, 1.6f);
    // Polar gets the scale through the measurement and needs it to come back to grid distances.
    measurement.SetPlanScale(scale);
    SDI::PositionC out;
    ASSERT_EQ(MAT::Polar(station, measurement, out, 0.0, 1.6), 11);
    EXPECT_EQ(out.Compare(target, 1e-6, 1e-6), 14);
}

TEST(OffsetTarget, MovesAsSeenFromTheStation)
{
    SDI::OPTSetupDataC setup;
    SDI::PositionC out;
    const auto target = MakePosition(600000, 5200100, 400);
    // A shift in height needs no line of sight, so it works without a station; the one in plan
    // below doesn't.
    EXPECT_EQ(MAT::OffsetTarget(target, 0.0, 0.0, 0.5, setup, out), 0);
    EXPECT_EQ(out.GetHeight(), 400.5);
    EXPECT_EQ(MAT::OffsetTarget(target, 1.0, 0.0, 0.0, setup, out), 2);

    setup.SetStationPosition(MakePosition(600000, 5200000, 400));  // the target lies north of it
    // The line of sight runs north: 2 m farther is northing, 3 m to the right is easting.
    ASSERT_EQ(MAT::OffsetTarget(target, 2.0, 3.0, -1.0, setup, out), 0);
    EXPECT_EQ(out.Compare(MakePosition(600003, 5200102, 399), 1e-8, 1e-8), 14);
    EXPECT_EQ(MAT::OffsetTarget(SDI::PositionC(), 0.0, 0.0, 1.0, setup, out), 2);
}
