// What a measured point gets on a road, and how the user hears of what it doesn't get.

#include "GMP_TerrainModel.h"
#include "TPI_InstrumentSetup.h"
#include "TPI_MeasData.h"
#include "TST_ExpectedReport.h"
#include "WP_OptInformation.h"
#include "WP_SetoutTest.h"

namespace WP {
namespace {

using SetoutMethodTest = SetoutTestC;

// A quarter turn in radians, used in two senses below. Grades are compared as angles from the
// vertical, so a level road gives this value and a climb gives less: 2.5 % is LEVEL - atan(0.025)
// = LEVEL - 0.024994793. As a bearing, counted clockwise from north, it is east.
constexpr double LEVEL = 1.570796327;

// Checks the whole set of results against one road with straights, a curve, a crest and a chainage
// equation. The horizontal shift is switched on so that its interpolation is covered by the same
// points.
TEST_F(SetoutMethodTest, PointsBesideTheSampleRoad)
{
    UseSampleRoad();
    TestSetoutMethodC& method = Start(SO_CheckLayer);
    m_pWizard->SetApplyShiftHoriz(true);
    m_pWizard->SetShiftHoriz(SHF_Linear);
    m_pWizard->SetChainageBeginHoriz(1000.0);
    m_pWizard->SetChainageEndHoriz(1200.0);
    m_pWizard->SetShiftBeginHoriz(0.1);
    m_pWizard->SetShiftEndHoriz(0.3);
    // Past the end of the range the last shift is held and not extrapolated. At 1100 the linear
    // shift is 0.1 + 0.2 * 100/200 = 0.2; at 1500 and 2850 it stays at 0.3.
    m_pWizard->SetBeforeAfterHoriz(BA_Continue);

    // Distances to the nearest tangent point are signed: negative if it lies behind the point,
    // positive if ahead. On the first straight it lies 100 m back at height 420, so the road is at
    // 420 + 0.025 * 100 = 422.5 and a point at 423.0 is 0.5 above it. On the last straight it lies
    // 100 m ahead at 416.85, which puts the road at 415.85.
    struct CaseT {
        const char* m_szName;
        GMP::Point3DC m_point;
        double m_dChainage, m_dOffset, m_dAbove;
        double m_dBearing, m_dGrade;
        double m_dToHzTangent, m_dToVtTangent, m_dTangentHeight;
        double m_dShift;
    };
    // First straight: 40°, 2.5 %. Right curve of 300 m behind an 80 m clothoid: 40° + 80/600 + 120/300; the crest's
    // top. Last straight: 1.1 to the right and 1.2 to the left in all, 1 %.
    const CaseT cases[] = {
        {"first straight, right",
         {600066.57689, 5200074.67608, 423.0},
         1100,
         3,
         0.5,  //
         0.698131701,
         LEVEL - 0.024994793,
         -100,
         -100,
         420,
         0.2},
        {"first straight, left",
         {600062.74667, 5200077.89002, 422.0},
         1100,
         -2,
         -0.5,  //
         0.698131701,
         LEVEL - 0.024994793,
         -100,
         -100,
         420,
         0.2},
        {"right curve, inside",
         {600350.16798, 5200347.09398, 432.25},
         1500,
         3,
         1.0,  //
         1.231465034,
         LEVEL,
         -120,
         -100,
         430,
         0.3},
        {"last straight, behind the equation",
         {601411.20481, 5200935.91269, 416.0},
         2850,
         -2,
         0.15,  //
         0.598131701,
         LEVEL - 0.009999667,
         100,
         100,
         416.85,
         0.3},
    };
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_szName);
        const SetoutModelC& values = Measure(method, c.m_point);
        EXPECT_NEAR(values.GetChainage(MVI_ActSta).GetDbl(), c.m_dChainage, 1e-4);
        EXPECT_NEAR(values.GetDouble(MVI_ActHosPntCtl).GetDbl(), c.m_dOffset, 1e-4);
        EXPECT_NEAR(values.GetDouble(MVI_ActVosPntCtl).GetDbl(), c.m_dAbove, 1e-4);
        // The road's own height follows from the case: the measured height less what the point
        // lies above the road, for example 432.25 - 1.0 = 431.25 in the curve.
        EXPECT_NEAR(values.GetDouble(MVI_ActHgtCtl).GetDbl(), c.m_point.GetZ() - c.m_dAbove, 1e-4);
        EXPECT_NEAR(values.GetDouble(MVI_ActTngCtl).GetDbl(), c.m_dBearing, 1e-6);
        EXPECT_NEAR(values.GetDouble(MVI_ActRatXslCtl).GetDbl(), c.m_dGrade, 1e-6);
        EXPECT_NEAR(values.GetDouble(MVI_DelStaNeaHzTng).GetDbl(), c.m_dToHzTangent, 1e-4);
        EXPECT_NEAR(values.GetDouble(MVI_DelStaNeaVtTng).GetDbl(), c.m_dToVtTangent, 1e-4);
        EXPECT_NEAR(values.GetDouble(MVI_HgtNeaVtTng).GetDbl(), c.m_dTangentHeight, 1e-4);
        EXPECT_NEAR(values.GetDouble(MVI_ShiftHorz).GetDbl(), c.m_dShift, 1e-6);
        // The vertical shift was never switched on, so it has to be exactly zero, whatever the
        // horizontal one does.
        EXPECT_EQ(values.GetDouble(MVI_ShiftVert).GetDbl(), 0.0);
    }

    // The surface at the last point: 2.5 % to both sides.
    const auto section = method.GetSetoutModel()->GetSection();
    // An assertion, as the loop below reads five nodes by index. They are expected from left to
    // right, with the centreline in the middle.
    ASSERT_EQ(section->GetNodeCount(), 5U);
    const double offsets[] = {-4.5, -3.5, 0.0, 3.5, 4.5};
    for (unsigned i = 0; i < 5; ++i) {
        GMP::RefCountPtrC<RCL::SectionNodeC> node;
        ASSERT_TRUE(section->GetNode(i, node));
        EXPECT_NEAR(node->GetOffset().GetDbl(), offsets[i], 1e-3);
        // The centreline is at 415.85 here, so the nodes at 3.5 are expected at 415.85 - 0.0875 =
        // 415.7625 and the outer ones at 415.7375. The absolute value makes both sides fall away
        // from the centre.
        EXPECT_NEAR(node->GetHeight().GetDbl(), 415.85 - 0.025 * std::abs(offsets[i]), 1e-3);
    }
    EXPECT_TRUE(TakeMessages().empty());
}

// Turns the same layout through the four directions, so that a swapped axis or a wrong sign shows
// up in at least one of them. Heading north, right is +x; heading east, it is -y.
TEST_F(SetoutMethodTest, OffsetsArePositiveToTheRightOfTravel)
{
    // Two kilometres of road in each direction of the compass; the point lies 10 m ahead and 3 m to the right.
    struct CaseT {
        const char* m_szName;
        GMP::Point3DC m_end, m_point;
        double m_dBearing;
    };
    const CaseT cases[] = {
        {"north", {0, 2000, 5}, {3, 10, 6}, 0.0},
        {"east", {2000, 0, 5}, {10, -3, 6}, 1.570796327},
        {"south", {0, -2000, 5}, {-3, -10, 6}, 3.141592654},
        {"west", {-2000, 0, 5}, {-10, 3, 6}, 4.712388980},
    };
    TestSetoutMethodC& method = Start(SO_CheckLayer);
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_szName);
        // The road is replaced while the method keeps running, so nothing of the former direction
        // may survive in the results. Chainage starts at 1000, hence 1010 for a point 10 m ahead.
        UseRoad({{{0, 0, 5}, c.m_end}});
        const SetoutModelC& values = Measure(method, c.m_point);
        EXPECT_NEAR(values.GetChainage(MVI_ActSta).GetDbl(), 1010, 1e-9);
        EXPECT_NEAR(values.GetDouble(MVI_ActHosPntCtl).GetDbl(), 3, 1e-9);
        // Comparing the cosine of the difference lets bearings pass that differ by a full turn,
        // such as 0 and 2 pi for north. The tolerance of 1e-9 in the cosine allows about 4.5e-5
        // rad.
        EXPECT_NEAR(std::cos(values.GetDouble(MVI_ActTngCtl).GetDbl() - c.m_dBearing), 1, 1e-9);
        const GMP::LineC offsetLine = values.GetLine(MVI_ActOffLineCtl);
        ASSERT_FALSE(offsetLine.IsEmpty());
        // The offset line doesn't end at the measured point, which is 3 m from the road; its end
        // is 7 m away from that point.
        EXPECT_NEAR(GMP::PlanDistance(*offsetLine.GetToPoint(), c.m_point), 7, 1e-9);
    }
}

// Guards against stale results: a point that can't be projected must clear what the point before
// it left in the model, instead of leaving numbers on display that belong to another place.
TEST_F(SetoutMethodTest, WhereThereIsNoRoadNothingIsLeftOfThePointBefore)
{
    // Two pieces with a gap from 100 to 110, so that a point can be without a road between the
    // ends as well as before and beyond them.
    UseRoad({{{0, 0, 5}, {0, 100, 5}}, {{0, 110, 5}, {0, 200, 5}}});
    TestSetoutMethodC& method = Start(SO_CheckLayer);
    // A constant vertical shift gives MVI_ShiftVert a value other than zero on the road, so that
    // its clearing can be seen too.
    m_pWizard->SetApplyShiftVert(true);
    m_pWizard->SetShiftVert(SHF_Constant);
    m_pWizard->SetChainageBeginVert(1000.0);
    m_pWizard->SetChainageEndVert(1200.0);
    m_pWizard->SetShiftBeginVert(0.05);
    // Points off the road would otherwise raise messages. The check at the end of the test proves
    // that none gets through.
    method.IgnoreMessages(true);

    struct CaseT {
        const char* m_szName;
        GMP::Point3DC m_point;
    };
    const CaseT cases[] = {
        {"in the gap", {3, 105, 6}},
        {"before the start", {3, -20, 6}},
        {"beyond the end", {3, 230, 6}},
        {"no position", {}},
    };
    // Clearing must not depend on whether points come in continuously or singly.
    for (const bool isContinuous : {true, false}) {
        m_pRoadModel->SetContinuous(isContinuous);
        for (const CaseT& c : cases) {
            SCOPED_TRACE(c.m_szName);
            // Measures a good point before each bad one, so that the model is filled again and
            // each case has something to clear. The shift stands for the rest as proof that it was
            // filled.
            EXPECT_NEAR(Measure(method, {3, 150, 6}).GetDouble(MVI_ShiftVert).GetDbl(), 0.05, 1e-9);
            const SetoutModelC& values = Measure(method, c.m_point);
            EXPECT_FALSE(values.GetChainage(MVI_ActSta).IsValid());
            EXPECT_TRUE(values.GetPt3D(MVI_ActPrjPntCtl).IsEmpty());
            EXPECT_TRUE(values.GetSection()->IsEmpty());
            // Validity is tested and not the value, as zero would be a believable offset or
            // height. The id is printed because the loop gives no other hint of which result was
            // left over.
            for (const int id : {MVI_ActHosPntCtl, MVI_ActVosPntCtl, MVI_ActVosPntCtlCF, MVI_ActSqrVosPntCtl,
                                 MVI_ActHgtCtl, MVI_ActRatXslCtl, MVI_ActRadCtl, MVI_DelStaNeaHzTng, MVI_DelStaNeaVtTng,
                                 MVI_ActVtlLenPntCtl, MVI_HgtNeaVtTng, MVI_ShiftVert}) {
                EXPECT_FALSE(values.GetDouble(id).IsValid()) << id;
            }
        }
    }
    EXPECT_TRUE(TakeMessages().empty());
}

// The point lies between two legs of the same road, so the nearest leg and the one meant by the
// user differ.
TEST_F(SetoutMethodTest, ADefinedChainageChoosesThePlaceAndTellsTheWayThere)
{
    // Out and back, 20 m apart.
    UseRoad({{{0, 0, 5}, {0, 100, 5}, {20, 100, 5}, {20, 0, 5}}});
    TestSetoutMethodC& method = Start(SO_StakeStringline);
    SetoutModelC& model = *method.GetSetoutModel();
    const SetoutModelC& values = Measure(method, {4, 40, 6});
    EXPECT_NEAR(values.GetChainage(MVI_ActSta).GetDbl(), 1040, 1e-9);
    // Without a defined chainage there is no target, so the distance to it is invalid and not
    // zero.
    EXPECT_FALSE(values.GetDouble(MVI_DelSta).IsValid());

    // 1200 lies on the way back: 100 m out, 20 m across, then 80 m of the last leg. The point at y
    // = 40 projects onto that leg at 100 + 20 + 60 = 180, so 1180, and 20 m are still to go.
    // Travel there is southward, so x = 4 is 16 m to the right of x = 20.
    model.SetChainage(MVI_DefSta, 1200.0);
    // The returned model isn't needed: values refers to the model of this method and shows the new
    // results.
    Measure(method, {4, 40, 6});
    EXPECT_NEAR(values.GetChainage(MVI_ActSta).GetDbl(), 1180, 1e-9);
    EXPECT_NEAR(values.GetDouble(MVI_ActHosPntCtl).GetDbl(), 16, 1e-9);
    EXPECT_NEAR(values.GetDouble(MVI_DelSta).GetDbl(), 20, 1e-9);
}

// Checks that the projection follows the direction set by the user and not the perpendicular. From
// (3, 53) back along north-east the centreline is met at (0, 50), so the chainage is 1050 and the
// offset 3 * sqrt(2) = 4.2426. At right angles it would be 1053 and 3.
TEST_F(SetoutMethodTest, OffsetsInADirectionOfTheUsersOwn)
{
    UseRoad({{{0, 0, 5}, {0, 100, 5}}});
    TestSetoutMethodC& method = Start(SO_StakeStringline);
    SetoutModelC& model = *method.GetSetoutModel();
    model.SetChainage(MVI_DefSta, 1060.0);
    model.SetBool(MVI_ApplyDefOff, true);
    model.SetBool(MVI_UseDefDirOff, true);
    model.SetDouble(MVI_DefDirOff, LEVEL / 2);  // north-east: ahead and to the right
    model.SetDouble(MVI_DefTngCtl, LEVEL);
    // The control point has to fit the defined chainage: 60 m from the start at 1000 is 1060.
    model.SetPt3D(MVI_DefPntCtl, {0, 60, 5});
    const SetoutModelC& values = Measure(method, {3, 53, 6});
    EXPECT_NEAR(values.GetChainage(MVI_ActSta).GetDbl(), 1050, 1e-6);
    EXPECT_NEAR(values.GetDouble(MVI_ActHosPntCtl).GetDbl(), 4.242640687, 1e-6);
    // From the point 7 m on and 3 m to the left: atan(3/7).
    EXPECT_NEAR(values.GetDouble(MVI_ActDirPntDefTng).GetDbl(), 0.404891786, 1e-6);
}

// Covers both answers, each with a different kind of checking method. A point within the line must
// not raise the question, and the answer given at the first point beyond the end must serve for
// the points after it.
TEST_F(SetoutMethodTest, TheUserIsAskedOnceWhetherALineGoesOn)
{
    constexpr int KEY_Both = 1 << 1;
    constexpr int KEY_No = 1 << 3;
    for (const int answer : {KEY_No, KEY_Both}) {
        SCOPED_TRACE(answer);
        UseRoad({{{0, 0, 5}, {0, 100, 6}}});
        TestSetoutMethodC& method = Start(answer == KEY_No ? SO_CheckLayer : SO_CheckStringline);
        Measure(method, {1, 50, 6});
        EXPECT_TRUE(TakeMessages().empty());

        // The answer has to be queued before measuring, as the question comes up inside Measure.
        GUI::ScreenC::Instance()->AnswerNext(answer);
        Measure(method, {1, 120, 6});
        EXPECT_EQ(TakeMessages(), std::vector<unsigned>{6601});
        // No answer is queued for this point. The chainage therefore shows that the first one was
        // remembered: none after a no, 1130 on the extended line after a yes.
        const SetoutModelC& values = Measure(method, {1, 130, 6});
        EXPECT_TRUE(TakeMessages().empty());
        EXPECT_EQ(values.GetChainage(MVI_ActSta).IsValid(), answer == KEY_Both);
        if (answer == KEY_Both) {
            EXPECT_NEAR(values.GetChainage(MVI_ActSta).GetDbl(), 1130, 1e-6);
            EXPECT_NEAR(values.GetDouble(MVI_ActHosPntCtl).GetDbl(), 1, 1e-6);
        }
    }
}

// Switching the expansion of lines off and on has to forget the former answer, in both directions:
// the sequence no, yes, no would fail if either a refusal or a consent stuck.
TEST_F(SetoutMethodTest, WhoSaidNoIsAskedAgainWhenLinesAreToGoOnAgain)
{
    constexpr int KEY_Both = 1 << 1;
    constexpr int KEY_No = 1 << 3;
    UseRoad({{{0, 0, 5}, {0, 100, 6}}});
    TestSetoutMethodC& method = Start(SO_CheckStringline);
    for (const int answer : {KEY_No, KEY_Both, KEY_No}) {
        SCOPED_TRACE(answer);
        // Both calls are needed: off first, so that switching on is a change and the question is
        // open again. The point stays the same, so nothing else can cause the new question.
        m_pWizard->SetLinesExpanded(false);
        m_pWizard->SetLinesExpanded(true);
        GUI::ScreenC::Instance()->AnswerNext(answer);
        const SetoutModelC& values = Measure(method, {1, 120, 6});
        EXPECT_EQ(TakeMessages(), std::vector<unsigned>{6601});
        EXPECT_EQ(values.GetChainage(MVI_ActSta).IsValid(), answer == KEY_Both);
    }
}

// The consent comes first on purpose. If it outlived Init and the new road, the second pass would
// still get a chainage at 120 m although the answer was no.
TEST_F(SetoutMethodTest, LinesGoOnForOneTaskAlone)
{
    constexpr int KEY_Both = 1 << 1;
    constexpr int KEY_No = 1 << 3;
    TestSetoutMethodC& method = Start(SO_CheckLayer);
    for (const int answer : {KEY_Both, KEY_No}) {
        // Starts the next task on the same method object; the road follows afterwards, as it would
        // when another one is chosen.
        method.Init();
        UseRoad({{{0, 0, 5}, {0, 100, 6}}});
        GUI::ScreenC::Instance()->AnswerNext(answer);
        EXPECT_EQ(Measure(method, {1, 120, 6}).GetChainage(MVI_ActSta).IsValid(), answer == KEY_Both);
    }
}

// Only lines that stop short of the point at 120 m may be named: those of 100 m, not those of 200
// m. A line that is both centreline and selected line appears once, as the selected one.
TEST_F(SetoutMethodTest, TheQuestionNamesTheLinesThatEnd)
{
    struct CaseT {
        const char* m_szName;
        double m_dCentreline, m_dSelected, m_dSecond;  ///< length; the point is at 120 m
        const char* m_szLines;
    };
    const CaseT cases[] = {
        {"one", 200, 200, 100, " - Second line"},
        {"two", 100, 100, 200, " - Centreline - Selected line"},
        {"all", 100, 100, 100, " - Centreline - Selected line - Second line"},
        {"the centreline is the selected one", 100, 0, 200, " - Selected line"},
    };
    // One method serves all cases, and each case brings a new road. The question must therefore
    // come up anew each time, which the count of exactly one message below confirms.
    TestSetoutMethodC& method = Start(SO_CheckStringline);
    m_pWizard->SetCalcProjToSecondLine(true);
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_szName);
        UseRoad({{{0, 0, 5}, {0, c.m_dCentreline, 5}}});
        const auto layer = m_pWizard->GetSelectedLayer();
        ASSERT_TRUE(layer->AddStringline(MakeRoadLine(3, {{{8, 0, 5}, {8, c.m_dSecond, 5}}})));
        ASSERT_TRUE(m_pWizard->SetSelectedLine({3, SD_RoadJob, nullptr}, ObjectWizardModelC::LINE_2nd));
        // A length of 0 means that there is no separate line; the centreline with id 1 is then
        // selected below.
        if (c.m_dSelected > 0) {
            ASSERT_TRUE(layer->AddStringline(MakeRoadLine(2, {{{4, 0, 5}, {4, c.m_dSelected, 5}}})));
        }
        ASSERT_TRUE(m_pWizard->SetSelectedLine({c.m_dSelected > 0 ? 2U : 1U, SD_RoadJob, nullptr},
                                               ObjectWizardModelC::LINE_Mid));
        Measure(method, {1, 120, 6});
        // Taken from the screen itself and not through TakeMessages of the fixture, which yields
        // just the numbers, while here the text matters.
        const auto messages = GUI::ScreenC::Instance()->TakeMessages();
        ASSERT_EQ(messages.size(), 1U);
        StringC text;
        // The expected text is built from the same text resource as the message, so the test
        // depends on the inserted names and not on wording or language.
        text.Format(StringC(TEXTS, M_WP_ERR_OUTSIDE_LINES_TOK), StringC(c.m_szLines), StringC(), StringC());
        EXPECT_EQ(messages[0].m_strText, text);
    }
}

// Offset and height are measured from the second line after it has been moved by the defined
// values. For (1, 50, 96) the line is at x = 4 + 0.5 and height 95 + 0.2, which gives 1 - 4.5 =
// -3.5 and 96 - 95.2 = 0.8.
TEST_F(SetoutMethodTest, PointsBesideTheSecondLine)
{
    // 4 m to the right of the centreline, falls by 1 : 10.
    UseRoad({{{0, 0, 100}, {0, 100, 100}}});
    ASSERT_TRUE(m_pWizard->GetSelectedLayer()->AddStringline(MakeRoadLine(2, {{{4, 0, 100}, {4, 100, 90}}})));
    ASSERT_TRUE(m_pWizard->SetSelectedLine({2, SD_RoadJob, nullptr}, ObjectWizardModelC::LINE_2nd));
    m_pWizard->SetCalcProjToSecondLine(true);
    TestSetoutMethodC& method = Start(SO_CheckLayer);
    SetoutModelC& model = *method.GetSetoutModel();
    model.SetBool(MVI_ApplyDefOff2ndLine, true);
    model.SetDouble(MVI_DefOff2ndLine, 0.5);
    model.SetDouble(MVI_DefHgtDif2ndLine, 0.2);

    constexpr int KEY_Both = 1 << 1;
    // A single answer for the whole run. It comes into play at the first point beyond the end,
    // where the line goes on with its own fall: at 110 m its height is 89, and with the 0.2 added
    // 90 is 0.8 above it.
    GUI::ScreenC::Instance()->AnswerNext(KEY_Both);
    // Marks the case in which no result is expected. It is not a number, so it has to be tested
    // with IsNAN and can't be compared.
    const double none = GMP::UNDEFINED;
    struct CaseT {
        const char* m_szName;
        GMP::Point3DC m_point;
        double m_dChainage, m_dOffset, m_dAbove;
    };
    const CaseT cases[] = {
        {"left of it", {1, 50, 96}, 1050, -3.5, 0.8}, {"the first one beyond its end", {1, 110, 90}, 1110, -3.5, 0.8},
        {"back on it", {6, 20, 97}, 1020, 1.5, -1.2}, {"beyond its end again", {6, 130, 90}, 1130, 1.5, 2.8},
        {"no position", {}, none, none, none},
    };
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_szName);
        Measure(method, c.m_point);
        const RCL::ChainageC chainage = model.GetChainage(MVI_ActSta2ndLine);
        // Chainage, offset and height difference are valid or invalid together. After the last
        // case, which has no position, nothing of the point before may remain.
        ASSERT_EQ(chainage.IsValid(), !GMP::IsNAN(c.m_dChainage));
        EXPECT_EQ(model.GetDouble(MVI_ActHosPnt2ndLine).IsValid(), chainage.IsValid());
        EXPECT_EQ(model.GetDouble(MVI_ActVosPnt2ndLine).IsValid(), chainage.IsValid());
        if (chainage.IsValid()) {
            EXPECT_NEAR(chainage.GetDbl(), c.m_dChainage, 1e-6);
            EXPECT_NEAR(model.GetDouble(MVI_ActHosPnt2ndLine).GetDbl(), c.m_dOffset, 1e-6);
            EXPECT_NEAR(model.GetDouble(MVI_ActVosPnt2ndLine).GetDbl(), c.m_dAbove, 1e-6);
        }
    }
    // Two cases lie beyond the end with a valid point between them, yet the question came up once.
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{6601});
}

// The corridor reaches 20 m to either side. In continuous mode a row of points outside it gives
// one message; with single points each one is reported, as the user is waiting for that very
// result.
TEST_F(SetoutMethodTest, ProblemsAreToldOnceWhilePointsComeOneAfterTheOther)
{
    UseRoad({{{0, 0, 5}, {0, 100, 5}}});
    EXPECT_TRUE(m_pSettings->SetItemVal(RoadConfigModelC::MI_dWorkingCorridor, 20.0));
    TestSetoutMethodC& method = Start(SO_CheckLayer);
    const auto measureThree = [&] {
        for (const double x : {21.0, -22.0, 23.0}) {
            Measure(method, {x, 50, 5});
        }
    };
    m_pRoadModel->SetContinuous(true);
    measureThree();
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{6615});
    // This point ends the row of those outside, so the next one outside is news again. Without it
    // the second message would not be expected.
    Measure(method, {20, 50, 5});  // at its edge a point is inside
    measureThree();
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{6615});
    m_pRoadModel->SetContinuous(false);
    measureThree();
    // No point inside came before these three, so it is the mode alone that makes each of them
    // speak up.
    EXPECT_EQ(TakeMessages(), (std::vector<unsigned>{6615, 6615, 6615}));
}

// Two methods hold the same measured point, but a reset sent by the road model may touch just the
// active one.
TEST_F(SetoutMethodTest, RoadModelEventsReachTheActiveMethodOnly)
{
    UseRoad({{{0, 0, 5}, {0, 100, 5}}});
    TestSetoutMethodC& stake = Start(SO_StakeLayer);
    // Starting the second method makes it the active one; the first can't activate itself any
    // more, as the next lines check.
    TestSetoutMethodC& check = Start(SO_CheckLayer);
    EXPECT_FALSE(stake.Activate());
    EXPECT_TRUE(check.Activate());
    stake.GetSetoutModel()->SetPt3D(MVI_ActPnt, {3, 50, 6});
    check.GetSetoutModel()->SetPt3D(MVI_ActPnt, {3, 50, 6});
    check.CalculateAll();
    // Filled by hand with any valid number, so that the reset has something to clear here whether
    // or not the calculation supplies these results.
    const int results[] = {MVI_ActHosPntCtl, MVI_Bul10, MVI_ActHosPnt2ndLine};
    for (const int id : results) {
        check.GetSetoutModel()->SetDouble(id, 1.0);
    }

    // Sent through the subject, which is the path an event of the road model takes, and not by
    // calling the method directly.
    m_pRoadModel->GetSubject()->Notify(SetoutMethodI::RM_ResetAll);
    EXPECT_FALSE(check.GetSetoutModel()->GetChainage(MVI_ActSta).IsValid());
    for (const int id : results) {
        EXPECT_FALSE(check.GetSetoutModel()->GetDouble(id).IsValid()) << id;
    }
    // The reset takes the measured point along with the results. The inactive method keeps its
    // point.
    EXPECT_TRUE(check.GetSetoutModel()->GetPt3D(MVI_ActPnt).IsEmpty());
    EXPECT_FALSE(stake.GetSetoutModel()->GetPt3D(MVI_ActPnt).IsEmpty());
}

// Staking a single point may override the offset setting and the design height for a while. Both
// have to be back once the method is left, and the stored settings must not see the override in
// the meantime.
TEST_F(SetoutMethodTest, LeavingTheMethodBringsBackWhatStakingASinglePointHasChanged)
{
    TestSetoutMethodC& method = Start(SO_StakeLayer);
    SetoutModelC& model = *method.GetSetoutModel();
    const auto isManualHeightUsed = [] { return SetoutMethodI::IsManualHeightUsed(*ConfigContainerC::Instance()); };
    model.SetBool(MVI_ApplyDefOff, true);
    // Keeps the state with the offset applied; what is changed from here on is temporary.
    method.BackupSettingsOnStakePoint();
    model.SetBool(MVI_ApplyDefOff, false);
    method.SetSinglePointHeight(99.0);
    EXPECT_TRUE(isManualHeightUsed());
    // Starts out as the opposite of what is expected, so the check below can't pass unless the
    // value was really read.
    bool isManual = true;
    EXPECT_TRUE(m_pSettings->GetItemVal(RoadConfigModelC::MI_bUseManualHeight, isManual));
    EXPECT_FALSE(isManual) << "whoever stores the settings would store it for all points";
    // The offset setting is false by now. If this second call overwrote the backup, leaving the
    // method would bring back false instead of true.
    method.BackupSettingsOnStakePoint();  // of the next point: the first one counts

    // Choosing the method that is active already doesn't count as leaving it, so nothing is
    // restored yet.
    EXPECT_TRUE(m_pConfig->m_methods.SetActiveSetoutMethod(SO_StakeLayer));
    EXPECT_FALSE(model.GetBool(MVI_ApplyDefOff)) << "active already";
    // Type 0 stands for no method. This is the real change, and it restores the offset setting and
    // drops the typed height with its flag.
    EXPECT_TRUE(m_pConfig->m_methods.SetActiveSetoutMethod(0));
    EXPECT_TRUE(model.GetBool(MVI_ApplyDefOff));
    EXPECT_FALSE(isManualHeightUsed());
    EXPECT_FALSE(model.GetDouble(MVI_ManHgt).IsValid());
}

// Types count from 1 and indexes from 0, so type 3 is found at index 2. Indexes out of range give
// a null pointer.
TEST_F(SetoutMethodTest, ContainerHoldsOneMethodForEachType)
{
    TestSetoutMethodsC methods;
    EXPECT_EQ(methods.GetSetoutMethodByIndex(0), nullptr);
    for (int type = 1; type <= 20; ++type) {
        EXPECT_TRUE(methods.AddSetoutMethod(new TestSetoutMethodC(type)));
    }
    // Type 3 is there already, and 21 comes when twenty are held. Both are refused and leave the
    // count as it was.
    for (const int type : {3, 21}) {
        const TST::ExpectedReportC refused("");
        // A refused method stays with the caller, hence the unique_ptr that frees it. The accepted
        // ones above are handed over as bare pointers.
        auto method = std::make_unique<TestSetoutMethodC>(type);
        EXPECT_FALSE(methods.AddSetoutMethod(method.get()));
    }
    EXPECT_EQ(methods.GetSetoutMethodCount(), 20);
    EXPECT_EQ(methods.GetSetoutMethodByIndex(20), nullptr);
    EXPECT_EQ(methods.GetActiveSetoutMethod(), nullptr);
    EXPECT_TRUE(methods.SetActiveSetoutMethod(3));
    EXPECT_EQ(methods.GetActiveSetoutMethod(), methods.GetSetoutMethodByIndex(2));
    // An unknown type doesn't leave the former method active: the call fails and afterwards there
    // is none.
    EXPECT_FALSE(methods.SetActiveSetoutMethod(99));
    EXPECT_EQ(methods.GetActiveSetoutMethod(), nullptr);
}

// The calculation can be run for a method that was never started and write into a model passed to
// it. The results must land there alone and not in the running method.
TEST_F(SetoutMethodTest, AnyPointIntoAnyModel)
{
    UseRoad({{{0, 0, 100}, {0, 100, 90}}});
    const TestSetoutMethodC& running = Start(SO_CheckLayer);
    const GMP::RefCountPtrC<RCL::StringlineC> edge = MakeRoadLine(2, {{{4, 0, 100}, {4, 100, 90}}});
    ASSERT_TRUE(m_pWizard->GetSelectedLayer()->AddStringline(edge));
    ASSERT_TRUE(m_pWizard->SetSelectedLine({2, SD_RoadJob, nullptr}, ObjectWizardModelC::LINE_Mid));
    TestSetoutMethodC other(SO_StakeLayer);
    other.CalculateBasicPointResults({1, 50, 97}, other.GetSetoutModel());

    const SetoutModelC& values = *other.GetSetoutModel();
    EXPECT_NEAR(values.GetChainage(MVI_ActSta).GetDbl(), 1050, 1e-9);
    EXPECT_NEAR(values.GetDouble(MVI_ActHosPntCtl).GetDbl(), 1, 1e-9);
    // The centreline is at 95 here, so the point is 2 m above it by plumb line. With a fall of 1 :
    // 10 the distance square to the slope is 2 * cos(atan(0.1)), about 1.99.
    EXPECT_NEAR(values.GetDouble(MVI_ActVosPntCtl).GetDbl(), 2 * 0.99503719, 1e-8);  // at right angles
    // Counted from the selected line, which is 4 m to the right of the centreline: 1 - 4 = -3. The
    // design position and height below are those of this line as well.
    EXPECT_NEAR(values.GetDouble(MVI_StlActHosPntRef).GetDbl(), -3, 1e-9);
    EXPECT_NEAR(values.GetDouble(MVI_DesEst).GetDbl(), 4, 1e-9);
    EXPECT_NEAR(values.GetDouble(MVI_DesHgt).GetDbl(), 95, 1e-9);
    EXPECT_FALSE(running.GetSetoutModel()->GetChainage(MVI_ActSta).IsValid());
}

// Terrain.

TEST_F(SetoutMethodTest, TerrainGivesHeightsAndIsDrawnInTheSection)
{
    // 10 m by 10 m, falls by 1 : 4 to the east; a diagonal parts it.
    ASSERT_TRUE(Activate("Site", ABL::AppSystemInfoC::JM_DtmJob));
    ODM::DbDatabaseC* const job = GetJob(ABL::AppSystemInfoC::JM_DtmJob);
    // A second, level terrain in the same job. It makes sure that the selection by id picks the
    // right one: its height of 90 would spoil the results below.
    ODM::DbFeatureC::Create(job, "Rock",
                            new GMP::TerrainModelC({0, 0, 90, 10, 0, 90, 10, 10, 90, 0, 10, 90}, {0, 1, 2, 0, 2, 3}));
    const auto terrain = ODM::DbFeatureC::Create(
        job, "Terrain", new GMP::TerrainModelC({0, 0, 100, 10, 0, 97.5, 10, 10, 97.5, 0, 10, 100}, {0, 1, 2, 0, 2, 3}));
    ASSERT_TRUE(m_pWizard->GetDTMFromDb());
    ASSERT_TRUE(m_pWizard->SetSelectedDTMById(terrain.GetUniqueId()));
    TestSetoutMethodC& method = Start(SO_CheckLayer);
    SetoutModelC& model = *method.GetSetoutModel();
    model.SetDtmActive(true);
    model.Set2ndDtmActive(true);  // the same one
    model.SetLong(MVI_2ndDtmId, static_cast<long>(m_pWizard->GetSelectedDTMIndex()));
    model.SetBool(MVI_ApplyDefOff, true);
    // The height difference is added to the design height from the first terrain but not to the
    // second one, although both are the same model. This is why the two differences below have
    // different sizes.
    model.SetDouble(MVI_DefHgtDif, 0.5);
    method.IgnoreMessages(true);
    method.SetActiveViewType(GSV::VT_CrossSection);

    // Runs the section once for a road northward and once southward. Expected edges are written
    // for the northward road and mirrored for the other, where right is west.
    for (const bool isNorth : {true, false}) {
        SCOPED_TRACE(isNorth);
        const double from = isNorth ? 0 : 10;
        const double right = isNorth ? 1 : -1;
        const auto makeLine = [&](unsigned id, double east) {
            return MakeRoadLine(id, {{{east, from, 99}, {east, 10 - from, 99}}});
        };
        // Height of the terrain at an offset from the centreline at x = 5. At offset 2 on the
        // northward road x is 7, which gives 100 - 1.75 = 98.25.
        const auto getTerrain = [right](double offset) { return 100 - 0.25 * (5 + right * offset); };
        const auto checkEdges = [&](std::vector<std::pair<double, double>> expected) {
            const auto section = model.GetSection();
            std::vector<std::pair<double, double>> edges;
            GMP::RefCountPtrC<RCL::SectionEdgeC> edge;
            // The number of edges isn't asked for; the loop ends at the first index without an
            // edge.
            for (unsigned i = 0; section->GetAdditionalEdge(i, edge); ++i) {
                double ends[2];
                for (const int end : {0, 1}) {
                    const auto node = end == 0 ? edge->GetFirstNode() : edge->GetSecondNode();
                    // Rounded to a millionth, because the pairs are compared exactly and sorted
                    // further down.
                    ends[end] = std::round(node->GetOffset().GetDbl() * 1e6) / 1e6;
                    EXPECT_NEAR(node->GetHeight().GetDbl(), getTerrain(ends[end]), 1e-6);
                }
                edges.push_back(std::minmax(ends[0], ends[1]));
            }
            std::ranges::sort(edges);
            for (auto& [first, second] : expected) {
                // Mirroring swaps the ends, so they are put in order again: -5 to 2 becomes -2 to
                // 5. The braces matter: minmax of a list returns values, whereas with two
                // temporaries it would return references that are dead by the time of the
                // assignment.
                std::tie(first, second) = std::pair(std::minmax({first * right, second * right}));
            }
            std::ranges::sort(expected);
            EXPECT_EQ(edges, expected);
        };

        // The centreline alone has no limits: the triangle under the point is drawn, also when it is drawn again.
        UseRoad(makeLine(1, 5));
        // The terrain at x = 4 is 100 - 1 = 99.0. With the 0.5 added the target is 99.5, so 0.3 is
        // missing from 99.2, while the point is 0.2 above the second terrain. At y = 7 the
        // diagonal is met at x = 7, so the triangle under the point reaches from offset -5 to 2.
        Measure(method, {4, 7, 99.2});
        EXPECT_NEAR(model.GetDouble(MVI_DesHgt).GetDbl(), 99.0, 1e-9);
        EXPECT_NEAR(model.GetDouble(MVI_DelVosPntStk).GetDbl(), 0.3, 1e-9);
        EXPECT_NEAR(model.GetDouble(MVI_DelHgtDtm).GetDbl(), -0.3, 1e-9);
        EXPECT_NEAR(model.GetDouble(MVI_DelHgt2ndDtm).GetDbl(), 0.2, 1e-9);
        EXPECT_NEAR(model.GetDouble(MVI_ActDirFlw2ndDtm).GetDbl(), LEVEL, 1e-8);  // the bearing of east
        EXPECT_NEAR(model.GetDouble(MVI_ActRatFlw2ndDtm).GetDbl(), 0.25, 1e-9);
        checkEdges({{-5, 2}});
        // Drawing again has to replace the edges; if it added to them, the list would hold the
        // same edge twice.
        method.ModifyPlot();
        checkEdges({{-5, 2}});

        // From 3 m left to 3 m right.
        UseRoad(makeLine(1, 5));
        // With lines at x = 2 and x = 8 the section has limits. The edges are now cut at 3 m to
        // either side, and the neighbouring triangle beyond the diagonal is drawn up to the limit
        // as well.
        ASSERT_TRUE(m_pWizard->GetSelectedLayer()->AddStringline(makeLine(2, 2)));
        ASSERT_TRUE(m_pWizard->GetSelectedLayer()->AddStringline(makeLine(3, 8)));
        Measure(method, {4, 7, 99.2});
        checkEdges({{-3, 2}, {2, 3}});

        Measure(method, {12, 7, 99.2});
        EXPECT_FALSE(model.GetDouble(MVI_DesHgt).IsValid()) << "beside the terrain model";
        EXPECT_FALSE(model.GetDouble(MVI_Hgt2ndDtm).IsValid());
    }

    // The setting alone doesn't stop the terrain from giving the design height; a typed height has
    // to be there too.
    EXPECT_TRUE(m_pSettings->SetItemVal(RoadConfigModelC::MI_bUseManualHeight, true));
    Measure(method, {4, 7, 99.2});
    EXPECT_TRUE(model.GetDouble(MVI_DesHgt).IsValid()) << "nothing is typed yet";
    model.SetDouble(MVI_ManHgt, 99.0);
    // Empties the height left by the measurement before. Otherwise the last check couldn't tell an
    // old value from a newly calculated one.
    model.InitValue(MVI_DesHgt);
    Measure(method, {4, 7, 99.2});
    EXPECT_FALSE(model.GetDouble(MVI_DesHgt).IsValid()) << "the user types the height";
}

// The limits are handled by position on the ground, whereas offsets run to the right of travel, so
// each direction of the section is tried, including those in which x doesn't change at all.
TEST_F(SetoutMethodTest, TerrainEndsAtTheRoadsLimits)
{
    // A road 10 m wide whose section runs this way; terrain rises by 0.1 for each metre to the right.
    struct CaseT {
        // East and north parts of a unit vector, so an offset multiplied by it is a true distance:
        // (0.6, 0.8) has the length 1.
        const char* m_szName;
        double m_dEast, m_dNorth;  ///< of 1 m to the right of travel
    };
    const CaseT cases[] = {
        {"road north", 1, 0}, {"road south", -1, 0},         {"road west", 0, 1},
        {"road east", 0, -1}, {"road north-west", 0.6, 0.8}, {"road south-west", -0.8, 0.6},
    };
    struct SegmentT {
        double m_dFrom, m_dTo;
        // Empty if the whole segment lies outside the limits. The order of the ends is kept: 9 to
        // -9 becomes 5 to -5.
        std::optional<std::pair<double, double>> m_left;  ///< of it
    };
    const SegmentT segments[] = {
        {-8, -6, {}},       {6, 9, {}},         {-7, 2, {{-5, 2}}}, {3, 9, {{3, 5}}},
        {-9, 9, {{-5, 5}}}, {9, -9, {{5, -5}}}, {-5, 5, {{-5, 5}}},
    };
    TestSetoutMethodC& method = Start(SO_CheckLayer);
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_szName);
        const auto getPlace = [&c](double offset) {
            return GMP::Point3DC(600000.1 + offset * c.m_dEast, 5200000.3 + offset * c.m_dNorth, 0.1 * offset);
        };
        // Makes a limit the way the section does, by cutting a line with it. The line runs 5 m to
        // either side of the place, at right angles to the section.
        const auto makeLimit = [&](double offset) {
            // A line that crosses the section there.
            const GMP::Point3DC place = getPlace(offset);
            RCL::StringlineSourceC source;
            source.uniqueId = 1;
            source.polyline = GMP::RefCountPtrC<GMP::PolycurveC>(new GMP::Polyline3DC);
            source.polyline->AddSegment(GMP::LineC({place.GetX() + 5 * c.m_dNorth, place.GetY() - 5 * c.m_dEast, 0},
                                                   {place.GetX() - 5 * c.m_dNorth, place.GetY() + 5 * c.m_dEast, 0}));
            const GMP::RefCountPtrC<RoadStringlineC> crossed(new RoadStringlineC);
            crossed->Define(source);
            GMP::RefCountPtrC<RCL::SectionNodeC> node;
            // The cutting line spans offsets 0 to 10 but is also used for the limit at -5, so the
            // cut must not stop at its ends.
            crossed->CutStringline(GMP::LineC(getPlace(0), getPlace(10)), node, false);
            return node;
        };
        // SetRoadLimits expects the western limit first or, if the section runs due north and
        // south, the southern one. For a road south, right is west, so the limit at +5 comes
        // first.
        const bool isLeftWest = c.m_dEast > 0 || (c.m_dEast == 0 && c.m_dNorth > 0);
        method.SetRoadLimits(makeLimit(isLeftWest ? -5 : 5), makeLimit(isLeftWest ? 5 : -5));
        for (const double offset : {-5.0, 0.0, 4.99, 5.0, 5.1, -5.1}) {
            bool isWithin = false;
            // The return value says whether the test could be made, the flag what it found. A
            // point exactly on the limit is inside.
            EXPECT_EQ(method.IsPointWithinRoadLimits(getPlace(offset), isWithin), 0);
            EXPECT_EQ(isWithin, std::abs(offset) <= 5) << offset;
        }
        for (const SegmentT& s : segments) {
            GMP::Point3DC from(s.m_dFrom, 0.1 * s.m_dFrom, 0), to(s.m_dTo, 0.1 * s.m_dTo, 0);
            // Takes each end twice: as offset and height in the section, which is trimmed in
            // place, and as a position on the ground. The height has to move along the segment:
            // trimmed from 9 to 5, it goes from 0.9 to 0.5.
            const int result = method.TrimOutsideLimitPart(from, to, getPlace(s.m_dFrom), getPlace(s.m_dTo));
            ASSERT_EQ(result == 0, s.m_left.has_value()) << s.m_dFrom << " " << s.m_dTo;
            if (s.m_left) {
                EXPECT_NEAR(from.GetX(), s.m_left->first, 1e-6);
                EXPECT_NEAR(from.GetY(), 0.1 * s.m_left->first, 1e-6);
                EXPECT_NEAR(to.GetX(), s.m_left->second, 1e-6);
                EXPECT_NEAR(to.GetY(), 0.1 * s.m_left->second, 1e-6);
            }
        }
    }
}

// Heights in this triangle follow z = 10 + x + 2y. Offsets count from the first point of the
// cutting line: the line at y = 5 starts at x = -5 and meets the sides at x = 5 and x = 0, which
// gives offset 10 at height 25 and offset 5 at height 20.
TEST_F(SetoutMethodTest, TriangleCutAcross)
{
    const GMP::TriangleC triangle({0, 0, 10}, {10, 0, 20}, {0, 10, 30});
    struct CaseT {
        const char* m_szName;
        GMP::LineC m_line;
        std::optional<std::array<double, 4>> m_edge;  ///< offset and height of both ends
    };
    // The line isn't limited to its ends: the one through the vertex is just 1.41 long but cuts
    // the far side at 7.07. Touching a single vertex leaves no edge, as both ends would coincide.
    const CaseT cases[] = {
        {"two sides", {{-5, 5, 0}, {5, 5, 0}}, {{{10, 25, 5, 20}}}},
        {"through a vertex", {{0, 0, 0}, {1, 1, 0}}, {{{0, 10, 7.071067812, 25}}}},
        {"touches a vertex", {{10, -5, 0}, {10, 5, 0}}, {}},
        {"misses", {{20, 0, 0}, {20, 5, 0}}, {}},
    };
    TestSetoutMethodC& method = Start(SO_CheckLayer);
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_szName);
        GMP::RefCountPtrC<RCL::SectionEdgeC> edge;
        // The edge is set when the call succeeds, so it is read in that case alone. The order of
        // the two nodes is part of the expectation.
        ASSERT_EQ(method.CutTriangle(triangle, c.m_line, false, edge), c.m_edge.has_value());
        if (c.m_edge) {
            EXPECT_NEAR(edge->GetFirstNode()->GetOffset().GetDbl(), (*c.m_edge)[0], 1e-6);
            EXPECT_NEAR(edge->GetFirstNode()->GetHeight().GetDbl(), (*c.m_edge)[1], 1e-6);
            EXPECT_NEAR(edge->GetSecondNode()->GetOffset().GetDbl(), (*c.m_edge)[2], 1e-6);
            EXPECT_NEAR(edge->GetSecondNode()->GetHeight().GetDbl(), (*c.m_edge)[3], 1e-6);
        }
    }
}

TEST_F(SetoutMethodTest, InstrumentInformation)
{
    SDI::PositionC station;
    station.SetCRS(SDI::CrsC(SDI::CrsC::CS_Grid, 1, 2));
    // Takes the northing first, whereas GMP::Point3DC takes the easting first. The check below
    // would catch it if the two were not swapped on the way.
    station.SetCoordinates(SDI::CoordinatePointC(5200000.0, 600000.0, 412.0));
    TPI::InstrumentSetupC setup;
    setup.SetSetupStatus(TPI::InstrumentSetupC::ISS_Set);
    setup.SetInstrumentHeight(1.5F);
    setup.SetStationPosition(station);
    ASSERT_TRUE(setup.Activate());
    TPI::MeasDataC settings;
    // Reads the current settings before one of them is changed, so that activating them writes the
    // others back as they were.
    ASSERT_TRUE(settings.Get());
    settings.SetReflectorHeight(1.25F, 1);
    ASSERT_TRUE(settings.Activate());

    const OptInformationC& instrument = *OptInformationC::Instance();
    EXPECT_EQ(instrument.GetInstrumentPosition(), GMP::Point3DC(600000.0, 5200000.0, 412.0));
    // Exact comparison works here because 1.5 and 1.25 have exact binary forms, so going from
    // float to double loses nothing.
    EXPECT_EQ(instrument.GetInstrumentHeight(), 1.5);
    EXPECT_EQ(instrument.GetReflectorHeight(), 1.25);
    // Drops the shared instance so that this station doesn't reach later tests. It has to be the
    // last step, since the reference above belongs to that instance.
    OptInformationC::Cleanup();
}

}  // namespace
}  // namespace WP
