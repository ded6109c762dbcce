/*
 * Checks that PCC::ForParts visits each index exactly once even while no thread can be started;
 * the expected exception first proves that starting one fails.
 */
#include "PCC_Parallel.h"
#include "TST_NoThreads.h"

#include <gtest/gtest.h>

namespace {

TEST(Parallel, AllIsDoneWithoutThreadsToo)
{
    const TST::NoThreadsC noThreads;
    EXPECT_THROW(std::thread([] {}).join(), std::system_error);
    std::vector<int> visits(1000);
    PCC::ForParts(visits.size(), [&](std::size_t begin, std::size_t end) {
        for (std::size_t i = begin; i < end; ++i) {
            ++visits[i];
        }
    });
    EXPECT_EQ(std::ranges::count(visits, 1), 1000);
}

}  // namespace
