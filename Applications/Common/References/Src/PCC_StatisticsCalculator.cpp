/*
 * Computes extremes, mean, deviation and histograms of scalar values. The passes over the values
 * go through ForEachValue, which rewinds the iterator and leaves out undefined values, so an
 * iterator that was already used can be handed in. CalculateAutoHistogram only works out class
 * limits and leaves the counting to CalculateHistogram.
 */
#include "PCC_StatisticsCalculator.h"

#include "API_Assert.h"
#include "API_Log.h"
#include "PCC_PointCloud.h"

#include <algorithm>
#include <cmath>

namespace PCC {

namespace {

/// Every value that is set, from the first on.
template <class FunctionT>
void ForEachValue(ScalarIteratorI& values, FunctionT function)
{
    if (values.GetTotalCount() == 0) {
        return;
    }
    // Reset already stands on the first value, so that is read before Next is called; asking Next
    // first would skip it.
    values.Reset();
    do {
        const double value = values.GetValue();
        if (!IsUndefined(value)) {
            function(value);
        }
    } while (values.Next());
}

void AddExtremes(StatisticsResult& result, double value)
{
    result.ValueMin = std::min(result.ValueMin, value);
    result.ValueMax = std::max(result.ValueMax, value);
}

}  // namespace

// The window isn't applied here: values beyond m_dLower and m_dUpper widen the range too.
StatisticsResult StatisticsCalculator::CalculateRange(ScalarIteratorI& values) const
{
    StatisticsResult result;
    ForEachValue(values, [&](double value) { AddExtremes(result, value); });
    return result;
}

StatisticsResult StatisticsCalculator::CalculateStatistics(ScalarIteratorI& values) const
{
    StatisticsResult result;
    double sum = 0.0;
    double squares = 0.0;
    ForEachValue(values, [&](double value) {
        if (m_dLower <= value && value <= m_dUpper) {
            ++result.Count;
            sum += value;
            squares += value * value;
            AddExtremes(result, value);
        }
    });
    if (result.Count > 0) {
        result.Mean = sum / result.Count;
    }
    // Dividing by Count - 1 needs two values. For 1, 2 and 3: 14 - 6 * 6 / 3 = 2, and 2 / 2 gives
    // a deviation of 1.
    if (result.Count > 1) {
        // Equal values can leave a residue below 0.
        const double deviations = std::max(0.0, squares - sum * sum / result.Count);
        result.StdDeviation = std::sqrt(deviations / (result.Count - 1));
    }
    return result;
}

void StatisticsCalculator::CalculateAutoHistogram(HistogramT& histogram, ScalarIteratorI& values, int classCount) const
{
    constexpr int fewest = 3;
    constexpr int most = 16;

    CheckRange();
    histogram.clear();
    const unsigned count = values.GetTotalCount();
    if (count == 0) {
        return;
    }
    // Below 3, the number is the cube root of the value count, rounded up: 100 values get 5
    // classes. A root outside 3 to 16 gives 16. A caller's own number from 3 on is kept, even
    // above 16.
    if (classCount < fewest) {
        classCount = static_cast<int>(std::ceil(std::pow(count, 1.0 / 3.0)));
        if (classCount < fewest || classCount > most) {
            classCount = most;
        }
    }
    std::vector<double> limits;
    for (int i = 0; i <= classCount; ++i) {
        limits.push_back(m_dLower + i * (m_range / classCount));
    }
    CalculateHistogram(histogram, limits, values);
}

// The limits must ascend, as the class is found by binary search; n limits make n - 1 classes.
void StatisticsCalculator::CalculateHistogram(HistogramT& histogram, const std::vector<double>& vecClasses,
                                              ScalarIteratorI& values) const
{
    CheckRange();
    histogram.clear();
    if (!VERIFY(vecClasses.size() >= 2)) {
        return;
    }
    const std::size_t count = vecClasses.size() - 1;
    API::Log("PCC_Tessellon", 3, "Histogram bin count %d", count);
    histogram.resize(count);
    if (values.GetTotalCount() == 0) {
        return;
    }
    for (std::size_t i = 0; i < count; ++i) {
        histogram[i].Position = GetRelativePosition((vecClasses[i + 1] - vecClasses[i]) * 0.5 + vecClasses[i]);
    }
    // The window bounds the outer classes, whatever their outer limits are.
    const auto innerBegin = vecClasses.begin() + 1;
    const auto innerEnd = vecClasses.end() - 1;
    ForEachValue(values, [&](double value) {
        // A value on an inner limit belongs to the class above: with limits 0, 1, 2 and 3, a 1
        // goes to index 1, while a 3 stays in index 2.
        if (m_dLower <= value && value <= m_dUpper) {
            ++histogram[std::upper_bound(innerBegin, innerEnd, value) - innerBegin].Count;
        }
    });
}

void StatisticsCalculator::CheckRange() const
{
    VERIFY(m_range < 1.7976931348623158e+308);
    VERIFY(m_range > 0.0);
}

float StatisticsCalculator::GetRelativePosition(double value) const
{
    return m_range > 1e-12 ? std::clamp(static_cast<float>((m_dUpper - value) / m_range), 0.0F, 1.0F) : 0.0F;
}

}  // namespace PCC
