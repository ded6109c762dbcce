#pragma once

#include <limits>

namespace FWT {

/// How far a point has moved along an alignment and across it, in metres; positive to the right.
class Displacements {
public:
    Displacements() = default;
    Displacements(double along, double offset) : m_dAlong(along), m_dOffset(offset) {}

    bool IsEmpty() const { return m_dAlong == NO_VALUE; }
    void SetEmpty(bool = true) { m_dAlong = NO_VALUE; }
    void Set(double along, double offset) { *this = Displacements(along, offset); }

    double GetAlong() const { return m_dAlong; }
    void SetAlong(double along) { m_dAlong = along; }
    double GetOffset() const { return m_dOffset; }
    void SetOffset(double offset) { m_dOffset = offset; }

private:
    static constexpr double NO_VALUE = std::numeric_limits<double>::max();

    double m_dAlong = NO_VALUE;
    double m_dOffset = NO_VALUE;
};

}  // namespace FWT
