/*
 * Works back from a point measured with offsets to the reflector itself, and returns a copy of the
 * observation with direction, zenith angle and distances recalculated and the offsets cleared, or
 * nothing if the geometry has no clear solution.
 */
#include "EXPT_CommonFunctions.h"

#include "GMAT_Constants.h"
#include "MAT_Angle.h"

#include <cmath>

namespace EXPT {

std::optional<SDI::OPTMeasDataC> ReduceOffsetObservation(const SDI::OPTMeasDataC& observation)
{
    using SDI::OPTMeasDataC;
    constexpr unsigned needed =
        OPTMeasDataC::VF_Hz | OPTMeasDataC::VF_V | OPTMeasDataC::VF_SlopeDistance | OPTMeasDataC::VF_Offsets;
    constexpr double noOffset = 1e-8;

    const double distance = observation.GetHorizontalDistance();
    const double along = observation.GetOffsetLength();
    const double right = observation.GetOffsetRight();
    // The negated comparison also rejects NaN and a distance of 0, which keeps the root and the
    // arc sine below defined.
    if ((observation.GetValidity() & needed) != needed || !(std::abs(right) < distance)) {
        return std::nullopt;
    }
    // The point may lie behind the instrument, and then the direction says nothing about the reflector.
    if (along < 0.0 && std::abs(right) <= noOffset && distance <= -along) {
        return std::nullopt;
    }
    // Distance 5, right 3 and along 1 give 4 - 1 = 3, with the direction turned back by asin(0.6),
    // about 36.9 degrees.
    const double reduced = std::sqrt(distance * distance - right * right) - along;
    double hz = observation.GetHz() - std::asin(right / distance);
    if (!(reduced > 0.0) || !MAT::AdjustAngle(hz)) {
        return std::nullopt;
    }

    const double scale = observation.GetPlanScale();
    const double rise = observation.GetRise() - observation.GetOffsetUp();
    // The plan scale is taken out of the distance, because the rise is unscaled.
    const double zenith = std::atan2(reduced / scale, rise);
    OPTMeasDataC reflector = observation;
    reflector.SetHz(hz);
    // An angle from the second face stays there: a zenith of 80 degrees becomes 280.
    reflector.SetV(observation.GetV() > GMAT::PI ? 2.0 * GMAT::PI - zenith : zenith);
    reflector.RestoreDistances(std::hypot(reduced, rise * scale), reduced, true);
    reflector.SetHeightDifference(rise);
    reflector.SetOffsetLength(0.0);
    reflector.SetOffsetRight(0.0);
    reflector.SetOffsetUp(0.0);
    reflector.SetValidity((observation.GetValidity() & ~OPTMeasDataC::VF_Offsets) |
                          OPTMeasDataC::VF_HorizontalDistance | OPTMeasDataC::VF_HeightDifference);
    return reflector;
}

}  // namespace EXPT
