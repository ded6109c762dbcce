#pragma once

namespace PCC {

struct Interval {
    double m_dLower;
    double m_dUpper;
};

/// Both ends included; never for a NaN.
constexpr bool IsInRange(double value, const Interval& interval)
{
    return interval.m_dLower <= value && value <= interval.m_dUpper;
}

}  // namespace PCC
