#include "STO_GuideCtrl.h"

#include "GMAT_Constants.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_Format.h"
#include "GUI_Resource.h"
#include "STO_ConfigModel.h"
#include "STO_Texts.h"

#include <cmath>

namespace STO {
namespace {

/// Nobody walks ten metres to the millimetre, and fewer digits are larger ones.
StringC FormatLarge(double metres, double distance)
{
    constexpr double far = 10.0;
    constexpr double middle = 1.0;
    const int decimals = distance >= far ? 1 : distance >= middle ? 2 : -1;
    return GUI::FormatValue(std::abs(metres), GUI::IC_Distance, 0, 0, decimals);
}

/// Nobody walks by more digits.
StringC FormatBearing(double bearing)
{
    constexpr double circle = 2.0 * GMAT::PI;
    const double positive = bearing < 0.0 ? bearing + circle : bearing;
    return GMP::IsNAN(bearing) ? StringC(L"-") : GUI::FormatValue(positive, GUI::IC_Azimuth, 1, 0, 0);
}

}  // namespace

GuideCtrlC::GuideCtrlC() : DeclarativeCtrlC(GUI::GetAppResourceUrl(RESOURCES, "Guide.qml"))
{
    int number = PR_Hint;
    for (const char* const name :
         {"hint", "along", "alongStr", "across", "acrossStr", "distance", "distanceStr", "height", "heightStr",
          "tolerance", "ahead", "id", "bearingStr", "small", "toleranceStr"}) {
        AddProperty(number++, name);
    }
}

void GuideCtrlC::ShowWay(const StringC& id, const WayT& way, const ConfigModelC& config, const StringC& ahead)
{
    SetProperty(PR_Hint, StringC());
    SetProperty(PR_Id, id);
    SetProperty(PR_Along, way.m_dAlong);
    SetProperty(PR_AlongText, FormatLarge(way.m_dAlong, way.m_dDistance));
    SetProperty(PR_Across, way.m_dAcross);
    SetProperty(PR_AcrossText, FormatLarge(way.m_dAcross, way.m_dDistance));
    SetProperty(PR_Distance, way.m_dDistance);
    SetProperty(PR_DistanceText, GUI::FormatValue(way.m_dDistance));
    SetProperty(PR_Height, way.m_dHeight);
    SetProperty(PR_HeightText, GMP::IsNAN(way.m_dHeight) ? StringC()
                                                         : GetText(way.m_dHeight < 0.0 ? L_STK_DOWN : L_STK_UP) + L" " +
                                                               GUI::FormatValue(std::abs(way.m_dHeight)));
    SetProperty(PR_Tolerance, config.GetPosCheckLimit());
    SetProperty(PR_ToleranceText, GUI::FormatValue(config.GetPosCheckLimit()));
    SetProperty(PR_Ahead, ahead);
    SetProperty(PR_Bearing,
                config.GetStakeMode() == ConfigModelC::SM_Polar ? FormatBearing(way.m_dBearing) : StringC());
    SetProperty(PR_Small, config.GetGuideUse() != 0);
}

void GuideCtrlC::ShowHint(const StringC& hint)
{
    SetProperty(PR_Hint, hint);
}

}  // namespace STO
