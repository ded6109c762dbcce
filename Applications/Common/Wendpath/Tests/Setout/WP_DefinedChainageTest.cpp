/*
 * Drives the object that holds the defined chainage by itself, without a road layer in between. It
 * shares the setout model and the setout method with the fixture: a new chainage goes into the
 * model, the method is asked whether it can be staked there, and a refusal restores the one
 * before. Stepping, setting a value and taking that of the measured point are checked through the
 * model, the method's last defined point and the messages. The method's answer is preset by the
 * tests and stays until it is changed.
 */
#include "WP_DefinedChainage.h"
#include "WP_SetoutTest.h"

namespace WP {
namespace {

constexpr int YES = 4;
constexpr int NO = 8;

/// 400 m from chainage 1000; tangent points at 1100, 1200 and 1300, those of the profile at 1150 and just behind 1200.
class DefinedChainageTest : public SetoutTestC {
protected:
    DefinedChainageTest()
    {
        auto* polyline = new GMP::Polyline3DC;
        RCL::StringlineSourceC source;
        source.uniqueId = 1;
        source.startChainage = 1000.0;
        source.polyline = polyline;
        for (const double north : {0.0, 100.0, 200.0, 300.0}) {
            polyline->AddSegment(GMP::LineC({0, north, GMP::UNDEFINED}, {0, north + 100.0, GMP::UNDEFINED}));
        }
        // Distances with a height of 10. The third one lies 0.05 mm behind the tangent point of
        // the plan, close enough to be asked about just once.
        const double ends[] = {0.0, 150.0, 200.00005, 400.0};
        for (int i = 0; i < 3; ++i) {
            polyline->GetProfile()->AddSegment(GMP::LineC({ends[i], 10, 0}, {ends[i + 1], 10, 0}));
        }
        GMP::RefCountPtrC<RoadStringlineC> line(new RoadStringlineC);
        line->Define(source);
        UseRoad(line);
        // Starts the series at 1010, which later steps come back to.
        m_chainage.Put(1010.0);
    }

    TestSetoutMethodC& m_method = Start(SO_StakeStringline);
    SetoutModelC& m_model = *m_method.GetSetoutModel();
    // Built from the two references above, so it has to be declared after them.
    DefinedChainageC m_chainage{m_model, m_method};
};

TEST_F(DefinedChainageTest, StopsWhereTheUserWants)
{
    m_pSettings->SetItemVal(RoadConfigModelC::MI_bShowTangentPoint, true);
    struct CaseT {
        const char* m_szName;
        double m_dFrom;  ///< undefined: from where the last step ended
        double m_dIncrement;
        std::vector<int> m_answers;  ///< one for each question
        double m_dTo;
    };
    const double on = GMP::UNDEFINED;
    // The cases build on each other: those without a start go on from the result of the one
    // before. A stop is 0.01 mm on the near side of the tangent point, and the next step in the
    // same direction stops 0.01 mm behind it. From 1010 with 240 the way passes 1100, 1150 and
    // 1200, which makes three questions.
    const CaseT cases[] = {
        {"just before the tangent point", 1090, 20, {YES}, 1099.99999},
        {"then just behind it", on, 20, {YES}, 1100.00001},
        {"then on to the series", on, 20, {}, 1110},
        {"back again: just behind it", on, -20, {YES}, 1100.00001},
        {"back again: declined", on, -20, {NO}, 1090},
        {"of the profile", 1140, 20, {NO}, 1150},
        {"two at the same place are one question", 1190, 20, {NO}, 1210},
        {"several on the way", 1010, 240, {NO, NO, YES}, 1199.99999},
        {"back into the series of 1010", 1095, 20, {NO}, 1110},
        {"no way", 1090, 0, {}, 1090},
        {"the end of the road is one, too", 1390, 20, {YES}, 1399.99999},
    };
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_szName);
        if (!GMP::IsNAN(c.m_dFrom)) {
            m_model.SetChainage(MVI_DefSta, c.m_dFrom);
        }
        m_model.SetDouble(MVI_DefStaInc, std::abs(c.m_dIncrement));
        for (const int answer : c.m_answers) {
            GUI::ScreenC::Instance()->AnswerNext(answer);
        }
        // The direction is given here and the increment is stored without its sign. An increment
        // of zero counts as forward and leaves the chainage as it is.
        EXPECT_TRUE(m_chainage.Step(c.m_dIncrement >= 0.0));
        EXPECT_EQ(TakeMessages(), std::vector<unsigned>(c.m_answers.size(), 6609));
        EXPECT_NEAR(m_model.GetChainage(MVI_DefSta).GetDbl(), c.m_dTo, 1e-7);
        EXPECT_EQ(m_model.GetChainage(MVI_Sta48), m_model.GetChainage(MVI_DefSta));
        EXPECT_EQ(m_model.GetDouble(MVI_DefStaInc), std::abs(c.m_dIncrement));
    }
}

/// Measurements go on while the user reads why: the chainage before has to be in force by then.
TEST_F(DefinedChainageTest, WhatCannotBeStakedIsNeverInForce)
{
    struct CaseT {
        const char* m_szName;
        double m_dFrom, m_dIncrement;
        int m_iAnswer;  ///< of the setout at the new chainage
        unsigned m_uMessage;
    };
    const CaseT cases[] = {
        {"over the end", 1390, 20, 0, 6603},    {"at the end", 1399.99995, 20, 0, 6603},
        {"over the start", 1005, -20, 0, 6603}, {"a line has no node there", 1190, 20, RoadLayerC::SR_NoNode, 6604},
        {"no design there", 1190, 20, 2, 6603},
    };
    GUI::ScreenC& screen = *GUI::ScreenC::Instance();
    // The messages have to stay open long enough for the function below to look at the model.
    screen.SetAnswerAll(false);
    RCL::ChainageC inForce;
    // Runs while the message is on the screen, notes the chainage at that moment and closes the
    // message with Escape. A look after the step would not show whether the old chainage was
    // restored before the message or after it.
    const auto before = screen.SetMessageOpened([&] {
        inForce = m_model.GetChainage(MVI_DefSta);
        Act(R"([["Escape"]])");
    });
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_szName);
        // The answer of the last case would refuse the start of this one, so it is reset first.
        m_method.m_iAnswer = 0;
        EXPECT_TRUE(m_chainage.Set(c.m_dFrom));
        m_method.m_iAnswer = c.m_iAnswer;
        m_model.SetDouble(MVI_DefStaInc, c.m_dIncrement);
        // Forward with an increment of -20 goes back: the sign of the increment still counts.
        EXPECT_FALSE(m_chainage.Step(true));
        EXPECT_EQ(TakeMessages(), std::vector<unsigned>{c.m_uMessage});
        EXPECT_EQ(inForce, RCL::ChainageC(c.m_dFrom));
        EXPECT_EQ(m_method.m_definedPoint, RCL::ChainageC(c.m_dFrom));
    }
    // The function refers to local variables of this test and must not stay with the screen.
    screen.SetMessageOpened(before);
}

TEST_F(DefinedChainageTest, ARefusedOneLeavesTheSeries)
{
    EXPECT_TRUE(m_chainage.Set(1010.0));
    m_method.m_iAnswer = RoadLayerC::SR_NoNode;
    EXPECT_FALSE(m_chainage.Set(1013.0));
    m_method.m_iAnswer = 0;
    m_model.SetDouble(MVI_DefStaInc, 20.0);
    EXPECT_TRUE(m_chainage.Step(true));
    // 1010 + 20: the refused 1013 has not become the new origin, which would have led to 1033.
    EXPECT_EQ(m_model.GetChainage(MVI_DefSta), RCL::ChainageC(1030.0));
}

TEST_F(DefinedChainageTest, TakesThatOfThePoint)
{
    EXPECT_FALSE(m_chainage.TakeMeasured()) << "no point yet";
    Measure(m_method, {3, 123, 10});
    EXPECT_TRUE(m_chainage.TakeMeasured());
    // 123 m along a line that starts at 1000; the 3 m to the side do not matter.
    EXPECT_NEAR(m_model.GetChainage(MVI_DefSta).GetDbl(), 1123.0, 1e-9);

    // No design there: the user goes on to the point he had.
    Measure(m_method, {3, 250, 10});
    m_method.m_iAnswer = 2;
    EXPECT_FALSE(m_chainage.TakeMeasured());
    EXPECT_NEAR(m_model.GetChainage(MVI_DefSta).GetDbl(), 1123.0, 1e-9);
    EXPECT_NEAR(m_method.m_definedPoint.GetDbl(), 1123.0, 1e-9);
}

}  // namespace
}  // namespace WP
