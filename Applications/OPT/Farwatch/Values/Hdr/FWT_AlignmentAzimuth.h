#pragma once

#include <cmath>
#include <numbers>

namespace FWT {

/// Direction of the dam or wall along which movements are split, and whether it is in use. Both are in one number,
/// which is what jobs store: negative = not in use.
class AlignmentAzimuth {
public:
    static constexpr double NONE = -2.0 * std::numbers::pi;

    AlignmentAzimuth() = default;
    AlignmentAzimuth(double stored) : m_dStored(stored) {}

    bool IsActive() const { return m_dStored >= 0.0; }
    double GetAzimuth() const { return std::abs(m_dStored); }
    /// North that is not in use is stored as the full circle, because -0.0 would be in use.
    void SetActive(bool active)
    {
        const double azimuth = GetAzimuth();
        m_dStored = active ? azimuth : azimuth == 0.0 ? NONE : -azimuth;
    }
    operator double() const { return m_dStored; }

private:
    double m_dStored = NONE;
};

}  // namespace FWT
