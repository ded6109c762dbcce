#include "GUI_FileLength.h"

#include "GMAT_Length.h"
#include "GUI_Format.h"
#include "UTL_UtilitySettings.h"

#include <algorithm>

namespace GUI {
namespace {

const GMAT::LengthUnitInfoT& GetUnit()
{
    return GMAT::GetLengthUnitInfo(GMAT::GetUserLengthUnit(UTL::UtilitySettingsC::Get().GetDistanceUnit()).m_eUnit);
}

}  // namespace

StringC FormatFileLength(double metres, bool withUnit)
{
    constexpr double longUnit = 1000.0;  // a kilometre or a mile

    const int fewest = GetUnit().m_dMetres < longUnit ? 3 : 6;
    const int decimals = std::max(fewest, UTL::UtilitySettingsC::Get().GetDistanceDecimals());
    const StringC number = FormatNumber(metres / GetUnit().m_dMetres, decimals);
    return withUnit && !number.IsEmpty() ? number + L" " + GetFileLengthUnit() : number;
}

StringC GetFileLengthUnit()
{
    return StringC(GetUnit().m_szShortName);
}

}  // namespace GUI
