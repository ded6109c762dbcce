#pragma once

#include "API_Export.h"

namespace SDI {

/// Antenna of a receiver. The offset, height of the phase centre above the ground point, changes with the height.
class VELLOR_EXPORT AntennaC {
public:
    int GetKind() const { return m_iKind; }
    void SetKind(int kind) { m_iKind = kind; }
    float GetHeight() const { return m_fHeight; }
    /// The kind stays.
    void SetHeight(float height) { m_dOffset += static_cast<double>(height) - m_fHeight, m_fHeight = height; }
    double GetOffset() const { return m_dOffset; }
    void SetOffset(double offset) { m_dOffset = offset; }

private:
    int m_iKind = 0;
    float m_fHeight = 0.0F;
    double m_dOffset = 0.0;
};

}  // namespace SDI
