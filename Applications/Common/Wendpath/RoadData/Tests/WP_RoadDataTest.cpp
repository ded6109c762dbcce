// The screens for road data as a surveyor uses them, on the sample road: axis with a bearing of 40° from 600000,
// 5200000 at 1+000; 300 m straight, then a clothoid of 80 m into an arc of 250 m with radius 300; from 420.000 up with
// 2.5 %, after 400 m a summit curve of 220 m with radius 4000 to -3 %. The road falls to both sides with 2.5 %.

#include "GSV_GeospatialViewCtrl.h"
#include "ODM_DbLayerLink.h"
#include "WP_SetoutTest.h"
#include "WP_ViewEditDataController.h"

namespace WP {
namespace {

// Keys are numbered from 0, so ["Key", 3] in the longer scripts below is F4.
constexpr const char* F1 = R"([["Key", 0]])";
constexpr const char* F2 = R"([["Key", 1]])";
constexpr const char* F3 = R"([["Key", 2]])";
constexpr const char* F4 = R"([["Key", 3]])";
constexpr const char* F5 = R"([["Key", 4]])";

class RoadDataTest : public SetoutTestC {
protected:
    RoadDataTest() { UseSampleRoad(); }

    static void Open() { Run(new ViewEditDataControllerC); }
    // Pages count from 0. The view normally has its values on 0, the list across the road on 1 and
    // the map on 2.
    static void ShowPage(int page) { Act("[[\"Tab\", " + std::to_string(page) + "]]"); }

    /// All lines of the screen that have a text.
    static std::string GetValues()
    {
        // A control with an empty text is left out together with its label, so a value that
        // vanishes shortens the result.
        std::string values;
        const auto screen = GetScreen();
        for (const auto& ctrl : screen["ctrls"]) {
            if (ctrl.contains("label") && ctrl.value("text", "") != "") {
                values += std::string(ctrl["label"]) + " " + std::string(ctrl["text"]) + "; ";
            }
        }
        return values;
    }
    /// First cells of the rows, each with the one asked for; the chosen row has a star.
    static std::string GetTable(unsigned column)
    {
        // Column 0 is the name. In the list across the road 1 is the offset, 2 the height above
        // the axis and 3 the height itself.
        std::string table;
        const auto list = GetCtrl("#0");
        for (const auto& row : list["rows"]) {
            table += std::string(row["cells"][0]) + " " + std::string(row["cells"][column]) +
                     (row["row"] == list["selected"] ? "*; " : "; ");
        }
        return table;
    }
    static GSV::GeospatialViewCtrlC& GetMap()
    {
        // The map has to be on the screen, so a test goes to its page first. The cast throws
        // std::bad_cast if the map is of another type.
        return dynamic_cast<GSV::GeospatialViewCtrlC&>(*GUI::ScreenC::Instance()->GetMap("#0"));
    }
    static unsigned GetLineId(const StringC& name)
    {
        return ODM::DbFeatureC::Find(GetJob(ABL::AppSystemInfoC::JM_RoadJob), name)->GetUniqueId();
    }

    /// Flags of each line in each layer, and chainage shifts: all that the screens may change.
    static std::string GetDesign()
    {
        // One text line per layer: its name, then the flags of its links in their order. Flags add
        // up, so 12 is an axis (4) that is left out (8). The text holds names and flags only; a
        // shifted chainage shows in the fields of the screens.
        std::string design;
        ODM::DbDatabaseC* const job = GetJob(ABL::AppSystemInfoC::JM_RoadJob);
        for (auto hit = ODM::DbLayerExtentC(job).Query(); !hit.IsAtEnd(); hit.Next()) {
            const ODM::DbFeatureRefC layer = hit.Get();
            design += layer->GetName().ToUtf8() + ":";
            for (const ODM::DbLayerLinkRefC& link : layer->GetLayerLinks()) {
                design += " " + std::to_string(link->GetFlags());
            }
            design += "\n";
        }
        return design;
    }
};

/// A layer of lines that run north beside each other, as offices deliver them. The first one is the axis, from chainage
/// 0 on.
class PoorDesignTest : public RoadDataTest {
protected:
    using PathsT = std::vector<std::vector<GMP::Point3DC>>;

    // The base class has set up the sample road by now, so OpenAt has to choose this layer by
    // name.
    PoorDesignTest() : m_layer(ODM::DbFeatureC::Create(GetJob(ABL::AppSystemInfoC::JM_RoadJob), "Poor", {})) {}

    // Each path becomes a part of its own with straight segments from point to point, so n points
    // give n - 1 segments. The space between two paths is a gap in the line.
    void Add(const char* name, const PathsT& paths)
    {
        auto* const line = new GMP::Polyline3DC;
        const GMP::RefCountPtrC<GMP::GeometryBaseC> geometry(line);
        for (const auto& path : paths) {
            GMP::PathC part;
            for (std::size_t i = 1; i < path.size(); ++i) {
                part.AddSegment(GMP::LineC(path[i - 1], path[i]));
            }
            line->AddPath(part);
        }
        ODM::DbFeatureRefC feature = ODM::DbFeatureC::Create(m_layer.GetDatabase(), name, geometry);
        ODM::DbLayerLinkRefC link = ODM::DbLayerLinkC::Create(m_layer, feature);
        // The count includes the link just made, so only the first call gets here: add the axis
        // before the other lines.
        if (m_layer->GetLayerLinks().size() == 1) {
            feature.SetStartStation(0);
            link.SetFlags(ODM::DbLayerLinkC::LLF_Centreline);
        }
    }
    void OpenAt(const char* chainage, const char* step)
    {
        Open();
        // The order matters: choosing a layer sets the chainage back to the layer's start, so the
        // chainage is entered after it. F4 then opens the view, and page 1 is the list.
        Act(std::string(R"([["Choose", 2, "Poor"], ["Enter", 5, ")") + chainage + R"("], ["Enter", 6, ")" + step +
            R"("], ["Key", 3], ["Tab", 1]])");
    }

    ODM::DbFeatureRefC m_layer;
};

TEST_F(PoorDesignTest, GapsEarlyEndsAndNoHeights)
{
    const double none = GMP::UNDEFINED;
    // Two parts that rise 1 %, with nothing between 100 and 130. At 90 the axis has 100 + 0.9 =
    // 100.9 and the edge, 1 m lower, 99.9.
    Add("Axis", {{{0, 0, 100}, {0, 100, 101}}, {{0, 130, 101.3}, {0, 300, 103}}});
    Add("Edge", {{{4, 0, 99}, {4, 200, 101}}});
    Add("Edge again", {{{4, 0, 99}, {4, 200, 101}}});
    Add("Kerb in plan", {{{5, 0, none}, {5, 300, none}}});
    OpenAt("90", "20");
    EXPECT_EQ(GetTable(3), "Axis 100.900*; Edge 99.900; Edge again 99.900; Kerb in plan ----; ");
    Act(F3);  // there is no axis at 110
    // 90 + 20 falls in the gap, so the step lands where the axis goes on.
    EXPECT_EQ(GetTitle(), "0+130.000");
    EXPECT_EQ(GetTable(3), "Axis 101.300*; Edge 100.300; Edge again 100.300; Kerb in plan ----; ");

    // The gap counts as an element.
    Act(F4);
    // Among the elements field 9 is the length, here 300 - 130. In the view the same number is the
    // field for the chainage.
    EXPECT_EQ(GetText(9), "170.000");
    Act(F2);
    EXPECT_EQ(GetText(2) + " " + GetText(8) + " " + GetText(9), "0+100.000 --- 30.000");
    EXPECT_EQ(GetScreen()["info"], "The line has a gap at this chainage.");
    Act(F2);
    EXPECT_EQ(GetText(2) + " " + GetText(8) + " " + GetText(9), "0+000.000 Straight 100.000");
    Act(F1);

    // Behind the end of the edge nothing of it is shown.
    Act(R"([["Tab", 0], ["Enter", 9, "250"], ["Tab", 1]])");
    // The axis has 101.3 + 1.2 here. Both edges end at 200; the kerb goes on to 300 and stays in
    // the list although it has no height.
    EXPECT_EQ(GetTable(3), "Axis 102.500*; Kerb in plan ----; ");
    ShowPage(2);
    for (const auto view : {GSV::VT_CrossSection, GSV::VT_Centreline, GSV::VT_Plan}) {
        GetMap().ShowView(view);
        EXPECT_FALSE(GetMap().GetSvg(390, 600).empty());
    }
}

TEST_F(PoorDesignTest, Hairpin)
{
    // Up, 20 m to the right, and back down; the edge always 4 m to the right of travel.
    Add("Axis", {{{0, 0, 100}, {0, 100, 101}, {20, 100, 101.2}, {20, 0, 102.2}}});
    // A line square to either leg of the axis meets the edge twice, 4 m and 16 m away; the near
    // one has to win.
    Add("Edge", {{{4, 0, 99}, {4, 96, 100}, {16, 96, 100.1}, {16, 0, 101.1}}});
    OpenAt("50", "100");
    EXPECT_EQ(GetTable(1), "Axis 0.000*; Edge 4.000; ");
    Act(F3);
    EXPECT_EQ(GetTitle(), "0+150.000");
    EXPECT_EQ(GetTable(1), "Axis 0.000*; Edge 4.000; ");
    // 150 is 30 m down the last leg, at y = 70. There the edge is 26 m past its corner at y = 96,
    // on a leg of 96 m that rises 1 m.
    EXPECT_NEAR(std::stod(std::string(GetCtrl("#0")["rows"][1]["cells"][3])), 100.1 + 26.0 / 96.0, 0.001);
}

TEST_F(PoorDesignTest, AnAxisWithoutHeights)
{
    Add("Axis", {{{0, 0, GMP::UNDEFINED}, {0, 300, GMP::UNDEFINED}}});
    Add("Left", {{{-4, 0, 99}, {-4, 300, 99}}});
    Add("Right", {{{4, 0, 99}, {4, 300, 99}}});
    OpenAt("100", "10");
    // Differences need the height of the axis, so all are missing, while the other lines keep
    // their own heights in the next column.
    EXPECT_EQ(GetTable(2), "Left ----; Axis ----*; Right ----; ");
    EXPECT_EQ(GetTable(3), "Left 99.000; Axis ----*; Right 99.000; ");
    ShowPage(2);
    GetMap().ShowView(GSV::VT_CrossSection);
    // With no axis height to count from, the section holds the height itself and not a difference.
    EXPECT_EQ(nlohmann::json::parse(GetMap().GetJson())["items"].back()["points"][0][2], 99.0);
    ShowPage(0);
    EXPECT_EQ(GetText(4), "");
}

TEST_F(RoadDataTest, AlongTheRoad)
{
    Open();
    EXPECT_EQ(GetValues(),
              "Road job Site; Layer Road surface; Number of lines 5; Centreline Centreline; Chainage 1+000.000; "
              "Chainage step 10.000; ");
    Act(R"([["Enter", 5, "1100"], ["Enter", 6, "100"], ["Key", 3]])");
    EXPECT_EQ(GetTitle(), "1+100.000");
    // 100 m at 40° add 64.279 to the easting and 76.604 to the northing, 2.5 % adds 2.5 to 420,
    // and 40° are 44.4444 gon.
    EXPECT_EQ(GetValues(),
              "Line Centreline; Chainage 1+100.000; Easting 600064.279; Northing 5200076.604; Height 422.500; "
              "Tangent 44.4444; Element Straight; Offset 0.000; ");
    // F5 switches from plan to height: field 5 goes from the tangent to the slope in percent,
    // field 8 from the offset to the height above the axis.
    Act(F5);
    EXPECT_EQ(GetText(5), "2.50");
    EXPECT_EQ(GetText(8), "0.000");

    ShowPage(1);
    EXPECT_EQ(GetTable(1),
              "Road surface -4.5 -4.500; Road surface -3.5 -3.500; Centreline 0.000*; "
              "Road surface 3.5 3.500; Road surface 4.5 4.500; ");
    const auto rows = GetCtrl("#0")["rows"];
    for (const auto& row : rows) {
        // At 4.5 m the road is 0.1125 lower, which three decimals cannot hold; hence a tolerance a
        // little over half a unit of the last place.
        const double falls = 0.025 * std::abs(std::stod(std::string(row["cells"][1])));
        EXPECT_NEAR(std::stod(std::string(row["cells"][2])), -falls, 0.0006);
        EXPECT_NEAR(std::stod(std::string(row["cells"][3])), 422.5 - falls, 0.0006);
    }
    // Row 4 is the last of five. The choice has to hold on the first page and through the step
    // that follows.
    Act(R"([["Choose", "#0", 4]])");
    ShowPage(0);
    EXPECT_EQ(GetText(1), "Road surface 4.5");
    EXPECT_NEAR(std::stod(GetText(8)), -0.1125, 0.0006);

    Act(F3);
    EXPECT_EQ(GetTitle(), "1+200.000");
    EXPECT_EQ(GetText(1), "Road surface 4.5");
    Act(F2);
    Act(F2);
    EXPECT_EQ(GetTitle(), "1+000.000");
    // Takes away earlier messages, so that the next check sees only what F2 causes.
    TakeMessages();
    Act(F2);  // the road begins here
    EXPECT_EQ(GetTitle(), "1+000.000");
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{6603});

    Act(R"([["Enter", 9, "1150"]])");
    Act(F1);
    EXPECT_EQ(GetText(5), "1+150.000");
    // The step is entered before the layer, so the checks show that a new layer resets the
    // chainage but not the step.
    Act(R"([["Enter", 6, "25"], ["Choose", 2, "Subgrade"]])");
    EXPECT_EQ(GetText(5), "1+000.000") << "each layer is entered at its start";
    EXPECT_EQ(GetText(6), "25.000");
}

TEST_F(RoadDataTest, OpensOnlyAtAPlaceThatTheUserMeans)
{
    // AnswerNext takes a mask with one bit per key.
    constexpr int cancel = 1 << GUI::F6;
    Open();
    Act(R"([["Enter", 5, "2375"], ["Key", 3]])");  // there twice
    EXPECT_EQ(GetScreen()["keys"][3], nullptr) << "keys of the screen behind the list";
    // Takes the second of the two places; its easting tells it from the first one later.
    Act(R"([["Choose", "#0", 1], ["Key", 0]])");
    EXPECT_EQ(GetTitle(), "2+375.000");
    const std::string easting = GetText(2);
    Act(F1);
    GUI::ScreenC::Instance()->AnswerNext(cancel);
    Act(F4);
    EXPECT_EQ(GetText(5), "2+375.000") << "still here";
    // F1 without a choice, so the list has to come up with the place that was taken last time.
    GUI::ScreenC::Instance()->AnswerNext(1 << GUI::F1);
    Act(F4);
    EXPECT_EQ(GetText(2), easting) << "the same place as the last time";

    Act(R"([["Enter", 9, ""]])");
    // An empty entry is dropped, and the chainage stays as it was.
    EXPECT_EQ(GetText(9), "2+375.000");
    Act(F1);
    TakeMessages();
    Act(R"([["Enter", 5, ""], ["Key", 3]])");
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{6603});
}

TEST_F(RoadDataTest, ElementsOfTheAxis)
{
    Open();
    // The first F4 opens the view, the second one the elements. 1310 lies in the clothoid, which
    // runs from 1300 to 1380.
    Act(R"([["Enter", 5, "1310"], ["Key", 3], ["Key", 3]])");
    const auto expectElement = [](const std::string& chainage, const std::string& type, const std::string& radius,
                                  const std::string& length) {
        EXPECT_EQ(GetText(2), chainage);
        EXPECT_EQ(GetText(8), type);
        EXPECT_EQ(GetText(7), radius);
        EXPECT_EQ(GetText(9), length);
    };
    EXPECT_EQ(GetTitle(), "Start of the element");
    // No radius where the clothoid leaves the straight; further down, at its other end, it has the
    // 300 of the arc.
    expectElement("1+300.000", "Clothoid in", "", "80.000");
    Act(F4);
    EXPECT_EQ(GetTitle(), "End of the element");
    expectElement("1+380.000", "Clothoid in", "300.000", "80.000");
    Act(F3);
    // A step keeps the end that is shown: 1380 + 250 = 1630.
    expectElement("1+630.000", "Arc", "300.000", "250.000");
    Act(F2);
    Act(F2);
    expectElement("1+300.000", "Straight", "", "300.000");
    Act(F2);  // nothing before it
    expectElement("1+300.000", "Straight", "", "300.000");

    ShowPage(1);
    // The profile has its own choice of end, so it begins at the start although the plan shows the
    // end.
    EXPECT_EQ(GetTitle(), "Start of the element");
    expectElement("1+000.000", "Straight", "", "400.000");
    EXPECT_EQ(GetText(6), "2.50");
    Act(F3);
    // The curve begins at 420 + 2.5 % of 400 m = 430. Its length is 4000 times the change of
    // slope, 0.055, which gives 220; the radius of a summit is negative.
    expectElement("1+400.000", "Parabola", "-4000.000", "220.000");
    EXPECT_EQ(GetText(5), "430.000");
}

TEST_F(RoadDataTest, ChangesTheLayerAndNothingElse)
{
    // 4: axis, 8: left out. The axis belongs to three layers.
    ASSERT_EQ(GetDesign(), "Road surface: 4 0 0 0 0\nBase course: 12 0 0 0\nSubgrade: 12 0 0 0\n");
    Open();
    Act(F3);
    EXPECT_EQ(GetTitle(), "Road surface");
    EXPECT_EQ(GetTable(1),
              "Centreline Centreline*; Road surface -4.5 ; Road surface -3.5 ; Road surface 3.5 ; "
              "Road surface 4.5 ; ");
    // On this page F5 leaves the chosen line out.
    Act(R"([["Choose", "#0", 1], ["Key", 4]])");
    EXPECT_EQ(GetTable(2),
              "Centreline Yes; Road surface -4.5 No*; Road surface -3.5 Yes; Road surface 3.5 Yes; "
              "Road surface 4.5 Yes; ");
    ShowPage(1);
    EXPECT_EQ(GetValues(), "Centreline Centreline; Start chainage 1+000.000; End chainage 2+950.000; ");
    Act(R"([["Enter", 2, "1500"]])");
    // The length of 1950 stays, so the end moves along: 1500 + 1950 = 3450.
    EXPECT_EQ(GetText(3), "3+450.000");
    Act(R"([["Escape"]])");
    EXPECT_EQ(GetDesign(), "Road surface: 4 0 0 0 0\nBase course: 12 0 0 0\nSubgrade: 12 0 0 0\n") << "nothing yet";

    Act(F3);
    // The same changes again, now closed with F1, which stores them. Only the second link of this
    // layer gets the 8.
    Act(R"([["Tab", 0], ["Choose", "#0", 1], ["Key", 4], ["Tab", 1], ["Enter", 2, "1500"], ["Key", 0]])");
    EXPECT_EQ(GetDesign(), "Road surface: 4 8 0 0 0\nBase course: 12 0 0 0\nSubgrade: 12 0 0 0\n");
    EXPECT_EQ(GetText(5), "1+500.000");
    Act(R"([["Choose", 2, "Base course"]])");
    EXPECT_EQ(GetText(5), "1+500.000") << "the line is shifted for every layer that uses it";
    EXPECT_EQ(m_pWizard->GetLayerCount(), 3U);
    RCL::ChainageInfoC info;
    // The shift has to reach the wizard's chainage line, not only the screens.
    EXPECT_TRUE(m_pWizard->GetChainageStringline()->GetChainageInfo(info));
    EXPECT_EQ(info.start.GetDbl(), 1500.0) << "who stakes next";

    // Back to the design.
    Act(R"([["Key", 2], ["Tab", 1], ["Key", 3], ["Key", 0]])");
    // On the chainage page F4 has brought back the start from the design, and F1 has stored it.
    EXPECT_EQ(GetText(5), "1+000.000");
}

TEST_F(RoadDataTest, AnotherAxis)
{
    Open();
    Act(R"([["Enter", 5, "1100"], ["Key", 2], ["Tab", 0], ["Choose", "#0", "Road surface 4.5"], ["Key", 3]])");
    EXPECT_EQ(GetTable(1),
              "Centreline ; Road surface -4.5 ; Road surface -3.5 ; Road surface 3.5 ; "
              "Road surface 4.5 Centreline*; ");
    Act(F1);
    // The 4 moves from the first link to the last, in this layer only.
    EXPECT_EQ(GetDesign(), "Road surface: 0 0 0 0 4\nBase course: 12 0 0 0\nSubgrade: 12 0 0 0\n");
    EXPECT_EQ(GetText(4), "Road surface 4.5");
    EXPECT_EQ(GetText(5), "0+000.000") << "1+100 of the axis before is another place";
    Act(R"([["Enter", 5, "100"], ["Key", 3], ["Tab", 1]])");
    // Each offset is 4.5 less than from the old axis: -4.5 becomes -9 and 3.5 becomes -1.
    EXPECT_EQ(GetTable(1),
              "Road surface -4.5 -9.000; Road surface -3.5 -8.000; Centreline -4.500; "
              "Road surface 3.5 -1.000; Road surface 4.5 0.000*; ");
}

TEST_F(RoadDataTest, TapsOnTheMap)
{
    Open();
    Act(R"([["Enter", 5, "1100"], ["Key", 3], ["Tab", 2]])");
    // Each tap in these tests follows a GetSvg of this size; keep the two together.
    GetMap().GetSvg(390, 600);
    const unsigned right = GetLineId("Road surface 4.5");
    ASSERT_TRUE(GetMap().Tap({GetJob(ABL::AppSystemInfoC::JM_RoadJob), GSV::OT_RoadElement, right}));
    ShowPage(0);
    EXPECT_EQ(GetText(1), "Road surface 4.5");

    // Across: the axis stands at height 0, and who goes backwards has the right side on his left.
    const auto getNodes = [] {
        GetMap().ShowView(GSV::VT_CrossSection);
        std::map<std::string, std::pair<double, double>> nodes;
        const auto map = nlohmann::json::parse(GetMap().GetJson());
        for (const auto& item : map["items"]) {
            // Items without a label are skipped, which leaves the five lines. Of a point, [1] is
            // the offset and [2] the height.
            if (item.value("label", "") != "") {
                nodes[item["label"]] = {item["points"][0][1], item["points"][0][2]};
            }
        }
        return nodes;
    };
    ShowPage(2);
    auto nodes = getNodes();
    ASSERT_EQ(nodes.size(), 5U);
    EXPECT_EQ(nodes["Centreline"], std::pair(0.0, 0.0));
    EXPECT_NEAR(nodes["Road surface 4.5"].first, 4.5, 1e-6);
    EXPECT_NEAR(nodes["Road surface 4.5"].second, -0.1125, 1e-6);
    // Leaves the view and opens it again without choosing a page, so it has to come back on the
    // map. The negative step turns the direction of view round.
    Act(R"([["Key", 0], ["Enter", 6, "-10"], ["Key", 3]])");
    EXPECT_NEAR(getNodes()["Road surface 4.5"].first, -4.5, 1e-6);
    Act(F3);
    EXPECT_EQ(GetTitle(), "1+090.000");

    // A tap on a node chooses its line, too.
    GetMap().GetSvg(390, 600);
    // Still facing backwards, so 3.5 to the right is the line named -3.5, at a height of -0.025 *
    // 3.5.
    ASSERT_TRUE(GetMap().Tap(3.5, -0.0875));
    ShowPage(0);
    EXPECT_EQ(GetText(1), "Road surface -3.5");

    // And the line that is chosen in the list is the one on the map.
    ShowPage(1);
    Act(R"([["Choose", "#0", "Road surface 4.5"]])");
    ShowPage(2);
    const auto map = nlohmann::json::parse(GetMap().GetJson());
    ASSERT_EQ(map["selection"].size(), 1U);
    const auto chosen =
        std::ranges::find_if(map["items"], [&](const auto& item) { return item["id"] == map["selection"][0]["id"]; });
    // An assertion and not an expectation, because the next line reads through the iterator.
    ASSERT_NE(chosen, map["items"].end());
    EXPECT_EQ((*chosen)["label"], "Road surface 4.5");
}

/// Of an application whose layers have one line to choose from.
class TrackPagesC : public PanelInfoViewEditC {
public:
    StringC GetNumStringlineStr() const override { return "Rails"; }
    // Gets the layer, so the label can change when another one is chosen.
    StringC GetChainagePromptStr(const GMP::RefCountPtrC<RCL::LayerC>& layer) const override
    {
        return "Track of " + layer->GetName();
    }
    // With these two hidden the pages behind them move up: in the layer's dialog the chainage page
    // becomes 0, in the view the map becomes 1.
    bool IsLayerPageVisible() const override { return false; }
    bool IsLinesPageVisible() const override { return false; }
};

TEST_F(RoadDataTest, AnApplicationWithWordsAndPagesOfItsOwn)
{
    m_pConfig->m_pPages = std::make_unique<TrackPagesC>();
    Open();
    EXPECT_EQ(GetValues(),
              "Road job Site; Layer Road surface; Rails 5; Track of Road surface Centreline; Chainage 1+000.000; "
              "Chainage step 10.000; ");
    Act(R"([["Choose", 2, "Subgrade"]])");
    EXPECT_EQ(GetCtrl(4)["label"], "Track of Subgrade");
    Act(F3);
    ShowPage(0);
    EXPECT_EQ(GetValues(), "Track of Subgrade Centreline; Start chainage 1+000.000; End chainage 2+950.000; ");
    Act(R"([["Escape"], ["Key", 3], ["Tab", 1]])");
    EXPECT_FALSE(GetMap().GetSvg(390, 600).empty()) << "right behind the line's page";
}

TEST_F(RoadDataTest, ALineThatWasLeftOutCanBeLookedAt)
{
    Open();
    // F3 opens the layer, F5 leaves the line out and F1 stores that.
    Act(R"([["Key", 2], ["Tab", 0], ["Choose", "#0", "Road surface -4.5"], ["Key", 4], ["Key", 0]])");
    Act(R"([["Enter", 5, "1100"], ["Key", 3], ["Tab", 1]])");
    EXPECT_EQ(GetTable(1),
              "Road surface -3.5 -3.500; Centreline 0.000*; Road surface 3.5 3.500; "
              "Road surface 4.5 4.500; ");
    ShowPage(2);
    GetMap().ShowView(GSV::VT_CrossSection);
    GetMap().GetSvg(390, 600);
    // The line is gone from the list but still found by a tap at its place in the section.
    ASSERT_TRUE(GetMap().Tap(-4.5, -0.1125));
    ShowPage(0);
    // F5 was not pressed in the view, so field 8 is the offset here.
    EXPECT_EQ(GetText(1) + " " + GetText(8), "Road surface -4.5 -4.500");
}

}  // namespace
}  // namespace WP
