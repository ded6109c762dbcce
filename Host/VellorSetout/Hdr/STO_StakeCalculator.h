#pragma once

#include "API_Export.h"
#include "GMP_Line.h"
#include "GMP_Undefined.h"
#include "SDI_Position.h"

#include <optional>

namespace STO {

/// The way from the present position to the target, in metres.
struct WayT {
    double m_dAlong;     ///< positive: ahead
    double m_dAcross;    ///< positive: right
    double m_dDistance;  ///< in plan
    double m_dHeight;    ///< positive: up; undefined when one of the two has no height
    double m_dBearing;   ///< clockwise from north; undefined on the target
};

/// Knows what is ahead: the alignment, else the bearing given last, else north.
class VELLOR_EXPORT StakeCalculatorC {
public:
    /// From the first position with plan coordinates on.
    bool HasPosition() const { return !m_position.GetCoordinates().IsEmpty(); }
    /// In the job's grid.
    SDI::PositionC GetPosition() const { return m_position; }

    /// Ahead is the line's direction; false, and no alignment, for an empty line.
    bool SetAlignment(const GMP::LineC& line);
    bool HasAlignment() const { return !GMP::IsNAN(m_dAlignment); }
    void SetAhead(double bearing) { m_dAhead = bearing; }  ///< undefined: north
    double GetAhead() const;

    /// Both in the job's grid; either may be empty.
    void Calculate(const SDI::PositionC& position, const SDI::PositionC& target);
    /// Drops the result until the next calculation.
    void Reset(int = 0) { m_way.reset(); }
    /// None without position or target.
    const std::optional<WayT>& GetWay() const { return m_way; }

private:
    SDI::PositionC m_position;
    double m_dAlignment = GMP::UNDEFINED;
    double m_dAhead = GMP::UNDEFINED;
    std::optional<WayT> m_way;
};

}  // namespace STO
