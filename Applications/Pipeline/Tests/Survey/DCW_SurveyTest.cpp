/*
 * Drives the survey against a shared pipeline model and checks two things: what StorePointResult
 * writes into the run's generic result, and what ConfirmCover asks when there is no depth of
 * cover. The tests change the model or its settings between calls, so each value has to be in
 * place before the call it is meant for. Answers to message boxes are queued beforehand, because
 * the question is put and answered inside ConfirmCover.
 */
#include "DCW_Survey.h"

#include "DCW_ConfigModel.h"
#include "DCW_PipelineTest.h"
#include "GMP_Polycurve.h"
#include "ODM_DbFeature.h"

namespace DCW {
namespace {

using SurveyTestC = PipelineTestC;

TEST_F(SurveyTestC, TheJobTellsHowItWasMeasured)
{
    const struct {
        TYPE_PipelineMainTasksT m_eTask;
        int m_eDesignHeightSource;
        const char* m_szMethod;
        const char* m_szSource;
    } cases[] = {
        {PMT_Survey, DHS_Line, "Survey items", "From line"},
        {PMT_StakeToLine, DHS_UserEntered, "Stake to line", "User entered"},
        {PMT_Intersection, DHS_TerrainModel, "Intersection", "DTM"},
    };
    GUI::ControllerC screen;
    m_model.m_refReferenceLine = ODM::DbFeatureC::Create(GetJob(), "Pipeline", new GMP::Polyline3DC);
    for (const auto& c : cases) {
        SCOPED_TRACE(c.m_szMethod);
        m_model.SetPipelineMainTask(c.m_eTask);
        m_model.m_eDesignHeightSource = c.m_eDesignHeightSource;
        // A new run for each case, so the fields read back below cannot be left over from the case
        // before.
        const auto run = ODM::DbApplicationC::Create(GetJob(), "Pipeline", 2, APP_ID);
        const auto point = StorePoint(c.m_szMethod);
        ASSERT_TRUE(
            SurveyC(m_model, screen).StorePointResult(ODM::DbPointResultC::Create(GetJob(), "measured", run, point)));
        ODM::DbVariantC value;
        EXPECT_TRUE(run->GetGenericResult()->GetField("_Method", value));
        EXPECT_STREQ(value.GetStringVal(), c.m_szMethod);
        EXPECT_TRUE(run->GetGenericResult()->GetField("_DesignHtSource", value));
        EXPECT_STREQ(value.GetStringVal(), c.m_szSource);
    }
}

/// The user decides, and may measure another one first.
TEST_F(SurveyTestC, AGroundPointWithoutAHeightIsAskedAbout)
{
    GUI::ControllerC screen;
    const SurveyC survey(m_model, screen);
    // The point is there but its height is undefined, which has to count as missing cover.
    m_model.m_ground = GroundT{GMP::UNDEFINED, StorePoint("G1")};
    for (const bool goesOn : {false, true}) {
        TakeMessages();
        // Queued before the call that asks: 4 lets ConfirmCover return true, 8 makes it return
        // false.
        GUI::ScreenC::Instance()->AnswerNext(goesOn ? 4 : 8);
        EXPECT_EQ(survey.ConfirmCover(), goesOn);
        EXPECT_EQ(TakeMessages(), std::vector<unsigned>{8520});
    }
}

/// An older one may well lie beside the pipe.
TEST_F(SurveyTestC, TheQuestionNamesTheGroundPointThatIsTooFar)
{
    auto* config = new ConfigModelC;
    m_model.SetConfigModel(config);
    GUI::ControllerC screen;
    const SurveyC survey(m_model, screen);
    for (const auto& [reference, name] : {std::pair(CR_NewestGroundPoint, "the last ground point"),
                                          {CR_NearestGroundPoint, "the nearest ground point"}}) {
        config->m_settings.m_eCoverReference = reference;
        // Empties the list, so that the count below covers this round's question alone.
        GUI::ScreenC::Instance()->TakeMessages();
        GUI::ScreenC::Instance()->AnswerNext(4);
        EXPECT_TRUE(survey.ConfirmCover());
        const auto messages = GUI::ScreenC::Instance()->TakeMessages();
        // Ends the test if the list is empty, as messages[0] is read next.
        ASSERT_EQ(messages.size(), 1U);
        EXPECT_EQ(messages[0].m_strText.ToUtf8(),
                  std::string("There is no depth of cover: ") + name + " is missing or not within 5.000 m. Go on?");
    }
}

}  // namespace
}  // namespace DCW
