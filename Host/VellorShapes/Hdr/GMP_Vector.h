#pragma once

#include "API_Export.h"
#include "GMP_Undefined.h"

#include <cmath>

namespace GMP {

/// A movement in space. Empty is told apart from zero length.
class VELLOR_EXPORT VectorC {
public:
    VectorC() = default;
    VectorC(double x, double y, double z) : m_dX(x), m_dY(y), m_dZ(z) {}

    double GetX() const { return m_dX; }
    double GetY() const { return m_dY; }
    double GetZ() const { return m_dZ; }
    bool IsEmpty() const { return IsNAN(m_dX) || IsNAN(m_dY); }
    void SetEmpty() { *this = VectorC(); }
    double GetPlanLength() const { return std::hypot(m_dX, m_dY); }
    double GetLength() const { return std::hypot(m_dX, m_dY, m_dZ); }

private:
    double m_dX = UNDEFINED;
    double m_dY = UNDEFINED;
    double m_dZ = UNDEFINED;
};

/// Movement in plan. The rotation is a difference of bearings, so clockwise positive.
class VELLOR_EXPORT TransformC {
public:
    TransformC(const VectorC& translation, double rotation) : m_translation(translation), m_dRotation(rotation) {}
    VectorC GetTranslation() const { return m_translation; }
    double GetRotation() const { return m_dRotation; }

private:
    VectorC m_translation;
    double m_dRotation;
};

}  // namespace GMP
