/*
 * Checks two kinds of selection box, one whose entries are added one by one under ids and one that
 * shows rows of a list. Both are driven through Operate, as a user would, and through their
 * setters, as code does, while EventsC collects what they raise. A new choice by the user raises
 * an event, one made from code does not.
 */
#include "GUI_ComboBoxCtrl.h"

#include "GUI_ComboBoxDynCtrl.h"
#include "GUI_Events.h"
#include "GUI_GModel.h"
#include "GUI_TextList.h"

#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

using namespace GUI;

namespace {

// Gives an empty text on success, otherwise the message of the box.
std::string Choose(CtrlC& box, const nlohmann::json& entry)
{
    std::string error;
    return box.Operate("Choose", nlohmann::json::array({entry}), error) ? "" : error;
}

/// Makes its list when the box asks for it.
class BoxC : public ComboBoxDynCtrlC {
public:
    explicit BoxC(bool offerNone = false) : m_bNone(offerNone) {}

    ListIteratorC* CreateListIterator() override
    {
        InitList(m_bNone);
        return new TextListC({"a#1", "b#2", "b#3"});
    }

private:
    bool m_bNone;
};

}  // namespace

TEST(ComboBox, SelectsOnlyWhatIsThere)
{
    ComboBoxCtrlC box;
    EventsC events(box);
    EXPECT_EQ(box.GetSelectedId(), -1);
    EXPECT_EQ(box.AddItem("Port 1", 4), 4);
    // Without an id an item gets the next one, 5 behind 4; a taken id is refused with -1.
    EXPECT_EQ(box.AddItem("Port 2"), 5);
    EXPECT_EQ(box.AddItem("Port 3", 4), -1);
    EXPECT_EQ(box.GetSelectedId(), 4);
    EXPECT_FALSE(box.SetSelectedStr("Port 3"));
    EXPECT_EQ(box.GetSelectedStr(), StringC("Port 1"));
    EXPECT_EQ(events.Take(), "");

    EXPECT_EQ(Choose(box, "Port 2"), "");
    // Port 2 has the id 5, so this chooses it again and raises no second event.
    EXPECT_EQ(Choose(box, 5), "");
    EXPECT_NE(Choose(box, 6), "");
    EXPECT_EQ(events.Take(), "1");
    EXPECT_TRUE(box.IsInputChanged());
    EXPECT_TRUE(box.RemoveItem(5));
    EXPECT_EQ(box.GetSelectedId(), 4);
}

TEST(ComboBox, AnItemWithoutAnEntryLeavesTheChoiceAlone)
{
    GModelC model;
    model.AddItem(1, API::VT_Short);
    model.AddItem(2, API::VT_WString);
    ComboBoxCtrlC box;
    box.AddItem("same", 10);
    box.AddItem("same", 11);
    box.AddItem("other", 12);

    box.SetSelectedId(11);
    // Two entries carry this text; the chosen 11 fits and stays, rather than jumping to 10.
    model.SetItemVal(2, StringC("same"));
    box.ShowItem(model, 2);
    EXPECT_EQ(box.GetSelectedId(), 11);
    model.SetItemVal(2, StringC("gone"));
    box.ShowItem(model, 2);
    // Item 1 has no value yet, which leaves the choice alone as well.
    box.ShowItem(model, 1);
    EXPECT_EQ(box.GetSelectedId(), 11);
    model.SetItemVal(1, static_cast<short>(12));
    box.ShowItem(model, 1);
    EXPECT_EQ(box.GetSelectedId(), 12);
    box.StoreItem(model, 2);
    EXPECT_EQ(model.GetItemWStr(2), StringC("other"));
}

TEST(ComboBoxDyn, ShowsRowsOfItsList)
{
    BoxC box;
    EventsC events(box);
    // The list is made on first use: reading the selection below creates it.
    EXPECT_EQ(box.GetIterator(), nullptr);
    EXPECT_EQ(box.GetSelectedStr(), StringC("a"));
    EXPECT_TRUE(box.SetSelectedStr("b#3", true));
    // Shown is the part before #; the whole row tells the two b rows apart.
    EXPECT_EQ(box.GetSelectedStr(), StringC("b"));
    EXPECT_FALSE(box.SetSelectedStr("c"));
    EXPECT_EQ(box.GetSelectedStr(true), StringC("b#3"));
    EXPECT_EQ(events.Take(), "");

    // Numbers are row indexes from 0, so 1 is b#2.
    EXPECT_EQ(Choose(box, 1), "");
    EXPECT_EQ(Choose(box, 1), "");
    EXPECT_EQ(box.GetIterator()->GetUniqueStr(), StringC("b#2"));
    EXPECT_EQ(events.Take(), "1");
    EXPECT_TRUE(box.IsInputChanged());
    EXPECT_NE(Choose(box, "-----"), "");
    EXPECT_TRUE(box.SetSelectedStr(""));
    // This box does not offer none, so the empty choice can be set but fails the check.
    EXPECT_EQ(box.CheckInput(), 1);
}

TEST(ComboBoxDyn, NoneIsValidWhereItIsOffered)
{
    BoxC box(true);
    EXPECT_EQ(box.GetSelectedStr(), StringC("-----"));
    EXPECT_TRUE(box.GetIterator()->IsNoneSelected());
    EXPECT_EQ(box.CheckInput(), 0);
    EXPECT_EQ(Choose(box, "b"), "");
    EXPECT_FALSE(box.GetIterator()->IsNoneSelected());
    EXPECT_EQ(Choose(box, "-----"), "");
    EXPECT_TRUE(box.GetIterator()->IsNoneSelected());
}

TEST(ComboBoxDyn, RowsCanBeTyped)
{
    const auto enter = [](CtrlC& box, const char* text) {
        std::string error;
        return box.Operate("Enter", nlohmann::json::array({text}), error) ? "" : error;
    };
    BoxC box;
    // Blanks and case do not matter, and of two matching rows the first is taken.
    EXPECT_EQ(enter(box, " B"), "");
    EXPECT_EQ(box.GetSelectedStr(true), StringC("b#2"));
    EXPECT_EQ(enter(box, "c"), "The list has no \"c\".");
    EXPECT_NE(enter(box, ""), "");
    // Refused entries leave the row as it was.
    EXPECT_EQ(box.GetSelectedStr(true), StringC("b#2"));

    BoxC withNone(true);
    EXPECT_EQ(enter(withNone, "a"), "");
    EXPECT_EQ(enter(withNone, ""), "");
    EXPECT_TRUE(withNone.IsEmpty());
}

TEST(ComboBoxDyn, WithoutRowsEveryTextIsShown)
{
    ComboBoxDynCtrlC box;
    EXPECT_TRUE(box.SetSelectedStr("No file"));
    EXPECT_EQ(box.GetSelectedStr(), StringC("No file"));
}
