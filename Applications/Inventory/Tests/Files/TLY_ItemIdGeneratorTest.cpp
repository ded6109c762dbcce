/*
 * Steps item ids up and down through a table of cases, using one generator that remembers the last
 * id.
 */
#include "TLY_ItemIdGenerator.h"

#include <gtest/gtest.h>

TEST(ItemIdGenerator, CountsLettersAndDigits)
{
    struct CaseT {
        const char* m_szLast;
        const char* m_szNext;
        const char* m_szPrevious;
    };
    // Places carry within their own kind: A99 gives B00, and Z9 grows to AA0. Going down, plain
    // numbers lose leading zeros, but PIPE-100 keeps its width as PIPE-099. An empty result means
    // there is no neighbour.
    const CaseT cases[] = {
        {"A09", "A10", "A08"},
        {"A99", "B00", "A98"},
        {"Z9", "AA0", "Z8"},
        {"99", "100", "98"},
        {"zz", "aaa", "zy"},
        {"aZ9", "bA0", "aZ8"},
        {"009", "010", "8"},
        {"010", "011", "9"},
        {"100", "101", "99"},
        {"B00", "B01", "A99"},
        {"AA", "AB", "Z"},
        {"AB0", "AB1", "AA9"},
        {"A0", "A1", ""},
        {"0", "1", ""},
        {"PIPE-99", "PIPE-100", "PIPE-98"},
        {"PIPE-100", "PIPE-101", "PIPE-099"},
        {"é9", "é10", "é8"},
        {"X-", "", ""},
        {"", "", ""},
    };
    for (const auto& [last, next, previous] : cases) {
        SCOPED_TRACE(last);
        TLY::ItemIdGeneratorC generator;
        generator.SetLastItemId(last);
        EXPECT_EQ(generator.GetNextItemId(), StringC(next));
        // GetNextItemId has moved the last id on, so it is set again.
        generator.SetLastItemId(last);
        EXPECT_EQ(generator.GetPreviousItemId(), StringC(previous));
        EXPECT_EQ(generator.GetLastItemId(), StringC(*previous != 0 ? previous : last)) << "the new one is the last";
    }
}
