#include "GRD_Application.h"
#include "GRD_SteelTest.h"

namespace GRD {
namespace {

class GirderonTest : public SteelTest {
protected:
    GirderonTest()
    {
        AddPoint(GetDesign(), "C1", {10.0, 20.0, 100.0}, "COLUMN");
        AddPoint(GetDesign(), "B1", {10.2, 20.2, 100.0}, "BOLT");
    }

    static Application* Start() { return ScreenTestC::Start(new Application, AT_AppId); }
};

TEST_F(GirderonTest, AsksForTheJobsAndThenForTheTask)
{
    const Application* const application = Start();
    EXPECT_EQ(GetTitle(), "Jobs");
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Choose a task");
    EXPECT_EQ(application->GetAppModel()->GetDesignColumns().size(), 2U);

    // The settings take effect at once, and only when confirmed.
    Act(R"([["Key", 6], ["Toggle", 1], ["Choose", 2, "BOLT"], ["Escape"]])");
    EXPECT_EQ(application->GetAppModel()->GetDesignColumns().size(), 2U);
    Act(R"([["Key", 6], ["Toggle", 1], ["Choose", 2, "COLUMN"], ["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Choose a task");
    ASSERT_EQ(application->GetAppModel()->GetDesignColumns().size(), 1U);

    // Another job: its columns, not those of the one before.
    MakeJob("Empty");
    Act(R"([["Escape"]])");
    EXPECT_EQ(GetTitle(), "Jobs");
    Act(R"([["Choose", 1, "Empty"], ["Key", 0]])");
    EXPECT_TRUE(application->GetAppModel()->GetDesignColumns().empty());
    Act(R"([["Escape"], ["Escape"]])");
    EXPECT_EQ(GUI::ScreenC::Instance()->GetApplication(), nullptr);

    // The code is still there for the next design.
    Activate("Design", ABL::AppSystemInfoC::JM_DataJob);
    const Application* const next = Start();
    Act(R"([["Key", 0]])");
    EXPECT_EQ(next->GetAppModel()->GetDesignColumns().size(), 1U);
}

}  // namespace
}  // namespace GRD
