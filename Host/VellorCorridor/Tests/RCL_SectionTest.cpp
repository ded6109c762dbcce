// Cross sections: finding nodes and edges, and the states in which a design gives no answer.

#include "GMP_CircularArc.h"
#include "RCL_DesignCheck.h"
#include "RCL_Section.h"
#include "RCL_TestDesign.h"

#include <gtest/gtest.h>

#include <future>

namespace {

using namespace RCL;

/// Straight, or an arc when it has a radius.
class EdgeC : public SectionEdgeC {
public:
    // The base class makes the two nodes from the coordinates. The radius is kept here until
    // CreateGeometry is called, and 0 stands for a straight edge.
    EdgeC(double x1, double y1, double x2, double y2, double radius = 0.0)
        : SectionEdgeC(x1, y1, x2, y2), m_dRadius(radius)
    {
    }
    // Makes a new segment at each call from the present places of the nodes, and hands it over to
    // the caller.
    GMP::SegmentC* CreateGeometry() const override
    {
        const GMP::Point3DC from = GetFirstNode()->GetSectionPoint();
        const GMP::Point3DC to = GetSecondNode()->GetSectionPoint();
        if (m_dRadius == 0.0) {
            return new GMP::LineC(from, to);
        }
        auto* arc = new GMP::CircularArcC;
        // A positive radius turns clockwise, so an edge from left to right bulges upwards like a
        // roof.
        arc->Create(from, to, m_dRadius, m_dRadius > 0.0);
        return arc;
    }

private:
    double m_dRadius;
};

TEST(Section, FindsEdges)
{
    // A tunnel with a road deck in it; edge 4 is the deck.
    SectionC section;
    // Edges are numbered in the order in which they are added: left wall 0, roof 1, right wall 2,
    // floor 3. The roof is a half circle around (0, 3) whose top is at 8.
    section.AddEdge(new EdgeC(-5, 0, -5, 3));
    section.AddEdge(new EdgeC(-5, 3, 5, 3, 5));
    section.AddEdge(new EdgeC(5, 3, 5, 0));
    section.AddEdge(new EdgeC(5, 0, -5, 0));
    section.AddEdge(new EdgeC(-4, 1, 4, 1.4));

    struct CaseT {
        const char* m_szName;
        double m_dOffset, m_dHeight;
        unsigned m_uAbove;    ///< over or under the place
        unsigned m_uNearest;  ///< in the section's plane
    };
    // Both searches differ beside the deck, which ends at 4: at (4.8, 1.5) the floor is 1.5 m
    // below and the roof 2.9 m above, but the wall is just 0.2 m away. At (3.9, 2.9) the deck is
    // 1.5 m below, nearer than the roof, while the wall at 1.1 m is nearer still. Outside, where
    // no edge is over or under the place, the vertical search gives the nearest one.
    const CaseT cases[] = {
        {"on the deck", 0, 1.3, 4, 4},
        {"under the roof", 0, 7.5, 1, 1},
        {"near the floor", 1, 0.2, 3, 3},
        {"beside the deck", 4.8, 1.5, 3, 2},
        {"outside, right", 7, 2, 2, 2},
        {"outside, upper left", -6, 5, 1, 1},
        {"near the wall, deck below", 3.9, 2.9, 4, 2},
    };
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_szName);
        GMP::RefCountPtrC<SectionEdgeC> expected, found;
        section.GetEdge(c.m_uAbove, expected);
        EXPECT_TRUE(section.FindEdge(c.m_dOffset, c.m_dHeight, false, found));
        EXPECT_EQ(found, expected);
        section.GetEdge(c.m_uNearest, expected);
        EXPECT_TRUE(section.FindEdge(c.m_dOffset, c.m_dHeight, true, found));
        EXPECT_EQ(found, expected);
        // No edge has this number, so the call has to set it.
        unsigned index = 99;
        EXPECT_TRUE(section.FindNearestEdge(c.m_dOffset, c.m_dHeight, found, index));
        EXPECT_EQ(index, c.m_uNearest);
    }
    GMP::RefCountPtrC<SectionEdgeC> found;
    // An undefined offset finds nothing, and neither does a section without edges.
    EXPECT_FALSE(section.FindEdge(DoubleC(), 1.0, false, found));
    EXPECT_FALSE(SectionC().FindEdge(0.0, 1.0, false, found));

    EXPECT_EQ(section.GetOutline()->GetSegmentCount(), 5U);
    // The outline is kept after the first call: the second one returns the same object.
    EXPECT_EQ(section.GetOutline(), section.GetOutline());
    // Adding an edge has to drop the kept outline. One edge without geometry is enough to leave
    // the whole section without an outline.
    section.AddEdge(new SectionEdgeC(0.0, 0.0, 1.0, 1.0));  // it has no geometry of its own
    EXPECT_TRUE(section.GetOutline().IsNull());
    section.RemoveEdges();
    EXPECT_TRUE(section.GetOutline().IsNull());
}

TEST(Section, SortsAndFindsNodes)
{
    SectionC section;
    const DoubleC undefined;
    // Two nodes share offset 3 and one has no offset, the two cases in which sorting is not
    // obvious.
    for (const auto& [offset, height] :
         {std::pair<DoubleC, DoubleC>{3.0, 1.0}, {undefined, 2.0}, {-2.0, 3.0}, {3.0, 4.0}}) {
        section.AddNode(new SectionNodeC(offset, height));
    }
    EXPECT_FALSE(section.IsSortedByOffset());
    section.SortByOffset();
    EXPECT_TRUE(section.IsSortedByOffset());
    std::vector<double> heights;
    GMP::RefCountPtrC<SectionNodeC> node;
    for (unsigned i = 0; section.GetNode(i, node); ++i) {
        heights.push_back(node->GetHeight().GetDbl());
    }
    // Nodes at the same offset keep the order in which they were added, 1 before 4, and the node
    // without an offset goes to the end.
    EXPECT_EQ(heights, (std::vector<double>{3, 1, 4, 2}));
    unsigned index = 99;
    // Offset and height both count: (3, 4) is 0.7 m away, while (3, 1) at the same offset is 2.5 m
    // away.
    EXPECT_TRUE(section.FindNode(2.5, 3.5, index));
    EXPECT_EQ(index, 2U);
    // The largest unsigned number, to see that the index is checked against the count without
    // wrapping around.
    EXPECT_FALSE(section.GetNode(static_cast<unsigned>(-1), node));
    EXPECT_FALSE(section.AddNode(nullptr));
}

TEST(Section, NodeOfALineThatEndsEarly)
{
    const auto line = MakeLine({{4, 0, 7}, {4, 50, 7}}, 12);
    const auto cut = [&line](double north) {
        GMP::LineC section;
        // The cut starts at east 0 and runs east, so its distance to the line is the line's
        // easting, 4.
        section.Create({0, north, 0}, 0.0, 10.0);
        CollectionC<GMP::RefCountPtrC<Polyline3DInfoI>> infos;
        CollectionC<GMP::RefCountPtrC<Intersect3DResultC>> crossings;
        line->Intersect(section, infos, crossings);
        GMP::RefCountPtrC<Intersect3DResultC> crossing;
        // The result is not looked at: where the cut meets nothing, the pointer stays null and the
        // node is made from that.
        crossings.GetItem(0, crossing);
        return GMP::RefCountPtrC<SectionNodeC>(new SectionNodeC(line, crossing));
    };
    EXPECT_EQ(cut(20)->GetExtStatus(ALN_Horizontal), EXT_None);
    EXPECT_EQ(cut(20)->GetOffset().GetDbl(), 4);
    EXPECT_EQ(cut(20)->GetHeight().GetDbl(), 7);
    EXPECT_EQ(cut(20)->GetDistance(ALN_Horizontal).GetDbl(), 20);
    EXPECT_EQ(cut(20)->GetStringlineId(), 12U);
    // The line ends at 50 but may still be extended, so the node exists and says that it lies
    // beyond the end.
    EXPECT_EQ(cut(60)->GetExtStatus(ALN_Horizontal), EXT_BeyondEnd);
    line->UseExtensions(false);
    // Half a millimetre beyond either end still counts as on the line, even without extensions.
    // Otherwise rounding could take away the node of a section at the very end.
    for (const double rounded : {-0.0005, 50.0005}) {
        EXPECT_EQ(cut(rounded)->GetExtStatus(ALN_Horizontal), EXT_None);
        EXPECT_EQ(cut(rounded)->GetOffset().GetDbl(), 4);
        EXPECT_EQ(cut(rounded)->GetHeight().GetDbl(), 7);
    }
    // 10 m beyond the end there is no crossing, and the node has neither a status nor an offset to
    // offer.
    EXPECT_EQ(cut(60)->GetExtStatus(ALN_Horizontal), EXT_Invalid);
    EXPECT_FALSE(cut(60)->GetOffset().IsValid());
}

TEST(DesignCheck, SaysWhyThereIsNoAnswer)
{
    // The right edge ends after 50 m; the left one runs the other way and lacks a height at its far end.
    const auto centreline = MakeLine({{0, 0, 10}, {0, 100, 10}});
    GMP::RefCountPtrC<LayerC> layer(new LayerC);
    layer->AddStringline(centreline);
    layer->AddStringline(MakeLine({{5, 0, 9.9}, {5, 50, 9.9}}, 2));
    // Drawn from north to south. Between 100 and 80 one end has no height, so nothing can be
    // interpolated there; from 80 down to 0 the line is complete.
    layer->AddStringline(MakeLine({{-5, 100, GMP::UNDEFINED}, {-5, 80, 9.9}, {-5, 0, 9.9}}, 3));
    // The centreline is named by its id, not by its position in the layer. MakeLine gives 1 when
    // no id is passed.
    layer->SetCentrelineId(1);
    const DesignCheckC check(*layer);

    using ResultT = DesignCheckResultT;
    struct CaseT {
        const char* m_szName;
        GMP::Point3DC m_point;
        ResultT::StateT m_state;
        bool m_bOffset, m_bDesign, m_bDeviation;
    };
    // The flags show how far a check gets. Without a foot on the centreline there is no offset or
    // chainage; with a foot but no surface these two remain; without a measured height the design
    // point is still known and just the deviation is left open.
    const CaseT cases[] = {
        {"good", {2, 30, 10}, ResultT::DC_Done, true, true, true},
        {"where the right edge is gone", {2, 60, 10}, ResultT::DC_NoDesign, true, false, false},
        {"left edge, drawn the other way", {-2, 60, 10}, ResultT::DC_Done, true, true, true},
        {"left edge without a height", {-2, 90, 10}, ResultT::DC_NoDesign, true, false, false},
        {"beside the road", {6, 30, 10}, ResultT::DC_Done, true, true, true},
        {"no height", {2, 30, GMP::UNDEFINED}, ResultT::DC_NoHeight, true, true, false},
        {"before the road", {2, -1, 10}, ResultT::DC_BeforeStart, false, false, false},
        {"beyond the road", {2, 101, 10}, ResultT::DC_BeyondEnd, false, false, false},
        {"no position", {GMP::UNDEFINED, 30, 10}, ResultT::DC_NoPosition, false, false, false},
    };
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_szName);
        const ResultT result = check.Check(c.m_point);
        EXPECT_EQ(result.m_state, c.m_state);
        EXPECT_EQ(result.m_offset.IsValid(), c.m_bOffset);
        // Chainage and offset come from the same foot, so they are valid together.
        EXPECT_EQ(result.m_chainage.IsValid(), c.m_bOffset);
        EXPECT_EQ(!result.m_designPoint.IsEmpty(), c.m_bDesign);
        EXPECT_EQ(result.m_deviation.IsValid(), c.m_bDeviation);
    }
    EXPECT_EQ(DesignCheckC(LayerC()).Check({2, 30, 10}).m_state, ResultT::DC_NoCentreline);
}

TEST(DesignCheck, RoadThatComesBackIsNotMeantBeforeItsStart)
{
    // A road that goes 100 m north, 200 m east and 200 m south, so its last part passes far beside
    // the start.
    const auto centreline = MakeLine({{0, 0, 10}, {0, 100, 10}, {200, 100, 10}, {200, -100, 10}});
    const DesignCheckC check(*MakeRoad(centreline));
    // 2 % down to both sides.
    EXPECT_NEAR(check.Check({-30, 50, 10}).m_deviation.GetDbl(), 0.6, 1e-9) << "beside it";
    // The point does have a foot on the last part, but it is 30.4 m from the start and 230 m from
    // that part, so the start decides.
    EXPECT_EQ(check.Check({-30, -5, 10}).m_state, DesignCheckResultT::DC_BeforeStart) << "230 m beside its last part";
    EXPECT_FALSE(check.Check({-30, -5, 10}).m_deviation.IsValid());
}

TEST(DesignCheck, TunnelProfileWhoseChainageAnEquationSkips)
{
    StringlineSourceC source;
    source.uniqueId = 1;
    source.polyline = MakeOutline({{0, 0, 100}, {0, 100, 100}});
    // At 50 m the chainage jumps from 50 to 80, so no place on the axis has the profile's chainage
    // of 70.
    source.equations = {{80, 50}};
    GMP::RefCountPtrC<StringlineC> axis(new StringlineC);
    axis->Define(source);
    const auto makeBox = [](double half) {
        return MakeOutline({{-half, 0, 0}, {-half, 6, 0}, {half, 6, 0}, {half, 0, 0}, {-half, 0, 0}});
    };
    // It stands where 50 becomes 80.
    const DesignCheckC check(*MakeTunnel(axis, {{0, makeBox(5)}, {70, makeBox(6)}}));
    // Half way between the profiles the wall is at 5.5 m, and 4 - 5.5 = -1.5. From 50 m on it
    // stays at 6 m, which gives -2.
    EXPECT_NEAR(check.Check({4, 25, 103}).m_deviation.GetDbl(), -1.5, 1e-9);
    EXPECT_NEAR(check.Check({4, 50, 103}).m_deviation.GetDbl(), -2, 1e-9);
    EXPECT_NEAR(check.Check({4, 90, 103}).m_deviation.GetDbl(), -2, 1e-9);
}

TEST(DesignCheck, TunnelWithOneProfileAndWithOnesThatDoNotMatch)
{
    const auto axis = MakeLine({{0, 0, 100}, {0, 100, 90}});
    const auto box = MakeOutline({{-5, 0, 0}, {-5, 6, 0}, {5, 6, 0}, {5, 0, 0}, {-5, 0, 0}});
    // The same box without its closing floor, so it has one piece less than the other.
    const auto openBox = MakeOutline({{-5, 0, 0}, {-5, 6, 0}, {5, 6, 0}, {5, 0, 0}});
    // It holds from its chainage on.
    const DesignCheckC one(*MakeTunnel(axis, {{1020, box}}));
    // 1010 is before the single profile at 1020, and a profile is not carried backwards.
    EXPECT_EQ(one.Check({4, 10, 101}).m_state, DesignCheckResultT::DC_NoDesign);
    EXPECT_NEAR(one.Check({4, 90, 93}).m_deviation.GetDbl(), -1, 1e-9);
    // A tenth of a micrometre before the profile still counts as being at it. The tolerance is
    // wider because the axis is higher there by 1e-8, which brings the floor nearer by as much.
    EXPECT_NEAR(one.Check({4, 20 - 1e-7, 99}).m_deviation.GetDbl(), -1, 1e-7) << "rounding";
    const DesignCheckC two(*MakeTunnel(axis, {{1000, box}, {1050, openBox}}));
    // Pieces that don't correspond can't be blended, so there is no design between the two. From
    // 1050 on the second profile holds by itself.
    EXPECT_EQ(two.Check({4, 10, 101}).m_state, DesignCheckResultT::DC_NoDesign);
    EXPECT_FALSE(two.Check({4, 10, 101}).m_deviation.IsValid());
    EXPECT_NEAR(two.Check({4, 90, 93}).m_deviation.GetDbl(), -1, 1e-9);

    // Profiles at right angles to the axis, which falls by 1 : 10: 6.2 m above it in height are 6.169 m across it.
    const DesignCheckC perpendicular(*MakeTunnel(axis, {{1000, box}}), {.m_bPerpendicular = true});
    // The axis is at 95 here and the roof is 6 m from it, square to the axis.
    const DesignCheckResultT result = perpendicular.Check({0, 50, 95 + 6.2});
    EXPECT_NEAR(result.m_deviation.GetDbl(), 6.2 * 0.99503719 - 6, 1e-8);
    EXPECT_NEAR(result.m_chainage.GetDbl(), 1050 - 6.2 * 10 / 101, 1e-8);
    // The last profile reaches beyond the axis in plan, and the first one leaves out what stands over its start.
    const DesignCheckResultT atPortal = perpendicular.Check({0, 100.5, 95.9});
    // In plan the point is 0.5 m beyond the axis, but its perpendicular meets the axis at 100.91 /
    // 1.01 = 99.91 m, which is still on it.
    EXPECT_NEAR(atPortal.m_chainage.GetDbl(), 1000 + (110.5 - 9.59) / 1.01, 1e-8);
    EXPECT_NEAR(atPortal.m_deviation.GetDbl(), -0.0795287, 1e-6);
    // The other way round: 0.3 m behind the start in plan, but the perpendicular meets the axis
    // 0.2 m before it.
    EXPECT_EQ(perpendicular.Check({0, 0.3, 105}).m_state, DesignCheckResultT::DC_BeforeStart);
    EXPECT_EQ(perpendicular.Check({0, 100.5, 90}).m_state, DesignCheckResultT::DC_BeyondEnd);
}

TEST(DesignCheck, TunnelChangesEvenlyBetweenArcsOfAllKinds)
{
    // How high the ceiling rises above its ends, 8 m from each other, at the start, after 50 m, and after 100 m.
    struct CaseT {
        const char* m_szName;
        double m_dFirst, m_dBetween, m_dSecond;
    };
    // Two flat arcs that bulge to the same side blend by radius: (5 + 8.5) / 2 = 6.75, a rise of
    // 1.31 m and not 1.5. Rises of 2 and 8 m both belong to a radius of 5 m, so the radius can't
    // tell them apart; there the rise itself is blended, (2 + 8) / 2 = 5, as it is when the arc
    // changes sides, (-1 + 2) / 2 = 0.5.
    const CaseT cases[] = {
        // Radii of 5 m, and of 8.5 m over the chord.
        {"two flat ones", 2.0, 6.75 - std::sqrt(6.75 * 6.75 - 16.0), 1.0},
        {"from less than half a turn to more", 2.0, 5.0, 8.0},
        {"from a ceiling that hangs down", -1.0, 0.5, 2.0},
    };
    const GMP::Point3DC left(-4, 0, 0), right(4, 0, 0), floorRight(4, -3, 0), floorLeft(-4, -3, 0);
    const auto makeOutline = [&](double rise) {
        GMP::CircularArcC ceiling;
        EXPECT_EQ(ceiling.Create(left, {0, rise, 0}, right), S_OK);
        const auto outline = MakeOutline({right, floorRight, floorLeft, left});
        // The arc runs from left to right and closes the outline, which so far begins at right and
        // ends at left.
        outline->AddSegment(ceiling);
        return outline;
    };
    const auto axis = MakeLine({{0, 0, 100}, {0, 100, 100}});
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_szName);
        const DesignCheckC check(
            *MakeTunnel(axis, {{1000, makeOutline(c.m_dFirst)}, {1100, makeOutline(c.m_dSecond)}}));
        EXPECT_NEAR(check.Check({0, 0, 99.9 + c.m_dFirst}).m_deviation.GetDbl(), -0.1, 1e-9);
        EXPECT_NEAR(check.Check({0, 50, 99.9 + c.m_dBetween}).m_deviation.GetDbl(), -0.1, 1e-9);
        EXPECT_NEAR(check.Check({0, 100, 99.9 + c.m_dSecond}).m_deviation.GetDbl(), -0.1, 1e-9);
    }
    // A level ceiling becomes a ridge of 0.5 m radius. Half way that is 0.7 m, which doesn't span 4.5 m.
    GMP::CircularArcC ridge;
    ridge.Create({-0.5, 0, 0}, {0, 0.5, 0}, {0.5, 0, 0});
    const auto narrow = MakeOutline({{0.5, 0, 0}, floorRight, floorLeft, {-0.5, 0, 0}});
    narrow->AddSegment(ridge);
    const auto level = MakeOutline({right, floorRight, floorLeft, left, right});
    const DesignCheckC check(*MakeTunnel(axis, {{1000, level}, {1100, narrow}}));
    // An arc that can't reach both of its ends gives no design, instead of some other shape.
    EXPECT_EQ(check.Check({0, 50, 99.9}).m_state, DesignCheckResultT::DC_NoDesign);
    // At the second profile itself nothing is blended, and the ridge with its top at 100.5 counts
    // as drawn.
    EXPECT_NEAR(check.Check({0, 100, 100.4}).m_deviation.GetDbl(), -0.1, 1e-9);
}

TEST(DesignCheck, ServesSeveralThreadsAtOnce)
{
    const auto axis = MakeArc({0, 0, 10}, {100, 100, 12}, 100, true);
    const DesignCheckC road(*MakeRoad(axis));
    const DesignCheckC tunnel(*MakeTunnel(axis, {{1000, MakeOutline({{-5, 0, 0}, {0, 6, 0}, {5, 0, 0}, {-5, 0, 0}})},
                                                 {1150, MakeOutline({{-7, 0, 0}, {0, 9, 0}, {7, 0, 0}, {-7, 0, 0}})}}));
    const auto checkAll = [&] {
        std::vector<double> deviations;
        for (int i = 0; i < 20000; ++i) {
            // 317 and 401 have no common factor, so the 20000 places are all different and spread
            // over both designs.
            const GMP::Point3DC point(i % 317 * 0.3, i % 401 * 0.3, 11);
            for (const DesignCheckC* check : {&road, &tunnel}) {
                const DoubleC deviation = check->Check(point).m_deviation;
                // A number stands for "no answer", so that whole runs can be compared with ==.
                deviations.push_back(deviation.IsValid() ? deviation.GetDbl() : -1000.0);
            }
        }
        return deviations;
    };
    std::vector<std::future<std::vector<double>>> others;
    for (int i = 0; i < 3; ++i) {
        // launch::async makes each run start in a thread of its own; the default policy could put
        // it off until get, and nothing would overlap.
        others.push_back(std::async(std::launch::async, checkAll));
    }
    // This thread works on the same two objects as the other three. They are declared before the
    // futures and therefore outlive them.
    const std::vector<double> own = checkAll();
    // Makes sure that the runs don't agree just because hardly any place got an answer.
    EXPECT_GT(std::ranges::count_if(own, [](double deviation) { return deviation != -1000.0; }), 1000);
    for (auto& other : others) {
        // Exactly equal, without a tolerance: the same const object has to give the same bits,
        // whatever else is being checked meanwhile.
        EXPECT_EQ(other.get(), own);
    }
}

}  // namespace
