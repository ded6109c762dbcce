/*
 * Uses a map as an application and its user do: objects go into jobs or feeds, the map is tapped,
 * zoomed and switched between views, and the outcome is read from the selection, the drawing, the
 * state or the signals. Changed data needs no call to the map, which notices it when it is next
 * asked. A map fits its contents until the user takes over. Observers and menu commands run in the
 * middle of a call and may change the items or even end the map, so several tests check what holds
 * afterwards.
 */
#include "GMP_Line.h"
#include "GMP_Polycurve.h"
#include "GSV_ContextMenuCommand.h"
#include "GSV_MapFeed.h"
#include "GSV_MapTest.h"
#include "GSV_NavigationViewManager.h"
#include "GSV_TargetDataProvider.h"
#include "GUI_Screen.h"
#include "OBS_Observer.h"
#include "ODM_DbError.h"
#include "ODM_DbFeature.h"
#include "ODM_DbLayerLink.h"

namespace {

using GSV::CoordPntC;
using GSV::CoordPntVecT;
using GSV::ObjectKeyC;

class MapTest : public MapTestC {
protected:
    // Makes a line of 100 m to the east at the given northing. LineC takes east before north, the
    // reverse of CoordPntC and StoreAt. The new curve is handed to the counting pointer, which
    // owns it from there on. The default job is looked up at each call, so it follows a change of
    // the active job.
    static ODM::DbFeatureRefC MakeLine(const StringC& name, double north, ODM::DbDatabaseC* job = GetJob())
    {
        auto* line = new GMP::Polyline3DC;
        line->AddSegment(GMP::LineC({0, north, 0}, {100, north, 0}));
        return ODM::DbFeatureC::Create(job, name, GMP::RefCountPtrC<GMP::GeometryBaseC>(line));
    }
    /// What can be tapped is what is drawn.
    bool IsDrawn(const ObjectKeyC& key) { return m_pMap->Tap(key); }
};

TEST_F(MapTest, ATapTakesTheNearestOfTheHighestRank)
{
    // 700 m on 720 pixels: 12 pixels are 11.7 m.
    StoreAt("SW", 0, 0);
    StoreAt("NE", 500, 700);
    const auto station = StoreAt("S1", 100, 100);
    const auto line = MakeLine("Kerb", 104);
    // Repeating the first point closes the line and makes it a face that answers taps in its
    // inside as well.
    CoordPntVecT face({200, 300, 0}, {200, 400, 0});
    face.push_back({300, 350, 0});
    face.push_back({200, 300, 0});
    const int triangle = m_pItems->AddLine(face, 0, "red", GSV::ADF_Selectable);
    CoordPntVecT next({200, 400, 0}, {300, 350, 0});
    next.push_back({300, 450, 0});
    next.push_back({200, 400, 0});
    const int neighbour = m_pItems->AddLine(next, 0, "red", GSV::ADF_Selectable);
    const int inFace = m_pItems->AddSymbol({210, 320, 0}, GSV::SYM_Peg, StringC(), GSV::ADF_Selectable);
    // Lies a hair north of the station, so for the tap at north 99 the station is the nearer one.
    // The peg has to win by rank.
    const int peg = m_pItems->AddSymbol({100 + 1e-6, 100, 0}, GSV::SYM_Peg, StringC(), GSV::ADF_Selectable);
    m_pItems->AddSymbol({400, 100, 0}, GSV::SYM_Peg);

    const ObjectKeyC kerb{GetJob(), GSV::OT_Line, line->GetUniqueId()};
    // East comes first here. At (100, 109) the line is 5 m away and the peg 9 m, yet the point
    // ranks higher. At (334, 224) the peg in the face is nearly 20 m off and still beats the face
    // around it. At north 245 the common edge is at east 377.5, so 374 is in the first triangle
    // although the neighbour's edge is close; at 255 it is at 372.5, so 376 is in the second.
    const struct {
        const char* m_szName;
        double m_dEast, m_dNorth;
        std::optional<ObjectKeyC> m_expected;
    } cases[] = {
        {"an item in the place of a job point", 101, 99, GetKey(peg)},
        {"a point further away than a line", 100, 109, GetKey(peg)},
        {"the line alone", 50, 108, kerb},
        {"13 pixels from the line", 50, 104 + 12.7, std::nullopt},
        {"a finger beside a point in a face", 334, 224, GetKey(inFace)},
        {"in a face, far from its edges", 350, 233, GetKey(triangle)},
        {"in a face, close to the neighbour's edge", 374, 245, GetKey(triangle)},
        {"on the other side of that edge", 376, 255, GetKey(neighbour)},
        {"an item that answers no taps", 100, 400, std::nullopt},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.m_szName);
        m_pMap->GetSelection()->Clear();
        EXPECT_EQ(m_pMap->Tap(c.m_dEast, c.m_dNorth), c.m_expected.has_value());
        // An empty selection gives an item with a default key, which is what a miss must leave
        // after the Clear above.
        EXPECT_EQ(m_pMap->GetSelection()->GetItem(0).GetKey(), c.m_expected.value_or(ObjectKeyC()));
    }
    // The application's item is no longer a candidate, so the same tap reaches the station beneath
    // it.
    m_pMap->GetSelection()->SetSelectableTypes({GSV::OT_Point});
    EXPECT_TRUE(m_pMap->Tap(101, 99));
    EXPECT_EQ(m_pMap->GetSelection()->GetItem(0).GetKey(), GetKey(station));
}

TEST_F(MapTest, EachTapTakesTheNextOfThePointsAtOnePlace)
{
    StoreAt("Far", 50, 50);
    StoreAt("A", 0, 0);
    StoreAt("B", 0, 0);
    StoreAt("C", 0, 0);
    std::string tapped;
    const auto tap = [&] {
        EXPECT_TRUE(m_pMap->Tap(0, 0));
        tapped += m_pMap->GetSelection()->GetItem(0).GetName().ToUtf8();
    };
    for (int i = 0; i < 5; ++i) {
        tap();
    }
    // Starts with the point stored last and goes back from there; after A it begins again with C.
    EXPECT_EQ(tapped, "CBACB");

    // Taps go round among equals only. The peg ranks above the three points, so it is taken again
    // and again instead of giving way to them.
    const int peg = m_pItems->AddSymbol({0, 0, 0}, GSV::SYM_Peg, StringC(), GSV::ADF_Selectable);
    for (int i = 0; i < 2; ++i) {
        tap();
        EXPECT_EQ(m_pMap->GetSelection()->GetItem(0).GetKey(), GetKey(peg)) << "what the application put on top";
    }
}

TEST_F(MapTest, ShowsOfTheJobsWhatWasAskedFor)
{
    MakeJob("Design");
    ASSERT_TRUE(Activate("Design", ABL::AppSystemInfoC::JM_RoadJob));
    ODM::DbDatabaseC* const design = GetJob(ABL::AppSystemInfoC::JM_RoadJob);
    const ObjectKeyC point = GetKey(StoreAt("1", 0, 0));
    const ObjectKeyC line{GetJob(), GSV::OT_Line, MakeLine("Kerb", 10)->GetUniqueId()};
    const ObjectKeyC plain{design, GSV::OT_Line, MakeLine("Plain", 20, design)->GetUniqueId()};
    const auto edge = MakeLine("Edge", 30, design);
    const auto surface = ODM::DbFeatureC::Create(design, "Surface", {});
    // The link to a surface makes Edge a road element of that layer. Plain has no link and remains
    // an ordinary line.
    ODM::DbLayerLinkC::Create(surface, edge);
    const ObjectKeyC element{design, GSV::OT_RoadElement, edge->GetUniqueId()};

    // The steps build on each other, so their order matters. Limits stay in force until they are
    // replaced: the hidden line is still missing when the points are switched off. An empty list
    // of objects shows nothing, while ShowAllObjects lifts the limit on objects and the one on
    // types.
    const struct {
        const char* m_szName;
        std::function<void()> m_set;
        bool m_bPoint, m_bLine, m_bPlain, m_bElement;
    } steps[] = {
        {"the job", [] {}, true, true, false, false},
        {"road elements of another", [&] { m_pMap->SetDesignJobs({design}); }, true, true, false, true},
        {"of another layer", [&] { m_pMap->SetLayerIds({surface->GetUniqueId() + 100}); }, true, true, false, false},
        {"of this layer", [&] { m_pMap->SetLayerIds({surface->GetUniqueId()}); }, true, true, false, true},
        {"both jobs whole",
         [&] {
             // The design job is named twice, which must do no harm.
             m_pMap->SetJobs({GetJob(), design, design});
         },
         true, true, true, true},
        {"only points and elements",
         [&] {
             m_pMap->SetObjectTypes({GSV::OT_Point, GSV::OT_RoadElement});
         },
         true, false, false, true},
        {"of them one", [&] { m_pMap->SetObjects({element}); }, false, false, false, true},
        {"none", [&] { m_pMap->SetObjects({}); }, false, false, false, false},
        {"no limits", [&] { m_pMap->ShowAllObjects(); }, true, true, true, true},
        {"one hidden", [&] { m_pMap->SetHiddenObjects({line}); }, true, false, true, true},
        {"the user switches points off", [&] { m_pMap->ShowObjectType(GSV::OT_Point, false); }, false, false, true,
         true},
        {"all back",
         [&] {
             // The user's switch is separate from the types the application asks for; both have to
             // let an object through.
             m_pMap->ShowObjectType(GSV::OT_Point, true);
             m_pMap->SetHiddenObjects({});
         },
         true, true, true, true},
        {"a section view shows no jobs", [&] { m_pMap->ShowView(GSV::VT_CrossSection); }, false, false, false, false},
    };
    for (const auto& step : steps) {
        SCOPED_TRACE(step.m_szName);
        step.m_set();
        EXPECT_EQ(IsDrawn(point), step.m_bPoint);
        EXPECT_EQ(IsDrawn(line), step.m_bLine);
        EXPECT_EQ(IsDrawn(plain), step.m_bPlain);
        EXPECT_EQ(IsDrawn(element), step.m_bElement);
    }
}

/// Of a large job only these are read.
TEST_F(MapTest, ShowsOtherPointsThanBefore)
{
    const auto first = StoreAt("first", 0, 0);
    const auto second = StoreAt("second", 10, 10);
    // Looks for whole names and lists them in the order of this array, not in that of the drawing.
    const auto getNames = [this] {
        const std::string svg = Draw();
        std::string names;
        for (const char* name : {"first", "second", "third", "renamed"}) {
            names += svg.find(">" + std::string(name) + "<") != std::string::npos ? name + std::string(" ") : "";
        }
        return names;
    };
    m_pMap->SetObjects({GetKey(first)});
    EXPECT_EQ(getNames(), "first ");
    m_pMap->SetObjects({GetKey(second)});
    EXPECT_EQ(getNames(), "second ");
    // Stored while the map is limited to another point, so it must stay out now and be found once
    // it is asked for.
    const auto third = StoreAt("third", 20, 20);
    second->SetName("renamed");
    EXPECT_EQ(getNames(), "renamed ");
    m_pMap->SetObjects({GetKey(first), GetKey(third)});
    EXPECT_EQ(getNames(), "first third ");
    m_pMap->ShowAllObjects();
    EXPECT_EQ(getNames(), "first third renamed ");
}

TEST_F(MapTest, APointStoredMeanwhileIsInTheNextDrawing)
{
    StoreAt("first", 0, 0);
    EXPECT_NE(Draw().find(">first<"), std::string::npos);
    // Asking again without a change gives the same number, so a caller can compare numbers to
    // learn whether a new drawing is needed.
    const unsigned revision = m_pMap->GetRevision();
    EXPECT_EQ(m_pMap->GetRevision(), revision);
    // A name made of characters with a meaning in SVG. Unescaped, it would break up the text
    // element.
    StoreAt("<b>&\"", 10, 10);
    EXPECT_NE(m_pMap->GetRevision(), revision);
    const std::string svg = Draw();
    EXPECT_NE(svg.find(">first<"), std::string::npos);
    EXPECT_NE(svg.find(">&lt;b&gt;&amp;&quot;<"), std::string::npos);
}

TEST_F(MapTest, ShowsWhatItHadWhileASourceFails)
{
    // Registers itself for as long as it lives. It is declared in the test and ends before the
    // fixture's map, so without Withdraw the map could go on asking an object that is gone.
    struct FeedC : GSV::MapFeedI {
        FeedC() { Register(this); }
        ~FeedC() override { Withdraw(this); }
        void GetObjects(ODM::DbDatabaseC* job, std::vector<GSV::MapObjectC>& objects) override
        {
            // The call without a job is the one for objects that belong to none. The wall is
            // already in the list when Check throws, so a failure can come with a list that has
            // been partly filled.
            if (job == nullptr) {
                objects.push_back({{nullptr, GSV::OT_Ifc, 7}, "Wall", {{0, 0, 0}, {10, 10, 0}}, {}});
                Check();
            }
        }
        unsigned GetRevision(ODM::DbDatabaseC* job) const override { return job == nullptr ? m_uRevision : 0; }
        void Check() const
        {
            if (m_bFailing) {
                throw ODM::DbErrorC(ODM::DbErrorC::DE_General, "disk I/O error");
            }
        }
        unsigned m_uRevision = 1;
        bool m_bFailing = false;
    } feed;
    const ObjectKeyC wall{nullptr, GSV::OT_Ifc, 7};
    EXPECT_TRUE(IsDrawn(wall));
    // Removes messages from earlier, so that the count below is that of this failure.
    GUI::ScreenC::Instance()->TakeMessages();
    feed.m_bFailing = true;
    // The map reads a source again when its revision changes. Without this step it would keep the
    // old wall and not notice the failure at all.
    ++feed.m_uRevision;
    EXPECT_TRUE(IsDrawn(wall));
    // A second request during the same failure, which must not add a second message.
    Draw();
    EXPECT_EQ(GUI::ScreenC::Instance()->TakeMessages().size(), 1U) << "told once";
    feed.m_bFailing = false;
    ++feed.m_uRevision;
    EXPECT_TRUE(IsDrawn(wall));
}

TEST_F(MapTest, StaysUsableWhenAnotherJobTakesOver)
{
    StoreAt("first", 0, 0);
    Draw();
    MakeJob("Other");
    ASSERT_TRUE(Activate("Other", ABL::AppSystemInfoC::JM_MeasJob));
    // Changing the active job does not switch the map by itself; it goes on drawing the one it
    // had.
    EXPECT_NE(Draw().find(">first<"), std::string::npos) << "until the application sets another one";
    // An empty reference makes the map take the job that is active now, into which the next point
    // is stored.
    m_pMap->SetJob(ABL::JobHelperRefC());
    EXPECT_EQ(Draw().find(">first<"), std::string::npos);
    StoreAt("second", 0, 0);
    EXPECT_NE(Draw().find(">second<"), std::string::npos);
}

TEST_F(MapTest, DrawsGapsAndNoForeignText)
{
    StoreAt("SW", 0, 0);
    StoreAt("NE", 100, 100);
    GMP::Polyline2DC line;
    line.AddSegment(GMP::LineC({10, 50, 0}, {30, 50, 0}));
    line.AddSegment(GMP::LineC({70, 50, 0}, {90, 50, 0}));
    m_pItems->AddPolyline(line, 0, "lime", "label");
    const std::string path = GetPath("lime");
    // The pieces do not touch, so each starts with its own M. A single M with three L would draw a
    // line across the gap from 30 to 70.
    EXPECT_EQ(std::ranges::count(path, 'M'), 2) << path;
    EXPECT_EQ(std::ranges::count(path, 'L'), 2) << path;

    // The text is no colour; written as it stands, it would close the attribute and open another.
    // The line is drawn in black instead.
    m_pItems->AddLine({{10, 10, 0}, {20, 20, 0}}, 0, "red\" onload=\"alert(1)");
    EXPECT_EQ(Draw().find("onload"), std::string::npos);
    EXPECT_NE(GetPath("black"), "");
}

TEST_F(MapTest, FitsUntilTheUserZooms)
{
    // With nothing to look at, neither call counts as the user's choice, so the map still fits
    // when the first points arrive.
    EXPECT_NO_FATAL_FAILURE(m_pMap->Zoom(2.0, 0, 0)) << "nothing there";
    m_pMap->Pan(5, 5);
    StoreAt("1", 5'200'000, 600'000);
    const double alone = GetScale();
    EXPECT_LT(alone, 600.0) << "a point alone has surroundings";
    StoreAt("2", 5'200'050, 600'000);
    // The contents get 90 % of the 600 pixels: 50 m on 540 pixels are 10.8 per metre.
    EXPECT_NEAR(GetScale(), 600 * 0.9 / 50, 1e-9);

    // 20 km long but left out of the fit, or the scale would drop to 0.027.
    m_pItems->AddLine({{5'190'000, 600'000, 0}, {5'210'000, 600'000, 0}}, 0, "red", GSV::ADF_NoFit);
    m_pItems->AddLine({{5'200'000, 600'000, 0}, {5'200'010, 600'000, 0}}, 0, "red");
    EXPECT_NEAR(GetScale(), 600 * 0.9 / 50, 1e-9);
    // Without an argument just the application's items count, 10 m and so 54 pixels per metre.
    // Given the job, its 50 m count again.
    m_pMap->Fit();
    EXPECT_NEAR(GetScale(), 600 * 0.9 / 10, 1e-9) << "to the application's items";
    m_pMap->Fit({GetJob()});
    EXPECT_NEAR(GetScale(), 600 * 0.9 / 50, 1e-9);

    // From here the user decides: 43.2 pixels per metre, unmoved by a point 100 km away.
    m_pMap->Zoom(4.0, 600'010, 5'200'020);
    EXPECT_NEAR(GetScale(), 4 * 600 * 0.9 / 50, 1e-9);
    StoreAt("3", 5'300'000, 600'000);
    EXPECT_NEAR(GetScale(), 4 * 600 * 0.9 / 50, 1e-9) << "stays where the user looks";
    m_pItems->Clear();
    m_pMap->Fit();
    EXPECT_NEAR(GetScale(), 4 * 600 * 0.9 / 50, 1e-9) << "nothing to fit to";
    // Halving 200 times without a limit would bring the scale down to about 1e-59.
    for (int i = 0; i < 200; ++i) {
        m_pMap->Zoom(0.5, 600'010, 5'200'020);
    }
    EXPECT_GT(GetScale(), 1e-6);
    // Gives the map back to fitting, now with the third point: 540 pixels for 100 km.
    m_pMap->ZoomAll();
    EXPECT_NEAR(GetScale(), 600 * 0.9 / 100'000, 1e-9);
}

TEST_F(MapTest, AClosedMenuLeavesTheMapFitting)
{
    StoreAt("SW", 0, 0);
    StoreAt("NE", 50, 50);
    m_pMap->OpenContextMenu(10, 10);
    // A pan by nothing is no move. If it counted, the map would stay where it is and the new point
    // would lie outside.
    m_pMap->Pan(0, 0);
    StoreAt("Far", 500, 500);
    EXPECT_NEAR(GetScale(), 600 * 0.9 / 500, 1e-9);
}

// Writes down when it runs and when it is deleted, so that a test can check the order. It keeps a
// reference to the log, which therefore has to outlive it. It can run only once a map has been
// set.
class CommandC : public GSV::ContextMenuCommandI {
public:
    CommandC(std::string& log, bool enabled, std::function<void()> run = {})
        : m_log(log), m_bEnabled(enabled), m_run(std::move(run))
    {
    }
    ~CommandC() override { m_log += "deleted "; }
    void SetGsvCtrl(GSV::GeospatialViewCtrlC* map) override { m_pMap = map; }
    bool CanExecute() const override { return m_bEnabled && m_pMap != nullptr; }
    bool Execute() override
    {
        m_log += "run ";
        if (m_run) {
            m_run();
        }
        // Uses members after m_run, which may have ended the map. The command therefore has to
        // outlive that call.
        m_log += "end ";
        return true;
    }

private:
    std::string& m_log;
    bool m_bEnabled;
    std::function<void()> m_run;
    GSV::GeospatialViewCtrlC* m_pMap = nullptr;
};

TEST_F(MapTest, WhatComesOfATapDoesNotMoveTheMap)
{
    StoreAt("SW", 0, 0);
    StoreAt("NE", 500, 700);
    int shown = 0;
    // Replaces the items during the tap with a line that is larger than what the map showed. A map
    // that fitted again would slip away under the user's finger.
    OBS::ObserverC observer([&](int, int) {
        m_pItems->Clear();
        shown = m_pItems->AddLine({{0, 0, 0}, {600, 800, 0}}, 0, "red");
    });
    observer.Attach(m_pMap->GetSelection()->GetSubject());
    Draw();
    const auto before = GetState()["window"];
    ASSERT_TRUE(m_pMap->Tap(0, 0));
    // Makes sure that the observer was called; otherwise the comparison below would prove nothing.
    ASSERT_NE(shown, 0);
    Draw();
    EXPECT_EQ(GetState()["window"], before);
    m_pMap->Pan(10, 0);
    EXPECT_EQ(GetScale(), before["scale"]);
}

// The other side of the test before: a tap holds the map just while most of the contents are in
// view. With a point ten times as far out, it fits again at a tenth of the scale.
TEST_F(MapTest, ATappedMapFitsAgainWhenMostIsElsewhere)
{
    StoreAt("SW", 0, 0);
    StoreAt("NE", 500, 700);
    const double scale = GetScale();
    ASSERT_TRUE(m_pMap->Tap(0, 0));
    StoreAt("Far", 5000, 7000);
    EXPECT_NEAR(GetScale(), scale / 10.0, 1e-9);
}

TEST_F(MapTest, TheMenuRunsCommandsThatMayEndTheMap)
{
    std::string log;
    // Lives on the stack, so the map must not take it over when it refuses the entry. An accepted
    // command belongs to the map and is made with new.
    CommandC orphan(log, true);
    EXPECT_FALSE(m_pMap->AddContextMenuItem(&orphan, "Lost", 1, 77)) << "no such heading";
    EXPECT_TRUE(m_pMap->AddContextMenuItem(new CommandC(log, false), "Never", 2));
    // Without a command and a text the entry is a separator; with a text it is a heading, whose
    // number 77 the next call names as its parent.
    EXPECT_TRUE(m_pMap->AddContextMenuItem(nullptr, "", -1));
    EXPECT_TRUE(m_pMap->AddContextMenuItem(nullptr, "More", 77));
    EXPECT_TRUE(m_pMap->AddContextMenuItem(new CommandC(log, true, [this] { m_pMap.reset(); }), "Leave", 3, 77));

    EXPECT_FALSE(m_pMap->ChooseMenuEntry(3)) << "not open";
    std::string enabled;
    for (const GSV::MenuEntryC& entry : m_pMap->OpenContextMenu(600, 5200)) {
        enabled += entry.enabled ? '1' : '0';
    }
    // Never is disabled by its command, while the separator and the heading count as enabled
    // although neither can be chosen.
    EXPECT_EQ(enabled, "0111");
    EXPECT_TRUE(GetState().contains("menu"));
    m_pMap->Tap(0, 0);
    EXPECT_FALSE(GetState().contains("menu")) << "a tap beside it closes it";

    m_pMap->OpenContextMenu(600, 5200);
    // A disabled command, the separator, the heading and an index past the end. The refusals leave
    // the menu open, or entry 3 could not be chosen next.
    for (const unsigned index : {0U, 1U, 2U, 99U}) {
        EXPECT_FALSE(m_pMap->ChooseMenuEntry(index)) << index;
    }
    EXPECT_TRUE(m_pMap->ChooseMenuEntry(3));
    EXPECT_EQ(m_pMap, nullptr);
    // Leave writes run and ends the map, which deletes Never; then it writes end and is deleted
    // itself. The orphan is still alive at this point and so is not in the log.
    EXPECT_EQ(log, "run deleted end deleted ") << "the one that runs goes last";
}

TEST_F(MapTest, TheMenuKnowsItsPlaceInEachView)
{
    // Two points of the same height: the oblique view shows them on its ground.
    StoreAt("1", 1000, 500, 40);
    StoreAt("2", 1100, 700, 40);
    for (const auto view : {GSV::VT_Plan, GSV::VT_Orbital}) {
        SCOPED_TRACE(view);
        m_pMap->ShowView(view);
        m_pMap->GetSelection()->Clear();
        // The oblique view shortens northings by the cosine, so 1100 is drawn at about 907.9. The
        // tap proves that the point is there, and the menu has to turn the place back into 1100.
        const double up = view == GSV::VT_Plan ? 1.0 : std::cos(0.6);
        ASSERT_TRUE(m_pMap->Tap(700, 1100 * up));
        m_pMap->OpenContextMenu(700, 1100 * up);
        EXPECT_NEAR(m_pMap->GetMenuPlace().GetNorthing(), 1100, 1e-9);
        EXPECT_EQ(m_pMap->GetMenuPlace().GetEasting(), 700);
    }
    m_pMap->ShowView(GSV::VT_CrossSection);
    // In a section the two numbers are easting and height and are taken as they are.
    m_pMap->OpenContextMenu(-3.5, 412);
    EXPECT_EQ(m_pMap->GetMenuPlace().GetEasting(), -3.5);
    EXPECT_EQ(m_pMap->GetMenuPlace().GetHeight(), 412);
}

TEST_F(MapTest, TellsWhenAViewIsShownAndWhenItIsDrawn)
{
    std::string log;
    OBS::ObserverC shown([&](int, int view) {
        // The map must have changed its type before it tells of the new view.
        EXPECT_EQ(m_pMap->GetViewType(), view);
        log += "shown" + std::to_string(view) + " ";
    });
    OBS::ObserverC drawn([&](int, int view) { log += "drawn" + std::to_string(view) + " "; });
    OBS::ObserverC hidden([&](int, int view) { log += "hidden" + std::to_string(view) + " "; });
    shown.Attach(m_pMap->GetShownSubject());
    drawn.Attach(m_pMap->GetSubject());
    hidden.Attach(m_pMap->GetHiddenSubject());
    // Offering a view sends no signal; the log starts with OnShow.
    m_pMap->OfferViewType(GSV::VT_CrossSection);
    m_pMap->OnShow();
    m_pMap->ShowView(GSV::VT_CrossSection);
    // Shows the same view again, which must stay silent.
    m_pMap->ShowView(GSV::VT_CrossSection);
    m_pMap->OnHide();
    // Shown comes before drawn. Leaving view 0 for view 4 does not count as hiding it; that signal
    // comes with OnHide.
    EXPECT_EQ(log, "shown0 drawn0 shown4 drawn4 hidden4 ");

    log.clear();
    m_pMap->ShowAllXSectionLayers(true);
    EXPECT_TRUE(m_pMap->AreAllXSectionLayersVisible());
    EXPECT_EQ(log, "shown4 drawn4 ");

    // Ends the map while ShowView is still at work, so that call must not touch the map after the
    // signal.
    OBS::ObserverC end([&](int, int) { m_pMap.reset(); });
    end.Attach(m_pMap->GetShownSubject());
    m_pMap->ShowView(GSV::VT_Plan);
    EXPECT_EQ(m_pMap, nullptr);
}

TEST_F(MapTest, FollowsTheTarget)
{
    struct ProviderC : GSV::TargetDataProviderC {
        bool GetTargetData(SDI::PositionC& target) override
        {
            target.SetCoordinates(m_place);
            // False means that there is no target, whatever place was set.
            return m_bThere;
        }
        SDI::CoordinatePointC m_place{50, 50, 0};
        bool m_bThere = false;
    };
    StoreAt("SW", 0, 0);
    StoreAt("NE", 100, 100);
    const auto provider = std::make_shared<ProviderC>();
    m_pMap->SetTargetDataProvider(provider);
    const std::string without = GetPath("#1060c0");
    provider->m_bThere = true;
    const unsigned revision = m_pMap->GetRevision();
    EXPECT_EQ(without, "");
    // The target is in the middle of the extent and so in the middle of the window: 400 and 300
    // pixels, written in tenths.
    EXPECT_EQ(GetPath("#1060c0").substr(0, 10), "M4000 3000");
    // A move of one millimetre is enough for a new revision.
    provider->m_place = {50, 50.001, 0};
    EXPECT_NE(m_pMap->GetRevision(), revision);
}

TEST_F(MapTest, GuidesInTheUsersUnits)
{
    MAT::StakeCalculatorC* calculator = m_pMap->GetNavigationViewManager()->GetStakeCalculator();
    EXPECT_EQ(GetState()["navigation"], nlohmann::json::object());
    calculator->SetCurrentPoint({100, 200, 0}, true);
    calculator->SetStakePoint({98, 203, 0}, true);
    // The stake is 3 m ahead and 2 m to the left, which is a negative right. The panel shows the
    // side with an arrow and leaves out the sign.
    nlohmann::json guidance = GetState()["navigation"];
    EXPECT_NEAR(guidance["forward"], 3.0, 1e-9);
    EXPECT_NEAR(guidance["right"], -2.0, 1e-9);
    // The arrow takes three bytes in UTF-8, so nine bytes reach to the end of 2.000.
    EXPECT_EQ(guidance["panel"][1]["text"].get<std::string>().substr(0, 9), "← 2.000") << guidance;
    MAT::StakeDeltaC deltas;
    deltas.SetDeltaHeight(-0.025);
    calculator->SetDeltas(deltas);
    guidance = GetState()["navigation"];
    EXPECT_EQ(guidance["height"], -0.025);
    // Rounds to nothing at three decimals; printed directly, it would read -0.000.
    deltas.SetDeltaHeight(-0.0004);
    calculator->SetDeltas(deltas);
    EXPECT_NE(GetState()["navigation"].dump().find("ΔH 0.000 m"), std::string::npos);
    calculator->Enable(false);
    EXPECT_EQ(GetState()["navigation"], nlohmann::json::object());
}

TEST_F(MapTest, RefusesCallsThatMakeNoSense)
{
    StoreAt("1", 0, 0);
    Draw();
    // Texts that are no JSON, no array, short of values or with too many, of the wrong type or out
    // of range. View 4 is the cross section, which other tests show by a direct call but which is
    // not offered here.
    for (const char* call :
         {"", "[]", "{}", "[1,2]", R"(["Tap",1])", R"(["Tap",1,"a","b"])", R"(["Tap",1,{"type":"x","id":[]}])",
          R"(["Tap",1,{"type":99,"id":1,"job":7}])", R"(["ChooseMenuEntry",1,-1])", R"(["ShowView",1,1e300])",
          R"(["ShowView",1,4])", R"(["ShowObjectType",1,-3,1])", R"(["Explode",1])"}) {
        // Fresh for each call, so the text checked below comes from this refusal and not from an
        // earlier one.
        std::string error;
        EXPECT_FALSE(m_pMap->Act(call, error)) << call;
        EXPECT_NE(error, "") << call;
    }
    std::string error;
    // After all the refusals the map still takes proper calls.
    EXPECT_TRUE(m_pMap->Act(R"(["Tap",1,0,0])", error)) << error;
    EXPECT_TRUE(m_pMap->Act(R"(["Zoom",1,2,0,0])", error)) << error;
}

}  // namespace
