#pragma once

#include <limits>
#include <vector>

namespace PCC {

class ScalarIteratorI;

/// ValueMax below ValueMin: there was no value.
struct StatisticsResult {
    double Mean = 0.0;
    double ValueMax = -std::numeric_limits<double>::max();
    double ValueMin = std::numeric_limits<double>::max();
    double StdDeviation = 0.0;
    unsigned Count = 0;
};

struct HistogramBin {
    float Position = 0.0F;  ///< middle of the class, from 0 at the upper limit to 1 at the lower one
    unsigned Count = 0;
};

using HistogramT = std::vector<HistogramBin>;

/// Figures of the values within a window, both limits included. Values that are not set never count.
class StatisticsCalculator {
public:
    /// Unbounded; histograms need limits.
    StatisticsCalculator() = default;
    StatisticsCalculator(double lower, double upper) : m_dLower(lower), m_dUpper(upper), m_range(upper - lower) {}

    /// Extremes of all values that are set, whatever the window; nothing else is filled.
    StatisticsResult CalculateRange(ScalarIteratorI& values) const;
    StatisticsResult CalculateStatistics(ScalarIteratorI& values) const;

    /// Classes of equal width. Fewer than 3 let their number follow from that of the values.
    void CalculateAutoHistogram(HistogramT& histogram, ScalarIteratorI& values, int classCount) const;
    /// Ascending limits, one more than classes.
    void CalculateHistogram(HistogramT& histogram, const std::vector<double>& vecClasses,
                            ScalarIteratorI& values) const;

private:
    void CheckRange() const;
    float GetRelativePosition(double value) const;

    double m_dLower = -std::numeric_limits<double>::max();
    double m_dUpper = std::numeric_limits<double>::max();
    double m_range = std::numeric_limits<double>::max();
};

}  // namespace PCC
