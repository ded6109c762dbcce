/*
 * Checks mean, deviation, range and histograms of the values in a cloud. Iterate() adds one point
 * per value to the caller's cloud and returns an iterator over them. The calculator holds the
 * window of values that count, both limits included. One iterator serves several calculations in a
 * row without a Reset() by the caller.
 */
#include "PCC_StatisticsCalculator.h"
#include "PCC_VectorPointCloud.h"
#include "TST_ExpectedReport.h"

#include <gtest/gtest.h>
#include <limits>

namespace {

std::unique_ptr<PCC::ScalarIteratorI> Iterate(PCC::VectorPointCloud& cloud, const std::vector<double>& values)
{
    for (const double value : values) {
        cloud.AddPoint({});
        cloud.AddScalar(cloud.GetPointCount() - 1, {0, value});
    }
    return cloud.CreateScalarIterator(0);
}

std::vector<unsigned> GetCounts(const PCC::HistogramT& histogram)
{
    std::vector<unsigned> counts;
    for (const auto& bin : histogram) {
        counts.push_back(bin.Count);
    }
    return counts;
}

TEST(StatisticsCalculator, CountsWhatLiesInTheWindow)
{
    PCC::VectorPointCloud cloud;
    // Four values are inside: 0.07 / 4 = 0.0175. The squared deviations sum to 0.002675; divided
    // by 4 - 1, the root is 0.02986.
    const auto values =
        Iterate(cloud, {0.01, -0.02, 0.05, 0.03, 0.0501, -0.5, PCC::NOT_SET, std::numeric_limits<double>::quiet_NaN()});
    const PCC::StatisticsCalculator calculator(-0.02, 0.05);
    for (int run = 0; run < 2; ++run) {  // the second starts from the first value again
        const auto result = calculator.CalculateStatistics(*values);
        EXPECT_EQ(result.Count, 4u);
        EXPECT_NEAR(result.Mean, 0.0175, 1e-15);
        EXPECT_EQ(result.ValueMin, -0.02);
        EXPECT_EQ(result.ValueMax, 0.05);
        EXPECT_NEAR(result.StdDeviation, 0.029860788111948193, 1e-15);
    }
    // Without the point that lies beyond the alignment.
    const auto range = calculator.CalculateRange(*values);
    // The range is not cut to the window: -0.5 and 0.0501 count, NOT_SET and NaN do not.
    EXPECT_EQ(range.ValueMin, -0.5);
    EXPECT_EQ(range.ValueMax, 0.0501);
}

TEST(StatisticsCalculator, HasNoDeviationForEqualValuesAndNoRangeForNone)
{
    PCC::VectorPointCloud cloud;
    const auto result = PCC::StatisticsCalculator().CalculateStatistics(*Iterate(cloud, {0.1, 0.1, 0.1}));
    // Exactly 0, although 0.1 has no exact binary form and rounding could leave a small remainder.
    EXPECT_EQ(result.StdDeviation, 0.0);
    PCC::VectorPointCloud empty;
    const auto none = PCC::StatisticsCalculator().CalculateStatistics(*Iterate(empty, {}));
    EXPECT_EQ(none.Count, 0u);
    // A maximum below the minimum marks a range without values.
    EXPECT_LT(none.ValueMax, none.ValueMin);
}

TEST(StatisticsCalculator, SortsValuesIntoClasses)
{
    PCC::VectorPointCloud cloud;
    const auto values = Iterate(cloud, {-1.0, -0.1, -0.05, 0.0, 0.05, 0.1, 0.100001});
    const PCC::StatisticsCalculator calculator(-0.1, 0.1);

    PCC::HistogramT histogram;
    calculator.CalculateHistogram(histogram, {-0.1, 0.0, 0.05, 0.1}, *values);
    // A value on an edge belongs to the class above it, save on the last edge: 0.05 and 0.1 are
    // both in the third class.
    EXPECT_EQ(GetCounts(histogram), (std::vector<unsigned>{2, 1, 2}));
    // Positions run down from the upper limit: the middle of the first class is -0.05, and (0.1 +
    // 0.05) / 0.2 = 0.75.
    EXPECT_FLOAT_EQ(histogram[0].Position, 0.75F);
    EXPECT_FLOAT_EQ(histogram[2].Position, 0.125F);

    calculator.CalculateHistogram(histogram, {-0.1, 0.1}, *values);
    EXPECT_EQ(GetCounts(histogram), std::vector<unsigned>{5});

    const TST::ExpectedReportC report("vecClasses.size() >= 2");
    calculator.CalculateHistogram(histogram, {0.0}, *values);
    EXPECT_TRUE(histogram.empty());
}

TEST(StatisticsCalculator, ChoosesTheNumberOfClasses)
{
    // Wanted 0 takes the cube root rounded up: 9 gives 3 and 100 gives 5. 1 and 2 are raised to
    // 16, 40 is kept.
    const struct {
        int m_iValues;
        int m_iWanted;
        std::size_t m_uClasses;
    } cases[] = {{0, 0, 0}, {8, 2, 16}, {9, 0, 3}, {100, 0, 5}, {4096, 0, 16}, {5000, 1, 16}, {100, 40, 40}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.m_iValues);
        PCC::VectorPointCloud cloud;
        const auto values = Iterate(cloud, std::vector<double>(c.m_iValues, 0.01));
        // Starts with one bin to show that it is emptied when there are no values.
        PCC::HistogramT histogram(1);
        PCC::StatisticsCalculator(-0.5, 0.5).CalculateAutoHistogram(histogram, *values, c.m_iWanted);
        EXPECT_EQ(histogram.size(), c.m_uClasses);
    }
    const TST::ExpectedReportC report("m_range < 1.7976931348623158e+308");
    PCC::VectorPointCloud cloud;
    PCC::HistogramT histogram;
    PCC::StatisticsCalculator().CalculateAutoHistogram(histogram, *Iterate(cloud, {}), 0);
}

}  // namespace
