#pragma once

#include "API_Export.h"

namespace GMAT {

enum LengthUnitT {
    LU_Metre = 0,
    LU_Kilometre = 1,
    LU_Mile = 2,
    LU_UsSurveyFoot = 3,
    LU_InternationalFoot = 4,
};

struct LengthUnitInfoT {
    double m_dMetres;
    const char* m_szShortName;   ///< behind numbers, "ftUS"
    const char* m_szReportName;  ///< in the files that stylesheets make reports of
    const char* m_szLandXmlName;
};
/// Of any other number that of metres.
VELLOR_EXPORT const LengthUnitInfoT& GetLengthUnitInfo(int unit);

/// How the user reads lengths.
struct UserLengthUnitT {
    LengthUnitT m_eUnit = LU_Metre;
    bool m_bInches = false;  ///< feet with inches
};
/// The setting is UTL::UtilitySettingsC::GetDistanceUnit, 0 to 18; any other number means metres.
VELLOR_EXPORT UserLengthUnitT GetUserLengthUnit(int setting);

VELLOR_EXPORT double ConvertLength(double metres, int unit);
VELLOR_EXPORT double LengthToMetres(double value, int unit);
VELLOR_EXPORT double ConvertArea(double squareMetres, int unit);
VELLOR_EXPORT double CelsiusToFahrenheit(double celsius);

/// Nearest multiple of the step, halves away from zero. All values that round to one multiple give the same bits, and
/// never -0.
VELLOR_EXPORT double Round(double value, double step = 1.0);

}  // namespace GMAT
