/*
 * Checks positions, measured distances, corrections and versions with numbers that can be worked
 * out by hand. The cases share no state: each builds its own objects and changes them step by
 * step, so the order of lines within a case matters.
 */
#include "SDI_OPTCorrection.h"
#include "SDI_OPTMeasData.h"
#include "SDI_Position.h"
#include "SDI_Version.h"

#include <gtest/gtest.h>

#include <cmath>

namespace {

using SDI::PositionC;

TEST(Position, CountsWhatItHas)
{
    PositionC position;
    EXPECT_TRUE(position.IsEmpty());
    position.SetCoordinates({5200000.0, 600000.0, 412.5});
    EXPECT_EQ(position.GetNumOfDimensions(), 2) << "a height without a kind does not count";
    position.SetHeight(412.5);
    EXPECT_EQ(position.GetNumOfDimensions(), 3);
    position.SetHeight(412.5, SDI::CrsC::HK_None);
    EXPECT_EQ(position.GetNumOfDimensions(), 2);
    EXPECT_TRUE(GMP::IsNAN(position.GetHeight())) << "lists and exports look at the value alone";
    // An easting alone is no plan position, so only the height counts.
    position.SetCoordinates({GMP::UNDEFINED, 600000.0, 412.5});
    position.SetHeight(412.5, SDI::CrsC::HK_Ellipsoidal);
    EXPECT_EQ(position.GetNumOfDimensions(), 1);
}

TEST(Position, IsTheSameWhateverItsClass)
{
    PositionC a, b;
    a.SetCoordinates({1.0, 2.0, GMP::UNDEFINED});
    b = a;
    b.SetCoordinateClass(PositionC::CC_Control);
    EXPECT_EQ(a, b);
    // 3 mm further north: unequal, since equality is exact, but within 5 mm and not within 2 mm.
    b.SetNorthing(1.003);
    EXPECT_NE(a, b);
    EXPECT_EQ(a.Compare(b, 0.005, 0.005), 14);
    EXPECT_EQ(a.Compare(b, 0.002, 0.005), 0);
}

TEST(Position, IsMetresAwayInEachSystem)
{
    PositionC a, b;
    a.SetCoordinates({5200000.0, 600000.0, 412.5});
    // 3 north and 4 east make 5; the height missing in b plays no part.
    b.SetCoordinates({5200003.0, 600004.0, GMP::UNDEFINED});
    EXPECT_DOUBLE_EQ(GetPlanDistance(a, b), 5.0);
    EXPECT_TRUE(GMP::IsNAN(GetPlanDistance(a, PositionC())));

    constexpr double sixtyDegrees = 1.0471975511965976;  // a circle of latitude is half as long there
    a.SetCRS(SDI::CrsC(SDI::CrsC::CS_Geodetic));
    a.SetCoordinates({sixtyDegrees, 0.2, 412.5});
    b = a;
    b.SetNorthing(sixtyDegrees + 3e-6);
    b.SetEasting(0.2 + 8e-6);
    // North 3 × 6.371 m, east 8 × 6.371 m halved to 4 × 6.371 m, together 5 × 6.371 m.
    EXPECT_NEAR(GetPlanDistance(a, b), 5 * 6.371, 1e-6);
}

TEST(Position, TellsItsQuality)
{
    PositionC position;
    double value = 7.0;
    // A new position has no quality flags.
    EXPECT_FALSE(position.GetCoordinateQuality(PositionC::QK_Plan, value));
    // Sigmas of 3, 4 and 12 mm: plan √(9 + 16) = 5, space √(9 + 16 + 144) = 13, doubled by the
    // factor to 10 and 26 mm.
    const double covariance[6] = {9e-6, 0, 16e-6, 0, 0, 144e-6};
    position.SetQuality({covariance, 2.0, SDI::QualityC::QF_Plan | SDI::QualityC::QF_Height});
    EXPECT_TRUE(position.GetCoordinateQuality(PositionC::QK_Plan, value));
    EXPECT_DOUBLE_EQ(value, 0.010);
    EXPECT_TRUE(position.GetCoordinateQuality(PositionC::QK_Space, value));
    EXPECT_DOUBLE_EQ(value, 0.026);
    // Index 2 gives 4 mm × 2; as a Cartesian position the same data give index 0, 3 mm × 2.
    EXPECT_TRUE(position.GetSigma(PositionC::AX_Easting, value));
    EXPECT_DOUBLE_EQ(value, 0.008);
    position.SetCRS(SDI::CrsC(SDI::CrsC::CS_Cartesian));
    EXPECT_TRUE(position.GetSigma(PositionC::AX_Easting, value));
    EXPECT_DOUBLE_EQ(value, 0.006);
}

TEST(OPTMeasData, KeepsItsDistancesInStep)
{
    SDI::OPTMeasDataC data;
    // cos V = 0.6 means sin V = 0.8.
    data.SetV(std::acos(0.6));
    data.SetSlopeDistance(10.0);
    EXPECT_DOUBLE_EQ(data.GetHorizontalDistance(), 8.0);
    data.SetHorizontalDistance(4.0);
    EXPECT_DOUBLE_EQ(data.GetSlopeDistance(), 5.0);
    data.ScaleDistance(2.0);
    // The stored 4 doubled, not a value worked out again from the slope.
    EXPECT_DOUBLE_EQ(data.GetHorizontalDistance(), 8.0);
}

TEST(OPTCorrection, TakesOneScaleForAllParts)
{
    SDI::OPTCorrectionC correction;
    EXPECT_TRUE(correction.IsEmpty());
    correction.SetPpm(SDI::OPTCorrectionC::PPM_Projection, 30.0);
    correction.SetPpm(SDI::OPTCorrectionC::PPM_Atmosphere, 5.0);
    correction.SetPpm(12.5F);
    // The 30 of the projection is gone, as 12.5 now stands for all three parts.
    EXPECT_EQ(correction.GetPpm(0) + correction.GetPpm(1) + correction.GetPpm(2), 12.5);
    EXPECT_EQ(correction.GetPpm(3), 5.0);
    // An undefined ppm reads back as 0.
    correction.SetPpm(SDI::OPTCorrectionC::PPM_Atmosphere, GMP::UNDEFINED);
    EXPECT_EQ(correction.GetPpm(3), 0.0);
}

TEST(Version, ReadsAsPeopleWriteIt)
{
    // 0x03, 0x02 and 0x000E = 14.
    const SDI::VersionC version(0x0302000EU);
    EXPECT_EQ(version.GetText(), StringC(L"3.2.14"));
    EXPECT_EQ(version.GetNumber(), 0x0302000EU);
}

}  // namespace
