/*
 * Checks how the selection of a map changes through taps, through calls by the program and through
 * the removal of selected objects. Each test fills the map with items or job points, acts on the
 * selection and compares the ids it holds, in their order. An attached observer records
 * notifications, because taps are expected to raise them while program calls and removals are not.
 */
#include "GSV_MapTest.h"
#include "OBS_Observer.h"

namespace {

class SelectionTest : public MapTestC {
protected:
    // Gives the ids in selection order, each followed by a blank: items 1 and 2 give "1 2 ", an
    // empty selection gives "".
    std::string List() const
    {
        std::string list;
        for (unsigned i = 0; i < m_pSelection->GetItemCount(); ++i) {
            list += std::to_string(m_pSelection->GetItem(i).GetUniqueId()) + " ";
        }
        return list;
    }

    GSV::SelectionC* m_pSelection = m_pMap->GetSelection();
    std::vector<std::pair<int, int>> m_events;
    // Declared after m_events, which its callback fills, so it is destroyed before that vector.
    OBS::ObserverC m_observer{[this](int id, int type) { m_events.emplace_back(id, type); }};
};

TEST_F(SelectionTest, OneOrSeveral)
{
    const auto addPoint = [this](double east) {
        return m_pItems->AddPoint({0, east, 0}, 5, "red", StringC(), GSV::ADF_Selectable);
    };
    const int a = addPoint(0), b = addPoint(10), c = addPoint(20);
    m_observer.Attach(m_pSelection->GetSubject());

    // The steps build on each other: each starts with the selection that the one before left, so
    // their order matters.
    const struct {
        const char* m_szName;
        bool m_bSeveral;
        bool m_bTap;
        int m_iItem;
        const char* m_szSelected;
    } steps[] = {
        {"a tap selects", false, true, a, "1 "},
        {"the next one replaces", false, true, b, "2 "},
        {"again: no change, but an event", false, true, b, "2 "},
        {"the program replaces, too", false, false, a, "1 "},
        {"several: a tap adds", true, true, b, "1 2 "},
        {"so does the program", true, false, c, "1 2 3 "},
        {"a tap takes out", true, true, a, "2 3 "},
        {"the program does not", true, false, b, "2 3 "},
        {"one again: a selected one stays with the rest", false, true, b, "2 3 "},
        {"another one replaces all", false, true, a, "1 "},
    };
    for (const auto& step : steps) {
        SCOPED_TRACE(step.m_szName);
        // Cleared before the mode is set, so a notification from the mode change would be counted
        // as well.
        m_events.clear();
        m_pSelection->SetMultiSelectionMode(step.m_bSeveral);
        if (step.m_bTap) {
            EXPECT_TRUE(m_pMap->Tap(GetKey(step.m_iItem)));
        } else {
            m_pSelection->Select(GetKey(step.m_iItem));
        }
        EXPECT_EQ(List(), step.m_szSelected);
        // A tap notifies exactly once, even when the selection stays the same; Select by the
        // program does not notify.
        EXPECT_EQ(m_events.size(), step.m_bTap ? 1U : 0U);
        if (step.m_bTap) {
            // The event names the tapped item even when the tap took it out, as in the step that
            // leaves "2 3 ".
            EXPECT_EQ(m_events.back(), std::pair(step.m_iItem, int(GSV::OT_AppData)));
        }
    }
}

TEST_F(SelectionTest, HandlersClearSelectNotifyAndEndTheMap)
{
    const int a = m_pItems->AddPoint({0, 0, 0}, 5, "red", StringC(), GSV::ADF_Selectable);
    const int b = m_pItems->AddPoint({0, 9, 0}, 5, "red", StringC(), GSV::ADF_Selectable);
    int depth = 0;
    OBS::ObserverC handler([&](int, int type) {
        // Changing the selection and notifying from inside a handler leads back here. The type
        // test turns away the nested OT_None, and depth lets the block run for the first item
        // event alone, so the second tap below passes it by.
        if (type == GSV::OT_AppData && depth++ == 0) {
            m_pSelection->Clear();
            m_pSelection->Select(GetKey(b));
            m_pSelection->GetSubject()->Notify(0, GSV::OT_None);
        }
    });
    handler.Attach(m_pSelection->GetSubject());
    EXPECT_TRUE(m_pMap->Tap(GetKey(a)));
    // What the handler selected stands: Tap does not put item 1 back after its notification
    // returns.
    EXPECT_EQ(List(), "2 ");

    // Destroys the map while its own Tap is still running. Tap must still return true, and from
    // here on m_pSelection and m_pItems point to nothing usable.
    OBS::ObserverC end([&](int, int) { m_pMap.reset(); });
    end.Attach(m_pSelection->GetSubject());
    EXPECT_TRUE(m_pMap->Tap(GetKey(a)));
    EXPECT_EQ(m_pMap, nullptr);
}

TEST_F(SelectionTest, WhatIsRemovedLeaves)
{
    const auto kept = StoreAt("1", 0, 0);
    const auto deleted = StoreAt("2", 10, 0);
    const auto hidden = StoreAt("3", 20, 0);
    const int item = m_pItems->AddPoint({0, 0, 0}, 5, "red");
    m_observer.Attach(m_pSelection->GetSubject());
    Draw();
    m_pSelection->SetMultiSelectionMode(true);
    for (const auto& key : {GetKey(item), GetKey(kept), GetKey(deleted), GetKey(hidden)}) {
        m_pSelection->Select(key);
    }
    // An item leaves the selection without a drawing: four selected objects become three.
    m_pItems->RemoveAppData(item);
    EXPECT_EQ(m_pSelection->GetItemCount(), 3U) << "at once";
    // One point is deleted outright, one is marked as deleted and one is merely hidden. After the
    // next drawing the first two are gone from the selection and the hidden one is still in it.
    deleted->Delete();
    hidden->SetStatus(ODM::DbTechnicalPointC::TS_LogDeleted, 0);
    m_pMap->SetHiddenObjects({GetKey(kept)});
    Draw();
    EXPECT_EQ(List(), std::to_string(kept->GetUniqueId()) + " ") << "not drawn is not removed";
    // Without its job the last point leaves too, again checked after a drawing.
    m_pMap->SetJobs({});
    Draw();
    EXPECT_EQ(List(), "");
    EXPECT_TRUE(m_events.empty());
}

TEST_F(SelectionTest, AskedByTypeAndKind)
{
    const auto point = StoreAt("P1", 0, 0);
    m_pSelection->SetMultiSelectionMode(true);
    const int arrow = m_pItems->AddArrow({{0, 0, 0}, {1, 1, 0}}, 0, 3, "red");
    m_pSelection->Select(GetKey(arrow));
    // Selects by the id of the abstract point, while GetKey below asks with the id of the
    // technical point.
    m_pSelection->Select({GetJob(), GSV::OT_Point, point->GetAbstractPoint()->GetUniqueId()});
    EXPECT_TRUE(m_pSelection->IsSelected(GetKey(point))) << "a point id stands for its first point";
    // The index counts within the type: the arrow was selected first, yet the point has index 0
    // among the points.
    EXPECT_EQ(m_pSelection->GetItem(GSV::OT_Point, 0).GetName(), StringC("P1"));
    EXPECT_EQ(m_pSelection->GetItem(GSV::OT_Point, 0).GetPointRef(), point);
    EXPECT_EQ(m_pSelection->GetCount(GSV::ADK_Arrow), 1U);
    EXPECT_EQ(m_pSelection->GetCount(GSV::ADK_Point), 0U) << "job points are no items";
    EXPECT_EQ(m_pSelection->GetItem(GSV::ADK_Arrow, 0).GetUniqueId(), unsigned(arrow));
    // An index past the end, here 7 with two objects selected, gives an object without a database.
    EXPECT_EQ(m_pSelection->GetItem(7).GetDatabase(), nullptr);
    m_pSelection->Clear(GSV::OT_AppData);
    EXPECT_EQ(m_pSelection->GetItemCount(), 1U);
}

}  // namespace
