/*
 * Drives the item export dialog with scripted key presses and entries, then checks controls,
 * message numbers and the written file. The fixture stores one Sign with the id A1, lends the
 * model a point list and turns item ids on. A test runs a new export controller on that model,
 * sends its actions as JSON text and reads the outcome back from the screen and the folder.
 */
#include "GUI_BaseCtrl.h"
#include "TLY_Export.h"
#include "TLY_InventoryTest.h"
#include "TLY_PointList.h"

namespace {

class ExportScreen : public InventoryTestC {
protected:
    ExportScreen()
    {
        StoreItem(L"1", L"A1", L"Sign");
        m_pPoints = std::make_unique<TLY::PointListIteratorC>(m_pModel);
        // The model gets the bare pointer while the fixture stays the owner.
        m_pModel->m_pPointListIter = m_pPoints.get();
        m_pModel->m_bUseItemId = true;
    }
    // This body runs before m_pPoints is destroyed and before the base class is torn down, so the
    // model isn't left with a pointer to a dead list.
    ~ExportScreen() override { m_pModel->m_pPointListIter = nullptr; }

    std::unique_ptr<TLY::PointListIteratorC> m_pPoints;
};

TEST_F(ExportScreen, OffersWhatGoesWithTheFormat)
{
    Run(new TLY::ExportControllerC(m_pModel));
    // Gives one sign per control, "+" for writable. "++-+-" thus means that company, comment and
    // position are open while key and coordinates are closed.
    const auto getStates = [] {
        std::string states;
        for (const char* ctrl : {"#4", "#5", "#6", "#8", "#9"}) {  // company, comment, key, position, coordinates
            states += GetCtrl(ctrl)["state"] == GUI::CS_ReadWrite ? "+" : "-";
        }
        return states;
    };
    EXPECT_EQ(getStates(), "++-+-");
    Act(R"([["Toggle", "#8"]])");
    EXPECT_EQ(getStates(), "++-++");
    // The second toggle switches the position off again before the format changes. The forced tick
    // of the text format must therefore not overwrite that choice, which comes back with format 0.
    Act(R"([["Toggle", "#8"], ["Choose", "#0", 2]])");
    EXPECT_EQ(getStates(), "--+-+");
    EXPECT_EQ(GetCtrl("#8")["value"], true) << "a text always has the coordinates";
    Act(R"([["Choose", "#0", 0]])");
    EXPECT_EQ(GetCtrl("#8")["value"], false) << "as the user has chosen";
}

TEST_F(ExportScreen, WritesWhereNothingIsLost)
{
    Run(new TLY::ExportControllerC(m_pModel));
    Act(R"([["Key", 0]])");
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{8454});
    const std::string file = "--TLY,1.0\r\n--Sign\r\nA1\r\n";
    EXPECT_EQ(Read("Site.tly"), file);

    m_pModel->m_strLastInventoryDataFile = L"Site";
    ASSERT_TRUE(m_pModel->ValidateInventoryDataFile());
    Run(new TLY::ExportControllerC(m_pModel));
    // Differs from the file in use just by case and by the typed extension, and must still be
    // recognised as the same file.
    Act(R"([["Enter", "#3", "site.TLY"], ["Key", 0]])");
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{8446}) << "in use";

    // The one stored item is a Sign, so this filter leaves nothing, and the file of the first
    // export has to stay as it was.
    m_pModel->m_strFilterCode = L"Pipe";
    Act(R"([["Enter", "#3", "new"], ["Key", 0]])");
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{8455}) << "nothing to export";
    EXPECT_EQ(Read("Site.tly"), file);
}

/// The columns are called the same in metres and in feet.
TEST_F(ExportScreen, TellsWhatTheFileDoesNot)
{
    // U+0141 has no place in Latin-1 and becomes "?". The digit is written as an escape because a
    // plain 1 would be read as part of the hex number before it.
    StoreItem(L"2", L"\x141\x31", L"Sign");
    StoreItem(L"3", L"", L"Sign");
    StoreItem(L"4", L"A4", L"");
    // The list was made when point 1 was the only one. Of the four points now, 1 and 2 are
    // written, 3 lacks an id and 4 lacks a code.
    m_pPoints->Refresh(true);
    m_pModel->m_bExportIncludePosition = true;
    Run(new TLY::ExportControllerC(m_pModel));
    TakeMessages();
    Act(R"([["Key", 0]])");
    const auto messages = GUI::ScreenC::Instance()->TakeMessages();
    ASSERT_EQ(messages.size(), 1U);
    EXPECT_EQ(messages[0].m_strText.ToUtf8(),
              "Items written: 2. File: Site.tly. Without a code, and so left out: 1. Without an item id, and so left "
              "out: 1. Coordinates are in m. "
              "Letters that the file cannot have, written as \"?\": 1.");
}

TEST_F(ExportScreen, CanBeCancelled)
{
    auto* controller = new TLY::ExportControllerC(m_pModel);
    Run(controller);
    // The key press has to be posted beforehand, because the export runs inside OnF1Pressed and
    // the test gets control back when it is over.
    auto* screen = GUI::ScreenC::Instance();
    // Served when the progress appears.
    screen->PostRequest([screen] {
        std::string error;
        EXPECT_TRUE(screen->Act(R"([["Key", 5]])", error)) << error;
    });
    controller->OnF1Pressed();
    EXPECT_FALSE(std::filesystem::exists(GetFolder() / "Site.tly"));
    EXPECT_EQ(GetTitle(), "Export items");
    EXPECT_TRUE(TakeMessages().empty());
}

}  // namespace
