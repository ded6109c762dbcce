#pragma once

#include "API_Export.h"

namespace GMAT {

/// Not the numbers of the user's settings.
enum LengthUnitT {
    LU_Metre = 0,
    LU_Kilometre = 1,
    LU_Mile = 2,
    LU_UsSurveyFoot = 3,
    LU_InternationalFoot = 4,
};

VELLOR_EXPORT double ConvertLength(double metres, int unit);
VELLOR_EXPORT double LengthToMetres(double value, int unit);
VELLOR_EXPORT double ConvertArea(double squareMetres, int unit);
VELLOR_EXPORT double CelsiusToFahrenheit(double celsius);

/// Nearest multiple of the step, halves away from zero. All values that round to one multiple give the same bits, and
/// never -0.
VELLOR_EXPORT double Round(double value, double step = 1.0);

}  // namespace GMAT
