/*
 * Turns slopes to the sign convention chosen in the settings, and folds grade angles above a right
 * angle back below it. Without settings, or without a valid reference where the sign depends on
 * one, the slope is undefined.
 */
#include "WP_SlopeSigns.h"

#include "API_Assert.h"
#include "WP_ConfigContainer.h"
#include "WP_RoadConfigModel.h"

#include <numbers>

namespace WP {

RCL::DoubleC GetSignedSlope(const RCL::DoubleC& slope, const RCL::DoubleC& reference, bool angle)
{
    const RoadConfigModelC* settings = ConfigContainerC::Instance()->GetActiveRoadConfigModel();
    if (settings == nullptr) {
        return {};
    }
    short signs = SLOPESI_Math;
    VERIFY(settings->GetItemVal(RoadConfigModelC::MI_nSlopeSignsType, signs));
    if (signs == SLOPESI_Math) {
        return slope;
    }
    if (!reference.IsValid() || (signs != SLOPESI_Rel && signs != SLOPESI_RelFrom)) {
        return {};
    }
    const bool keeps = signs == SLOPESI_Rel ? reference < 0.0 : reference > 0.0;
    // Angles are mirrored at the vertical, ratios negated: under SLOPESI_Rel with reference 2, a
    // ratio of 0.5 becomes -0.5. A reference of exactly 0 turns the slope in both modes.
    return keeps ? slope : angle ? RCL::DoubleC(std::numbers::pi) - slope : -slope;
}

RCL::DoubleC WP_GradeAbs(const RCL::DoubleC& grade)
{
    VERIFY(grade.IsValid());
    return grade > std::numbers::pi / 2.0 ? RCL::DoubleC(std::numbers::pi) - grade : grade;
}

}  // namespace WP
