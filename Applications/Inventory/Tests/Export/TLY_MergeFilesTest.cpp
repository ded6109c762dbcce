/*
 * Walks through the screens that merge inventory data files, from the options over the choice of
 * files to the name of the result. The fixture writes two files that can be merged and one of
 * another version before it starts the controller. The tests then send keys and compare titles,
 * message numbers and file contents.
 */
#include "TLY_MergeFiles.h"

#include "ABL_JobManagementController.h"
#include "CPI_Sensor.h"
#include "TLY_InventoryTest.h"

namespace {

class MergeFiles : public InventoryTestC {
protected:
    MergeFiles()
    {
        Write("b.tly", "--TLY,1.0\n--Sign\nS1\nS2\n");
        // Shares S1 with b.tly, so the merge has a double to settle. The extension in capitals
        // must not keep the file off the list.
        Write("A.TLY", "--TLY,1.0\n--Sign\nS1\nS3\n");
        Write("c.tly", "--TLY,2.0\n");
        Run(new TLY::MergeFilesControllerC(m_pModel));
    }
};

TEST_F(MergeFiles, FromTheFirstScreenToTheFile)
{
    EXPECT_EQ(GetTitle(), "Merge inventory data");
    // The answer is queued before the action, because the question comes up while the keys are
    // being played.
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_No);
    Act(R"([["Toggle", "#3"], ["Key", 5]])");
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{8460}) << "no prefix";
    EXPECT_EQ(GetTitle(), "Merge inventory data");

    Act(R"([["Enter", "#4", "D"], ["Toggle", "#5"], ["Key", 5]])");
    EXPECT_EQ(GetTitle(), "Choose the files");
    EXPECT_EQ(GetRows(), "A b c");
    EXPECT_EQ(GetKeys(), "Back All Master Next");
    ActRefused(R"([["Key", 5]])");
    Act(R"([["Mark", "#0", 0], ["Mark", "#0", 1], ["Key", 5]])");
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{8461}) << "no master";
    Act(R"([["Choose", "#0", 2], ["Key", 3], ["Key", 5]])");
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{8424}) << "another version";
    // Marking row 2 again takes c out, after which A becomes the master.
    Act(R"([["Mark", "#0", 2], ["Choose", "#0", 0], ["Key", 3], ["Key", 5]])");
    EXPECT_EQ(GetTitle(), "Merged file");

    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Choose the files");
    // Files and master are still chosen after going back, so the first key leads on at once. The
    // second finds no name and stays.
    Act(R"([["Key", 5], ["Key", 5]])");
    EXPECT_EQ(GetTitle(), "Merged file") << "a name is missing";
    TakeMessages();
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    Act(R"([["Enter", "#2", "B"], ["Enter", "#3", "Bauer"], ["Key", 5]])");
    EXPECT_EQ(TakeMessages(), (std::vector<unsigned>{8570, 8449}));
    // The master A gives up its S1 in favour of the one in b, hence S3 comes first. The result
    // replaces b.tly, which was itself read as a source.
    EXPECT_EQ(Read("b.tly"), "--TLY,1.0,Bauer\r\n--Sign\r\nS3\r\nS1\r\nS2\r\n") << "a source gives its place";
    EXPECT_TRUE(m_pModel->m_bMergeFileCreated);
    EXPECT_EQ(m_pModel->m_strMergeFileName, StringC(L"B"));
}

TEST_F(MergeFiles, LeavesTheFileInUseAlone)
{
    m_pModel->m_bUseItemId = true;
    m_pModel->m_strLastInventoryDataFile = L"b";  // not read again yet
    // One marked file is enough to go on. The typed name means the file in use despite its capital
    // B.
    Act(R"([["Key", 5], ["Mark", "#0", 1], ["Key", 5], ["Enter", "#2", "B.tly"], ["Key", 5]])");
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{8446});
    EXPECT_EQ(GetTitle(), "Merged file");
    EXPECT_EQ(Read("b.tly"), "--TLY,1.0\n--Sign\nS1\nS2\n");
}

TEST_F(MergeFiles, TheCardStaysChosenWhileTheFolderIsThatOfTheJob)
{
    CPI::Sensor()->SetPresent(CPI::SensorC::DE_SDCard, true);
    ABL::JobManagementControllerC::NotifyJobListChanged();
    // Exists in the job's own folder, so its appearance in the list proves which folder is being
    // read.
    std::ofstream(GetJob()->GetJobFolder() / "here.tly") << "--TLY,1.0\n";
    Act(R"([["Choose", "#1", "SD card"], ["Choose", "#2", 2]])");
    EXPECT_EQ(GetText("#1"), "Internal memory");
    Act(R"([["Key", 5]])");
    EXPECT_EQ(GetRows(), "here");
    Act(R"([["Key", 0], ["Choose", "#2", 0]])");
    EXPECT_EQ(GetText("#1"), "SD card");
}

}  // namespace
