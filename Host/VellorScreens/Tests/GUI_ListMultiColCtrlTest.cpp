/*
 * Checks a table whose rows and columns are addressed by ids of the caller. Column views pick and
 * order the visible cells, and Operate chooses, marks or toggles as the user would. The selection
 * follows a row's id, so removing other rows doesn't move it.
 */
#include "GUI_ListMultiColCtrl.h"

#include "GUI_Events.h"

#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

using namespace GUI;

TEST(ListMultiCol, RowsKeepTheirIdsAndTheSelection)
{
    ListMultiColCtrlC table;
    EventsC events(table);
    for (const int columnId : {5, 6, 7}) {
        table.AddCol("Column", columnId);
    }
    table.AddColumnView({7, 5});
    table.AddColumnView({6});
    // 40000 doesn't fit a short and becomes the id -25536, yet it must work like any other and not
    // be taken for the -1 of no selection.
    for (const int rowId : {10, 20, 40000}) {
        EXPECT_TRUE(table.AddRow(static_cast<short>(rowId)));
        EXPECT_TRUE(table.SetCellText(5, static_cast<short>(rowId), std::to_string(rowId).c_str()));
    }
    EXPECT_FALSE(table.AddRow(20));
    EXPECT_FALSE(table.SetCellText(8, 20, "x"));
    EXPECT_EQ(table.GetSelectedId(), -1);

    std::string error;
    // The string is matched with the cell text, whereas the number 20 given to Mark below is a row
    // id.
    EXPECT_TRUE(table.Operate("Confirm", {"40000"}, error));
    EXPECT_EQ(events.Take(), "1 2");
    EXPECT_TRUE(table.RemoveRow(10));
    EXPECT_TRUE(table.SetCellText(5, 20, "new"));
    EXPECT_EQ(table.GetSelectedId(), static_cast<short>(40000));
    EXPECT_TRUE(table.Operate("Mark", {20}, error));
    EXPECT_TRUE(table.IsRowMarked(20));
    EXPECT_EQ(events.Take(), "1 19");

    nlohmann::json state;
    table.Describe(state, 0, 10);
    // The first view lists column 7, which was never filled, before column 5.
    EXPECT_EQ(state["rows"][0]["cells"], nlohmann::json({"", "new"}));
    EXPECT_TRUE(table.Operate("Toggle", nlohmann::json::array(), error));
    EXPECT_EQ(table.GetColSelection(), 1);
    EXPECT_TRUE(table.RemoveRow(20));
    // Mark had also selected row 20, so removing it leaves no selection.
    EXPECT_EQ(table.GetSelectedId(), -1);
}

TEST(ListMultiCol, FindsWhatIsTyped)
{
    ListMultiColCtrlC table;
    table.AddCol("Height", 0);
    table.AddCol("Name", 1);
    table.AddColumnView({1, 0});
    short row = 0;
    for (const auto& [name, height] : {std::pair("Kerb left", "212.500"), {"Kerb", "213.000"}, {"2127", "214.000"}}) {
        table.AddRow(row);
        table.SetCellText(0, row, height);
        table.SetCellText(1, row++, name);
    }
    std::string error;
    // A full match beats an earlier beginning, so "Kerb" skips "Kerb left". The view's first
    // column goes first: "21" finds the name 2127 before the height 212.500.
    for (const auto& [typed, expected] : {std::pair("Kerb", 1), {"kerb l", 0}, {"21", 2}, {"213.000", 1}, {"213", 1}}) {
        EXPECT_TRUE(table.Operate("Choose", {typed}, error)) << typed;
        EXPECT_EQ(table.GetSelectedId(), expected) << typed;
    }
    EXPECT_FALSE(table.Operate("Choose", {"Wall"}, error));
    EXPECT_FALSE(table.Operate("Choose", {""}, error));
}
