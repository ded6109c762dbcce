/*
 * Checks that attributes leave a code one at a time by name, the first added going first, and that
 * letter case matters.
 */
#include "TLY_Codelist.h"

#include <gtest/gtest.h>

TEST(Codelist, RemovesTheFirstAttributeOfAName)
{
    TLY::CodeC pipe(L"Pipe");
    // Two share the name Joint, so the type tells which one is left.
    for (const auto& [name, type] : {std::pair(L"Joint", TLY::AVT_Text), std::pair(L"Depth", TLY::AVT_Real),
                                     std::pair(L"Joint", TLY::AVT_Integer)}) {
        pipe.AddAttribute(TLY::AttributeC(name, type));
    }
    EXPECT_FALSE(pipe.RemoveAttribute(L"joint"));
    EXPECT_TRUE(pipe.RemoveAttribute(L"Joint"));
    ASSERT_EQ(pipe.GetAttributes().size(), 2U);
    EXPECT_EQ(pipe.FindAttribute(L"Joint")->GetValueType(), TLY::AVT_Integer);
    EXPECT_TRUE(pipe.RemoveAttribute(L"Joint"));
    EXPECT_FALSE(pipe.RemoveAttribute(L"Joint"));
}
