/*
 * Writes times, numbers and positions as text for the export, in the units of the configuration.
 * FormatValue chooses the decimals, has ConvertValue change the unit and FormatNumber write the
 * digits; coordinates are put together from such values. ConvertPosition is separate and gives no
 * position where a conversion fails.
 */
#include "EXPT_BaseWriter.h"

#include "CVT_Error.h"
#include "GMAT_Angle.h"
#include "GMAT_DateTime.h"
#include "GMAT_Length.h"

#include <charconv>
#include <cmath>
#include <numbers>

namespace EXPT {

std::string FormatDateTime(double dateTime)
{
    long year = 0, month = 0, day = 0, hour = 0, minute = 0;
    double second = 0.0;
    GMAT::SplitDateTime(dateTime, year, month, day, hour, minute, second);
    // A year of zero or less is taken as no date and gets a fixed one, so that the text is still a
    // valid time.
    if (year <= 0) {
        return "1970-01-02T00:00:00";
    }
    char text[160];  // more than five numbers of any size
    // Seconds are cut off and not rounded: 59.9 stays 59 and cannot become 60.
    std::snprintf(text, sizeof text, "%04ld-%02ld-%02ldT%02ld:%02ld:%02d", year, month, day, hour, minute,
                  static_cast<int>(second));
    return text;
}

std::string BaseWriterC::FormatValue(double value, ValueKindT kind) const
{
    // Caught before the conversion, because to_chars would write inf and nan in small letters.
    // Only an infinite or undefined radius becomes INF.
    if (!std::isfinite(value)) {
        return kind == VK_Radius ? "INF" : "NaN";
    }
    int decimals = 6;
    if (kind == VK_Angle || kind == VK_LatLong) {
        decimals = 12;
    } else if (kind == VK_Precise) {
        decimals = 15;
    } else if (GetConfig().linearUnit == GMAT::LU_Mile && (kind == VK_Length || kind == VK_Radius)) {
        decimals = 9;  // the sixth of a mile is 1.6 mm
    }
    return FormatNumber(ConvertValue(value, kind), decimals);
}

double BaseWriterC::ConvertValue(double value, ValueKindT kind) const
{
    const LxmlConfigModelC& config = GetConfig();
    switch (kind) {
        case VK_Angle:
            return ConvertAngle(value, config.angularUnit);
        case VK_LatLong:
            return ConvertAngle(value, config.latLongUnit);
        case VK_Length:
        case VK_Radius:
            return GMAT::ConvertLength(value, config.linearUnit);
        case VK_Area:
            return GMAT::ConvertArea(value, config.linearUnit);
        case VK_Temperature:
            return ConvertTemperature(value);
        case VK_Pressure:
            return ConvertPressure(value);
        default:
            return value;
    }
}

std::string BaseWriterC::FormatNumber(double value, int decimals)
{
    char text[400];
    // Unlike printf, to_chars writes a decimal point whatever the locale. The buffer has room for
    // the largest double, with 309 digits before the point, a sign and the 15 decimals that
    // FormatValue asks for at most.
    const char* end = std::to_chars(text, std::end(text), value, std::chars_format::fixed, decimals).ptr;
    const std::string_view number(text, static_cast<std::size_t>(end - text));
    // A small negative value can round to nothing: -0.0000001 with six decimals gives -0.000000
    // and loses its sign, while -0.5 keeps it because of the 5.
    const bool isMinusZero = number.find_first_not_of("-0.") == number.npos && number.starts_with('-');
    return std::string(number.substr(isMinusZero ? 1 : 0));
}

// Northing comes before easting. A missing position gives an empty text, which callers have to
// expect.
std::string BaseWriterC::FormatCoordinates(const std::optional<SDI::PositionC>& position) const
{
    const int dimensions = position ? position->GetNumOfDimensions() : 0;
    const bool hasHeight = dimensions == 1 || dimensions == 3;
    std::string text;
    if (dimensions >= 2) {
        text = FormatValue(position->GetNorthing(), VK_Length) + ' ' + FormatValue(position->GetEasting(), VK_Length);
    } else if (hasHeight) {
        // A height needs two numbers before it to be read as the third: 12.5 in metres becomes
        // 0.000000 0.000000 12.500000.
        text = "0.000000 0.000000";
    }
    // A position that is nothing but a height keeps it even with elevations switched off, as only
    // the two zeros would be left.
    if (hasHeight && (GetConfig().elevations || dimensions == 1)) {
        text += ' ' + FormatValue(position->GetHeight(), VK_Length);
    }
    return text;
}

std::optional<SDI::PositionC> BaseWriterC::ConvertPosition(const SDI::PositionC& position,
                                                           const SDI::CrsC& target) const
{
    SDI::PositionC converted = position;
    try {
        if (!m_converter.Convert(converted, target) || converted.GetCoordinates().IsEmpty()) {
            return std::nullopt;
        }
    } catch (const CVT::ErrorC&) {
        return std::nullopt;
    }
    // Cartesian coordinates are of no use without the third one; in other systems the height may
    // be missing.
    const bool complete = target.GetSystemKind() != SDI::CrsC::CS_Cartesian || std::isfinite(converted.GetHeight());
    return complete ? std::optional(converted) : std::nullopt;
}

double BaseWriterC::ConvertAngle(double radians, LxmlConfigModelC::AngularUnitT unit) const
{
    switch (unit) {
        case LxmlConfigModelC::AU_Gon:
            // A right angle, half of pi, gives 100 here and 90 in degrees.
            return radians * 200.0 / std::numbers::pi;
        case LxmlConfigModelC::AU_Sexagesimal:
            return GMAT::ToSexagesimal(radians);
        case LxmlConfigModelC::AU_Degrees:
            return radians * 180.0 / std::numbers::pi;
        default:
            return radians;
    }
}

double BaseWriterC::ConvertTemperature(double celsius) const
{
    switch (GetConfig().temperatureUnit) {
        case LxmlConfigModelC::TU_Fahrenheit:
            return GMAT::CelsiusToFahrenheit(celsius);
        case LxmlConfigModelC::TU_Kelvin:
            return celsius + 273.15;
        default:
            return celsius;
    }
}

double BaseWriterC::ConvertPressure(double millibar) const
{
    switch (GetConfig().pressureUnit) {
        // Both settings name the same unit and share a factor: 1013.25 millibars are about 760 of
        // it, or 29.92 inches.
        case LxmlConfigModelC::PU_MmHg:
        case LxmlConfigModelC::PU_MillimetreHg:
            return millibar * 0.75006150504;
        case LxmlConfigModelC::PU_InchHg:
            return millibar * 0.029529980514;
        default:
            return millibar;
    }
}

}  // namespace EXPT
