#include "CTT_Compare.h"

#include <cmath>

namespace CTT {
namespace {

constexpr double margin = 1e-8;

}

bool IsLessEqual(double a, double b)
{
    return a <= b + margin;
}

bool IsGreaterEqual(double a, double b)
{
    return a >= b - margin;
}

bool Equal(double a, double b, int decimals)
{
    const double difference = std::abs(a - b);
    if (!std::isfinite(difference)) {
        return a == b;
    }
    // The numbers themselves are rounded: 0.3 and 0.2 differ by a little more than 0.1.
    const double rounding = 1e-15 * std::max(std::abs(a), std::abs(b));
    return difference <= std::pow(10.0, -decimals) + rounding;
}

}  // namespace CTT
