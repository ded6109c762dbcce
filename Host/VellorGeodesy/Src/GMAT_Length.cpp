/*
 * Converts lengths to and from metres and areas from square metres, translates the user's distance
 * setting into a unit, and rounds values to a step. The length and area conversions share one
 * table of metres in each unit.
 */
#include "GMAT_Length.h"

#include <cmath>
#include <iterator>

namespace GMAT {

const LengthUnitInfoT& GetLengthUnitInfo(int unit)
{
    static constexpr LengthUnitInfoT units[] = {
        {1.0, "m", "meter", "meter"},       {1000.0, "km", "kilometer", "kilometer"},
        {1609.344, "mi", "usMile", "mile"}, {1200.0 / 3937.0, "ftUS", "usFoot", "USSurveyFoot"},
        {0.3048, "ft", "intFoot", "foot"},
    };
    // The unit is the index, so the rows must keep the order of the LU_ values; a unit out of
    // range counts as metre.
    return units[unit >= LU_Metre && unit <= LU_InternationalFoot ? unit : LU_Metre];
}

UserLengthUnitT GetUserLengthUnit(int setting)
{
    constexpr auto m = LU_Metre, km = LU_Kilometre, mi = LU_Mile, us = LU_UsSurveyFoot, ft = LU_InternationalFoot;
    static constexpr LengthUnitT units[] = {m, ft, ft, us, us, km, mi, ft, ft, ft, ft, ft, us, us, us, us, us, ft, us};
    if (setting < 0 || setting >= static_cast<int>(std::size(units))) {
        return {};
    }
    // The flag marks feet with inches: settings 3 and 4 are both US survey feet, but only 4 sets
    // it.
    return {units[setting], setting == 2 || setting == 4 || setting >= 7};
}

double ConvertLength(double metres, int unit)
{
    return metres / GetLengthUnitInfo(unit).m_dMetres;
}

double LengthToMetres(double value, int unit)
{
    return value * GetLengthUnitInfo(unit).m_dMetres;
}

double ConvertArea(double squareMetres, int unit)
{
    const double metres = GetLengthUnitInfo(unit).m_dMetres;
    return squareMetres / (metres * metres);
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
    // Step 0.0001 divides the count by 10000. Step 0.3 has the rounded inverse 3, and 3 * 0.3
    // misses 1, so the count is multiplied.
    const double rounded = step < 1.0 && std::abs(inverse * step - 1.0) < 1e-12 ? count / inverse : count * step;
    // Turns -0.0, as from -0.3 in whole steps, into plain 0.0.
    return rounded == 0.0 ? 0.0 : rounded;
}

}  // namespace GMAT
