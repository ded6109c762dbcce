/*
 * Checks how welds, each naming the joint behind and the joint ahead, are put in order along the
 * pipe, and how the neighbours of one more weld are found. OrderWelds returns places that point
 * back into its input by index, so the tests turn them into short texts or map the index back.
 * FindNeighbours returns indices into the list as well, with -1 for no neighbour.
 */
#include "DCW_WeldOrder.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace DCW {
namespace {

constexpr bool LOOSE_END = true;

struct OrderCaseT {
    const char* m_szName;
    std::vector<WeldT> m_welds;  ///< in the order of storing; they are called A, B, C ...
    const char* m_szOrder;       ///< each with its section, "!" for one that is not valid
    std::size_t m_uConflicts = 0;
};

// Letters follow the index in the input, not the place in the result: weld 0 in section 1 followed
// by weld 2 that is not valid gives "A1 C!".
std::string Describe(const WeldOrderT& order)
{
    std::string text;
    for (const WeldOrderT::PlaceT& place : order.m_places) {
        text += text.empty() ? "" : " ";
        text += static_cast<char>('A' + place.m_uWeld);
        text += place.m_bValid ? std::to_string(place.m_iSection) : "!";
    }
    return text;
}

TEST(WeldOrder, FollowsThePipe)
{
    // Sections count from 1, and a valid weld that shares no joint has section 0. Where two welds
    // end the same joint, A and B both have J0 behind, so the later B is not valid and makes the
    // one conflict. A missing joint, or the same joint on both sides of an ordinary weld, also
    // makes a weld invalid but counts as no conflict.
    const OrderCaseT cases[] = {
        {"stored along the pipe", {{"J0", "J1"}, {"J1", "J2"}, {"J2", "J3"}}, "A1 B1 C1"},
        {"the last weld first, the others behind it",
         {{"J3", "J4"}, {"J0", "J1"}, {"J1", "J2"}, {"J2", "J3"}},
         "B1 C1 D1 A1"},
        {"the gap between two sections is closed last",
         {{"J0", "J1"}, {"J2", "J3"}, {"J3", "J4"}, {"J1", "J2"}},
         "A1 D1 B1 C1"},
        {"two sections and a weld between them in time",
         {{"J0", "J1"}, {"K0", "K1"}, {"J1", "J2"}, {"L0", "L1"}, {"K1", "K2"}},
         "A1 C1 B2 E2 D0"},
        {"joints of one name at two places", {{"J0", "J1", "Main line"}, {"J1", "J2", "Tie-in"}}, "A0 B0"},
        {"a ring begins with its oldest weld", {{"J1", "J2"}, {"J0", "J1"}, {"J2", "J0"}}, "A1 C1 B1"},
        {"a joint missing, and one on both sides", {{"J0", ""}, {"J1", "J1"}, {"J2", "J3"}}, "C0 A! B!"},
        {"typed on a phone",
         {{"J0", "J1", "Main line"}, {"j1", "J2", "Main line"}, {" J2", "J3", "main line"}},
         "A1 B1 C1"},
        {"two welds end the same joint", {{"J0", "J1"}, {"J0", "J5"}, {"J1", "J2"}}, "A1 C1 B!", 1},
        {"a loose end at each end",
         {{"J0", "J0", "", LOOSE_END}, {"J0", "J1"}, {"J1", "J1", "", LOOSE_END}},
         "A1 B1 C1"},
        {"a joint with two loose ends", {{"J0", "J0", "", LOOSE_END}, {"J0", "J0", "", LOOSE_END}}, "B1 A1"},
        {"welded on both sides since", {{"J1", "J1", "", LOOSE_END}, {"J0", "J1"}, {"J1", "J2"}}, "B1 C1 A!"},
    };
    for (const OrderCaseT& c : cases) {
        SCOPED_TRACE(c.m_szName);
        const WeldOrderT order = OrderWelds(c.m_welds);
        EXPECT_EQ(Describe(order), c.m_szOrder);
        EXPECT_EQ(order.m_conflicts.size(), c.m_uConflicts);
    }
}

/// Whatever the order of storing: welds that share a joint stand side by side.
TEST(WeldOrder, DoesNotDependOnTheOrderOfStoring)
{
    // Weld i joins i to i + 1, so its number is its true place. From the sorted start the loop
    // passes through 120 orders and ends when next_permutation wraps round.
    std::vector<int> order = {0, 1, 2, 3, 4};
    do {
        std::vector<WeldT> welds;
        for (const int i : order) {
            welds.push_back({StringC(std::to_string(i)), StringC(std::to_string(i + 1))});
        }
        const WeldOrderT sorted = OrderWelds(welds);
        EXPECT_EQ(sorted.m_iSections, 1);
        for (std::size_t i = 0; i < order.size(); ++i) {
            // The index refers to the shuffled input and goes through order to give the true
            // place. With 2, 0, 1, 3, 4 stored, the first place must hold index 1, as order[1] is
            // 0.
            EXPECT_EQ(order[sorted.m_places[i].m_uWeld], static_cast<int>(i));
        }
    } while (std::ranges::next_permutation(order).found);
}

TEST(WeldOrder, ALooseEndHasItsJointOnOneSideOnly)
{
    const WeldOrderT order = OrderWelds({{"J0", "J1"}, {"J1", "J1", "", LOOSE_END}});
    // The joint was given on both sides, but the weld before it ends J1, so the side ahead must
    // come out empty.
    EXPECT_EQ(order.m_places[1].m_strJointBehind, StringC("J1"));
    EXPECT_EQ(order.m_places[1].m_strJointAhead, StringC());
}

struct NeighbourCaseT {
    const char* m_szName;
    WeldT m_weld;
    int m_iBehind;
    int m_iAhead;
};

TEST(WeldOrder, FindsTheWeldsAtTheOtherEnds)
{
    const std::vector<WeldT> welds = {{"J0", "J1"}, {"J3", "J4"}, {"J5", "J5", "", LOOSE_END}, {"J8", "J9", "Tie-in"}};
    // The weld that closes the gap finds 0, which ends at J1 whatever the case of the letter, and
    // 1, which begins at J3. The one that doubles a weld has J0 behind just as weld 0 has, and
    // gets no neighbour, not even weld 1 at J3.
    const NeighbourCaseT cases[] = {
        {"goes on from the last weld", {"J1", "J2"}, 0, -1},
        {"closes the gap", {"j1", "J3"}, 0, 1},
        {"a loose end was there", {"J5", "J6"}, 2, -1},
        {"at another place", {"J9", "J10"}, -1, -1},
        {"doubles a weld", {"J0", "J3"}, -1, -1},
        {"a loose end behind a weld", {"J4", "J4", "", LOOSE_END}, 1, -1},
    };
    for (const NeighbourCaseT& c : cases) {
        SCOPED_TRACE(c.m_szName);
        const NeighboursT found = FindNeighbours(welds, c.m_weld);
        EXPECT_EQ(found.m_iBehind, c.m_iBehind);
        EXPECT_EQ(found.m_iAhead, c.m_iAhead);
    }
}

}  // namespace
}  // namespace DCW
