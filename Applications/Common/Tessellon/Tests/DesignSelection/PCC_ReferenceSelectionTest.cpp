/*
 * Walks through the lists that lead to a reference and checks what ends up in the model: a shape,
 * a surface from job points or one from stored scans. The fixture opens the controller, so a test
 * starts with the screen in front and steps on with Choose or Mark. Some tests open it a second
 * time on the same model, to see what is kept or offered from the first pass.
 */
#include "ODM_DbScan.h"
#include "PCC_ReferenceScreenTest.h"
#include "PCC_ReferenceSelectionController.h"
#include "PCC_VectorPointCloud.h"
#include "SDI_Scan.h"
#include "SIO_SdbReader.h"

#include <filesystem>
#include <nlohmann/json.hpp>

namespace {

class ReferenceSelectionTest : public ReferenceScreenTest {
protected:
    ReferenceSelectionTest() { Open<PCC::ReferenceSelectionController>(); }

    static void Choose(int source) { Act("[[\"Toggle\", " + std::to_string(source) + "], [\"Key\", 0]]"); }

    static StringC GetTitle()
    {
        const auto state = nlohmann::json::parse(GUI::ScreenC::Instance()->GetJson());
        return StringC(state.at("title").get<std::string>());
    }

    /// Marks rows of the list in front and confirms.
    static void Mark(int rows)
    {
        // Rows are marked from 0 upwards; with rows = 0 nothing is marked and only the
        // confirmation is sent.
        for (int row = 0; row < rows; ++row) {
            Act("[[\"Mark\", \"#0\", " + std::to_string(row) + "]]");
        }
        Act(R"([["Key", 0]])");
    }

    unsigned GetPointCount() const
    {
        unsigned count = 0;
        m_pModel->GetItemVal(PCC::AppModel::MI_ReferenceTotalPoints, count);
        return count;
    }
};

TEST_F(ReferenceSelectionTest, AShapeClosesItAndIsOfferedFirstNextTime)
{
    Choose(PCC::RS_Primitive);
    Choose(PCC::RS_Cylinder);
    EXPECT_EQ(GetTitle(), StringC("Cylinder"));
    Act(R"([["Key", 0]])");
    EXPECT_FALSE(IsOpen());
    // The probe is 3 m north of the line from A to B and 4 m above it, so 5 m away. A deviation of
    // 4 therefore means a radius of 1, without any input.
    EXPECT_NEAR(Measure({600005, 5200003, 104}), 4.0, 1e-9);

    Open<PCC::ReferenceSelectionController>();
    // No toggle this time: the kind used last is already chosen, so one confirmation leads to its
    // screen.
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetTitle(), StringC("Cylinder"));
}

TEST_F(ReferenceSelectionTest, LeavingItKeepsReferenceAndSource)
{
    Choose(PCC::RS_Primitive);
    Choose(PCC::RS_Cylinder);
    Act(R"([["Key", 0]])");
    const PCC::ReferenceI* before = m_pModel->GetReference();

    Open<PCC::ReferenceSelectionController>();
    Choose(PCC::RS_PlaneVt);
    for (int screen = 0; screen < 3; ++screen) {
        // Each Escape may close one screen only, so the application has to be open before all
        // three.
        ASSERT_TRUE(IsOpen());
        Act(R"([["Escape"]])");
    }
    EXPECT_FALSE(IsOpen());
    EXPECT_EQ(m_pModel->GetReference(), before);
    EXPECT_EQ(m_pModel->GetReferenceSource(), PCC::RS_Cylinder);
}

TEST_F(ReferenceSelectionTest, LookingForAnotherReferenceKeepsTheComparison)
{
    Choose(PCC::RS_Primitive);
    Choose(PCC::RS_Cylinder);
    Act(R"([["Key", 0]])");
    const PCC::ReferenceI* before = m_pModel->GetReference();
    auto* cloud = new PCC::VectorPointCloud;
    cloud->AddPoint({600005, 5200003, 104});
    cloud->AddScalar(0, {PCC::ProjectionData::S_Distance, 4.0});
    m_pModel->SetComparedCloud(cloud);

    Open<PCC::ReferenceSelectionController>();
    Act(R"([["Escape"]])");  // from the shapes to all kinds
    Choose(PCC::RS_DesignData);
    Choose(PCC::RS_Ifc);
    Act(R"([["Key", 0]])");  // the job has no building model
    for (int screen = 0; screen < 3 && IsOpen(); ++screen) {
        Act(R"([["Escape"]])");
    }
    EXPECT_FALSE(IsOpen());
    EXPECT_EQ(m_pModel->GetReference(), before);
    EXPECT_TRUE(m_pModel->HasCompleteResults());
}

TEST_F(ReferenceSelectionTest, JobPointsBecomeASurface)
{
    Choose(PCC::RS_JobPoints);
    Mark(2);
    EXPECT_EQ(TakeMessages(), std::vector{8005u});
    EXPECT_EQ(m_pModel->GetReference(), nullptr);
    // Confirms again with the same two rows marked. Its messages are dropped, and the marks
    // survive, since row 2 alone then completes the 3 points.
    Mark(0);
    TakeMessages();
    Act(R"([["Mark", "#0", 2], ["Key", 0]])");
    EXPECT_FALSE(IsOpen());
    EXPECT_NE(m_pModel->GetReference(), nullptr);
    EXPECT_EQ(GetPointCount(), 3u);
    EXPECT_EQ(m_pModel->GetItemWStr(PCC::AppModel::MI_ReferenceName), StringC("Site"));
}

TEST_F(ReferenceSelectionTest, StoredScansBecomeASurfaceAndAreMarkedNextTime)
{
    ASSERT_TRUE(Activate("Site", ABL::AppSystemInfoC::JM_DataJob)) << "a job of one's own is its own control job";
    const auto folder = std::filesystem::path(GetJob()->GetPath().ToUtf8()).parent_path() / "Scans";
    std::filesystem::create_directories(folder);
    for (const char* name : {"East", "West"}) {
        std::vector<SIO::SdbPointC> points;
        for (int i = 0; i < 50; ++i) {
            // Ten points to a row and five rows, 1 m apart at height 100. For i = 37 this gives 7
            // m east and, by integer division, 3 m north.
            points.push_back({600000.0 + i % 10, 5200000.0 + i / 10, 100.0, 0, {}});
        }
        SIO::SdbWriterC writer;
        EXPECT_EQ(writer.Create(StringC((folder / name).string() + ".sdb")), CPI::RC_OK);
        EXPECT_EQ(writer.WritePoints(points.data(), 50), CPI::RC_OK);
        EXPECT_EQ(writer.Close(), CPI::RC_OK);
        SDI::ScanC scan;
        scan.SetName(name);
        scan.SetScanDataFileName(name);
        scan.SetPointCount(50);
        scan.SetState(SDI::ScanC::SS_Measured);
        ODM::DbScanC::Create(GetJob(), scan);
    }
    Choose(PCC::RS_ScanSelect);
    Mark(2);
    EXPECT_FALSE(IsOpen());
    // Both scans hold the same 50 places, yet every point counts: 50 + 50 = 100.
    EXPECT_EQ(GetPointCount(), 100u);
    EXPECT_EQ(m_pModel->GetItemWStr(PCC::AppModel::MI_ReferenceName), StringC("East,West"));

    // Clears the selection in the job, so that the rows confirmed below without a mark have to
    // come from the last use instead.
    for (auto scan = ODM::DbScanExtentC(GetJob()).Query(); !scan.IsAtEnd(); scan.Next()) {
        scan.Get()->SetSelected(false);
    }
    Open<PCC::ReferenceSelectionController>();
    Choose(PCC::RS_ScanSelect);
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetPointCount(), 100u);
}

}  // namespace
