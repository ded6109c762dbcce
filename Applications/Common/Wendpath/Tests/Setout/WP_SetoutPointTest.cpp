// All that a measured point learns of the centreline, and how far the road reaches beside it.

#include "GMP_CircularArc.h"
#include "GMP_TerrainModel.h"
#include "WP_SetoutTest.h"

#include <numbers>

namespace WP {
namespace {

using SetoutPointTest = SetoutTestC;

/// A quarter to the right from north to east, radius 100. Falls by 10 %. After 50 m chainage 1050 goes on as 2000.
GMP::RefCountPtrC<RoadStringlineC> MakeFallingCurve()
{
    // A quarter circle of radius 100 is 100 π/2 = 157.0796 m long. The profile spans the same
    // length, as its x is the distance along the line and its y the height: it goes from 100 down
    // to 100 - 15.7080 = 84.2920.
    constexpr double length = 157.079632679;

    GMP::CircularArcC arc;
    // The centre lies at 100, 0, so the place at an angle a (in radians) is 100 a metres along, at
    // 100 - 100 cos a, 100 sin a. The expected figures of both curve tests follow from this.
    EXPECT_EQ(arc.Create({0, 0, 0}, {100, 100, 0}, 100.0, true), S_OK);
    auto* const polyline = new GMP::Polyline3DC;
    RCL::StringlineSourceC source;
    source.uniqueId = 1;
    source.startChainage = 1000.0;
    // The new chainage comes first and the one it replaces second, so 100 m along reads 2050.
    source.equations = {{2000.0, 1050.0}};
    source.polyline = GMP::RefCountPtrC<GMP::PolycurveC>(polyline);
    // The raw pointer stays good after the hand-over, because source.polyline holds a reference
    // while the segments are added.
    polyline->AddSegment(arc);
    polyline->GetProfile()->AddSegment(GMP::LineC({0, 100, 0}, {length, 100 - 0.1 * length, 0}));
    GMP::RefCountPtrC<RoadStringlineC> line(new RoadStringlineC);
    line->Define(source);
    return line;
}

// The foot of the point is 92.7295 m along, which is 42.7295 m past the jump and so 2042.7295. The
// design height there is 100 - 9.2730 = 90.7270.
TEST_F(SetoutPointTest, InsideAFallingCurve)
{
    // 3 m to the right and 2 m above; the radius to the point is a 3-4-5 triangle's long side: acos 0.6 = 0.927295218.
    const GMP::Point3DC point(100 - 97 * 0.6, 97 * 0.8, 92.727047820);
    // Both distances to the end are 157.0796 - 92.7295 = 64.3501. MVI_ActVtlLenPntCtl counts on
    // from 1000 without the jump. The end lies at 84.2920, and the last value is that less the
    // measured height: 84.2920 - 92.7270 = -8.4350.
    const std::pair<int, double> expected[] = {
        {MVI_DelSta, 7.270478200},           // to 2050, 100 m along
        {MVI_ActHosPntCtl, 3.0},             //
        {MVI_ActVosPntCtl, 2.0},             //
        {MVI_ActSqrVosPntCtl, 1.990074380},  // 2 cos atan 0.1
        {MVI_ActHgtCtl, 90.727047820},       //
        {MVI_ActTngCtl, 0.927295218},        //
        {MVI_ActRadCtl, 100.0},              //
        {MVI_ActRatXslCtl, 1.670464979},     // π/2 + atan 0.1
        {MVI_DelStaNeaHzTng, 64.350110879},  // behind the middle: to the end
        {MVI_DelStaNeaVtTng, 64.350110879},  //
        {MVI_ActVtlLenPntCtl, 1092.729521800},
        {MVI_HgtNeaVtTng, 84.292036732},
        {MVI_DelHgtNeaVtTng, -8.435011088},
    };
    UseRoad(MakeFallingCurve());
    TestSetoutMethodC& method = Start(SO_StakeStringline);
    // Set before measuring, as MVI_DelSta is this chainage less the measured one: 2050 - 2042.7295
    // = 7.2705.
    method.GetSetoutModel()->SetChainage(MVI_DefSta, 2050.0);
    const SetoutModelC& values = Measure(method, point);
    EXPECT_NEAR(values.GetChainage(MVI_ActSta).GetDbl(), 2042.729521800, 1e-6);
    EXPECT_EQ(values.GetLong(MVI_ActTypCtl), RCL::ET_Circle);
    for (const auto& [id, value] : expected) {
        EXPECT_NEAR(values.GetDouble(id).GetDbl(), value, 1e-6) << id;
    }
}

// The foot is sought along the given direction and not square to the curve. At northing 77.6 the
// curve has the angle asin 0.776 = 0.8883, which is 88.83 m along at x = 100 - 63.0733 = 36.9267.
// The offset is therefore 41.8 - 36.9267 = 4.8733, where the square one would be 3.
TEST_F(SetoutPointTest, AcrossACurveInADirectionOfTheUsersOwn)
{
    UseRoad(MakeFallingCurve());
    TestSetoutMethodC& method = Start(SO_StakeStringline);
    SetoutModelC& model = *method.GetSetoutModel();
    model.SetChainage(MVI_DefSta, 2050.0);
    model.SetBool(MVI_ApplyDefOff, true);
    model.SetBool(MVI_UseDefDirOff, true);
    model.SetDouble(MVI_DefDirOff, 0.0);  // east
    // Counted from east against the clock, unlike the bearing in MVI_ActTngCtl: 100 m along the
    // bearing is 1, and π/2 - 1 = 0.5708. The defined point is the place on the curve at that
    // distance.
    model.SetDouble(MVI_DefTngCtl, 0.570796327);
    model.SetPt3D(MVI_DefPntCtl, {45.969769413, 84.147098481, 90});

    // Due west the curve is met where its radius rises by asin 0.776.
    const SetoutModelC& values = Measure(method, {41.8, 77.6, 92});
    EXPECT_NEAR(values.GetDouble(MVI_ActHosPntCtl).GetDbl(), 4.873290702, 1e-6);
    EXPECT_NEAR(values.GetChainage(MVI_ActSta).GetDbl(), 2038.829900952, 1e-6);
    EXPECT_NEAR(values.GetDouble(MVI_ActTngCtl).GetDbl(), 0.888299009, 1e-6);
    EXPECT_NEAR(values.GetDouble(MVI_ActVosPntCtl).GetDbl(), 92 - 91.117009905, 1e-6);
    // The line runs on past the user and ends 10 m east of the curve, at 36.9267 + 10 = 46.9267.
    const GMP::LineC offsetLine = values.GetLine(MVI_ActOffLineCtl);
    ASSERT_FALSE(offsetLine.IsEmpty());
    EXPECT_NEAR(offsetLine.GetToPoint()->GetX(), 46.926709298, 1e-6);
    EXPECT_NEAR(offsetLine.GetToPoint()->GetY(), 77.6, 1e-6);
}

// There is no chainage before the start, yet the guides still use the direction of the road: from
// 4, -3 the target at 5, 10 is 13 m ahead and 1 m to the right.
TEST_F(SetoutPointTest, BeforeTheRoadTheUserIsLedToItAndSeesTheGround)
{
    // The road runs north from 5, 0. The user stands 3 m before it and 1 m to its left, on the upper left triangle.
    ASSERT_TRUE(Activate("Site", ABL::AppSystemInfoC::JM_DtmJob));
    ODM::DbFeatureC::Create(GetJob(ABL::AppSystemInfoC::JM_DtmJob), "Terrain",
                            new GMP::TerrainModelC({0, -10, 4, 10, -10, 4, 10, 0, 4, 0, 0, 4}, {0, 1, 2, 0, 2, 3}));
    ASSERT_TRUE(m_pWizard->GetDTMFromDb());
    // Both settings get the same value, so the guides follow the alignment whichever of the two is
    // read.
    for (const int item : {RoadConfigModelC::MI_nOPTOrientateType, RoadConfigModelC::MI_nGPSOrientateType}) {
        ASSERT_TRUE(m_pSettings->SetItemVal(item, static_cast<short>(ORIENTATE_Alignment)));
    }
    UseRoad({{{5, 0, 5}, {5, 100, 5}}});
    TestSetoutMethodC& method = Start(SO_CheckLayer);
    method.IgnoreMessages(true);
    method.SetActiveViewType(GSV::VT_CrossSection);
    method.GetSetoutModel()->SetDouble(MVI_DefEst, 5.0);
    method.GetSetoutModel()->SetDouble(MVI_DefNor, 10.0);
    const SetoutModelC& values = Measure(method, {4, -3, 5});
    EXPECT_FALSE(values.GetChainage(MVI_ActSta).IsValid());
    EXPECT_NEAR(values.GetDouble(MVI_Bul1).GetDbl(), 13, 1e-9);
    EXPECT_NEAR(values.GetDouble(MVI_BulHz).GetDbl(), 1, 1e-9);

    ASSERT_EQ(values.GetSection()->GetAdditionalEdgeCount(), 1U);
    GMP::RefCountPtrC<RCL::SectionEdgeC> ground;
    ASSERT_TRUE(values.GetSection()->GetAdditionalEdge(0, ground));
    // The triangles meet in the diagonal from 0, -10 to 10, 0. At northing -3 the upper left one
    // reaches from x = 0 to x = 7, so the edge covers the triangle under the user and not the
    // whole 10 m. The absolute value leaves the order of the nodes open.
    EXPECT_NEAR(std::abs((ground->GetFirstNode()->GetOffset() - ground->GetSecondNode()->GetOffset()).GetDbl()), 7,
                1e-9);
}

// Only the first case lies beside a line. 105 falls into the gap between the two pieces, -1 and
// 201 are a metre beyond the ends, and the last case has no point at all.
TEST_F(SetoutPointTest, ProposesTheChainageBesideTheUser)
{
    UseRoad({{{0, 0, 5}, {0, 100, 5}}, {{0, 110, 5}, {0, 200, 5}}});
    TestSetoutMethodC& method = Start(SO_StakeLayer);
    const std::pair<GMP::Point3DC, RCL::DoubleC> cases[] = {
        {{3, 150, 6}, 1150.0}, {{3, 105, 6}, {}}, {{3, -1, 6}, {}}, {{3, 201, 6}, {}}, {{}, {}},
    };
    for (const auto& [point, expected] : cases) {
        SCOPED_TRACE(point.GetY());
        method.GetSetoutModel()->SetPt3D(MVI_ActPnt, point);
        // Begins with a valid chainage, so that a refusal has to clear it as well as return false.
        RCL::ChainageC chainage = 1020.0;
        EXPECT_EQ(method.CalcDefaultDefChainage(chainage), expected.IsValid());
        EXPECT_EQ(chainage.IsValid(), expected.IsValid());
        if (expected.IsValid()) {
            EXPECT_NEAR(chainage.GetDbl(), expected.GetDbl(), 1e-9);
        }
    }
}

TEST_F(SetoutPointTest, SectionsOfAllLayersOrOfTheChosenLines)
{
    UseSampleRoad();
    // Starts a method of the given type, measures twice and returns one list of node offsets for
    // each section left after the second point. Sections that piled up from one point to the next
    // would show as additional lists.
    const auto measure = [this](int setoutType) {
        TestSetoutMethodC& method = Start(setoutType);
        std::vector<std::vector<double>> offsets;
        for (const double ahead : {0.0, 10.0}) {  // the second point finds the sections of the first
            offsets.clear();
            Measure(method, {600066.57689 + ahead * 0.642787610, 5200074.67608 + ahead * 0.766044443, 423.0});
            GMP::RefCountPtrC<CrossSectionC> section;
            for (unsigned i = 0; method.GetSetoutModel()->GetSectionCollection()->GetItem(i, section); ++i) {
                offsets.emplace_back();
                GMP::RefCountPtrC<RCL::SectionNodeC> node;
                for (unsigned j = 0; section->GetNode(j, node); ++j) {
                    // Rounded to millimetres, so that whole lists can be compared for equality.
                    offsets.back().push_back(std::round(node->GetOffset().GetDbl() * 1000) / 1000);
                }
            }
        }
        return offsets;
    };
    using OffsetsT = std::vector<std::vector<double>>;
    EXPECT_EQ(measure(SO_CheckLayer), (OffsetsT{{-4.5, -3.5, 0, 3.5, 4.5}}));
    m_pSettings->SetAllXSectionLayersVisible(true);
    EXPECT_EQ(measure(SO_CheckSlope), (OffsetsT{{-4.5, -3.5, 0, 3.5, 4.5}, {-5, 0, 0, 5}, {-6, 0, 0, 6}}));

    GMP::RefCountPtrC<RCL::SectionNodeC> edge;
    // Index 1 is the method that measured all layers just before. Node 4 is the last of the five
    // in its section, the line at 4.5 that reappears in the final check.
    ASSERT_TRUE(m_pConfig->m_methods.GetSetoutMethodByIndex(1)->GetSetoutModel()->GetSection()->GetNode(4, edge));
    ASSERT_TRUE(
        m_pWizard->SetSelectedLine({edge->GetStringlineId(), SD_RoadJob, nullptr}, ObjectWizardModelC::LINE_2nd));
    EXPECT_EQ(measure(SO_CheckIndividualStringline), (OffsetsT{{0}}));
    m_pWizard->SetCalcProjToSecondLine(true);
    EXPECT_EQ(measure(SO_CheckIndividualSlope), (OffsetsT{{0, 4.5}}));
}

// The using declarations make the two calculations callable from the test, whatever access the
// base class gives them.
class LimitsMethodC : public TestSetoutMethodC {
public:
    using SetoutMethodI::CalcRoadLimits;
    using SetoutMethodI::GetCrossSectionRoadBorders;
    using TestSetoutMethodC::TestSetoutMethodC;
};

// The corridor of 5.5 counts from the centreline and takes in the lines from -5 to 2, hence a
// width of 7. Counted from the user, who stands at offset 1, it would reach only from -2 to 2. One
// method serves all bearings, so limits left over from the road before would show.
TEST_F(SetoutPointTest, TheRoadReachesToItsOutermostLinesWhicheverWayItRuns)
{
    auto* const method = new LimitsMethodC(SO_CheckLayer);
    ASSERT_TRUE(m_pConfig->m_methods.AddSetoutMethod(method));
    ASSERT_TRUE(m_pConfig->m_methods.SetActiveSetoutMethod(SO_CheckLayer));
    ASSERT_TRUE(m_pSettings->SetItemVal(RoadConfigModelC::MI_dWorkingCorridor, 5.5));
    for (int degrees = 0; degrees < 360; degrees += 15) {
        SCOPED_TRACE(degrees);
        // Over 200 m the tilt moves a coordinate by about 4e-9 m. That is far below the tolerance,
        // but a double of this size still resolves it.
        const double bearing =
            degrees * std::numbers::pi / 180 - 2e-11;  // computed coordinates are never quite straight
        // A positive offset lies to the right of the direction in which the line runs.
        const auto getPlace = [bearing](double along, double offset) {
            return GMP::Point3DC(600012.34 + along * std::sin(bearing) + offset * std::cos(bearing),
                                 5200056.78 + along * std::cos(bearing) - offset * std::sin(bearing), 400);
        };
        UseRoad({{getPlace(0, 0), getPlace(200, 0)}});
        unsigned id = 1;
        for (const double offset : {-8.0, -5.0, -2.0, 2.0, 8.0}) {
            ASSERT_TRUE(m_pWizard->GetSelectedLayer()->AddStringline(
                MakeRoadLine(++id, {{getPlace(0, offset), getPlace(200, offset)}})));
        }
        for (const double along : {33.3, 66.6, 123.4}) {
            Measure(*method, getPlace(along, 1));
            ASSERT_EQ(method->CalcRoadLimits(), 0);
            GMP::LineC borders;
            ASSERT_EQ(method->GetCrossSectionRoadBorders(borders), 0);
            EXPECT_NEAR(borders.GetLength(), 7, 1e-6);
        }
    }
}

}  // namespace
}  // namespace WP
