#pragma once

namespace WP {

double GetLocalTimeInSeconds();                       ///< of the day, to a hundredth
double DelayedForXSeconds(double now, double start);  ///< also over midnight

}  // namespace WP
