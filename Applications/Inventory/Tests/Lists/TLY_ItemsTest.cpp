/*
 * Drives the item list with simulated input and checks which rows remain, in which order, and
 * which one is selected. A fixture fills the job with three items and a control point; a test may
 * add points of its own, then runs the controller and sends it steps as JSON text. Some tests go
 * below the screen and ask the list iterator or the search functions directly. Answers to message
 * boxes are queued before the step that opens them.
 */
#include "TLY_Items.h"

#include "ABL_PointCode.h"
#include "GUI_MessageDialog.h"
#include "ODM_DbPointResult.h"
#include "TLY_InventoryTest.h"
#include "TLY_ItemSearch.h"
#include "TLY_PointList.h"

namespace {

// The points 3, 1 and 2 are stored out of order, so a sorted list can't come from the order of
// storing. The item ids 12, A12 and A120 share digits, which lets the search tests tell the end of
// an id from its middle.
class ItemsScreen : public InventoryTestC {
protected:
    ItemsScreen()
    {
        m_pModel->m_bUseItemId = true;
        m_pModel->m_eTask = TLY::TK_Items;
        StoreItem(L"3", L"A12", L"Pipe", {L"clay"});
        StoreItem(L"1", L"12", L"Sign");
        StoreItem(L"2", L"A120");
        // A control point without an item, which must not show up among the rows.
        StorePoint(L"0", GetJob(), SDI::PositionC::CC_Control);
    }
};

TEST_F(ItemsScreen, ShowsWhatPassesTheFilter)
{
    Run(new TLY::ItemsControllerC(m_pModel));
    EXPECT_EQ(GetRows(), "1 2 3");
    // The filter is opened with key 10 and left with key 0; the rows are compared after that, back
    // in the list.
    Act(R"([["Key", 10], ["Choose", 147, "Pipe"], ["Key", 0]])");
    EXPECT_EQ(GetRows(), "3");
    // Pipe is still in the filter from the steps before, so adding Sign gives points 3 and 1.
    // Point 2 has neither code and stays out.
    Act(R"([["Key", 10], ["Toggle", "#2"], ["Key", 1], ["Choose", 147, "Sign"], ["Key", 1], ["Key", 0]])");
    EXPECT_EQ(GetRows(), "1 3");
    Act(R"([["Key", 10], ["Key", 4], ["Key", 0]])");
    EXPECT_EQ(GetRows(), "1 2 3");
}

/// Whatever other applications do at its place.
TEST_F(ItemsScreen, ListsAnItemOnce)
{
    using ApplicationT = ODM::DbApplicationC;
    // Each kind is one record of a point. Only Item gets an item id, Mean is an average, Round and
    // Office come from other applications, and the two pegs are stakeout results without a code.
    enum KindT { Item, Again, Mean, Round, Peg, WrongPeg, Office };
    const struct {
        const char* m_szName;
        std::vector<KindT> m_records;
    } cases[] = {
        {"an item", {Item}},
        {"measured again", {Item, Again, Mean}},
        {"watched", {Item, Round, Round}},
        {"measured by the office, too", {Item, Office}},
        {"the office alone", {Office}},
        {"a peg with its id", {Item, Peg}},
        {"measured again, then a peg", {Item, Again, Mean, Peg}},
        {"a peg, then measured again", {Item, Peg, Again}},
        {"a peg, then checked", {Again, Peg, Again}},
        {"built at its peg, which was set anew", {WrongPeg, Again, Again, Peg}},
    };
    const SDI::PositionC place = StorePoint(L"?")->GetPosition();
    for (const auto& c : cases) {
        SCOPED_TRACE(c.m_szName);
        const StringC id = c.m_szName;
        for (const KindT kind : c.m_records) {
            const auto known = ODM::DbAbstractPointC::Find(GetJob(), id);
            // The first record creates the point with its id, each further one adds a technical
            // point under the same id. Item, Again and Mean thus leave three technical points, for
            // which one row is expected.
            const auto point = known.IsNull() ? StorePoint(id) : ODM::DbTechnicalPointC::Create(GetJob(), known, place);
            const int application = kind == Round    ? ApplicationT::AT_Farwatch
                                    : kind == Office ? ApplicationT::AT_Quarrant
                                                     : ApplicationT::AT_Inventory;
            const auto run = ApplicationT::Create(GetJob(), L"Run", 2, application);
            point->SetApplication(*run);
            if (kind == Peg || kind == WrongPeg) {
                ODM::DbPointResultC::Create(GetJob(), "Stakeout", run, point);
                // Both pegs skip the code below, so a row taken from a peg would lack the expected
                // Sign. The wrong one is marked TS_LogDeleted as well.
                point->SetStatus(kind == WrongPeg ? ODM::DbTechnicalPointC::TS_LogDeleted : 0, 0);
                continue;
            }
            ABL::StorePointCode(point, L"Sign", {});
            if (kind == Item) {
                TLY::InventoryModelC::SetItemId(*point, id);
            } else if (kind == Mean) {
                point->SetCoordinateClass(SDI::PositionC::CC_Averaged);
            }
        }
        // The row must be the same with and without a filter: a peg without a code may neither
        // hide its item nor be listed beside it.
        for (const wchar_t* code : {L"", L"Sign"}) {
            m_pModel->m_strFilterCode = code;
            const TLY::PointListIteratorC points(m_pModel);
            int rows = 0;
            // A null pointer behind the last row ends the loop.
            for (int i = 0; const TLY::PointRowDataC* point = points.GetPointRowData(i); ++i) {
                // The job still holds the fixture's items, the helper point and the points of
                // earlier cases, so rows with other ids are passed over.
                if (point->m_strPointId == id) {
                    EXPECT_EQ(point->m_strCode, "Sign") << "not its peg";
                    ++rows;
                }
            }
            EXPECT_EQ(rows, 1) << StringC(code);
        }
    }
}

TEST_F(ItemsScreen, ListsIdsAsPeopleCount)
{
    for (const wchar_t* id : {L"L10", L"10", L"L2"}) {
        StoreItem(id, id, L"Sign");
    }
    Run(new TLY::ItemsControllerC(m_pModel));
    // Digits count by their value: as plain text 10 would come before 2, and L10 before L2.
    EXPECT_EQ(GetRows(), "1 2 3 10 L2 L10");
}

TEST_F(ItemsScreen, SaysWhichFilterHolds)
{
    m_pModel->m_strFilterCode = L"Pipe";
    Run(new TLY::ItemsControllerC(m_pModel));
    EXPECT_EQ(GetText("#1"), "Only items with these codes: Pipe.");
    // An empty code lifts the filter, and the line that named it is hidden rather than left blank.
    Act(R"([["Key", 10], ["Enter", 147, ""], ["Key", 0]])");
    EXPECT_EQ(GetText("#1"), "hidden");
}

TEST_F(ItemsScreen, FindsByTheEndOfTheId)
{
    Run(new TLY::ItemsControllerC(m_pModel));
    // Counted from zero, the rows 0, 1 and 2 are the items 12, A120 and A12.
    const auto getSelected = [] { return GetCtrl("#0")["selected"]; };
    // The id is found although its case differs and a space follows it.
    Act(R"([["Key", 1], ["Enter", 1, "a12 "], ["Key", 0]])");
    EXPECT_EQ(getSelected(), 2);
    Act(R"([["Key", 1], ["Enter", 1, "20"], ["Key", 0]])");
    EXPECT_EQ(getSelected(), 1);
    // Two ids end with 12, so the hits are listed first. Row 1 of them is A12, which is row 2 of
    // the whole list.
    Act(R"([["Key", 1], ["Enter", 1, "12"], ["Key", 0]])");
    EXPECT_EQ(GetRows(), "12 A12") << "and not A120";
    Act(R"([["Confirm", "#0", 1]])");
    EXPECT_EQ(getSelected(), 2);
}

TEST_F(ItemsScreen, SearchesJobAndDataFileAlike)
{
    // B12 stands below the Sign header and both 13s below Pipe, so a hit has to take its code from
    // the header above its row.
    Write("Site.tly", "--TLY,1.0\n--Sign\nB12\n--Pipe,Material\nB13,clay\nC13\n");
    m_pModel->m_strLastInventoryDataFile = L"Site";
    ASSERT_TRUE(m_pModel->ValidateInventoryDataFile());
    // Joins the hits into one text, so that a single comparison covers their number, order and
    // content.
    const auto list = [](const std::vector<TLY::MatchedItemRowDataC>& items) {
        std::string text;
        for (const auto& item : items) {
            text += (item.m_strItemId + L" " + item.m_strCode + L",").ToUtf8();
        }
        return text;
    };
    EXPECT_EQ(list(TLY::FindInJob(*m_pModel, L"12")), "A12 Pipe,12 Sign,");
    EXPECT_EQ(list(TLY::FindInJob(*m_pModel, L"a12")), "A12 Pipe,");
    EXPECT_EQ(list(TLY::FindInDataFile(*m_pModel, L"b13")), "B13 Pipe,");
    EXPECT_EQ(list(TLY::FindInJob(*m_pModel, L"@A12")), "") << "the mark is no part of the id";
    StorePoint(L"4");
    // A search for a dash must not hit point 4 just because it has no item id.
    EXPECT_EQ(list(TLY::FindInList(TLY::PointListIteratorC(m_pModel), L"-")), "") << "a point without an item";
    EXPECT_EQ(list(TLY::FindInDataFile(*m_pModel, L"13")), "B13 Pipe,C13 Pipe,");
    EXPECT_EQ(list(TLY::FindInDataFile(*m_pModel, L"12")), "B12 Sign,");
}

TEST_F(ItemsScreen, DeletesAnItemWithAllItsMeasurements)
{
    const auto measured = ODM::DbTechnicalPointC::Find(GetJob(), L"1");
    const auto again = ODM::DbTechnicalPointC::Create(GetJob(), measured->GetAbstractPoint(), measured->GetPosition());
    const auto mean = ODM::DbTechnicalPointC::Create(GetJob(), measured->GetAbstractPoint(), measured->GetPosition());
    mean->SetCoordinateClass(SDI::PositionC::CC_Averaged);
    Run(new TLY::ItemsControllerC(m_pModel));
    EXPECT_EQ(GetRows(), "1 2 3") << "the mean stands for all";
    // No item id was set on the mean, yet the row shows 12, the id of the first measurement.
    EXPECT_EQ(GetCtrl("#0")["rows"][0]["cells"][2], "12");
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    Act(R"([["Key", 3]])");
    EXPECT_EQ(GetRows(), "2 3");
    EXPECT_FALSE(measured->IsInDB() || again->IsInDB() || mean->IsInDB());
}

TEST_F(ItemsScreen, StaysAtItsPlaceWhenAnItemIsDeleted)
{
    Run(new TLY::ItemsControllerC(m_pModel));
    const auto answerYes = [] { GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes); };
    answerYes();
    Act(R"([["Choose", "#0", 1], ["Key", 3]])");
    EXPECT_EQ(GetRows(), "1 3");
    // Row 1 was point 2. Once it is gone, point 3 moves up into that row, so the next key 3
    // deletes it without a new choice.
    EXPECT_EQ(GetCtrl("#0")["selected"], 1) << "the one behind it";
    answerYes();
    Act(R"([["Key", 3]])");
    EXPECT_EQ(GetRows(), "1");
}

TEST_F(ItemsScreen, StaysOnItsPointWhenIdsAreDoubled)
{
    const auto first = ODM::DbTechnicalPointC::Find(GetJob(), L"2");
    const auto second = ODM::DbTechnicalPointC::Create(GetJob(), first->GetAbstractPoint(), first->GetPosition());
    TLY::PointListIteratorC points(m_pModel);
    ASSERT_TRUE(points.Search(static_cast<int>(first.GetUniqueId())));
    StorePoint(L"11");
    // The refresh has to find the selected record itself and not just its id: row 0 is point 1,
    // row 1 the newer record of point 2, and the selection must stay on the older one.
    points.Refresh(true);
    EXPECT_EQ(points.GetPointRowData()->m_refTP, first);
    EXPECT_EQ(points.GetPointRowData(1)->m_refTP, second) << "the newest comes first";
}

}  // namespace
