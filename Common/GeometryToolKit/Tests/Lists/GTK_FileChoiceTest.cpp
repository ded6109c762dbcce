/*
 * Drives GtkFileComboLineC and the list it opens with scripted actions, on real files that Write
 * puts into a folder for each device. ShowLine places the line in a dialog; Open then brings up
 * the list, whose keys go by number: 0 continues, 2 copies, 3 deletes and 5 changes the device.
 * Results are read from the screen, the line and the disk. Answers to messages have to be queued
 * before the action that raises them.
 */
#include "GTK_FileComboLine.h"
#include "GTK_FileList.h"
#include "GUI_StandardDialog.h"
#include "IO_Path.h"
#include "TST_Screen.h"

#include <filesystem>
#include <fstream>

namespace {

using ABL::AppSystemInfoC;

class FileChoice : public TST::ScreenTestC {
protected:
    std::filesystem::path GetFolder(const char* device) const { return m_folder.GetPath() / device / "Data/Inventory"; }

    void Write(const char* device, const std::string& name, const std::string& text = "text") const
    {
        std::filesystem::create_directories(GetFolder(device));
        std::ofstream(GetFolder(device) / name) << text;
    }

    std::string Read(const char* device, const std::string& name) const
    {
        std::string text;
        std::getline(std::ifstream(GetFolder(device) / name), text);
        return text;
    }

    GTK::GtkFileComboLineC* ShowLine(const char* extension = "tly", const char* selected = "")
    {
        // The folder is spelled differently from the one GetFolder creates, so finding it must not
        // depend on case. Files of one name with the extensions tly and dat are copied and deleted
        // as a set.
        auto* line = new GTK::GtkFileComboLineC(AppSystemInfoC::eInternalMemory, "DATA/Inventory", extension);
        line->SetAllowDelete(true);
        line->SetFixedExtension("tly dat");
        line->SetNameMode(true);
        line->SetSelectedFileName(selected);
        auto* dialog = new GUI::StandardDialogC(StringC("Codes"));
        dialog->AddCtrl(line);
        Show(dialog);
        return line;
    }
};

TEST_F(FileChoice, ListsWhatIsAskedFor)
{
    Write("Internal", "b.txt", "");
    Write("Internal", "a.TXT", std::string(999, 'x'));
    Write("Internal", "ab.txt", std::string(1000, 'x'));
    Write("Internal", "c.dat");
    std::filesystem::create_directories(GetFolder("Internal") / "a.folder.txt");
    // Sizes show whole thousands of bytes plus one: 0 and 999 bytes give 1 KB, 1000 bytes give 2
    // KB. The folder a.folder.txt stays out, an empty extension lets all four files through, and
    // the prefix " .A/ " works like "a".
    const std::tuple<const char*, const char*, bool, std::string> cases[] = {
        {"txt", "*", false, "a/1 KB ab/2 KB b/1 KB "},
        {"", "", true, "a.TXT/1 KB ab.txt/2 KB b.txt/1 KB c.dat/1 KB "},
        {"txt", " .A/ ", false, "a/1 KB ab/2 KB "},
    };
    for (const auto& [extension, prefix, showExtension, expected] : cases) {
        GTK::GtkFileListIteratorC files(1, "Data\\INVENTORY\\", extension, prefix, showExtension);
        std::string rows;
        for (unsigned short i = 0; files.GetFileRowData(i) != nullptr; ++i) {
            rows += (files.GetFileRowData(i)->m_strName + L"/" + files.GetFileRowData(i)->m_strSize + L" ").ToUtf8();
        }
        EXPECT_EQ(rows, expected);
    }
    EXPECT_TRUE(GTK::GtkFileListIteratorC(16, "Data", "*", "*", true).IsEmpty()) << "no stick";
}

/// A keyboard has the keys all the same.
TEST_F(FileChoice, DeletesOnlyWhereThatIsOffered)
{
    Write("Internal", "codes.tly");
    ShowLine("tly", "codes")->SetAllowDelete(false);
    Act(R"([["Open", "#0"]])");
    ActRefused(R"([["Key", 3]])");
}

TEST_F(FileChoice, ChoosesOnTheNextDevice)
{
    Write("Internal", "codes.tly");
    Write("USB", "codes.tly");
    Write("USB", "Survey.Tly");
    const auto* line = ShowLine("tly", "codes");
    EXPECT_EQ(GetText(), "codes");
    Act(R"([["Open", "#0"]])");
    EXPECT_EQ(GetTitle(), "Select File");
    EXPECT_EQ(GetKeys(), "Continue Copy Delete USB");
    Act(R"([["Key", 5]])");
    EXPECT_EQ(GetRows(), "Survey codes");
    EXPECT_EQ(GetKeys(), "Continue Copy Delete Internal");
    // Looking at the other device is no choice yet; the device is taken over together with a file
    // when the list is left by continuing.
    Act(R"([["Escape"]])");
    EXPECT_EQ(line->GetDevice(), AppSystemInfoC::eInternalMemory) << "leaving the list changes nothing";

    Act(R"([["Open", "#0"], ["Key", 5], ["Choose", "#0", 0], ["Key", 0]])");
    EXPECT_EQ(GetText(), "Survey");
    EXPECT_EQ(line->GetDevice(), AppSystemInfoC::eUSBStick);
    EXPECT_TRUE(std::filesystem::equivalent(IO::Path::ToFilesystemPath(line->GetSelectedFilePath()),
                                            GetFolder("USB") / "Survey.Tly"));
}

TEST_F(FileChoice, FindsANameInOtherLetters)
{
    Write("Internal", "Codes.tly");
    Write("Internal", "codes2.tly");
    // The line takes over the spelling found on the disk, and codes2.tly does not count although
    // it begins alike.
    const auto* line = ShowLine("tly", "CODES");
    EXPECT_EQ(GetText(), "Codes");
    EXPECT_FALSE(line->IsFileMissing());
    EXPECT_EQ(line->GetSelectedFileName(), StringC("Codes"));
}

TEST_F(FileChoice, ChoosesNothingUnasked)
{
    Write("Internal", "codes.tly");
    const auto* line = ShowLine("tly", "gone");
    EXPECT_EQ(GetText(), "");
    EXPECT_TRUE(line->GetSelectedFilePath().IsEmpty() && line->IsFileMissing());
    GUI::ScreenC::Instance()->SetAnswerAll(true);
    // Continuing without a choice brings a message and leaves the list open, so the next action
    // can still confirm a row in it.
    Act(R"([["Open", "#0"], ["Key", 0]])");
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{10349});
    Act(R"([["Confirm", "#0", 0]])");
    EXPECT_EQ(GetText(), "codes");
    EXPECT_FALSE(line->IsFileMissing());
}

TEST_F(FileChoice, LeavesAFileAgain)
{
    Write("Internal", "codes.tly");
    auto* line = ShowLine("tly", "codes");
    line->SetOfferNone(true);
    line->SetSelectedFileName("codes");
    EXPECT_EQ(GetText(), "codes");
    // The empty choice sits at row -1, so the files keep their numbers from 0.
    Act(R"([["Open", "#0"], ["Choose", "#0", -1], ["Key", 0]])");
    EXPECT_EQ(GetText(), "-----");
    EXPECT_TRUE(line->GetSelectedFilePath().IsEmpty());
    Act(R"([["Open", "#0"], ["Confirm", "#0", 0]])");
    EXPECT_EQ(GetText(), "codes");
    Act(R"([["Choose", "#0", "-----"]])");
    EXPECT_TRUE(line->GetSelectedFilePath().IsEmpty());
}

TEST_F(FileChoice, CopiesTheWholeSetOrTells)
{
    Write("Internal", "a.tly", "old");
    Write("USB", "a.tly", "new");
    Write("USB", "a.dat", "data");
    Write("Internal", "b.tly", "old");
    Write("USB", "b.tly", "new");
    ShowLine();
    // The answers are used up in order: two questions, then the message that tells the result.
    const auto copy = [] {
        GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
        GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
        GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
        Act(R"([["Key", 2]])");
    };
    Act(R"([["Open", "#0"], ["Key", 5], ["Choose", "#0", 0]])");
    // With No to the second question the copying stops, and the file on the internal device keeps
    // its text.
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_No);
    Act(R"([["Key", 2]])");
    EXPECT_EQ(TakeMessages(), (std::vector<unsigned>{10350, 8570}));
    EXPECT_EQ(Read("Internal", "a.tly"), "old") << "nobody wants it replaced";
    copy();
    EXPECT_EQ(TakeMessages(), (std::vector<unsigned>{10350, 8570, 10351}));
    EXPECT_EQ(Read("Internal", "a.tly") + Read("Internal", "a.dat"), "newdata");
    // On the stick b has no dat file, so the copy ends with a different message. The old b.tly
    // must survive, and no b.tly.new may be left over.
    Act(R"([["Choose", "#0", 1]])");
    copy();
    EXPECT_EQ(TakeMessages(), (std::vector<unsigned>{10350, 8570, 10352})) << "its second file is missing";
    EXPECT_EQ(Read("Internal", "b.tly"), "old") << "no half of a set";
    EXPECT_FALSE(std::filesystem::exists(GetFolder("Internal") / "b.tly.new"));
}

TEST_F(FileChoice, DeletesTheSetAndNoNeighbour)
{
    // A search for names that begin with "zone1" would catch zone10, and one for "zone1." would
    // catch zone1.old. Only the whole name before the last dot may decide what belongs to the set.
    for (const char* name : {"zone1.tly", "zone1.dat", "zone1.old.tly", "zone1.old.dat", "zone10.tly", "zone2.tly"}) {
        Write("Internal", name);
    }
    const auto* line = ShowLine("tly", "zone1");
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    Act(R"([["Open", "#0"], ["Key", 3]])");
    EXPECT_EQ(GetRows(), "zone1.old zone10 zone2");
    EXPECT_FALSE(std::filesystem::exists(GetFolder("Internal") / "zone1.dat"));
    EXPECT_TRUE(std::filesystem::exists(GetFolder("Internal") / "zone1.old.dat"));
    // Escape otherwise keeps the earlier choice, but here its file is gone, so the line must
    // become empty.
    Act(R"([["Escape"]])");
    EXPECT_EQ(GetText(), "") << "it isn't the choice any more";
    EXPECT_TRUE(line->GetSelectedFilePath().IsEmpty());
}

}  // namespace
