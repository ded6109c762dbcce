#include "WP_CrossSection.h"

#include "GMAT_Constants.h"
#include "GMP_Segment.h"
#include "WP_CrossSectionEdge.h"
#include "WP_CrossSectionNode.h"

#include <gtest/gtest.h>

namespace WP {
namespace {

using NodeT = GMP::RefCountPtrC<CrossSectionNodeC>;

NodeT MakeNode(unsigned lineId, double offset, bool inSurface = true)
{
    NodeT node(new CrossSectionNodeC(L"Line", lineId, 0, offset, 100.0, nullptr, CrossSectionNodeC::UT_Normal));
    node->SetInLayerSurface(inSurface);
    return node;
}

/// Lines 1 to 5 at -5, -3, 0, 3, 5. Without a configuration the corridor reaches 10 km to both sides.
class CrossSectionTest : public testing::Test {
protected:
    CrossSectionTest()
    {
        unsigned id = 0;
        for (const double offset : {-5.0, -3.0, 0.0, 3.0, 5.0}) {
            m_nodes.push_back(MakeNode(++id, offset));
            m_section.AddNode(m_nodes.back());
        }
        m_section.CreateEdges();
    }

    std::vector<int> GetNodeUsages() const
    {
        std::vector<int> usages;
        for (const NodeT& node : m_nodes) {
            usages.push_back(node->GetUsageType());
        }
        return usages;
    }
    std::vector<int> GetEdgeUsages() const
    {
        std::vector<int> usages;
        CrossSectionC::EdgeT edge;
        for (unsigned i = 0; m_section.GetEdge(i, edge); ++i) {
            usages.push_back(dynamic_cast<CrossSectionEdgeC&>(*edge).GetUsageType());
        }
        return usages;
    }

    CrossSectionC m_section;
    std::vector<NodeT> m_nodes;
};

using UsagesT = std::vector<int>;

TEST(CrossSection, EdgesJoinWhatBelongsToTheSurface)
{
    CrossSectionC section;
    section.AddNode(MakeNode(1, -10000.1));
    section.AddNode(MakeNode(2, -10000.0));
    section.AddNode(MakeNode(3, -1.0, false));
    section.AddNode(MakeNode(4, 2.0));
    section.AddNode(new CrossSectionNodeC);  // of a line that was not met
    section.AddNode(MakeNode(5, 6.0));
    section.CreateEdges();

    std::vector<std::pair<unsigned, unsigned>> edges;
    CrossSectionC::EdgeT edge;
    for (unsigned i = 0; section.GetEdge(i, edge); ++i) {
        edges.emplace_back(edge->GetFirstNode()->GetStringlineId(), edge->GetSecondNode()->GetStringlineId());
    }
    EXPECT_EQ(edges, (std::vector<std::pair<unsigned, unsigned>>{{2, 4}, {4, 5}}));
}

TEST_F(CrossSectionTest, WalksOverNodes)
{
    ASSERT_TRUE(m_section.SelectNode({2, SD_RoadJob, nullptr}));
    EXPECT_FALSE(m_section.IsAtBegin(true));
    EXPECT_TRUE(m_section.SelectPrev(true));
    EXPECT_TRUE(m_section.IsAtBegin(true));
    EXPECT_FALSE(m_section.SelectPrev(true));
    EXPECT_EQ(GetNodeUsages(), (UsagesT{3, 1, 1, 1, 1}));

    m_nodes[1]->SetUsageType(CrossSectionNodeC::UT_None);
    EXPECT_TRUE(m_section.SelectNext(true)) << "over the node without a place of its own";
    EXPECT_EQ(m_section.GetSelectedIndex(), 2U);
    EXPECT_TRUE(m_section.SelectNext(false));
    EXPECT_TRUE(m_section.SelectNext(false));
    EXPECT_TRUE(m_section.IsAtEnd(false));
    EXPECT_FALSE(m_section.SelectNext(false));
    CrossSectionC::NodeT node;
    ASSERT_TRUE(m_section.GetSelectedNode(node));
    EXPECT_EQ(node->GetStringlineId(), 5U);
}

TEST_F(CrossSectionTest, WalksOverEdgesAndCrowns)
{
    ASSERT_TRUE(m_section.SelectEdge(3, 4));
    EXPECT_EQ(GetNodeUsages(), (UsagesT{1, 1, 2, 2, 1}));
    EXPECT_TRUE(m_section.SelectNext(true));
    EXPECT_TRUE(m_section.IsAtEnd(true));
    EXPECT_FALSE(m_section.SelectNext(true));
    EXPECT_EQ(GetEdgeUsages(), (UsagesT{1, 1, 1, 2}));

    ASSERT_TRUE(m_section.SelectCrown(2, 3, 4));
    EXPECT_EQ(GetNodeUsages(), (UsagesT{1, 2, 3, 2, 1}));
    EXPECT_EQ(GetEdgeUsages(), (UsagesT{1, 2, 2, 1}));
    EXPECT_TRUE(m_section.SelectPrev(true));
    EXPECT_FALSE(m_section.SelectPrev(true));
    EXPECT_TRUE(m_section.IsAtBegin(true));
    EXPECT_EQ(GetNodeUsages(), (UsagesT{2, 3, 2, 1, 1}));

    ASSERT_TRUE(m_section.SelectLayer());
    EXPECT_EQ(GetEdgeUsages(), (UsagesT{2, 2, 2, 2}));
    m_section.DeselectAll();
    EXPECT_EQ(GetNodeUsages(), (UsagesT{1, 1, 1, 1, 1}));
    EXPECT_EQ(m_section.GetSelectionType(), SEL_None);
}

TEST_F(CrossSectionTest, RefusedSelectionsChangeNothing)
{
    ASSERT_TRUE(m_section.SelectEdge(1, 2));
    m_section.AddNode(MakeNode(4, 9.0));
    EXPECT_FALSE(m_section.SelectNode({4, SD_RoadJob, nullptr})) << "two nodes of one line";
    EXPECT_FALSE(m_section.SelectNode({3, SD_MeasJob, nullptr})) << "a line of another job";
    EXPECT_FALSE(m_section.SelectEdge(2, 1)) << "from right to left";
    EXPECT_FALSE(m_section.SelectCrown(1, 2, 4));
    EXPECT_EQ(m_section.GetSelectionType(), SEL_Edge);
    EXPECT_EQ(GetEdgeUsages(), (UsagesT{2, 1, 1, 1}));
}

TEST(CrossSection, EdgesHaveTheirShape)
{
    // Arcs of radius 5 over a chord of 6: the centre lies 4 above or below it.
    struct CaseT {
        const char* m_szName;
        double m_dRadius;
        bool m_bLong;
        double m_dTop;     ///< height in the middle of the edge
        double m_dLength;  ///< 0 for no shape
    };
    const double shortArc = 10.0 * std::asin(0.6);
    const CaseT cases[] = {
        {"straight", GMP::UNDEFINED, false, 0.0, 6.0},
        {"over the chord", 5.0, false, 1.0, shortArc},
        {"under the chord", -5.0, false, -1.0, shortArc},
        {"most of a circle", 5.0, true, 9.0, 10.0 * GMAT::PI - shortArc},
        {"most of a circle, below", -5.0, true, -9.0, 10.0 * GMAT::PI - shortArc},
        {"too tight", 2.0, false, 0.0, 0.0},
        {"radius 0", 0.0, false, 0.0, 0.0},
    };
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_szName);
        const CrossSectionEdgeC edge(-3.0, 0.0, 3.0, 0.0, CrossSectionEdgeC::UT_Profile, c.m_dRadius, c.m_bLong);
        const auto shape = edge.GetGeometry();
        ASSERT_EQ(!shape.IsNull(), c.m_dLength > 0.0);
        if (shape) {
            EXPECT_NEAR(shape->GetLength(), c.m_dLength, 1e-9);
            EXPECT_NEAR(shape->GetPlace(c.m_dLength / 2.0).y, c.m_dTop, 1e-9);
        }
    }
    EXPECT_TRUE(
        CrossSectionEdgeC(-3.0, 0.0, 3.0, {}, CrossSectionEdgeC::UT_Normal, GMP::UNDEFINED).GetGeometry().IsNull());
}

}  // namespace
}  // namespace WP
