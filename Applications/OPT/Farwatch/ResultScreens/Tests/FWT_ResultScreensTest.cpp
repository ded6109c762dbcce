/*
 * Plays a user who operates the results and export screens against a simulated station, and checks
 * what the screens, the written files and the jobs then hold. Several tests measure three rounds
 * with MeasureRounds, walk to the results with OpenResults, and steer on with lists of actions in
 * JSON that they give to Act. Dialogs are answered ahead, so AnswerNext has to come before the
 * action that raises the message.
 */
#include "ABL_JobHelper.h"
#include "FWT_ExportController.h"
#include "FWT_MeasModel.h"
#include "FWT_MeasuredSet.h"
#include "FWT_MonitoringMeasController.h"
#include "FWT_ResultsController.h"
#include "GUI_GeospatialViewCtrl.h"
#include "IO_Path.h"
#include "IO_Utils.h"
#include "OS_XmlDocument.h"
#include "OS_XmlNode.h"

#include <chrono>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <set>

namespace {

namespace fs = std::filesystem;

/// Three rounds by the simulated station; P10 moves by 10 mm to the east from one to the next, and P3 is hidden.
class FarwatchResultScreens : public MeasuredSet {
protected:
    // P3 never gets a prism, which is what hides it; P10 gets its own in MeasureRounds, before
    // each round.
    FarwatchResultScreens()
    {
        m_world.SetTimes(2.0, 0.5, 3.0);
        m_world.PlaceStation(1000.0, 2000.0, 100.0, 1.5);
        m_world.SetUpStation("S1");
        m_world.PlacePrism("P2", 1000.0, 1950.0, 100.0);
        m_set->SetUseTwoFaces(false);
        m_set->SetShowMeasErrors(false);
        m_set->SetSleepOn(true);
        // Has to match the 600 * 1000 that MeasureRounds lets pass on the clock, so that one pass
        // brings the survey to its next round.
        m_set->SetSleepSeconds(600);
    }

    // Leaves P10 measured at 1050.000, 1050.010 and 1050.020. From this come the numbers in the
    // tests: 0.010 m for the mean, 0.020 m for the newest, and 0.010 m for the spread.
    void MeasureRounds()
    {
        FWT::MonitoringModel().SaveSet(m_set, FWT::DB_APPL_MONITORING_SET);
        auto* const model = new FWT::MeasModel;
        model->SetPositionSet(m_set);
        auto* const survey = new FWT::MonitoringMeasController;
        survey->SetModel(model);
        Run(survey);
        for (const double easting : {1050.0, 1050.010, 1050.020}) {
            m_world.PlacePrism("P10", easting, 2000.0, 100.0);
            // In the pause between two rounds the survey is not started again; the passing clock
            // alone takes it on.
            if (survey->GetState() != FWT::MeasurementEngineI::S_Paused) {
                survey->Start();
            }
            m_clock.Pass(600 * 1000);
        }
        End();
    }
    /// The results of all three.
    void OpenResults()
    {
        auto* const results = new FWT::ResultsController;
        results->SetLastSelectedSet("Dam");
        Run(results);
        // The first key accepts the set, the second the time, which is left at all that was
        // measured.
        Act(R"([["Key", 0]])");
        Act(R"([["Key", 0]])");
    }
    // Ends each cell with a bar, so that an empty one still shows in a comparison.
    static std::string GetCells(int row)
    {
        std::string cells;
        const auto list = GetCtrl("#0");
        for (const std::string cell : list["rows"][row]["cells"]) {
            cells += cell + "|";
        }
        return cells;
    }
    static fs::path GetDataFile(const char* name)
    {
        return IO::Path::ToFilesystemPath(IO::Path::Combine(IO::Utils::ComposePath(1, IO::F_Data), name));
    }
    // Binary, so that line ends stay as they were written. A file that can't be opened gives an
    // empty string, in which the searches of the tests find nothing.
    static std::string Read(const fs::path& path)
    {
        std::ifstream file(path, std::ios::binary);
        return {std::istreambuf_iterator<char>(file), {}};
    }
};

TEST_F(FarwatchResultScreens, ShowHowFarEachPointHasMoved)
{
    MeasureRounds();
    OpenResults();
    EXPECT_EQ(GetTitle(), "Results of the set");
    EXPECT_EQ(GetText(FWT::ResultsModel::MI_SetNumSets), "3");
    Act(R"([["Tab", 2]])");
    // P3 has no result and so no row in the table below, but the map still has to show it.
    EXPECT_NE(GUI::ScreenC::Instance()->GetMap("#0")->GetSvg(800, 600).find("P3"), std::string::npos) << "hidden";
    Act(R"([["Tab", 1]])");
    EXPECT_EQ(GetRows(), "P10 P2");
    // Two toggles bring up the columns with the movement of the mean: (0 + 10 + 20) / 3 = 10 mm to
    // the east, from 3 measurements.
    Act(R"([["Toggle", "#0"], ["Toggle", "#0"]])");
    EXPECT_EQ(GetCells(0), "P10|0.010 m|0.000 m|0.000 m|3|");
    // Row 0 is P10. Key 2 opens its details here, while on the details screen the same key is
    // Next.
    Act(R"([["Mark", "#0", 0], ["Key", 2]])");
    EXPECT_EQ(GetTitle(), "P10");
    EXPECT_EQ(GetKeys(), "Continue Next");
    EXPECT_EQ(GetText(FWT::ResultsModel::MI_PosLastDeltaX), "0.020") << "where it stands now";
    EXPECT_EQ(GetText(FWT::ResultsModel::MI_PosDeltaX), "0.010");
    const std::string last = GetText(FWT::ResultsModel::MI_PosLastTime);
    // The details open on the newest measurement, so there is an Earlier but no Later.
    Act(R"([["Tab", 2]])");
    EXPECT_EQ(GetKeys(), "Continue Next Earlier") << "the same on the map";
    EXPECT_NE(GUI::ScreenC::Instance()->GetMap("#0")->GetSvg(800, 600).find("P10  0.020 m"), std::string::npos);
    // Key 3 is Earlier and leads to the second of three measurements, which has a neighbour on
    // both sides.
    Act(R"([["Key", 3]])");
    EXPECT_EQ(GetKeys(), "Continue Next Earlier Later");
    Act(R"([["Tab", 1], ["Toggle", "#0"]])");
    EXPECT_EQ(GetCells(2), last + "|0.020 m|0.000 m|0.000 m|3|");
    // Rows run from the oldest to the newest, so row 0 has nothing earlier.
    Act(R"([["Choose", "#0", 0], ["Tab", 2]])");
    EXPECT_EQ(GetKeys(), "Continue Next Later") << "as chosen in the table";
    Act(R"([["Key", 2]])");
    EXPECT_EQ(GetTitle(), "P2");
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Results of the set");
    EXPECT_EQ(GetCtrl("#0")["selected"], 1) << "P2, which was shown last";
    EXPECT_TRUE(GetCtrl("#0")["rows"][0]["marked"]) << "looking at a point leaves it in the report";

    // Without any point there is nothing to go on with.
    Act(R"([["Mark", "#0", 0], ["Mark", "#0", 1]])");
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Results of the set");
}

TEST_F(FarwatchResultScreens, TheAnswerIsTheMovementAlongTheDirectionOfThePoint)
{
    // Collects the labels of the visible controls that are flagged as answers. A control without
    // the flag counts as none, and its other fields are not read then.
    const auto getAnswers = [] {
        std::string answers;
        const auto screen = GetScreen();
        for (const auto& ctrl : screen["ctrls"]) {
            answers += ctrl.value("answer", false) && ctrl["visible"] ? std::string(ctrl["label"]) + "|" : "";
        }
        return answers;
    };
    // Given before MeasureRounds saves the set, so that it is stored with it. P10 keeps no
    // direction and falls back to east and north.
    Find("P2")->m_alignmentAzimuth = 1.0;
    MeasureRounds();
    OpenResults();
    Act(R"([["Tab", 1], ["Mark", "#0", 0], ["Key", 2]])");
    EXPECT_EQ(getAnswers(), "Moved east|Moved north|Moved up|") << "it has none";
    Act(R"([["Key", 2]])");
    EXPECT_EQ(getAnswers(), "Moved along|Moved to the right|Moved up|");
    Act(R"([["Tab", 2]])");
    const auto map = nlohmann::json::parse(GUI::ScreenC::Instance()->GetMap("#0")->GetJson());
    EXPECT_TRUE(map["navigation"].contains("forward")) << map["navigation"];
    Act(R"([["Tab", 0], ["Key", 1]])");
    EXPECT_EQ(getAnswers(), "Moved east|Moved north|Moved up|");
}

TEST_F(FarwatchResultScreens, TheTimeIsASpanUntilNowOrTheUsersOwn)
{
    // Date-times count in days, so this is 36 hours ago: far enough back that the last hour holds
    // no measurement.
    const double begin = GMAT::Now() - 1.5;  // 14 June 2025, 3:06:40
    Store(begin);
    Measure(StartRun(*m_set, begin), "P2", begin + MINUTE, 1.0);
    const auto getRange = [] { return GetText(2) + " " + GetText(3) + " - " + GetText(4) + " " + GetText(5); };
    Run(new FWT::ResultsController);
    Act(R"([["Key", 0]])");
    EXPECT_EQ(getRange(), "14.06.2025 03:06:40 - 14.06.2025 03:07:40") << "all that there is";
    Act(R"([["Choose", 1, "1 month"]])");
    EXPECT_EQ(getRange(), "15.05.2025 15:06:40 - 15.06.2025 15:06:40");
    // A span until now derives its dates from the present time, so typing one is refused.
    ActRefused(R"([["Enter", 2, "15.05.2025"]])");
    Act(R"([["Choose", 1, "1 hour"]])");
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Choose the time") << "nothing was measured";

    Act(R"([["Choose", 1, "from - to"]])");
    EXPECT_EQ(getRange(), "14.06.2025 03:06:40 - 14.06.2025 03:07:40");
    // The entries build on one another. The first puts the end on the day before the start, the
    // second sets the day right but ends 40 seconds too early, and the third keeps that day and
    // makes the end equal to the start, which is refused too.
    for (const char* wrong :
         {R"([["Enter", 4, "13.06.2025"]])", R"([["Enter", 4, "14.06.2025"], ["Enter", 5, "03:06:00"]])",
          R"([["Enter", 5, "03:06:40"]])"}) {
        Act(wrong);
        GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
        Act(R"([["Key", 0]])");
        EXPECT_EQ(GetTitle(), "Choose the time") << wrong;
    }
    Act(R"([["Enter", 5, "03:08:00"], ["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Results of the set");
}

TEST_F(FarwatchResultScreens, AReportNamesNothingThatItLacks)
{
    MeasureRounds();
    OpenResults();
    Act(R"([["Key", 0]])");
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Report");
    EXPECT_EQ(GetText(5), "Dam.html");
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    Act(R"([["Key", 0]])");
    const std::string page = Read(GetDataFile("Dam.html"));
    // The report gives millimetres from the nominal place to the newest one: 1050.020 - 1050.000
    // is 20.0, where the mean would give 10.0.
    EXPECT_NE(page.find("<td>P10</td><td class=\"first\">+20.0</td>"), std::string::npos) << "where P10 was last";
    EXPECT_NE(page.find("<polyline"), std::string::npos);

    Act(R"([["Open", 1], ["Choose", "#0", "-----"], ["Key", 0]])");  // no stylesheet
    EXPECT_EQ(GetText(5), "Dam.xml");
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_TimeOut);  // nobody is there
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Results");

    OS::XmlDocumentC report;
    ASSERT_TRUE(report.Load(StringC(GetDataFile("Dam.xml").string())));
    // Attributes that refer to something, each with the element whose id it has to match.
    const std::pair<const char*, const char*> references[] = {
        {"ptId", "Pt"},           {"ptResId", "PtRes"},     {"setupId", "Setup"}, {"corId", "OptCorrection"},
        {"calId", "Calibration"}, {"instId", "Instrument"},
    };
    for (const auto& [attribute, element] : references) {
        std::set<StringC> known;
        StringC id;
        // Selecting by local name finds the elements whatever namespace the report declares.
        for (const auto& node : report.Select(("//*[local-name() = '" + std::string(element) + "']").c_str())) {
            node.GetAttribute("id", id);
            known.insert(id);
        }
        const auto users = report.Select(("//*[@" + std::string(attribute) + "]").c_str());
        // Without this the loop below would pass on a report that has no such reference at all.
        EXPECT_FALSE(users.empty()) << attribute;
        for (const auto& node : users) {
            node.GetAttribute(attribute, id);
            EXPECT_TRUE(known.contains(id)) << attribute << " " << id;
        }
    }
    // Two visible points in three rounds; P3 adds none.
    EXPECT_EQ(report.Select("//*[local-name() = 'Ob']").size(), 6U);
}

TEST_F(FarwatchResultScreens, MeansBecomePointsOfAJob)
{
    MeasureRounds();
    MakeJob("Office");
    OpenResults();
    Act(R"([["Key", 0]])");
    Act(R"([["Toggle", "#1"], ["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Store the mean points");
    Act(R"([["Choose", 37, "Office"], ["Enter", 39, "M_"]])");
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_TimeOut);
    Act(R"([["Key", 0]])");
    ABL::JobHelperC office;
    ODM::DbDatabaseC* const job = office.Open("Office", ABL::AppSystemInfoC::eInternalMemory);
    ASSERT_NE(job, nullptr);
    const auto point = ODM::DbTechnicalPointC::Find(job, "M_P10");
    ASSERT_FALSE(point.IsNull());
    EXPECT_NEAR(point->GetPosition().GetEasting(), 1050.010, 0.0005);
    double sigma = 0.0;
    EXPECT_TRUE(point->GetPosition().GetSigma(SDI::PositionC::AX_Easting, sigma));
    // The deviations are -10, 0 and +10 mm, and the root of 200 / 2 is 10 mm. Dividing by 3
    // instead would give 8.2 mm and fail.
    EXPECT_NEAR(sigma, 0.010, 0.0005);
    // Writing into the other job must not change the one that measurements go to.
    EXPECT_EQ(ABL::GetMeasurementJob()->GetJobName(), "Site");
    EXPECT_EQ(GetTitle(), "Results");
}

TEST_F(FarwatchResultScreens, MeansMoveNoKnownPoint)
{
    MeasureRounds();
    OpenResults();
    Act(R"([["Key", 0]])");
    Act(R"([["Toggle", "#1"], ["Key", 0]])");
    // Types the text for the names and tries to store. Two answers are queued, one for the
    // question and an Ok for a message that may follow it. The text goes into the JSON as it is,
    // so it can't hold quotes.
    const auto store = [](const char* prefix, int answer) {
        Act(R"([["Enter", 39, ")" + std::string(prefix) + R"("]])");
        GUI::ScreenC::Instance()->AnswerNext(answer);
        GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
        Act(R"([["Key", 0]])");
    };
    const auto getEasting = [](const char* name) {
        return ODM::DbTechnicalPointC::Find(GetJob(), name, SDI::PositionC::CCF_Control)->GetPosition().GetEasting();
    };
    store("", GUI::MessageDialogC::MBR_Ok);
    // The nominal place, not the mean of 1050.010 that was to be stored.
    EXPECT_EQ(getEasting("P10"), 1050.0);
    EXPECT_EQ(GetTitle(), "Store the mean points") << "to type a prefix";
    SDI::PositionC elsewhere;
    elsewhere.SetCoordinateClass(SDI::PositionC::CC_Measured);
    elsewhere.SetCoordinates({2000.0, 1060.0, 100.0});
    ODM::DbTechnicalPointC::Create(GetJob(), ODM::DbAbstractPointC::Create(GetJob(), "M_P10"), elsewhere);
    // Drops the messages of the first attempt, so that the comparison below sees only those of the
    // second.
    TakeMessages();
    store("M_", 1 << GUI::F4);  // yes
    EXPECT_EQ(TakeMessages(), (std::vector<unsigned>{1076, 9999})) << "somebody has measured a point of this name";
    EXPECT_NEAR(getEasting("M_P10"), 1050.010, 0.0005);
}

TEST_F(FarwatchResultScreens, AFormatFileLaysOutTheJobsPoints)
{
    StorePoint("V7");
    Run(new FWT::ExportController);
    EXPECT_EQ(GetTitle(), "Export");
    EXPECT_EQ(GetText(5), "OPT_Monitoring.frt");
    Act(R"([["Enter", 4, "points.txt"]])");
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_TimeOut);
    Act(R"([["Key", 0]])");
    // The leading line break ties the name to the start of a row, and the blanks check the widths
    // of the columns.
    EXPECT_NE(Read(GetDataFile("points.txt")).find("\nV7                   600000.000    5200000.000        412.000 m"),
              std::string::npos)
        << Read(GetDataFile("points.txt"));
    EXPECT_EQ(GetScreen()["title"], "") << "the screen has closed";

    Run(new FWT::ExportController);
    Act(R"([["Key", 9]])");
    // A filter that V7 doesn't meet. It has to outlast the closed screen, as the next export must
    // find no point with it.
    Act(R"([["Enter", 3, "W"], ["Key", 0]])");
    Act(R"([["Escape"]])");
    Run(new FWT::ExportController);
    Act(R"([["Enter", 4, "next month.txt"]])");
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
    Act(R"([["Key", 0]])");
    EXPECT_NE(GUI::ScreenC::Instance()->TakeMessages().back().m_strText.Find("fit the filter: 0."), -1);
}

TEST_F(FarwatchResultScreens, AFormatFileThatTheUserHasChangedStays)
{
    // The first opening puts the format file in place.
    Run(new FWT::ExportController);
    const StringC folder = IO::Utils::ComposePath(ABL::AppSystemInfoC::eInternalMemory, IO::F_Formats);
    const fs::path file = IO::Path::ToFilesystemPath(folder) / "OPT_Monitoring.frt";
    ASSERT_TRUE(fs::exists(file));
    // The temporary stream closes at the end of this statement, so no late write can undo the old
    // time that is set next.
    std::ofstream(file) << "My own";
    // A year old, so that a rule going by age alone would take the user's file for outdated and
    // replace it.
    fs::last_write_time(file, fs::file_time_type::clock::now() - std::chrono::years(1));
    Run(new FWT::ExportController);
    EXPECT_EQ(Read(file), "My own");
}

}  // namespace
