/*
 * Drives the lines for choosing an existing file and for naming a new one through a simulated
 * screen, with real files in a test folder. Act plays the user's steps, where "#0" is the first
 * control of the screen and "Key" presses a function key by its number. Checks look at three
 * places: what the screen shows, what the model or line would use, and what lies on disk. Messages
 * collect until TakeMessages is called, and a question needs its answer set before the step that
 * raises it.
 */
#include "ABL_MemoryDeviceCtrl.h"
#include "GUIEx_FileComboLineCtrl.h"
#include "GUIEx_FileComboModel.h"
#include "GUIEx_FileNewComboLineCtrl.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_StandardDialog.h"
#include "IO_Path.h"
#include "IO_Utils.h"
#include "TST_Screen.h"

#include <array>
#include <filesystem>
#include <fstream>

namespace {

using ABL::AppSystemInfoC;
using GUIEx::FileComboModelC;

// Answers for AnswerNext when a message asks whether to go on.
constexpr int YES = 4;
constexpr int NO = 8;

// Shows a line for choosing an existing text file and keeps hold of its model.
class FileChooser : public TST::ScreenTestC {
protected:
    static std::filesystem::path GetFolder(int device = AppSystemInfoC::eInternalMemory)
    {
        return IO::Path::ToFilesystemPath(IO::Utils::ComposePath(device, IO::F_Data));
    }

    // The default text has 4 bytes, so a size of 4 later proves that a file was not replaced, and
    // 0 that it was. For the stick, PlugInStick must come first.
    static void Write(const std::string& name, const std::string& text = "text",
                      int device = AppSystemInfoC::eInternalMemory)
    {
        std::ofstream(GetFolder(device) / name) << text;
    }

    // A folder named USB stands for the stick: making it plugs the stick in, and removing it takes
    // the files along.
    void PlugInStick() { std::filesystem::create_directories(m_folder.GetPath() / "USB"); }
    void PullOutStick() { std::filesystem::remove_all(m_folder.GetPath() / "USB"); }

    // The line is always "#0" and the device line, if given, "#1". A key of 0 means that the
    // choice is not remembered. Each call points m_pModel at the model of the new line, so the old
    // one is not to be used after End.
    GUIEx::FileComboLineCtrlC* ShowLine(std::initializer_list<int> options, ABL::MemoryDeviceCtrlC* device = nullptr,
                                        int key = 0)
    {
        auto* dialog = new GUI::StandardDialogC(StringC("Export"));
        auto* line = new GUIEx::FileComboLineCtrlC;
        m_pModel = line->GetModel();
        m_pModel->SetText("Template");
        m_pModel->SetFolder(IO::F_Data);
        m_pModel->SetFilter("*.txt");
        for (const int option : options) {
            m_pModel->SetOption(option);
        }
        if (key != 0) {
            line->SetPersistence(key, 15035);
        }
        dialog->AddCtrl(line);
        if (device != nullptr) {
            dialog->AddCtrl(device);
            line->BindDeviceCtrl(device);
        }
        Show(dialog);
        return line;
    }

    // Asks the model, while GetText asks the screen. Tests compare both, because a line could show
    // one file and use another.
    std::string GetChosen() const
    {
        return m_pModel->IsEmpty() ? "" : IO::Path::GetFileName(m_pModel->GetPathToFile()).ToUtf8();
    }

    FileComboModelC* m_pModel = nullptr;
};

/// A keyboard has the key all the same.
TEST_F(FileChooser, DeletesOnlyWhereThatIsOffered)
{
    Write("a.txt");
    ShowLine({});
    Act(R"([["Open", "#0"], ["Choose", "#0", "a.txt"]])");
    // Key 3 deletes where FO_Delete is set. Here a file is selected, so the missing option alone
    // is the reason for the refusal.
    ActRefused(R"([["Key", 3]])");
}

TEST_F(FileChooser, ChoosesAFileByKeyOrRow)
{
    Write("a.txt");
    Write("b.txt");
    Write("c.csv");
    ShowLine({});
    EXPECT_EQ(GetText(), "") << "nothing is chosen unasked";
    EXPECT_EQ(GetChosen(), "");

    Act(R"([["Open", "#0"]])");
    EXPECT_EQ(GetTitle(), "Template - Internal");
    EXPECT_EQ(GetKeys(), "Continue Internal");
    // The filter keeps c.csv out, so row 1 below is b.txt.
    EXPECT_EQ(GetRows(), "a.txt b.txt");
    Act(R"([["Choose", "#0", 1], ["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Export");
    EXPECT_EQ(GetText(), "b.txt");
    EXPECT_EQ(GetChosen(), "b.txt");

    Act(R"([["Open", "#0"]])");
    EXPECT_EQ(GetScreen()["ctrls"][0]["selected"], 1) << "the list begins at the chosen file";
    // Confirming a row takes the file at once, without the Continue key that Choose needs.
    Act(R"([["Confirm", "#0", 0]])");
    EXPECT_EQ(GetText(), "a.txt");
    EXPECT_EQ(GetChosen(), "a.txt");
}

TEST_F(FileChooser, LeavingTheListChangesNothing)
{
    PlugInStick();
    Write("a.txt");
    Write("b.txt");
    Write("other.txt", "text", AppSystemInfoC::eUSBStick);
    ShowLine({});
    // A row was selected but never taken with key 0, so leaving must not choose it.
    Act(R"([["Open", "#0"], ["Choose", "#0", 1], ["Escape"]])");
    EXPECT_EQ(GetText(), "");
    EXPECT_EQ(GetChosen(), "") << "the file shown and the file used are the same";

    // Now b.txt is taken first. The second visit goes on to the stick and is then left, which must
    // bring back both the file and the device.
    Act(R"([["Open", "#0"], ["Choose", "#0", 1], ["Key", 0], ["Open", "#0"], ["Key", 5], ["Escape"]])");
    EXPECT_EQ(GetText(), "b.txt");
    EXPECT_EQ(GetChosen(), "b.txt");
    EXPECT_EQ(m_pModel->GetDevice(), AppSystemInfoC::eInternalMemory);
}

// The file deleted is the very one chosen before. Row 1 is b.txt, and the list opens on it again.
TEST_F(FileChooser, ADeletedFileIsNotChosenAnyMore)
{
    Write("a.txt");
    Write("b.txt");
    ShowLine({FileComboModelC::FO_Delete});
    Act(R"([["Open", "#0"], ["Choose", "#0", 1], ["Key", 0], ["Open", "#0"]])");
    EXPECT_EQ(GetKeys(), "Continue Delete Internal");
    // The first question is answered with no and both files must stay; the second, with yes,
    // removes one.
    GUI::ScreenC::Instance()->AnswerNext(NO);
    Act(R"([["Key", 3]])");
    EXPECT_EQ(GetRows(), "a.txt b.txt");
    GUI::ScreenC::Instance()->AnswerNext(YES);
    Act(R"([["Key", 3]])");
    EXPECT_EQ(TakeMessages(), (std::vector<unsigned>{67, 67}));
    EXPECT_EQ(GetRows(), "a.txt");
    EXPECT_FALSE(std::filesystem::exists(GetFolder() / "b.txt"));
    // Leaving normally keeps the earlier choice, but that file is gone, so the line must end up
    // empty.
    Act(R"([["Escape"]])");
    EXPECT_EQ(GetText(), "");
    EXPECT_EQ(GetChosen(), "");
}

TEST_F(FileChooser, KeepsAWriteProtectedFile)
{
    Write("a.txt");
    // On Linux the rights of the folder decide about deleting, so the system itself would not stop
    // this. The chooser has to look at the file's own rights.
    std::filesystem::permissions(GetFolder() / "a.txt", std::filesystem::perms::owner_read);
    ShowLine({FileComboModelC::FO_Delete});
    // Any question would be answered with yes. The single message below therefore shows that the
    // file was refused and not merely spared.
    GUI::ScreenC::Instance()->SetAnswerAll(true);
    Act(R"([["Open", "#0"], ["Choose", "#0", 0], ["Key", 3]])");
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{5841});
    EXPECT_EQ(GetRows(), "a.txt");
    // Removed behind the back of the open list, which must still close.
    std::filesystem::remove(GetFolder() / "a.txt");
    Act(R"([["Escape"]])");
}

TEST_F(FileChooser, CreatesAFile)
{
    Write("a.txt");
    Write("z.txt");
    ShowLine({FileComboModelC::FO_Create, FileComboModelC::FO_View});
    Act(R"([["Open", "#0"]])");
    EXPECT_EQ(GetKeys(), "Continue New View Internal");
    Act(R"([["Key", 1]])");
    // While a name is being typed, the keys of the list are gone, and with them the change of
    // device.
    EXPECT_EQ(GetKeys(), "Continue");
    ActRefused(R"([["Key", 5]])");  // another device
    Act(R"([["Enter", "#0", "report"], ["Key", 0]])");
    EXPECT_EQ(GetKeys(), "Continue New View Internal");
    // The name got its extension from the filter and its place from the alphabet.
    EXPECT_EQ(GetRows(), "a.txt report.txt z.txt");
    EXPECT_EQ(std::filesystem::file_size(GetFolder() / "report.txt"), 0U);
    Act(R"([["Key", 1]])");
    EXPECT_EQ(GetText(), "") << "the name is used up";
    // Escape leaves only the name screen. Key 0 then takes the new file although no row was
    // chosen, so the list must have selected it.
    Act(R"([["Escape"], ["Key", 0]])");
    EXPECT_EQ(GetText(), "report.txt");
    EXPECT_EQ(GetChosen(), "report.txt");
}

TEST_F(FileChooser, TellsWhenAFileCantBeMade)
{
    ShowLine({FileComboModelC::FO_Create});
    Act(R"([["Open", "#0"], ["Key", 1], ["Enter", "#0", "report"]])");
    // A folder of the same name makes it impossible to create the file, even with full rights.
    std::filesystem::create_directory(GetFolder() / "report.txt");
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
    Act(R"([["Key", 0]])");
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{7300});
    EXPECT_EQ(GetText(), "report") << "to be tried again";
}

TEST_F(FileChooser, CreatesTheFirstFileOfAFolder)
{
    ShowLine({FileComboModelC::FO_Create});
    // The first key 0 creates the file and the second takes it from the list, which was empty
    // until then.
    Act(R"([["Open", "#0"], ["Key", 1], ["Enter", "#0", "report"], ["Key", 0], ["Key", 0]])");
    EXPECT_EQ(GetText(), "report.txt");
    EXPECT_EQ(GetChosen(), "report.txt");
}

// The first half runs without FO_Overwrite, the second with it. Only then is there a question to
// answer.
TEST_F(FileChooser, ReplacesAFileOnlyWhenAllowed)
{
    Write("a.txt");
    ShowLine({FileComboModelC::FO_Create});
    // Even a yes to everything must not replace the file here.
    GUI::ScreenC::Instance()->SetAnswerAll(true);
    Act(R"([["Open", "#0"], ["Key", 1], ["Enter", "#0", "a"], ["Key", 0]])");
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{65});
    EXPECT_EQ(GetText(), "a") << "to be mended";
    // An empty name has a message of its own and creates nothing.
    Act(R"([["Enter", "#0", ""], ["Key", 0]])");
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{5050});
    EXPECT_EQ(std::filesystem::file_size(GetFolder() / "a.txt"), 4U);
    End();

    ShowLine({FileComboModelC::FO_Create, FileComboModelC::FO_Overwrite});
    Act(R"([["Open", "#0"], ["Key", 1], ["Enter", "#0", "a"]])");
    // After no, the name screen stays open, so the same key can be pressed again for the yes.
    GUI::ScreenC::Instance()->AnswerNext(NO);
    Act(R"([["Key", 0]])");
    EXPECT_EQ(std::filesystem::file_size(GetFolder() / "a.txt"), 4U);
    GUI::ScreenC::Instance()->AnswerNext(YES);
    Act(R"([["Key", 0]])");
    EXPECT_EQ(TakeMessages(), (std::vector<unsigned>{8570, 8570}));
    // Replaced by a new, empty file; the 4 bytes are gone.
    EXPECT_EQ(std::filesystem::file_size(GetFolder() / "a.txt"), 0U);
    EXPECT_EQ(GetRows(), "a.txt");
}

TEST_F(FileChooser, NeverReplacesAJob)
{
    Write("Site.job");
    ShowLine({FileComboModelC::FO_Create, FileComboModelC::FO_Overwrite});
    // With this filter the name is used as typed, so that it meets the existing job exactly. The
    // option and the answers would both allow replacing, and still it is refused.
    m_pModel->SetFilter("*.*");
    GUI::ScreenC::Instance()->SetAnswerAll(true);
    Act(R"([["Open", "#0"], ["Key", 1], ["Enter", "#0", "Site.job"], ["Key", 0]])");
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{7788});
    EXPECT_EQ(std::filesystem::file_size(GetFolder() / "Site.job"), 4U);
}

TEST_F(FileChooser, GoesToTheNextDevice)
{
    PlugInStick();
    Write("a.txt");
    Write("b.txt", "text", AppSystemInfoC::eUSBStick);
    auto* device = new ABL::MemoryDeviceCtrlC;
    ShowLine({}, device);
    Act(R"([["Open", "#0"]])");
    // The key names the device it leads to and not the current one, so it changes its label with
    // each press.
    EXPECT_EQ(GetKeys(), "Continue USB");
    Act(R"([["Key", 5]])");
    EXPECT_EQ(GetTitle(), "Template - USB stick");
    EXPECT_EQ(GetKeys(), "Continue Internal");
    EXPECT_EQ(GetRows(), "b.txt");
    Act(R"([["Choose", "#0", 0], ["Key", 0]])");
    EXPECT_EQ(GetText(), "b.txt");
    // The bound device line follows the list. Below it is the other way round: choosing there
    // moves the model.
    EXPECT_EQ(device->GetSelectedDevice(), AppSystemInfoC::eUSBStick);

    Act(R"([["Choose", "#1", 1]])");
    EXPECT_EQ(m_pModel->GetDevice(), AppSystemInfoC::eInternalMemory);
    EXPECT_EQ(GetText(), GetChosen());
}

// The same names lie on both devices, so a file carried over from the wrong one would not be
// noticed as missing; only the remembered choice tells them apart.
TEST_F(FileChooser, EachDeviceKeepsItsFile)
{
    PlugInStick();
    for (const char* name : {"a.txt", "b.txt", "c.txt"}) {
        Write(name);
        Write(name, "text", AppSystemInfoC::eUSBStick);
    }
    ShowLine({}, new ABL::MemoryDeviceCtrlC);
    // Internal takes b.txt, the stick (16) takes c.txt, and going back to internal (1) must bring
    // b.txt again.
    Act(R"([["Choose", "#0", "b.txt"], ["Choose", "#1", 16], ["Choose", "#0", "c.txt"], ["Choose", "#1", 1]])");
    EXPECT_EQ(GetText(), "b.txt");
    EXPECT_EQ(GetChosen(), "b.txt");
    // Internal takes a.txt, then the list moves on to the stick and is confirmed there. That must
    // not overwrite what internal remembers.
    Act(R"([["Open", "#0"], ["Choose", "#0", "a.txt"], ["Key", 0], ["Open", "#0"], ["Key", 5], ["Key", 0]])");
    Act(R"([["Choose", "#1", 1]])");
    EXPECT_EQ(GetText(), "a.txt") << "the stick was taken in the list";
}

TEST_F(FileChooser, OffersNoFile)
{
    Write("a.txt");
    ShowLine({FileComboModelC::FO_NoFile});
    EXPECT_EQ(GetText(), "-----");
    Act(R"([["Open", "#0"]])");
    EXPECT_TRUE(GetScreen()["ctrls"][0]["offersNone"]);
    // Row 0 is still a.txt: the entry for no file is not counted among the rows.
    Act(R"([["Choose", "#0", 0], ["Key", 0]])");
    EXPECT_EQ(GetText(), "a.txt");
    Act(R"([["Open", "#0"], ["Choose", "#0", "-----"], ["Key", 0]])");
    EXPECT_EQ(GetText(), "-----");
    // The dashes are only shown. For the model, no file means empty.
    EXPECT_EQ(GetChosen(), "");
}

TEST_F(FileChooser, RemembersTheFile)
{
    // The three dialogs below share this number, which is how the later ones find what the first
    // one saved.
    constexpr int key = 114;
    PlugInStick();
    Write("a.txt");
    Write("b.txt", "text", AppSystemInfoC::eUSBStick);
    auto* line = ShowLine({}, nullptr, key);
    Act(R"([["Open", "#0"], ["Key", 5], ["Choose", "#0", 0], ["Key", 0]])");
    // Saved while the line still exists, before End closes its dialog.
    line->SaveSelection();
    End();

    ShowLine({}, nullptr, key);
    EXPECT_EQ(GetText(), "b.txt");
    EXPECT_EQ(m_pModel->GetDevice(), AppSystemInfoC::eUSBStick);
    End();

    // With the stick gone, the choice is dropped. The a.txt in internal memory must not take its
    // place.
    PullOutStick();
    ShowLine({}, nullptr, key);
    EXPECT_EQ(GetText(), "") << "the stick has gone";
    EXPECT_EQ(GetChosen(), "");
}

// Shows a line for naming a file that is to be written, and reuses the files and devices of the
// fixture above.
class NewFileLine : public FileChooser {
protected:
    // Controls are numbered as they are added: a folder line becomes "#1" and pushes the device
    // line to "#2"; without a folder the device is "#1".
    GUIEx::FileNewComboLineCtrlC* ShowNewLine(GUI::ComboLineCtrlC* folder = nullptr,
                                              ABL::MemoryDeviceCtrlC* device = nullptr)
    {
        auto* dialog = new GUI::StandardDialogC(StringC("Export"));
        auto* line = new GUIEx::FileNewComboLineCtrlC;
        m_pModel = line->GetFileModel();
        m_pModel->SetText("File");
        m_pModel->SetFilter("*.dxf");
        dialog->AddCtrl(line);
        if (folder != nullptr) {
            dialog->AddCtrl(folder);
            line->BindFolderCtrl(folder);
        }
        if (device != nullptr) {
            dialog->AddCtrl(device);
            line->BindDeviceCtrl(device);
        }
        Show(dialog);
        return line;
    }
};

TEST_F(NewFileLine, CompletesAndChecksTheName)
{
    Write("old.dxf");
    auto* line = ShowNewLine();
    // The suggested name has no extension until something is entered.
    EXPECT_EQ(GetText(), "New filename");
    Act(R"([["Enter", "#0", "plan"]])");
    EXPECT_EQ(GetText(), "plan.dxf");
    EXPECT_EQ(line->GetNewFilePath(), StringC((GetFolder() / "plan.dxf").string()));
    EXPECT_EQ(line->Validate(), 0);
    EXPECT_TRUE(TakeMessages().empty());

    // Blanks are cut off and the extension is added, which leads to the existing old.dxf. Entering
    // it is harmless; the question comes only with Validate.
    Act(R"([["Enter", "#0", " old "]])");
    EXPECT_EQ(GetText(), "old.dxf");
    EXPECT_TRUE(TakeMessages().empty()) << "nothing is replaced yet";
    GUI::ScreenC::Instance()->AnswerNext(NO);
    // Validate gives 0 when the file may be written, 1 when there is no name, and 2 when the name
    // was refused by the user or the check.
    EXPECT_EQ(line->Validate(), 2);
    GUI::ScreenC::Instance()->AnswerNext(YES);
    EXPECT_EQ(line->Validate(), 0);
    EXPECT_EQ(TakeMessages(), (std::vector<unsigned>{8570, 8570}));

    // Set by the program and not typed, so no entry has tidied the name. Validate has to do it, or
    // another path than the checked one would be written.
    line->SetNewFileName(" plan ");
    EXPECT_EQ(line->Validate(), 0);
    EXPECT_EQ(line->GetNewFilePath(), StringC((GetFolder() / "plan.dxf").string())) << "what was checked is written";
    // A hidden file, a way out of the folder and a name with a colon are all turned down with the
    // same message.
    for (const char* name : {".hidden.dxf", "../plan.dxf", "CON:.dxf"}) {
        line->SetNewFileName(name);
        GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
        EXPECT_EQ(line->Validate(), 2) << name;
        EXPECT_EQ(TakeMessages(), std::vector<unsigned>{7788}) << name;
    }
    line->SetNewFileName("");
    EXPECT_EQ(line->Validate(), 1);
}

TEST_F(NewFileLine, ANameNeedsMoreThanAnExtension)
{
    auto* line = ShowNewLine();
    GUI::ScreenC::Instance()->SetAnswerAll(true);
    // Nothing, blanks and a bare extension all leave no real name, even when every question is
    // answered with yes.
    for (const char* name : {"", "   ", ".dxf"}) {
        SCOPED_TRACE(name);
        Act("[[\"Enter\", \"#0\", \"" + std::string(name) + "\"]]");
        EXPECT_NE(line->Validate(), 0);
    }
    // The ".2" belongs to the name and is not taken for an extension, so .dxf is still added.
    Act(R"([["Enter", "#0", "Wall v1.2"]])");
    EXPECT_EQ(GetText(), "Wall v1.2.dxf");
    EXPECT_EQ(line->Validate(), 0);
}

TEST_F(NewFileLine, TheExtensionGoesWithTheFormat)
{
    auto* line = ShowNewLine();
    // An extension listed here counts as the user's own wish: a.txt keeps it in both formats,
    // while .dxf is exchanged for .csv.
    m_pModel->m_otherExtensions = {L".txt"};
    for (const auto& [typed, dxf, csv] :
         {std::array{"Wall v1.2", "Wall v1.2.dxf", "Wall v1.2.csv"}, std::array{"a.txt", "a.txt", "a.txt"}}) {
        // The round before ended with *.csv, so each one starts again from *.dxf.
        line->ChangeFilter("*.dxf");
        line->SetNewFileName(typed);
        line->AppendDefaultExtension();
        EXPECT_EQ(line->GetNewFileName(), StringC(dxf));
        line->ChangeFilter("*.csv");
        EXPECT_EQ(line->GetNewFileName(), StringC(csv));
    }
}

/// Not into another memory instead.
TEST_F(NewFileLine, WaitsForTheStickThatWasPulledOut)
{
    PlugInStick();
    auto* device = new ABL::MemoryDeviceCtrlC;
    auto* line = ShowNewLine(nullptr, device);
    // The device line is "#1" here, and 16 is the stick.
    Act(R"([["Choose", "#1", 16], ["Enter", "#0", "plan"]])");
    PullOutStick();
    line->Refresh();
    // Retry makes Validate look once more. The stick is still missing, so the message comes a
    // second time, and the refusal ends it with 2.
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Retry);
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Refuse);
    EXPECT_EQ(line->Validate(), 2);
    EXPECT_EQ(TakeMessages(), (std::vector<unsigned>{6402, 6402}));
    PlugInStick();
    // Put in again, the stick is used without being chosen anew, which shows that Refresh did not
    // move the line to internal memory.
    EXPECT_EQ(line->Validate(), 0);
    EXPECT_EQ(line->GetNewFilePath(), StringC((GetFolder(AppSystemInfoC::eUSBStick) / "plan.dxf").string()));
}

TEST_F(NewFileLine, TakesOverOnlyTheNameOfAnEmptyFile)
{
    Write("a.dxf");
    // The only file without content. Taking over its name loses nothing, while a.dxf and c.dxf
    // hold 4 bytes each.
    Write("b.dxf", "");
    Write("c.dxf");
    auto* line = ShowNewLine();
    Act(R"([["Enter", "#0", "b"], ["Open", "#0"]])");
    EXPECT_EQ(GetRows(), "a.dxf b.dxf c.dxf");
    // The list opens at the file whose name was entered.
    EXPECT_EQ(GetScreen()["ctrls"][0]["selected"], 1);
    Act(R"([["Key", 0]])");
    EXPECT_EQ(line->GetNewFileName(), "b.dxf");
    Act(R"([["Enter", "#0", "new"]])");
    // Row 2 is c.dxf, which has content, so the line keeps the name typed before.
    Act(R"([["Open", "#0"], ["Choose", "#0", 2], ["Key", 0]])");
    EXPECT_EQ(line->GetNewFileName(), "new.dxf");
    Act(R"([["Open", "#0"], ["Choose", "#0", 1], ["Key", 0]])");
    EXPECT_EQ(line->GetNewFileName(), "b.dxf");
}

TEST_F(NewFileLine, OpensTheListOfAnEmptyFolder)
{
    auto* line = ShowNewLine();
    Act(R"([["Open", "#0"]])");
    EXPECT_EQ(GetRows(), "");
    // Confirming without a row to take must leave the suggested name alone.
    Act(R"([["Key", 0]])");
    EXPECT_EQ(line->GetNewFileName(), "New filename");
}

TEST_F(NewFileLine, LeavingTheListKeepsTheDevice)
{
    PlugInStick();
    auto* line = ShowNewLine();
    const StringC path = line->GetNewFilePath();
    // Key 5 moves the list to the stick, and Escape drops that move. In the second visit key 0
    // confirms it, though the stick offers no file to choose.
    Act(R"([["Open", "#0"], ["Key", 5], ["Escape"]])");
    EXPECT_EQ(line->GetNewFilePath(), path);
    Act(R"([["Open", "#0"], ["Key", 5], ["Key", 0]])");
    EXPECT_NE(line->GetNewFilePath(), path);
}

TEST_F(NewFileLine, TheDeviceLineFollowsToAStickPutInLater)
{
    auto* device = new ABL::MemoryDeviceCtrlC;
    auto* line = ShowNewLine(nullptr, device);
    // Plugged in only after the device line was made, so the line can't have known the stick from
    // its start and must take it up when the list does.
    PlugInStick();
    Act(R"([["Open", "#0"], ["Key", 5], ["Key", 0]])");
    EXPECT_EQ(device->GetSelectedDevice(), AppSystemInfoC::eUSBStick);
    EXPECT_EQ(line->GetNewFilePath(), StringC((GetFolder(AppSystemInfoC::eUSBStick) / "New filename").string()));
}

// The controls are the name "#0", the folder "#1" and the device "#2". A job folder dictates the
// device, while a data folder leaves it to the user.
TEST_F(NewFileLine, FollowsTheFolder)
{
    PlugInStick();
    auto* folder = new GUI::ComboLineCtrlC(0, StringC("Folder"), GUI::IC_ComboBox);
    folder->GetComboBoxInputCtrl()->AddItem("Data", IO::F_Data);
    folder->GetComboBoxInputCtrl()->AddItem("Job", IO::F_MeasJob);
    folder->GetComboBoxInputCtrl()->SetSelectedId(IO::F_Data);
    auto* device = new ABL::MemoryDeviceCtrlC;
    auto* line = ShowNewLine(folder, device);
    Act(R"([["Choose", "#2", 16]])");
    EXPECT_EQ(line->GetNewFilePath(), StringC((GetFolder(AppSystemInfoC::eUSBStick) / "New filename").string()));

    // The device line changes to internal memory and can't be operated, but the line for the name
    // still remembers the stick.
    Act(R"([["Choose", "#1", "Job"]])");
    EXPECT_EQ(device->GetSelectedDevice(), AppSystemInfoC::eInternalMemory) << "where the job lies";
    EXPECT_EQ(line->GetDevice(), AppSystemInfoC::eUSBStick) << "for the next file";
    EXPECT_NE(GetScreen()["ctrls"][2]["state"], 3);
    // The file goes to the folder of the job, whatever device is remembered.
    EXPECT_EQ(line->GetNewFilePath(), IO::Path::Combine(IO::Utils::GetFolderPath(IO::F_MeasJob), "New filename"));
    Act(R"([["Choose", "#1", "Data"]])");
    // State 3 is what a usable device line reports; above, with the job folder, it had to be
    // another.
    EXPECT_EQ(GetScreen()["ctrls"][2]["state"], 3);
    EXPECT_EQ(device->GetSelectedDevice(), AppSystemInfoC::eUSBStick) << "as it was chosen";
}

}  // namespace
