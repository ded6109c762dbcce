/*
 * Writes scans to a temporary folder and reads them back, first whole and then after cutting or
 * overwriting the file. Sizes and places are worked out from the 16-byte header and 32 bytes for
 * each point, so these tests depend on the file layout too.
 */
#include "CPI_Result.h"
#include "SIO_SdbReader.h"
#include "TST_TempFolder.h"

#include <gtest/gtest.h>
#include <filesystem>
#include <fstream>

namespace {

using CPI::RC_OK;

std::vector<SIO::SdbPointC> MakePoints(unsigned count)
{
    std::vector<SIO::SdbPointC> points;
    for (unsigned i = 0; i < count; ++i) {
        // Each value follows from the index, so a misplaced point shows. Quarters are exact in a
        // double and can be compared with ==. The last colour byte wraps at 256: point 300 has 44.
        points.push_back(
            {i + 0.25, 2.0 * i, -1.0 * i, static_cast<unsigned short>(i), {1, 2, static_cast<unsigned char>(i)}});
    }
    return points;
}

// The iterator points m_pPoint at the next float before it calls SetPosition; intensity and colour
// go to the empty base methods.
struct HeightModifierT : SIO::SdbPointModifierI {
    void SetPosition(double&, double&, double& z) override { *m_pPoint = static_cast<float>(z); }
    float* m_pPoint = nullptr;
};

TEST(SdbReader, ReadsWhatWasWrittenInBlocks)
{
    const TST::TempFolderC folder;
    const StringC path((folder.GetPath() / "a.sdb").string());
    SIO::SdbWriterC writer;
    ASSERT_EQ(writer.Create(path), RC_OK);
    const auto written = MakePoints(20000);
    // Written as 15000 and 5000 but read as twice 10000, so the second block read crosses the
    // border between the two writes.
    ASSERT_EQ(writer.WritePoints(written.data(), 15000), RC_OK);
    ASSERT_EQ(writer.WritePoints(written.data() + 15000, 5000), RC_OK);
    ASSERT_EQ(writer.Close(), RC_OK);

    SIO::SdbReaderC reader;
    // As the applications write it.
    ASSERT_EQ(reader.Open(StringC(folder.GetPath().string()) + L"\\A.sdb"), RC_OK);
    std::vector<SIO::SdbPointC> points;
    SIO::VectorBasedPointIteratorC<> iterator(points);
    int blocks = 0;
    for (SIO::SdbChunkIteratorC place(10000); place.HasMore(); place.Next()) {
        unsigned read = 0;
        ASSERT_EQ(reader.ReadPoints(place, iterator, read), RC_OK);
        EXPECT_EQ(read, 10000U);
        ++blocks;
    }
    EXPECT_EQ(blocks, 2);
    ASSERT_EQ(points.size(), 20000U);
    EXPECT_EQ(points[19999].x, 19999.25);
    EXPECT_EQ(points[300].intensity, 300);
    EXPECT_EQ(points[7].colour[2], 7);

    std::vector<float> heights;
    SIO::VectorBasedPointIteratorC<float, HeightModifierT> filling(heights);
    // More than the file holds, so one read delivers all 20000.
    SIO::SdbChunkIteratorC place(30000);
    unsigned read = 0;
    ASSERT_EQ(reader.ReadPoints(place, filling, read), RC_OK);
    EXPECT_EQ(heights[5], -5.0F);
}

TEST(SdbReader, RefusesWhatIsNoWholeScan)
{
    const TST::TempFolderC folder;
    const std::filesystem::path path = folder.GetPath() / "a.sdb";
    SIO::SdbReaderC reader;
    EXPECT_NE(reader.Open(StringC(path.string())), RC_OK);

    SIO::SdbWriterC writer;
    ASSERT_EQ(writer.Create(StringC(path.string())), RC_OK);
    const auto points = MakePoints(10);
    ASSERT_EQ(writer.WritePoints(points.data(), 10), RC_OK);
    ASSERT_EQ(writer.Close(), RC_OK);
    // What follows the last counted point is the start of a block that the battery cut short.
    std::filesystem::resize_file(path, 16 + 11 * 32);
    unsigned count = 0;
    ASSERT_EQ(reader.Open(StringC(path.string())), RC_OK);
    EXPECT_EQ(reader.GetNumberOfPoints(count), RC_OK);
    EXPECT_EQ(count, 10U);
    // A spoilt sector is found when its block is read.
    std::vector<SIO::SdbPointC> none;
    SIO::VectorBasedPointIteratorC<> iterator(none);
    unsigned read = 1;
    // The 64 bytes cover points 5 and 6, both among the ten counted, and set their padding to
    // other than zero. The temporary stream closes at the end of the statement, so the open reader
    // finds the new bytes.
    std::fstream(path, std::ios::in | std::ios::out | std::ios::binary).seekp(16 + 5 * 32) << std::string(64, '\xA5');
    SIO::SdbChunkIteratorC spoilt(10000);
    EXPECT_NE(reader.ReadPoints(spoilt, iterator, read), RC_OK);
    EXPECT_TRUE(none.empty() && !spoilt.HasMore());

    // Room for 9 points is left while the header still counts 10.
    std::filesystem::resize_file(path, 16 + 9 * 32);
    EXPECT_NE(reader.Open(StringC(path.string())), RC_OK);

    // Callers go on until there is no more, also after a failure.
    SIO::SdbChunkIteratorC place(10000);
    // Starts at 1 to show that a failed read sets it to 0. The failed Open has left the reader
    // closed.
    read = 1;
    EXPECT_NE(reader.ReadPoints(place, iterator, read), RC_OK);
    EXPECT_FALSE(place.HasMore());
    EXPECT_EQ(read, 0U);
}

}  // namespace
