#include "GUI_Format.h"

#include "CTT_Compare.h"
#include "GMAT_Constants.h"
#include "GMAT_DateTime.h"
#include "GMAT_Length.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_ValueText.h"
#include "UTL_UtilitySettings.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <numeric>

namespace GUI {

namespace {

const UTL::UtilitySettingsC& Settings()
{
    return UTL::UtilitySettingsC::Get();
}

std::string WithSign(bool negative, const std::string& digits)
{
    const bool isZero = digits.find_first_of("123456789") == std::string::npos;
    return (negative && !isZero ? "-" : "") + digits;
}

std::string Pad(long long value, size_t width)
{
    const std::string text = std::to_string(value);
    return std::string(width - std::min(width, text.size()), '0') + text;
}

/// A number above 0 as its whole part and the decimals with their point. What is too large for that, such as a typing
/// error, ends at the largest.
std::pair<long long, std::string> SplitFixed(double value, int decimals)
{
    constexpr double largest = 1e18;
    const std::string text = FormatFixed(std::min(value, largest), decimals);
    const size_t point = std::min(text.find('.'), text.size());
    return {std::stoll(text.substr(0, point)), text.substr(point)};
}

std::string FormatFeetAndInches(double feet, int decimals)
{
    constexpr int mostChosen = 4;  // whoever asks for more decimals has to tell two lengths apart: finer parts do that

    // All inches are rounded first and split afterwards, so that 11.9999 inches become a foot.
    const double inches = std::abs(feet) * 12;
    const long long fraction = static_cast<long long>(Settings().GetFootInchFraction())
                               << std::max(0, decimals - mostChosen);
    long long whole = 0;
    std::string part;
    if (fraction > 1) {
        const long long parts = std::llround(inches * static_cast<double>(fraction));
        const long long rest = parts % fraction;
        whole = parts / fraction;
        if (rest != 0) {
            const long long divisor = std::gcd(rest, fraction);
            part = " " + std::to_string(rest / divisor) + "/" + std::to_string(fraction / divisor);
        }
    } else {
        std::tie(whole, part) = SplitFixed(inches, decimals);
    }
    return WithSign(feet < 0, std::to_string(whole / 12) + "' " + std::to_string(whole % 12) + part + "\"");
}

std::string FormatDistance(double metres, int decimals)
{
    const double value = GMAT::ConvertLength(metres, GetLengthUnit());
    return UsesInches() ? FormatFeetAndInches(value, decimals) : FormatFixed(value, decimals);
}

std::string FormatChainage(double metres, int decimals)
{
    const size_t digits = GetStationDigits();
    const double value = digits == 3 ? metres : GMAT::ConvertLength(metres, GetLengthUnit());
    if (digits == 0) {
        return FormatFixed(value, decimals);
    }
    std::string text = FormatFixed(std::abs(value), decimals);
    const size_t behindPlus = digits + (decimals > 0 ? decimals + 1 : 0);
    if (text.size() <= behindPlus) {
        text.insert(0, behindPlus + 1 - text.size(), '0');
    }
    text.insert(text.size() - behindPlus, "+");
    return WithSign(value < 0, text);
}

std::string FormatAngle(double radians, int decimals, bool isDirection)
{
    const double circle = GetFullCircle();
    double value = radians * (circle / 2) / GMAT::PI;
    if (isDirection) {
        value -= std::floor(value / circle) * circle;
    }
    if (!UsesDegreesMinutesSeconds()) {
        const std::string text = FormatFixed(value, decimals);
        return isDirection && text == FormatFixed(circle, decimals) ? FormatFixed(0, decimals) : text;
    }
    // As in the packed form ddd.mmss, the first four decimals are minutes and seconds.
    auto [seconds, part] = SplitFixed(std::abs(value) * 3600, std::max(0, decimals - 4));
    if (isDirection) {
        seconds %= 360 * 3600;
    }
    const std::string text =
        std::to_string(seconds / 3600) + "°" + Pad(seconds / 60 % 60, 2) + "'" + Pad(seconds % 60, 2) + part + "\"";
    return WithSign(value < 0, text);
}

std::string FormatSlope(double tangent, int decimals)
{
    constexpr double level = 1e-9;
    return std::abs(tangent) < level ? "0" : "1:" + FormatFixed(1 / tangent, decimals);
}

std::string FormatIpAddress(double value)
{
    const auto address = static_cast<unsigned>(std::clamp(value, 0.0, 4294967295.0));
    std::string text;
    for (int shift = 24; shift >= 0; shift -= 8) {
        text += std::to_string(address >> shift & 255) + (shift > 0 ? "." : "");
    }
    return text;
}

}  // namespace

std::string FormatFixed(double value, int decimals)
{
    if (value == 0) {
        return decimals > 0 ? "0." + std::string(decimals, '0') : "0";
    }
    char scientific[32];
    const char* end =
        std::to_chars(scientific, std::end(scientific), std::abs(value), std::chars_format::scientific, 14).ptr;
    const char* exponentText = std::find(scientific, const_cast<char*>(end), 'e') + 1;
    int exponent = 0;
    std::from_chars(exponentText + (*exponentText == '+'), end, exponent);

    // All digits up to the last one shown, as if there were no point.
    std::string digits = std::string(1, scientific[0]) + std::string(scientific + 2, 14);
    const int shown = exponent + 1 + decimals;
    if (shown < 0) {
        digits = "0";
    } else if (shown < static_cast<int>(digits.size())) {
        const bool roundUp = digits[shown] >= '5';
        digits = "0" + digits.substr(0, shown);
        if (roundUp) {
            size_t last = digits.size() - 1;
            while (digits[last] == '9') {
                digits[last--] = '0';
            }
            ++digits[last];
        }
    } else {
        digits.append(shown - digits.size(), '0');
    }

    digits.insert(0, std::max(0, decimals + 1 - static_cast<int>(digits.size())), '0');
    digits.erase(0, std::min(digits.find_first_not_of('0'), digits.size() - decimals - 1));
    if (decimals > 0) {
        digits.insert(digits.size() - decimals, ".");
    }
    return WithSign(value < 0, digits);
}

int GetDecimals(int kind)
{
    switch (kind) {
        case IC_Int:
        case IC_Slider:
            return 0;
        case IC_Angle:
        case IC_AngleV:
        case IC_Azimuth:
        case IC_AngleHz:
            return Settings().GetAngleDecimals();
        case IC_Ppm:
            return 1;
        case IC_Grade:
        case IC_Grade2:
        case IC_Grade3:
        case IC_Slope:
            return 2;
        default:
            return Settings().GetDistanceDecimals();
    }
}

int GetDecimalsBeyond(double value, double limit, int kind, int decimals)
{
    constexpr int most = 9;
    int shown = decimals < 0 ? GetDecimals(kind) : decimals;
    const auto format = [&](double number) { return FormatValue(number, kind, 0, 0, shown); };
    while (!CTT::IsLessEqual(std::abs(value), limit) && format(std::abs(value)) == format(limit) && shown < most) {
        ++shown;
    }
    return shown;
}

StringC FormatValue(double value, int kind, int withUnit, int, int decimals)
{
    if (!std::isfinite(value)) {
        return StringC();
    }
    const int shown = std::clamp(decimals < 0 ? GetDecimals(kind) : decimals, 0, 12);

    std::string text;
    switch (kind) {
        case IC_Int:
        case IC_Slider:
            text = FormatFixed(value, 0);
            break;
        case IC_Time:
            return Time2String(value);
        case IC_Date:
            return Date2String(value);
        case IC_SubDistance:
        case IC_Distance:
            text = FormatDistance(value, shown);
            break;
        case IC_Chainage:
            text = FormatChainage(value, shown);
            break;
        case IC_Angle:
        case IC_AngleV:
            text = FormatAngle(value, shown, false);
            break;
        case IC_Azimuth:
        case IC_AngleHz:
            text = FormatAngle(value, shown, true);
            break;
        case IC_Ppm:
            text = FormatFixed(value * 1e6, shown);
            break;
        case IC_IpAddress:
            text = FormatIpAddress(value);
            break;
        case IC_Grade:
        case IC_Grade2:
        case IC_Grade3:
            text = FormatFixed(value * 100, shown);
            break;
        case IC_Slope:
            text = FormatSlope(value, shown);
            break;
        default:
            text = FormatFixed(value, shown);
    }
    const StringC unit = withUnit != 0 ? UnitText(kind) : StringC();
    return unit.IsEmpty() ? StringC(text) : StringC(text + " ") + unit;
}

StringC FormatNumber(double value, int decimals)
{
    return FormatValue(value, IC_Value, 0, 0, std::max(0, decimals));
}

StringC UnitText(int kind)
{
    switch (kind) {
        case IC_SubDistance:
        case IC_Distance:
            return UsesInches() ? "" : GMAT::GetLengthUnitInfo(GetLengthUnit()).m_szShortName;
        case IC_Angle:
        case IC_Azimuth:
        case IC_AngleHz:
        case IC_AngleV: {
            static const char* const units[] = {"gon", "", "°", "mil", "mil"};
            return units[std::clamp(Settings().GetAngleUnit(), 0, 4)];
        }
        case IC_Ppm:
            return "ppm";
        case IC_Grade:
        case IC_Grade2:
        case IC_Grade3:
            return "%";
        default:
            return StringC();
    }
}

StringC FormatCutFill(double heightDifference, bool overDesign, double limit)
{
    if (!std::isfinite(heightDifference)) {
        return StringC();
    }
    constexpr int roadApplication = 10040;
    constexpr int cut = 313;
    constexpr int fill = 314;
    const bool isCut = overDesign ? heightDifference > 0.0 : heightDifference < 0.0;
    return StringC(roadApplication, isCut ? cut : fill) + " " + FormatDeviation(std::abs(heightDifference), limit);
}

StringC FormatDeviation(double metres, double limit)
{
    return FormatValue(metres, IC_Distance, 1, 0, GetDecimalsBeyond(metres, limit, IC_Distance));
}

StringC FormatLimit(double limit, double metres)
{
    int decimals = GetDecimalsBeyond(metres, limit, IC_Distance);
    // Zeros tell nothing: 0.020 is enough beside 0.0203.
    while (decimals > GetDecimals(IC_Distance) &&
           FormatValue(limit, IC_Distance, 0, 0, decimals).ToUtf8().ends_with('0')) {
        --decimals;
    }
    return FormatValue(limit, IC_Distance, 1, 0, decimals);
}

double ToUserDistance(double metres)
{
    return GMAT::ConvertLength(metres, GetLengthUnit());
}

double FromUserDistance(double value)
{
    return GMAT::LengthToMetres(value, GetLengthUnit());
}

StringC Date2String(double dateTime, int)
{
    if (!std::isfinite(dateTime)) {
        return StringC();
    }
    long year = 0, month = 0, day = 0, hour = 0, minute = 0;
    double second = 0;
    GMAT::SplitDateTime(dateTime, year, month, day, hour, minute, second);
    const std::string y = Pad(year, 4), m = Pad(month, 2), d = Pad(day, 2);
    switch (Settings().GetDateFormat()) {
        case 1:
            return StringC(m + "/" + d + "/" + y);
        case 2:
            return StringC(y + "/" + m + "/" + d);
        default:
            return StringC(d + "." + m + "." + y);
    }
}

StringC Time2String(double dateTime, int, int)
{
    if (!std::isfinite(dateTime)) {
        return StringC();
    }
    long year = 0, month = 0, day = 0, hour = 0, minute = 0;
    double second = 0;
    GMAT::SplitDateTime(dateTime, year, month, day, hour, minute, second);
    const std::string rest = ":" + Pad(minute, 2) + ":" + Pad(static_cast<long long>(second), 2);
    if (Settings().GetTimeFormat() == 0) {
        return StringC(Pad(hour, 2) + rest);
    }
    return StringC(Pad((hour + 11) % 12 + 1, 2) + rest + (hour < 12 ? " am" : " pm"));
}

StringC FormatTimeSpan(double hours)
{
    if (!std::isfinite(hours)) {
        return StringC();
    }
    const long long seconds = std::llround(std::abs(hours) * 3600);
    return StringC(WithSign(
        hours < 0, std::to_string(seconds / 3600) + ":" + Pad(seconds / 60 % 60, 2) + ":" + Pad(seconds % 60, 2)));
}

}  // namespace GUI
