/*
 * Drives the levelling data screen by scripted keys and compares its table, its messages and the
 * exported files with what is expected. Open points the fixture's model at a line and runs the
 * controller on it. Answer queues the replies to message boxes, so it has to come before the Act
 * that brings them up; TakeMessages then gives the numbers of those shown. Files are read back
 * from the data folder, where Site is the name used when none is entered.
 */
#include "HRN_Application.h"
#include "HRN_DataController.h"
#include "HRN_LineTest.h"
#include "IO_File.h"
#include "IO_Path.h"
#include "IO_Utils.h"
#include "OS_XmlDocument.h"
#include "TST_FullCard.h"

#include <fstream>
#include <iterator>

namespace {

class DataTest : public LineTest {
protected:
    // The scripts write these ids as plain numbers: ["Enter", 4, ...] fills in the file name and
    // ["Toggle", 5] switches to all lines. For the format, choice 0 gives csv and 1 gives xml.
    enum CtrlT { CI_Format = 1, CI_FileName = 4, CI_AllLines = 5 };
    enum AnswerT { Ok = 2, Yes = 4, No = 8 };

    DataTest()
    {
        m_holder.SetModel(&m_model);
        m_model.GetMeasJobHelper().Open(ABL::JobHelperC::JUT_MeasJob);
    }
    // Runs before the members are destroyed, so the controller has ended when m_holder deletes the
    // model it works on.
    ~DataTest() override { End(); }

    void Open(const ODM::DbApplicationRefC& line)
    {
        m_model.SetApplication(line);
        Run(new HRN::DataControllerC(&m_model));
    }

    static void Answer(std::initializer_list<int> answers)
    {
        for (const int answer : answers) {
            GUI::ScreenC::Instance()->AnswerNext(answer);
        }
    }

    static std::string GetTable()
    {
        std::string table;
        const auto list = GetCtrl("#0");
        for (const auto& row : list["rows"]) {
            for (const auto& cell : row["cells"]) {
                // Each cell is followed by a blank, the last one too, which is why the expected
                // rows end in one.
                table += std::string(cell) + " ";
            }
            table += "\n";
        }
        return table;
    }

    static std::string ReadFile(const char* name)
    {
        std::ifstream file(IO::Path::ToFilesystemPath(IO::Path::Combine(IO::Utils::GetFolderPath(IO::F_Data), name)));
        // A file that does not exist reads as an empty string, and the test of the cancelled
        // export relies on that.
        return {std::istreambuf_iterator<char>(file), {}};
    }

    HRN::ModelC& m_model = *new HRN::ModelC;
    GUI::ModelHandlerC m_holder;  ///< deletes it
};

TEST_F(DataTest, SightsAndStationsAsATable)
{
    Open(MakeLineOfOneStation("Canal"));
    // The backsight gives the instrument 100.000 + 1.500 = 101.500. From there the intermediate
    // sight lies at 101.500 - 0.625 = 100.875 and the foresight at 101.500 - 1.750 = 99.750.
    EXPECT_EQ(GetTable(),
              "BM1 Backsight 1.500 100.000 \n"
              "STN1 Station ----- 101.500 \n"
              "Gully Intermediate 0.625 100.875 \n"
              "TP1 Foresight 1.750 99.750 \n");
    Act(R"([["Toggle", "#0"]])");
    EXPECT_EQ(GetTable(),
              "BM1 Backsight ----- ----- \n"
              "STN1 Station 80.500 0.500 \n"
              "Gully Intermediate ----- ----- \n"
              "TP1 Foresight ----- ----- \n");
}

TEST_F(DataTest, OpensFromTheLine)
{
    MakeLineOfOneStation("Canal");
    Start(new HRN::HeightrunApplicationC, HRN::APPLICATION_ID);
    Act(R"([["Key", 0], ["Key", 4]])");
    EXPECT_EQ(GetRows(), "BM1 STN1 Gully TP1");
    Answer({Yes});
    Act(R"([["Choose", "#0", 1], ["Key", 3], ["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Levelling line");

    Act(R"([["Open", 1], ["Key", 4]])");
    EXPECT_EQ(GetTitle(), "Levelling data");
    EXPECT_EQ(GetRows(), "");
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Levelling lines");
}

TEST_F(DataTest, OnlyTheLastStationCanBeTakenBack)
{
    Open(MakeLineOfOneStation("Canal"));
    Answer({Ok});
    // Rows count from 0: row 2 is Gully, for which there is only a message. Row 1 is STN1, where
    // No leaves the table as it is and Yes empties it.
    Act(R"([["Choose", "#0", 2], ["Key", 3]])");
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{8213});

    Answer({No});
    Act(R"([["Choose", "#0", 1], ["Key", 3]])");
    EXPECT_EQ(GetRows(), "BM1 STN1 Gully TP1");
    Answer({Yes});
    Act(R"([["Key", 3]])");
    EXPECT_EQ(GetRows(), "");
    EXPECT_EQ(GetKeys(), "Continue Export") << "nothing to delete";
}

TEST_F(DataTest, ExportsTheLineOrAllAsTextOrLandXml)
{
    const auto line = MakeLineOfOneStation("Canal");
    MakeLineOfOneStation("Dam", "STN2");
    MakeLine("Empty", 0.0);
    Open(line);
    Answer({Ok});
    Act(R"([["Key", 9], ["Key", 0]])");
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{8218});
    EXPECT_EQ(GetTitle(), "Levelling data");
    const std::string text = ReadFile("Site.csv");
    EXPECT_TRUE(text.starts_with("Line: Canal\r\n"));
    EXPECT_EQ(text.find("Dam"), text.npos);

    Answer({Ok});
    Act(R"([["Key", 9], ["Enter", 4, " "], ["Key", 0]])");
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{5050}) << "the name";
    // After the refused name the controller is ended and run again, so that the next export starts
    // afresh.
    End();
    Open(line);

    Answer({Ok});
    Act(R"([["Key", 9], ["Choose", 1, 1], ["Enter", 4, "levels"], ["Toggle", 5], ["Key", 0]])");
    OS::XmlDocumentC document;
    ASSERT_TRUE(document.LoadText(ReadFile("levels.xml")));
    const auto lines = document.Select("//*[local-name()='LevelSetups']/@name");
    // Three lines exist, but the one named Empty has no station and is left out even when all are
    // exported.
    ASSERT_EQ(lines.size(), 2U);
    EXPECT_EQ(lines[1].GetText(), "Dam");
}

TEST_F(DataTest, FilesHaveAnExtension)
{
    Open(MakeLineOfOneStation("Canal"));
    // Only some endings count as an extension: .txt stays, while .2, .2026, .Gallen and .job are
    // part of the name and get .csv behind them. The blank after Street is cut off first.
    const std::pair<std::string, const char*> namesAndFiles[] = {
        {"Lot 3.2", "Lot 3.2.csv"},   {"24.12.2026", "24.12.2026.csv"}, {"St.Gallen", "St.Gallen.csv"},
        {"levels.txt", "levels.txt"}, {"Street ", "Street.csv"},        {"Site.job", "Site.job.csv"},
    };
    for (const auto& [name, file] : namesAndFiles) {
        Answer({Ok});
        Act(R"([["Key", 9], ["Enter", 4, ")" + name + R"("], ["Key", 0]])");
        EXPECT_FALSE(ReadFile(file).empty()) << file;
    }
}

TEST_F(DataTest, WithoutAnythingToExportTheOldFileStays)
{
    Open(MakeLineOfOneStation("Canal"));
    Answer({Ok});
    Act(R"([["Key", 9], ["Choose", 1, 1], ["Key", 0]])");
    const std::string before = ReadFile("Site.xml");
    ASSERT_FALSE(before.empty());
    End();

    // A second job whose only line is empty, so that even the export of all lines finds nothing.
    MakeJob("New");
    Activate("New", ABL::AppSystemInfoC::JM_MeasJob);
    m_model.GetMeasJobHelper().Open(ABL::JobHelperC::JUT_MeasJob);
    TakeMessages();
    Open(MakeLine("Empty", 0.0));
    // Yes agrees to replace Site.xml, and Ok closes the message that follows. The old content must
    // survive although its replacement was agreed to.
    Answer({Yes, Ok});
    Act(R"([["Key", 9], ["Choose", 1, 1], ["Enter", 4, "Site"], ["Toggle", 5], ["Key", 0]])");
    EXPECT_EQ(TakeMessages(), (std::vector<unsigned>{8570, 8217}));
    EXPECT_EQ(ReadFile("Site.xml"), before);
}

TEST_F(DataTest, ACancelledExportLeavesNothing)
{
    Open(MakeLineOfOneStation("Canal"));
    for (const int format : {0, 1}) {
        Act(R"([["Key", 9], ["Choose", 1, )" + std::to_string(format) + "]]");
        // The request is posted ahead of the key that starts the export, so that it is already
        // waiting when the progress comes up; key 5 then cancels.
        auto* screen = GUI::ScreenC::Instance();
        // Served when the progress appears.
        screen->PostRequest([screen] {
            std::string error;
            EXPECT_TRUE(screen->Act(R"([["Key", 5]])", error)) << error;
        });
        Act(R"([["Key", 0]])");
        EXPECT_EQ(GetTitle(), "Export lines");
        EXPECT_TRUE(TakeMessages().empty());
        EXPECT_EQ(ReadFile(format == 0 ? "Site.csv" : "Site.xml"), "");
        Act(R"([["Escape"]])");
    }
}

TEST_F(DataTest, NothingIsLostWhereAFileCannotBeWritten)
{
    Open(MakeLineOfOneStation("Canal"));
    Answer({Ok});
    Act(R"([["Key", 9], ["Key", 0]])");
    const std::string before = ReadFile("Site.csv");
    // Another line, so that its export would differ from the file already there and any
    // overwriting would show.
    m_model.SetApplication(MakeLineOfOneStation("Dam", "STN2"));
    TakeMessages();

    Answer({No});
    Act(R"([["Key", 9], ["Key", 0]])");
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{8570});
    EXPECT_EQ(ReadFile("Site.csv"), before);

    Answer({Yes, Ok});
    {
        // The card is full only within this block. The export screen is still open after the No
        // above, so key 0 alone tries again.
        const TST::FullCardC card(100);
        Act(R"([["Key", 0]])");
    }
    EXPECT_EQ(TakeMessages(), (std::vector<unsigned>{8570, 20305}));
    EXPECT_EQ(ReadFile("Site.csv"), before);
    EXPECT_EQ(GetTitle(), "Export lines");
}

}  // namespace
