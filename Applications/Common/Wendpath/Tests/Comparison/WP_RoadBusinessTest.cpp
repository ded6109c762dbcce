/*
 * Tests RoadBusinessC by projecting points with known answers onto road layers and reading the
 * results from the SetoutModelC it returns. The fixture activates a road job and builds the sample
 * road in it; most tests then configure a RoadBusinessC, load a layer and call
 * CalculateProjection, in that order. Expected values come from plain geometry in GetPlace, from
 * the centreline or from roads built in the test. Vertical projection is judged by
 * MVI_ActVosPntLay, perpendicular projection by MVI_ActSosPnt.
 */
#include "WP_RoadBusiness.h"

#include "GMAT_Constants.h"
#include "ODM_DbFeature.h"
#include "ODM_DbLayerLink.h"
#include "RCL_LinePoint.h"
#include "RCL_SampleDesign.h"
#include "RCL_Stringline.h"
#include "RCL_TestDesign.h"
#include "TST_Job.h"
#include "WP_SetoutModel.h"

#include <cmath>

namespace WP {
namespace {

/// The sample road's first 300 m: straight at a bearing of 40°, rising by 2.5 % from 420 m at chainage 1000, and
/// falling by 2.5 % to both sides.
class RoadBusinessTest : public TST::JobTestC {
protected:
    RoadBusinessTest()
    {
        // The job must be active before the sample road can be created in it. EXPECT is used
        // because the ASSERT macros return from the function, which a constructor doesn't allow.
        EXPECT_TRUE(Activate("Site", ABL::AppSystemInfoC::JM_RoadJob));
        m_uSurface = RCL::CreateSampleRoad(GetRoadJob()).GetUniqueId();
    }

    static ODM::DbDatabaseC* GetRoadJob() { return GetJob(ABL::AppSystemInfoC::JM_RoadJob); }

    static unsigned FindLayer(const StringC& name)
    {
        for (auto i = ODM::DbLayerExtentC(GetRoadJob()).Query(); !i.IsAtEnd(); i.Next()) {
            if (i.Get()->GetName() == name) {
                return i.Get().GetUniqueId();
            }
        }
        // 0 stands for no layer of that name.
        return 0;
    }

    /// The first line is the centreline.
    static unsigned CreateLayer(const std::vector<GMP::RefCountPtrC<GMP::PolycurveC>>& lines)
    {
        const auto layer = ODM::DbFeatureC::Create(GetRoadJob(), "Layer", {});
        for (const auto& line : lines) {
            auto link = ODM::DbLayerLinkC::Create(layer, ODM::DbFeatureC::Create(GetRoadJob(), "Line", line));
            // Found by comparing with the first entry, so a list that repeated its first line
            // would flag both links. Other lines may be repeated freely.
            if (line == lines.front()) {
                link.SetFlags(ODM::DbLayerLinkC::LLF_Centreline);
            }
        }
        return layer.GetUniqueId();
    }

    /// @param above the road's surface
    static GMP::Point3DC GetPlace(double distance, double offset, double above)
    {
        // The bearing counts clockwise from north, so a positive offset lies to the right. At
        // distance 100 and offset 2 the surface is at 420 + 0.025 · 98 = 422.45 m. This holds for
        // the straight part only; tests further along need the centreline.
        const double bearing = 40.0 * GMAT::PI / 180.0;
        return {600000.0 + distance * std::sin(bearing) + offset * std::cos(bearing),
                5200000.0 + distance * std::cos(bearing) - offset * std::sin(bearing),
                420.0 + 0.025 * (distance - std::abs(offset)) + above};
    }

    static void Configure(RoadBusinessC& road, RoadBusinessConfig::ProjectionTypeT projection)
    {
        // Starts from a default configuration each time, so a second call also resets whatever
        // isn't set here.
        RoadBusinessConfig config;
        config.Road.WorkingCorridor = 50.0;
        config.Road.ProjectionType = projection;
        EXPECT_TRUE(road.SetConfig(config));
    }

    unsigned m_uSurface = 0;
};

constexpr auto MODE = ABL::AppSystemInfoC::JM_RoadJob;

TEST_F(RoadBusinessTest, KeepsItsSettings)
{
    RoadBusinessC road;
    Configure(road, RoadBusinessConfig::PT_Perpendicular);
    EXPECT_EQ(road.GetConfig().Road.WorkingCorridor, 50.0);
    EXPECT_EQ(road.GetConfig().Road.ProjectionType, RoadBusinessConfig::PT_Perpendicular);
    // A value-initialised enum is zero, and the configuration has to report it as vertical
    // projection.
    Configure(road, RoadBusinessConfig::ProjectionTypeT());
    EXPECT_EQ(road.GetConfig().Road.ProjectionType, RoadBusinessConfig::PT_Vertical) << "nothing chosen";
}

TEST_F(RoadBusinessTest, ComparesWithTheSurfaceAboveOrBelow)
{
    RoadBusinessC road;
    Configure(road, RoadBusinessConfig::PT_Vertical);
    ASSERT_FALSE(road.LoadLayer(m_uSurface, MODE).IsNull());
    for (const double offset : {-4.0, -2.0, 2.0, 4.0, 6.0}) {
        for (const double above : {0.1, -0.2}) {
            SCOPED_TRACE(testing::Message() << offset << " " << above);
            const GMP::Point3DC point = GetPlace(100.0, offset, above);
            const SetoutModelC* values = road.CalculateProjection(point);
            ASSERT_NE(values, nullptr);
            // The sample road begins at chainage 1000, so distance 100 is chainage 1100.
            EXPECT_NEAR(values->GetChainage(MVI_ActSta).GetDbl(), 1100.0, 1e-4);
            EXPECT_NEAR(values->GetDouble(MVI_ActHosPntCtl).GetDbl(), offset, 1e-4);
            EXPECT_NEAR(values->GetDouble(MVI_ActVosPntLay).GetDbl(), above, 1e-4);
            // A vertical projection leaves the plan position alone, hence the much tighter
            // tolerance than for the height.
            EXPECT_NEAR(values->GetDouble(MVI_DesEst).GetDbl(), point.GetX(), 1e-9);
            EXPECT_NEAR(values->GetDouble(MVI_DesNor).GetDbl(), point.GetY(), 1e-9);
            EXPECT_NEAR(values->GetDouble(MVI_DesHgt).GetDbl(), point.GetZ() - above, 1e-4);
        }
    }
}

TEST_F(RoadBusinessTest, ComparesAtRightAnglesToTheSurface)
{
    RoadBusinessC road;
    Configure(road, RoadBusinessConfig::PT_Perpendicular);
    ASSERT_FALSE(road.LoadLayer(m_uSurface, MODE).IsNull());
    // Only the cross fall enters. The road also rises lengthwise by 2.5 %, but the measure is
    // taken within the cross section, so the foot stays at distance 100.
    const double slope = std::atan(0.025);
    for (const double offset : {-2.0, 2.0, 6.0}) {
        for (const double above : {0.1, -0.2}) {
            SCOPED_TRACE(testing::Message() << offset << " " << above);
            const SetoutModelC* values = road.CalculateProjection(GetPlace(100.0, offset, above));
            ASSERT_NE(values, nullptr);
            // For 0.1 m above, the distance at right angles is 0.09997 m, a little less than the
            // vertical one.
            EXPECT_NEAR(values->GetDouble(MVI_ActSosPnt).GetDbl(), above * std::cos(slope), 1e-4);
            // The surface falls outwards, so the foot of a point above it lies nearer to the centreline.
            const double way = above * std::sin(slope) * std::cos(slope);
            // At offset 2, a point 0.1 m above has its foot at 1.9975; one 0.2 m below has it
            // further out, at 2.005. On the left the signs turn round.
            const double footOffset = offset < 0.0 ? offset + way : offset - way;
            const GMP::Point3DC foot = GetPlace(100.0, footOffset, 0.0);
            EXPECT_NEAR(values->GetDouble(MVI_DesEst).GetDbl(), foot.GetX(), 1e-4);
            EXPECT_NEAR(values->GetDouble(MVI_DesNor).GetDbl(), foot.GetY(), 1e-4);
            EXPECT_NEAR(values->GetDouble(MVI_DesHgt).GetDbl(), foot.GetZ(), 1e-4);
        }
    }
}

TEST_F(RoadBusinessTest, TakesTheRidgeAsNearestPlace)
{
    RoadBusinessC road;
    Configure(road, RoadBusinessConfig::PT_Perpendicular);
    ASSERT_FALSE(road.LoadLayer(m_uSurface, MODE).IsNull());
    // From 1 m above, the foot on the right-hand face would lie about 0.025 m further left, at
    // -0.015 and so beyond the ridge; the foot on the left-hand face would lie at 0.035, beyond it
    // on the other side. Neither face has a foot of its own, which leaves the ridge.
    const SetoutModelC* values = road.CalculateProjection(GetPlace(100.0, 0.01, 1.0));
    const GMP::Point3DC ridge = GetPlace(100.0, 0.0, 0.0);
    EXPECT_NEAR(values->GetDouble(MVI_DesEst).GetDbl(), ridge.GetX(), 1e-4);
    EXPECT_NEAR(values->GetDouble(MVI_DesNor).GetDbl(), ridge.GetY(), 1e-4);
    EXPECT_NEAR(values->GetDouble(MVI_DesHgt).GetDbl(), ridge.GetZ(), 1e-4);
    // The point is 0.01 m off the ridge and 0.99975 m above it, so the true distance is 0.9998 m,
    // which the wider tolerance allows for.
    EXPECT_NEAR(values->GetDouble(MVI_ActSosPnt).GetDbl(), 1.0, 1e-3);
}

TEST_F(RoadBusinessTest, FollowsCurvesAndCountsChainagesTwice)
{
    struct CaseT {
        double m_dDistance, m_dOffset, m_dHeight, m_dChainage;
    };
    // In a curve to the right with 5 % cross fall on a summit, and behind the place where 50 m of chainages begin anew.
    const CaseT cases[] = {
        {480.0, 3.0, 431.2 - 0.15, 1480.0}, {480.0, -3.0, 431.2 + 0.15, 1480.0}, {1500.0, 2.0, 411.85 - 0.05, 2450.0}};
    RoadBusinessC road;
    Configure(road, RoadBusinessConfig::PT_Vertical);
    const auto layer = road.LoadLayer(m_uSurface, MODE);
    ASSERT_FALSE(layer.IsNull());
    for (const CaseT& c : cases) {
        SCOPED_TRACE(testing::Message() << c.m_dDistance << " " << c.m_dOffset);
        // GetPlace knows only the straight part, so the plan position comes from the centreline;
        // the height is the one given in the case plus 0.1 m.
        const GMP::Point3DC place = layer->GetCentreline()->ComputePoint(c.m_dDistance, c.m_dOffset)->GetPoint();
        const SetoutModelC* values = road.CalculateProjection({place.GetX(), place.GetY(), c.m_dHeight + 0.1});
        EXPECT_NEAR(values->GetChainage(MVI_ActSta).GetDbl(), c.m_dChainage, 1e-4);
        EXPECT_NEAR(values->GetDouble(MVI_ActHosPntCtl).GetDbl(), c.m_dOffset, 1e-4);
        EXPECT_NEAR(values->GetDouble(MVI_ActVosPntLay).GetDbl(), 0.1, 1e-3);
    }
}

TEST_F(RoadBusinessTest, RoadsThatComeByAgainBuiltAsDesigned)
{
    for (const RCL::BuiltRoadT& built : RCL::MakeRoadsThatComeByAgain()) {
        SCOPED_TRACE(built.m_szName);
        // One layer serves both projections, while each projection gets a RoadBusinessC of its
        // own, so nothing carries over between them.
        const unsigned layer = CreateLayer(built.m_lines);
        for (const auto projection : {RoadBusinessConfig::PT_Vertical, RoadBusinessConfig::PT_Perpendicular}) {
            RoadBusinessC road;
            Configure(road, projection);
            ASSERT_FALSE(road.LoadLayer(layer, MODE).IsNull());
            const int item = projection == RoadBusinessConfig::PT_Vertical ? MVI_ActVosPntLay : MVI_ActSosPnt;
            // The places lie on the built surface, so the deviation must be zero. That alone could
            // also hold on another stretch of the road that passes close by, so the offset is
            // compared as well.
            for (const auto& place : built.GetPlaces(7.0)) {
                const SetoutModelC* values = road.CalculateProjection(place.m_point);
                // ASSERT ends the whole test at the first wrong place, so later roads aren't tried
                // then.
                ASSERT_NEAR(values->GetDouble(item).GetDbl(), 0.0, 1e-4)
                    << "at " << place.m_dDistance << ", offset " << place.m_dOffset;
                ASSERT_NEAR(values->GetDouble(MVI_ActHosPntCtl).GetDbl(), place.m_dOffset, 1e-4);
            }
        }
    }
}

TEST_F(RoadBusinessTest, LinesThatAreMissingOrThereTwice)
{
    // Parts that don't touch leave a gap in the line, which is how the interrupted left line is
    // made.
    const auto makeLine = [](std::initializer_list<GMP::LineC> parts) {
        GMP::RefCountPtrC<GMP::PolycurveC> line(new GMP::Polyline3DC);
        for (const GMP::LineC& part : parts) {
            line->AddSegment(part);
        }
        return line;
    };
    // Crowned; the left line has a gap from 40 to 60 m, the right one is there twice.
    const auto right = makeLine({GMP::LineC({4, 0, 9.9}, {4, 100, 9.9})});
    // The centreline comes first, since CreateLayer flags the first line. The same right line
    // linked twice encloses a strip of no width, which must not spoil the results on that side.
    const unsigned layer = CreateLayer(
        {makeLine({GMP::LineC({0, 0, 10}, {0, 100, 10})}),
         makeLine({GMP::LineC({-4, 0, 9.9}, {-4, 40, 9.9}), GMP::LineC({-4, 60, 9.9}, {-4, 100, 9.9})}), right, right});
    for (const auto projection : {RoadBusinessConfig::PT_Vertical, RoadBusinessConfig::PT_Perpendicular}) {
        RoadBusinessC road;
        Configure(road, projection);
        ASSERT_FALSE(road.LoadLayer(layer, MODE).IsNull());
        const int item = projection == RoadBusinessConfig::PT_Vertical ? MVI_ActVosPntLay : MVI_ActSosPnt;
        // 30 m lies where all lines exist, 50 m in the middle of the gap.
        for (const double north : {30.0, 50.0}) {
            for (const double offset : {-6.0, -2.0, 0.0, 2.0, 4.0, 8.0}) {
                SCOPED_TRACE(testing::Message() << north << " " << offset);
                // The side lines are 0.1 m lower at 4 m, a fall of 2.5 %, so these points lie on
                // the surface. Offsets -6 and 8 are beyond the outer lines and check that the
                // faces go on outwards at the same slope.
                const auto deviation =
                    road.CalculateProjection({offset, north, 10 - 0.025 * std::abs(offset)})->GetDouble(item);
                // In the gap there is no left line to span a surface, so an invalid value is
                // expected and not zero. The centreline itself and the right side must still
                // answer.
                if (north == 50.0 && offset < 0.0) {
                    EXPECT_FALSE(deviation.IsValid());
                } else {
                    EXPECT_NEAR(deviation.GetDbl(), 0.0, 1e-6);
                }
            }
        }
    }
}

TEST_F(RoadBusinessTest, GivesTheCrossSection)
{
    RoadBusinessC road;
    Configure(road, RoadBusinessConfig::PT_Vertical);
    ASSERT_FALSE(road.LoadLayer(m_uSurface, MODE).IsNull());
    // Before any point has been projected the section is there but empty, so the pointer can be
    // used without a check.
    EXPECT_EQ(road.CalculateCrossSection({})->GetSegmentCount(), 0);
    road.CalculateProjection(GetPlace(100.0, 2.0, 0.1));
    EXPECT_EQ(road.CalculateCrossSection({})->GetSegmentCount(), 4);
    // A new configuration must not throw away the section of the last projected point.
    Configure(road, RoadBusinessConfig::PT_Perpendicular);
    EXPECT_EQ(road.CalculateCrossSection({})->GetSegmentCount(), 4) << "until the next point";
}

TEST_F(RoadBusinessTest, SeveralKeepTheirLayers)
{
    RoadBusinessC surface, base;
    Configure(surface, RoadBusinessConfig::PT_Vertical);
    Configure(base, RoadBusinessConfig::PT_Vertical);
    ASSERT_FALSE(surface.LoadLayer(m_uSurface, MODE).IsNull());
    // The base course lies 0.25 m below the surface here, so a point 0.1 m above the surface is
    // 0.35 m above the base.
    ASSERT_FALSE(base.LoadLayer(FindLayer("Base course"), MODE).IsNull());
    const GMP::Point3DC point = GetPlace(100.0, 2.0, 0.1);
    // The second round shows whether a calculation with one object has disturbed the layer or the
    // values of the other.
    for (int i = 0; i < 2; ++i) {
        EXPECT_NEAR(surface.CalculateProjection(point)->GetDouble(MVI_ActVosPntLay).GetDbl(), 0.1, 1e-4);
        EXPECT_NEAR(base.CalculateProjection(point)->GetDouble(MVI_ActVosPntLay).GetDbl(), 0.35, 1e-4);
    }
}

TEST_F(RoadBusinessTest, AnswersNothingWithoutALayer)
{
    RoadBusinessC road;
    // An unknown id gives a null layer, yet CalculateProjection still returns a model; callers
    // have to test the single values for validity, not the pointer.
    EXPECT_TRUE(road.LoadLayer(999999, MODE).IsNull());
    const SetoutModelC* values = road.CalculateProjection(GetPlace(100.0, 2.0, 0.1));
    ASSERT_NE(values, nullptr);
    EXPECT_FALSE(values->GetDouble(MVI_ActVosPntLay).IsValid());

    ASSERT_FALSE(road.LoadLayer(m_uSurface, MODE).IsNull());
    EXPECT_TRUE(road.CalculateProjection(GetPlace(100.0, 2.0, 0.1))->GetDouble(MVI_ActVosPntLay).IsValid());
    // The corridor and the layer are fine here, but the point lies 500 m before the start, so
    // there is nothing to project onto.
    EXPECT_FALSE(road.CalculateProjection(GetPlace(-500.0, 2.0, 0.1))->GetDouble(MVI_ActVosPntLay).IsValid())
        << "before the road begins";

    // Measured values of the layer before must not stay.
    EXPECT_TRUE(road.CalculateProjection(GetPlace(100.0, 2.0, 0.1))->GetDouble(MVI_ActVosPntLay).IsValid());
    const auto layer = ODM::DbFeatureC::Create(GetRoadJob(), "Lines only", {});
    // The link is made without the centreline flag that CreateLayer sets, and the layer has no
    // other line, so LoadLayer must refuse it. After that the layer loaded before may not be used
    // any more either.
    ODM::DbLayerLinkC::Create(layer, ODM::DbFeatureC::Find(GetRoadJob(), "Centreline"));
    EXPECT_TRUE(road.LoadLayer(layer.GetUniqueId(), MODE).IsNull());
    EXPECT_FALSE(road.CalculateProjection(GetPlace(100.0, 2.0, 0.1))->GetDouble(MVI_ActVosPntLay).IsValid());
}

}  // namespace
}  // namespace WP
