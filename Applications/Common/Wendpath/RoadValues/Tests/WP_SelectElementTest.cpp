// Which lines can be staked, and what is picked until the user picks something else.

#include "WP_SelectElementModel.h"
#include "WP_SetoutTest.h"

namespace WP {
namespace {

/// At 1100: -4.5, -3.5, axis, 3.5, 4.5.
class SelectElementTest : public SetoutTestC {
protected:
    SelectElementTest()
    {
        UseSampleRoad();
        Start(SO_StakeStringline);
        m_pWizard->SetPlotChainage(1100.0);
    }
    std::string GetLineName(const ElementIdentityC& id)
    {
        // An identity that finds no line in the layer gives "none", so a role without a pick can
        // be compared as text too.
        const auto line = m_pWizard->GetSelectedLayer()->GetStringlineById(id.GetUniqueId());
        return line.IsNull() ? "none" : line->GetName().ToUtf8();
    }
    // Joins the picks in the order of the roles asked for, each followed by "; ", so one
    // comparison covers several roles.
    std::string GetPicks(const SelectElementModelC& model, std::initializer_list<LineRoleT> roles)
    {
        std::string picks;
        for (const LineRoleT role : roles) {
            picks += GetLineName(model.GetSelectedLineId(role)) + "; ";
        }
        return picks;
    }
};

TEST_F(SelectElementTest, PicksWhatLiesNearTheAxis)
{
    SelectElementModelC model({SEK_Stringline, SEK_Slope, SEK_CrossSlope, SEK_Crown, SEK_SecondLine, SEK_Centreline});
    model.UpdateElementLists(true, true);
    EXPECT_EQ(model.FindElementList(SEK_Stringline)->GetItemCount(), 5U);
    EXPECT_EQ(GetPicks(model, {LINE_Mid, LINE_2nd}), "Centreline; Centreline; ");
    // The default slope lies to the right of the axis: the axis itself is its left edge, the line
    // at 3.5 its right one.
    EXPECT_EQ(GetPicks(model, {LINE_LftSlope, LINE_RgtSlope}), "Centreline; Road surface 3.5; ");
    EXPECT_EQ(m_pWizard->GetRefHingeLine(), RHL_Left);
    EXPECT_EQ(GetPicks(model, {LINE_LftCrown, LINE_MidCrown, LINE_RgtCrown}),
              "Road surface -3.5; Centreline; Road surface 3.5; ");

    // What the user picked stays where it can; a crown needs a line on either side.
    const auto crowns = model.FindElementList(SEK_Crown);
    GMP::RefCountPtrC<ListItemC> item;
    ASSERT_TRUE(crowns->GetItem(1, item));
    EXPECT_NEAR(item->GetOffset().GetDbl(), -3.5, 1e-6);
    EXPECT_NEAR(item->GetHeight().GetDbl(), 422.4125, 1e-6);
    // The pick is moved off the axis first. Only then does it show that SelectDefaultElement keeps
    // a valid pick instead of taking the centreline again.
    EXPECT_TRUE(model.SetSelectedLine(item->GetIdentity(), LINE_MidCrown));
    EXPECT_TRUE(model.SelectDefaultElement(SEK_Crown));
    EXPECT_EQ(GetPicks(model, {LINE_MidCrown}), "Road surface -3.5; ");
    // Item 0 is an outermost line, with a neighbour on one side only. SetSelectedLine still takes
    // it, and SelectDefaultElement then replaces it by the centreline.
    ASSERT_TRUE(crowns->GetItem(0, item));
    EXPECT_TRUE(model.SetSelectedLine(item->GetIdentity(), LINE_MidCrown));
    EXPECT_TRUE(model.SelectDefaultElement(SEK_Crown));
    EXPECT_EQ(GetPicks(model, {LINE_MidCrown}), "Centreline; ");
}

TEST_F(SelectElementTest, OfAScreensOwn)
{
    // With true as second argument the model keeps its picks to itself: it has a middle line,
    // while that of the wizard stays invalid.
    SelectElementModelC model({SEK_Stringline, SEK_Slope}, true);
    model.UpdateElementLists(true, true);
    EXPECT_EQ(GetPicks(model, {LINE_Mid}), "Centreline; ");
    EXPECT_FALSE(m_pWizard->GetSelectedLineId(LINE_Mid).IsValid());

    // Only the axis is left within the corridor: it makes no slope.
    EXPECT_TRUE(m_pSettings->SetItemVal(RoadConfigModelC::MI_dWorkingCorridor, 3.0));
    model.FillElementList(SEK_Slope);
    EXPECT_EQ(model.FindElementList(SEK_Slope)->GetItemCount(), 1U);
    // A slope needs two lines. When the default fails, both roles end up empty, not just one of
    // them.
    EXPECT_FALSE(model.SelectDefaultElement(SEK_Slope));
    EXPECT_EQ(GetPicks(model, {LINE_LftSlope, LINE_RgtSlope}), "none; none; ");
}

}  // namespace
}  // namespace WP
