#pragma once

#include "GMP_Undefined.h"

#include <cmath>
#include <compare>

namespace RCL {

/// A double that can be undefined; whatever is computed from an undefined one is undefined, too. Infinite values are
/// defined: a vertical edge has an infinite grade.
class DoubleC {
public:
    constexpr DoubleC() = default;
    constexpr DoubleC(double value) : m_dValue(value) {}

    constexpr bool IsValid() const { return !GMP::IsNAN(m_dValue); }
    constexpr double GetDbl() const { return m_dValue; }
    constexpr void Reset() { m_dValue = GMP::UNDEFINED; }
    DoubleC Abs() const { return std::abs(m_dValue); }

    constexpr DoubleC operator-() const { return -m_dValue; }
    constexpr DoubleC& operator+=(const DoubleC& other) { return *this = *this + other; }
    constexpr DoubleC& operator-=(const DoubleC& other) { return *this = *this - other; }
    constexpr DoubleC& operator*=(const DoubleC& other) { return *this = *this * other; }
    constexpr DoubleC& operator/=(const DoubleC& other) { return *this = *this / other; }
    friend constexpr DoubleC operator+(const DoubleC& a, const DoubleC& b) { return a.m_dValue + b.m_dValue; }
    friend constexpr DoubleC operator-(const DoubleC& a, const DoubleC& b) { return a.m_dValue - b.m_dValue; }
    friend constexpr DoubleC operator*(const DoubleC& a, const DoubleC& b) { return a.m_dValue * b.m_dValue; }
    friend constexpr DoubleC operator/(const DoubleC& a, const DoubleC& b) { return a.m_dValue / b.m_dValue; }

    /// Exact. With an undefined operand only != is true.
    friend constexpr bool operator==(const DoubleC&, const DoubleC&) = default;
    friend constexpr auto operator<=>(const DoubleC&, const DoubleC&) = default;

private:
    double m_dValue = GMP::UNDEFINED;
};

}  // namespace RCL
