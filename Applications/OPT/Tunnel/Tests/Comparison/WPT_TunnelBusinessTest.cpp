/*
 * Runs the tunnel calculation as a caller would: load a lining, hand in a measured point, read
 * chainage, offsets and deviation from the model returned. The sample tunnel has plain dimensions,
 * so expected values are worked out by hand or taken from the axis of the layer. Upright and
 * leaning profiles, the portals, the widening and cases without an answer are covered. Several
 * tests repeat calls in a set order, because nothing may be left over from an earlier point, layer
 * or object.
 */
#include "WPT_TunnelBusiness.h"

#include "GMAT_Constants.h"
#include "ODM_DbFeature.h"
#include "ODM_DbLayerLink.h"
#include "RCL_LinePoint.h"
#include "RCL_SampleDesign.h"
#include "TST_Job.h"
#include "WP_RoadBusiness.h"
#include "WP_SetoutModel.h"

#include <cmath>

namespace WPT {
namespace {

using namespace WP;

constexpr auto MODE = ABL::AppSystemInfoC::JM_TunnelJob;

/// The sample tunnel: walls 3 m high under a half circle, the floor 1.2 m below the axis. Half as wide as 4.5 m up to
/// 200 m, as 6 m from 260 m on. The axis is straight for 150 m at a bearing of 110° and falls by 1.5 % from 380 m.
class TunnelBusinessTest : public TST::JobTestC {
protected:
    TunnelBusinessTest()
    {
        EXPECT_TRUE(Activate("Site", MODE));
        m_uLining = RCL::CreateSampleTunnel(GetJob(MODE)).GetUniqueId();
    }

    /// @param across to the right of the axis
    static GMP::Point3DC GetPlace(double distance, double across, double above)
    {
        // Right of the axis is a quarter turn further than the bearing, hence cos and -sin. The
        // formula follows the straight start, so it holds up to 150 m. Distance is measured in
        // plan and above is vertical.
        const double bearing = 110.0 * GMAT::PI / 180.0;
        return {601000.0 + distance * std::sin(bearing) + across * std::cos(bearing),
                5201000.0 + distance * std::cos(bearing) - across * std::sin(bearing),
                380.0 - 0.015 * distance + above};
    }

    static void Configure(TunnelBusinessC& tunnel, RoadBusinessConfig::TunnelCfg profiles)
    {
        RoadBusinessConfig config;
        config.Road.WorkingCorridor = 50.0;
        config.Tunnel.ProfileDefinition = profiles;
        EXPECT_TRUE(tunnel.SetConfig(config));
    }

    static void ExpectPoint(const GMP::Point3DC& point, const GMP::Point3DC& expected)
    {
        constexpr double tolerance = 1e-4;
        EXPECT_NEAR(point.GetX(), expected.GetX(), tolerance);
        EXPECT_NEAR(point.GetY(), expected.GetY(), tolerance);
        EXPECT_NEAR(point.GetZ(), expected.GetZ(), tolerance);
    }

    unsigned m_uLining = 0;
};

// Offsets count from the axis. The roof is a half circle of 4.5 m about a centre 1.8 m above it,
// so its top is at 6.3 m.
struct CaseT {
    double m_dAcross, m_dAbove;          ///< the point
    double m_dFootAcross, m_dFootAbove;  ///< on the lining
    double m_dDeviation;                 ///< negative inside
};

const double DIAGONAL = std::sqrt(0.5);
// The foot is the nearest place on the outline. On the diagonal the point is 4.55 m from the
// centre of the roof, 0.05 m too far. Beyond the corner at (4.5, -1.2) the foot is the corner
// itself: 0.03 and 0.04 m make 0.05 m.
const CaseT s_cases[] = {
    {4.4, 0.0, 4.5, 0.0, -0.1},
    {4.6, 0.0, 4.5, 0.0, 0.1},
    {-4.4, 1.0, -4.5, 1.0, -0.1},
    {-4.6, 1.0, -4.5, 1.0, 0.1},
    {0.0, 6.4, 0.0, 6.3, 0.1},
    {0.0, 6.1, 0.0, 6.3, -0.2},
    {4.55 * DIAGONAL, 1.8 + 4.55 * DIAGONAL, 4.5 * DIAGONAL, 1.8 + 4.5 * DIAGONAL, 0.05},
    {2.0, -1.1, 2.0, -1.2, -0.1},
    {2.0, -1.3, 2.0, -1.2, 0.1},
    {4.53, -1.24, 4.5, -1.2, 0.05},  // outside a corner
};

TEST_F(TunnelBusinessTest, ComparesWithUprightProfiles)
{
    TunnelBusinessC tunnel;
    Configure(tunnel, RoadBusinessConfig::TP_Vertical);
    ASSERT_FALSE(tunnel.LoadLayer(m_uLining, MODE).IsNull());
    for (const CaseT& c : s_cases) {
        SCOPED_TRACE(testing::Message() << c.m_dAcross << " " << c.m_dAbove);
        // 100 m is on the straight part and before the widening at 200 m, so the numbers of
        // s_cases hold as they stand.
        const SetoutModelC* values = tunnel.CalculateProjection(GetPlace(100.0, c.m_dAcross, c.m_dAbove));
        ASSERT_NE(values, nullptr);
        EXPECT_NEAR(values->GetChainage(MVI_ActSta).GetDbl(), 100.0, 1e-4);
        EXPECT_NEAR(values->GetDouble(MVI_ActHosPntCtl).GetDbl(), c.m_dAcross, 1e-4);
        EXPECT_NEAR(values->GetDouble(MVI_ActVosPntCtl).GetDbl(), c.m_dAbove, 1e-4);
        EXPECT_NEAR(values->GetDouble(MVI_ActTngCtl).GetDbl(), 110.0 * GMAT::PI / 180.0, 1e-6);
        EXPECT_NEAR(values->GetDouble(MVI_ActProfileOffset).GetDbl(), c.m_dDeviation, 1e-4);
        ExpectPoint(values->GetPt3D(MVI_ActProfilePnt), GetPlace(100.0, c.m_dFootAcross, c.m_dFootAbove));
    }
}

TEST_F(TunnelBusinessTest, ComparesWithProfilesAtRightAnglesToTheAxis)
{
    const double inclination = std::atan(-0.015);
    const auto getPlace = [&](double across, double above) {
        // A profile square to a falling axis leans forward at the top: 6.4 m up, a point of
        // chainage 100 lies at 100.096 m in plan. Its height counts from the axis at 100 m, which
        // is at 378.5 m.
        const double distance = 100.0 - above * std::sin(inclination);
        GMP::Point3DC place = GetPlace(distance, across, 0.0);
        place.SetZ(380.0 - 1.5 + above * std::cos(inclination));
        return place;
    };
    TunnelBusinessC tunnel;
    Configure(tunnel, RoadBusinessConfig::TP_Perpendicular);
    ASSERT_FALSE(tunnel.LoadLayer(m_uLining, MODE).IsNull());
    for (const CaseT& c : s_cases) {
        SCOPED_TRACE(testing::Message() << c.m_dAcross << " " << c.m_dAbove);
        const SetoutModelC* values = tunnel.CalculateProjection(getPlace(c.m_dAcross, c.m_dAbove));
        EXPECT_NEAR(values->GetChainage(MVI_ActSta).GetDbl(), 100.0, 1e-4);
        EXPECT_NEAR(values->GetDouble(MVI_ActProfileOffset).GetDbl(), c.m_dDeviation, 1e-4);
        ExpectPoint(values->GetPt3D(MVI_ActProfilePnt), getPlace(c.m_dFootAcross, c.m_dFootAbove));
    }
}

/// The axis falls: at its start the floor, at its end the roof reaches beyond it in plan.
TEST_F(TunnelBusinessTest, ComparesUpToThePortals)
{
    // At the far end the roof is higher, 1.8 + 6 = 7.8 m, so the point above it is at 7.9 m.
    // m_dInside is signed and leads into the tunnel from either portal.
    struct PortalT {
        double m_dChainage, m_dInside;
        double m_dAcross, m_dAbove;  ///< the point, 0.1 m above the lining
        double m_dDeviation;
    };
    const double inclination = std::atan(-0.015);
    TunnelBusinessC tunnel;
    Configure(tunnel, RoadBusinessConfig::TP_Perpendicular);
    const auto layer = tunnel.LoadLayer(m_uLining, MODE);
    ASSERT_FALSE(layer.IsNull());
    for (const PortalT& portal : {PortalT{0.0, 0.001, 2.0, -1.1, -0.1},
                                  {0.0, 0.001, 0.0, 6.4, 0.1},
                                  {500.0, -0.001, 2.0, -1.1, -0.1},
                                  {500.0, -0.001, 0.0, 7.9, 0.1}}) {
        SCOPED_TRACE(testing::Message() << portal.m_dChainage << " " << portal.m_dAbove);
        const auto getPlace = [&](double chainage, double above) {
            // Height and plan position come from two places on the axis: the height from where the
            // leaning profile stands, the plan from below the point. 7.9 m up at 499.999 that is
            // about 500.117, past the end of the axis.
            const auto axis = layer->GetCentreline()->ComputePoint(chainage);
            const auto under =
                layer->GetCentreline()->ComputePoint(chainage - above * std::sin(inclination), portal.m_dAcross);
            return GMP::Point3DC(under->GetPoint().GetX(), under->GetPoint().GetY(),
                                 axis->GetPoint().GetZ() + above * std::cos(inclination));
        };
        // A millimetre inside gives full results and a millimetre outside, further down, gives
        // none. The chainage decides, not whether the point lies over the axis in plan.
        const double inside = portal.m_dChainage + portal.m_dInside;
        const SetoutModelC* values = tunnel.CalculateProjection(getPlace(inside, portal.m_dAbove));
        EXPECT_NEAR(values->GetChainage(MVI_ActSta).GetDbl(), inside, 1e-4);
        EXPECT_NEAR(values->GetDouble(MVI_ActHosPntCtl).GetDbl(), portal.m_dAcross, 1e-4);
        EXPECT_NEAR(values->GetDouble(MVI_ActProfileOffset).GetDbl(), portal.m_dDeviation, 1e-4);
        ExpectPoint(values->GetPt3D(MVI_ActProfilePnt), getPlace(inside, portal.m_dAbove - 0.1));
        // Exactly at the portal the outline is still complete: two walls, roof and floor.
        const auto outline = tunnel.CalculateCrossSection(portal.m_dChainage);
        ASSERT_FALSE(outline.IsNull());
        EXPECT_EQ(outline->GetSegmentCount(), 4U);

        const double outside = portal.m_dChainage - portal.m_dInside;
        values = tunnel.CalculateProjection(getPlace(outside, portal.m_dAbove));
        EXPECT_FALSE(values->GetChainage(MVI_ActSta).IsValid());
        EXPECT_FALSE(values->GetDouble(MVI_ActProfileOffset).IsValid());
    }
}

TEST_F(TunnelBusinessTest, FollowsTheWideningInTheCurve)
{
    TunnelBusinessC tunnel;
    Configure(tunnel, RoadBusinessConfig::TP_Vertical);
    const auto layer = tunnel.LoadLayer(m_uLining, MODE);
    ASSERT_FALSE(layer.IsNull());
    struct WidthT {
        double m_dDistance, m_dHalfWidth;
    };
    // Between 200 and 260 m the half width grows evenly from 4.5 to 6: 4.5 + 0.5 * 1.5 = 5.25 at
    // 230 m, 5.625 at 245 m. The last two places go back along the tunnel, so a profile kept from
    // further on would show.
    for (const WidthT& width : {WidthT{10.0, 4.5},
                                {200.0, 4.5},
                                {230.0, 5.25},
                                {245.0, 5.625},
                                {260.0, 6.0},
                                {499.0, 6.0},
                                {230.0, 5.25},
                                {10.0, 4.5}}) {
        SCOPED_TRACE(width.m_dDistance);
        const auto getPlace = [&](double across, double above) {
            // Taken from the axis itself, as GetPlace knows no curve.
            const auto place = layer->GetCentreline()->ComputePoint(width.m_dDistance, across, above)->GetPoint();
            return place;
        };
        const SetoutModelC* values = tunnel.CalculateProjection(getPlace(-width.m_dHalfWidth - 0.1, 0.5));
        EXPECT_NEAR(values->GetDouble(MVI_ActProfileOffset).GetDbl(), 0.1, 1e-4);
        ExpectPoint(values->GetPt3D(MVI_ActProfilePnt), getPlace(-width.m_dHalfWidth, 0.5));
        // The radius of the roof grows with the half width, so its top is at 1.8 + 5.25 = 7.05 m
        // at 230 m.
        values = tunnel.CalculateProjection(getPlace(0.0, 1.8 + width.m_dHalfWidth - 0.1));
        EXPECT_NEAR(values->GetDouble(MVI_ActProfileOffset).GetDbl(), -0.1, 1e-4);
    }
}

TEST_F(TunnelBusinessTest, GivesTheProfileInTheJob)
{
    TunnelBusinessC tunnel;
    Configure(tunnel, RoadBusinessConfig::TP_Vertical);
    ASSERT_FALSE(tunnel.LoadLayer(m_uLining, MODE).IsNull());
    EXPECT_TRUE(tunnel.CalculateCrossSection({}).IsNull());
    tunnel.CalculateProjection(GetPlace(100.0, 1.0, 0.0));
    const auto profile = tunnel.CalculateCrossSection(100.0);
    ASSERT_FALSE(profile.IsNull());
    ASSERT_EQ(profile->GetSegmentCount(), 4U);
    // The outline starts at the left end of the floor, so segment 0 is the left wall and segment 1
    // the roof.
    ExpectPoint(*profile->GetFromPoint(), GetPlace(100.0, -4.5, -1.2));
    GMP::RefCountPtrC<GMP::SegmentC> roof;
    profile->GetSegment(1, roof);
    ExpectPoint(*roof->GetFromPoint(), GetPlace(100.0, -4.5, 1.8));
    ExpectPoint(*roof->GetToPoint(), GetPlace(100.0, 4.5, 1.8));
    // A straight line between the same two ends would need only one chord, so this tells that the
    // curve is kept.
    EXPECT_GT(roof->GetChordCount(), 30);
}

TEST_F(TunnelBusinessTest, AnswersNothingWithoutADesign)
{
    TunnelBusinessC tunnel;
    EXPECT_TRUE(tunnel.LoadLayer(999999, MODE).IsNull());
    // The model is handed out even while no layer is loaded; only its values are invalid.
    EXPECT_FALSE(tunnel.CalculateProjection(GetPlace(100.0, 4.4, 0.0))->GetDouble(MVI_ActProfileOffset).IsValid());

    ASSERT_FALSE(tunnel.LoadLayer(m_uLining, MODE).IsNull());
    const auto getDeviation = [&](double distance) {
        return tunnel.CalculateProjection(GetPlace(distance, 4.4, 0.0))->GetDouble(MVI_ActProfileOffset);
    };
    // Valid, invalid and valid again, in this order: a failed point must neither show the
    // deviation of the one before nor block the next.
    EXPECT_TRUE(getDeviation(100.0).IsValid());
    EXPECT_FALSE(getDeviation(-20.0).IsValid()) << "before the tunnel begins";
    EXPECT_TRUE(getDeviation(100.0).IsValid()) << "after a point that has no profile";
}

TEST_F(TunnelBusinessTest, KeepsNothingFromTheTunnelBefore)
{
    ODM::DbDatabaseC* job = GetJob(MODE);
    const auto axisOnly = ODM::DbFeatureC::Create(job, "Pilot tunnel", {});
    const auto noAxis = ODM::DbFeatureC::Create(job, "Cavern", {});
    const auto axis = ODM::DbFeatureC::Find(job, "Tunnel axis");
    // The centreline flag makes a linked line the axis. With it but without outlines a layer loads
    // and gives chainages only; linked without the flag, the second layer cannot be loaded.
    ODM::DbLayerLinkC::Create(axisOnly, axis).SetFlags(ODM::DbLayerLinkC::LLF_Centreline);
    ODM::DbLayerLinkC::Create(noAxis, axis);

    TunnelBusinessC tunnel;
    ASSERT_FALSE(tunnel.LoadLayer(m_uLining, MODE).IsNull());
    // Later calls write into the same model, so this reference shows the latest result.
    const SetoutModelC& values = *tunnel.CalculateProjection(GetPlace(100.0, 4.4, 0.0));
    EXPECT_TRUE(values.GetDouble(MVI_ActProfileOffset).IsValid());
    ASSERT_FALSE(tunnel.LoadLayer(axisOnly.GetUniqueId(), MODE).IsNull());
    tunnel.CalculateProjection(GetPlace(50.0, 4.4, 0.0));
    EXPECT_NEAR(values.GetChainage(MVI_ActSta).GetDbl(), 50.0, 1e-4);
    EXPECT_FALSE(values.GetDouble(MVI_ActProfileOffset).IsValid());
    EXPECT_TRUE(values.GetPt3D(MVI_ActProfilePnt).IsEmpty());
    EXPECT_TRUE(tunnel.LoadLayer(noAxis.GetUniqueId(), MODE).IsNull());
    // The failed load must also have let go of the layer before, or chainage 50 would come back.
    tunnel.CalculateProjection(GetPlace(50.0, 4.4, 0.0));
    EXPECT_FALSE(values.GetChainage(MVI_ActSta).IsValid());

    TunnelBusinessC other;
    ASSERT_FALSE(other.LoadLayer(m_uLining, MODE).IsNull());
    for (int i = 0; i < 2; ++i) {
        // values came from tunnel, yet it must show what other has just calculated, so the test
        // expects both to answer through one model. In between, tunnel overwrites it with the
        // results of no design.
        other.CalculateProjection(GetPlace(100.0, 4.4, 0.0));
        EXPECT_TRUE(values.GetDouble(MVI_ActProfileOffset).IsValid()) << "beside one that has no design";
        tunnel.CalculateProjection(GetPlace(100.0, 4.4, 0.0));
    }
}

TEST_F(TunnelBusinessTest, LivesBesideAnotherTunnelAndARoad)
{
    EXPECT_TRUE(Activate("Site", ABL::AppSystemInfoC::JM_RoadJob));
    const unsigned surface = RCL::CreateSampleRoad(GetJob(ABL::AppSystemInfoC::JM_RoadJob)).GetUniqueId();
    // On the heap, so that it can be destroyed while the others go on.
    auto upright = std::make_unique<TunnelBusinessC>();
    Configure(*upright, RoadBusinessConfig::TP_Vertical);
    ASSERT_FALSE(upright->LoadLayer(m_uLining, MODE).IsNull());
    RoadBusinessC road;
    ASSERT_FALSE(road.LoadLayer(surface, ABL::AppSystemInfoC::JM_RoadJob).IsNull());
    TunnelBusinessC tilted;
    Configure(tilted, RoadBusinessConfig::TP_Perpendicular);
    ASSERT_FALSE(tilted.LoadLayer(m_uLining, MODE).IsNull());

    // This point tells the two settings apart: upright profiles give chainage 100, leaning ones
    // 100 - 6.4 * 0.015 = 99.904. In the second round each object answers again after the others
    // have worked.
    const GMP::Point3DC point = GetPlace(100.0, 0.0, 6.4);
    for (int i = 0; i < 2; ++i) {
        EXPECT_NEAR(upright->CalculateProjection(point)->GetChainage(MVI_ActSta).GetDbl(), 100.0, 1e-4);
        EXPECT_TRUE(road.CalculateProjection({600064.0, 5200077.0, 422.0})->GetDouble(MVI_ActVosPntLay).IsValid());
        EXPECT_NEAR(tilted.CalculateProjection(point)->GetChainage(MVI_ActSta).GetDbl(), 100.0 - 0.096, 1e-3);
    }
    // Whatever the objects share must outlive the first of them.
    upright.reset();
    EXPECT_TRUE(tilted.CalculateProjection(point)->GetDouble(MVI_ActProfileOffset).IsValid());
}

}  // namespace
}  // namespace WPT
