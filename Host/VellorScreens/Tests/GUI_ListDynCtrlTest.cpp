/*
 * Checks a list control that fetches its rows from an iterator through FillRow instead of holding
 * them all. The test class counts the fills and lets a test swap the rows behind the control's
 * back. Describe reports a window of rows, Operate acts like the user, and Refresh either takes
 * over the iterator's current row or, after a reload, finds the former selection again. The tests
 * hold the control to three promises: few fills, a stable selection and no tap on a row other than
 * the one shown.
 */
#include "GUI_ListDynCtrl.h"

#include "GUI_Events.h"
#include "GUI_ListRow.h"
#include "GUI_TextList.h"

#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

using namespace GUI;

namespace {

// Feeds the list from texts such as "b#2": the part before # is the name, and the whole text is
// the unique key. The column ids 7 and 3 tie AddCol to FillRow, while the order of the AddCol
// calls decides the order of the cells. FillRow returns false to leave a row out of the display.
class ListC : public ListDynCtrlC {
public:
    explicit ListC(std::vector<std::string> rows) : m_list(std::move(rows))
    {
        AddCol("Name", 7);
        AddCol("Key", 3);
        SetIterator(&m_list);
    }

    bool FillRow(ListIteratorC* list, ListRowC* row) override
    {
        ++m_iFilled;
        row->SetItemText(7, list->GetElementStr());
        row->SetItemText(3, list->GetUniqueStr());
        return list->GetElementStr() != StringC("hidden");
    }

    nlohmann::json GetState(int firstRow = 0, int rows = 50) const
    {
        nlohmann::json state;
        Describe(state, firstRow, rows);
        return state;
    }

    // Acts as the user and gives "" on success, otherwise the message of the refusal.
    std::string Do(const std::string& call, const nlohmann::json& arguments = nlohmann::json::array())
    {
        std::string error;
        return Operate(call, arguments, error) ? "" : error;
    }

    TextListC m_list;
    int m_iFilled = 0;
};

}  // namespace

TEST(ListDyn, StaysOnTheRowOfALongList)
{
    std::vector<std::string> rows;
    // More rows than 16 bits can count: 69000 would wrap to 3464.
    for (int i = 0; i < 70000; ++i) {
        rows.push_back("row#" + std::to_string(i));
    }
    ListC list(rows);
    ASSERT_TRUE(list.SetSelectedStr("row#69000", true));
    EXPECT_EQ(list.GetState()["selected"], 69000);
    EXPECT_EQ(list.m_list.GetUniqueStr(), StringC("row#69000")) << "what applications delete";
}

TEST(ListDyn, FillsOnlyWhatIsVisible)
{
    std::vector<std::string> rows;
    for (int i = 0; i < 65535; ++i) {
        rows.push_back("row#" + std::to_string(i));
    }
    ListC list(rows);
    ASSERT_TRUE(list.SetSelectedStr("row#40000", true));

    const nlohmann::json state = list.GetState(65530, 20);
    EXPECT_EQ(state["rowCount"], 65535);
    EXPECT_EQ(state["selected"], 40000);
    // The window asks for 20 rows from 65530, but the list ends at 65534, so five are left.
    EXPECT_EQ(state["rows"].size(), 5u);
    EXPECT_EQ(state["rows"][4]["cells"], nlohmann::json({"row", "row#65534"}));
    EXPECT_EQ(list.m_iFilled, 5);
    // Filling moves the iterator through the window, so it has to be put back on the selected row
    // afterwards.
    EXPECT_EQ(list.m_list.m_iRow, 40000);  // applications read the current row at any time

    list.GetState(65530, 20);
    // The same window comes from the rows already filled. Refresh(false) discards them, which is
    // why the count then rises to 10.
    EXPECT_EQ(list.m_iFilled, 5);
    list.Refresh(false);
    list.GetState(65530, 20);
    EXPECT_EQ(list.m_iFilled, 10);
}

TEST(ListDyn, KeepsTheSelectedRowOverARefill)
{
    ListC list({"a#1", "b#2", "b#3", "c#4"});
    ASSERT_EQ(list.Do("Choose", {2}), "");
    ASSERT_EQ(list.GetSelectedStr(true), StringC("b#3"));

    // The key finds it among rows of one name, the name when the key has gone.
    list.m_list.m_rows = {"b#2", "new#5", "b#3"};
    // Stands for a reload, after which the iterator is back on its first row. Only Refresh(true)
    // restores the old selection: b#3 by its key at 2, later b#9 by the name b at 1.
    list.m_list.m_iRow = 0;
    list.Refresh(true);
    EXPECT_EQ(list.GetState()["selected"], 2);
    list.m_list.m_rows = {"a#1", "b#9"};
    list.m_list.m_iRow = 0;
    list.Refresh(true);
    EXPECT_EQ(list.GetState()["selected"], 1);

    // An empty list in between doesn't make it forget.
    list.m_list.m_rows.clear();
    list.m_list.m_iRow = 0;
    list.Refresh(true);
    EXPECT_EQ(list.GetState()["selected"], -1);
    EXPECT_TRUE(list.GetSelectedStr().IsEmpty());
    list.m_list.m_rows = {"a#1", "b#9"};
    list.Refresh(true);
    EXPECT_EQ(list.GetSelectedStr(true), StringC("b#9"));

    // Without a reload the program's own choice counts.
    list.m_list.m_iRow = 0;
    // Takes row 0 as the new selection, so the reload after it looks for a#1 and no longer for
    // b#9.
    list.Refresh(false);
    list.Refresh(true);
    EXPECT_EQ(list.GetSelectedStr(true), StringC("a#1"));
}

TEST(ListDyn, ATapNeverTakesAnotherRowThanTheOneShown)
{
    ListC list({"a#1", "b#2", "c#3", "d#4"});
    EXPECT_EQ(list.GetState()["rows"][2]["cells"][0], "c");
    list.m_list.m_rows = {"a#1", "c#3", "d#4"};  // a point was deleted elsewhere
    // Row 2 was shown as c but is now d. The tap is refused and the selection stays on a, since
    // taking d would act on a row the user never saw there.
    EXPECT_NE(list.Do("Choose", {2}), "");
    EXPECT_EQ(list.GetSelectedStr(), StringC("a"));

    const nlohmann::json rows = list.GetState()["rows"];
    ASSERT_EQ(rows.size(), 3u);
    EXPECT_EQ(rows[1]["cells"][0], "c");
    // The state read just before showed c at 1, so the index and the row agree again.
    EXPECT_EQ(list.Do("Choose", {1}), "");
    EXPECT_EQ(list.GetSelectedStr(), StringC("c"));

    list.m_list.m_rows = {"new#5", "a#1", "c#3", "d#4"};
    EXPECT_EQ(list.GetState()["rows"][0]["cells"][0], "new");
}

TEST(ListDyn, EventsComeFromTheUserOnly)
{
    ListC list({"a#1", "hidden#2", "c#3"});
    EventsC events(list);
    EXPECT_EQ(list.GetState()["rows"].size(), 2u);
    EXPECT_TRUE(list.SetSelectedStr("c"));
    EXPECT_FALSE(list.SetSelectedStr("d"));
    EXPECT_EQ(list.GetSelectedStr(), StringC("c"));
    list.Refresh(true);
    EXPECT_EQ(events.Take(), "");

    EXPECT_EQ(list.Do("Choose", {"c"}), "");
    // Row c was already selected, so choosing it raises no event. Confirm on row 0 then gives 1
    // for the move and 2 for the confirmation.
    EXPECT_EQ(events.Take(), "");
    EXPECT_EQ(list.Do("Confirm", {0}), "");
    EXPECT_EQ(events.Take(), "1 2");
    EXPECT_NE(list.Do("Choose", {3}), "");
    EXPECT_NE(list.Do("Mark", {0}), "");
    list.SetMarkingMode(true);
    EXPECT_EQ(list.Do("Mark", {2}), "");
    EXPECT_EQ(events.Take(), "1 19");
    EXPECT_EQ(list.GetSelectedStr(), StringC("c"));
    // The hidden row still counts in the index given to Mark, so c is row 2 there but second among
    // the displayed rows.
    EXPECT_EQ(list.GetState()["rows"][1]["marked"], true);
}

TEST(ListDyn, TheBeginningOfANameFindsIt)
{
    ListC list({"Wall 1#1", "Kerb 12#2", "Kerb 1#3"});
    EXPECT_EQ(list.Do("Choose", {"kerb"}), "");
    // Case is ignored and the first name with that beginning wins.
    EXPECT_EQ(list.GetSelectedStr(), StringC("Kerb 12"));
    EXPECT_EQ(list.Do("Choose", {"kerb 1"}), "");
    EXPECT_EQ(list.GetSelectedStr(), StringC("Kerb 1")) << "the whole name comes first";
    EXPECT_NE(list.Do("Choose", {"erb"}), "");
    list.SetMarkingMode(true);
    // Choose would find Wall 1 by this beginning, but Mark doesn't accept one.
    EXPECT_NE(list.Do("Mark", {"wall"}), "");
}

TEST(ListDyn, NoneIsAChoice)
{
    ListC list({"a#1", "b#2"});
    list.OfferNone(true);
    EXPECT_EQ(list.Do("Choose", {"-----"}), "");
    EXPECT_TRUE(list.m_list.IsNoneSelected());
    EXPECT_TRUE(list.GetSelectedStr().IsEmpty());
    // With none selected there is nothing to delete, and the call says so.
    EXPECT_FALSE(list.DeleteSelectedItem());
    list.Refresh(true);
    EXPECT_TRUE(list.m_list.IsNoneSelected());

    EXPECT_EQ(list.Do("Choose", {1}), "");
    EXPECT_FALSE(list.m_list.IsNoneSelected());
    EXPECT_TRUE(list.DeleteSelectedItem());
    // The selected b#2 was the last row, so the selection falls back to the one that remains.
    EXPECT_EQ(list.GetSelectedStr(true), StringC("a#1"));
}
