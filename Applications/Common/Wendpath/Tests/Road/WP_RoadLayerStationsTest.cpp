/*
 * Moves the defined chainage of a road layer along a 400 m line and checks where it ends, which
 * messages appear and what the calls return. The fixture makes one centreline the road. The tests
 * write a start chainage and an increment into the setout model, then call the layer's increment,
 * decrement or equalise method, which leaves its outcome in the same model. The setout method has
 * a say in it: a test presets its answer, and a refusal has to bring the previous chainage back.
 */
#include "WP_SetoutTest.h"

namespace WP {
namespace {

constexpr int YES = 4;
constexpr int NO = 8;

/// 400 m from chainage 1000; tangent points at 1100, 1200 and 1300, those of the profile at 1150 and just behind 1200.
class ChainageStepsTest : public SetoutTestC {
protected:
    ChainageStepsTest()
    {
        auto* polyline = new GMP::Polyline3DC;
        RCL::StringlineSourceC source;
        source.uniqueId = 1;
        source.startChainage = 1000.0;
        source.polyline = polyline;
        for (const double north : {0.0, 100.0, 200.0, 300.0}) {
            // The plan segments carry no height of their own; it comes from the profile that is
            // filled below.
            polyline->AddSegment(GMP::LineC({0, north, GMP::UNDEFINED}, {0, north + 100.0, GMP::UNDEFINED}));
        }
        // Distances along the line, not chainages, each paired with a height of 10. 200.00005 lies
        // 0.05 mm behind the tangent point of the plan, so that two of them are almost at one
        // place.
        const double ends[] = {0.0, 150.0, 200.00005, 400.0};
        for (int i = 0; i < 3; ++i) {
            polyline->GetProfile()->AddSegment(GMP::LineC({ends[i], 10, 0}, {ends[i + 1], 10, 0}));
        }
        GMP::RefCountPtrC<RoadStringlineC> line(new RoadStringlineC);
        line->Define(source);
        UseRoad(line);
        // Origin of the series of steps: with an increment of 20 it holds 1090, 1110, 1150 and
        // 1210.
        m_model.SetChainage(MVI_Sta47, 1010.0);
        m_model.SetChainage(MVI_Sta48, 1010.0);
    }

    RoadLayerC& GetLayer() const { return dynamic_cast<RoadLayerC&>(*m_pWizard->GetSelectedLayer()); }

    TestSetoutMethodC& m_method = Start(SO_StakeStringline);
    // Initialised from m_method, so it has to stay below it. Both are ready before the body of the
    // constructor runs.
    SetoutModelC& m_model = *m_method.GetSetoutModel();
};

TEST_F(ChainageStepsTest, StopsWhereTheUserWants)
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
        // The questions come up inside the step, so the answers have to be queued before it.
        for (const int answer : c.m_answers) {
            GUI::ScreenC::Instance()->AnswerNext(answer);
        }
        EXPECT_EQ(c.m_dIncrement < 0.0 ? GetLayer().DecrementDefinedStation() : GetLayer().IncrementDefinedStation(),
                  0);
        // As many copies of 6609 as there are answers: a step without a question must leave no
        // message.
        EXPECT_EQ(TakeMessages(), std::vector<unsigned>(c.m_answers.size(), 6609));
        EXPECT_NEAR(m_model.GetChainage(MVI_DefSta).GetDbl(), c.m_dTo, 1e-7);
        EXPECT_EQ(m_model.GetChainage(MVI_Sta48), m_model.GetChainage(MVI_DefSta));
        // A stop at a tangent point shortens this step, not the increment for the next one.
        EXPECT_EQ(m_model.GetDouble(MVI_DefStaInc), std::abs(c.m_dIncrement));
    }
}

TEST_F(ChainageStepsTest, StaysOnTheRoad)
{
    struct CaseT {
        const char* m_szName;
        double m_dFrom, m_dIncrement;
        int m_iAnswer;  ///< of the setout at the new chainage
        int m_iResult;
        std::vector<unsigned> m_messages;
    };
    const CaseT cases[] = {
        {"over the end", 1390, 20, 0, 11, {6603}},    {"at the end", 1399.99995, 20, 0, 11, {6603}},
        {"over the start", 1005, -20, 0, 11, {6603}}, {"a line has no node there", 1190, 20, 6, 6, {6604}},
        {"no design there", 1190, 20, 2, 2, {6603}},
    };
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_szName);
        m_method.m_iAnswer = c.m_iAnswer;
        m_model.SetChainage(MVI_DefSta, c.m_dFrom);
        m_model.SetDouble(MVI_DefStaInc, c.m_dIncrement);
        EXPECT_EQ(GetLayer().IncrementDefinedStation(), c.m_iResult);
        EXPECT_EQ(TakeMessages(), c.m_messages);
        // The start was written straight into the model and no step has accepted it, so a refusal
        // goes back to the 1010 of the fixture and not to m_dFrom.
        EXPECT_EQ(m_model.GetChainage(MVI_DefSta), RCL::ChainageC(1010.0)) << "the last one that worked";
        EXPECT_EQ(m_method.m_definedPoint, RCL::ChainageC(1010.0));
    }
}

TEST_F(ChainageStepsTest, TakesTheChainageOfThePoint)
{
    EXPECT_FALSE(GetLayer().EqualiseDefinedStation()) << "no point yet";
    Measure(m_method, {3, 123, 10});
    EXPECT_TRUE(GetLayer().EqualiseDefinedStation());
    for (const int item : {MVI_DefSta, MVI_Sta47, MVI_Sta48}) {
        EXPECT_NEAR(m_model.GetChainage(item).GetDbl(), 1123.0, 1e-9) << item;
    }
    // Half a metre beyond the end at 1400, written over the chainage of the measured point.
    m_model.SetChainage(MVI_ActSta, 1400.5);
    EXPECT_FALSE(GetLayer().EqualiseDefinedStation());
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{6603});
    EXPECT_NEAR(m_model.GetChainage(MVI_DefSta).GetDbl(), 1123.0, 1e-9);

    // No design there: the user goes on to the point he had.
    Measure(m_method, {3, 250, 10});
    m_method.m_iAnswer = 2;
    EXPECT_FALSE(GetLayer().EqualiseDefinedStation());
    EXPECT_NEAR(m_model.GetChainage(MVI_DefSta).GetDbl(), 1123.0, 1e-9);
    EXPECT_NEAR(m_method.m_definedPoint.GetDbl(), 1123.0, 1e-9);
}

}  // namespace
}  // namespace WP
