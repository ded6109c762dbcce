#include "GMAT_Length.h"

#include <cmath>

namespace GMAT {
namespace {

double GetMetres(int unit)
{
    switch (unit) {
        case LU_Kilometre:
            return 1000.0;
        case LU_Mile:
            return 1609.344;
        case LU_UsSurveyFoot:
            return 1200.0 / 3937.0;
        case LU_InternationalFoot:
            return 0.3048;
        default:
            return 1.0;
    }
}

}  // namespace

double ConvertLength(double metres, int unit)
{
    return metres / GetMetres(unit);
}

double LengthToMetres(double value, int unit)
{
    return value * GetMetres(unit);
}

double ConvertArea(double squareMetres, int unit)
{
    return squareMetres / (GetMetres(unit) * GetMetres(unit));
}

double CelsiusToFahrenheit(double celsius)
{
    return celsius * 1.8 + 32.0;
}

double Round(double value, double step)
{
    const double count = std::round(value / step);
    // A step such as 0.0001 is no exact number, its inverse is.
    const double inverse = std::round(1.0 / step);
    const double rounded = step < 1.0 && std::abs(inverse * step - 1.0) < 1e-12 ? count / inverse : count * step;
    return rounded == 0.0 ? 0.0 : rounded;
}

}  // namespace GMAT
