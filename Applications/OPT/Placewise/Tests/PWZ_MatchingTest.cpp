/*
 * Checks how prisms seen by an instrument are matched to known points, and how sure the searcher
 * is of the result. Apart from the cancelling test, the searches are fed through MakeSearcher,
 * which turns true prism positions into the instrument's own system with Measure, so equal
 * coordinates can't give the answer away. A match refers to its prism and its known point by their
 * index in the two lists, so the expected values are plain list positions. The outcome belongs to
 * the searcher that ran, so tests that ask for it keep that object instead of calling Search. One
 * test compares PointGridC with a plain loop over the pairs.
 */
#include "GMAT_Constants.h"
#include "GUIEx_Progress.h"
#include "PWZ_MatchingSearcher.h"

#include <gtest/gtest.h>
#include <algorithm>
#include <cmath>
#include <random>
#include <utility>
#include <vector>

namespace PWZ {
namespace {

// Stands for a missing height in a known point; Measure tells it apart through Is3D.
constexpr double FLAT = GMP::UNDEFINED;

/// As an instrument at (12, -7, 3) sees them that reads 0.8 radians too much.
PointC Measure(const PointC& point)
{
    // X counts east and Y north, and bearings run clockwise from north. A point at (13, -7) lies 1
    // m due east, at bearing 1.571; it is returned as (0.697, -0.717), whose bearing is 2.371,
    // which is 0.8 more.
    const double x = point.GetX() - 12.0;
    const double y = point.GetY() + 7.0;
    // An instrument sees a height difference even where the known point has no height, so a flat
    // point gets the height 1.0 and is seen at -2.0. A prism at 101.2 is seen at 98.2.
    return {std::cos(0.8) * x + std::sin(0.8) * y, std::cos(0.8) * y - std::sin(0.8) * x,
            (point.Is3D() ? point.GetZ() : 1.0) - 3.0};
}

MatchingSearcherC MakeSearcher(const std::vector<PointC>& known, const std::vector<PointC>& prisms, double scale = 1.0)
{
    MatchingSearcherC searcher;
    searcher.SetTargets(known);
    std::vector<PointC> sources;
    for (const PointC& prism : prisms) {
        const PointC seen = Measure(prism);
        // The scale stretches the plan only; height differences stay as they are.
        sources.push_back({scale * seen.GetX(), scale * seen.GetY(), seen.GetZ()});
    }
    searcher.SetSources(std::move(sources));
    // At scale 1.0 the searcher keeps the tolerances it was built with, so these cases test its
    // defaults.
    if (scale != 1.0) {
        searcher.SetSearchingTolerances(0.5, 0.1, true);
    }
    return searcher;
}

// For tests that need the matches alone: the searcher is gone afterwards, and its outcome with it.
std::vector<MatchC> Search(const std::vector<PointC>& known, const std::vector<PointC>& prisms, double scale = 1.0)
{
    return MakeSearcher(known, prisms, scale).SearchMatches();
}

// An empty m_expected means that the search must return no match at all. A search that finds some
// of the prisms lists each of them, with -1 for those that stay unmatched.
struct CaseT {
    const char* m_szName;
    std::vector<PointC> m_known;
    std::vector<PointC> m_prisms;
    std::vector<int> m_expected;  ///< the known point of each prism, -1 for none
    double m_dScale = 1.0;
};

// The ten distances in plan between these points lie between 26.7 and 113.6 m and differ by more
// than 1.6 m from each other. A pair's length therefore already names its two points, and the
// height difference tells which end is which.
const std::vector<PointC> SITE = {
    {40, 12, 101.2}, {-15, 51, 103.4}, {-38, -26, 99.1}, {55.25, -9.88, 100.84}, {3, 80, 107}};
// A quarter turn maps the square onto itself, and all heights are equal, so four answers are
// equally good.
const std::vector<PointC> SQUARE = {{20, 20, 100}, {-20, 20, 100}, {-20, -20, 100}, {20, -20, 100}};

TEST(Matching, FindsTheRightPointsOrNone)
{
    std::vector<PointC> flatSite, columns;
    for (const PointC& point : SITE) {
        flatSite.push_back({point.GetX(), point.GetY(), FLAT});
    }
    for (int i = 0; i < 20; ++i) {
        // Five columns to a row, 6 m apart: 7 stands at (12, 6) and 13 at (18, 12). Prisms on 0, 7
        // and 13 fit 1, 8 and 14 just as well, so the grid alone can't give an answer.
        columns.push_back({6.0 * (i % 5), 6.0 * (i / 5), 100});
    }
    std::vector<PointC> wall;
    // The gaps are uneven, so a row of prisms has one place only: 9.4, 31.3 and 60.5 are 21.9 and
    // 29.2 m apart and can't be turned end for end.
    for (const double y : {3.1, 9.4, 14.2, 22.9, 31.3, 37.0, 48.8, 60.5}) {
        wall.push_back({50, y, 100});
    }
    std::vector<PointC> columnsAndMast = columns;
    // Comes after the twenty columns and so has index 20, which the case with the mast expects.
    columnsAndMast.push_back({40, 33, 112});

    // The first two points are 60 m apart. The case puts its second prism at 60.3 m, which is half
    // a percent too long, far more than the 100 ppm by which its distances are really stretched.
    std::vector<PointC> hill = {{0, 10, 102}, {60, 10, 109}};
    for (int i = 0; i < 38; ++i) {
        hill.push_back({std::fmod(37.3 * i, 100), std::fmod(61.7 * i, 100), 100 + std::fmod(7.19 * i, 10)});
    }

    const CaseT cases[] = {
        {"all", SITE, {SITE[2], SITE[0], SITE[3], SITE[1]}, {2, 0, 3, 1}},
        {"two of different height", SITE, {SITE[1], SITE[0]}, {1, 0}},
        {"without heights", flatSite, {flatSite[2], flatSite[0], flatSite[4]}, {2, 0, 4}},
        {"two without heights could be each other", flatSite, {flatSite[2], flatSite[0]}, {}},
        {"a stranger's prism", SITE, {SITE[0], {10, 5, 100.3}, SITE[1], SITE[2]}, {0, -1, 1, 2}},
        {"strangers alone", SITE, {{10, 5, 100.3}, {-22, 14, 102}, {31, 40, 99}}, {}},
        {"one known among strangers", SITE, {SITE[0], {-22, 14, 102}, {31, 40, 99}}, {}},
        {"one was moved by 8 cm", SITE, {SITE[0], {-14.92, 51, 103.4}, SITE[2], SITE[3], SITE[4]}, {0, 1, 2, 3, 4}},
        {"a square looks the same from four sides", SQUARE, SQUARE, {}},
        {"one corner 10 cm off",
         {{20.1, 20, 100}, SQUARE[1], SQUARE[2], SQUARE[3]},
         {{20.1, 20, 100}, SQUARE[1], SQUARE[2], SQUARE[3]},
         {0, 1, 2, 3}},
        {"columns in a grid", columns, {columns[0], columns[7], columns[13]}, {}},
        {"the mast tells which columns",
         columnsAndMast,
         {columns[0], columns[7], {40, 33, 112}, columns[13]},
         {0, 7, 20, 13}},
        {"prisms above each other",
         {{0, 0, 100}, {0, 0, 103}, {30, 5, 101}},
         {{0, 0, 103}, {30, 5, 101}, {0, 0, 100}},
         {1, 2, 0}},
        {"two in a row along the grid", {{100, 100, 12}, {100, 130, 10}}, {{100, 130, 10}, {100, 100, 12}}, {1, 0}},
        {"on a wall along the grid", wall, {wall[1], wall[4], wall[7]}, {1, 4, 7}},
        {"distances 500 ppm too long", SITE, {SITE[2], SITE[0], SITE[3], SITE[1]}, {2, 0, 3, 1}, 1.0005},
        {"two strangers that only a wild scale makes fit", hill, {hill[0], {60.3, 10, 109}}, {}, 1.0001},
        {"no known point", {}, {SITE[0], SITE[1]}, {}},
        {"one prism", SITE, {SITE[0]}, {}},
        {"none", SITE, {}, {}},
    };
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_szName);
        // Starts with -1 for each prism, so one without a match compares equal to an expected -1.
        std::vector<int> found(c.m_expected.size(), -1);
        const auto matches = Search(c.m_known, c.m_prisms, c.m_dScale);
        EXPECT_EQ(matches.empty(), c.m_expected.empty());
        for (const MatchC& match : matches) {
            // Must stop the test, not just report: where no match is expected, found is empty and
            // the next line would write past its end.
            ASSERT_LT(match.m_iSource, static_cast<int>(found.size()));
            found[match.m_iSource] = match.m_iTarget;
        }
        EXPECT_EQ(found, c.m_expected);
    }
}

TEST(Matching, SaysHowCertainItIs)
{
    std::mt19937 random(3);
    std::uniform_real_distribution<double> place(0.0, 150.0), height(100.0, 103.0);
    std::vector<PointC> site;
    while (site.size() < 25) {
        site.push_back({place(random), place(random), height(random)});
    }
    const auto shift = [](const PointC& point, double east, double up) {
        return PointC(point.GetX() + east, point.GetY(), point.GetZ() + up);
    };
    const PointC stranger(71, 48, 101.3);
    // The copies keep the 25 points of the site at the front, so site[0] has the same index in all
    // of them. The point added to masted and distant is reached with back().
    std::vector<PointC> masted = site, distant = site, crowded = site;
    while (crowded.size() < 90) {
        crowded.push_back({place(random), place(random), height(random)});
    }
    masted.push_back({20, 90, 130});
    distant.push_back({900, 400, 101.5});
    // Two right matches beside a stranger's prism are returned and yet called doubtful. Two prisms
    // alone are certain if one of them is on the 130 m mast or hundreds of metres away, as no
    // other pair of the site looks like that.
    const struct {
        const char* m_szName;
        std::vector<PointC> m_known;
        std::vector<PointC> m_prisms;
        MatchingSearcherC::OutcomeT m_outcome;
        std::size_t m_found;
    } cases[] = {
        {"three", site, {site[0], site[1], site[2]}, MatchingSearcherC::O_Certain, 3},
        {"three that a receiver has measured",
         site,
         {shift(site[0], 0.02, 0.03), shift(site[1], -0.02, -0.04), shift(site[2], 0.01, 0.02)},
         MatchingSearcherC::O_Certain,
         3},
        {"two and a stranger's", site, {site[0], stranger, site[1]}, MatchingSearcherC::O_Doubtful, 2},
        {"the same among many", crowded, {site[0], stranger, site[1]}, MatchingSearcherC::O_Doubtful, 2},
        {"strangers' alone", site, {stranger, {12, 130, 100.4}, {90, 17, 102.2}}, MatchingSearcherC::O_Nowhere, 0},
        {"two, of which one is high up", masted, {site[0], masted.back()}, MatchingSearcherC::O_Certain, 2},
        {"two, of which one is far away", distant, {site[0], distant.back()}, MatchingSearcherC::O_Certain, 2},
        {"corners of a square", SQUARE, {SQUARE[0], SQUARE[1], SQUARE[2]}, MatchingSearcherC::O_SeveralWays, 0},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.m_szName);
        MatchingSearcherC searcher = MakeSearcher(c.m_known, c.m_prisms);
        // The search must run first, as the outcome asked for below is that of the last search.
        EXPECT_EQ(searcher.SearchMatches().size(), c.m_found);
        EXPECT_EQ(searcher.GetOutcome(), c.m_outcome);
    }
}

TEST(Matching, StrangersAreNoneTheMoreCertainForOneFarPoint)
{
    // Prisms put down at random fit some known points by chance. The limit below is one in a
    // hundred, which is 5 of the 500 trials.
    constexpr int trials = 500;

    std::mt19937 random(5);
    std::uniform_real_distribution<double> place(0.0, 150.0), height(100.0, 100.5);
    const auto anywhere = [&] { return PointC(place(random), place(random), height(random)); };
    std::vector<PointC> site;
    while (site.size() < 50) {
        site.push_back(anywhere());
    }
    // The strangers stand within a square of 150 m, so they can't be on any of the last three
    // points. Such a point must not make a chance fit among the other fifty look more certain.
    const struct {
        const char* m_szName;
        PointC m_further;
    } cases[] = {
        {"one like the others", {75, 75, 100.2}},
        {"a mast", {75, 75, 140}},
        {"a church in the next village", {4000, 3000, 100.2}},
        {"the origin, typed by mistake", {-5000, -3000, 0}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.m_szName);
        std::vector<PointC> known = site;
        known.push_back(c.m_further);
        for (const int prisms : {2, 3}) {
            int certain = 0;
            for (int i = 0; i < trials; ++i) {
                std::vector<PointC> strangers(prisms);
                std::ranges::generate(strangers, anywhere);
                MatchingSearcherC searcher = MakeSearcher(known, strangers);
                searcher.SearchMatches();
                certain += searcher.GetOutcome() == MatchingSearcherC::O_Certain ? 1 : 0;
            }
            EXPECT_LE(certain, trials / 100) << prisms;
        }
    }
}

TEST(Matching, AMovedPointDoesNotHideTheOthers)
{
    // Runs 39 distances from 5 to 195 mm, 16 directions, four moved prisms and two scales, which
    // makes 4992 searches. This covers the range in which a moved prism goes from fitting to not
    // fitting.
    for (int millimetres = 5; millimetres < 200; millimetres += 5) {
        for (int direction = 0; direction < 16; ++direction) {
            for (int moved = 0; moved < 4; ++moved) {
                SCOPED_TRACE(testing::Message() << moved << ": " << millimetres << " mm, direction " << direction);
                const double angle = direction * GMAT::PI / 8.0;
                std::vector<PointC> prisms(SITE.begin(), SITE.begin() + 4);
                // The angle is a bearing, so its sine goes east: direction 4 is a quarter turn and
                // moves the prism due east.
                prisms[moved] = {SITE[moved].GetX() + 0.001 * millimetres * std::sin(angle),
                                 SITE[moved].GetY() + 0.001 * millimetres * std::cos(angle), SITE[moved].GetZ()};
                prisms.push_back({10, 5, 100.3});  // nobody's
                for (const double scale : {1.0, 1.0001}) {
                    const auto matches = Search(SITE, prisms, scale);
                    // Whether the moved prism still counts is left open, but the three that stayed
                    // must be found. They keep their order in SITE, so source and target have the
                    // same index.
                    EXPECT_GE(matches.size(), 3U) << scale;
                    for (const MatchC& match : matches) {
                        EXPECT_EQ(match.m_iTarget, match.m_iSource);
                    }
                }
            }
        }
    }
}

TEST(Matching, ThreePrismsAmongTenThousandPoints)
{
    std::mt19937 random(7);
    std::uniform_real_distribution<double> place(-500.0, 500.0), height(0.0, 10.0);
    std::vector<PointC> known;
    for (int i = 0; i < 10000; ++i) {
        known.push_back({place(random), place(random), height(random)});
    }
    // Real prisms are a few millimetres off their points, so two of the three are moved by 3 and
    // about 4.5 mm.
    const std::vector<PointC> near = {{known[17].GetX() + 0.003, known[17].GetY(), known[17].GetZ()},
                                      {known[4711].GetX(), known[4711].GetY() - 0.002, known[4711].GetZ() + 0.004},
                                      known[9999]};
    const auto matches = Search(known, near);
    ASSERT_EQ(matches.size(), 3);
    for (const MatchC& match : matches) {
        EXPECT_EQ(match.m_iTarget, (std::vector<int>{17, 4711, 9999}[match.m_iSource]));
    }
}

TEST(Matching, NoPairIsLeftOutOnALargeSite)
{
    constexpr double tolerance = 0.1;

    std::mt19937 random(11);
    std::uniform_real_distribution<double> place(0.0, 300.0);
    std::vector<PointC> points;
    for (int i = 0; i < 9000; ++i) {
        // Coordinates in the millions, as in national grids, so that the grid has to work far from
        // the origin.
        points.push_back({2600000.0 + place(random), 1200000.0 + place(random), FLAT});
    }
    PointGridC grid;
    grid.Build(points);
    // Zero looks for points at the same place. 310 m is longer than a side of the 300 m square,
    // though shorter than its diagonal of 424 m, so such pairs lie near opposite corners.
    for (const double length : {0.0, 2.0, 90.0, 310.0}) {
        SCOPED_TRACE(length);
        std::vector<std::pair<int, int>> expected, found;
        // Looks at all 40.5 million pairs and so can't miss one. The smaller index comes first and
        // the pairs come out sorted, which is the order that found is brought into below.
        for (int a = 0; a < static_cast<int>(points.size()); ++a) {
            for (int b = a + 1; b < static_cast<int>(points.size()); ++b) {
                const double dX = points[a].GetX() - points[b].GetX();
                const double dY = points[a].GetY() - points[b].GetY();
                if (std::abs(std::sqrt(dX * dX + dY * dY) - length) <= tolerance) {
                    expected.emplace_back(a, b);
                }
            }
        }
        grid.ForEachPair(length, tolerance, [&](int a, int b) {
            // The grid may name the two points either way round. A pair that it reports twice
            // stays in the list twice and fails the comparison.
            found.emplace_back(std::minmax(a, b));
            return true;
        });
        std::ranges::sort(found);
        // Without any expected pair, a grid that finds nothing would pass.
        EXPECT_FALSE(expected.empty());
        // Compared as a whole, so a failure prints two counts and not thousands of pairs.
        EXPECT_TRUE(found == expected) << found.size() << " of " << expected.size();
    }
}

TEST(Matching, CanBeCancelled)
{
    // Cancels as soon as it is asked. The second search, without it, shows that a cancelled search
    // leaves the targets and sources in place.
    struct SinkT final : GUIEx::ProgressI {
        void SetProgress(float) override {}
        bool IsCanceled() override { return true; }
    } sink;
    MatchingSearcherC searcher;
    searcher.SetTargets(SITE);
    searcher.SetSources(SITE);
    EXPECT_TRUE(searcher.SearchMatches(&sink).empty());
    EXPECT_EQ(searcher.SearchMatches().size(), SITE.size());
}

}  // namespace
}  // namespace PWZ
