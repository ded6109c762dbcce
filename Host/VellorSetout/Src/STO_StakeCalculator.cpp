/*
 * Turns the surveyor's place and the target into a distance along a direction, one across it and a
 * height difference. The direction is the alignment line if one was set, else the value given as
 * ahead, else north.
 */
#include "STO_StakeCalculator.h"

#include "STO_Grid.h"

#include <cmath>

namespace STO {

bool StakeCalculatorC::SetAlignment(const GMP::LineC& line)
{
    const GMP::Point3DC* const from = line.GetFromPoint();
    const GMP::Point3DC* const to = line.GetToPoint();
    const bool isUsable = from != nullptr && to != nullptr && GMP::PlanDistance(*from, *to) > 0.0;
    m_dAlignment = isUsable ? std::atan2(to->GetX() - from->GetX(), to->GetY() - from->GetY()) : GMP::UNDEFINED;
    return isUsable;
}

double StakeCalculatorC::GetAhead() const
{
    return HasAlignment() ? m_dAlignment : GMP::IsNAN(m_dAhead) ? 0.0 : m_dAhead;
}

void StakeCalculatorC::Calculate(const SDI::PositionC& position, const SDI::PositionC& target)
{
    m_position = position;
    const double distance = GetPlanDistance(position, target);
    if (GMP::IsNAN(distance)) {
        m_way.reset();
        return;
    }
    const double bearing = GetBearing(position, target);
    // Distance 10, bearing 90 degrees and ahead 60 leave a turn of 30: 8.66 along, 5 across.
    const double turn = distance > 0.0 ? bearing - GetAhead() : 0.0;
    m_way = WayT{distance * std::cos(turn), distance * std::sin(turn), distance,
                 target.GetHeight() - position.GetHeight(), bearing};
}

}  // namespace STO
