/*
 * Tests how a point is located on a reference line and how the result is written as a short text.
 * Locate gives the chainage, the signed offset, the foot on the line and whether the point lies
 * before, on or behind the line; CalcLineResults turns this into values that may be missing, and
 * CreateAnnotation1 prints those that are there. Offsets are positive to the right of the line.
 * Points outside the line and lines without heights are the edge cases.
 */
#include "DCW_ReferenceLine.h"

#include "DCW_Survey.h"
#include "GMP_CircularArc.h"
#include "GMP_Polycurve.h"
#include "TST_Job.h"
#include "UTL_UtilitySettings.h"

#include <cmath>
#include <numbers>

namespace DCW {
namespace {

using PlaceT = ReferenceLineC::PlaceT;

class ReferenceLineTestC : public TST::JobTestC {
protected:
    /// 80 m east, falling by 0.2 m, and a quarter turn to the left with 25 m radius, falling by 0.1 m.
    static ODM::DbFeatureRefC StoreLine(bool withHeights)
    {
        const auto at = [withHeights](double x, double y, double z) {
            return GMP::Point3DC(x, y, withHeights ? z : GMP::UNDEFINED);
        };
        GMP::RefCountPtrC<GMP::Polyline3DC> line(new GMP::Polyline3DC);
        line->AddSegment(GMP::LineC(at(960, 978, 98.6), at(1040, 978, 98.4)));
        GMP::CircularArcC arc;
        // The centre is (1040, 1003), so the arc goes on from the straight without a corner and
        // ends heading north.
        arc.Create(at(1040, 978, 98.4), at(1065, 1003, 98.3), 25.0, false);
        line->AddSegment(arc);
        return ODM::DbFeatureC::Create(GetJob(), L"Pipeline", line);
    }
};

TEST_F(ReferenceLineTestC, TellsWhereAPointLies)
{
    constexpr double pi = std::numbers::pi;
    const double half = std::sqrt(0.5);
    const ReferenceLineC line(StoreLine(true), 1000.0);
    // Half way round the turn is 25 * pi / 4 = 19.635 m of arc, hence chainage 1099.635 after the
    // 80 m of the straight, and the height 98.4 - 0.05 = 98.35. Outside the ends the line is
    // extended: 5 m before the start gives 995.
    const struct {
        const char* m_szName;
        GMP::Point3DC m_point;
        double m_dChainage, m_dOffset, m_dHeight;
        int m_iWhere;
    } cases[] = {
        {"on the line", {960, 978, 98}, 1000.0, 0.0, 98.6, PlaceT::On},
        {"1 m left of the straight", {1000, 979, 98}, 1040.0, -1.0, 98.5, PlaceT::On},
        {"outside the turn, half way",
         {1040 + 26 * half, 1003 - 26 * half, 98},
         1080.0 + 25 * pi / 4,
         1.0,
         98.35,
         PlaceT::On},
        {"before the start", {955, 977, 98}, 995.0, 1.0, GMP::UNDEFINED, PlaceT::Before},
        {"beyond the end", {1065, 1010, 98}, 1080.0 + 25 * pi / 2 + 7.0, 0.0, GMP::UNDEFINED, PlaceT::Behind},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.m_szName);
        const auto place = line.Locate(c.m_point);
        ASSERT_TRUE(place);
        EXPECT_NEAR(place->m_dChainage, c.m_dChainage, 1e-6);
        EXPECT_NEAR(place->m_dOffset, c.m_dOffset, 1e-6);
        EXPECT_EQ(place->m_eWhere, c.m_iWhere);
        // An undefined height equals nothing, itself included, so it can't be compared.
        if (!GMP::IsNAN(c.m_dHeight)) {
            EXPECT_NEAR(place->m_foot.GetZ(), c.m_dHeight, 1e-6);
        }
    }
    EXPECT_NEAR(line.GetStartHeight(), 98.6, 1e-9);
}

/// 100 m east and, round a corner, 50 m south: that leg has a foot, too, for points a little before the start.
TEST_F(ReferenceLineTestC, APointBeforeTheStartStaysThereWhenTheLineBendsBack)
{
    const GMP::RefCountPtrC<GMP::Polyline2DC> corner(new GMP::Polyline2DC);
    corner->AddSegment(GMP::LineC({0, 0, 0}, {100, 0, 0}));
    corner->AddSegment(GMP::LineC({100, 0, 0}, {100, -50, 0}));
    const ReferenceLineC line(ODM::DbFeatureC::Create(GetJob(), L"Corner", corner), 0.0);
    // The second leg has its foot for this point at (100, -0.1), more than 100 m away. That foot
    // lies within its leg, but the nearer start has to win.
    const auto before = line.Locate({-0.5, -0.1, 0});
    ASSERT_TRUE(before);
    EXPECT_NEAR(before->m_dChainage, -0.5, 1e-6);
    EXPECT_NEAR(before->m_dOffset, 0.1, 1e-6);
    EXPECT_EQ(before->m_eWhere, PlaceT::Before);
    // The foot is (100, -20): 100 m of the first leg and 20 m of the second.
    EXPECT_NEAR(line.Locate({97, -20, 0})->m_dChainage, 120.0, 1e-6);
}

/// No height is not the height 0.
TEST_F(ReferenceLineTestC, ALineWithoutHeightsHasNoDesignHeight)
{
    const ReferenceLineC line(StoreLine(false), 0.0);
    const auto place = line.Locate({1000, 979, 98});
    ASSERT_TRUE(place);
    const LineResultsT results = CalcLineResults(*place, 98.0, place->m_foot.GetZ());
    EXPECT_NEAR(results.m_chainage.value(), 40.0, 1e-6);
    // The undefined height of the foot has to become an empty value; a 0 would give a height
    // difference of 98 m.
    EXPECT_FALSE(results.m_designHeight);
    EXPECT_FALSE(results.m_heightDifference);
    EXPECT_TRUE(GMP::IsNAN(line.GetStartHeight()));
    EXPECT_TRUE(ReferenceLineC(ODM::DbFeatureRefC(), 0.0).IsEmpty());
}

TEST(PipelineAnnotation, TellsOnlyWhatIsKnown)
{
    // The values are chainage, offset, design height and height difference. The signs become
    // letters, R or L and F or C, and the design height isn't printed.
    const struct {
        LineResultsT m_results;
        const char* m_szText;
    } cases[] = {
        {{}, ""},
        {{12.5, 0.123, 98.5, 0.05}, "STA0+012.50 R0.12 F0.05"},
        {{1012.5, -0.4, {}, {}}, "STA1+012.50 L0.40"},
        {{12.5, -0.4, 98.5, -1.0}, "STA0+012.50 L0.40 C1.00"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(CreateAnnotation1(c.m_results), StringC(c.m_szText));
    }
    // 1.8796 m are 6 ft 2 in, and 0.03302 m are 1.3 in.
    constexpr int feetAndInches = 2;
    UTL::UtilitySettingsC::Get().SetDistanceUnit(feetAndInches);
    const StringC text = CreateAnnotation1({12.5, 1.8796, 98.5, 0.03302});
    // The unit is a global setting, so it goes back to metres before anything is compared.
    UTL::UtilitySettingsC::Get().SetDistanceUnit(0);
    // Starts at the first blank, which leaves the station out of the comparison.
    EXPECT_EQ(text.Mid(text.Find(L" ")), StringC(L" R6' 2.0\" F0' 1.30\""));
}

}  // namespace
}  // namespace DCW
