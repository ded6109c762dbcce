/*
 * Checks the items that an application puts on a map beside the contents of its jobs. An Add call
 * hands out a number, and updates, removal and look-up go by that number within the manager of one
 * view. The managers of different views share one count but find just their own items. What was
 * stored is read back as an AppDataItemC, or as a path of the drawing where the effect on the map
 * matters.
 */
#include "GMP_Line.h"
#include "GMP_Polycurve.h"
#include "GSV_MapTest.h"

namespace {

using AppDataTest = MapTestC;
using GSV::CoordPntC;
using GSV::CoordPntVecT;

TEST_F(AppDataTest, IdsAreNeverUsedAgain)
{
    // Both managers take numbers from the same count, so the section's 2 lies between the 1 and 3
    // of m_pItems.
    GSV::AppDataManagerC* section = m_pMap->GetAppDataManager(GSV::VT_CrossSection);
    EXPECT_EQ(m_pItems->AddPoint({1, 2, 3}, 5, "red"), 1);
    EXPECT_EQ(section->AddPoint({0, 2, 3}, 5, "red"), 2);
    EXPECT_EQ(m_pItems->AddLine(CoordPntVecT(), 0, "red"), 3) << "also without coordinates";
    EXPECT_FALSE(m_pItems->RemoveAppData(2)) << "that of another view";
    // 3 was the last number given out, so 4 is as unknown as 0 and -1.
    for (const int id : {0, -1, 4}) {
        EXPECT_FALSE(m_pItems->RemoveAppData(id)) << id;
    }
    EXPECT_TRUE(m_pItems->RemoveAppData(1));
    EXPECT_FALSE(m_pItems->RemoveAppData(1));
    // Empties the other views too, here item 2 of the section. The count goes on at 4; starting
    // again at 1 would let a number that somebody kept reach a foreign item.
    m_pMap->ClearAppData();
    EXPECT_FALSE(section->RemoveAppData(2));
    EXPECT_EQ(m_pItems->AddPoint({1, 2, 3}, 5, "red"), 4);
}

/// A screen clears and draws anew at every position, beside items that stay.
TEST_F(AppDataTest, FindsItsItemsAfterManyRedraws)
{
    GSV::AppDataManagerC* section = m_pMap->GetAppDataManager(GSV::VT_CrossSection);
    const int lasting = m_pItems->AddPoint({10, 20, 30}, 5, "red", "A");
    int first = 0;
    // If lasting is 1, the last round has the numbers 8999 to 9001 and late gets 9002. Number and
    // position in the list are then far apart, so a look-up that mixes them up fails.
    for (int redraw = 0; redraw < 3000; ++redraw) {
        section->Clear();
        first = section->AddLine({{0, 1, 1}, {0, 2, 2}}, 0, "blue");
        section->AddLine({{0, 3, 3}, {0, 4, 4}}, 0, "blue");
        // The height tells the rounds apart: the last one leaves 2999 / 2.0 = 1499.5.
        section->AddLine({{0, 5, 5}, {0, 6, redraw / 2.0}}, 0, "blue");
    }
    const int late = m_pItems->AddPoint({11, 21, 31}, 5, "red", "B");
    GSV::AppDataItemC item;
    ASSERT_TRUE(m_pItems->GetItem(lasting, item));
    // The northing comes first, so 20 is the easting of {10, 20, 30}.
    EXPECT_EQ(item.points[0].GetEasting(), 20.0);
    EXPECT_EQ(item.label, StringC("A"));
    ASSERT_TRUE(section->GetItem(first + 2, item));
    EXPECT_EQ(item.points[1].GetHeight(), 1499.5);
    EXPECT_FALSE(section->GetItem(first - 1, item));
    EXPECT_EQ(section->GetItemIds(), (std::vector{first, first + 1, first + 2}));
    EXPECT_EQ(m_pItems->GetItemIds(), (std::vector{lasting, late}));
}

// The kind follows from the points given: with two an arrow stays an arrow, with three it becomes
// a line. Colours are stored in lower case, and of eight digits the first two are dropped, so
// #80112233 is kept as #112233.
TEST_F(AppDataTest, AnUpdateKeepsWhatIsNotGiven)
{
    GMP::Polyline2DC curve;
    curve.AddSegment(GMP::LineC({1, 1, 0}, {2, 2, 0}));
    const CoordPntVecT two({1, 1, 0}, {2, 2, 0});
    CoordPntVecT three = two;
    three.push_back({3, 3, 0});

    enum StartT { ST_Dot, ST_Arrow };
    const struct {
        const char* m_szName;
        StartT m_start;
        std::function<bool(int)> m_update;
        GSV::AppDataKindT m_kind;
        std::size_t m_uPoints;
        const char* m_szColour;
        const char* m_szLabel;
    } cases[] = {
        {"moved", ST_Dot, [&](int id) { return m_pItems->UpdateAppData(id, CoordPntC(5, 5, 5)); }, GSV::ADK_Point, 1,
         "red", "label"},
        {"a symbol", ST_Dot, [&](int id) { return m_pItems->UpdateAppData(id, CoordPntC(), GSV::SYM_Peg, "peg"); },
         GSV::ADK_Point, 1, "red", "peg"},
        {"a line", ST_Dot, [&](int id) { return m_pItems->UpdateAppData(id, two, 1, "#80112233"); }, GSV::ADK_Line, 2,
         "#112233", "label"},
        {"an arrow with new ends", ST_Arrow, [&](int id) { return m_pItems->UpdateAppData(id, two); }, GSV::ADK_Arrow,
         2, "red", ""},
        {"an arrow with three points", ST_Arrow, [&](int id) { return m_pItems->UpdateAppData(id, three); },
         GSV::ADK_Line, 3, "red", ""},
        {"a curve", ST_Arrow, [&](int id) { return m_pItems->UpdateAppData(id, curve, "curve"); }, GSV::ADK_Polyline, 2,
         "red", "curve"},
        {"another colour", ST_Dot, [&](int id) { return m_pItems->UpdateAppData(id, 2, "Blue"); }, GSV::ADK_Point, 1,
         "blue", "label"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.m_szName);
        // Both starts set a flag that no update passes on, so the check below proves that it
        // stays. An arrow starts without a label.
        const int id = c.m_start == ST_Dot ? m_pItems->AddPoint({0, 0, 0}, 5, "red", "label", GSV::ADF_Selectable)
                                           : m_pItems->AddArrow(two, 0, 3, "red", GSV::ADF_Selectable);
        EXPECT_TRUE(c.m_update(id));
        GSV::AppDataItemC item;
        ASSERT_TRUE(m_pItems->GetItem(id, item));
        EXPECT_EQ(item.kind, c.m_kind);
        EXPECT_EQ(item.points.size(), c.m_uPoints);
        EXPECT_EQ(item.colour, c.m_szColour);
        EXPECT_EQ(item.label, StringC(c.m_szLabel));
        EXPECT_EQ(item.flags, GSV::ADF_Selectable);
        // The item is the newest, so the number after it is still free.
        EXPECT_FALSE(c.m_update(id + 1));
    }
}

TEST_F(AppDataTest, SectionViewsTakeCurvesInTheirOwnPlane)
{
    GMP::Polyline3DC profile;  // east and height
    profile.AddSegment(GMP::LineC({0, 0, 400}, {50, 0, 410}));
    GMP::Polyline2DC section;  // x and y
    // With the third value undefined, the height can come from y alone: {5, 102} becomes easting 5
    // and height 102.
    section.AddSegment(GMP::LineC({-5, 101, GMP::UNDEFINED}, {5, 102, GMP::UNDEFINED}));
    GSV::AppDataManagerC* items = m_pMap->GetAppDataManager(GSV::VT_Centreline);
    GSV::AppDataItemC item;
    ASSERT_TRUE(items->GetItem(items->AddPolyline(profile, 0, "red"), item));
    EXPECT_EQ(item.points[1].GetEasting(), 50.0);
    EXPECT_EQ(item.points[1].GetHeight(), 410.0);
    ASSERT_TRUE(items->GetItem(items->AddPolyline(section, 0, "red"), item));
    EXPECT_EQ(item.points[1].GetEasting(), 5.0);
    EXPECT_EQ(item.points[1].GetHeight(), 102.0);
}

TEST_F(AppDataTest, ADirectionArrowOutlivesItsLine)
{
    const int line = m_pItems->AddLine({{0, 0, 0}, {0, 100, 0}}, 0, "red");
    // Without a colour the arrow is black and its line red, so the black path is the arrow's. Once
    // the line is gone the arrow draws nothing, yet it still exists and can be removed.
    const int arrow = m_pItems->AddDirectionArrow(line, 3, 0, 2.0);
    EXPECT_NE(GetPath("black"), "");
    EXPECT_TRUE(m_pItems->RemoveAppData(line));
    EXPECT_EQ(GetPath("black"), "");
    EXPECT_TRUE(m_pItems->RemoveAppData(arrow));
}

}  // namespace
