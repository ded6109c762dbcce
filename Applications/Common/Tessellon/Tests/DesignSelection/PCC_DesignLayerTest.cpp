/*
 * Checks roads and tunnels as references: how they are chosen, what distances, chainages and
 * offsets they give, and which sections are cut from them. The fixture puts a sample road and a
 * sample tunnel into the job and activates it for both kinds; its place functions turn distance,
 * offset and height into coordinates, from which the expected numbers follow. Two derived fixtures
 * add a comparison with the road library and a scanned lining. The model's reference, alignment
 * and clouds, the open screens and the pending messages are shared by the steps of a test, so
 * their order matters.
 */
#include "GMAT_Constants.h"
#include "GMP_CircularArc.h"
#include "GUI_Format.h"
#include "GUI_GeospatialViewCtrl.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbEllipsoid.h"
#include "ODM_DbFeature.h"
#include "ODM_DbGenericResult.h"
#include "ODM_DbJob.h"
#include "ODM_DbLayerLink.h"
#include "ODM_DbRoadSuperElevation.h"
#include "ODM_DbTransformationSet.h"
#include "PCC_Alignment.h"
#include "PCC_AlignmentDesignCtrl.h"
#include "PCC_CalculationCommand.h"
#include "PCC_CalculationController.h"
#include "PCC_Cylinder.h"
#include "PCC_DesignSettings.h"
#include "PCC_PlaneHz.h"
#include "PCC_ReferenceComposite.h"
#include "PCC_ReferenceScreenTest.h"
#include "PCC_ReferenceSelectionController.h"
#include "PCC_RoadLayer.h"
#include "PCC_SectionsBuilderCmd.h"
#include "PCC_SectionsBuilderController.h"
#include "PCC_SectionsModel.h"
#include "PCC_Surface.h"
#include "PCC_TunnelLayer.h"
#include "PCC_VectorPointCloud.h"
#include "RCL_SampleDesign.h"
#include "WPT_TunnelBusiness.h"
#include "WP_RoadBusiness.h"
#include "WP_SetoutModel.h"

#include <array>
#include <cmath>
#include <functional>
#include <memory>

namespace {

using SystemT = ABL::AppSystemInfoC;
using P = PCC::ProjectionData;

/// The job holds the sample road, which rises by 2.5 % from 420 m and falls as much to both sides, and the sample
/// tunnel. That falls by 1.5 % from 380 m; at 100 m its walls stand 4.5 m beside the axis, up to 1.8 m above it, under
/// a half circle, with the floor 1.2 m below the axis.
class DesignLayerTest : public ReferenceScreenTest {
protected:
    DesignLayerTest()
    {
        // The ids are what LoadLayer takes later. Both designs are in the job before it is
        // activated for roads and for tunnels.
        m_uRoad = RCL::CreateSampleRoad(GetJob()).GetUniqueId();
        m_uTunnel = RCL::CreateSampleTunnel(GetJob()).GetUniqueId();
        const ODM::DbDatabaseInfoC info("Site");
        for (const auto mode : {SystemT::JM_RoadJob, SystemT::JM_TunnelJob}) {
            EXPECT_TRUE(SystemT::Instance()->ActivateJob(&info, SystemT::eInternalMemory, mode));
        }
    }

    static PCC::Point GetPlace(const PCC::Point& start, double bearing, double distance, double across, double height)
    {
        // The bearing is in degrees clockwise from north, and a positive offset goes to the right.
        // With a bearing of 90 the distance adds to x and the offset lowers y, which is south of a
        // line that runs east.
        const double angle = bearing * GMAT::PI / 180.0;
        return {start.x + distance * std::sin(angle) + across * std::cos(angle),
                start.y + distance * std::cos(angle) - across * std::sin(angle), height};
    }
    static PCC::Point GetRoadPlace(double distance, double across, double above)
    {
        // The height falls with the offset on either side: at 100 m and 2 m aside the surface is
        // at 420 + 0.025 * 98 = 422.45 m.
        return GetPlace({600000.0, 5200000.0, 0.0}, 40.0, distance, across,
                        420.0 + 0.025 * (distance - std::abs(across)) + above);
    }
    static PCC::Point GetTunnelPlace(double distance, double across, double above)
    {
        // Heights count from the axis, so the offset has no part in them: 0 above at 100 m is
        // 378.5 m.
        return GetPlace({601000.0, 5201000.0, 0.0}, 110.0, distance, across, 380.0 - 0.015 * distance + above);
    }

    unsigned m_uRoad = 0;
    unsigned m_uTunnel = 0;
};

TEST_F(DesignLayerTest, AChosenRoadBecomesTheReference)
{
    Open<PCC::ReferenceSelectionController>();
    Act(R"([["Toggle", 200], ["Key", 0]])");
    Act(R"([["Toggle", 201], ["Key", 0]])");
    Act(R"([["Choose", 40, "Base course"], ["Key", 0]])");
    EXPECT_FALSE(IsOpen());
    EXPECT_EQ(m_pModel->GetReferenceSource(), PCC::RS_RoadLayer);
    EXPECT_EQ(m_pModel->GetItemWStr(PCC::AppModel::MI_ReferenceName), StringC("Base course"));
    // The base course lies 0.25 m below the surface, so a point 0.2 m below the surface is still
    // 0.05 m above the chosen layer.
    EXPECT_NEAR(Measure(GetRoadPlace(100.0, 2.0, -0.2)), 0.05, 1e-4) << "25 cm below the surface";
}

TEST_F(DesignLayerTest, AChosenTunnelBecomesTheReference)
{
    Open<PCC::ReferenceSelectionController>();
    Act(R"([["Toggle", 200], ["Key", 0]])");
    Act(R"([["Toggle", 202], ["Key", 0]])");
    Act(R"([["Key", 0]])");
    EXPECT_FALSE(IsOpen());
    EXPECT_EQ(m_pModel->GetReferenceSource(), PCC::RS_TunnelLayer);
    // Inside the lining the distance is negative: the wall is at 4.5 m and the point at 4.4 m. The
    // next point is above the crown, which is at 1.8 + 4.5 = 6.3 m, and so outside by 0.1 m.
    EXPECT_NEAR(Measure(GetTunnelPlace(100.0, 4.4, 0.0)), -0.1, 1e-4);
    EXPECT_NEAR(Measure(GetTunnelPlace(100.0, 0.0, 6.4)), 0.1, 1e-4);
}

TEST_F(DesignLayerTest, ALookAtItsJobKeepsTheChosenLayer)
{
    m_pModel->SetReferenceSource(PCC::RS_RoadLayer);
    // Key 5 goes from the list of layers to the job, and either way back must find the layer still
    // chosen. Two layers in turn rule out that a fixed entry is taken.
    for (const char* leaveJob : {R"([["Key", 0]])", R"([["Escape"]])"}) {
        SCOPED_TRACE(leaveJob);
        for (const char* layer : {"Road surface", "Base course"}) {
            Open<PCC::ReferenceSelectionController>();
            Act(R"([["Toggle", 200], ["Key", 0]])");
            Act(R"([["Toggle", 201], ["Key", 0]])");
            Act(R"([["Choose", 40, ")" + std::string(layer) + R"("], ["Key", 5]])");
            Act(leaveJob);
            Act(R"([["Key", 0]])");
            EXPECT_FALSE(IsOpen());
            EXPECT_EQ(m_pModel->GetItemWStr(PCC::AppModel::MI_ReferenceName), StringC(layer));
        }
    }
}

TEST_F(DesignLayerTest, BringsItsOwnChainages)
{
    // An alignment set earlier must give way once a tunnel is chosen, since the layer computes
    // chainages itself.
    auto* line = new PCC::Alignment;
    m_pModel->SetAlignment(line);
    Open<PCC::ReferenceSelectionController>();
    Act(R"([["Toggle", 200], ["Key", 0]])");
    Act(R"([["Toggle", 202], ["Key", 0]])");
    Act(R"([["Key", 0]])");
    EXPECT_EQ(m_pModel->GetAlignment(), nullptr);
}

TEST_F(DesignLayerTest, ChainagesAreThoseOfTheJobInUse)
{
    // A plane has no chainages of its own, so the calculation screen has to take a line from the
    // active road job.
    auto* floor = new PCC::PlaneHz;
    floor->AddPoint(GetRoadPlace(100.0, 0.0, 0.0), "");
    ASSERT_TRUE(floor->Calculate());
    m_pModel->SetReference(floor, "Floor");
    auto* cloud = new PCC::VectorPointCloud;
    cloud->AddPoint(GetRoadPlace(100.0, 2.0, 0.0));
    m_pModel->SetComparedCloud(cloud);
    const auto getPath = [this] {
        Open<PCC::CalculationController>();
        Act(R"([["Key", 0]])");
        // No alignment, or one of another kind, gives an empty path, which the first expectation
        // below rejects.
        const auto* line = dynamic_cast<const PCC::Alignment*>(m_pModel->GetAlignment());
        return line != nullptr ? line->GetJobPath() : StringC();
    };
    const StringC before = getPath();
    EXPECT_FALSE(before.IsEmpty());
    // A second pass in the same job must give the same path, so the change at the end can only
    // come from the other job.
    EXPECT_EQ(getPath(), before);

    // A copy: its line has the same number.
    MakeJob("Other");
    const ODM::DbDatabaseInfoC other("Other");
    ASSERT_TRUE(SystemT::Instance()->ActivateJob(&other, SystemT::eInternalMemory, SystemT::JM_RoadJob));
    RCL::CreateSampleRoad(SystemT::Instance()->GetJobDatabase(SystemT::JM_RoadJob));
    EXPECT_NE(getPath(), before);
}

TEST_F(DesignLayerTest, LookingIntoAnotherJobLeavesTheComparedDesignItsOwn)
{
    const auto openTunnels = [this] {
        Open<PCC::ReferenceSelectionController>();
        Act(R"([["Toggle", 200], ["Key", 0]])");
        Act(R"([["Toggle", 202], ["Key", 0]])");
    };
    // The first visit makes the tunnel of the job Site the reference.
    openTunnels();
    Act(R"([["Key", 0]])");

    MakeJob("Other");
    const ODM::DbDatabaseInfoC other("Other");
    openTunnels();
    // The job is switched while the screens are open. Leaving them all by Escape must bring back
    // the former job and leave the reference as it was.
    ASSERT_TRUE(SystemT::Instance()->ActivateJob(&other, SystemT::eInternalMemory, SystemT::JM_TunnelJob));
    while (IsOpen()) {
        Act(R"([["Escape"]])");
    }
    EXPECT_EQ(SystemT::Instance()->GetJobName(SystemT::JM_TunnelJob), StringC("Site"));
    EXPECT_EQ(m_pModel->GetReferenceSource(), PCC::RS_TunnelLayer);
}

TEST_F(DesignLayerTest, ReportsNameTheJobThatTheDesignCameFrom)
{
    PCC::RoadLayer layer;
    ASSERT_TRUE(layer.LoadLayer(m_uRoad));
    MakeJob("Other");
    const ODM::DbDatabaseInfoC info("Other");
    // The layer is asked for its job only after another one has become active, so a name read from
    // the active job would be wrong.
    ASSERT_TRUE(SystemT::Instance()->ActivateJob(&info, SystemT::eInternalMemory, SystemT::JM_RoadJob));
    EXPECT_EQ(layer.GetJobName(), StringC("Site"));
}

TEST_F(DesignLayerTest, CloudsKeepChainagesAndOffsets)
{
    PCC::TunnelLayer tunnel;
    ASSERT_TRUE(tunnel.LoadLayer(m_uTunnel));
    PCC::RoadLayer road;
    ASSERT_TRUE(road.LoadLayer(m_uRoad));
    // A point and what the cloud must give back for it. The layer is held by reference, so it has
    // to outlive the case.
    struct CaseT {
        PCC::ReferenceI& m_reference;
        PCC::Point m_point;
        double m_dChainage, m_dAcross, m_dAbove, m_dDistance;
    };
    // On the road the point is 0.1 m above a surface that has fallen by 0.025 * 2 = 0.05 m from
    // the centreline, so it is only 0.05 m above the centreline itself. 100 m along the road is
    // chainage 1100, while the tunnel counts from 0.
    for (const CaseT& c : {CaseT{tunnel, GetTunnelPlace(100.0, -4.4, 1.0), 100.0, -4.4, 1.0, -0.1},
                           {road, GetRoadPlace(100.0, 2.0, 0.1), 1100.0, 2.0, 0.05, 0.1}}) {
        PCC::VectorPointCloud cloud;
        cloud.AddPoint(c.m_point);
        P projection = c.m_reference.Project(c.m_point);
        // The index ties the projection to the cloud's only point before Compare stores the
        // values; GetProjection reads them back by the same index.
        projection.SetPointIdx(0);
        c.m_reference.Compare(&cloud, projection);
        const P stored = c.m_reference.GetProjection(cloud, 0);
        EXPECT_NEAR(stored.Chainage, c.m_dChainage, 1e-4);
        EXPECT_NEAR(stored.OffsetHz, c.m_dAcross, 1e-4);
        EXPECT_NEAR(stored.OffsetVt, c.m_dAbove, 1e-4);
        EXPECT_NEAR(stored.Distance, c.m_dDistance, 1e-4);
        // A layer gives no distance along a line, and the stored projection has to say so rather
        // than come back with a number.
        EXPECT_TRUE(PCC::IsUndefined(stored.DistAlongLine));
    }
}

TEST_F(DesignLayerTest, PointsBeforeTheDesignHaveNoDistance)
{
    PCC::TunnelLayer tunnel;
    ASSERT_TRUE(tunnel.LoadLayer(m_uTunnel));
    PCC::RoadLayer road;
    ASSERT_TRUE(road.LoadLayer(m_uRoad));
    // The valid place stands between two before the start, so a layer that has just failed must
    // still give a distance, and one that has just succeeded must not repeat it.
    for (const double distance : {-50.0, 5.0, -0.5}) {
        EXPECT_EQ(PCC::IsUndefined(tunnel.Project(GetTunnelPlace(distance, 0.0, 0.0)).Distance), distance < 0.0);
        EXPECT_EQ(PCC::IsUndefined(road.Project(GetRoadPlace(distance, 1.0, 0.0)).Distance), distance < 0.0);
    }
}

TEST_F(DesignLayerTest, SectionsKeepTheirPlaceOnTheDesign)
{
    PCC::TunnelLayer tunnel;
    ASSERT_TRUE(tunnel.LoadLayer(m_uTunnel));
    PCC::RoadLayer road;
    ASSERT_TRUE(road.LoadLayer(m_uRoad));
    // The sections are cut at 100 m, and only then are the layers moved on to 50 m. The
    // expectations below show that the sections do not follow.
    const auto inTunnel = tunnel.CreateSection(GetTunnelPlace(100.0, 0.0, 0.0), {}, 0.0);
    const auto onRoad = road.CreateSection(GetRoadPlace(100.0, 0.0, 0.0), {}, 0.0);
    tunnel.ProjectMeasured(GetTunnelPlace(50.0, 0.0, 0.0));
    road.ProjectMeasured(GetRoadPlace(50.0, 0.0, 0.0));
    const auto getStart = [](PCC::ReferenceI& section) {
        const auto line = dynamic_cast<PCC::WendpathLayerI&>(section).CalculateCrossSection();
        // Without a line the default point is returned, so the comparison fails instead of
        // dereferencing null.
        return line.IsNull() ? PCC::Point() : PCC::Point::FromGmpPoint(*line->GetFromPoint());
    };
    // A cross section starts on the left: in the tunnel at the foot of the wall, 4.5 m beside and
    // 1.2 m below the axis, on the road at the edge of the surface.
    EXPECT_TRUE(getStart(*inTunnel).IsEqual(GetTunnelPlace(100.0, -4.5, -1.2), 1e-3));
    EXPECT_TRUE(getStart(tunnel).IsEqual(GetTunnelPlace(50.0, -4.5, -1.2), 1e-3));
    EXPECT_TRUE(getStart(*onRoad).IsEqual(GetRoadPlace(100.0, -4.5, 0.0), 1e-3));
    EXPECT_TRUE(getStart(road).IsEqual(GetRoadPlace(50.0, -4.5, 0.0), 1e-3));
    // A section can be the source of another one, which then stands at its own place and not at
    // that of its parent.
    const auto further = onRoad->CreateSection(GetRoadPlace(60.0, 0.0, 0.0), {}, 0.0);
    EXPECT_TRUE(getStart(*further).IsEqual(GetRoadPlace(60.0, -4.5, 0.0), 1e-3));

    const auto beforeRoad = road.CreateSection(GetRoadPlace(-20.0, 0.0, 0.0), {}, 0.0);
    // This point does lie on the road, but projecting it must not move the section there: it was
    // cut 20 m before the start and has to stay empty.
    beforeRoad->Project(GetRoadPlace(50.0, 0.0, 0.0));
    EXPECT_TRUE(dynamic_cast<PCC::WendpathLayerI&>(*beforeRoad).CalculateCrossSection()->IsEmpty());
}

TEST_F(DesignLayerTest, ProfilesStandWhereThePointIsWhenChainagesOccurTwice)
{
    // 300 = 50: 100 lies at 100 m, where the tunnel is 9 m wide, and in the lay-by at 350 m.
    ODM::DbFeatureC::Find(GetJob(), "Tunnel axis").SetStationEquations({{500000, 3000000, 1}});
    PCC::TunnelLayer tunnel;
    ASSERT_TRUE(tunnel.LoadLayer(m_uTunnel));
    const auto axis = tunnel.GetLayer()->GetCentreline();
    // At 350 m the chainage is 50 + (350 - 300) = 100 again, so only the point itself can tell the
    // two places apart. The return to 100 m at the end shows that the place before leaves no
    // trace.
    for (const auto& [distance, halfWidth] : {std::pair(100.0, 4.5), {350.0, 6.0}, {100.0, 4.5}}) {
        const PCC::Point place = PCC::Point::FromGmpPoint(axis->ComputePoint(distance)->GetPoint());
        EXPECT_NEAR(tunnel.ProjectMeasured(place).Chainage, 100.0, 1e-6);
        // The left foot of the wall, which stands further out in the lay-by: 6 m from the axis
        // instead of 4.5 m.
        const GMP::Point3DC corner = axis->ComputePoint(distance, -halfWidth, -1.2)->GetPoint();
        const auto section = tunnel.CreateSection(place, {}, 0.0);
        // The layer goes by the point measured last, the section by the place where it was cut.
        // Here both are the same point, so both must show the same profile.
        for (PCC::WendpathLayerI* layer :
             {static_cast<PCC::WendpathLayerI*>(&tunnel), dynamic_cast<PCC::WendpathLayerI*>(section.get())}) {
            const auto line = layer->CalculateCrossSection();
            ASSERT_FALSE(line.IsNull());
            EXPECT_LT(GMP::PlanDistance(*line->GetFromPoint(), corner), 1e-3) << distance;
        }
    }
}

/// The user goes on with another layer while the sections of the old one are still on the screen.
TEST_F(DesignLayerTest, SectionsOutliveTheirDesign)
{
    std::vector<PCC::RoadLayerInfo> layers;
    PCC::LoadLayerList(SystemT::JM_RoadJob, layers);
    // Looked up by name, since the fixture keeps only the id of the road surface.
    const auto base = std::ranges::find(layers, StringC("Base course"), &PCC::RoadLayerInfo::layerName);
    ASSERT_NE(base, layers.end());
    auto old = std::make_unique<PCC::RoadLayer>();
    ASSERT_TRUE(old->LoadLayer(m_uRoad));
    const auto section = old->CreateSection(GetRoadPlace(100.0, 0.0, 0.0), {}, 0.0);
    // From here on the section has to live without the layer that it was cut from.
    old.reset();
    PCC::RoadLayer next;
    ASSERT_TRUE(next.LoadLayer(base->layerId));
    const PCC::Point measured = GetRoadPlace(100.0, 2.0, 0.1);
    EXPECT_NEAR(next.ProjectMeasured(measured).Distance, 0.35, 1e-4) << "25 cm deeper";
    // The new layer lies 0.25 m lower and gives 0.35 m for this point, while the section must go
    // on measuring from the old surface.
    EXPECT_NEAR(section->Project(measured).Distance, 0.1, 1e-4);
    const auto line = dynamic_cast<PCC::WendpathLayerI&>(*section).CalculateCrossSection();
    ASSERT_FALSE(line.IsNull());
    EXPECT_TRUE(PCC::Point::FromGmpPoint(*line->GetFromPoint()).IsEqual(GetRoadPlace(100.0, -4.5, 0.0), 1e-3));
}

TEST_F(DesignLayerTest, ALineGivesChainagesAlone)
{
    std::vector<PCC::RoadLayerInfo> layers;
    PCC::LoadLayerList(SystemT::JM_RoadJob, layers);
    EXPECT_EQ(layers.size(), 3U);
    // Emptied so that the next count is of tunnel layers alone.
    layers.clear();
    PCC::LoadLayerList(SystemT::JM_TunnelJob, layers);
    EXPECT_EQ(layers.size(), 1U);
    const auto lining = std::ranges::find(layers, m_uTunnel, &PCC::RoadLayerInfo::layerId);
    ASSERT_NE(lining, layers.end());
    EXPECT_EQ(lining->centrelineName, StringC("Tunnel axis"));
    PCC::Alignment axis;
    // Without a line an alignment gives no chainage, and loading from an id that does not exist
    // returns false rather than leaving that to be found out later.
    EXPECT_TRUE(PCC::IsUndefined(axis.Project({}).Chainage));
    EXPECT_FALSE(PCC::Alignment::LoadFromRoad(SystemT::JM_TunnelJob, axis, 999999));
    ASSERT_TRUE(PCC::Alignment::LoadFromRoad(SystemT::JM_TunnelJob, axis, lining->centrelineId));
    const P projection = axis.Project(GetTunnelPlace(100.0, 3.0, 0.0));
    EXPECT_NEAR(projection.Chainage, 100.0, 1e-4);
    EXPECT_NEAR(projection.OffsetHz, 3.0, 1e-4);
    // A line has no surface to lie above or below, so there is a chainage and an offset but no
    // distance.
    EXPECT_TRUE(PCC::IsUndefined(projection.Distance));

    // The reach counts in space and not just in plan: 30 m aside and 39 m up is sqrt(900 + 1521) =
    // 49.2 m and within it, while 41 m up makes 50.8 m and is beyond it.
    axis.SetReach(50.0);
    EXPECT_NEAR(axis.Project(GetTunnelPlace(100.0, -30.0, 39.0)).Chainage, 100.0, 1e-4);
    EXPECT_TRUE(PCC::IsUndefined(axis.Project(GetTunnelPlace(100.0, -30.0, 41.0)).Chainage));
}

/// The design is the road, the plane stands anywhere.
TEST_F(DesignLayerTest, ChainagesAreOfferedWhereTheDesignHasThem)
{
    const StringC farDesign = GUI::FormatText(PCC::AT_AppId, PCC::I_PCC_DESIGN_TOO_FAR_TOK, StringC("Road surface"));
    // Compares a single point with a plane through it and returns the chainage stored for that
    // point. Messages from before are dropped first, so that isTold sees only those of this run. A
    // choice made on the screen can affect the next run, so the calls below depend on their order.
    const auto compare = [this](const PCC::Point& place, const char* keys) {
        auto* floor = new PCC::PlaneHz;
        floor->AddPoint(place, "F");
        m_pModel->SetReference(floor, "Floor");
        auto* cloud = new PCC::VectorPointCloud;
        cloud->AddPoint(place);
        m_pModel->SetComparedCloud(cloud);
        GUI::ScreenC::Instance()->TakeMessages();
        Open<PCC::CalculationController>();
        Act(keys);
        EXPECT_FALSE(IsOpen());
        return cloud->GetScalar(P::S_Chainage, 0);
    };
    // Takes the messages away as it counts, so it can be asked only once for each comparison.
    const auto isTold = [&] {
        return std::ranges::count(GUI::ScreenC::Instance()->TakeMessages(), farDesign, &GUI::MessageT::m_strText) > 0;
    };
    const PCC::Point onRoad = GetRoadPlace(100.0, 2.0, 0.0);
    const PCC::Point farAway = GetRoadPlace(100.0, 500.0, 0.0);
    const char* const goOn = R"([["Key", 0]])";
    // The toggle turns round what the screen proposes: it ticks the design where it is not
    // proposed and unticks it where it is.
    const char* const tickOrUntick = R"([["Toggle", 38], ["Key", 0]])";

    // 500 m from the road the design is not proposed. The user did not ask for chainages, so no
    // message is due either.
    EXPECT_TRUE(PCC::IsUndefined(compare(farAway, goOn)));
    EXPECT_FALSE(isTold());
    EXPECT_NEAR(compare(onRoad, goOn), 1100.0, 1e-4) << "the floor before says nothing about this one";
    compare(farAway, tickOrUntick);
    EXPECT_TRUE(isTold()) << "who wants them learns why there are none";
    // Here the design is proposed, so the toggle takes it out, and the run after this one has to
    // respect that without another toggle.
    EXPECT_TRUE(PCC::IsUndefined(compare(onRoad, tickOrUntick)));
    EXPECT_TRUE(PCC::IsUndefined(compare(onRoad, goOn))) << "the user's choice";

    const PCC::Point beside = GetRoadPlace(100.0, 30.0, 0.0);
    // Ticks the design again at the road. That choice must not carry over to a place 30 m aside,
    // where the design is left out until it is ticked there; the chainage is then 1100 as on the
    // road.
    compare(onRoad, tickOrUntick);
    EXPECT_TRUE(PCC::IsUndefined(compare(beside, goOn)));
    EXPECT_NEAR(compare(beside, tickOrUntick), 1100.0, 1e-4);
    Open<PCC::CalculationController>();  // a look back from the results
    Act(goOn);
    EXPECT_NE(m_pModel->GetAlignment(), nullptr) << "the user's choice";
}

TEST_F(DesignLayerTest, BeforeAPointIsMeasuredTheReferenceTellsWhetherItBelongsToTheRoad)
{
    // Each of these builds another kind of reference at a given place, since the proposal has to
    // work for all four.
    const auto makeFloor = [](const PCC::Point& place) -> std::unique_ptr<PCC::ReferenceI> {
        auto floor = std::make_unique<PCC::PlaneHz>();
        floor->AddPoint(place, "F");
        return floor;
    };
    const auto makePipe = [](const PCC::Point& place) -> std::unique_ptr<PCC::ReferenceI> {
        auto pipe = std::make_unique<PCC::Cylinder>();
        pipe->AddPoint(place, "A");
        pipe->AddPoint(place.MoveAlong({0.0, 0.0, 1.0}, 3.0), "B");
        pipe->SetRadius(0.5);
        EXPECT_TRUE(pipe->Calculate());
        return pipe;
    };
    const auto makeScan = [](const PCC::Point& place) -> std::unique_ptr<PCC::ReferenceI> {
        auto scan = std::make_unique<PCC::Surface>();
        scan->AddPoint(place.x, place.y, place.z);
        scan->AddImportedPoints();
        return scan;
    };
    const auto makeBuilding = [&](const PCC::Point& place) -> std::unique_ptr<PCC::ReferenceI> {
        auto building = std::make_unique<PCC::ReferenceComposite>();
        building->AddReference(makePipe(place), place, place.MoveAlong({1.0, 1.0, 1.0}, 3.0));
        return building;
    };
    // Opens the screen and reads the tick without confirming. The screen stays open, so the caller
    // has to end it or go on with it.
    const auto isProposed = [this] {
        Open<PCC::CalculationController>();
        bool isTicked = false;
        m_pModel->GetItemVal(PCC::AppModel::MI_UseDesign, isTicked);
        return isTicked;
    };
    for (const auto& make : std::initializer_list<std::function<std::unique_ptr<PCC::ReferenceI>(const PCC::Point&)>>{
             makeFloor, makePipe, makeScan, makeBuilding}) {
        for (const double across : {15.0, 40.0}) {
            // release hands the object over to the model, which takes a raw pointer.
            m_pModel->SetReference(make(GetRoadPlace(100.0, across, 0.0)).release(), "Design");
            // At 15 m the design is proposed and at 40 m it is not; 25 merely tells the two cases
            // apart.
            EXPECT_EQ(isProposed(), across < 25.0);
            End();
        }
    }

    auto culvert = std::make_unique<PCC::Cylinder>();
    // Both ends lie 40 m aside, where a small object would not count as part of the road, but
    // between them the pipe passes under the centreline, at 418.5 m against 422.5 m. Testing the
    // ends alone would miss it.
    culvert->AddPoint(GetRoadPlace(100.0, -40.0, -3.0), "A");
    culvert->AddPoint(GetRoadPlace(100.0, 40.0, -3.0), "B");
    culvert->SetRadius(0.5);
    EXPECT_TRUE(culvert->Calculate());
    m_pModel->SetReference(culvert.release(), "Culvert");
    EXPECT_TRUE(isProposed()) << "it crosses the road";
    End();

    m_pModel->SetReference(makeFloor(GetRoadPlace(100.0, 40.0, 0.0)).release(), "Floor");
    EXPECT_FALSE(isProposed());
    // The toggle overrules the proposal, and Key 0 confirms it. The same reference must then come
    // up ticked when the screen is opened again.
    Act(R"([["Toggle", 38], ["Key", 0]])");
    EXPECT_TRUE(isProposed()) << "the user's choice, at a look back";
}

TEST_F(DesignLayerTest, SectionsOfMeasuredPointsRunAlongTheRoadOnlyWhereTheyLieAtIt)
{
    for (const double across : {15.0, 40.0}) {
        auto* floor = new PCC::PlaneHz;
        floor->AddPoint(GetRoadPlace(100.0, 2.0, 0.0), "F");
        m_pModel->SetReference(floor, "Floor");
        // Cleared for each round, so that the alignment found after the calculation is one that
        // this round has set.
        m_pModel->SetAlignment(nullptr);
        m_pModel->SetSurveyCloud(new PCC::VectorPointCloud);
        Open<PCC::CalculationController>();
        Act(R"([["Key", 0]])");
        ASSERT_NE(m_pModel->GetAlignment(), nullptr) << "nobody knows yet where the points will lie";
        // The plane is only 2 m from the axis in both rounds, so the measured point alone decides:
        // with 15 m the alignment stays, with 40 m LeaveOutUntriedDesign must drop it.
        m_pModel->GetSurveyCloud()->AddPoint(GetRoadPlace(100.0, across, 0.0));
        PCC::LeaveOutUntriedDesign(*m_pModel);
        EXPECT_EQ(m_pModel->GetAlignment() != nullptr, across < 25.0);
    }
}

TEST_F(DesignLayerTest, ADesignInAnotherGridIsNoReference)
{
    MakeJob("Roads");
    ODM::DbDatabaseC* const points = GetJob();
    ASSERT_TRUE(Activate("Roads", SystemT::JM_RoadJob));
    ODM::DbDatabaseC* const roads = GetJob(SystemT::JM_RoadJob);
    RCL::CreateSampleRoad(roads);
    // In the first round neither job has a coordinate system, in the second only the one with the
    // points does, and the design is offered both times. After the loop both have one, still
    // without a difference.
    for (ODM::DbDatabaseC* const job : {points, roads}) {
        EXPECT_TRUE(PCC::AlignmentDesignCtrl::IsOffered(SystemT::JM_RoadJob)) << "one has no system";
        job->GetJob()->SetCoordinateSystem(ODM::DbTransformationSetC::Create(job, "Grid"));
    }
    EXPECT_TRUE(PCC::AlignmentDesignCtrl::IsOffered(SystemT::JM_RoadJob));
    // Only now do the two systems differ, by the ellipsoid that one of them has been given.
    points->GetJob()->GetCoordinateSystem()->SetEllipsoid(ODM::DbEllipsoidC::Create(points, "Bessel"));
    EXPECT_FALSE(PCC::AlignmentDesignCtrl::IsOffered(SystemT::JM_RoadJob));

    constexpr unsigned unfit = 8021;
    Open<PCC::ReferenceSelectionController>();
    // Drops what was said before, so that the comparison below sees only the messages of these
    // steps.
    TakeMessages();
    Act("[[\"Toggle\", " + std::to_string(PCC::RS_DesignData) + R"(], ["Key", 0]])");
    Act("[[\"Toggle\", " + std::to_string(PCC::RS_RoadLayer) + R"(], ["Key", 0]])");
    EXPECT_EQ(TakeMessages(), std::vector{unfit});
    EXPECT_EQ(GetTitle(), "Jobs");
    // A second try must be refused like the first, with the message given again and the user still
    // at the list of jobs.
    Act(R"([["Key", 0]])");
    EXPECT_EQ(TakeMessages(), std::vector{unfit}) << "the same one";
    EXPECT_EQ(GetTitle(), "Jobs");
}

/// Roads and tunnels of all kinds, with points all along them, before their starts, in gaps, and beyond their ends.
class DesignComparisonTest : public DesignLayerTest {
protected:
    // One design together with the settings to compute it by. m_bTunnel decides which layer class
    // and which part of the library handle the id in m_uLayer.
    struct CaseT {
        const char* m_szName;
        bool m_bTunnel;
        unsigned m_uLayer;
        WP::RoadBusinessConfig m_config;
    };

    DesignComparisonTest()
    {
        WP::RoadBusinessConfig upright;
        // The other settings start as copies of this one, so they share the wide corridor unless
        // they set their own, as the narrow one does.
        upright.Road.WorkingCorridor = 200.0;
        WP::RoadBusinessConfig perpendicular = upright;
        perpendicular.Road.ProjectionType = WP::RoadBusinessConfig::PT_Perpendicular;
        perpendicular.Tunnel.ProfileDefinition = WP::RoadBusinessConfig::TP_Perpendicular;
        WP::RoadBusinessConfig narrow = upright;
        narrow.Road.WorkingCorridor = 4.0;
        const unsigned roadWithGap = CreateRoadWithGap();
        const unsigned turned = CreateTurnedTunnel();
        m_cases = {
            {"road", false, m_uRoad, upright},
            {"road, at right angles", false, m_uRoad, perpendicular},
            {"road without its verges", false, m_uRoad, narrow},
            {"road with a gap", false, roadWithGap, upright},
            {"road with a gap, at right angles", false, roadWithGap, perpendicular},
            {"tunnel", true, m_uTunnel, upright},
            {"tunnel, profiles at right angles", true, m_uTunnel, perpendicular},
            {"tunnel that turns with the cross fall", true, turned, upright},
            {"turned, at right angles", true, turned, perpendicular},
        };
    }

    /// Not designed from 100 m to 150 m. A kerb stands 3 m right of the centreline.
    static unsigned CreateRoadWithGap()
    {
        const auto road = ODM::DbFeatureRefC::Create(GetJob(), "Road with a gap", {});
        // The two lines at 3.0 differ only in height, by 0.15 m, and so make the upright face of
        // the kerb. At that offset the surface has two heights, which is a hard case for an
        // upright projection.
        for (const auto& [offset, height] :
             {std::pair(0.0, 50.0), {-4.0, 49.9}, {3.0, 49.9}, {3.0, 50.05}, {6.0, 50.0}}) {
            GMP::RefCountPtrC<GMP::GeometryBaseC> geometry(new GMP::Polyline3DC);
            // Both paths go into the same geometry, so the line itself has the gap from 100 to
            // 150. Each path climbs 2 m in its 100 m, and the second starts again at the height of
            // the first.
            for (const double start : {0.0, 150.0}) {
                GMP::PathC path;
                path.AddSegment(GMP::LineC({offset, start, height}, {offset, start + 100.0, height + 2.0}));
                static_cast<GMP::PolycurveC&>(*geometry).AddPath(path);
            }
            const auto line = ODM::DbFeatureRefC::Create(GetJob(), "Line", geometry);
            auto link = ODM::DbLayerLinkC::Create(road, line);
            if (offset == 0.0) {
                link.SetFlags(ODM::DbLayerLinkC::LLF_Centreline);
            }
        }
        return road.GetUniqueId();
    }

    static unsigned CreateTurnedTunnel()
    {
        // Stands 1 km east and 1 km north of the fixture's own tunnel, which starts at 601000,
        // 5201000.
        const auto tunnel = RCL::CreateSampleTunnel(GetJob(), 602000.0, 5202000.0);
        tunnel.GetGenericResult()->SetField("_RotateProf", true);
        // The cross fall changes its sign twice along the tunnel, so the profile has to turn both
        // ways.
        for (const auto& [chainage, fall] : {std::pair(50.0, 0.03), {180.0, -0.06}, {400.0, 0.05}}) {
            ODM::DbRoadSuperElevationC record;
            record.SetFeature(tunnel);
            record.SetChainage(chainage);
            record.SetCrossFall(fall);
            record.Store(GetJob());
        }
        return tunnel.GetUniqueId();
    }

    static std::unique_ptr<PCC::WendpathLayer> Load(const CaseT& c)
    {
        std::unique_ptr<PCC::WendpathLayer> layer;
        if (c.m_bTunnel) {
            layer = std::make_unique<PCC::TunnelLayer>();
        } else {
            layer = std::make_unique<PCC::RoadLayer>();
        }
        // EXPECT and not ASSERT: the ASSERT macros of googletest return without a value, and this
        // function has to return a layer.
        EXPECT_TRUE(layer->LoadLayer(c.m_uLayer));
        EXPECT_TRUE(layer->SetConfig(c.m_config));
        return layer;
    }

    static std::vector<PCC::Point> MakePoints(const RCL::LayerC& layer)
    {
        const auto axis = layer.GetCentreline();
        std::vector<PCC::Point> points;
        // Profiles at right angles to the axis lean over its ends.
        std::vector<double> distances = {-0.01, 0.01, axis->GetLength() - 0.01, axis->GetLength() + 0.01};
        // Starts 21.3 m before the axis and goes on to less than 30 m beyond its end, so that
        // points without a design are among the others.
        for (double distance = -21.3; distance < axis->GetLength() + 30.0; distance += 7.7) {
            distances.push_back(distance);
        }
        for (const double distance : distances) {
            for (double across = -11.8; across < 12.0; across += 0.7) {
                // Spreads the points between 1.5 m below and 1.5 m above the axis in a pattern
                // that looks irregular but is the same in each run, so that a failure can be
                // repeated.
                const double above = 1.5 * std::sin(distance + across * across);
                points.push_back(PCC::Point::FromGmpPoint(axis->ComputePoint(distance, across, above)->GetPoint()));
            }
        }
        return points;
    }

    std::vector<CaseT> m_cases;
};

TEST_F(DesignComparisonTest, AllCoresGiveWhatOneGives)
{
    // The numbers on which both ways have to agree. std::array compares them one by one and
    // exactly, with no tolerance, so a NaN would fail because it does not equal itself.
    const auto getValues = [](const P& p) {
        return std::array{p.Distance, p.ProjectionX, p.ProjectionY, p.ProjectionZ, p.Chainage, p.OffsetHz, p.OffsetVt};
    };
    for (const CaseT& c : m_cases) {
        SCOPED_TRACE(c.m_szName);
        const auto layer = Load(c);
        const auto points = MakePoints(*layer->GetLayer());
        const std::vector<P> together = layer->ProjectAll(points);
        ASSERT_EQ(together.size(), points.size());
        // From behind, so that another point comes before each.
        unsigned valid = 0;
        // The unsigned index is tested before it is lowered, so the body runs for size - 1 down to
        // 0 and the loop then ends.
        for (std::size_t i = points.size(); i-- > 0;) {
            ASSERT_EQ(getValues(together[i]), getValues(layer->Project(points[i]))) << i;
            ASSERT_EQ(together[i].IsValid(), !PCC::IsUndefined(together[i].ProjectionX)) << i;
            valid += together[i].IsValid();
        }
        // Makes sure that the points are a mixture: more than half with a projection and at least
        // one without. Otherwise the comparison above could pass on undefined values alone.
        EXPECT_GT(valid, points.size() / 2);
        EXPECT_LT(valid, points.size());
    }
}

/// The road library computes them in another way, and draws the sections.
TEST_F(DesignComparisonTest, NumbersAreThoseOfTheRoadLibrary)
{
    constexpr double tolerance = 1e-6;
    // Equality is tried first, because the difference of two equal infinite values would be NaN
    // and fail against the tolerance.
    const auto isSame = [](double value, const RCL::DoubleC& expected) {
        const double other = PCC::ToScalar(expected);
        return value == other || std::abs(value - other) < tolerance;
    };
    for (const CaseT& c : m_cases) {
        SCOPED_TRACE(c.m_szName);
        const auto layer = Load(c);
        // Only one of these is loaded in each case, with the same layer and the same settings as
        // our own layer; the other stays empty and is not asked.
        WP::RoadBusinessC road;
        WPT::TunnelBusinessC tunnel;
        if (c.m_bTunnel) {
            ASSERT_FALSE(tunnel.LoadLayer(c.m_uLayer, SystemT::JM_TunnelJob).IsNull());
            tunnel.SetConfig(c.m_config);
        } else {
            ASSERT_FALSE(road.LoadLayer(c.m_uLayer, SystemT::JM_RoadJob).IsNull());
            road.SetConfig(c.m_config);
        }
        const bool isPerpendicular = c.m_config.Road.ProjectionType == WP::RoadBusinessConfig::PT_Perpendicular;
        // The library keeps the distance in a different item for each kind of projection. The
        // tunnel is asked about first, because its case at right angles sets the projection type
        // of the road as well.
        const int distance = c.m_bTunnel       ? WP::MVI_ActProfileOffset
                             : isPerpendicular ? WP::MVI_ActSosPnt
                                               : WP::MVI_ActVosPntLay;
        for (const PCC::Point& point : MakePoints(*layer->GetLayer())) {
            const P own = layer->Project(point);
            const GMP::Point3DC place = point.ToGmpPoint();
            const WP::SetoutModelC& values =
                c.m_bTunnel ? *tunnel.CalculateProjection(place) : *road.CalculateProjection(place);
            // The foot of the point on the design. For a tunnel the library has it as a point, for
            // a road it is put together from three single values.
            const GMP::Point3DC foot = c.m_bTunnel ? values.GetPt3D(WP::MVI_ActProfilePnt)
                                                   : GMP::Point3DC(values.GetDouble(WP::MVI_DesEst).GetDbl(),
                                                                   values.GetDouble(WP::MVI_DesNor).GetDbl(),
                                                                   values.GetDouble(WP::MVI_DesHgt).GetDbl());
            // The foot is compared only where our projection is valid. The numbers have to agree
            // for the other points too, so both sides must call the same values undefined.
            ASSERT_TRUE(isSame(own.Distance, values.GetDouble(distance)) &&
                        isSame(own.Chainage, values.GetChainage(WP::MVI_ActSta).GetDbl()) &&
                        isSame(own.OffsetHz, values.GetDouble(WP::MVI_ActHosPntCtl)) &&
                        isSame(own.OffsetVt, values.GetDouble(WP::MVI_ActVosPntCtl)) &&
                        (!own.IsValid() || own.GetProjectedPoint().IsEqual(PCC::Point::FromGmpPoint(foot), tolerance)))
                << own.Chainage << " " << own.OffsetHz << " " << own.OffsetVt << ": " << own.Distance << " for "
                << values.GetDouble(distance).GetDbl();
        }
    }
}

/// A lining that was built 5 cm too narrow, scanned from 90 m to 130 m.
class ScannedTunnelTest : public DesignLayerTest {
protected:
    ScannedTunnelTest()
    {
        auto* tunnel = new PCC::TunnelLayer;
        EXPECT_TRUE(tunnel->LoadLayer(m_uTunnel));
        m_pModel->SetReference(tunnel, "Inner lining");
        // A step of 0.5 is exact in binary, so the sum reaches 130 without rounding and the last
        // ring is included: 81 in all.
        for (double distance = 90.0; distance <= 130.0; distance += 0.5) {
            AddRing(distance);
        }
        m_pModel->SetComparedCloud(m_pCloud);
        m_calculation.SetModel(m_pModel);
    }
    ~ScannedTunnelTest() override
    {
        // The screens go first, and then the model's pointer is cleared. m_sections is a member
        // and is destroyed only after this body, so the sections model is still held while the
        // screens close.
        while (IsOpen()) {
            GUI::ScreenC::Instance()->GetApplication()->Close(EC_KEY_ESC);
            OS::EventLoopC::Get().ProcessPending();
        }
        m_pModel->m_sectionsModel = nullptr;
    }

    void AddRing(double distance)
    {
        // 0.05 m less than the 4.5 m of the design. Both half circles have their centre 1.8 m
        // above the axis, so each point of the vault has a distance of -0.05.
        constexpr double radius = 4.45;
        constexpr int steps = 120;
        for (int i = 0; i <= steps; ++i) {
            // The product with PI is taken first, so i / steps is not an integer division. i runs
            // from 0 to 120, which puts a point on top of either wall.
            const double angle = GMAT::PI * i / steps;
            m_pCloud->AddPoint(GetTunnelPlace(distance, radius * std::cos(angle), 1.8 + radius * std::sin(angle)));
        }
        // The walls start at -1.15, the height of the scanned floor below. The design's floor is
        // at -1.2, so the points down there are inside by 0.05 m as well.
        for (const double above : {-1.15, -0.5, 0.0, 0.5, 1.0, 1.5}) {
            m_pCloud->AddPoint(GetTunnelPlace(distance, radius, above));
            m_pCloud->AddPoint(GetTunnelPlace(distance, -radius, above));
        }
        for (int across = -4; across <= 4; ++across) {
            m_pCloud->AddPoint(GetTunnelPlace(distance, across, -1.15));
        }
    }

    PCC::VectorPointCloud* m_pCloud = new PCC::VectorPointCloud;  ///< the model's
    PCC::CalculationCommand m_calculation;
    // Holds the sections model for a test that makes one, beside the raw pointer in m_pModel.
    GUI::ModelHandlerC m_sections;
};

TEST_F(ScannedTunnelTest, IsComparedUnlessCancelled)
{
    auto* screen = GUI::ScreenC::Instance();
    // Served when the progress appears.
    screen->PostRequest([screen] {
        std::string error;
        EXPECT_TRUE(screen->Act(R"([["Key", 5]])", error)) << error;
    });
    // The posted request is served during this call and cancels it, after which no distances may
    // be left in the cloud. It is served only once, so the second call runs through.
    EXPECT_FALSE(m_calculation.Execute());
    EXPECT_EQ(m_pCloud->GetScalarCount(P::S_Distance), 0U);
    EXPECT_TRUE(m_calculation.Execute());
    for (unsigned i = 0; i < m_pCloud->GetPointCount(); ++i) {
        ASSERT_NEAR(m_pCloud->GetScalar(P::S_Distance, i), -0.05, 1e-4) << i;
    }
}

TEST_F(ScannedTunnelTest, AScanOfSomethingElseIsNoRiddle)
{
    const auto isExplained = [this](const PCC::Point& place) {
        // The first point lies 80 m before the tunnel and has no distance, so the second one alone
        // decides whether the message is due. The function returns how often it came: once for the
        // whole cloud and not once for each point.
        auto* cloud = new PCC::VectorPointCloud;
        cloud->AddPoint(GetTunnelPlace(-80.0, 0.0, 0.0));
        cloud->AddPoint(place);
        m_pModel->SetComparedCloud(cloud);
        GUI::ScreenC::Instance()->TakeMessages();
        Open<PCC::CalculationController>();
        Act(R"([["Key", 0]])");
        EXPECT_FALSE(IsOpen());
        const StringC text(PCC::AT_AppId, PCC::I_PCC_NONE_ON_REFERENCE_TOK);
        return std::ranges::count(GUI::ScreenC::Instance()->TakeMessages(), text, &GUI::MessageT::m_strText);
    };
    EXPECT_EQ(isExplained(GetTunnelPlace(-90.0, 0.0, 0.0)), 1);
    // On the axis there is a distance, but the nearest part of the lining is 1.2 m away, which
    // still counts as not on the reference. The next point is 0.1 m from the wall and does count,
    // so no message is due.
    EXPECT_EQ(isExplained(GetTunnelPlace(100.0, 0.0, 0.0)), 1) << "1.2 m above the floor";
    EXPECT_EQ(isExplained(GetTunnelPlace(100.0, 4.4, 0.0)), 0);
}

TEST_F(ScannedTunnelTest, SectionsFollowTheAxis)
{
    // Points in sections may stray by 0.03 m, while the compared points have to keep to 1e-4.
    constexpr double meshDeviation = 0.03;

    ASSERT_TRUE(m_calculation.Execute());
    // One object in two places: the model gets a raw pointer to it, and m_sections is given the
    // same pointer.
    m_sections.SetModel(m_pModel->m_sectionsModel = new PCC::SectionsModel);
    Open<PCC::SectionsBuilderController>();
    // From 100 to 120 in steps of 5 with both ends makes 5 sections.
    Act(R"([["Enter", 83, "100"], ["Enter", 84, "120"], ["Enter", 85, "5"], ["Key", 0]])");
    const auto& sections = m_pModel->m_sectionsModel->m_Sections;
    ASSERT_EQ(sections.size(), 5U);
    for (unsigned i = 0; i < sections.size(); ++i) {
        const PCC::VectorPointCloud& points = sections[i]->m_Points;
        EXPECT_NEAR(sections[i]->m_Chainage, 100.0 + 5.0 * i, 1e-4);
        EXPECT_GT(points.GetPointCount(), 50U);
        for (unsigned k = 0; k < points.GetPointCount(); ++k) {
            ASSERT_NEAR(points.GetScalar(P::S_Distance, k), -0.05, meshDeviation);
        }
    }
    Act(R"([["ShowView", "#0", 4]])");
    const std::string drawing = GUI::ScreenC::Instance()->GetMap("#0")->GetSvg(800, 600);
    EXPECT_NE(drawing.find("#f7931e"), std::string::npos) << "the design";
}

/// North, round a bend of 10 m radius, and back 20 m beside it; 8 m wide and built as designed.
TEST_F(DesignLayerTest, SectionsOfARoadThatDoublesBackShowOneLeg)
{
    constexpr double radius = 10.0, length = 60.0, height = 50.0;
    const auto road = ODM::DbFeatureRefC::Create(GetJob(), "Hairpin", {});
    // On the way back the offset is mirrored, so that an edge stays on the same side of the road:
    // -4 goes round the outside to x = 24, and 4 round the inside to x = 16.
    for (const double offset : {0.0, -4.0, 4.0}) {
        const GMP::Point3DC start(offset, 0, height), bend(offset, length, height);
        const GMP::Point3DC back(2 * radius - offset, length, height), end(2 * radius - offset, 0, height);
        GMP::CircularArcC arc;
        arc.Create(bend, back, {radius, length, height}, true);
        GMP::RefCountPtrC<GMP::PolycurveC> line(new GMP::Polyline3DC);
        line->AddSegment(GMP::LineC(start, bend));
        line->AddSegment(arc);
        line->AddSegment(GMP::LineC(back, end));
        auto link = ODM::DbLayerLinkC::Create(road, ODM::DbFeatureRefC::Create(GetJob(), "Line", line));
        if (offset == 0.0) {
            link.SetFlags(ODM::DbLayerLinkC::LLF_Centreline);
        }
    }
    auto* layer = new PCC::RoadLayer;
    ASSERT_TRUE(layer->LoadLayer(road.GetUniqueId()));
    m_pModel->SetReference(layer, "Hairpin");
    auto* cloud = new PCC::VectorPointCloud;
    // Either leg gets 21 rows of 15 points from y = 20 to 30, at the height of the design. The
    // legs run side by side here, so a cut that goes too far across would hit both.
    for (double y = 20.0; y <= 30.0; y += 0.5) {
        for (double x = -3.5; x <= 3.5; x += 0.5) {
            cloud->AddPoint({x, y, height});
            cloud->AddPoint({2 * radius + x, y, height});
        }
    }
    m_pModel->SetComparedCloud(cloud);
    PCC::CalculationCommand calculation;
    calculation.SetModel(m_pModel);
    ASSERT_TRUE(calculation.Execute());

    GUI::ModelHandlerC holder;
    holder.SetModel(m_pModel->m_sectionsModel = new PCC::SectionsModel);
    PCC::SectionsModel& sections = *m_pModel->m_sectionsModel;
    // The chainage at which the way back passes y = 25: 60 m up, 31.4 m round the half circle and
    // 35 m back make about 126.4.
    const double wayBack = 2 * length + GMAT::PI * radius - 25.0;
    for (const auto& [chainage, middle] : {std::pair(25.0, 0.0), {wayBack, 2 * radius}}) {
        // Equal start and end ask for a single section, which is then replaced by that of the
        // other leg in the second round.
        sections.SetItemVal(PCC::SectionsModel::MI_SecStartDist, chainage);
        sections.SetItemVal(PCC::SectionsModel::MI_SecEndDist, chainage);
        sections.SetItemVal(PCC::SectionsModel::MI_SecInterval, 1.0);
        PCC::SectionsBuilderCmd command;
        command.SetModel(m_pModel);
        ASSERT_TRUE(command.Execute());
        ASSERT_EQ(sections.m_Sections.size(), 1U);
        const PCC::VectorPointCloud& points = sections.m_Sections.front()->m_Points;
        // One row across the road has 15 points, from -3.5 to 3.5 in steps of 0.5.
        EXPECT_GE(points.GetPointCount(), 15U);
        for (unsigned i = 0; i < points.GetPointCount(); ++i) {
            // The other leg is 20 m away, so a single point of it in the section would fail here.
            EXPECT_NEAR(points.GetPoint(i).x, middle, 3.5 + 1e-6);
        }
        auto& design = dynamic_cast<PCC::WendpathLayerI&>(*sections.m_Sections.front()->m_Profile);
        const auto outline = design.CalculateCrossSection();
        ASSERT_FALSE(outline.IsNull());
        // The drawn design has to stay on this leg too: its edges are 4 m from the middle.
        for (const GMP::Point3DC& end : {*outline->GetFromPoint(), *outline->GetToPoint()}) {
            EXPECT_NEAR(end.GetX(), middle, 4.0 + 1e-6);
        }
    }
    // The holder is a local variable and ends with the test, so the model must not keep the
    // pointer beyond it.
    m_pModel->m_sectionsModel = nullptr;
}

/// North, round a loop of 20 m radius to the right, and west over itself, 19 m higher; 8 m wide and built as designed.
TEST_F(DesignLayerTest, SectionsBelowACrossingShowNothingOfTheRoadAbove)
{
    constexpr double radius = 20.0, low = 50.0, high = 69.0;
    const auto road = ODM::DbFeatureRefC::Create(GetJob(), "Loop", {});
    for (const double offset : {0.0, -4.0, 4.0}) {
        // The offset moves a line to the east at first and to the north after the loop, where the
        // road runs west. The right edge therefore goes round inside with a radius of 16 m and the
        // left one outside with 24 m.
        const GMP::Point3DC start(offset, 0, low), loop(offset, 60, low);
        const GMP::Point3DC back(radius, 40 + offset, high), end(-60, 40 + offset, high);
        GMP::CircularArcC arc;
        // Three quarters of a circle round (20, 60). Both straight legs are level, so the 19 m are
        // climbed here.
        arc.Create(loop, back, {radius, 60, low}, true);
        GMP::RefCountPtrC<GMP::PolycurveC> line(new GMP::Polyline3DC);
        line->AddSegment(GMP::LineC(start, loop));
        line->AddSegment(arc);
        line->AddSegment(GMP::LineC(back, end));
        auto link = ODM::DbLayerLinkC::Create(road, ODM::DbFeatureRefC::Create(GetJob(), "Line", line));
        if (offset == 0.0) {
            link.SetFlags(ODM::DbLayerLinkC::LLF_Centreline);
        }
    }
    auto* layer = new PCC::RoadLayer;
    ASSERT_TRUE(layer->LoadLayer(road.GetUniqueId()));
    m_pModel->SetReference(layer, "Loop");
    auto* cloud = new PCC::VectorPointCloud;
    // The legs cross at (0, 40). The lower one gets points from y = 15 to 55 and the upper one
    // from x = -25 to 15, so both clouds extend beyond the crossing on either side.
    for (double along = -25.0; along <= 15.0; along += 0.5) {
        for (double across = -3.5; across <= 3.5; across += 0.5) {
            cloud->AddPoint({across, 40 + along, low});
            cloud->AddPoint({along, 40 + across, high});
        }
    }
    m_pModel->SetComparedCloud(cloud);
    PCC::CalculationCommand calculation;
    calculation.SetModel(m_pModel);
    ASSERT_TRUE(calculation.Execute());

    GUI::ModelHandlerC holder;
    holder.SetModel(m_pModel->m_sectionsModel = new PCC::SectionsModel);
    PCC::SectionsModel& sections = *m_pModel->m_sectionsModel;
    // The crossing is at chainage 40 of the lower road, so the sections run from 10 m before it to
    // 10 m after it, and those in the middle stand right under the road above.
    sections.SetItemVal(PCC::SectionsModel::MI_SecStartDist, 30.0);
    sections.SetItemVal(PCC::SectionsModel::MI_SecEndDist, 50.0);
    sections.SetItemVal(PCC::SectionsModel::MI_SecInterval, 1.0);
    PCC::SectionsBuilderCmd command;
    command.SetModel(m_pModel);
    ASSERT_TRUE(command.Execute());
    for (const auto& section : sections.m_Sections) {
        const PCC::VectorPointCloud& points = section->m_Points;
        EXPECT_GE(points.GetPointCount(), 15U) << section->m_Chainage;
        for (unsigned i = 0; i < points.GetPointCount(); ++i) {
            const PCC::Point& point = points.GetPoint(i);
            // Straight over the lower road x alone would not give the upper points away, but their
            // height of 69 m does. Further along the upper road x fails as well.
            EXPECT_TRUE(std::abs(point.x) < 3.6 && std::abs(point.z - low) < 0.1)
                << section->m_Chainage << ": " << point.x << ' ' << point.z;
        }
    }
    m_pModel->m_sectionsModel = nullptr;
}

}  // namespace
