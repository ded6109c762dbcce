#include "DCW_PipelineData.h"

#include "DCW_PipelineTest.h"
#include "GTK_Model.h"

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

}  // namespace
}  // namespace DCW
