/*
 * Checks how seldom a progress counter calls its sink, and that a cancel request is noticed only
 * on those calls.
 */
#include "GUIEx_Progress.h"
#include "GUIEx_ProgressManager.h"

#include <gtest/gtest.h>

namespace {

struct SinkT final : GUIEx::ProgressI {
    void SetProgress(float percentage) override { m_reported.push_back(percentage); }
    bool IsCanceled() override { return m_bCancelled; }

    std::vector<float> m_reported;
    bool m_bCancelled = false;
};

TEST(ProgressManager, ReportsOnPowersOfTwo)
{
    // The step is the largest power of two within a hundredth of the total, but at least 1: 799 /
    // 100 gives 7, hence 4.
    const std::pair<unsigned long long, unsigned long long> totalsAndSteps[] = {
        {0, 1},   {1, 1},   {99, 1},  {100, 1},      {199, 1},        {200, 2},
        {399, 2}, {400, 4}, {799, 4}, {100000, 512}, {1000000, 8192}, {10000000000, 67108864},
    };
    for (const auto& [total, step] : totalsAndSteps) {
        GUIEx::ProgressManager counter;
        counter.SetMaximum(total);
        EXPECT_EQ(counter.GetInterval(), step) << total;
        EXPECT_TRUE(counter.Update(step)) << "nobody to report to";
    }
}

TEST(ProgressManager, AsksOnlyWhenItReports)
{
    SinkT sink;
    GUIEx::ProgressManager counter(&sink);
    counter.SetMaximum(400);
    sink.m_bCancelled = true;
    // With 400 the step is 4, so three steps pass unnoticed although the sink has cancelled. The
    // fourth reports 4 / 400 = 1 %, then 4 + 196 gives 50 %, and 600 gives 150 % without a limit.
    EXPECT_TRUE(counter.Step());
    EXPECT_TRUE(counter.Step());
    EXPECT_TRUE(counter.Step());
    EXPECT_TRUE(sink.m_reported.empty());
    EXPECT_FALSE(counter.Step());
    EXPECT_FALSE(counter.Update(196));
    EXPECT_FALSE(counter.SetPosition(600));
    EXPECT_EQ(sink.m_reported, (std::vector<float>{1, 50, 150}));

    // A total of 0 must not lead to a division by it.
    counter.SetMaximum(0);
    counter.Refresh();
    EXPECT_EQ(sink.m_reported.back(), 0);
}

}  // namespace
