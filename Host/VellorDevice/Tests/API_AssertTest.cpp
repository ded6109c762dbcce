#include "API_Assert.h"
#include "TST_ExpectedReport.h"

#include <gtest/gtest.h>

TEST(Assert, GivesTheConditionBackAndReportsOnlyFailures)
{
    EXPECT_TRUE(VERIFY(1 + 1 == 2));
    const TST::ExpectedReportC expected("1 + 1 == 3");
    EXPECT_FALSE(VERIFY(1 + 1 == 3));
    EXPECT_EQ(expected.GetCount(), 1);
}
