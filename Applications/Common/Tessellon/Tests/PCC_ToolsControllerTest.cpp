/*
 * Runs the tools menu on models with different contents and compares the ids it offers: none
 * without data, just 5 with an axis alone, and 1, 2, 3 and 5 with triangles and a measured
 * distance. Two tests also go through a tool and back to the application.
 */
#include "PCC_ToolsController.h"

#include "IO_File.h"
#include "IO_Utils.h"
#include "PCC_Cylinder.h"
#include "PCC_ScanTest.h"
#include "PCC_ScreenTest.h"
#include "PCC_Surface.h"
#include "PCC_VectorPointCloud.h"

namespace {

class ToolsControllerTest : public ScreenTestC {
protected:
    // Gives the ids in the order of the screen, and an empty list when the screen has no items.
    static std::vector<int> GetItems()
    {
        std::vector<int> items;
        const auto screen = GetScreen();
        if (screen.contains("items")) {
            for (const auto& item : screen["items"]) {
                items.push_back(item["id"]);
            }
        }
        return items;
    }
};

TEST_F(ToolsControllerTest, OffersNothingWithoutData)
{
    Run(new PCC::ToolsController);
    EXPECT_TRUE(GetItems().empty());
}

TEST_F(ToolsControllerTest, OffersWhatTheDataAllow)
{
    auto* cloud = new PCC::VectorPointCloud;
    cloud->AddPoint({0, 0, 0});
    cloud->AddScalar(0, {PCC::ProjectionData::S_Distance, 0.1});
    m_model.SetReference(new PCC::Surface, L"Mesh");
    m_model.SetComparedCloud(cloud);
    m_model.SetReferenceTotalTriangles(12);
    Run(new PCC::ToolsController);
    EXPECT_EQ(GetItems(), (std::vector{1, 2, 3, 5}));
    // Every tool returns to the application.
    Act(R"([["Item", 1], ["Key", 0]])");
    EXPECT_EQ(m_iExitCode, EC_KEY_CONT);
}

TEST_F(ToolsControllerTest, AnAxisIsEnoughForSections)
{
    m_model.SetReference(new PCC::Cylinder, L"Column");
    Run(new PCC::ToolsController);
    EXPECT_EQ(GetItems(), std::vector{5});
}

TEST_F(ToolsControllerTest, WritesAScanAsText)
{
    // The model gets neither reference nor cloud: this tool works on the scans of the job.
    MakeScan(GetJob(), "Wall", 3);
    Run(new PCC::ToolsController);
    Act(R"([["Key", 11], ["Choose", 2, 0], ["Key", 0]])");
    EXPECT_EQ(m_iExitCode, EC_KEY_CONT);
    EXPECT_TRUE(IO::File::Exists(IO::Utils::ComposePath(1, IO::F_Data) + L"\\Wall.txt"));
}

}  // namespace
