/*
 * Computes direction and distance between two points in plan, for plain numbers and for values
 * that may be undefined. The second form checks its input and then relies on the first.
 */
#include "WP_Polar.h"

#include "RCL_PolarPoint.h"

#include <limits>

namespace WP {

double WP_RectToPolar(double x1, double y1, double x2, double y2, double* first, double* second)
{
    return RCL::RectToPolar({x1, y1, GMP::UNDEFINED}, {x2, y2, GMP::UNDEFINED}, first, second,
                            std::numeric_limits<double>::min());
}

RCL::DoubleC WP_RectToPolar(const RCL::DoubleC& x1, const RCL::DoubleC& y1, const RCL::DoubleC& x2,
                            const RCL::DoubleC& y2, RCL::DoubleC* first, RCL::DoubleC* second)
{
    // Both start undefined and are written out in any case, so one missing coordinate clears the
    // caller's old results too.
    double direction = GMP::UNDEFINED;
    double distance = GMP::UNDEFINED;
    if (x1.IsValid() && y1.IsValid() && x2.IsValid() && y2.IsValid()) {
        distance = WP_RectToPolar(x1.GetDbl(), y1.GetDbl(), x2.GetDbl(), y2.GetDbl(), &direction, nullptr);
    }
    if (first != nullptr) {
        *first = direction;
    }
    if (second != nullptr) {
        *second = distance;
    }
    return distance;
}

}  // namespace WP
