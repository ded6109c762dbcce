/*
 * Tests the files made from a measured set: the XML report, the pages that stylesheets make of it,
 * the text table and the upload for the office. Most tests store a set, measure a run and
 * calculate before they write into a temporary folder and compare the content. They also cover
 * cancelling, an unreadable job and output made in parts. The last test measures time and memory
 * for a large job.
 */
#include "FWT_Exporter.h"
#include "FWT_MeasuredSet.h"
#include "FWT_StyledReport.h"
#include "IO_Path.h"
#include "IO_Utils.h"
#include "IO_XslTransformer.h"
#include "ODM_DbOPTMeasurement.h"
#include "ODM_StoreWhole.h"
#include "OS_XmlDocument.h"
#include "OS_XmlNode.h"
#include "SDI_OPTMeasData.h"

#include <chrono>
#include <cmath>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <iterator>

#include <sqlite3.h>

namespace {

/// Of a job that a station has measured in.
class FarwatchReport : public MeasuredSet {
protected:
    StringC GetPath(const char* name) const { return StringC((m_folder.GetPath() / name).string()); }
    static std::string Read(const StringC& path)
    {
        std::ifstream file(path.ToUtf8(), std::ios::binary);
        return {std::istreambuf_iterator<char>(file), {}};
    }
    // The format files are copied first, so that the stylesheet is in the formats folder when its
    // path is used.
    static StringC GetStylesheet(const char* name)
    {
        FWT::Exporter::CopyFormatFile();
        return IO::Path::Combine(IO::Utils::ComposePath(1, IO::F_Formats), name);
    }
    /// What the stylesheet makes of one document.
    std::string Transform(const char* stylesheet, const FWT::ReportExtentT& extent = {})
    {
        // Each call writes over the same two files, so the result is returned as text and stays
        // valid after the next call.
        EXPECT_TRUE(FWT::Report(*m_model).Write(GetPath("document.xml"), m_progress, extent));
        IO::XslTransformer transformer;
        transformer.Transform(GetPath("document.xml"), GetStylesheet(stylesheet), GetPath("made"));
        EXPECT_EQ(transformer.GetError(), "");
        return Read(GetPath("made"));
    }
    /// As the report screen does it.
    bool WriteStyled(const char* stylesheet, const StringC& path)
    {
        FWT::Report report(*m_model);
        const StringC file = GetStylesheet(stylesheet);
        return FWT::StyledReport(report, file, IO::XslTransformer().ReadStylesheetInfo(file)).Write(path, m_progress);
    }
};

TEST_F(FarwatchReport, LeavesOutWhatTheUserHasUnmarked)
{
    Store(m_dNoon);
    const auto run = StartRun(*m_set, m_dNoon);
    for (const char* name : {"P10", "P2", "P3"}) {
        // The shifts make whole-numbered triangles: 3 and 4 mm give 5 mm in plan, and 5 and 12 mm
        // give 13 mm in space. The azimuth is atan2(3, 4) = 0.6435 and the vertical angle
        // atan2(12, 5) = 1.1760.
        Measure(run, name, m_dNoon + MINUTE, 3.0, 4.0, 12.0);
    }
    m_model->SetSet(m_set);
    m_model->Calculate(m_progress);
    // SetMarked works on the current item, so the iterator has to be moved to P2 before.
    m_model->GetResultsListIterator()->Search("P2");
    m_model->GetResultsListIterator()->SetMarked(false);
    ASSERT_TRUE(FWT::Report(*m_model).Write(GetPath("report.xml"), m_progress));

    OS::XmlDocumentC report;
    ASSERT_TRUE(report.Load(GetPath("report.xml")));
    const auto positions = report.Select("//*[local-name() = 'MonPt']");
    ASSERT_EQ(positions.size(), 2U);
    StringC text;
    // With P2 gone, P10 is the first of the two positions and P3 the second.
    positions[1].GetAttribute("name", text);
    EXPECT_EQ(text, "P3");
    const OS::XmlNodeC measurement = report.SelectFirst("//*[local-name() = 'M']");
    for (const auto& [name, expected] : {std::pair("vecL2D", "0.005000"), std::pair("vecL3D", "0.013000"),
                                         std::pair("vecAz", "0.64350110879"), std::pair("vecVt", "1.17600520710")}) {
        ASSERT_TRUE(measurement.GetAttribute(name, text)) << name;
        // Eight characters are compared, so 0.64350110879 counts as 0.643501 and later digits are
        // free to differ.
        EXPECT_EQ(text.Left(8), StringC(expected).Left(8)) << name;
    }
    EXPECT_FALSE(measurement.GetAttribute("along", text)) << "the set has no direction";
}

TEST_F(FarwatchReport, CancelledItLeavesTheOldFile)
{
    Store(m_dNoon);
    const auto run = StartRun(*m_set, m_dNoon);
    for (int round = 0; round < 300; ++round) {
        Measure(run, "P2", m_dNoon + round * MINUTE, 1.0);
    }
    m_model->SetSet(m_set);
    m_model->Calculate(m_progress);
    std::ofstream(GetPath("report.xml").ToUtf8()) << "last month's";
    bool isWritten = false;
    // The patience grows by 25 until the report gets through, so the work is cancelled at many
    // different stages. After each failure the old content must still be there and no partial file
    // may be left. The limit of 10000 ends the loop if writing never succeeds.
    for (int patience = 0; !isWritten; patience += 25) {
        ASSERT_LT(patience, 10000);
        m_progress.m_iPatience = patience;
        isWritten = FWT::Report(*m_model).Write(GetPath("report.xml"), m_progress);
        if (!isWritten) {
            EXPECT_EQ(Read(GetPath("report.xml")), "last month's");
            EXPECT_FALSE(std::filesystem::exists(GetPath("report.xml.part").ToUtf8()));
        }
    }
    EXPECT_GT(Read(GetPath("report.xml")).size(), 10000U);
    EXPECT_FALSE(FWT::Report(*m_model).Write(GetPath("no folder/report.xml"), m_progress));
}

TEST_F(FarwatchReport, AJobThatCannotBeReadGivesNoResultsAndNoReport)
{
    Store(m_dNoon);
    const auto run = StartRun(*m_set, m_dNoon);
    Measure(run, "P2", m_dNoon + MINUTE, 1.0);
    Measure(run, "P3", m_dNoon + 2 * MINUTE, 1.0);
    m_model->SetSet(m_set);
    // The results are in the model before the table disappears, so the report below fails while
    // reading the job and not for want of results.
    ASSERT_EQ(m_model->Calculate(m_progress), FWT::ResultsModel::NoError);

    sqlite3* file = nullptr;
    ASSERT_EQ(sqlite3_open(GetJob()->GetPath().ToUtf8().c_str(), &file), SQLITE_OK);
    // A second connection renames the table in the job's file, which makes later reads of the
    // points fail.
    ASSERT_EQ(sqlite3_exec(file, "ALTER TABLE technical_point RENAME TO gone", nullptr, nullptr, nullptr), SQLITE_OK);
    sqlite3_close(file);
    EXPECT_FALSE(FWT::Report(*m_model).Write(GetPath("report.xml"), m_progress));
    EXPECT_FALSE(FWT::Exporter::ExportSetXml(GetPath("upload.txt"), m_progress));
    EXPECT_FALSE(std::filesystem::exists(GetPath("upload.txt").ToUtf8()));
    EXPECT_EQ(m_model->Calculate(m_progress), FWT::ResultsModel::DbError);
    // The results of the first calculation must not survive the failed one.
    EXPECT_TRUE(m_model->Results().empty());
}

TEST_F(FarwatchReport, TextTableOfARound)
{
    m_world.PlaceStation(1000.0, 2000.0, 100.0, 1.5);
    m_world.SetUpStation("S1#007");
    Find("P10")->SetName("a position name of 40 letters, all of it");
    const auto measured = Find("P2");
    measured->SetLastMeasured({1950.0014, 1000.0026, 99.9994});
    // P2 alone is given a last measurement; P3 and the renamed P10 have none.
    measured->m_bLastMeasured = true;
    measured->m_dLastMeasTime = GMAT::ComposeDateTime(2026, 5, 4, 9, 8, 7.0);

    std::istringstream text(FWT::Exporter::MakeSetText(m_set));
    std::vector<std::string> lines;
    for (std::string line; std::getline(text, line);) {
        // Reading by line removes the line feed, so a carriage return at the end shows that lines
        // end with both.
        ASSERT_EQ(line.back(), '\r');
        line.pop_back();
        lines.push_back(line);
    }
    ASSERT_EQ(lines.size(), 7U);
    // The first line starts with the three bytes of the UTF-8 byte order mark, which come on top
    // of the 94 signs.
    EXPECT_EQ(lines[0], "\xEF\xBB\xBF" + std::string(94, '='));
    // The station's name appears without "#007", and 61 characters reach to the end of its height.
    EXPECT_EQ(lines[5].substr(0, 61), "S1              ,       1000.000,       2000.000,     100.000");
    // Easting comes before northing, and values are rounded to millimetres: 1000.0026 becomes
    // 1000.003 and 99.9994 becomes 99.999.
    EXPECT_EQ(lines[6],
              "P2              ,       1000.003,       1950.001,      99.999,            2026-05-04 09:08:07");
}

TEST_F(FarwatchReport, TheOfficeGetsEachMeasurementOfAllSets)
{
    Store(m_dNoon);
    const auto run = StartRun(*m_set, m_dNoon);
    Measure(run, "P2", m_dNoon + MINUTE, 2.0);
    Measure(run, "P3", m_dNoon + 2 * MINUTE, 0.0, 1.0);
    // The model gets no set and calculates nothing here: the export takes its data from the job.
    ASSERT_TRUE(FWT::Exporter::ExportSetXml(GetPath("upload.txt"), m_progress));
    // A shift of 2 mm east turns 1000 into 1000.002000, and noon plus one minute into 12:01.
    // Easting is written before northing.
    EXPECT_EQ(Read(GetPath("upload.txt")),
              "Set;Point;Time;Easting;Northing;Height\r\n"
              "Dam;P2;2026-05-04T12:01:00.00;1000.002000;1950.000000;100.000000\r\n"
              "Dam;P3;2026-05-04T12:02:00.00;950.000000;2000.001000;100.000000\r\n");
}

/// Stations run for years, and a document of that doesn't fit into the memory.
TEST_F(FarwatchReport, ThePageOfAFewMeasurementsIsThatOfAll)
{
    Store(m_dNoon);
    const auto run = StartRun(*m_set, m_dNoon);
    ODM::StoreWhole(GetJob(), [&] {
        // Together these are 2010 measurements, spread unevenly over the three points.
        for (const auto& [name, rounds] : {std::pair("P2", 800), std::pair("P3", 1203), std::pair("P10", 7)}) {
            for (int round = 0; round < rounds; ++round) {
                // Rounds 13, 63, 113 and so on stand out with 9 mm east instead of 1 mm, while the
                // north shift swings by up to 1 mm.
                Measure(run, name, m_dNoon + round * MINUTE, round % 50 == 13 ? 9.0 : 1.0, std::sin(round * 0.1));
            }
        }
    });
    m_model->SetSet(m_set);
    ASSERT_EQ(m_model->Calculate(m_progress), FWT::ResultsModel::NoError);
    constexpr const char* page = "OptMonitoringReport[EN].xsl";
    ASSERT_TRUE(WriteStyled(page, GetPath("report.html")));
    // The styled report must match, byte for byte, what the stylesheet makes of the one whole
    // document.
    EXPECT_EQ(Read(GetPath("report.html")), Transform(page));
}

TEST_F(FarwatchReport, TheTableCanBeMadeInParts)
{
    Store(m_dNoon);
    const auto run = StartRun(*m_set, m_dNoon);
    for (const char* name : {"P2", "P2", "P2", "P3", "P3", "P10", "P10", "P10"}) {
        Measure(run, name, m_dNoon + MINUTE, 1.0);
    }
    m_model->SetSet(m_set);
    ASSERT_EQ(m_model->Calculate(m_progress), FWT::ResultsModel::NoError);
    constexpr const char* table = "OPT_MonitoringVigilo.xsl";
    std::string parts;
    // The parts are 0 to 3, 3 to 6 and 6 to 9. The end is not included, and the last one may lie
    // beyond the eight measurements.
    for (unsigned first = 0; first < 8; first += 3) {
        parts += Transform(table, {.m_uFirst = first, .m_uEnd = first + 3});
    }
    EXPECT_EQ(parts, Transform(table));
    // That is one line more than there are measurements, in the joined parts as in the whole
    // table.
    EXPECT_EQ(std::ranges::count(parts, '\n'), 9);
}

/// A month of 50 prisms, every ten minutes.
TEST_F(FarwatchReport, DISABLED_Month)
{
    // Thirty days of 144 rounds make 4320; ROUNDS in the environment sets another number.
    // GoogleTest skips a test whose name starts with DISABLED_ unless told to run it.
    const int rounds = std::getenv("ROUNDS") != nullptr ? std::atoi(std::getenv("ROUNDS")) : 4320;
    // These 47 join the three positions of the fixture to make 50.
    for (int i = 0; i < 47; ++i) {
        AddPosition(("Q" + std::to_string(i)).c_str(), 1000.0 + i, 1900.0);
    }
    Store(m_dNoon);
    const auto run = StartRun(*m_set, m_dNoon);
    // The lambda keeps the time of its last call, so each figure covers one stage. VmHWM is the
    // peak memory of the process on Linux; it covers everything so far and not just that stage.
    auto measure = [time = std::chrono::steady_clock::now()](const char* what) mutable {
        const auto now = std::chrono::steady_clock::now();
        std::string line;
        std::ifstream status("/proc/self/status");
        while (std::getline(status, line) && !line.starts_with("VmHWM")) {
        }
        std::cout << what << ": " << std::chrono::duration<double>(now - time).count() << " s, " << line << std::endl;
        time = std::chrono::steady_clock::now();
    };
    ODM::StoreWhole(GetJob(), [&] {
        for (int round = 0; round < rounds; ++round) {
            for (const FWT::PositionPtrT& position : *m_set->GetCollection()) {
                // East grows by 0.001 mm a round, to about 4.3 mm after 4320 rounds, while north
                // swings by up to 1 mm.
                const auto point = Measure(run, position->GetName().ToUtf8().c_str(), m_dNoon + 10 * round * MINUTE,
                                           0.001 * round, std::sin(round * 0.1));
                SDI::OPTMeasDataC reading;
                reading.SetTime(point->GetTimeStamp());
                reading.SetValidity(15);
                reading.SetSlopeDistance(50.0);
                // Each point also gets a reading with the same time, tied to the same run.
                ODM::DbOPTMeasurementC::Create(point, reading)->SetApplication(run);
            }
        }
    });
    measure("stored");
    m_model->SetSet(m_set);
    ASSERT_EQ(m_model->Calculate(m_progress), FWT::ResultsModel::NoError);
    measure("computed");
    ASSERT_TRUE(FWT::Report(*m_model).Write(GetPath("report.xml"), m_progress));
    measure("report");
    // The size is divided by 50 positions times the rounds, to be compared with the estimate for
    // the whole file.
    std::cout << std::filesystem::file_size(GetPath("report.xml").ToUtf8()) / (50 * rounds)
              << " bytes a measurement, estimated " << FWT::Report(*m_model).EstimateSize() << std::endl;
    EXPECT_TRUE(WriteStyled("OptMonitoringReport[EN].xsl", GetPath("report.html")));
    measure("page");
    // KEEP names a path to which the page is copied, replacing a file that is already there.
    if (const char* keep = std::getenv("KEEP")) {
        std::filesystem::copy_file(GetPath("report.html").ToUtf8(), keep,
                                   std::filesystem::copy_options::overwrite_existing);
    }
}

}  // namespace
