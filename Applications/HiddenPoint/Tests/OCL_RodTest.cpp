/*
 * Checks the geometry of a survey rod whose tip can't be measured itself and is found from two or
 * three reflectors on it. MakeRod builds the rod from its lengths and the measured places, and
 * CalcHiddenPoint returns the tip, or nothing. The checks for a wrong length and for a reversed
 * rod come after that, so their tests first store the result in m_tip. The remaining tests cover
 * polar values from a station, the lengths a rod may have and the averaging of repeated
 * measurements, and need no calculated tip.
 */
#include "GMAT_Constants.h"
#include "GMP_Undefined.h"
#include "OCL_ConfigModel.h"
#include "OCL_Result.h"
#include "OCL_Rod.h"
#include "SDI_OPTSetupData.h"

#include <gtest/gtest.h>

namespace OCL {
namespace {

using PointT = SDI::CoordinatePointC;

// The order of the places matters: the lengths run from the first reflector, to the tip, to the
// second and to the third. The rod's tip is left for the caller to set.
RodC MakeRod(const RodLengthsT& lengths, const std::vector<PointT>& reflectors)
{
    RodC rod;
    rod.m_lengths = lengths;
    for (const PointT& place : reflectors) {
        rod.m_points.emplace_back().m_place = place;
    }
    return rod;
}

void ExpectPoint(const PointT& point, const PointT& expected, double tolerance)
{
    EXPECT_NEAR(point.GetNorthing(), expected.GetNorthing(), tolerance);
    EXPECT_NEAR(point.GetEasting(), expected.GetEasting(), tolerance);
    EXPECT_NEAR(point.GetHeight(), expected.GetHeight(), tolerance);
}

TEST(RodTest, FindsTheTip)
{
    struct CaseT {
        const char* m_szName;
        RodLengthsT m_lengths;
        std::vector<PointT> m_reflectors;  ///< northing, easting, height
        PointT m_tip, m_quality;
        double m_dError, m_dScale;
    };
    const RodLengthsT lengths{2.0, 0.7, 0.3};
    // With 1.5 and 0.5, reflectors at 100 and 100.502 are 0.502 apart: the error is 0.002 and the
    // scale 0.502 / 0.5 = 1.004. The tip still lies 1.5 from the first reflector, at 101.5, as the
    // scale doesn't stretch that length.
    const CaseT cases[] = {
        {"lies to the north", {1.5, 0.5, 0.0}, {{100, 200, 10}, {100.5, 200, 10}}, {101.5, 200, 10}, {0, 0, 0}, 0, 1},
        {"2 mm too long",
         {1.5, 0.5, 0.0},
         {{100, 200, 10}, {100.502, 200, 10}},
         {101.5, 200, 10},
         {0.002, 0, 0},
         0.002,
         1.004},
        {"plumb", lengths, {{500, 200, 12}, {500, 200, 11.3}}, {500, 200, 10}, {0, 0, 0}, 0, 1},
        {"plumb, three reflectors",
         lengths,
         {{500, 200, 12}, {500, 200, 11.3}, {500, 200, 11.7}},
         {500, 200, 10},
         {0, 0, 0},
         0,
         1},
        {"held at an angle",
         lengths,
         {{1010.4, 1020.3, 102.1365}, {1010.26, 1020.195, 101.4587}, {1010.34, 1020.255, 101.846}},
         {1010, 1020, 100.2},
         {0, 0, 0},
         0,
         1},
        {"third reflector 3 mm beside the rod",
         lengths,
         {{500, 200, 12}, {500, 200, 11.3}, {500.003, 200, 11.7}},
         {500.003416, 200, 10.000049},
         {0.015166, 0, 0.00005},
         0.000008,
         1.000026},
    };
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_szName);
        const auto tip = CalcHiddenPoint(MakeRod(c.m_lengths, c.m_reflectors));
        // The tip is dereferenced below, so a missing one has to end the test here.
        ASSERT_TRUE(tip);
        constexpr double rounded = 1e-4;  // the prisms at an angle are known to a tenth of a millimetre
        // A deviation between the reflectors grows towards the tip by about 2.0 / 0.7 or 1.5 /
        // 0.5, hence three times the rounding.
        ExpectPoint(tip->m_point.m_place, c.m_tip, 3.0 * rounded);
        ExpectPoint(tip->m_quality, c.m_quality, 3.0 * rounded);
        EXPECT_NEAR(tip->m_dError, c.m_dError, rounded);
        EXPECT_NEAR(tip->m_dScale, c.m_dScale, 2.0 * rounded);
    }
}

TEST(RodTest, HasNoTipWithoutTwoPlaces)
{
    const PointT place(100, 200, 10);
    const PointT other(100.5, 200, 10);
    EXPECT_FALSE(CalcHiddenPoint(MakeRod({1.5, 0.5, 0.0}, {place})));
    EXPECT_FALSE(CalcHiddenPoint(MakeRod({1.5, 0.5, 0.0}, {place, place})));
    // The places differ, but a rod with no length between its first two reflectors gives no tip
    // either.
    EXPECT_FALSE(CalcHiddenPoint(MakeRod({1.5, 0.0, 0.0}, {place, other})));
    EXPECT_FALSE(CalcHiddenPoint(MakeRod({1.5, 0.5, 0.0}, {place, PointT(100.5, 200, GMP::UNDEFINED)})));
    // Two good places aren't enough when the third reflector coincides with one of them.
    EXPECT_FALSE(CalcHiddenPoint(MakeRod({1.5, 0.5, 0.2}, {place, other, other})));
}

TEST(RodTest, WarnsOnlyBeyondTheTolerance)
{
    // Binary fractions keep this exact: 12 - 11.1875 = 0.8125, which is 0.0625 more than 0.75.
    // With decimal lengths, rounding could decide the comparison at the limit.
    RodC rod = MakeRod({2.0, 0.75, 0.25}, {{500, 200, 12}, {500, 200, 11.1875}});
    rod.m_tip = CalcHiddenPoint(rod);
    EXPECT_FALSE(CheckRodLength(rod, 0.0625)) << "exactly the tolerance";
    const auto fault = CheckRodLength(rod, 0.0624);
    ASSERT_TRUE(fault);
    EXPECT_EQ(fault->m_ePair, RP_R1R2);
    EXPECT_DOUBLE_EQ(fault->m_dDifference, 0.0625);

    rod.m_points[1].m_place = {500, 200, 11.25};
    // The third is now 0.375 from the first instead of 0.25, and 0.375 from the second instead of
    // 0.5. Both are off by 0.125, and the pair with the first reflector is the one expected.
    rod.m_points.emplace_back().m_place = {500, 200, 11.625};  // 12 cm too low
    rod.m_tip = CalcHiddenPoint(rod);
    EXPECT_EQ(CheckRodLength(rod, 0.02)->m_ePair, RP_R1R3);
}

TEST(RodTest, KnowsWhenItMayBeReversed)
{
    struct CaseT {
        const char* m_szName;
        RodLengthsT m_lengths;
        std::vector<PointT> m_reflectors;
        bool m_bReversed;
    };
    const PointT high(500, 200, 12), low(500, 200, 11.3);
    // Swapped ends can only go unnoticed if the distances fit both ways. A third reflector at 0.35
    // of 0.7 fits from either end; at 0.3 it would be 0.4 from the other one, far beyond the
    // tolerance of 0.02, so a rod with its first reflector at the bottom is accepted as it is.
    const CaseT cases[] = {
        {"upright", {2.0, 0.7, 0.0}, {high, low}, false},
        {"from the wrong end", {2.0, 0.7, 0.0}, {low, high}, true},
        {"third reflector in the middle", {2.0, 0.7, 0.35}, {low, high, {500, 200, 11.65}}, true},
        {"its distances tell the ends apart", {2.0, 0.7, 0.3}, {low, high, {500, 200, 11.6}}, false},
        {"only one reflector", {2.0, 0.7, 0.0}, {low}, false},
    };
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_szName);
        RodC rod = MakeRod(c.m_lengths, c.m_reflectors);
        rod.m_tip = CalcHiddenPoint(rod);
        EXPECT_EQ(MayBeReversed(rod, 0.02), c.m_bReversed);
    }
}

TEST(RodTest, SeesTheTipFromTheStation)
{
    SDI::OPTSetupDataC station;
    SDI::PositionC position;
    position.SetCRS(SDI::CrsC(SDI::CrsC::CS_Grid, 1, 2));
    position.SetCoordinates({1000, 2000, 100});
    station.SetStationPosition(position);
    station.SetInstrumentHeight(1.5F);
    RodPointC point;
    point.m_place = {1000, 2010, 101.5};  // due east, level with the instrument
    CalcPolarValues(point, station);
    EXPECT_NEAR(point.m_dHz, GMAT::PI / 2.0, 1e-12);
    EXPECT_NEAR(point.m_dV, GMAT::PI / 2.0, 1e-12);
    EXPECT_NEAR(point.m_dSlopeDistance, 10.0, 1e-9);
    // Counts from the station's ground height of 100, not from the instrument at 101.5.
    EXPECT_NEAR(point.m_dHeightDifference, 1.5, 1e-9);
    point.m_place = {1000, 2000, 98.5};  // the shaft below the tripod
    CalcPolarValues(point, station);
    // Straight down from the instrument, 101.5 - 98.5 = 3. A plumb line has no horizontal
    // direction, so m_dHz isn't checked.
    EXPECT_NEAR(point.m_dV, GMAT::PI, 1e-12);
    EXPECT_NEAR(point.m_dSlopeDistance, 3.0, 1e-9);
}

TEST(RodTest, RefusesRodsThatCannotBe)
{
    EXPECT_EQ(FindRodFault({0, 0, 0}, 2), M_OCL_ERROR_5305);
    EXPECT_EQ(FindRodFault({2, 0.7, 0}, 2), std::nullopt);
    // The same lengths pass for two reflectors; a third one needs its own distance.
    EXPECT_EQ(FindRodFault({2, 0.7, 0}, 3), M_OCL_ERROR_5305);
    // The second reflector would sit at the tip, 2 from the first.
    EXPECT_EQ(FindRodFault({2, 2, 0}, 2), M_OCL_ERROR_5310);
    // The second and third would share one spot on the rod.
    EXPECT_EQ(FindRodFault({2, 1, 1}, 3), M_OCL_ERROR_5304);
    EXPECT_EQ(FindRodFault({2, 0.7, 0.3}, 3), std::nullopt);
}

TEST(AveragingTest, AsksOnlyWhenMeasurementsDiffer)
{
    struct CaseT {
        int m_iMode;
        bool m_bWanted;
        int m_iMeasurements, m_iInMean;
        int m_iText;
        bool m_bEdit;
    };
    // Two measurements and three lead to different texts, and so does whether averaging is wanted.
    // No text is expected in mode 2, or when just one of three unwanted measurements is in the
    // mean.
    for (const CaseT& c :
         {CaseT{1, true, 2, 2, 4894, true}, CaseT{1, false, 2, 2, 4950, false}, CaseT{1, true, 3, 3, 4949, true},
          CaseT{1, false, 3, 3, 4893, false}, CaseT{1, false, 3, 1, 0, false}, CaseT{0, true, 3, 3, 4949, true},
          CaseT{3, false, 2, 2, 4950, false}, CaseT{2, true, 2, 2, 0, false}}) {
        const SurveyPointAveraging averaging = CheckAveraging(c.m_iMode, c.m_bWanted, c.m_iMeasurements, c.m_iInMean);
        EXPECT_EQ(averaging.m_iText, c.m_iText) << c.m_iMode << " " << c.m_iMeasurements;
        EXPECT_EQ(averaging.m_bEdit, c.m_bEdit) << c.m_iMode << " " << c.m_iMeasurements;
    }
}

}  // namespace
}  // namespace OCL
