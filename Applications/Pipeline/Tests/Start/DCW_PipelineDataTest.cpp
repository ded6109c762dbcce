/*
 * Checks the page "Pipeline data", on which the line and the inventory file are chosen. The
 * controllers come and go, while m_model of the fixture stays, so opening the page again shows
 * what it remembers. The tests cover the question about a missing line, the unit of a new file and
 * the typed design height.
 */
#include "DCW_PipelineData.h"

#include "DCW_PipelineTest.h"
#include "GMAT_Length.h"
#include "GMP_Line.h"
#include "GMP_Polycurve.h"
#include "GTK_Model.h"
#include "ODM_DbFeature.h"
#include "UTL_UtilitySettings.h"

namespace DCW {
namespace {

using PipelineDataTestC = PipelineTestC;

/// Another control job is in use than yesterday.
TEST_F(PipelineDataTestC, ALineThatIsGoneIsMissedOnce)
{
    enum AnswerT { YES = 4, NO = 8 };
    // Returns just the messages raised by this one key, since older ones are taken out first.
    const auto goOn = [](int answer) {
        TakeMessages();
        GUI::ScreenC::Instance()->AnswerNext(answer);
        Act(R"([["Key", 0]])");
        return TakeMessages();
    };
    for (const int answer : {NO, YES}) {
        m_model.GetGtkModel().m_strLastReferenceName = L"Pipeline";
        m_model.m_bLineMissed = false;
        Run(new PipelineDataControllerC(&m_model));
        EXPECT_EQ(goOn(answer), std::vector<unsigned>{8547});
        // After NO the page stays and a second key 0 closes it without asking again; after YES it
        // has closed at once.
        if (answer == NO) {
            EXPECT_EQ(GetTitle(), "Pipeline data");
            Act(R"([["Key", 0]])");
        }
        EXPECT_EQ(GUI::ScreenC::Instance()->GetApplication(), nullptr);
        EXPECT_TRUE(TakeMessages().empty());
    }
    // m_bLineMissed isn't reset here, so the question doesn't come back although the line is still
    // missing.
    Run(new PipelineDataControllerC(&m_model));
    Act(R"([["Key", 0]])");
    EXPECT_TRUE(TakeMessages().empty());
    EXPECT_EQ(m_model.GetGtkModel().m_strLastReferenceName, L"Pipeline");  // for the job that has it
}

/// All files of the office are in metres, also when the crew goes over to feet.
TEST_F(PipelineDataTestC, ANewFileIsInTheUnitOfTheOneBefore)
{
    const std::filesystem::path folder = m_folder.GetPath() / "Internal/Data/Inventory";
    std::filesystem::copy_file(folder / "Office.tly", folder / "Own.tly");
    UTL::UtilitySettingsC::Get().SetDistanceUnit(2);
    Run(new PipelineDataControllerC(&m_model));
    EXPECT_EQ(GetText("#5"), "m");
    Act(R"([["Choose", "#3", "Own"]])");
    EXPECT_EQ(GetText("#5"), "m");
    Act(R"([["Key", 0]])");
    EXPECT_EQ(m_model.m_eDataFileUnit, GMAT::LU_Metre);
    // The settings are shared by the whole process, so the unit is put back for the tests that
    // follow.
    UTL::UtilitySettingsC::Get().SetDistanceUnit(0);
}

/// It outlasts a look at another screen, but not another line.
TEST_F(PipelineDataTestC, ATypedDesignHeightBelongsToItsLine)
{
    MakeJob("Design");
    ASSERT_TRUE(Activate("Design", ABL::AppSystemInfoC::JM_DataJob));
    // Both lines have the same geometry and no heights, so the design height can go by nothing but
    // the line chosen.
    for (const char* name : {"Kerb", "Pipeline"}) {
        const GMP::RefCountPtrC<GMP::Polyline2DC> line(new GMP::Polyline2DC);
        line->AddSegment(GMP::LineC({1000.0, 990.0, GMP::UNDEFINED}, {1100.0, 990.0, GMP::UNDEFINED}));
        ODM::DbFeatureC::Create(GetJob(ABL::AppSystemInfoC::JM_DataJob), name, line);
    }
    const auto choose = [this](const std::string& line) {
        Run(new PipelineDataControllerC(&m_model));
        Act(R"([["Tab", 1], ["Choose", 117, ")" + line + R"("], ["Key", 0]])");
        EXPECT_EQ(m_model.m_refReferenceLine->GetName(), StringC(line));
        // A height that isn't there counts as 0.0, which is what the change to "Kerb" has to give.
        return m_model.m_userDesignHeight.value_or(0.0);
    };
    choose("Pipeline");
    m_model.m_userDesignHeight = 98.0;
    EXPECT_EQ(choose("Pipeline"), 98.0);
    EXPECT_EQ(choose("Kerb"), 0.0);
}

}  // namespace
}  // namespace DCW
