/*
 * Tests check boxes that show and hide their controls, a radio button menu that remembers its
 * choice, tabs that follow the display masks in use, and the path of a scan's file. The fixtures
 * build a dialog, show it, send user actions with Act and compare what the screen then reports.
 * The pointers they keep to controls and menus are used only while the dialog is shown.
 */
#include "ABLEx_SurveyMaskPagesBuilder.h"
#include "ABL_CommonSurveyModel.h"
#include "ABL_DisplayMasks.h"
#include "CPI_ConfigSetArchive.h"
#include "GUIEx_CheckBoxContainerCtrl.h"
#include "GUIEx_RadioButtonMenuDialog.h"
#include "GUIEx_ScanComboLineCtrl.h"
#include "GUI_EditStringCtrl.h"
#include "GUI_StandardDialog.h"
#include "GUI_TabbedController.h"
#include "GUI_TabbedDialog.h"
#include "IO_Path.h"
#include "ODM_DbScan.h"
#include "SDI_Scan.h"
#include "TST_ExpectedReport.h"
#include "TST_Screen.h"

#include <filesystem>
#include <fstream>

namespace {

class CheckBoxContainer : public TST::ScreenTestC {
protected:
    /// Outer box with a line and an inner box with a line.
    void ShowBoxes()
    {
        auto* dialog = new GUI::StandardDialogC(StringC("Filter"));
        m_pInner = new GUIEx::CheckBoxContainerCtrl(20, "Inner", {new GUI::EditStringCtrlC});
        m_pOuter = new GUIEx::CheckBoxContainerCtrl(10, "Outer", {new GUI::EditStringCtrlC, m_pInner});
        EXPECT_TRUE(m_pOuter->AddToDialog(dialog, true));
        Show(dialog);
    }

    // Gives one digit for each control in screen order: outer box, its line, inner box, its line.
    // "1110" means that the outer box is ticked and the inner one is not.
    static std::string GetVisible()
    {
        std::string visible;
        const auto screen = GetScreen();
        for (const auto& ctrl : screen["ctrls"]) {
            visible += ctrl["visible"] ? '1' : '0';
        }
        return visible;
    }

    GUIEx::CheckBoxContainerCtrl* m_pOuter = nullptr;
    GUIEx::CheckBoxContainerCtrl* m_pInner = nullptr;
};

TEST_F(CheckBoxContainer, ShowsItsControlsWhileTicked)
{
    ShowBoxes();
    EXPECT_EQ(GetVisible(), "1000");
    Act(R"([["Toggle", "#0"]])");
    EXPECT_EQ(GetVisible(), "1110");
    Act(R"([["Toggle", "#2"]])");
    EXPECT_EQ(GetVisible(), "1111");
    // Hiding the inner box does not untick it, so ticking the outer box again brings back all four
    // controls at once.
    Act(R"([["Toggle", "#0"]])");
    EXPECT_EQ(GetVisible(), "1000");
    EXPECT_TRUE(m_pInner->IsChecked());
    m_pOuter->SetValue(true);
    EXPECT_EQ(GetVisible(), "1111");
}

class RadioMenu : public TST::ScreenTestC {
protected:
    GUIEx::RadioButtonMenuDialog* ShowMenu(bool close, bool store = true, int disabled = 0)
    {
        auto* menu = new GUIEx::RadioButtonMenuDialog(close);
        for (const int id : {2, 3, 5}) {
            menu->AddItem(StringC("Item"), id);
        }
        // 0 stands for no disabled item. Disabling comes before the persistence is set and the
        // menu is shown, so the first selection can take it into account.
        if (disabled != 0) {
            menu->DisableItem(disabled);
        }
        menu->SetPersistence(102, 15035, store);
        m_observer.Attach(&menu->m_selectionSubject);
        Show(menu);
        return menu;
    }

    static int GetSelected()
    {
        // Stays -1 when nothing is selected, and a second selected control fails the test.
        int selected = -1;
        const auto screen = GetScreen();
        for (const auto& ctrl : screen["ctrls"]) {
            if (ctrl["selected"]) {
                EXPECT_EQ(selected, -1) << "one of them";
                selected = ctrl["value"];
            }
        }
        return selected;
    }

    // Declared before the observer that writes to it, so it is destroyed after it.
    std::vector<std::pair<int, int>> m_events;
    OBS::ObserverC m_observer{[this](int event, int value) { m_events.emplace_back(event, value); }};
};

TEST_F(RadioMenu, TellsTheChoiceAndRemembersIt)
{
    ShowMenu(false);
    EXPECT_EQ(GetSelected(), 2);
    Act(R"([["Toggle", 5]])");
    EXPECT_EQ(GetSelected(), 5);
    Act(R"([["Key", 0]])");
    // Event 7 carries the id of the chosen item.
    EXPECT_EQ(m_events, (std::vector<std::pair<int, int>>{{8, 0}, {7, 5}}));
    End();

    ShowMenu(true, false);
    EXPECT_EQ(GetSelected(), 5);
    Act(R"([["Toggle", 3], ["Key", 0]])");
    EXPECT_EQ(m_events.back(), std::pair(7, 3));
    EXPECT_EQ(GUI::ScreenC::Instance()->GetApplication(), nullptr) << "closes by itself";

    // The last menu did not store its choice of 3, so 5 is still the stored item. As 5 is disabled
    // here, the selection falls back to the first item; a stored 3 would have been selected.
    ShowMenu(true, false, 5);
    EXPECT_EQ(GetSelected(), 2) << "the stored item is not offered now";
    End();

    CPI::SystemArchiveC archive(15035, 102);
    // The record has the same ids and holds 3, an item on offer, so only its version number can
    // keep the menu from selecting it.
    archive.SetVersionNumber(2);
    archive.Write(3);
    ASSERT_TRUE(archive.Store());
    ShowMenu(true);
    EXPECT_EQ(GetSelected(), 2) << "another version";
}

TEST_F(RadioMenu, BeginsWithAnItemThatCanBeChosen)
{
    // With 2 disabled the selection begins at the next item, and the menu object must agree with
    // the screen.
    const auto* menu = ShowMenu(true, true, 2);
    EXPECT_EQ(GetSelected(), 3);
    EXPECT_EQ(menu->GetSelectedItem(), 3);
}

class MaskPages : public TST::ScreenTestC {
protected:
    MaskPages()
    {
        // The fixture holds its own reference for the whole test. The destructor gives it back
        // only after End has closed the screens whose pages were built on this survey.
        m_pSurvey->IncrementRefCount();
        m_iKey = m_pSurvey->GetDisplayMaskKey();
        for (int mask = 0; mask < 3; ++mask) {
            ABL::DisplayMasksC::SetLines(mask, m_iKey, StringC("M" + std::to_string(mask + 1)), {1});
        }
    }
    ~MaskPages() override
    {
        End();
        m_pSurvey->DecrementRefCount();
    }

    static std::string GetTabs()
    {
        std::string tabs;
        const auto screen = GetScreen();
        for (const auto& tab : screen["tabs"]) {
            tabs += (tabs.empty() ? "" : " ") + std::string(tab["title"]) + (tab["active"] ? "*" : "");
        }
        return tabs;
    }

    // An empty list of lines takes the mask out of use. The pending events are processed here, so
    // the tabs have followed by the time this returns.
    void Use(int mask, bool use)
    {
        const StringC name("M" + std::to_string(mask + 1));
        ABL::DisplayMasksC::SetLines(mask, m_iKey, name, use ? std::vector<int>{1} : std::vector<int>());
        OS::EventLoopC::Get().ProcessPending();
    }

    ABL::SurveyModelC* m_pSurvey = new ABL::CommonSurveyModelC;
    int m_iKey = 0;
};

TEST_F(MaskPages, FollowTheMasksInUse)
{
    ABLEx::DisplayMaskPagesBuilder builder(15035);
    // The ids 11 to 13 belong to masks 0 to 2 in the order they are added; a fourth one is
    // refused.
    for (const int id : {11, 12, 13}) {
        EXPECT_TRUE(builder.AddDisplayMask(id));
    }
    EXPECT_FALSE(builder.AddDisplayMask(14));
    auto* tabs = new GUI::TabbedDialogC;
    tabs->AddPage(new GUI::StandardDialogC(StringC("Target")), StringC("Target"));
    // M2 is out of use before the pages are built, so it is missing from the first list of tabs.
    Use(1, false);
    ASSERT_TRUE(builder.AddPagesToDialog(tabs, m_pSurvey));
    {
        // Adding the pages again while they are in the dialog is refused and reported.
        const TST::ExpectedReportC report("m_TabbedDialog");
        EXPECT_FALSE(builder.AddPagesToDialog(tabs, m_pSurvey));
    }
    Show(tabs);
    EXPECT_EQ(GetTabs(), "Target* M1 M3");
    Act(R"([["Tab", 1]])");
    // M2 goes between its neighbours by mask order, not at the end, and M1 stays active.
    Use(1, true);
    EXPECT_EQ(GetTabs(), "Target M1* M2 M3");
    Act(R"([["Tab", 3]])");
    // The active tab itself goes away here, so the one before it becomes active. It stays so when
    // M3 returns.
    Use(2, false);
    EXPECT_EQ(GetTabs(), "Target M1 M2*");
    Use(2, true);
    EXPECT_EQ(GetTabs(), "Target M1 M2* M3");
    EXPECT_TRUE(builder.RemovePagesFromDialog());
    EXPECT_EQ(tabs->GetPageCount(), 1);
    // Once the pages are removed, a change of the masks must no longer touch the dialog.
    Use(2, false);
    EXPECT_EQ(tabs->GetPageCount(), 1);
}

class ScanLine : public TST::ScreenTestC {};

TEST_F(ScanLine, FindsTheFileOfAScan)
{
    // Scan files are expected in a folder "Scans" next to the job file.
    const auto folder = std::filesystem::path(GetJob()->GetPath().ToUtf8()).parent_path() / "Scans";
    std::filesystem::create_directories(folder);
    std::ofstream(folder / "Wall.sdb") << "x";
    SDI::ScanC scan;
    scan.SetName("Wall");
    scan.SetScanDataFileName("Wall");
    const StringC path = GUIEx::ScanComboBoxCtrl::GetScanFilePath(ODM::DbScanC::Create(GetJob(), scan));
    EXPECT_EQ(IO::Path::ToFilesystemPath(path), folder / "Wall.sdb");
    // A reference to no scan gives an empty path.
    EXPECT_EQ(GUIEx::ScanComboBoxCtrl::GetScanFilePath({}), StringC());
}

}  // namespace
