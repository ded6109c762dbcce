/*
 * Checks how a scan file becomes point clouds and how a key press stops a calculation. The scan
 * tests write a file into a temporary folder, or name an absent one, and look at the clouds and
 * the logged line. The dialog test works through the shared screen object.
 */
#include "API_Log.h"
#include "C3D_Cloud.h"
#include "CPI_Result.h"
#include "GUI_Screen.h"
#include "PCC_VellorSolid.h"
#include "SIO_SdbReader.h"
#include "TST_ExpectedReport.h"
#include "TST_TempFolder.h"

#include <gtest/gtest.h>
#include <filesystem>

namespace {

using CloudsT = std::vector<std::shared_ptr<C3D::CloudC>>;

// Each point lies 1 m further east and 1 mm higher than the one before, so its coordinates tell
// its index.
StringC WriteScan(const TST::TempFolderC& folder, unsigned count)
{
    const StringC path((folder.GetPath() / "scan.sdb").string());
    std::vector<SIO::SdbPointC> points;
    for (unsigned i = 0; i < count; ++i) {
        points.push_back({600000.0 + i, 5200000.0, 0.001 * i, 0, {}});
    }
    SIO::SdbWriterC writer;
    EXPECT_EQ(writer.Create(path), CPI::RC_OK);
    EXPECT_EQ(writer.WritePoints(points.data(), count), CPI::RC_OK);
    EXPECT_EQ(writer.Close(), CPI::RC_OK);
    return path;
}

TEST(ReadScanClouds, SplitsBigScans)
{
    // A cloud takes 580000 points at most. An exact multiple leaves no empty cloud behind, one
    // point more gets its own, and an empty file gives none.
    const std::pair<unsigned, std::vector<unsigned>> cases[] = {
        {0, {}},
        {25000, {25000}},
        {1160000, {580000, 580000}},
        {1160001, {580000, 580000, 1}},
    };
    for (const auto& [count, expected] : cases) {
        SCOPED_TRACE(count);
        const TST::TempFolderC folder;
        CloudsT clouds;
        ASSERT_TRUE(PCC::ReadScanClouds(WriteScan(folder, count), clouds));
        std::vector<unsigned> counts;
        for (const auto& cloud : clouds) {
            counts.push_back(cloud->GetPointCount());
        }
        EXPECT_EQ(counts, expected);
        // Calling back() on an empty vector is undefined.
        if (count > 0) {
            const C3D::Point3DT last{600000.0 + count - 1, 5200000.0, 0.001 * (count - 1)};
            EXPECT_EQ(clouds.back()->GetPoints().back(), last);
        }
    }
}

TEST(ReadScanClouds, TellsOfAMissingFile)
{
    const TST::ExpectedReportC report("res == CPI::RC_OK");
    std::string logged;
    // The sink refers to the local string, so the former sink must be back before the test ends.
    const auto before = API::SetLogSink([&](const char*, int, const std::string& line) { logged = line; });
    CloudsT clouds;
    EXPECT_FALSE(PCC::ReadScanClouds(L"/nowhere/a.sdb", clouds));
    API::SetLogSink(before);
    EXPECT_TRUE(clouds.empty());
    EXPECT_TRUE(logged.starts_with("Fail opening file '/nowhere/a.sdb'. Result: ")) << logged;
}

TEST(ProgressDialogC3D, CancelsTheCalculation)
{
    auto* screen = GUI::ScreenC::Instance();
    PCC::ProgressDialogC3D dialog(L"Meshing");
    dialog.Progress(0.5F);
    EXPECT_FALSE(dialog.IsInterrupted());
    EXPECT_NE(screen->GetJson().find("\"percent\":50"), std::string::npos) << screen->GetJson();

    std::string error;
    ASSERT_TRUE(screen->Act(R"([["Key", 5]])", error)) << error;
    dialog.Progress(0.6F);
    EXPECT_TRUE(dialog.IsInterrupted());
}

}  // namespace
