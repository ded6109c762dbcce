#pragma once

#include "GMP_Undefined.h"

namespace RCL {

/// Chainage, may be undefined, with the scope in which it counts: the run between two chainage equations.
class ChainageC {
public:
    static constexpr unsigned short NO_SCOPE = 65535;

    constexpr ChainageC() = default;
    constexpr ChainageC(double value, unsigned short scopeId = NO_SCOPE) : m_dValue(value), m_uScopeId(scopeId) {}

    constexpr bool IsValid() const { return !GMP::IsNAN(m_dValue); }
    constexpr double GetDbl() const { return m_dValue; }
    constexpr unsigned short GetScopeId() const { return m_uScopeId; }
    constexpr void SetScopeId(unsigned short id) { m_uScopeId = id; }
    constexpr void Reset() { *this = ChainageC(); }

    // The values alone: who orders positions on a line compares distances.
    friend constexpr bool operator==(const ChainageC& a, const ChainageC& b) { return a.m_dValue == b.m_dValue; }
    friend constexpr bool operator<(const ChainageC& a, const ChainageC& b) { return a.m_dValue < b.m_dValue; }
    friend constexpr bool operator<=(const ChainageC& a, const ChainageC& b) { return a.m_dValue <= b.m_dValue; }
    friend constexpr bool operator>(const ChainageC& a, const ChainageC& b) { return a.m_dValue > b.m_dValue; }
    friend constexpr bool operator>=(const ChainageC& a, const ChainageC& b) { return a.m_dValue >= b.m_dValue; }
    friend constexpr double operator-(const ChainageC& a, const ChainageC& b) { return a.m_dValue - b.m_dValue; }

private:
    double m_dValue = GMP::UNDEFINED;
    unsigned short m_uScopeId = NO_SCOPE;
};

}  // namespace RCL
