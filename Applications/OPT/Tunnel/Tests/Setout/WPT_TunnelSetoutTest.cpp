/*
 * Takes setout methods through whole calculations: a test starts a method, feeds it a measured
 * point and reads the results from the model of that method. The fixture sets up a job with the
 * sample tunnel, a configuration and the models for settings, wizard and road, registers them with
 * global containers and clears these after each test. Expected values come from the plain
 * dimensions of the lining or from its axis. Further tests cover what is kept in jobs, tasks and
 * configuration sets, and which messages appear.
 */
#include "CPI_ConfigSetArchive.h"
#include "GMAT_Constants.h"
#include "GMP_CircularArc.h"
#include "ODM_DbGenericResult.h"
#include "ODM_DbLayerLink.h"
#include "ODM_DbPointResult.h"
#include "ODM_DbRoadSuperElevation.h"
#include "RCL_LinePoint.h"
#include "TST_Screen.h"
#include "UTL_UtilitySettings.h"
#include "WPT_CheckModel.h"
#include "WPT_CheckProfileMethod.h"
#include "WPT_TessellonMethod.h"
#include "WPT_TunnelConfigModel.h"
#include "WPT_TunnelLayer.h"
#include "WPT_TunnelLoader.h"
#include "WPT_TunnelObjectWizardModel.h"
#include "WP_CrossSectionEdge.h"
#include "WP_CrossSectionNode.h"
#include "WP_RoadBusinessConfig.h"
#include "WP_SetoutTest.h"
#include "WP_TunnelCalc.h"

#include <cmath>

namespace WPT {
namespace {

using namespace WP;

constexpr auto MODE = ABL::AppSystemInfoC::JM_TunnelJob;
constexpr int STAKE_FACE = 51;
constexpr int STAKE_PROFILE = 52;

// Loader and methods are members, so they live just as long as the configuration. Models are asked
// for by kind: the road configuration is answered with the settings of the tunnel, any other kind
// with the object wizard.
class TestTunnelConfigC : public ConfigI {
public:
    RoadLoaderC* GetRoadLoader() override { return &m_loader; }
    unsigned GetApplicationId() const override { return ODM::DbApplicationC::AT_Tunneling; }
    SetoutMethodContainerC* GetSetoutMethodContainer() override { return &m_methods; }
    unsigned GetModelId(ModelKindT kind) const override
    {
        return kind == MK_RoadConfig ? MODEL_TunnelConfiguration : MODEL_TunnelObjectWizard;
    }
    GUI::ControllerC* CreateConfigurationController(int) override { return nullptr; }
    bool HasSetoutType(int) const override { return true; }

    TunnelLoaderC m_loader;
    TestSetoutMethodsC m_methods;
};

/// As the screens would have it that stake points.
class StakeMethodC : public TunnelSetoutMethodI {
public:
    // The setout type comes from outside, so one class can play several methods. The type decides
    // which method Start activates and what a stored task holds.
    explicit StakeMethodC(int setoutType)
    {
        SetInfoPageConfig(new InfoPageConfigC(setoutType, NO_TOKEN));
        SetModel(new CheckModelC);
    }
};

/// At 100 m the lining of the sample tunnel has walls 4.5 m beside the axis, from 1.2 m below to 1.8 m above it, under
/// a half circle; it is drawn from the left end of the floor up and over.
class TunnelSetoutTest : public TST::ScreenTestC {
protected:
    // Lengths along the outline from its start: the left wall has 3 m and the roof 4.5 * pi =
    // 14.137 m, so the top comes at 10.069 m. With the right wall and the 9 m of floor the whole
    // is 29.137 m.
    static constexpr double ROOF = 4.5 * GMAT::PI;
    static constexpr double TOP = 3.0 + ROOF / 2.0;
    static constexpr double OUTLINE = 3.0 + ROOF + 3.0 + 9.0;

    TunnelSetoutTest()
    {
        EXPECT_TRUE(Activate("Site", MODE));
        RCL::CreateSampleTunnel(GetJob(MODE));
        EXPECT_TRUE(ConfigContainerC::Instance()->AddConfig(m_pConfig));
        m_pSettings = new TunnelConfigModelC;
        EXPECT_TRUE(ModelManagerC::Instance()->AddModel(m_pSettings, MODEL_TunnelConfiguration));
        EXPECT_TRUE(ModelManagerC::Instance()->AddModel(m_pWizard, MODEL_TunnelObjectWizard));
        EXPECT_TRUE(ModelManagerC::Instance()->AddModel(new TestRoadModelC, MODEL_Road));
        EXPECT_TRUE(m_pWizard->GetLayerFromDb());
        // The direction is found on the selected layer, so the layer has to be fetched first.
        GetLayer().DetermineProfileDirection();
        // Questions are answered without a user, and messages from the setup are thrown away, so
        // that a test sees only its own.
        GUI::ScreenC::Instance()->SetAnswerAll(true);
        GUI::ScreenC::Instance()->TakeMessages();
    }
    ~TunnelSetoutTest() override
    {
        GUI::ScreenC::Instance()->SetAnswerAll(false);
        // Undone in reverse, the models before the configuration. The containers are global, so
        // whatever stayed in them would reach the next test.
        ModelManagerC::Cleanup();
        ConfigContainerC::Cleanup();
    }

    // Asked for afresh at each use, because Select and TurnProfiles load the layer again and a
    // reference from before may no longer be the current one.
    TunnelLayerC& GetLayer() const { return *m_pWizard->GetSelectedLayer().Cast<TunnelLayerC>(); }

    template <class MethodT>
    MethodT& Start(MethodT* method)
    {
        // Registered first, since the method is then made active by its type and not by the
        // pointer.
        EXPECT_TRUE(m_pConfig->m_methods.AddSetoutMethod(method));
        EXPECT_TRUE(m_pConfig->m_methods.SetActiveSetoutMethod(method->GetSetoutType()));
        return *method;
    }

    static GMP::Point3DC GetPlace(double distance, double across, double above)
    {
        // Follows the straight first 150 m. Beyond them a place has to come from the axis, unless
        // the test has laid a straight one.
        const double bearing = 110.0 * GMAT::PI / 180.0;
        return {601000.0 + distance * std::sin(bearing) + across * std::cos(bearing),
                5201000.0 + distance * std::cos(bearing) - across * std::sin(bearing),
                380.0 - 0.015 * distance + above};
    }

    static SetoutModelC& Measure(SetoutMethodI& method, const GMP::Point3DC& point)
    {
        // An empty point stands for none measured. The same model comes back at each call, so a
        // reference kept from one measurement shows the results of the next.
        method.GetSetoutModel()->SetPt3D(MVI_ActPnt, point);
        method.CalculateAll();
        return *method.GetSetoutModel();
    }

    static void ExpectDefined(const SetoutModelC& values, const GMP::Point3DC& expected)
    {
        EXPECT_NEAR(values.GetDouble(MVI_DefEst).GetDbl(), expected.GetX(), 1e-4);
        EXPECT_NEAR(values.GetDouble(MVI_DefNor).GetDbl(), expected.GetY(), 1e-4);
        EXPECT_NEAR(values.GetDouble(MVI_DefHgt).GetDbl(), expected.GetZ(), 1e-4);
    }

    ODM::DbFeatureRefC CreateLayer(const char* name) const
    {
        // Shares the axis of the sample tunnel and has no profiles until AddProfile links some.
        const auto layer = ODM::DbFeatureC::Create(GetJob(MODE), name, {});
        ODM::DbLayerLinkC::Create(layer, ODM::DbFeatureC::Find(GetJob(MODE), "Tunnel axis"))
            .SetFlags(ODM::DbLayerLinkC::LLF_Centreline);
        return layer;
    }
    static void AddProfile(const ODM::DbFeatureRefC& layer, double chainage,
                           std::initializer_list<const GMP::SegmentC*> elements)
    {
        auto* outline = new GMP::Polyline2DC;
        // The counted pointer keeps the outline alive from here on, so nothing deletes it by hand.
        const GMP::RefCountPtrC<GMP::GeometryBaseC> geometry(outline);
        for (const GMP::SegmentC* element : elements) {
            outline->AddSegment(*element);
        }
        auto profile = ODM::DbFeatureC::Create(GetJob(MODE), "Outline", geometry);
        profile.SetChainage(chainage);
        ODM::DbLayerLinkC::Create(layer, profile);
    }
    void Select(const ODM::DbFeatureRefC& layer) const
    {
        // Reloading comes first, so that a layer just written to the job can be found. The
        // direction of the profiles is then found again for the new selection.
        m_pWizard->ReloadLayer();
        ASSERT_TRUE(m_pWizard->SetSelectedLayerById(layer.GetUniqueId()));
        GetLayer().DetermineProfileDirection();
    }
    void TurnProfiles(double crossFall) const
    {
        ODM::DbDatabaseC* job = GetJob(MODE);
        const auto layer = ODM::DbLayerExtentC(job).Find(GetLayer().GetUniqueId());
        // Two things are needed: a cross fall along the road and the mark on the layer that its
        // profiles turn with it. Both are written to the job, so the layer is loaded again to pick
        // them up. The cross fall is a tangent: 0.1 leans by 0.0997 rad.
        ODM::DbRoadSuperElevationC record;
        record.SetFeature(*layer);
        record.SetChainage(0.0);
        record.SetCrossFall(crossFall);
        record.Store(job);
        layer.GetGenericResult()->SetField("_RotateProf", true);
        m_pWizard->ReloadLayer();
        GetLayer().DetermineProfileDirection();
    }
    void ShiftToTheRight(double shift) const
    {
        m_pWizard->SetApplyShiftHoriz(true);
        m_pWizard->SetShiftHoriz(SHF_Constant);
        // The range covers the whole axis and both ends get the same shift, so it does not depend
        // on the chainage.
        m_pWizard->SetChainageBeginHoriz(0.0);
        m_pWizard->SetChainageEndHoriz(500.0);
        m_pWizard->SetShiftBeginHoriz(shift);
        m_pWizard->SetShiftEndHoriz(shift);
    }
    void CheckBesideHorseshoes(SetoutMethodI& method);

    void AddAxis(CrossSectionC& section) const
    {
        // ComputeProfileSection needs exactly one node of the axis to know its height. At offset 0
        // and height 0 the outline keeps its own coordinates.
        section.AddNode(GMP::RefCountPtrC<RCL::SectionNodeC>(new CrossSectionNodeC(
            GetLayer().GetCentreline(), RCL::DoubleC(0.0), RCL::DoubleC(0.0), CrossSectionNodeC::UT_Normal)));
    }

    static std::vector<unsigned> TakeMessages()
    {
        std::vector<unsigned> numbers;
        // Taking empties the list of the screen, so each call gives only what has come since the
        // last one.
        for (const GUI::MessageT& message : GUI::ScreenC::Instance()->TakeMessages()) {
            numbers.push_back(message.m_uNumber);
        }
        return numbers;
    }

    // Held by the road library.
    TestTunnelConfigC* m_pConfig = new TestTunnelConfigC;
    TunnelConfigModelC* m_pSettings = nullptr;
    TunnelObjectWizardModelC* m_pWizard = new TunnelObjectWizardModelC;
};

TEST_F(TunnelSetoutTest, ChecksPointsAgainstTheProfile)
{
    struct CaseT {
        double m_dAcross, m_dAbove, m_dDeviation, m_dAlong;
        int m_iElement;
        double m_dPart;
    };
    auto& method = Start(new CheckProfileMethodC);
    EXPECT_EQ(method.GetSetoutType(), SO_CheckProfile);
    // (4.4, 0) is past the left wall and the roof and 1.8 m down the right wall: element 3, 1.8 /
    // 3 = 0.6 of it. The floor runs back from the right: from 4.5 to 0.9 are 3.6 of 9 m, part 0.4,
    // which leaves 5.4 m to the end.
    for (const CaseT& c : {CaseT{4.4, 0.0, -0.1, 3.0 + ROOF + 1.8, 3, 0.6},
                           {-4.6, 0.3, 0.1, 1.5, 1, 0.5},
                           {0.0, 6.4, 0.1, TOP, 2, 0.5},
                           {0.9, -1.1, -0.1, OUTLINE - 5.4, 4, 0.4}}) {
        SCOPED_TRACE(c.m_iElement);
        const SetoutModelC& values = Measure(method, GetPlace(100.0, c.m_dAcross, c.m_dAbove));
        EXPECT_NEAR(values.GetChainage(MVI_ActSta).GetDbl(), 100.0, 1e-4);
        EXPECT_NEAR(values.GetDouble(MVI_ActProfileOffset).GetDbl(), c.m_dDeviation, 1e-4);
        EXPECT_NEAR(values.GetDouble(MVI_ActDistAlongProfile).GetDbl(), c.m_dAlong, 1e-3);
        EXPECT_EQ(values.GetLong(MVI_ActTunnelElement), c.m_iElement);
        EXPECT_NEAR(values.GetDouble(MVI_ActPercentAlongElement).GetDbl(), c.m_dPart, 1e-4);
        // To the right up to the middle of the floor.
        const double fromTop = c.m_dAlong - TOP;
        EXPECT_NEAR(values.GetDouble(MVI_ActDistFromTop).GetDbl(), fromTop, 1e-3);
        // Walls are upright, so there the foot is as high as the point. At roof and floor, the
        // even elements, it lies 0.1 m below.
        EXPECT_NEAR(values.GetPt3D(MVI_ActProfilePnt).GetZ(),
                    GetPlace(100.0, 0.0, c.m_dAbove).GetZ() + (c.m_iElement % 2 == 0 ? -0.1 : 0.0), 1e-4);
        EXPECT_NEAR(values.GetDouble(MVI_DelVosPntStk).GetDbl(), -c.m_dAbove, 1e-4);
        EXPECT_NEAR(values.GetDouble(MVI_DelHosPntStk).GetDbl(), -c.m_dAcross, 1e-4);
    }
    m_pWizard->SetApplyReflectorRadius(true);
    m_pWizard->SetReflectorRadius(0.05);
    // The radius of the reflector is added to the deviation: -0.1 + 0.05.
    EXPECT_NEAR(Measure(method, GetPlace(100.0, 4.4, 0.0)).GetDouble(MVI_ActProfileOffset).GetDbl(), -0.05, 1e-4);
    EXPECT_TRUE(TakeMessages().empty());
}

/// Points 0.2 m beside an arc of more than half a turn over a floor: in the curve, on a leaning road, shifted.
void TunnelSetoutTest::CheckBesideHorseshoes(SetoutMethodI& method)
{
    constexpr double shift = 0.4;
    constexpr double distance = 300.0;
    const double lean = std::atan(0.1);
    // Both ends lie 2.5 m below the centre, so the arc makes more than half a turn, from -0.695 to
    // 3.836 rad; the angles checked below lie within. Its radius is hypot(3, 2.5) = 3.905.
    const GMP::Point3DC left(-3.0, -1.0, GMP::UNDEFINED);
    const GMP::Point3DC right(3.0, -1.0, GMP::UNDEFINED);
    const GMP::Point3DC centre(0.0, 1.5, GMP::UNDEFINED);
    ShiftToTheRight(shift);
    for (const bool isClockwise : {true, false}) {
        GMP::CircularArcC arc;
        // Drawn once from each end, always over the top. Which side is inside must not depend on
        // the direction.
        arc.Create(isClockwise ? left : right, isClockwise ? right : left, centre, isClockwise);
        const GMP::LineC floor(*arc.GetToPoint(), *arc.GetFromPoint());
        const auto layer = CreateLayer("Horseshoe");
        AddProfile(layer, 0.0, {&arc, &floor});
        ODM::DbRoadSuperElevationC record;
        record.SetFeature(layer);
        record.SetChainage(0.0);
        record.SetCrossFall(std::tan(lean));
        record.Store(GetJob(MODE));
        layer.GetGenericResult()->SetField("_RotateProf", true);
        // Selected only now that outline, cross fall and mark are in the job, because selecting
        // loads the layer.
        Select(layer);
        for (const short profiles :
             {short{RoadBusinessConfig::TP_Vertical}, short{RoadBusinessConfig::TP_Perpendicular}}) {
            m_pSettings->SetItemVal(TunnelConfigModelC::MI_nTunnelProfileType, profiles);
            const double grade = profiles == RoadBusinessConfig::TP_Vertical ? 0.0 : std::atan(-0.015);
            // Takes a place on the outline into the tunnel: turned by the cross fall, shifted,
            // then leaned with the grade. The turn lowers the right side: x = 3, y = 0 gives above
            // = -0.299.
            const auto getPlace = [&](double x, double y) {
                const double across = x * std::cos(lean) + y * std::sin(lean) + shift;
                const double above = y * std::cos(lean) - x * std::sin(lean);
                GMP::Point3DC place = GetLayer()
                                          .GetCentreline()
                                          ->ComputePoint(distance - above * std::sin(grade), across, 0.0)
                                          ->GetPoint();
                place.SetZ(380.0 - 0.015 * distance + above * std::cos(grade));
                return place;
            };
            // outX and outY point out of the lining, so a deviation along them must come back with
            // its sign, and with (x, y) as the foot.
            const auto check = [&](double x, double y, double outX, double outY) {
                for (const double deviation : {-0.2, 0.2}) {
                    SCOPED_TRACE(testing::Message() << isClockwise << " " << profiles << " " << x << " " << deviation);
                    const SetoutModelC& values = Measure(method, getPlace(x + outX * deviation, y + outY * deviation));
                    EXPECT_NEAR(values.GetChainage(MVI_ActSta).GetDbl(), distance, 1e-4);
                    EXPECT_NEAR(values.GetDouble(MVI_ActProfileOffset).GetDbl(), deviation, 1e-4);
                    const GMP::Point3DC foot = values.GetPt3D(MVI_ActProfilePnt);
                    EXPECT_NEAR(GMP::PlanDistance(foot, getPlace(x, y)), 0.0, 1e-4);
                    EXPECT_NEAR(foot.GetZ(), getPlace(x, y).GetZ(), 1e-4);
                }
            };
            const double radius = std::hypot(3.0, 2.5);
            for (const double angle : {-0.6, 0.3, 1.4, 2.9, 3.7}) {
                const double x = std::cos(angle), y = std::sin(angle);
                check(radius * x, 1.5 + radius * y, x, y);
            }
            check(-1.0, -1.0, 0.0, -1.0);
        }
    }
}

TEST_F(TunnelSetoutTest, ChecksBesideHorseshoes)
{
    CheckBesideHorseshoes(Start(new CheckProfileMethodC));
}

TEST_F(TunnelSetoutTest, InspectsBesideHorseshoes)
{
    CheckBesideHorseshoes(Start(new TessellonMethodC));
}

TEST_F(TunnelSetoutTest, ForgetsThePointBefore)
{
    TurnProfiles(0.1);
    ShiftToTheRight(0.5);
    auto& method = Start(new TessellonMethodC);
    // Two ways to have no result: a point before the axis begins, and no point at all. Each
    // follows a good point, so that there is something to forget.
    for (const GMP::Point3DC& outside : {GetPlace(-10.0, 4.4, 0.0), GMP::Point3DC()}) {
        const SetoutModelC& values = Measure(method, GetPlace(100.0, 4.4, 0.0));
        for (const int id : {MVI_ActProfileRot, MVI_ShiftHorz}) {
            EXPECT_TRUE(values.GetDouble(id).IsValid());
        }
        Measure(method, outside);
        for (const int id : {MVI_ActProfileRot, MVI_ShiftHorz, MVI_ShiftVert, MVI_ActProfileOffset}) {
            EXPECT_FALSE(values.GetDouble(id).IsValid()) << id;
        }
    }
}

TEST_F(TunnelSetoutTest, ForgetsThePointBeforeWhereATunnelHasNoProfiles)
{
    auto& method = Start(new TessellonMethodC);
    EXPECT_TRUE(Measure(method, GetPlace(100.0, 4.4, 0.0)).GetDouble(MVI_ActProfileOffset).IsValid());
    // The new layer has the axis but no outline: offsets to the axis go on, while what belongs to
    // the lining must be cleared.
    Select(CreateLayer("Axis only"));
    const SetoutModelC& values = Measure(method, GetPlace(100.0, 4.4, 0.0));
    EXPECT_NEAR(values.GetDouble(MVI_ActHosPntCtl).GetDbl(), 4.4, 1e-4);
    EXPECT_FALSE(values.GetDouble(MVI_ActProfileOffset).IsValid());
    EXPECT_TRUE(values.GetPt3D(MVI_ActProfilePnt).IsEmpty());
}

TEST_F(TunnelSetoutTest, TellsOnceThatThereIsNoProfile)
{
    // With the first profile moved to 20 m, the first 20 m of the tunnel have an axis but no
    // lining.
    ODM::DbFeatureC::Find(GetJob(MODE), "Profile 0").SetChainage(20.0);
    m_pWizard->ReloadLayer();
    GetLayer().DetermineProfileDirection();
    auto& method = Start(new CheckProfileMethodC);
    const auto measure = [&](double distance) {
        const SetoutModelC& values = Measure(method, GetPlace(distance, 1.0, 0.0));
        EXPECT_EQ(values.GetDouble(MVI_ActProfileOffset).IsValid(), distance >= 20.0);
        EXPECT_EQ(values.GetPt3D(MVI_ActProfilePnt).IsEmpty(), distance < 20.0);
        return TakeMessages();
    };
    // The message comes at the first point without a profile and not at the next one; a point that
    // works makes it due again. Each expectation therefore depends on the calls before it.
    EXPECT_EQ(measure(10.0), std::vector{7010U});
    EXPECT_TRUE(measure(11.0).empty());
    EXPECT_TRUE(measure(20.1).empty());
    EXPECT_EQ(measure(10.0), std::vector{7010U}) << "again, after it had worked";

    EXPECT_TRUE(measure(30.0).empty());
    Measure(method, {});
    EXPECT_TRUE(TakeMessages().empty()) << "no point is no problem";
    EXPECT_EQ(measure(-10.0), (std::vector{6601U, 7010U})) << "before the axis, which is not to be extended";
    EXPECT_TRUE(measure(-11.0).empty());
}

TEST_F(TunnelSetoutTest, HasNoDesignInAGapOfTheProfile)
{
    auto* const line = new GMP::Polyline3DC;
    const GMP::RefCountPtrC<GMP::GeometryBaseC> geometry(line);
    line->AddSegment(GMP::LineC(GetPlace(0.0, 0.0, 0.0), GetPlace(500.0, 0.0, 0.0)));
    // The heights stop at 100 m and go on at 150 m, both pieces on the old grade: 380 - 0.015 *
    // 150 = 377.75. In plan the axis is now straight up to 500 m, so GetPlace holds at 160 m too.
    line->GetProfile()->AddSegment(GMP::LineC({0.0, 380.0, 0.0}, {100.0, 378.5, 0.0}));
    line->GetProfile()->AddSegment(GMP::LineC({150.0, 377.75, 0.0}, {500.0, 372.5, 0.0}));
    ODM::DbFeatureC::Find(GetJob(MODE), "Tunnel axis").SetGeometry(geometry);
    m_pWizard->ReloadLayer();
    auto& method = Start(new CheckProfileMethodC);
    for (const short profiles : {short{RoadBusinessConfig::TP_Vertical}, short{RoadBusinessConfig::TP_Perpendicular}}) {
        m_pSettings->SetItemVal(TunnelConfigModelC::MI_nTunnelProfileType, profiles);
        // Two points in the gap follow each other, then one behind it: the heights must stay away
        // and then come back.
        for (const double distance : {90.0, 120.0, 121.0, 160.0}) {
            SCOPED_TRACE(testing::Message() << profiles << " " << distance);
            const bool isInGap = distance > 100.0 && distance < 150.0;
            const SetoutModelC& values = Measure(method, GetPlace(distance, 1.0, 0.5));
            for (const int id : {MVI_DesHgt, MVI_DesHgtStk, MVI_DelVosPntStk, MVI_ActProfileOffset}) {
                EXPECT_EQ(values.GetDouble(id).IsValid(), !isInGap) << id;
            }
        }
    }
}

TEST_F(TunnelSetoutTest, TheRecordOfTheDefinedPointIsThatOfYesterday)
{
    constexpr int archiveId = 10;
    CPI::ConfigSetArchiveC stored(ODM::DbApplicationC::AT_Tunneling, archiveId);
    stored.SetVersionNumber(0);
    // Values are written without names, so their order and types are the format: first a bool,
    // then a short and not an int.
    stored.Write(true);
    stored.Write(short{2});
    ASSERT_TRUE(stored.Store());
    SetoutModelC& values = *Start(new StakeMethodC(STAKE_PROFILE)).GetSetoutModel();
    EXPECT_TRUE(values.LoadCfgSetData());
    EXPECT_TRUE(values.GetBool(MVI_ApplyDefOff));
    EXPECT_EQ(values.GetLong(MVI_DefProfilePntType), 2);

    values.SetLong(MVI_DefProfilePntType, 1);
    EXPECT_TRUE(values.StoreCfgSetData());
    // Read through an archive of its own, which shows that the values have reached the store and
    // not just the model.
    CPI::ConfigSetArchiveC renewed(ODM::DbApplicationC::AT_Tunneling, archiveId);
    bool isApplied = false;
    short kind = 0;
    EXPECT_TRUE(renewed.Load() && renewed.Read(isApplied) && renewed.Read(kind));
    EXPECT_TRUE(isApplied);
    EXPECT_EQ(kind, 1);
}

TEST_F(TunnelSetoutTest, KnowsBothChainages)
{
    auto& method = Start(new CheckProfileMethodC);
    method.GetSetoutModel()->SetChainage(MVI_DefSta, 120.0);
    for (const short profiles : {short{RoadBusinessConfig::TP_Vertical}, short{RoadBusinessConfig::TP_Perpendicular}}) {
        m_pSettings->SetItemVal(TunnelConfigModelC::MI_nTunnelProfileType, profiles);
        // 2 m above an axis that falls by 1.5 %, the leaning profile through the point meets the
        // axis 2 * 0.015 = 0.03 m earlier, at 99.97. Both chainages are given under either
        // setting, which only chooses the one for MVI_ActSta.
        const SetoutModelC& values = Measure(method, GetPlace(100.0, 1.0, 2.0));
        EXPECT_NEAR(values.GetChainage(MVI_ActStaVtl).GetDbl(), 100.0, 1e-4);
        EXPECT_NEAR(values.GetChainage(MVI_ActStaPrp).GetDbl(), 99.97, 1e-3);
        // Zero is TP_Vertical here.
        EXPECT_NEAR(values.GetChainage(MVI_ActSta).GetDbl(), profiles == 0 ? 100.0 : 99.97, 1e-3);
        EXPECT_NEAR(values.GetDouble(MVI_DelDistVtl).GetDbl(), 20.0, 1e-4);
        EXPECT_NEAR(values.GetDouble(MVI_DelDistPrp).GetDbl(), 20.03, 1e-3);
        Measure(method, {});
        EXPECT_FALSE(values.GetChainage(MVI_ActStaVtl).IsValid() || values.GetChainage(MVI_ActStaPrp).IsValid());
        EXPECT_FALSE(values.GetDouble(MVI_ActHgtCtlPrp).IsValid() || values.GetDouble(MVI_DelDistPrp).IsValid());
    }
}

TEST_F(TunnelSetoutTest, FindsThePointThatTheUserDefines)
{
    auto& method = Start(new StakeMethodC(STAKE_PROFILE));
    SetoutModelC& values = *method.GetSetoutModel();
    EXPECT_EQ(method.CalculateDefinedPoint(true), TunnelSetoutMethodI::ST_NoPoint) << "without a chainage";
    values.SetChainage(MVI_DefSta, 100.0);
    values.SetBool(MVI_ApplyDefOff, true);
    // Three ways to name one place, the right wall at the height of the axis: its length along the
    // outline, 0.6 of element 3 as a share of one, and half the roof plus 1.8 m from the top. The
    // offset of -0.1 then moves it inwards from 4.5 to 4.4 m.
    values.SetDouble(MVI_DefProfileOffset, -0.1);
    values.SetDouble(MVI_DefDistAlongProfile, 3.0 + ROOF + 1.8);
    values.SetLong(MVI_DefTunnelElement, 3);
    values.SetDouble(MVI_DefPercentAlongElement, 0.6);
    values.SetDouble(MVI_DefDistFromTop, ROOF / 2.0 + 1.8);
    for (const int definition : {TunnelSetoutMethodI::DEF_AlongProfile, TunnelSetoutMethodI::DEF_OnElement,
                                 TunnelSetoutMethodI::DEF_FromTop}) {
        SCOPED_TRACE(definition);
        values.SetLong(MVI_DefProfilePntType, definition);
        values.SetDouble(MVI_DefOff, 0.0);
        EXPECT_EQ(method.CalculateDefinedPoint(false), TunnelSetoutMethodI::ST_Done);
        ExpectDefined(values, GetPlace(100.0, 4.4, 0.0));
    }

    // Straight up and down from the axis, the profile leans: at the portal its floor reaches out of the tunnel.
    m_pSettings->SetItemVal(TunnelConfigModelC::MI_nTunnelProfileType, short{RoadBusinessConfig::TP_Perpendicular});
    // Without an offset the point lies on the lining itself.
    values.InitValue(MVI_DefProfileOffset);
    struct CaseT {
        double m_dChainage, m_dFromTop, m_dAbove;
    };
    // 0 from the top is the top at 6.3 m. Half the outline leads to the middle of the floor, and
    // the millionth less keeps it on the right-hand side. At chainage 0 that place lies at -1.2 *
    // 0.015 = -0.018 m in plan, before the axis begins.
    for (const CaseT& c : {CaseT{100.0, 0.0, 6.3}, {0.0, OUTLINE / 2.0 - 1e-6, -1.2}}) {
        SCOPED_TRACE(c.m_dChainage);
        values.SetChainage(MVI_DefSta, c.m_dChainage);
        values.SetDouble(MVI_DefDistFromTop, c.m_dFromTop);
        EXPECT_EQ(method.CalculateDefinedPoint(false), TunnelSetoutMethodI::ST_Done);
        const double inclination = std::atan(-0.015);
        GMP::Point3DC place = GetPlace(c.m_dChainage - c.m_dAbove * std::sin(inclination), 0.0, 0.0);
        place.SetZ(380.0 - 0.015 * c.m_dChainage + c.m_dAbove * std::cos(inclination));
        ExpectDefined(values, place);
    }
    EXPECT_TRUE(TakeMessages().empty());
}

TEST_F(TunnelSetoutTest, BringsDefinitionsBackIntoRange)
{
    auto& method = Start(new StakeMethodC(STAKE_PROFILE));
    SetoutModelC& values = *method.GetSetoutModel();
    values.SetChainage(MVI_DefSta, 100.0);
    values.SetBool(MVI_ApplyDefOff, true);
    values.SetDouble(MVI_DefProfileOffset, 0.0);
    // Used with values out of range, which are brought back to the nearest limit and reported. The
    // point is expected on the axis in these rounds, not on the lining.
    const auto calculate = [&](int definition) {
        values.SetLong(MVI_DefProfilePntType, definition);
        EXPECT_EQ(method.CalculateDefinedPoint(false), TunnelSetoutMethodI::ST_Done);
        ExpectDefined(values, GetPlace(100.0, 0.0, 0.0));
        return TakeMessages();
    };
    values.SetDouble(MVI_DefDistAlongProfile, 99.0);
    EXPECT_EQ(calculate(TunnelSetoutMethodI::DEF_AlongProfile), std::vector{7012U});
    EXPECT_NEAR(values.GetDouble(MVI_DefDistAlongProfile).GetDbl(), OUTLINE, 1e-6);

    values.SetDouble(MVI_DefDistAlongProfile, 99.0);
    // 29.137 m are 95.594 in the unit set here, and the message has to follow it. The setting is
    // global, so it is put back before a failed check could leave the test.
    UTL::UtilitySettingsC::Get().SetDistanceUnit(3);
    method.CalculateDefinedPoint(false);
    UTL::UtilitySettingsC::Get().SetDistanceUnit(0);
    const auto messages = GUI::ScreenC::Instance()->TakeMessages();
    ASSERT_EQ(messages.size(), 1U);
    EXPECT_NE(messages[0].m_strText.ToUtf8().find("95.594 ftUS."), std::string::npos);

    values.SetDouble(MVI_DefDistAlongProfile, -1.0);
    EXPECT_EQ(calculate(TunnelSetoutMethodI::DEF_AlongProfile), std::vector{7012U});
    EXPECT_EQ(values.GetDouble(MVI_DefDistAlongProfile), 0.0);
    // The lining has four elements, so 9 becomes 4.
    values.SetLong(MVI_DefTunnelElement, 9);
    values.SetDouble(MVI_DefPercentAlongElement, 0.5);
    EXPECT_EQ(calculate(TunnelSetoutMethodI::DEF_OnElement), std::vector{7009U});
    EXPECT_EQ(values.GetLong(MVI_DefTunnelElement), 4);
    // From the top it is half the outline either way, so -50 becomes -14.569.
    values.SetDouble(MVI_DefDistFromTop, -50.0);
    EXPECT_EQ(calculate(TunnelSetoutMethodI::DEF_FromTop), std::vector{7018U});
    EXPECT_NEAR(values.GetDouble(MVI_DefDistFromTop).GetDbl(), -OUTLINE / 2.0, 1e-3);

    // Silenced, the calculation still ends with the same state and point; only the message is
    // gone.
    method.IgnoreMessages(true);
    values.SetDouble(MVI_DefDistFromTop, 50.0);
    EXPECT_TRUE(calculate(TunnelSetoutMethodI::DEF_FromTop).empty());
}

TEST_F(TunnelSetoutTest, ShiftsTheDesign)
{
    auto& method = Start(new CheckProfileMethodC);
    ShiftToTheRight(0.5);
    const SetoutModelC& values = Measure(method, GetPlace(100.0, 4.4, 0.0));
    // The wall moves from 4.5 to 5.0 m, so the point at 4.4 m is 0.6 m inside.
    EXPECT_NEAR(values.GetDouble(MVI_ActProfileOffset).GetDbl(), -0.6, 1e-4);
    const GMP::Point3DC foot = GetPlace(100.0, 5.0, 0.0);
    EXPECT_NEAR(values.GetPt3D(MVI_ActProfilePnt).GetX(), foot.GetX(), 1e-4);
    EXPECT_NEAR(values.GetPt3D(MVI_ActProfilePnt).GetY(), foot.GetY(), 1e-4);

    // The lining grows by the tunnel's own shift: up to there it is excavated.
    m_pWizard->SetApplyShiftHoriz(false);
    m_pWizard->SetApplyShiftTunnel(true);
    m_pWizard->SetShiftBeginTunnel(0.3);
    // 0.3 m outwards puts the wall at 4.8, the top at 6.6 and the floor at -1.5 m. The last point
    // is 0.1 m from both edges, which holds only if the corner moves 0.3 m each way and not 0.3 m
    // along the diagonal.
    EXPECT_NEAR(Measure(method, GetPlace(100.0, 4.4, 0.0)).GetDouble(MVI_ActProfileOffset).GetDbl(), -0.4, 1e-4);
    EXPECT_NEAR(Measure(method, GetPlace(100.0, 0.0, 6.3)).GetDouble(MVI_ActProfileOffset).GetDbl(), -0.3, 1e-4);
    EXPECT_NEAR(Measure(method, GetPlace(100.0, 4.7, -1.4)).GetDouble(MVI_ActProfileOffset).GetDbl(), -0.1, 1e-4);
}

TEST_F(TunnelSetoutTest, DrawsTheProfileWithThePoint)
{
    auto& method = Start(new CheckProfileMethodC);
    method.SetActiveViewType(GSV::VT_CrossSection);
    const auto getUsage = [](const CrossSectionC& section, unsigned index, bool additional) {
        GMP::RefCountPtrC<RCL::SectionEdgeC> edge;
        EXPECT_TRUE(additional ? section.GetAdditionalEdge(index, edge) : section.GetEdge(index, edge));
        return edge.Cast<CrossSectionEdgeC>()->GetUsageType();
    };
    auto section = Measure(method, GetPlace(100.0, 4.4, 0.0)).GetSection();
    // The right wall, index 2, is nearest to the point and is drawn with a usage of its own. One
    // additional edge goes with it.
    EXPECT_EQ(getUsage(*section, 2, false), CrossSectionEdgeC::UT_Design);
    EXPECT_EQ(getUsage(*section, 0, false), CrossSectionEdgeC::UT_Profile);
    ASSERT_EQ(section->GetAdditionalEdgeCount(), 1U);
    EXPECT_EQ(getUsage(*section, 0, true), CrossSectionEdgeC::UT_Extension);

    m_pWizard->SetApplyShiftVert(true);
    m_pWizard->SetChainageEndVert(500.0);
    m_pWizard->SetChainageBeginVert(0.0);
    m_pWizard->SetShiftBeginVert(0.1);
    section = Measure(method, GetPlace(100.0, -4.4, 0.0)).GetSection();
    method.ModifyPlot();
    // With the vertical shift the additional edges grow from one to five. This time the point is
    // at the left wall, so index 0 is the one set apart.
    EXPECT_EQ(section->GetAdditionalEdgeCount(), 5U);
    EXPECT_EQ(getUsage(*section, 0, true), CrossSectionEdgeC::UT_Design);
    EXPECT_EQ(getUsage(*section, 2, true), CrossSectionEdgeC::UT_Profile);
}

TEST_F(TunnelSetoutTest, GuidesADrillRig)
{
    auto& method = Start(new StakeMethodC(STAKE_FACE));
    m_pSettings->SetItemVal(TunnelConfigModelC::MI_nJumboGuidanceType, short{1});
    m_pWizard->SetApplyJumboGuidance(true);
    m_pWizard->SetJumboGuidanceOption(true);
    SetoutModelC& values = Measure(method, GetPlace(100.0, 1.0, 2.0));
    values.SetChainage(MVI_JumboSta, 90.0);
    values.SetChainage(MVI_DefSta, 120.0);
    values.SetBool(MVI_ApplyDefOff, true);
    values.SetDouble(MVI_DefOff, 1.0);
    values.SetDouble(MVI_DefHgtDif, 2.0);
    values.SetDouble(MVI_JumboHzAngCorr, 0.0);
    values.SetDouble(MVI_JumboVtAngCorr, 0.05);
    EXPECT_EQ(method.CalculateDefinedPoint(false), TunnelSetoutMethodI::ST_Done);
    // The expected point is 20 m beyond chainage 120. Its height starts from the design there, 380
    // - 1.8 + 2 = 380.2 m, and rises by 20 * tan(0.05) = 1.001 m instead of falling with the axis.
    GMP::Point3DC rig = GetPlace(140.0, 1.0, 0.0);
    rig.SetZ(GetPlace(120.0, 1.0, 2.0).GetZ() + 20.0 * std::tan(0.05));
    ExpectDefined(values, rig);
    EXPECT_NEAR(values.GetDouble(MVI_JumboHosPntCtl).GetDbl(), 1.0, 1e-4);

    ShiftToTheRight(0.5);
    EXPECT_EQ(method.CalculateDefinedPoint(false), TunnelSetoutMethodI::ST_Done);
    // The defined point moves with the design to 1.0 + 0.5 = 1.5 m across, so a point measured
    // there has no way left to go sideways.
    EXPECT_NEAR(Measure(method, GetPlace(140.0, 1.5, 0.0)).GetDouble(MVI_DelHosPntStk).GetDbl(), 0.0, 1e-4);
}

TEST_F(TunnelSetoutTest, TurnsProfilesWithTheRoad)
{
    TurnProfiles(0.1);
    ASSERT_EQ(GetLayer().GetSuperElevationCount(), 1U);
    auto& method = Start(new CheckProfileMethodC);
    // Leaning by this angle, 4.4 m to the right become 4.378 m across and 0.438 m down. Turned
    // back that is (4.4, 0), 0.1 m inside the wall.
    const double angle = std::atan(0.1);
    // On the turned wall, 4.4 m to the right along the leaning road.
    const SetoutModelC& values = Measure(method, GetPlace(100.0, 4.4 * std::cos(angle), -4.4 * std::sin(angle)));
    EXPECT_NEAR(values.GetDouble(MVI_ActProfileRot).GetDbl(), angle, 1e-9);
    EXPECT_NEAR(values.GetDouble(MVI_ActProfileOffset).GetDbl(), -0.1, 1e-4);
    EXPECT_NEAR(values.GetDouble(MVI_ActHosRotPntCtl).GetDbl(), 4.4, 1e-4);
    EXPECT_NEAR(values.GetDouble(MVI_ActVosRotPntCtl).GetDbl(), 0.0, 1e-4);
    EXPECT_FALSE(Measure(method, GetPlace(-10.0, 4.4, 0.0)).GetDouble(MVI_ActHosRotPntCtl).IsValid())
        << "before the tunnel begins";
}

TEST_F(TunnelSetoutTest, StoresHowProfilesAreDrawn)
{
    TunnelLayerC& layer = GetLayer();
    EXPECT_TRUE(layer.IsProfileClockwise());
    EXPECT_TRUE(layer.StoreProfileDirection());
    // Unlike in Select, the direction is not determined after this reload, so it has to come from
    // what was stored.
    m_pWizard->ReloadLayer();
    EXPECT_TRUE(GetLayer().IsProfileClockwise());
}

TEST_F(TunnelSetoutTest, KeepsSettings)
{
    Start(new CheckProfileMethodC);
    EXPECT_EQ(m_pWizard->GetReflectorRadius(), 0.25);
    m_pWizard->SetReflectorRadius(0.1);
    m_pWizard->SetApplyShiftTunnel(true);
    m_pWizard->SetScanUnderbreakLimit(0.2);
    m_pWizard->SetTaskName("Lining");
    EXPECT_TRUE(m_pWizard->SetDefaultValuesToConfigSet());
    EXPECT_TRUE(m_pWizard->StoreTask(false));
    // The backup is taken at 0.1, so restoring undoes the 0.3.
    m_pWizard->InitTaskBackupData();
    m_pWizard->SetReflectorRadius(0.3);
    m_pWizard->RestoreTaskBackupValues();
    EXPECT_EQ(m_pWizard->GetReflectorRadius(), 0.1);

    const unsigned task = m_pWizard->GetCurrentTaskId();
    // Everything is reset and then brought back from two sources: radius and underbreak limit from
    // the configuration set, the shift of the tunnel from the task. The overbreak limit was not
    // set before storing and stays invalid.
    m_pWizard->Init(ObjectWizardModelC::WD_All);
    EXPECT_FALSE(m_pWizard->GetApplyShiftTunnel());
    EXPECT_TRUE(m_pWizard->GetDefaultValuesFromConfigSet());
    EXPECT_EQ(m_pWizard->GetReflectorRadius(), 0.1);
    EXPECT_EQ(m_pWizard->GetScanUnderbreakLimit(), 0.2);
    EXPECT_FALSE(m_pWizard->GetScanOverbreakLimit().IsValid());
    EXPECT_FALSE(m_pWizard->GetApplyShiftTunnel()) << "belongs to the task alone";
    m_pWizard->GetLayerFromDb();
    EXPECT_TRUE(m_pWizard->LoadTask(task));
    EXPECT_TRUE(m_pWizard->GetApplyShiftTunnel());
}

TEST_F(TunnelSetoutTest, StoresOfATaskWhatItsSetoutNeeds)
{
    struct TaskT {
        int m_iSetoutType;
        const char* m_szOwnField;
    };
    // Each type stands with a field that no task of the other two may contain.
    const TaskT tasks[] = {{STAKE_FACE, "_JumboLength"}, {SO_CheckProfile, "_ReflRadius"}, {552, "_ScanInterval"}};
    for (const TaskT& task : tasks) {
        SCOPED_TRACE(task.m_iSetoutType);
        Start(new StakeMethodC(task.m_iSetoutType));
        // Cleared before storing and set again before loading: only the task of type 552 holds the
        // limit and overwrites the 0.2 with its empty value. The others leave it alone.
        m_pWizard->SetScanUnderbreakLimit({});
        ASSERT_TRUE(m_pWizard->StoreTask(false));
        const unsigned id = m_pWizard->GetCurrentTaskId();
        const auto record = ODM::DbPointResultExtentC(GetJob(MODE)).Find(id);
        ODM::DbVariantC value;
        for (const TaskT& other : tasks) {
            // Comparing addresses tells whether the field is the task's own, so both loops have to
            // go over the same array by reference.
            EXPECT_EQ(record.GetGenericResult()->GetField(other.m_szOwnField, value), &other == &task);
        }
        EXPECT_TRUE(record.GetGenericResult()->GetField("_ShiftTunMethod", value));
        EXPECT_EQ(value.GetValueType(), API::VT_UChar);
        m_pWizard->SetScanUnderbreakLimit(0.2);
        EXPECT_TRUE(m_pWizard->LoadTask(id));
        EXPECT_EQ(m_pWizard->GetScanUnderbreakLimit().IsValid(), task.m_iSetoutType != 552);
    }
}

TEST_F(TunnelSetoutTest, KeepsTheResultsInTheJob)
{
    auto& method = Start(new CheckProfileMethodC);
    m_pWizard->SetApplyReflectorRadius(true);
    m_pWizard->SetApplyShiftTunnel(true);
    // The shift of the tunnel has no size yet, so the deviation is -0.1 + 0.25 = 0.15 with the
    // default radius. The 0.3 m set further down show up in the settings only.
    SetoutModelC& values = Measure(method, GetPlace(100.0, 4.4, 0.0));
    const auto application = ODM::DbApplicationC::Create(GetJob(), "Tunnel", 0, ODM::DbApplicationC::AT_Tunneling);
    const auto result = ODM::DbPointResultC::Create(GetJob(), "Tunnel", *application, *StorePoint("P1"));
    ASSERT_TRUE(values.StorePointResult(result));
    EXPECT_FALSE(values.StoreApplSettings()) << "without an application";
    values.SetDbApplication(application);
    m_pWizard->SetShiftBeginTunnel(0.3);
    m_pWizard->SetTaskName("Lining");
    ASSERT_TRUE(values.StoreApplSettings());

    const auto read = [](const auto& record, const char* key) {
        ODM::DbVariantC value;
        EXPECT_TRUE(record.GetGenericResult()->GetField(key, value)) << key;
        return value;
    };
    EXPECT_NEAR(read(result, "_DeltaTunnelSurf").GetDoubleVal(), 0.15, 1e-4);
    EXPECT_NEAR(read(result, "_ActDistAlogProf").GetDoubleVal(), 3.0 + ROOF + 1.8, 1e-3);
    EXPECT_NEAR(read(result, "_ReflectorRad").GetDoubleVal(), 0.25, 1e-9);
    EXPECT_NEAR(read(result, "_CurrentChainage").GetDoubleVal(), 100.0, 1e-4);
    EXPECT_STREQ(read(application, "_TaskType").GetStringVal(), "Check Profile");
    EXPECT_STREQ(read(application, "_ShiftTunnelTask").GetStringVal(), "Constant");
    EXPECT_EQ(read(application, "_ShiftTunnel").GetDoubleVal(), 0.3);
    EXPECT_STREQ(read(application, "_TunnelTaskName").GetStringVal(), "Lining");

    // Another task, in the same record.
    m_pWizard->SetApplyShiftTunnel(false);
    m_pWizard->SetTaskName({});
    // Storing into the same record must also remove fields that no longer apply; a size left
    // behind would contradict the method None.
    ASSERT_TRUE(values.StoreApplSettings());
    EXPECT_STREQ(read(application, "_ShiftTunnelTask").GetStringVal(), "None");
    ODM::DbVariantC left;
    EXPECT_FALSE(application.GetGenericResult()->GetField("_ShiftTunnel", left));
    EXPECT_FALSE(application.GetGenericResult()->GetField("_TunnelTaskName", left));
}

TEST_F(TunnelSetoutTest, ReadsAConfigurationSet)
{
    {
        // The order and types of these writes are the format. After the road settings and the
        // application, the profile type is the second integer and the upper limit the first
        // length; the lower limit comes last.
        CPI::ConfigSetArchiveC archive(ODM::DbApplicationC::AT_Tunneling, ODM::DbApplicationC::AT_Tunneling);
        archive.SetVersionNumber(4);
        RoadConfigModelC().Save(archive);
        archive.Write(unsigned{ODM::DbApplicationC::AT_Tunneling});
        for (const int number : {1, int{RoadBusinessConfig::TP_Perpendicular}}) {
            archive.Write(number);
        }
        archive.Write(0.05);
        for (const int number : {1, 2}) {
            archive.Write(number);
        }
        for (const double length : {0.4, 0.1}) {
            archive.Write(length);
        }
        for (const int number : {0, 1}) {
            archive.Write(number);
        }
        archive.Write(-0.03);
        ASSERT_TRUE(archive.Store());
    }
    // The settings were created by the fixture before this archive was stored, so they have to be
    // loaded explicitly.
    EXPECT_TRUE(m_pSettings->LoadConfigData());
    double limit = 0.0;
    short number = 0;
    EXPECT_TRUE(m_pSettings->GetItemVal(TunnelConfigModelC::MI_dQualityProfileLowerLimit, limit));
    EXPECT_EQ(limit, -0.03);
    EXPECT_TRUE(m_pSettings->GetItemVal(TunnelConfigModelC::MI_dQualityProfileUpperLimit, limit));
    EXPECT_EQ(limit, 0.05);
    EXPECT_TRUE(m_pSettings->GetItemVal(TunnelConfigModelC::MI_nTunnelProfileType, number));
    EXPECT_EQ(number, RoadBusinessConfig::TP_Perpendicular);
    EXPECT_TRUE(m_pSettings->GetItemVal(TunnelConfigModelC::MI_nJumboGuidanceType, number));
    EXPECT_EQ(number, 1);
}

TEST_F(TunnelSetoutTest, InterpolatesBetweenLinesAndArcs)
{
    // A flat ceiling becomes an arc; both ends keep their places.
    const auto layer = CreateLayer("Changing");
    const GMP::Point3DC left(-5.0, 3.0, GMP::UNDEFINED);
    const GMP::Point3DC right(5.0, 3.0, GMP::UNDEFINED);
    const GMP::LineC flat(left, right);
    GMP::CircularArcC arc;
    arc.Create(left, right, 10.0, true);
    AddProfile(layer, 100.0, {&flat});
    AddProfile(layer, 200.0, {&arc});
    Select(layer);
    Start(new CheckProfileMethodC);
    const auto getRadius = [&](double chainage) {
        CrossSectionC section;
        AddAxis(section);
        RCL::DoubleC rotation;
        EXPECT_EQ(GetLayer().ComputeProfileSection(chainage, section, rotation),
                  chainage < 100.0 ? TunnelLayerC::CE_NoProfile : TunnelLayerC::CE_None);
        GMP::RefCountPtrC<RCL::SectionEdgeC> edge;
        // 0 stands for no edge.
        return section.GetEdge(0, edge) ? edge.Cast<CrossSectionEdgeC>()->GetRadius() : 0.0;
    };
    EXPECT_EQ(getRadius(99.0), 0.0);
    // At 100 m the arc has no share yet, but the edge already counts as an arc, held to a radius
    // of 100000. Halfway it is 10 / sqrt(0.5) = 14.142, and past the last profile the shape stays
    // as it is.
    EXPECT_NEAR(getRadius(100.0), 100000.0, 1e-6);
    EXPECT_NEAR(getRadius(150.0), std::sqrt(200.0), 1e-9);
    EXPECT_NEAR(getRadius(200.0), 10.0, 1e-9);
    EXPECT_NEAR(getRadius(450.0), 10.0, 1e-9);
}

TEST_F(TunnelSetoutTest, AsksWhenThePointIsOutOfTolerance)
{
    auto& method = Start(new CheckProfileMethodC);
    m_pSettings->SetItemVal(TunnelConfigModelC::MI_nQualityCheckType, short{QUAL_Other});
    SetoutModelC& values = *method.GetSetoutModel();
    const auto ask = [&](double offset) {
        values.SetDouble(MVI_ActProfileOffset, offset);
        values.IsOutOfTolerance();
        return TakeMessages();
    };
    // The limit of 0.02 itself still passes on either side, and an undefined offset raises no
    // question.
    EXPECT_TRUE(ask(0.02).empty());
    EXPECT_TRUE(ask(-0.02).empty());
    EXPECT_TRUE(ask(GMP::UNDEFINED).empty());
    EXPECT_EQ(ask(0.021), std::vector{6617U});
    EXPECT_EQ(ask(-0.021), std::vector{6617U});
}

TEST_F(TunnelSetoutTest, CutsTheLayerBeforeASetoutBegins)
{
    // Across the axis at 100 m, where it has fallen to 378.5 m.
    CrossSectionC section;
    // No method has been started, so cutting must not rely on one. The left end of the floor is at
    // 378.5 - 1.2 = 377.3 m.
    GetLayer().CutLayer(GMP::LineC(GetPlace(100.0, 0.0, 0.0), GetPlace(100.0, 10.0, 0.0)), 100.0, section);
    EXPECT_EQ(GetLayer().GetLastCutError(), TunnelLayerC::CE_None);
    GMP::RefCountPtrC<RCL::SectionEdgeC> edge;
    ASSERT_TRUE(section.GetEdge(0, edge));
    EXPECT_EQ(edge->GetFirstNode()->GetOffset(), -4.5);
    EXPECT_NEAR(edge->GetFirstNode()->GetHeight().GetDbl(), 377.3, 1e-4);
}

TEST_F(TunnelSetoutTest, KeepsDefaultsWhereAConfigurationSetBreaksOff)
{
    CPI::ConfigSetArchiveC archive(ODM::DbApplicationC::AT_Tunneling, ODM::DbApplicationC::AT_Tunneling);
    archive.SetVersionNumber(4);
    RoadConfigModelC().Save(archive);
    archive.Write(4U);
    // The archive ends right after the profile type. That value is taken over, while the upper
    // limit, which would come next, keeps its default.
    for (const int number : {1, int{RoadBusinessConfig::TP_Perpendicular}}) {
        archive.Write(number);
    }
    ASSERT_TRUE(archive.Store());
    // LoadConfigData is not called here, so the constructor has to read the archive itself.
    const TunnelConfigModelC settings;
    short type = 0;
    double limit = 0.0;
    EXPECT_TRUE(settings.GetItemVal(TunnelConfigModelC::MI_nTunnelProfileType, type));
    EXPECT_EQ(type, RoadBusinessConfig::TP_Perpendicular);
    EXPECT_TRUE(settings.GetItemVal(TunnelConfigModelC::MI_dQualityProfileUpperLimit, limit));
    EXPECT_EQ(limit, 0.02);
}

}  // namespace
}  // namespace WPT
