/*
 * Checks how surveyed points and angles become athletics marks, and how those marks become a
 * ranking. Most tests walk a table of inputs with expected results. Lengths are compared within a
 * small tolerance, while cut marks and shown texts must match exactly. A missing result appears
 * either as NO_MARK or as an empty optional, and optionals are asserted before they are read. The
 * cut to whole decimals recurs in the shown text and in the ranking, so changing it affects those
 * tests too.
 */
#include "ATH_AppModel.h"

#include <gtest/gtest.h>
#include <numbers>

namespace ATH {
namespace {

constexpr double TENTH_OF_A_MILLIMETRE = 1e-4;
// Radians in one gon, a full circle having 400: a bearing of 100 becomes pi / 2.
constexpr double GON = std::numbers::pi / 200.0;

TEST(MarkTest, IsCutAndNeverRoundedUp)
{
    struct CaseT {
        double m_dMark;
        int m_iDecimals;
        double m_dCut;
    };
    // The cut goes towards zero, so -3.456 with one decimal gives -3.4 and not -3.5.
    for (const CaseT& c :
         {CaseT{12.3456, 2, 12.34}, CaseT{12.3456, 3, 12.345}, CaseT{7.9999, 2, 7.99}, CaseT{69.999999, 2, 69.99},
          CaseT{7.99, 2, 7.99}, CaseT{0.009, 2, 0.0},
          // Binary numbers a hair below the step count as the step below.
          CaseT{1.15, 2, 1.14}, CaseT{8.2, 2, 8.19}, CaseT{12.34, 2, 12.34}, CaseT{-3.456, 1, -3.4}, CaseT{5.6, 0, 5.0},
          CaseT{300000.12345, 4, 300000.1234}, CaseT{NO_MARK, 2, NO_MARK}, CaseT{GMP::UNDEFINED, 2, NO_MARK}}) {
        // Compared exactly, so the cut must return the same double as the literal. This also
        // relies on NO_MARK being equal to itself, which a NaN would not be.
        EXPECT_EQ(TruncateDecimals(c.m_dMark, c.m_iDecimals), c.m_dCut) << c.m_dMark << " " << c.m_iDecimals;
    }
}

TEST(MarkTest, IsReadAsTheScoreboardHasIt)
{
    struct CaseT {
        int m_iEvent;
        double m_dMark;
        int m_iDecimals;
        const char* m_szShown;
    };
    // The text must show the cut value, not one rounded by formatting: 8.2 is stored slightly
    // below 8.20 and reads 8.19. NO_MARK gives an empty text.
    for (const CaseT& c : {CaseT{AE_Discus, 45.6789, 2, "45.67"}, CaseT{AE_HorizontalJumps, 8.2, 2, "8.19"},
                           CaseT{AE_PoleVault, 4.4799, 2, "4.47"}, CaseT{AE_PoleVault, 5.6785, 2, "5.67"},
                           CaseT{AE_PoleVault, 5.96, 1, "5.9"}, CaseT{AE_PoleVault, NO_MARK, 2, ""}}) {
        EXPECT_EQ(AppModelC(c.m_iEvent).ShowMark(c.m_dMark, c.m_iDecimals), c.m_szShown) << c.m_dMark;
    }
}

TEST(MarkTest, OfThrowsAndJumps)
{
    struct ThrowT {
        GMP::Point3DC m_landing, m_centre;
        double m_dRadius, m_dMark;
    };
    for (const ThrowT& c : {
             // Only the plan distance counts, so the centre's height of 3 changes nothing: 18.112
             // east and 51.308 south make 54.411, less the radius of 1.25 gives 53.161. A landing
             // inside the circle stays negative, as -0.25 in the last row shows.
             ThrowT{{600034.304, 5199956.234, 0}, {600016.192, 5200007.542, 3}, 1.25, 53.1609861},
             ThrowT{{599973.754, 5200019.176, 0}, {600026.794, 5200018.284, 0}, 1.0675F, 51.9800001},
             ThrowT{{599950.258, 5199972.568, 0}, {600001.875, 5200021.682, 0}, 8.0, 63.2495592},
             ThrowT{{1, 0, 0}, {0, 0, 0}, 1.25, -0.25},
         }) {
        EXPECT_NEAR(ComputeThrow(c.m_landing, c.m_centre, c.m_dRadius), c.m_dMark, 1e-6);
    }
    struct JumpT {
        GMP::Point3DC m_landing, m_from, m_to;
        double m_dMark;
    };
    for (const JumpT& c : {
             // The mark is the perpendicular plan distance to the line through both points,
             // extended past its ends and without sign or height. When both points coincide in
             // plan, the distance to that point is taken: 3 and 4 give 5.
             JumpT{{600023.52, 5200049.402, 0}, {600021.226, 5200041.343, 0}, {600020.474, 5200040.789, 0}, 5.1277477},
             JumpT{{600035.307, 5200016.047, 0}, {600028.855, 5200019.834, 0}, {600029.808, 5200018.927, 0}, 1.7048629},
             JumpT{{3, 7.25, 0}, {0, 0, 0}, {10, 0, 0}, 7.25},
             JumpT{{3, -7.25, 9}, {0, 0, 0}, {10, 0, 0}, 7.25},
             JumpT{{25, 4, 0}, {0, 0, 0}, {10, 0, 0}, 4.0},  // beyond the end of the board
             JumpT{{3, 4, 0}, {0, 0, 0}, {0, 0, 1}, 5.0},
         }) {
        EXPECT_NEAR(ComputeJump(c.m_landing, c.m_from, c.m_to), c.m_dMark, 1e-6);
        // The take-off point must lie exactly one mark away from the landing, so both functions
        // have to treat extended and degenerate lines alike.
        EXPECT_NEAR(GMP::PlanDistance(c.m_landing, FindTakeOff(c.m_landing, c.m_from, c.m_to)), c.m_dMark, 1e-6);
    }
}

TEST(CircleTest, IsFoundFromItsEdge)
{
    struct CaseT {
        const char* m_szName;
        PointsT m_edge;
        // Matters only with two edge points. Three points yield their own radius: the first case
        // passes 9.0 and expects 1.0.
        double m_dRadius;
        std::optional<CircleT> m_circle;
    };
    // With two points the centre lies to the right of the way from first to second, so their order
    // picks the side. Half the chord is 2, and sqrt(64 - 4) = 7.7459667 is the distance back from
    // it. Ends 18 apart cannot lie on a circle of radius 8. The centre's height is the mean of the
    // points: (1 + 2 + 6) / 3 = 3.
    const CaseT cases[] = {
        {"a quarter", {{1, 0, 1}, {0, 1, 2}, {-1, 0, 6}}, 9.0, CircleT{{0, 0, 3}, 1.0}},
        {"seven digits",
         {{600013.5888, 5200068.0158, 0}, {600013.4963, 5200068.3778, 0}, {600013.5043, 5200067.4237, 0}},
         1.25,
         CircleT{{600012.3460794, 5200067.891072, 0}, 1.2489642}},
        {"on a line", {{0, 0, 0}, {1, 1, 0}, {2, 2, 0}}, 1.25, std::nullopt},
        {"twice the same", {{0, 0, 0}, {0, 0, 0}, {2, 1, 0}}, 1.25, std::nullopt},
        {"javelin thrown north, left end first", {{-2, 0, 1}, {2, 0, 2}}, 8.0, CircleT{{0, -7.7459667, 1.5}, 8.0}},
        {"javelin thrown east", {{0, 2, 0}, {0, -2, 0}}, 8.0, CircleT{{-7.7459667, 0, 0}, 8.0}},
        {"ends too far apart", {{-9, 0, 0}, {9, 0, 0}}, 8.0, std::nullopt},
        {"one point", {{1, 0, 0}}, 1.25, std::nullopt},
    };
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_szName);
        const auto circle = FindCircle(c.m_edge, c.m_dRadius);
        // Leaves the whole test on a mismatch, so neither optional is read while empty and later
        // cases do not run.
        ASSERT_EQ(circle.has_value(), c.m_circle.has_value());
        if (circle) {
            EXPECT_NEAR(circle->m_centre.GetX(), c.m_circle->m_centre.GetX(), 1e-6);
            EXPECT_NEAR(circle->m_centre.GetY(), c.m_circle->m_centre.GetY(), 1e-6);
            EXPECT_NEAR(circle->m_centre.GetZ(), c.m_circle->m_centre.GetZ(), 1e-9);
            EXPECT_NEAR(circle->m_dRadius, c.m_circle->m_dRadius, 1e-6);
        }
    }
}

TEST(CrossbarTest, IsMeasuredAboveTheMeanOfTheGround)
{
    // The mean height is 0.07 / 3 = 0.0233333, which leaves 4.9766667 below a bar at 5.0. The
    // deviation of 0.05 is the span from lowest to highest point.
    const auto ground = FindGround({{600000, 5200000, 0.0}, {600003, 5200000, 0.02}, {600001, 5200004, 0.05}});
    ASSERT_TRUE(ground);
    EXPECT_NEAR(ground->m_dDeviation, 0.05, 1e-12);
    EXPECT_NEAR(ground->m_ground.GetHeightAbove(5.0), 4.9766667, 1e-6);
    // These points lie on one line in plan, which is refused even though their heights do not.
    EXPECT_FALSE(FindGround({{0, 0, 0}, {1, 1, 1}, {2, 2, 5}}));
    EXPECT_TRUE(IsNone(GroundT().GetHeightAbove(5.0))) << "no ground";
}

TEST(CrossbarTest, IsSightedThroughAVerticalPlane)
{
    struct CaseT {
        const char* m_szName;
        GMP::Point3DC m_base1, m_base2;
        double m_dOffset, m_dBearing, m_dV, m_dHeight, m_dFromMiddle;
    };
    // Bearings run clockwise from the y axis and vertical angles from the zenith, so 100 and 100
    // look level along x. The plane reaches past the bases: the "askew" sight meets it near x =
    // 9.39, before the first base at 12.556. NO_MARK marks sights that run parallel to the bar and
    // never meet it.
    const CaseT cases[] = {
        {"level sight", {10, -2, 0}, {10, 2, 0}, 0, 100, 100, 1.5, 0},
        {"an offset of half a millimetre is none", {10, -2, 0}, {10, 2, 0}, 0.0005, 100, 100, 1.5, 0},
        {"askew", {12.556, 21.49, 0}, {16.104, 20.616, 0}, 0, 25.4, 84.8, 7.38268841, 5.088741445},
        {"bar behind", {12.722, 21.71, 0}, {16.036, 21.881, 0}, 0.4, 28.2, 85.2, 7.263127589, 3.930236929},
        {"away whatever the sign",
         {13.178, 22.796, 0},
         {16.422, 22.945, 0},
         -0.4,
         28.7,
         87.5,
         6.605973717,
         3.601191659},
        {"along the bar", {10, -2, 0}, {10, 2, 0}, 0, 0, 90, NO_MARK, 0},
        {"the other way", {10, -2, 0}, {10, 2, 0}, 0, 300, 90, NO_MARK, 0},
    };
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_szName);
        // The last argument is the point from which the offset leads away. The middle moves with
        // the bar, so the distances from it include the offset.
        const auto bar = CrossbarC::Create(c.m_base1, c.m_base2, c.m_dOffset, {0, 0, 0});
        ASSERT_TRUE(bar);
        const auto sighted = bar->Sight({0, 0, 1.5}, c.m_dBearing * GON, c.m_dV * GON);
        ASSERT_EQ(sighted.has_value(), !IsNone(c.m_dHeight));
        if (sighted) {
            EXPECT_NEAR(sighted->GetZ(), c.m_dHeight, TENTH_OF_A_MILLIMETRE);
            EXPECT_NEAR(GMP::PlanDistance(*sighted, bar->GetMiddle()), c.m_dFromMiddle, TENTH_OF_A_MILLIMETRE);
        }
    }
    EXPECT_FALSE(CrossbarC::Create({1, 1, 0}, {1, 1, 5}, 0, {0, 0, 0})) << "both bases at one place";
}

TEST(RankingTest, EqualResultsAreDecidedAsByTheJudges)
{
    // Writes places and athletes as one text, so a single comparison covers order, shared places
    // and who is left out.
    const auto rank = [](const AppModelC::MarksT& marks, bool areBars) {
        const RankingT ranking = MakeRanking(marks, 2, areBars);
        StringC text;
        for (std::size_t i = 0; i < ranking.m_marks.size(); ++i) {
            text += StringC(std::to_string(ranking.m_places[i])) + " " + ranking.m_marks[i].m_strAthleteId + ", ";
        }
        return text;
    };
    // The best mark of each athlete counts, so A leads with 7.30. C has only a negative mark and
    // gets no place.
    EXPECT_EQ(
        rank({{"A", 1, 7.10}, {"B", 2, 7.25}, {"A", 3, -8.0}, {"A", 4, 7.30}, {"C", 5, -1.0}, {"Team 2", 6, 7.20}},
             false),
        "1 A, 2 B, 3 Team 2, ");
    // The millimetres that nobody reads decide nothing.
    const AppModelC::MarksT equal = {{"A", 1, 60.001}, {"B", 2, 60.009}, {"C", 3, 60.005}, {"A", 4, 58.0},
                                     {"B", 5, 57.0},   {"C", 6, 58.004}, {"D", 7, 60.0},   {"E", 8, 50.0}};
    // Cut to 60.00, the first four are level. The second-best marks then decide: A and C both have
    // 58.00, B has 57.00 and D has none. A shared place uses up the next one, so B is third.
    EXPECT_EQ(rank(equal, false), "1 C, 1 A, 3 B, 4 D, 5 E, ");
    // For bars the second-best marks are not consulted, so all four share first place and E is
    // fifth.
    EXPECT_EQ(rank(equal, true), "1 B, 1 C, 1 A, 1 D, 5 E, ");
}

}  // namespace
}  // namespace ATH
