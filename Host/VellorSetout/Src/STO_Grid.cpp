#include "STO_Grid.h"

#include "CVT_Converter.h"

#include <cmath>

namespace STO {

SDI::PositionC ToGrid(SDI::PositionC position)
{
    if (position.GetNumOfDimensions() < 2) {
        return {};
    }
    if (position.GetCRS().GetSystemKind() != SDI::CrsC::CS_Grid) {
        try {
            if (CVT::GetActiveSystem() == nullptr || !CVT::ConverterC().Convert(position)) {
                return {};
            }
        } catch (const CVT::ErrorC&) {
            return {};  // not logged: it would be so for each position
        }
    }
    return position;
}

double GetBearing(const SDI::PositionC& from, const SDI::PositionC& to)
{
    return GetPlanDistance(from, to) > 0.0
               ? std::atan2(to.GetEasting() - from.GetEasting(), to.GetNorthing() - from.GetNorthing())
               : GMP::UNDEFINED;
}

}  // namespace STO
