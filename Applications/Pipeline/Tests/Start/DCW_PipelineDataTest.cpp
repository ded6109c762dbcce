#include "DCW_PipelineData.h"

#include "DCW_PipelineTest.h"
#include "GMAT_Length.h"
#include "GTK_Model.h"
#include "UTL_UtilitySettings.h"

namespace DCW {
namespace {

using PipelineDataTestC = PipelineTestC;

/// Another control job is in use than yesterday.
TEST_F(PipelineDataTestC, ALineThatIsGoneIsMissedOnce)
{
    enum AnswerT { YES = 4, NO = 8 };
    const auto goOn = [](int answer) {
        TakeMessages();
        GUI::ScreenC::Instance()->AnswerNext(answer);
        Act(R"([["Key", 0]])");
        return TakeMessages();
    };
    for (const int answer : {NO, YES}) {
        m_model.GetGtkModel().m_strLastReferenceName = L"Pipeline";
        Run(new PipelineDataControllerC(&m_model));
        EXPECT_EQ(goOn(answer), std::vector<unsigned>{8547});
        if (answer == NO) {
            EXPECT_EQ(GetTitle(), "Pipeline data");
            Act(R"([["Key", 0]])");
        }
        EXPECT_EQ(GUI::ScreenC::Instance()->GetApplication(), nullptr);
        EXPECT_TRUE(TakeMessages().empty());
    }
}

/// The tally is still in metres when the crew goes over to feet; what it exports then is in feet.
TEST_F(PipelineDataTestC, AFileKeepsItsUnit)
{
    const std::filesystem::path folder = m_folder.GetPath() / "Internal/Data/Inventory";
    std::filesystem::copy_file(folder / "Office.tly", folder / "Own.tly");
    UTL::UtilitySettingsC::Get().SetDistanceUnit(2);
    Run(new PipelineDataControllerC(&m_model));
    EXPECT_EQ(GetText("#5"), "m");
    Act(R"([["Choose", "#3", "Own"]])");
    EXPECT_EQ(GetText("#5"), "ft");
    Act(R"([["Key", 0]])");
    EXPECT_EQ(m_model.m_eDataFileUnit, GMAT::LU_InternationalFoot);
    UTL::UtilitySettingsC::Get().SetDistanceUnit(0);
}

}  // namespace
}  // namespace DCW
