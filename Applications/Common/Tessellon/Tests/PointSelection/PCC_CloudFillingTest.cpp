/*
 * Checks how scans stored in a job become one point cloud: taken whole, thinned out, cut to
 * 900,000 points together, or left out when their file is gone. The fixture holds the cloud, a
 * progress sink and the counter that reports to it, so a test can read the progress or cancel.
 * Further tests cover a grid of points, the marks on scans and the export as text.
 */
#include "PCC_CloudFilling.h"

#include "IO_Path.h"
#include "PCC_Progress.h"
#include "PCC_ProgressCounter.h"
#include "PCC_ScanSelection.h"
#include "PCC_ScanTest.h"
#include "PCC_VectorPointCloud.h"
#include "TST_ExpectedReport.h"
#include "TST_Medium.h"

#include <fstream>
#include <sstream>

namespace {

// Keeps the last percentage it was given, and asks for a stop once a test sets the flag.
struct SinkT final : PCC::ProgressI {
    void SetProgress(float percentage) override { m_fReached = percentage; }
    bool IsCancelled() override { return m_bCancelled; }

    float m_fReached = 0;
    bool m_bCancelled = false;
};

StringC GetPath(const SDI::ScanC& scan)
{
    return IO::Path::Combine(scan.GetScanDataFilePath(), scan.GetScanDataFileName());
}

class CloudFillingTest : public TST::JobTestC {
protected:
    PCC::ScanSelection Select(std::initializer_list<ODM::DbScanRefC> scans)
    {
        PCC::ScanSelection selection;
        for (const auto& scan : scans) {
            selection.Add(scan);
        }
        return selection;
    }

    PCC::VectorPointCloud m_cloud;
    SinkT m_sink;
    // Points at m_sink, so it is declared after it and destroyed before it.
    PCC::ProgressCounter m_progress{&m_sink};
};

TEST_F(CloudFillingTest, TakesWholeScansInTheirOrder)
{
    const auto selection =
        Select({MakeScan(GetJob(), "A", 25000), MakeScan(GetJob(), "B", 0), MakeScan(GetJob(), "C", 10000)});
    EXPECT_EQ(selection.Name, "A,B,C");
    EXPECT_EQ(selection.TotalPointCount, 35000U);
    ASSERT_TRUE(PCC::FillCloudFromScans(m_cloud, selection, m_progress));
    ASSERT_EQ(m_cloud.GetPointCount(), 35000U);
    // The points of a scan lie 1 mm apart from 600000 on. Number 24999 is the last of A, and the
    // next one is the first of C, as B has none.
    EXPECT_NEAR(m_cloud.GetPoint(24999).x, 600024.999, 1e-9);
    EXPECT_NEAR(m_cloud.GetPoint(25000).x, 600000, 1e-9);
    EXPECT_EQ(m_sink.m_fReached, 100);
}

TEST_F(CloudFillingTest, SpreadsFewPointsEvenly)
{
    const auto selection = Select({MakeScan(GetJob(), "A", 25000)});
    const StringC path = GetPath(*selection.Scans[0]);
    ASSERT_TRUE(PCC::FillCloudFromScan(m_cloud, path, 100));
    ASSERT_EQ(m_cloud.GetPointCount(), 100U);
    // Of 25,000 points every 250th is taken, and 250 * 1 mm = 0.25 m.
    for (unsigned i = 1; i < 100; ++i) {
        EXPECT_NEAR(m_cloud.GetPoint(i).x - m_cloud.GetPoint(i - 1).x, 0.25, 1e-6);
    }
    // Filling appends to the cloud: all 25,000 points join the 100 from before.
    ASSERT_TRUE(PCC::FillCloudFromScan(m_cloud, path, 1000000));
    EXPECT_EQ(m_cloud.GetPointCount(), 25100U) << "no more than there are";
}

TEST_F(CloudFillingTest, GivesEachScanItsShare)
{
    // The scans have 1.8 million points, twice what is taken, so each gives half: 500,000, 250,000
    // and 150,000. B therefore starts at index 500,000 and C at 750,000.
    const auto selection =
        Select({MakeScan(GetJob(), "A", 1000000), MakeScan(GetJob(), "B", 500000), MakeScan(GetJob(), "C", 300000)});
    ASSERT_TRUE(PCC::FillCloudFromScans(m_cloud, selection, m_progress));
    ASSERT_EQ(m_cloud.GetPointCount(), 900000U);
    // The first of each scan.
    EXPECT_LT(m_cloud.GetPoint(500000).x, 600000.01);
    EXPECT_LT(m_cloud.GetPoint(750000).x, 600000.01);
}

TEST_F(CloudFillingTest, LeavesOutWhatCantBeRead)
{
    const auto missing = MakeScan(GetJob(), "A", 10);
    const auto selection = Select({missing, MakeScan(GetJob(), "B", 20)});
    const auto onlyMissing = Select({missing});
    // The file goes only now, when both selections already list its scan.
    std::filesystem::remove(IO::Path::ToFilesystemPath(GetPath(*selection.Scans[0])));
    const TST::ExpectedReportC report("FillCloudFromScan");
    // One readable scan is enough for success. Further down, no readable scan or a cancelled run
    // gives false.
    EXPECT_TRUE(PCC::FillCloudFromScans(m_cloud, selection, m_progress));
    EXPECT_EQ(m_cloud.GetPointCount(), 20U);

    PCC::VectorPointCloud cloud;
    EXPECT_FALSE(PCC::FillCloudFromScans(cloud, onlyMissing, m_progress));
    m_sink.m_bCancelled = true;
    EXPECT_FALSE(PCC::FillCloudFromScans(cloud, selection, m_progress));
}

TEST_F(CloudFillingTest, MakesAGrid)
{
    // The x values come as 10 and then 0, yet the first point has the smallest coordinates. The
    // steps are 10 / 50 = 0.2, 40 / 40 = 1 and 10 / 10 = 1.
    PCC::FillCloudWithGrid(m_cloud, {10, 60, 5}, {0, 20, 15});
    ASSERT_EQ(m_cloud.GetPointCount(), 51U * 41U * 11U);
    EXPECT_TRUE(m_cloud.GetPoint(0).IsEqual({0, 20, 5}, 1e-9));
    EXPECT_TRUE(m_cloud.GetPoint(m_cloud.GetPointCount() - 1).IsEqual({10, 60, 15}, 1e-9));
    m_cloud.Clear();
    // Both corners have the same height, and a box without height gets no points.
    PCC::FillCloudWithGrid(m_cloud, {0, 0, 5}, {10, 10, 5});
    EXPECT_EQ(m_cloud.GetPointCount(), 0U);
}

TEST_F(CloudFillingTest, MarksOfScansComeBack)
{
    const unsigned a = MakeScan(GetJob(), "A", 1).GetUniqueId();
    const unsigned b = MakeScan(GetJob(), "B", 1).GetUniqueId();
    const unsigned c = MakeScan(GetJob(), "C", 1).GetUniqueId();
    std::vector<unsigned> marked;
    // Each call replaces the marks before it, so {b} further down clears a and c. Reading gives a
    // before c, whatever the order of the call.
    PCC::ApplyScanSelection({c, a});
    ASSERT_TRUE(PCC::ReadScanSelection(marked));
    EXPECT_EQ(marked, (std::vector{a, c}));
    PCC::ApplyScanSelection({b});
    PCC::ReadScanSelection(marked);
    EXPECT_EQ(marked, std::vector{b});
    PCC::ApplyScanSelection({});
    PCC::ReadScanSelection(marked);
    EXPECT_TRUE(marked.empty());
}

TEST_F(CloudFillingTest, WritesAScanAsText)
{
    const SIO::SdbPointC points[] = {{600000.1234, 5200000, -0.5, 32768, {1, 2, 255}}, {1, 2, 3, 32752, {0, 0, 0}}};
    const auto folder = m_folder.GetPath();
    const StringC scan((folder / "a.sdb").string());
    SIO::SdbWriterC writer;
    writer.Create(scan);
    writer.WritePoints(points, 2);
    writer.Close();
    const auto read = [&folder] {
        std::stringstream text;
        // Read as binary, so that the line ends are compared as they were written.
        text << std::ifstream(folder / "a.txt", std::ios::binary).rdbuf();
        return text.str();
    };
    EXPECT_TRUE(PCC::ExportToText(scan, StringC((folder / "a.txt").string())));
    EXPECT_TRUE(TST::IsOnMedium(folder / "a.txt"));
    const std::string text = "2\r\n600000.123 5200000.000 -0.500 0 1 2 255\r\n1.000 2.000 3.000 -1 0 0 0\r\n";
    EXPECT_EQ(read(), text);

    // A scan that is cut short makes the export fail, and the text of the first export has to
    // survive that.
    std::filesystem::resize_file(folder / "a.sdb", std::filesystem::file_size(folder / "a.sdb") - 10);
    EXPECT_FALSE(PCC::ExportToText(scan, StringC((folder / "a.txt").string())));
    EXPECT_EQ(read(), text) << "the file before stays";
}

}  // namespace
