/*
 * Runs whole exports on a small job and compares the files they write. The fixture stores the
 * points, and its Export writes the given layout to points.frt before it exports, so a test needs
 * just the text of a format. The exporter is a member, so a filter set in a test stays for its
 * later exports. The failing and cancelled cases first make a good export and then check that its
 * file is unchanged.
 */
#include "FMT_FormatExport.h"
#include "GMAT_DateTime.h"
#include "ODM_DbCodeInstance.h"
#include "ODM_DbTechPointIdFilter.h"
#include "ODM_StoreWhole.h"
#include "TST_Damage.h"
#include "TST_Job.h"

#include <fstream>
#include <iterator>

namespace {

class FormatExport : public TST::JobTestC {
protected:
    // One point with a time and a code, one marked as deleted that must not appear in any file,
    // and one whose id is longer than the widths used below.
    FormatExport()
    {
        const auto point = StorePoint("M1");
        point->SetTimeStamp(GMAT::ComposeDateTime(2025, 6, 15, 8, 5, 9));
        ODM::DbCodeInstanceC::Create(ODM::DbCodeDescriptorC::Create(GetJob(), "Bolt", ODM::DbCodeGroupC()), point);
        StorePoint("gone")->SetStatus(ODM::DbTechnicalPointC::TS_LogDeleted, 0);
        StorePoint("a very long point id");
    }

    StringC GetPath(const char* name) const { return StringC((m_folder.GetPath() / name).string()); }

    static std::string Read(const StringC& path)
    {
        std::ifstream file(path.ToUtf8(), std::ios::binary);
        return {std::istreambuf_iterator<char>(file), {}};
    }

    int Export(const std::string& format, const char* output = "out.txt")
    {
        // Binary keeps the line ends as the test gives them.
        std::ofstream(GetPath("points.frt").ToUtf8(), std::ios::binary) << format;
        return m_export.Export(GetJob(), GetPath(output), GetPath("points.frt"), nullptr);
    }

    FMT::FormatExportC m_export;
};

TEST_F(FormatExport, LaysOutEachPoint)
{
    // "{Points}" stands before [Point] and is copied without being read as a place; "{ " has no
    // letter behind the brace and stays text too.
    ASSERT_EQ(Export("{Points} \u00E4\r\n[Point]\r\n{Id:-6}|{Easting:12}|{Northing}|{Height}|{Code:6}|{ {Time}\r\n"), 0)
        << m_export.GetError();
    EXPECT_EQ(m_export.GetCount(), 2);
    // M1 gets 4 blanks behind it for {Id:-6}, and 600000.000 has 10 characters and gets 2 before
    // it for {Easting:12}. The long id has 20 characters and is not cut to 6.
    const std::string expected =
        "{Points} \u00E4\r\nM1    |  600000.000|5200000.000|412.000|  Bolt|{ 08:05:09\r\n"
        "a very long point id|  600000.000|5200000.000|412.000|      |{ ";
    // The second point was given no time here, so the comparison ends before it.
    EXPECT_EQ(Read(GetPath("out.txt")).substr(0, expected.size()), expected);

    const auto filter = std::make_shared<ODM::DbTechnicalPointFilterListC>();
    auto ids = std::make_unique<ODM::DbTechPointIdFilterC>();
    ids->Set("M1");
    filter->Add(std::move(ids));
    m_export.SetPointsFilter(filter);
    ASSERT_EQ(Export("[Point]\n{Id}\n"), 0);
    EXPECT_EQ(Read(GetPath("out.txt")), "M1\n");
}

/// Each sight leaves a record for each face, and the last one has their mean; stations stand at made-up places.
TEST_F(FormatExport, LeavesOutWhatOnlyLevellingNeeds)
{
    constexpr unsigned levelled = 2;
    // Looks for the id first, so that several records can share one point: TP1 is stored three
    // times under the same id.
    const auto store = [](const char* id, double height, int coordinateClass) {
        auto pointId = ODM::DbAbstractPointC::Find(GetJob(), id);
        pointId = pointId.IsNull() ? ODM::DbAbstractPointC::Create(GetJob(), id) : pointId;
        SDI::PositionC position;
        position.SetHeight(height);
        position.SetCoordinateClass(coordinateClass);
        ODM::DbTechnicalPointC::Create(GetJob(), pointId, position)->SetStatus(levelled, 0);
    };
    store("STN1", 101.5, SDI::PositionC::CC_Adjusted);
    // The two faces and then their mean, (100.001 + 100.003) / 2 = 100.002. The export must keep
    // the last record alone and leave out STN1 altogether.
    for (const double height : {100.001, 100.003, 100.002}) {
        store("TP1", height, SDI::PositionC::CC_Measured);
    }
    ASSERT_EQ(Export("[Point]\n{Id} {Height}\n"), 0);
    EXPECT_EQ(Read(GetPath("out.txt")), "M1 412.000\na very long point id 412.000\nTP1 100.002\n");
}

TEST_F(FormatExport, RefusesWhatIsNoFormatFileAndKeepsTheOldExport)
{
    ASSERT_EQ(Export("[Point]\n{Id}\n"), 0);
    const std::string before = Read(GetPath("out.txt"));
    // Each format fails at another step: no line [Point], an unknown name, a width that is no
    // number, a width that fits an int but is far over the limit, a brace not closed on its line,
    // and bytes that are not UTF-8.
    const std::pair<std::string, std::string> cases[] = {
        {"", "no line [Point]"},
        {"{Id}\n", "no line [Point]"},
        {"[Point]\n{Hight}\n", "unknown field: {Hight}"},
        {"[Point]\n{Id:x}\n", "{Id:x}"},
        {"[Point]\n{Id:2000000000}\n", "{Id:2000000000}"},
        {"[Point]\n{Id\n", "{Id}"},
        {"[Point]\n\xFF\xFE\n", "damaged"},
    };
    for (const auto& [format, error] : cases) {
        EXPECT_EQ(Export(format), FMT::PRF_Failed) << format;
        EXPECT_NE(m_export.GetError().ToUtf8().find(error), std::string::npos) << m_export.GetError();
        // The good export before has counted points, so 0 shows that a failed one clears the
        // count.
        EXPECT_EQ(m_export.GetCount(), 0);
    }
    // The folder does not exist, so the layout is read and the points are laid out, but writing
    // fails.
    EXPECT_EQ(Export("[Point]\n{Id}\n", "no stick/out.txt"), FMT::PRF_NoMemory);
    EXPECT_EQ(Read(GetPath("out.txt")), before);
}

TEST_F(FormatExport, CancelledItKeepsTheOldExport)
{
    ODM::StoreWhole(GetJob(), [this] {
        for (int i = 0; i < 2500; ++i) {
            StorePoint(StringC("Q" + std::to_string(i)));
        }
    });
    ASSERT_EQ(Export("[Point]\n{Id}\n"), 0);
    const std::string before = Read(GetPath("out.txt"));
    // Asked at 1000 it goes on, and at 2000 it cancels. The job has 2502 points to write, so the
    // export is stopped before its end.
    const auto cancel = [](int points) { return points < 2000; };
    EXPECT_EQ(m_export.Export(GetJob(), GetPath("out.txt"), GetPath("points.frt"), nullptr, cancel),
              FMT::PRF_Cancelled);
    EXPECT_EQ(m_export.GetCount(), 0);
    EXPECT_EQ(Read(GetPath("out.txt")), before);
}

TEST_F(FormatExport, SurvivesDamagedFormatFiles)
{
    const StringC format = GetPath("points.frt");
    // The result is not looked at, since a damaged copy may still be a valid format; the test is
    // that Export returns at all.
    TST::ReadDamagedCopies("Id Easting\n[Point]\n{Id:-16}{Easting:14} {Code}\n", format.ToUtf8(),
                           [&] { m_export.Export(GetJob(), GetPath("out.txt"), format, nullptr); });
}

}  // namespace
