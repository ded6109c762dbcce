#include "DCW_SurveyController.h"

#include "DCW_Bends.h"
#include "DCW_ConfigModel.h"
#include "DCW_KnownItem.h"
#include "DCW_PipelineTest.h"
#include "GMP_Polycurve.h"
#include "ODM_DbFeature.h"
#include "TLY_GpsMeasuring.h"
#include "TLY_OptMeasuring.h"

namespace DCW {
namespace {

/// Each test runs with the total station and with the receiver.
class SurveyScreenTestC : public PipelineTestC, public testing::WithParamInterface<const char*> {
protected:
    enum AnswerT { OK = 2, YES = 4, NO = 8 };

    SurveyScreenTestC()
    {
        m_world.PlaceStation(1000.0, 1000.0, 100.0, 1.5);
        m_world.SetUpStation("S1");
        m_world.SetTimes(2.0, 0.5, 0.0);
        GMP::RefCountPtrC<GMP::Polyline3DC> line(new GMP::Polyline3DC);
        line->AddSegment(GMP::LineC({1000.0, 990.0, 98.0}, {1100.0, 990.0, 98.0}));
        m_model.m_refReferenceLine = ODM::DbFeatureC::Create(GetJob(), L"Pipeline", line);
        auto* config = new ConfigModelC;
        config->m_settings.m_bComputeDepthOfCover = false;
        m_model.SetConfigModel(config);
        if (IsOpt()) {
            Run(new TLY::OptMeasuringC<SurveyControllerC>(&m_model, config));
        } else {
            Run(new TLY::GpsMeasuringC<SurveyControllerC>(&m_model, config));
        }
    }

    static bool IsOpt() { return GetParam() == std::string("TotalStation"); }

    /// Up to the moment when the instrument is busy.
    void BeginToMeasure(double east, double north)
    {
        m_world.PlacePrism("Pipe", east, north, 98.5);
        m_world.AimAt("Pipe");
        m_world.PlaceRover(east, north, 98.5);
        m_clock.Pass(1000);
        Act(R"([["Key", 0]])");
        m_clock.Pass(1000);
        EXPECT_EQ(GetKeyLabel(GUI::F1), "Stop");
    }

    /// Up to the screen for the item of the point.
    void Measure(double east, double north)
    {
        BeginToMeasure(east, north);
        if (IsOpt()) {
            m_clock.Pass(2000);
        } else {
            Act(R"([["Key", 0], ["Key", 0]])");
        }
    }

    static void BeginBend()
    {
        for (const int answer : {NO, YES, OK}) {  // not manufactured, with several points
            GUI::ScreenC::Instance()->AnswerNext(answer);
        }
        Act(R"([["Key", 3], ["Enter", 1, "B1"], ["Key", 0]])");
        EXPECT_EQ(GetTitle(), "Measure a bend");
    }

    /// "B1: 1010 1011", with the eastings of its points.
    std::string DescribeBends() const
    {
        std::string text;
        for (const BendT& bend : ReadBends(m_model)) {
            text += bend.m_strItemId.ToUtf8() + ":";
            for (const auto& point : bend.m_points) {
                text += " " + std::to_string(std::lround(point->GetPosition().GetEasting()));
            }
        }
        return text;
    }
};

TEST_P(SurveyScreenTestC, ABendHasThePointsThatWereMeasuredForIt)
{
    Measure(1005.0, 1000.0);
    Act(R"([["Choose", 104, "JOINT"], ["Enter", 102, "J101"], ["Key", 0]])");
    BeginBend();
    for (const double east : {1010.0, 1011.0, 1012.0}) {
        Measure(east, 1000.0);
        EXPECT_EQ(GetTitle(), "Bend point");
        Act(R"([["Key", 0]])");
    }
    Act(R"([["Key", 3]])");
    EXPECT_EQ(GetText(102), "B1");
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Measure the pipeline");
    Measure(1020.0, 1000.0);
    Act(R"([["Choose", 104, "JOINT"], ["Enter", 102, "J102"], ["Key", 0]])");

    EXPECT_EQ(DescribeBends(), "B1: 1010 1011 1012");
    const auto bend = FindKnownItem(m_model, L"B1");
    ASSERT_TRUE(bend && !bend->m_point.IsNull());
    EXPECT_EQ(bend->m_strCode, StringC("FIELD BEND"));
    EXPECT_NEAR(bend->m_point->GetPosition().GetEasting(), 1012.0, 1e-3);
}

TEST_P(SurveyScreenTestC, ABendThatIsGivenUpTakesItsPointsAlong)
{
    Measure(1005.0, 1000.0);
    Act(R"([["Choose", 104, "JOINT"], ["Enter", 102, "J101"], ["Key", 0]])");
    BeginBend();
    Measure(1010.0, 1000.0);
    Act(R"([["Key", 0]])");
    const int points = CountPoints();
    GUI::ScreenC::Instance()->AnswerNext(NO);
    ActRefused(R"([["Escape"]])");
    EXPECT_EQ(GetTitle(), "Measure a bend") << "it goes on";
    GUI::ScreenC::Instance()->AnswerNext(YES);
    ActRefused(R"([["Escape"]])");  // the screen stays, the bend is gone
    EXPECT_EQ(GetTitle(), "Measure the pipeline");
    EXPECT_EQ(DescribeBends(), "");
    EXPECT_EQ(CountPoints(), points - 1);
}

TEST_P(SurveyScreenTestC, AStopInTheMiddleOfABendStoresNothingAndTheBendGoesOn)
{
    BeginBend();
    const int points = CountPoints();
    BeginToMeasure(1010.0, 1000.0);
    ActRefused(R"([["Key", 3]])");  // nor does the bend end now
    ActRefused(R"([["Escape"]])");
    m_clock.Pass(5000);
    EXPECT_EQ(GetTitle(), "Measure a bend");
    EXPECT_EQ(GetKeyLabel(GUI::F1), "Measure");
    EXPECT_EQ(CountPoints(), points);

    TakeMessages();
    GUI::ScreenC::Instance()->AnswerNext(OK);
    Act(R"([["Key", 3]])");
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{8542}) << "there is nothing to finish yet";
    Measure(1011.0, 1000.0);
    Act(R"([["Key", 0], ["Key", 3], ["Key", 0]])");
    EXPECT_EQ(DescribeBends(), "B1: 1011");
}

/// Coordinates, chainage and what the check of a weld reads are those of one place, also after a third time.
TEST_P(SurveyScreenTestC, WhatIsMeasuredAgainLiesOnTheLineWhereItsMeanLies)
{
    if (!IsOpt()) {
        return;  // the receiver's points have no mean
    }
    const struct {
        double m_dEast, m_dNorth, m_dChainage, m_dOffset;
    } cases[] = {{1050.0, 989.90, 50.0, 0.10}, {1050.04, 989.72, 50.02, 0.19}, {1050.02, 989.84, 50.02, 0.18}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.m_dEast);
        GUI::ScreenC::Instance()->SetAnswerAll(true);
        Act(R"([["Enter", 150, "W"]])");
        Measure(c.m_dEast, c.m_dNorth);
        while (GetTitle() != "Item") {
            Act(R"([["Key", 0]])");  // the two that differ
        }
        const auto point = m_model.m_refItemTP;
        const LineResultsT results = ReadLineResults(point);
        EXPECT_NEAR(results.m_chainage.value_or(0.0), c.m_dChainage, 1e-3);
        EXPECT_NEAR(results.m_offset.value_or(0.0), c.m_dOffset, 1e-3);
        EXPECT_NEAR(point->GetPosition().GetEasting(), 1000.0 + c.m_dChainage, 1e-3);
        StringC note;
        ODM::DbTechnicalPointGenResultAccessorC(point).GetPointAnnotation(0, note);
        EXPECT_EQ(note.ToUtf8().substr(0, 13), MakeAnnotation(results).ToUtf8().substr(0, 13));
        Act(R"([["Choose", 104, "WELD"], ["Key", 0]])");
    }
}

INSTANTIATE_TEST_SUITE_P(With, SurveyScreenTestC, testing::Values("TotalStation", "Receiver"),
                         [](const auto& info) { return std::string(info.param); });

}  // namespace
}  // namespace DCW
