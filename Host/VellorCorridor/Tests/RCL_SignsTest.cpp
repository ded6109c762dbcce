// What a surveyor reads beside a road and in a tunnel, worked out by hand. Everything else answers to this page.

#include "RCL_DesignCheck.h"
#include "RCL_TestDesign.h"

#include <gtest/gtest.h>

namespace {

using namespace RCL;

// One place beside a road with what the check should say about it. Height above the centreline and
// cut differ by the cross fall: 3 m to the right the surface is 0.06 m lower, so a point 1 m above
// the centreline has a cut of 1.06. CheckRoad takes a list of these.
struct RoadCaseT {
    const char* m_szName;
    GMP::Point3DC m_point;
    double m_dChainage;
    double m_dOffset;  ///< right of travel is positive
    double m_dAboveCentreline;
    double m_dCut;  ///< above the design: material to take away; negative = fill
};

void CheckRoad(const GMP::RefCountPtrC<LayerC>& road, std::initializer_list<RoadCaseT> cases)
{
    // One object checks all the rows, so an answer must not depend on the point before it.
    const DesignCheckC check(*road);
    for (const RoadCaseT& c : cases) {
        SCOPED_TRACE(c.m_szName);
        const DesignCheckResultT result = check.Check(c.m_point);
        EXPECT_EQ(result.m_state, DesignCheckResultT::DC_Done);
        EXPECT_NEAR(result.m_chainage.GetDbl(), c.m_dChainage, 1e-6);
        EXPECT_NEAR(result.m_offset.GetDbl(), c.m_dOffset, 1e-6);
        EXPECT_NEAR(result.m_aboveCentreline.GetDbl(), c.m_dAboveCentreline, 1e-6);
        EXPECT_NEAR(result.m_deviation.GetDbl(), c.m_dCut, 1e-6);
    }
}

// All roads: 10 m wide, both halves fall by 2 % to the outside, chainage 1000 at the start.

TEST(Signs, StraightNorth)
{
    // Left and below: the surface is at 100 - 2 * 0.02 = 99.96, and 99 - 99.96 = -0.96. At the
    // edge, 5 m out, it is at 99.9.
    CheckRoad(MakeRoad(MakeLine({{1000, 2000, 100}, {1000, 2100, 100}})),
              {
                  {"right and above: cut", {1003, 2050, 101}, 1050, 3, 1, 1.06},
                  {"left and below: fill", {998, 2020, 99}, 1020, -2, -1, -0.96},
                  {"on the centreline", {1000, 2060, 100}, 1060, 0, 0, 0},
                  {"on the left edge", {995, 2010, 99.9}, 1010, -5, -0.1, 0},
              });
}

// After 50 m the foot is (-30, -40). The direction is (-0.6, -0.8) and right of it is (-0.8, 0.6),
// so 2 m to the right is (-31.6, -38.8).
TEST(Signs, StraightSouthWest)
{
    // 3-4-5 triangle; travelling south-west, north-west is on the right.
    CheckRoad(MakeRoad(MakeLine({{0, 0, 50}, {-60, -80, 50}})),
              {
                  {"north-west: right", {-31.6, -38.8, 50}, 1050, 2, 0, 0.04},
                  {"south-east: left", {-28.4, -41.2, 49}, 1050, -2, -1, -0.96},
              });
}

// 5 m inside the curve the radius is 95: 95 * 0.6 = 57 and 95 * 0.8 = 76 from the centre. The
// chainage is taken on the centreline, 1000 + 100 * 0.9273, whatever the offset.
TEST(Signs, Curves)
{
    // Quarter circles of radius 100 that start northwards. 3-4-5 again: cos a = 0.6, a = 0.927295218.
    CheckRoad(MakeRoad(MakeArc({0, 0, 10}, {100, 100, 10}, 100, true)),
              {
                  {"right curve, inside: right", {100 - 57, 76, 11}, 1092.7295218, 5, 1, 1.1},
                  {"right curve, outside: left", {100 - 61.2, 81.6, 10}, 1092.7295218, -2, 0, 0.04},
              });
    // The mirrored curve: the offsets change their sign, chainages and cuts stay.
    CheckRoad(MakeRoad(MakeArc({0, 0, 10}, {-100, 100, 10}, 100, false)),
              {
                  {"left curve, inside: left", {57 - 100, 76, 11}, 1092.7295218, -5, 1, 1.1},
                  {"left curve, outside: right", {61.2 - 100, 81.6, 10}, 1092.7295218, 2, 0, 0.04},
              });
}

TEST(Signs, FallingGrade)
{
    const auto line = MakeLine({{0, 0, 100}, {0, 100, 90}});
    // Height differences are vertical here: the road is at 95 after 50 m, and 1 m to the side it
    // is 0.02 m lower.
    CheckRoad(MakeRoad(line), {{"2 m above the falling road", {1, 50, 97}, 1050, 1, 2, 2.02}});

    CollectionC<GMP::RefCountPtrC<Polyline3DInfoI>> infos;
    CollectionC<GMP::RefCountPtrC<Project3DResultC>> results;
    // Project knows the point twice: index 0 is the foot in plan, index 1 the foot in elevation,
    // square to the inclined line. The latter lies 0.198 m further back than the point.
    ASSERT_EQ(line->Project({1, 50, 97}, infos, results), 1U);
    GMP::RefCountPtrC<Project3DResultC> foot;
    ASSERT_TRUE(results.GetItem(0, foot));
    // Inclination -atan 0.1: cosine 0.99503719, sine times cosine -10/101.
    EXPECT_NEAR(foot->GetOffset(1).GetDbl(), 2 * 0.99503719, 1e-8);
    EXPECT_NEAR(foot->GetDistance2D(1).GetDbl(), 50 - 20.0 / 101, 1e-9);
    EXPECT_NEAR(foot->GetDirection(ALN_Horizontal).GetDbl(), 1.57079633, 1e-8);
    // Falling means a negative inclination, which is given as an angle between 0 and a full turn.
    EXPECT_NEAR(foot->GetDirection(ALN_Vertical).GetDbl(), 6.28318531 - 0.09966865, 1e-8);
}

/// Lines that run north beside a level centreline at height 10.
GMP::RefCountPtrC<LayerC> MakeParallels(const std::vector<std::pair<double, double>>& offsetsAndHeights)
{
    GMP::RefCountPtrC<LayerC> layer(new LayerC);
    layer->AddStringline(MakeLine({{0, 0, 10}, {0, 100, 10}}));
    layer->SetCentrelineId(1);
    // The centreline has id 1, and ++id gives the others 2, 3 and so on, in the order of the list.
    unsigned id = 1;
    for (const auto& [offset, height] : offsetsAndHeights) {
        layer->AddStringline(MakeLine({{offset, 0, height}, {offset, 100, height}}, ++id));
    }
    return layer;
}

TEST(Signs, UpAndDownOrAtRightAnglesToTheSurface)
{
    // Level to the left; to the right it falls 3 m in 4 m.
    const auto layer = MakeParallels({{-4, 10}, {4, 7}});
    const DesignCheckC vertical(*layer);
    const DesignCheckC perpendicular(*layer, {.m_bPerpendicular = true});
    struct CaseT {
        const char* m_szName;
        double m_dOffset, m_dHeight;
        double m_dAbove;  ///< vertically
        double m_dDeviation, m_dFootOffset, m_dFootHeight;
    };
    // The slope is a 3-4-5 triangle, and its normal is (0.6, 0.8): half a metre from (2, 8.5) is
    // (2.3, 8.9). The vertical distance there is 0.5 / 0.8 = 0.625. Seen from (0.3, 10.4) the
    // perpendicular meets the slope just at the ridge. The design point moves with the mode: under
    // the point when vertical, at the foot of the perpendicular otherwise.
    for (const CaseT& c : {CaseT{"above the slope", 2.3, 8.9, 0.625, 0.5, 2, 8.5},
                           {"below the slope", 1.7, 8.1, -0.625, -0.5, 2, 8.5},
                           {"over the ridge", 0.3, 10.4, 0.625, 0.5, 0, 10},
                           {"the slope goes on beyond its line", 8.15, 4.2, 0.3125, 0.25, 8, 4},
                           {"and so does the level side", -7, 9, -1, -1, -7, 10}}) {
        SCOPED_TRACE(c.m_szName);
        const GMP::Point3DC point(c.m_dOffset, 50, c.m_dHeight);
        EXPECT_NEAR(vertical.Check(point).m_deviation.GetDbl(), c.m_dAbove, 1e-9);
        EXPECT_NEAR(vertical.Check(point).m_designPoint.GetZ(), c.m_dHeight - c.m_dAbove, 1e-9);
        const DesignCheckResultT result = perpendicular.Check(point);
        EXPECT_NEAR(result.m_deviation.GetDbl(), c.m_dDeviation, 1e-9);
        EXPECT_NEAR(result.m_designPoint.GetX(), c.m_dFootOffset, 1e-9);
        EXPECT_NEAR(result.m_designPoint.GetY(), 50, 1e-9);
        EXPECT_NEAR(result.m_designPoint.GetZ(), c.m_dFootHeight, 1e-9);
    }
}

TEST(Signs, KerbAndWhatLiesBehindIt)
{
    // Two lines at offset 4 make the vertical face of the kerb, from 10 to 10.15. The order in
    // which they are listed is from foot to top.
    const auto layer = MakeParallels({{-4, 10}, {4, 10}, {4, 10.15}, {6, 10.15}});
    const DesignCheckC check(*layer);
    EXPECT_NEAR(check.Check({3, 50, 10.3}).m_deviation.GetDbl(), 0.3, 1e-9);
    // Between foot and top of the kerb the point is on the face, so it is neither too high nor too
    // low.
    EXPECT_NEAR(check.Check({4, 50, 10.05}).m_deviation.GetDbl(), 0, 1e-9);
    EXPECT_NEAR(check.Check({5, 50, 10.3}).m_deviation.GetDbl(), 0.15, 1e-9);
    // Without the last line the road ends with the face of the kerb, and that leads nowhere.
    const DesignCheckC narrow(*layer, {.m_dCorridor = 5});
    // A corridor of 5 m leaves out the line at 6 and keeps both lines at 4. The lane before the
    // kerb is not affected.
    EXPECT_NEAR(narrow.Check({3, 50, 10.3}).m_deviation.GetDbl(), 0.3, 1e-9);
    // A vertical face has no slope that could be carried on to offset 5.
    EXPECT_EQ(narrow.Check({5, 50, 10.3}).m_state, DesignCheckResultT::DC_NoDesign);
}

TEST(Signs, RoadsThatComeByAgainBuiltAsDesigned)
{
    for (const BuiltRoadT& road : MakeRoadsThatComeByAgain()) {
        SCOPED_TRACE(road.m_szName);
        GMP::RefCountPtrC<LayerC> layer(new LayerC);
        unsigned id = 0;
        for (const auto& line : road.m_lines) {
            // The first line of each road gets id 1 and is its centreline.
            layer->AddStringline(MakeLine(line, ++id));
        }
        layer->SetCentrelineId(1);
        for (const bool perpendicular : {false, true}) {
            const DesignCheckC check(*layer, {.m_bPerpendicular = perpendicular});
            int wrong = 0;
            for (const BuiltRoadT::PlaceT& place : road.GetPlaces(1.0)) {
                const DesignCheckResultT result = check.Check(place.m_point);
                // A deviation of zero is not enough, since another part of the same road may pass
                // near the place. Offset and distance show that the check took the part on which
                // the place was set out.
                const bool isRight = std::abs(result.m_deviation.GetDbl()) < 1e-6 &&
                                     std::abs(result.m_offset.GetDbl() - place.m_dOffset) < 1e-6 &&
                                     std::abs(result.m_distance.GetDbl() - place.m_dDistance) < 1e-6;
                EXPECT_TRUE(isRight) << "at " << place.m_dDistance << ", offset " << place.m_dOffset << ": "
                                     << result.m_deviation.GetDbl() << " at " << result.m_distance.GetDbl()
                                     << ", offset " << result.m_offset.GetDbl() << ", state " << result.m_state;
                // Counts only the wrong places, and after five of them goes on to the next mode,
                // so that a broken road doesn't flood the output.
                if (!isRight && ++wrong == 5) {
                    break;
                }
            }
        }
    }
}

TEST(Signs, LinesThatAreThereTwice)
{
    const auto once = MakeParallels({{-5, 9.9}, {5, 9.9}});
    const auto twice = MakeParallels({{-5, 9.9}, {-5, 9.9}, {5, 9.9}, {5, 9.9}});
    // The outer copy is 2 mm further out and 1 mm higher. A slope taken from such a pair would be
    // 50 % upwards, and 3 m beyond it the surface would be some 1.5 m wrong.
    const auto nearly = MakeParallels({{-5, 9.9}, {-5.002, 9.901}, {5.002, 9.901}, {5, 9.9}});
    for (const auto& layer : {once, twice, nearly}) {
        for (const bool perpendicular : {false, true}) {
            const DesignCheckC check(*layer, {.m_bPerpendicular = perpendicular});
            for (const double offset : {-8.0, 8.0}) {
                // 2 m below the centreline, where the surface lies 0.16 m below it.
                EXPECT_NEAR(check.Check({offset, 50, 8}).m_deviation.GetDbl(), -1.84, 0.0015);
            }
            EXPECT_NEAR(check.Check({4, 50, 10}).m_deviation.GetDbl(), 0.08, 1e-4);
        }
    }
}

TEST(Signs, WhereALineIsMissingTheOtherLaneDoesNotGoOnAcrossTheCentreline)
{
    // Crowned; the left line has a gap from 40 to 60 m and ends at 80 m.
    GMP::RefCountPtrC<GMP::PolycurveC> left(new GMP::Polyline3DC);
    // The second piece doesn't start where the first one ends, and that is the gap: one line, two
    // pieces.
    left->AddSegment(GMP::LineC({-4, 0, 9.9}, {-4, 40, 9.9}));
    left->AddSegment(GMP::LineC({-4, 60, 9.9}, {-4, 80, 9.9}));
    const auto layer = MakeParallels({{4, 9.9}});
    layer->AddStringline(MakeLine(left, 3));
    for (const bool perpendicular : {false, true}) {
        const DesignCheckC check(*layer, {.m_bPerpendicular = perpendicular});
        // In the first piece, in the gap, in the second piece, just beyond the end and well beyond
        // it.
        for (const double north : {30.0, 50.0, 70.0, 81.0, 95.0}) {
            SCOPED_TRACE(testing::Message() << north << (perpendicular ? ", perpendicular" : ""));
            const bool isThere = north == 30.0 || north == 70.0;
            for (const double offset : {-6.0, -4.0, -2.0, 0.0, 2.0, 4.0, 6.0}) {
                // The point is on the crowned surface, so the deviation has to be zero wherever
                // there is a design. If the right lane went on to the left, it would be at 10.1 at
                // offset -4 instead of 9.9.
                const DesignCheckResultT result = check.Check({offset, north, 10 - 0.025 * std::abs(offset)});
                // Offset 0 is on the centreline and belongs to the right lane too, so it has an
                // answer even in the gap.
                if (offset < 0.0 && !isThere) {
                    EXPECT_EQ(result.m_state, DesignCheckResultT::DC_NoDesign);
                    EXPECT_FALSE(result.m_deviation.IsValid());
                } else {
                    EXPECT_NEAR(result.m_deviation.GetDbl(), 0.0, 1e-9) << offset;
                }
            }
        }
    }
    // A lane whose layer has no line left of the centreline goes on there.
    EXPECT_NEAR(DesignCheckC(*MakeParallels({{4, 9.9}})).Check({-2, 50, 10.05}).m_deviation.GetDbl(), 0.0, 1e-9);
}

TEST(Signs, RoundTunnel)
{
    // Radius 5 around 2 m above the axis, known from before the axis begins.
    GMP::CircularArcC circle;
    // Start and end are the same point, which makes a full circle.
    circle.Create({0, -3, 0}, {0, -3, 0}, {0, 2, 0}, true);
    GMP::RefCountPtrC<GMP::PolycurveC> outline(new GMP::Polyline3DC);
    outline->AddSegment(circle);
    const DesignCheckC check(*MakeTunnel(MakeLine({{0, 0, 100}, {0, 100, 100}}), {{990, outline}}));
    struct CaseT {
        double m_dOffset, m_dHeight, m_dDeviation, m_dFootOffset, m_dFootHeight;
    };
    // In the last two rows the place is 6 m and 4 m from the centre in a 3-4-5 direction: (-3.6,
    // 4.8) is 1 m outside the radius of 5, (-2.4, -3.2) is 1 m inside. The foot is on the same
    // ray, 5 m from the centre.
    for (const CaseT& c : {CaseT{0, 107.1, 0.1, 0, 107},
                           {4.9, 102, -0.1, 5, 102},
                           {0, 97.2, -0.2, 0, 97},
                           {-3.6, 106.8, 1, -3, 106},
                           {-2.4, 98.8, -1, -3, 98}}) {
        SCOPED_TRACE(testing::Message() << c.m_dOffset << " " << c.m_dHeight);
        const DesignCheckResultT result = check.Check({c.m_dOffset, 50, c.m_dHeight});
        EXPECT_NEAR(result.m_deviation.GetDbl(), c.m_dDeviation, 1e-9);
        EXPECT_NEAR(result.m_designPoint.GetX(), c.m_dFootOffset, 1e-9);
        EXPECT_NEAR(result.m_designPoint.GetZ(), c.m_dFootHeight, 1e-9);
    }
}

TEST(Signs, TunnelIsNegativeInsideHoweverItWasDrawn)
{
    // A box 10 m wide, from 1 m below the axis to 7 m above; the axis runs north at height 100.
    const std::vector<GMP::Point3DC> clockwise = {{-5, -1, 0}, {-5, 7, 0}, {5, 7, 0}, {5, -1, 0}, {-5, -1, 0}};
    // The same corners in reverse order, so that inside changes from the right of the line to its
    // left.
    const std::vector<GMP::Point3DC> anticlockwise(clockwise.rbegin(), clockwise.rend());
    // Corners that are there twice or more change no outline.
    const std::vector<GMP::Point3DC> doubled = {{-5, -1, 0}, {-5, -1, 0}, {-5, 7, 0}, {5, 7, 0},  {5, 7, 0},
                                                {5, 7, 0},   {5, -1, 0},  {5, -1, 0}, {-5, -1, 0}};

    struct CaseT {
        const char* m_szName;
        GMP::Point3DC m_point;
        double m_dOffset;
        double m_dOverbreak;
    };
    // Beyond a corner the distance is taken to the corner itself: 0.3 m and 0.4 m give 0.5. In
    // line with the roof the place is neither left nor right of the roof's line, so the sign can't
    // come from that piece alone; it is 1 m outside.
    const CaseT cases[] = {
        {"rock 1 m inside the right wall: underbreak", {4, 50, 103}, 4, -1},
        {"0.5 m behind the right wall: overbreak", {5.5, 50, 103}, 5.5, 0.5},
        {"0.2 m behind the left wall", {-5.2, 50, 101}, -5.2, 0.2},
        {"hanging 0.3 m from the roof", {1, 50, 106.7}, 1, -0.3},
        {"above the roof", {1, 50, 107.4}, 1, 0.4},
        {"below the floor", {-1, 50, 98.9}, -1, 0.1},
        {"on the wall", {5, 50, 102}, 5, 0},
        {"beyond the upper right corner, 3-4-5", {5.3, 50, 107.4}, 5.3, 0.5},
        {"in line with the roof, outside", {6, 50, 107}, 6, 1},
    };
    for (const auto* outline : {&clockwise, &anticlockwise, &doubled}) {
        SCOPED_TRACE(outline == &clockwise ? "clockwise" : outline == &doubled ? "doubled corners" : "anticlockwise");
        const DesignCheckC check(*MakeTunnel(MakeLine({{0, 0, 100}, {0, 100, 100}}), {{1000, MakeOutline(*outline)}}));
        for (const CaseT& c : cases) {
            SCOPED_TRACE(c.m_szName);
            const DesignCheckResultT result = check.Check(c.m_point);
            EXPECT_EQ(result.m_state, DesignCheckResultT::DC_Done);
            // The same for all rows, since the places differ only across the axis.
            EXPECT_NEAR(result.m_chainage.GetDbl(), 1050, 1e-9);
            EXPECT_NEAR(result.m_offset.GetDbl(), c.m_dOffset, 1e-9);
            EXPECT_NEAR(result.m_deviation.GetDbl(), c.m_dOverbreak, 1e-9);
        }
    }
}

TEST(Signs, TunnelWhoseProfilesHaveCornersForTheArcsOfTheNext)
{
    // A box 10 m wide and 8 m high, whose upper left corner gets round and sharp again.
    const auto box = MakeOutline({{-5, -1, 0}, {-5, 7, 0}, {-5, 7, 0}, {5, 7, 0}, {5, -1, 0}, {-5, -1, 0}});
    GMP::RefCountPtrC<GMP::PolycurveC> rounded(new GMP::Polyline3DC);
    GMP::CircularArcC corner;
    // A quarter circle of radius 2 around (-3, 5), from the wall to the roof. With it the outline
    // has five pieces, as many as the box, where the repeated corner is a piece of length zero.
    // That pairs the arc with the corner and each side with its like.
    corner.Create({-5, 5, 0}, {-3, 7, 0}, {-3, 5, 0}, true);
    rounded->AddSegment(GMP::LineC({-5, -1, 0}, {-5, 5, 0}));
    rounded->AddSegment(corner);
    rounded->AddSegment(GMP::LineC({-3, 7, 0}, {5, 7, 0}));
    rounded->AddSegment(GMP::LineC({5, 7, 0}, {5, -1, 0}));
    rounded->AddSegment(GMP::LineC({5, -1, 0}, {-5, -1, 0}));
    const DesignCheckC check(
        *MakeTunnel(MakeLine({{0, 0, 100}, {0, 100, 100}}), {{1000, box}, {1050, rounded}, {1090, box}}));
    // Next to the boxes the arc is tiny: at 0.5 m its radius is 0.02 m, at 1e-7 m a few
    // nanometres. At 95 the last box holds on.
    for (const double north : {0.0, 1e-7, 0.5, 50.0, 89.5, 90.0, 95.0}) {
        SCOPED_TRACE(north);
        // Roof and left wall are checked where the rounding doesn't reach, so their distances have
        // to stay the same all along the tunnel.
        EXPECT_NEAR(check.Check({0, north, 106.8}).m_deviation.GetDbl(), -0.2, 1e-9);
        EXPECT_NEAR(check.Check({-5.3, north, 102}).m_deviation.GetDbl(), 0.3, 1e-9);
    }
    // Beyond the corner, 3-4-5.
    EXPECT_NEAR(check.Check({-5.3, 0, 107.4}).m_deviation.GetDbl(), 0.5, 1e-9);
    // From the centre of the arc, 3-4-5 again.
    EXPECT_NEAR(check.Check({-3 - 1.5, 50, 105 + 2}).m_deviation.GetDbl(), 0.5, 1e-9);
}

}  // namespace
