/*
 * Draws on a canvas attached to a map control and checks what reaches the map, as text from
 * GetItems and as item ids. Redraw replays a layer from its first item, which shows whether an
 * item is reused, changed in kind or dropped. Other tests tap the map and ask the canvas for the
 * key behind the selected item, or expect a report for a wrong call. The last two tests need no
 * canvas: one measures a circle built as a polyline, the other reads drawing options from a model.
 */
#include "PCC_CanvasTest.h"

#include "GMP_Line.h"
#include "PCC_AppConfigModel.h"
#include "PCC_AppModel.h"
#include "TST_ExpectedReport.h"
#include "TST_Job.h"

namespace {

using PCC::Canvas;

class CanvasTest : public CanvasTestC {
protected:
    /// Points at these eastings.
    void Redraw(std::initializer_list<int> eastings)
    {
        PCC::CanvasLayer* layer = m_canvas.SelectLayer("Proj");
        // Index 0 makes the next draw calls overwrite the layer's items from the first.
        // RemoveUnusedItems has to come last, as it drops the items that were not reached.
        layer->m_Index = 0;
        for (const int east : eastings) {
            // DrawPoint takes north first, so the easting is the second number, whereas AddPoint,
            // AddLine and the proposed arrow take east first.
            m_canvas.DrawPoint({0.0, 1.0 * east, 0.0});
        }
        layer->RemoveUnusedItems();
    }

    std::vector<int> GetIds() const { return m_map.GetAppDataManager()->GetItemIds(); }
};

TEST_F(CanvasTest, RedrawsTheItemsOfALayerInPlace)
{
    Redraw({1, 2, 3});
    EXPECT_EQ(GetIds(), (std::vector<int>{1, 2, 3}));
    Redraw({4});
    EXPECT_EQ(GetIds(), (std::vector<int>{1}));
    Redraw({5, 6});
    // Item 1 is reused, but the ids 2 and 3 dropped by the previous pass are not given out again,
    // so the second point gets 4.
    EXPECT_EQ(GetIds(), (std::vector<int>{1, 4}));
    EXPECT_EQ(GetItems(), (ItemsT{"point 2 #000000: 5 0 0", "point 2 #000000: 6 0 0"}));
    Redraw({});
    EXPECT_EQ(GetIds(), (std::vector<int>{}));
}

TEST_F(CanvasTest, AnItemTakesTheFormOfWhatIsDrawnInItsPlace)
{
    PCC::CanvasLayer& layer = *m_canvas.GetLayerSelected();
    const GMP::LineC segment({1, 2, 3}, {4, 5, 6});
    m_canvas.DrawSegment(segment, "a");
    m_canvas.DrawSegment(segment, "b");
    m_canvas.DrawPoint({2, 1, 3});
    m_canvas.DrawLine({2, 1, 3}, {5, 4, 6});

    layer.m_Index = 0;
    m_canvas.m_Prop = {GSV::LS_Dashed, "#0000ff"};
    m_canvas.DrawSegment(segment);
    m_canvas.DrawPoint({2, 1, 3});
    m_canvas.DrawSegment(segment, "c");
    // DrawLineAnew does not reuse item 4: it makes item 5, and item 4 then goes as unused. The
    // three calls before it reuse items 1 to 3, although item 2 turns from a line into a point and
    // loses its label.
    m_canvas.DrawLineAnew({{2, 1, 3}, {8, 7, 9}});
    layer.RemoveUnusedItems();

    EXPECT_EQ(GetItems(), (ItemsT{"line 1 #0000ff: 1 2 3, 4 5 6", "point 2 #0000ff: 1 2 3",
                                  "line 1 #0000ff c: 1 2 3, 4 5 6", "line 1 #0000ff: 1 2 3, 7 8 9"}));
    EXPECT_EQ(GetIds(), (std::vector<int>{1, 2, 3, 5}));
    EXPECT_EQ(layer.CurrentItemId(), 5);
}

TEST_F(CanvasTest, ShowsSectionsInTheirOwnView)
{
    m_canvas.AddLayer(PCC::CanvasLayer(m_map.GetAppDataManager(GSV::VT_CrossSection), "SecX_P", true));
    m_canvas.SelectLayer("SecX_P");
    const int point = m_canvas.DrawPoint({0, -3, 101});
    EXPECT_EQ(GetItems(GSV::VT_CrossSection), (ItemsT{"point 2 #000000: -3 0 101"}));
    EXPECT_EQ(GetItems(), (ItemsT{}));

    m_map.ShowView(GSV::VT_CrossSection);
    m_map.GetSvg(800, 600);
    EXPECT_TRUE(m_map.Tap(-3, 101));
    EXPECT_EQ(m_map.GetSelection()->GetItem(0).GetUniqueId(), static_cast<unsigned>(point));
}

TEST_F(CanvasTest, KnowsWhatATappedItemStandsFor)
{
    // 5000 * 2^20 + 7 = 5242880007 does not fit in 32 bits, so a key cut to an int inside the
    // canvas would be noticed.
    constexpr std::int64_t bigKey = 5000LL << 20 | 7;
    m_canvas.AddPoint({600000, 5200000, 400}, "#ff0000", bigKey);
    m_canvas.AddLine({600010, 5200000, 400}, {600020, 5200000, 400}, "#00ff00", 8);
    m_canvas.AddArrow({600000, 5200010, 400}, {600000, 5200020, 400}, "#0000ff", 9);
    EXPECT_EQ(GetItems(),
              (ItemsT{"point 2 #ff0000: 600000 5200000 400", "line 0 #00ff00: 600010 5200000 400, 600020 5200000 400",
                      "arrow 0 #0000ff: 600000 5200010 400, 600000 5200020 400"}));

    m_map.GetSvg(800, 600);
    // The key of a line is found through FindPointItemId, like that of a point, and the key of an
    // arrow through FindLineItemId; the other lookup gives -1. Line and arrow are tapped halfway,
    // such as 600015 between 600010 and 600020.
    struct {
        double m_dEast, m_dNorth;
        std::int64_t m_pointKey, m_arrowKey;
    } const taps[] = {{600000, 5200000, bigKey, -1}, {600015, 5200000, 8, -1}, {600000, 5200015, -1, 9}};
    for (const auto& tap : taps) {
        SCOPED_TRACE(tap.m_dNorth);
        ASSERT_TRUE(m_map.Tap(tap.m_dEast, tap.m_dNorth));
        const int item = static_cast<int>(m_map.GetSelection()->GetItem(0).GetUniqueId());
        EXPECT_EQ(m_canvas.FindPointItemId(item), tap.m_pointKey);
        EXPECT_EQ(m_canvas.FindLineItemId(item), tap.m_arrowKey);
    }
}

TEST_F(CanvasTest, MovesTheProposedArrowUntilItIsKept)
{
    m_canvas.ShowProposedArrow({0, 0, 0}, {1, 0, 0}, "#ff0000");
    m_canvas.ShowProposedArrow({0, 0, 0}, {2, 0, 0}, "#00ff00");
    const int arrow = m_canvas.m_ProposedArrowGsvId;
    EXPECT_EQ(m_canvas.FindLineItemId(arrow), -1);
    EXPECT_TRUE(m_canvas.KeepProposedArrow(3));
    EXPECT_EQ(m_canvas.FindLineItemId(arrow), 3);

    m_canvas.ShowProposedArrow({0, 0, 0}, {5, 0, 0}, "#0000ff");
    // An arrow comes with a symbol at its tip, so the kept one and the new proposal make 2 + 2 = 4
    // items.
    EXPECT_EQ(GetItems().size(), 4U);
    m_canvas.RemoveProposedArrow();
    // With no proposal left, a second removal changes nothing, and the kept arrow stays.
    m_canvas.RemoveProposedArrow();
    EXPECT_EQ(GetItems(), (ItemsT{"arrow 0 #00ff00: 0 0 0, 2 0 0", "symbol 22: 2 0 0"}));

    const TST::ExpectedReportC report("m_ProposedArrowGsvId != NO_ITEM");
    EXPECT_FALSE(m_canvas.KeepProposedArrow(4));
}

TEST_F(CanvasTest, StartsAgainAfterClear)
{
    Redraw({1, 2});
    m_canvas.AddPoint({}, "black", 1);
    m_canvas.AddArrow({}, {1, 1, 1}, "black", 2);
    m_canvas.ShowProposedArrow({}, {1, 0, 0}, "black");
    m_canvas.SelectItem(1);
    const auto oldIds = GetIds();

    m_canvas.Clear();
    EXPECT_TRUE(GetIds().empty());
    EXPECT_EQ(m_map.GetSelection()->GetItemCount(), 0U);
    EXPECT_EQ(m_canvas.m_ProposedArrowGsvId, -1);
    for (const int id : oldIds) {
        EXPECT_EQ(m_canvas.FindPointItemId(id), -1);
        EXPECT_EQ(m_canvas.FindLineItemId(id), -1);
    }
    // The layer itself survives Clear: Redraw selects "Proj" without adding it again.
    Redraw({3});
    m_canvas.ShowProposedArrow({}, {1, 0, 0}, "black");
    EXPECT_EQ(GetItems(), (ItemsT{"point 2 #000000: 3 0 0", "arrow 0 black: 0 0 0, 1 0 0", "symbol 22: 1 0 0"}));
}

TEST_F(CanvasTest, ReportsWrongUse)
{
    // Has no map, for the first three cases; the others use the fixture's canvas.
    Canvas canvas;
    const std::pair<const char*, std::function<void()>> cases[] = {
        {"m_gsvCtrl != nullptr", [&] { canvas.Clear(); }},
        {"gsvCtrl != nullptr", [&] { canvas.Attach(nullptr); }},
        {"m_pLayer != nullptr", [&] { EXPECT_EQ(canvas.DrawPoint({}), -1); }},
        {"FindLayer(layer.GetName()) == nullptr",
         [&] { m_canvas.AddLayer(PCC::CanvasLayer(m_canvas.m_pDM, "Proj", true)); }},
        {"layer != nullptr", [&] { EXPECT_EQ(m_canvas.SelectLayer("SecX_L"), nullptr); }},
        {"itemId > 0", [&] { m_canvas.SelectItem(-1); }},
    };
    for (const auto& [expression, use] : cases) {
        const TST::ExpectedReportC report(expression);
        use();
    }
    // The refused layer was pickable and the first one is not, so this shows that the first was
    // kept.
    EXPECT_FALSE(m_canvas.SelectLayer("Proj")->IsPickable());
}

TEST(BuildCirclePolyline, LiesSquareToItsNormal)
{
    const PCC::Point centre{600000, 5200000, 400};
    const auto circle = PCC::BuildCirclePolyline(centre, {0, 0.6, 0.8}, 2);
    ASSERT_EQ(circle->GetSegmentCount(), 90U);
    EXPECT_NEAR(circle->GetFromPoint()->GetX(), circle->GetToPoint()->GetX(), 1e-9);
    for (unsigned i = 0; i < 90; ++i) {
        GMP::RefCountPtrC<GMP::SegmentC> chord;
        circle->GetSegment(i, chord);
        const PCC::Point spoke = PCC::Point::FromGmpPoint(*chord->GetToPoint()).Subtract(centre);
        // Near 5200000 neighbouring doubles are about 9e-10 apart, so the tolerance is wider than
        // the 1e-9 used close to the origin.
        EXPECT_NEAR(std::hypot(spoke.x, spoke.y, spoke.z), 2, 1e-8);
        EXPECT_NEAR(0.6 * spoke.y + 0.8 * spoke.z, 0, 1e-8);
    }
    // A zero normal defines no plane and gives an empty polyline, not a null pointer.
    EXPECT_TRUE(PCC::BuildCirclePolyline(centre, {0, 0, 0}, 2)->IsEmpty());
}

class CanvasOptionsTest : public TST::JobTestC {};

TEST_F(CanvasOptionsTest, FollowTheSettings)
{
    using PCC::AppConfigModel;
    using PCC::AppModel;

    AppModel model;
    PCC::CanvasOptions options;
    options.Read(model);
    EXPECT_TRUE(options.ShowPrimitives);
    EXPECT_FALSE(options.ShowMeshFaces);
    EXPECT_EQ(options.PointSize, 5);

    AppConfigModel& config = *model.GetConfigModel();
    config.SetItemVal(AppConfigModel::MI_PointSize, PCC::PCS_Small);
    config.SetItemVal(AppConfigModel::MI_ShowPrimitives, false);
    config.SetItemVal(AppConfigModel::MI_ShowMeshFaces, true);
    config.SetItemVal(AppConfigModel::MI_MeshFacesNormalsSize, 0.7);
    model.SetItemVal(AppModel::MI_ProjectionOffset, 0.3);
    options.Read(model);
    EXPECT_FALSE(options.ShowPrimitives);
    EXPECT_TRUE(options.ShowMeshFaces);
    EXPECT_EQ(options.NormalsSize, 0.7);
    EXPECT_EQ(options.PointSize, 2);
    // The offset of 0.3 is already set, but it counts as 0 until MI_UseProjectionOffset is on.
    EXPECT_EQ(options.ProjectionOffset, 0.0);

    model.SetItemVal(AppModel::MI_UseProjectionOffset, true);
    options.Read(model);
    EXPECT_EQ(options.ProjectionOffset, 0.3);
}

}  // namespace
