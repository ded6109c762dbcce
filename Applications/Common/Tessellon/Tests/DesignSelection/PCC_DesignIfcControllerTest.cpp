/*
 * Checks that a tapped object of an IFC file in the job folder, or the whole model, can serve as
 * the reference. The fixture copies the house into the folder before it opens the screen, and the
 * tests go on from that open screen. Two fixed points, one near a beam and one near a wall, tell
 * by their distances which objects were compared.
 */
#include "GUI_GeospatialViewCtrl.h"
#include "PCC_DesignIfcController.h"
#include "PCC_ReferenceScreenTest.h"

#include <filesystem>
#include <fstream>
#include <iterator>
#include <nlohmann/json.hpp>
#include <string>

namespace {

class DesignIfcTest : public ReferenceScreenTest {
protected:
    DesignIfcTest()
    {
        const std::filesystem::path house = TEST_DATA "/../../../../../Host/Ifc/Tests/Data/house.ifc";
        std::filesystem::copy(house.lexically_normal(), GetJob()->GetJobFolder());
        Open<PCC::DesignIfcController>();
    }

    // A beam whose flanges stand 200 mm high runs east from (1005, 2000, 403), a wall of 300 mm through (1000, 2000).
    static constexpr PCC::Point ABOVE_BEAM{1007, 2000.09, 404.1};
    // The wall's face lies 0.15 m from its middle, so this point is 2002.15 - 2000.15 = 2 m from
    // it. The beam's top is at 403.1, 1 m below the other point.
    static constexpr PCC::Point BESIDE_WALL{1002, 2002.15, 401};
};

TEST_F(DesignIfcTest, TheTappedObjectBecomesTheReference)
{
    Act(R"([["Zoom", "#0", 100000, 1007, 2000], ["Tap", "#0", 1007, 2000], ["Key", 0]])");
    EXPECT_FALSE(IsOpen());
    EXPECT_EQ(m_pModel->GetReferenceSource(), PCC::RS_Ifc);
    EXPECT_EQ(m_pModel->GetItemWStr(PCC::AppModel::MI_ReferenceName), StringC("Beam 1 (Site)"));
    EXPECT_NEAR(Measure(ABOVE_BEAM), 1.0, 1e-6);
    // Written as a negation, so it also passes if the result is NaN.
    EXPECT_FALSE(std::abs(Measure(BESIDE_WALL)) < 3.0);
}

TEST_F(DesignIfcTest, WhoComesBackFindsTheTappedObjectChosen)
{
    Act(R"([["Zoom", "#0", 100000, 1007, 2000], ["Tap", "#0", 1007, 2000], ["Key", 0]])");
    Open<PCC::DesignIfcController>();
    Act(R"([["Key", 0]])");
    EXPECT_EQ(m_pModel->GetItemWStr(PCC::AppModel::MI_ReferenceName), StringC("Beam 1 (Site)"));
}

TEST_F(DesignIfcTest, WithoutAChoiceTheWholeModelDoes)
{
    Act(R"([["Key", 0]])");
    EXPECT_NEAR(Measure(ABOVE_BEAM), 1.0, 1e-6);
    EXPECT_NEAR(Measure(BESIDE_WALL), 2.0, 1e-6);
}

TEST_F(DesignIfcTest, WhatIsHiddenIsNotCompared)
{
    Act(R"([["Zoom", "#0", 100000, 1007, 2000], ["Tap", "#0", 1007, 2000], ["OpenContextMenu", "#0", 1007, 2000]])");
    const auto state = nlohmann::json::parse(GUI::ScreenC::Instance()->GetMap("#0")->GetJson());
    const auto isHide = [](const nlohmann::json& entry) { return entry["text"] == "Hide IFC objects"; };
    // The menu is addressed by position, so the entry is looked up by its text and its index
    // passed on.
    const auto entry = std::ranges::find_if(state["menu"], isHide) - state["menu"].begin();
    Act(R"([["ChooseMenuEntry", "#0", )" + std::to_string(entry) + R"(], ["Key", 0]])");
    EXPECT_FALSE(std::abs(Measure(ABOVE_BEAM)) < 3.0);
    EXPECT_NEAR(Measure(BESIDE_WALL), 2.0, 1e-6);
}

TEST_F(DesignIfcTest, ARevisionThatCameMeanwhileCounts)
{
    Act(R"([["Escape"]])");
    const std::filesystem::path file = GetJob()->GetJobFolder() / "house.ifc";
    std::ifstream before(file);
    std::string text{std::istreambuf_iterator<char>(before), {}};
    const std::string_view thickness = "300.);";
    // replace would throw on npos, so the test stops here if the thickness is not in the file.
    ASSERT_NE(text.find(thickness), std::string::npos);
    text.replace(text.find(thickness), thickness.size(), "500.);");
    // The temporary stream truncates the file and closes it at the end of this statement, so the
    // screen opened next finds the whole text. With 500 mm the face moves out by 0.1 m, which
    // turns 2 into 1.9.
    std::ofstream(file) << text;
    Open<PCC::DesignIfcController>();
    Act(R"([["Key", 0]])");
    EXPECT_NEAR(Measure(BESIDE_WALL), 1.9, 1e-6);
}

}  // namespace
