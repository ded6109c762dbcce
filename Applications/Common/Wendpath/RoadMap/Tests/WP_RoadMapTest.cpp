// The map of a stake screen on the sample road: axis with a bearing of 40° from 600000, 5200000 at 1+000.

#include "GSV_GeospatialViewCtrl.h"
#include "GSV_TargetDataProvider.h"
#include "WP_RoadMapHandler.h"
#include "WP_SetoutTest.h"

namespace WP {
namespace {

// Joins a real handler to a map control on the sample road and reads the outcome from the map's
// JSON. A test calls OpenMap first, then measures or taps, and looks at the items by label, symbol
// or colour.
class RoadMapTest : public SetoutTestC {
protected:
    // The setout, its model and the handler are null until this has run, and MeasureAt
    // dereferences the first two. The handler gets its map and the road job before SetupMap, and
    // the map is shown last.
    void OpenMap(int setoutType = SO_StakeStringline)
    {
        UseSampleRoad();
        m_pMethod = &Start(setoutType);
        m_pModel = m_pMethod->GetSetoutModel();
        m_pHandler = std::make_unique<RoadMapHandlerC>(RoadMapHandlerC::MS_Stake);
        m_pHandler->SetGsvCtrl(&m_map);
        m_pHandler->SetRoadJobDatabase(GetRoadJob());
        m_pHandler->SetupMap();
        m_map.OnShow();
    }
    static ODM::DbDatabaseC* GetRoadJob() { return GetJob(ABL::AppSystemInfoC::JM_RoadJob); }
    ElementIdentityC GetLine(const char* name) const
    {
        // The name must exist in the road job, as the feature found is dereferenced at once.
        return {ODM::DbFeatureC::Find(GetRoadJob(), name)->GetUniqueId(), SD_RoadJob, nullptr};
    }
    GSV::ObjectKeyC GetKey(const char* name) const
    {
        // Addresses a line of the job itself. The overload that takes an item addresses what the
        // handler has drawn, under OT_AppData and without a database.
        return {GetRoadJob(), GSV::OT_RoadElement, GetLine(name).GetUniqueId()};
    }

    /// On the straight at the start; as the stake screen hears of it.
    void MeasureAt(double along, double right, double above)
    {
        // The position comes from the centreline of the selected layer: along it, then square to
        // it, with above added to the height computed there.
        const auto line = m_pWizard->GetSelectedLayer()->GetCentreline();
        GMP::Point3DC point = line->ComputePoint(along, right)->GetPoint();
        point.SetZ(point.GetZ() + above);
        Measure(*m_pMethod, point);
        m_pModel->GetSubject()->Notify(SetoutModelC::SM_AllChanged, 0);
    }

    // A snapshot: items taken from it do not follow later changes of the map.
    nlohmann::json GetState() { return nlohmann::json::parse(m_map.GetJson()); }
    /// Of a view's items, by what is written beside them.
    std::map<std::string, nlohmann::json> GetItems(int view)
    {
        // Unlabelled items are left out, and of two with the same label the later one stays, so
        // the size counts labels and not items.
        std::map<std::string, nlohmann::json> found;
        const auto state = GetState();
        for (const auto& item : state["items"]) {
            if (item["view"] == view && item.value("label", "") != "") {
                found[item["label"]] = item;
            }
        }
        return found;
    }
    nlohmann::json FindSymbol(int view, int symbol)
    {
        // Held in a variable because the loop refers into it; looping over the member of a
        // temporary would leave the reference dangling.
        const auto state = GetState();
        for (const auto& item : state["items"]) {
            if (item["view"] == view && item.value("symbol", -1) == symbol) {
                return item["points"][0];
            }
        }
        // Becomes a JSON null, which callers test with is_null.
        return nullptr;
    }
    static GSV::ObjectKeyC GetKey(const nlohmann::json& item) { return {nullptr, GSV::OT_AppData, item["id"]}; }

    TestSetoutMethodC* m_pMethod = nullptr;
    SetoutModelC* m_pModel = nullptr;
    // Declared before the handler, which keeps a pointer to it, so that the map is destroyed after
    // the handler.
    GSV::GeospatialViewCtrlC m_map;
    std::unique_ptr<RoadMapHandlerC> m_pHandler;
};

TEST_F(RoadMapTest, LinesInUse)
{
    OpenMap();
    MeasureAt(100.0, 1.0, 0.0);
    EXPECT_EQ(GetItems(GSV::VT_Plan).size(), 1U);

    ASSERT_TRUE(m_map.Tap(GetKey("Road surface 3.5")));
    EXPECT_TRUE(m_pHandler->SetSelectedLineAsWorkingLine());
    EXPECT_EQ(m_pWizard->GetSelectedLineId(LINE_Mid), GetLine("Road surface 3.5"));
    auto lines = GetItems(GSV::VT_Plan);
    EXPECT_EQ(lines["Centreline"]["colour"], "#78bf4d");
    EXPECT_EQ(lines["Road surface 3.5"]["colour"], "#f7931e");
    // The job's own lines would lie under them.
    EXPECT_EQ(GetState()["hidden"].size(), 2U);
    EXPECT_FALSE(m_pHandler->SetSelectedLineAsWorkingLine()) << "nothing is selected any more";

    // Another axis: stored in the job, and drawn.
    ASSERT_TRUE(m_map.Tap(GetKey("Road surface 4.5")));
    EXPECT_TRUE(m_pHandler->SetSelectedLineAsCenterLine());
    // Still two labels: Road surface 4.5 takes the centreline's place and colour instead of being
    // added as a third line.
    lines = GetItems(GSV::VT_Plan);
    EXPECT_EQ(lines.size(), 2U);
    EXPECT_EQ(lines["Road surface 4.5"]["colour"], "#78bf4d");
    m_pWizard->ReloadLayer();
    EXPECT_EQ(m_pWizard->GetSelectedLineId(LINE_Centre), GetLine("Road surface 4.5"));

    // The switch for road elements must also take away the labelled lines that the handler draws.
    m_map.ShowObjectType(GSV::OT_RoadElement, false);
    EXPECT_TRUE(GetItems(GSV::VT_Plan).empty());
}

TEST_F(RoadMapTest, ThePegAndTheWayThere)
{
    OpenMap();
    m_pModel->SetChainage(MVI_DefSta, 1110.0);
    m_pModel->SetDouble(MVI_DefEst, 600070.0);
    m_pModel->SetDouble(MVI_DefNor, 5200084.0);
    m_pModel->SetDouble(MVI_StkOff, 3.0);
    m_pModel->SetDouble(MVI_DesHgtStk, 422.6);
    MeasureAt(100.0, 2.0, 0.3);
    // Points are listed as north, east and height; the peg in the plan has no height.
    EXPECT_EQ(FindSymbol(GSV::VT_Plan, GSV::SYM_Peg), nlohmann::json({5200084.0, 600070.0, nullptr}));

    // From the point square to the axis.
    const auto state = GetState();
    // The way is recognised as the first item with exactly two points.
    const auto way = std::ranges::find_if(state["items"], [](const auto& item) { return item["points"].size() == 2; });
    ASSERT_NE(way, state["items"].end());
    // The point was measured 100 m along the axis, so the second end lies at 100 m too: north
    // 5200000 + 100 * cos 40°, about 5200076.604.
    EXPECT_NEAR((*way)["points"][1][0], 5200000.0 + 100.0 * std::cos(40.0 * M_PI / 180.0), 1e-6);

    // The section turns with the direction of travel and with the user, and all in it.
    m_map.ShowView(GSV::VT_CrossSection);
    struct CaseT {
        double m_dIncrement;
        bool m_bLooksBack;
        double m_dSide;
    };
    // A negative increment and looking back each mirror the section, and both together cancel out.
    // With -10 and no looking back, the peg's offset of 3.0 shows at -3.0 and the road edge at
    // -4.5.
    for (const auto& [increment, looksBack, side] :
         {CaseT{10.0, false, 1.0}, {-10.0, false, -1.0}, {-10.0, true, 1.0}, {10.0, true, -1.0}}) {
        m_pModel->SetOrientationReverse(looksBack);
        m_pModel->SetDouble(MVI_DefStaInc, increment);
        m_pModel->GetSubject()->Notify(MVI_DefStaInc, 0);
        const auto peg = FindSymbol(GSV::VT_CrossSection, GSV::SYM_Peg);
        EXPECT_NEAR(peg[1], side * 3.0, 1e-9);
        EXPECT_NEAR(peg[2], 0.1, 1e-6);
        const auto edge = GetItems(GSV::VT_CrossSection)["Road surface 4.5"]["points"][0];
        EXPECT_NEAR(edge[1], side * 4.5, 1e-6);
        // Mirroring leaves heights alone. The surface falls by 2.5 % from the axis, and 4.5 *
        // 0.025 = 0.1125.
        EXPECT_NEAR(edge[2], -0.1125, 1e-6);
    }
    // Without a defined chainage the section must show no peg.
    m_pModel->InitValue(MVI_DefSta);
    m_pModel->GetSubject()->Notify(SetoutModelC::SM_AllChanged, 0);
    EXPECT_TRUE(FindSymbol(GSV::VT_CrossSection, GSV::SYM_Peg).is_null());
}

TEST_F(RoadMapTest, TapsInTheCrossSection)
{
    OpenMap();
    m_map.ShowAllXSectionLayers(true);
    m_map.ShowView(GSV::VT_CrossSection);
    MeasureAt(100.0, 2.0, 0.0);
    // Counts over the items of the whole map, whatever their view.
    const auto countEdges = [&](const char* colour) {
        const auto state = GetState();
        return std::ranges::count_if(state["items"], [&](const auto& item) { return item["colour"] == colour; });
    };
    // Two edges on each side of the axis: 0 to 3.5 and 3.5 to 4.5.
    EXPECT_EQ(countEdges("red"), 4);
    EXPECT_EQ(countEdges("#666666"), 4);  // two for each layer below

    const auto node = GetItems(GSV::VT_CrossSection)["Road surface 3.5"];
    ASSERT_TRUE(m_map.Tap(GetKey(node)));
    EXPECT_EQ(m_pHandler->GetSelectedRoadLine(), GetLine("Road surface 3.5"));
    // The key from before the first tap must still fit, although that tap has updated the section.
    ASSERT_TRUE(m_map.Tap(GetKey(node)));
    EXPECT_FALSE(m_pHandler->GetSelectedRoadLine().IsValid()) << "once more: nothing";

    // 0.25 m below the axis, half way to the edge of the base course.
    m_map.GetSvg(800, 600);
    // At 2.5 m the surface has fallen by 2.5 * 0.025 = 0.0625; with the 0.25 m of depth that makes
    // 0.3125. The surface is layer 0, so the layer hit is 1.
    ASSERT_TRUE(m_map.Tap(2.5, -0.3125));
    EXPECT_EQ(m_pHandler->GetSelectedAdditionalLayer(), 1);
    EXPECT_TRUE(m_pHandler->CanClearSelection());
    EXPECT_TRUE(m_pHandler->ClearSelection());
    EXPECT_EQ(m_pHandler->GetSelectedAdditionalLayer(), -1);

    // The same items again and again, until the view changes.
    const auto count = GetState()["items"].size();
    // A section at another chainage must reuse the items: the node keeps its id and the total does
    // not grow.
    MeasureAt(110.0, 2.0, 0.0);
    EXPECT_EQ(GetItems(GSV::VT_CrossSection)["Road surface 3.5"]["id"], node["id"]);
    EXPECT_EQ(GetState()["items"].size(), count);
}

TEST_F(RoadMapTest, WhatTheItemsOfTheCrossSectionStandFor)
{
    OpenMap();
    m_map.ShowView(GSV::VT_CrossSection);
    MeasureAt(100.0, 2.0, 0.0);
    const int node = GetItems(GSV::VT_CrossSection)["Road surface 3.5"]["id"];
    ElementIdentityC line;
    ASSERT_TRUE(m_pHandler->GetStringLineOfNode(line, node));
    EXPECT_EQ(line, GetLine("Road surface 3.5"));

    // The ASSERT leaves just the lambda, not the test, but it keeps a null edge from being
    // dereferenced.
    const auto expectEdge = [](const RoadMapHandlerC::EdgeT& edge, double left, double right) {
        ASSERT_FALSE(edge.IsNull());
        EXPECT_NEAR(edge->GetFirstNode()->GetOffset().GetDbl(), left, 1e-6);
        EXPECT_NEAR(edge->GetSecondNode()->GetOffset().GetDbl(), right, 1e-6);
    };
    expectEdge(m_pHandler->GetEdgeToTheLeftOfNode(m_pHandler->GetNodeId(node)), 0.0, 3.5);
    expectEdge(m_pHandler->GetEdgeToTheRightOfNode(m_pHandler->GetNodeId(node)), 3.5, 4.5);
    // Nothing lies beyond the 4.5 m line, so the search for an edge that starts there must come
    // back null.
    const auto outermost = static_cast<int>(GetLine("Road surface 4.5").GetUniqueId());
    EXPECT_TRUE(m_pHandler->GetEdgeToTheRightOfNode(outermost).IsNull());

    const auto state = GetState();
    int edges = 0;
    for (const auto& item : state["items"]) {
        RoadMapHandlerC::EdgeT edge;
        // A value other than the expected 0, so that the check below fails if the call never
        // writes the layer.
        unsigned layer = 7;
        if (!m_pHandler->GetEdge(edge, item["id"])) {
            EXPECT_FALSE(m_pHandler->GetSelectedAdditionalLayerIndex(item["id"], layer));
            continue;
        }
        ++edges;
        EXPECT_TRUE(m_pHandler->GetSelectedAdditionalLayerIndex(item["id"], layer));
        EXPECT_EQ(layer, 0U);
        // The second coordinate is the offset. An edge is drawn from its first node to its second,
        // so the drawn ends must match the nodes in that order.
        expectEdge(edge, item["points"][0][1], item["points"][1][1]);
    }
    EXPECT_EQ(edges, 4);
}

// Destroys the handler while its items are still on the map. Changing the view and drawing again
// must then work without it; getting through both calls is the check.
TEST_F(RoadMapTest, TheMapOutlivesTheHandler)
{
    OpenMap();
    MeasureAt(100.0, 2.0, 0.0);
    EXPECT_NE(m_map.GetSvg(390, 600).find("Centreline"), std::string::npos);
    m_pHandler = nullptr;
    m_map.ShowView(GSV::VT_CrossSection);
    m_map.GetSvg(390, 600);
}

}  // namespace
}  // namespace WP
