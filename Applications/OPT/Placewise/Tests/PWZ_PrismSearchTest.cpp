/*
 * Drives the prism search through simulated telescope turns and checks how much of the circle is
 * left, which state results and where a skip sends the telescope. A search is initialized once
 * with its origin, then fed runs of start, optional readings, state and end. The remaining angle
 * carries over from run to run, so the order of runs within a test matters.
 */
#include "GMAT_Constants.h"
#include "PWZ_PrismSearchProcedure.h"

#include <gtest/gtest.h>

namespace PWZ {
namespace {

// A full circle is 400 gon, so dividing by GON turns radian results back into gon.
constexpr double GON = GMAT::PI / 200.0;
using P = PrismSearchProcedure;

/// The telescope turns from one direction to the other, reading every 10 gon, and ends on a prism.
void Turn(P& search, double from, double to, P::StateT state = P::PrismFound)
{
    search.StartSearch({from * GON, GMAT::PI / 2});
    // The end direction itself is not read here; it reaches the search only through EndSearch.
    for (double hz = from + 10.0; hz < to; hz += 10.0) {
        if (search.FollowTelescope(hz * GON)) {
            // Overrides the caller's state, so a run that fills the circle ends as completed even
            // if a prism was asked for.
            state = P::SearchCompleted;
        }
    }
    search.SetState(state);
    search.EndSearch({to * GON, GMAT::PI / 2});
}

TEST(PrismSearch, CountsRunsUntilTheCircleIsFull)
{
    P search;
    search.Initialize({350 * GON, 0});
    EXPECT_NEAR(search.RemainingToSearch() / GON, 400.002, 1e-9);
    Turn(search, 350, 410);
    EXPECT_NEAR(search.RemainingToSearch() / GON, 340.002, 1e-9);
    // 410 gon is the same direction as 10, so this run continues the last one and leaves 340.002 -
    // 200 = 140.002.
    Turn(search, 10, 210);
    EXPECT_TRUE(search.NewPrismFound());
    EXPECT_EQ(search.PrismCount(), 2);
    // These 160 gon exceed the 140.002 left, so a reading on the way reports completion.
    Turn(search, 210, 370);
    EXPECT_EQ(search.GetState(), P::SearchCompleted);
    EXPECT_FALSE(search.NewPrismFound());
}

TEST(PrismSearch, NothingFound)
{
    P search;
    search.Initialize({0, 0});
    // The last reading is at 390, short of the full circle, so SearchFailed stands.
    Turn(search, 0, 400, P::SearchFailed);
    EXPECT_TRUE(search.NoPrismsFound());
}

TEST(PrismSearch, FirstPrismJustBehindTheStart)
{
    P search;
    search.Initialize({100 * GON, 0});
    search.StartSearch({100 * GON, 0});
    search.SetState(P::PrismFound);
    search.EndSearch({95 * GON, 0});
    EXPECT_TRUE(search.NewPrismFound());
    EXPECT_TRUE(search.HasValidGatheringSpeedPrism());
    EXPECT_NEAR(search.RemainingToSearch() / GON, 395.002, 1e-9);

    search.SkipOrigin();
    EXPECT_EQ(search.GetState(), P::SkipRequested);
    // The skip counts from the start at 100, not from the prism at 95.
    EXPECT_NEAR(search.GetRequiredPositAngles().m_dHz / GON, 110.5, 1e-9);

    // What was jumped over counts as seen once the next prism is found.
    Turn(search, 110.5, 150.5);
    EXPECT_NEAR(search.RemainingToSearch() / GON, 395.002 - 10.5 - 40.0, 1e-9);
    EXPECT_FALSE(search.HasValidSkippingPosition());
}

TEST(PrismSearch, FirstPrismJustBehindWhereAStoppedSearchGoesOn)
{
    for (const double prism : {198.0, 200.0}) {
        SCOPED_TRACE(prism);
        P search;
        search.Initialize({100 * GON, 0});
        Turn(search, 100, 200, P::SearchStopped);
        search.StartSearch({200 * GON, 0});
        search.SetState(P::PrismFound);
        search.EndSearch({prism * GON, 0});
        EXPECT_TRUE(search.NewPrismFound());
        // The 2 gon back to 198 were already searched, so both prisms leave 300.002.
        EXPECT_NEAR(search.RemainingToSearch() / GON, 300.002, 1e-9);

        search.SkipOrigin();
        EXPECT_NEAR(search.GetRequiredPositAngles().m_dHz / GON, 210.5, 1e-9);
    }
}

TEST(PrismSearch, GivesUpAfterTwoSkips)
{
    P search;
    search.Initialize({0, 0});
    Turn(search, 0, 395);
    search.SkipPosition({395 * GON, 1.5});
    // 395 + 10.5 = 405.5, which wraps to 5.5; the next skip adds 11.
    EXPECT_NEAR(search.GetRequiredPositAngles().m_dHz / GON, 5.5, 1e-9);
    search.SkipLastSkip();
    EXPECT_NEAR(search.GetRequiredPositAngles().m_dHz / GON, 16.5, 1e-9);
    search.SkipLastSkip();
    EXPECT_EQ(search.GetState(), P::SkipAbandoned);
    // Giving up returns to the position first skipped.
    EXPECT_NEAR(search.GetRequiredPositAngles().m_dHz / GON, 395, 1e-9);
}

}  // namespace
}  // namespace PWZ
