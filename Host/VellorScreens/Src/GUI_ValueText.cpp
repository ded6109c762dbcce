/*
 * Turns what the user typed into the number the program keeps, or into nothing when the text is no
 * value of the wanted kind. ParseValue first unifies commas and quotation marks and cuts a
 * trailing unit, then hands the text to the parser of its kind. These parsers build on
 * ParseDecimal and SplitNumbers, which decide what counts as a number. The unit functions read the
 * settings at each call, so the same text can give another value after a change of settings.
 * ParseTimeSpan stands apart and takes no unit.
 */
#include "GUI_ValueText.h"

#include "GMAT_Angle.h"
#include "GMAT_Constants.h"
#include "GMAT_DateTime.h"
#include "GMAT_Length.h"
#include "GMP_Undefined.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_Format.h"
#include "UTL_UtilitySettings.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <vector>

namespace GUI {

namespace {

using NumberT = std::optional<double>;

std::string Trim(const std::string& text)
{
    const size_t first = text.find_first_not_of(' ');
    return first == std::string::npos ? "" : text.substr(first, text.find_last_not_of(' ') + 1 - first);
}

/// A plain decimal number and nothing else.
NumberT ParseDecimal(const std::string& text)
{
    // from_chars alone would also take exponents, inf and nan, so their characters are refused
    // beforehand.
    if (text.empty() || text.find_first_not_of("+-.0123456789") != std::string::npos) {
        return std::nullopt;
    }
    // from_chars knows no leading plus, so it is skipped here, but not in "+-5", which then fails.
    const char* begin = text.data() + (text[0] == '+' && text.size() > 1 && text[1] != '-');
    const char* end = text.data() + text.size();
    double value = 0;
    const auto result = std::from_chars(begin, end, value);
    return result.ec == std::errc() && result.ptr == end ? NumberT(value) : std::nullopt;
}

/// The numbers between the separators, all of them at least 0, and only the last one with decimals. Nothing when one of
/// them is none.
std::optional<std::vector<double>> SplitNumbers(const std::string& text, const char* separators)
{
    std::vector<double> numbers;
    // The loop also runs for begin == size, so an empty text or one that ends in a separator
    // yields an empty part and is refused: "1:30" gives 1 and 30, "1:" gives nothing.
    for (size_t begin = 0; begin <= text.size();) {
        const size_t end = std::min(text.find_first_of(separators, begin), text.size());
        const std::string part = Trim(text.substr(begin, end - begin));
        const NumberT number = ParseDecimal(part);
        const bool isLast = end == text.size();
        if (!number || part[0] == '-' || part[0] == '+' || (!isLast && *number != std::floor(*number))) {
            return std::nullopt;
        }
        numbers.push_back(*number);
        begin = end + 1;
    }
    return numbers;
}

/// Number pads of phones offer a comma or a point, as their language has it. Beside a point a comma stays, and refuses
/// the text: it may divide thousands.
std::string ReadCommas(std::string text)
{
    if (text.find('.') == std::string::npos) {
        std::ranges::replace(text, ',', '.');
    }
    return text;
}

/// Some phones write ’ and ” for the marks of feet and inches, minutes and seconds, and some people '' for the last
/// one.
std::string ReadMarks(StringC typed)
{
    typed.Trim();
    typed.Replace(L'\u2019', L'\'');
    typed.Replace(L'\u2018', L'\'');
    typed.Replace(L'\u201D', L'"');
    typed.Replace(L'\u201C', L'"');
    std::string text = typed.ToUtf8();
    if (text.ends_with("''")) {
        text.replace(text.size() - 2, 2, "\"");
    }
    return text;
}

// Cuts a leading minus and the blanks around it, and tells whether there was one. Callers apply it
// to the finished value, so that -1' 6" is -1.5 feet, not -0.5.
bool TakeSign(std::string& text)
{
    const bool isNegative = !text.empty() && text[0] == '-';
    text = Trim(text.substr(isNegative));
    return isNegative;
}

/// "3", "3.25", "1/4" or "3 1/4".
NumberT ParseInches(const std::string& text)
{
    const size_t slash = text.find('/');
    if (slash == std::string::npos) {
        return text.empty() ? 0 : ParseDecimal(text);
    }
    // In "3 1/4" the last blank before the slash parts the whole 3 from 1/4, giving 3.25; without
    // a blank the whole is 0.
    const size_t blank = text.rfind(' ', slash);
    const size_t numerator = blank == std::string::npos ? 0 : blank + 1;
    const NumberT whole = numerator == 0 ? 0 : ParseDecimal(Trim(text.substr(0, blank)));
    const NumberT above = ParseDecimal(text.substr(numerator, slash - numerator));
    const NumberT below = ParseDecimal(text.substr(slash + 1));
    // Demanding a numerator from 0 to below the denominator also keeps out denominators of 0 or
    // less, before the division.
    if (!whole || !above || !below || *above < 0 || *above >= *below) {
        return std::nullopt;  // 11/8 is 1 1/8 without its blank
    }
    return *whole + *above / *below;
}

/// "12' 3 1/4"", "12' 3.25"", "3.25"" or plain feet.
NumberT ParseFeet(std::string text)
{
    // Without a mark or a slash the number is feet; a bare 1/4 is inches.
    if (text.find_first_of("'\"/") == std::string::npos) {
        return ParseDecimal(text);
    }
    const bool isNegative = TakeSign(text);
    const size_t mark = text.find('\'');
    const NumberT feet = mark == std::string::npos ? 0 : ParseDecimal(Trim(text.substr(0, mark)));
    std::string rest = Trim(mark == std::string::npos ? text : text.substr(mark + 1));
    if (!rest.empty() && rest.back() == '"') {
        rest = Trim(rest.substr(0, rest.size() - 1));
    }
    const NumberT inches = ParseInches(rest);
    // Inches end at 12 only behind feet: 40" alone is accepted and gives 3.33 feet.
    if (!feet || !inches || *feet < 0 || *inches < 0 || (mark != std::string::npos && *inches >= 12)) {
        return std::nullopt;
    }
    if (!rest.empty() && *feet != std::floor(*feet)) {
        return std::nullopt;  // the comma of 3,280' 10" divides thousands
    }
    const double value = *feet + *inches / 12;
    return isNegative ? -value : value;
}

NumberT ParseDistance(const std::string& text)
{
    const NumberT value = UsesInches() ? ParseFeet(text) : ParseDecimal(text);
    return value ? NumberT(FromUserDistance(*value)) : std::nullopt;
}

NumberT ParseChainage(std::string text)
{
    const bool isNegative = TakeSign(text);
    const size_t digits = GetStationDigits();
    const size_t plus = text.find('+', 1);
    if (plus != std::string::npos) {
        // Read as one number, because 1000 + 234.567 is not always the same double as 1234.567.
        const std::string rest = text.substr(plus + 1);
        const size_t whole = std::min(rest.find('.'), rest.size());
        // The digits up to the point may be fewer than a station has, but not more: with three
        // digits, 1+5 is filled up to 1005 and 1+2345 is refused. With 0 digits each plus is
        // refused.
        if (whole == 0 || whole > digits) {
            return std::nullopt;
        }
        text = text.substr(0, plus) + std::string(digits - whole, '0') + rest;
    }
    const NumberT value = ParseDecimal(text);
    if (!value || *value < 0) {
        return std::nullopt;
    }
    // Stations of 1000 are read as metres whatever the distance unit; other values are converted.
    const double metres = digits == 3 ? *value : FromUserDistance(*value);
    return isNegative ? -metres : metres;
}

// Gives radians. Decimal numbers scale by the full circle, so 100 of 400 is half of pi; degrees,
// minutes and seconds are first brought to one form with colons, then split.
NumberT ParseAngle(std::string text)
{
    const bool isPacked = std::count(text.begin(), text.end(), '.') > 1;
    // \xC2 is the first byte of the degree sign in UTF-8. Without a separator the number is
    // decimal even when the user works in degrees, minutes and seconds.
    if (!UsesDegreesMinutesSeconds() || (!isPacked && text.find_first_of("'\" :\xC2") == std::string::npos)) {
        const NumberT value = ParseDecimal(text);
        return value ? NumberT(*value * GMAT::PI / (GetFullCircle() / 2)) : std::nullopt;
    }
    const bool isNegative = TakeSign(text);
    const bool hasDegrees = text.find("°") != std::string::npos;
    // What stands behind minutes is seconds, also without a mark of its own.
    const size_t lastMark = text.ends_with('\'') ? 2 : text.find_first_of("'\"") != std::string::npos ? 3 : 1;
    // The closing mark has done its work in lastMark and would only leave an empty last part.
    while (!text.empty() && std::string("\"' ").find(text.back()) != std::string::npos) {
        text.pop_back();
    }
    for (size_t sign = text.find("°"); sign != std::string::npos; sign = text.find("°")) {
        text.replace(sign, 2, sign + 2 == text.size() ? "" : ":");
    }
    std::string single;  // "12° 30' 45" has two separators in a row
    for (const char c : text) {
        // More than one point means that points separate, as in 12.30.45, so none can be a decimal
        // one.
        const bool isSeparator = c == ':' || c == '\'' || c == ' ' || (isPacked && c == '.');
        if (!isSeparator || (!single.empty() && single.back() != ':')) {
            single += isSeparator ? ':' : c;
        }
    }
    auto parts = SplitNumbers(single, ":");
    if (!parts || parts->size() > 3) {
        return std::nullopt;
    }
    if (parts->size() < lastMark) {
        // Zeros fill the places of larger units that were not typed, behind the degrees if there
        // are any: 30' becomes 0, 30, and 12° 20" becomes 12, 0, 20.
        parts->insert(parts->begin() + hasDegrees, lastMark - parts->size(), 0);  // 20" are seconds
    }
    parts->resize(3);
    if ((*parts)[1] >= 60 || (*parts)[2] >= 60) {
        return std::nullopt;
    }
    return GMAT::JoinAngle(isNegative ? -1 : 1, (*parts)[0], (*parts)[1], (*parts)[2]);
}

// The text is the run for a rise of 1, with or without "1:" in front, and the result is its
// reciprocal: 1:4 and 4 both give 0.25. A run of 0 gives 0 instead of a division by zero.
NumberT ParseSlope(std::string text)
{
    const bool isNegative = TakeSign(text);
    if (text.rfind("1:", 0) == 0) {
        text = Trim(text.substr(2));
    }
    const NumberT run = ParseDecimal(text);
    if (!run) {
        return std::nullopt;
    }
    return *run == 0 ? 0 : (isNegative ? -1 : 1) / *run;
}

NumberT ParseIpAddress(const std::string& text)
{
    const auto parts = SplitNumbers(text, ".");
    if (!parts || parts->size() != 4 || *std::max_element(parts->begin(), parts->end()) > 255) {
        return std::nullopt;
    }
    double address = 0;
    for (const double part : *parts) {
        address = address * 256 + part;
    }
    return address;
}

NumberT ParseTime(std::string text, double before)
{
    std::transform(text.begin(), text.end(), text.begin(), [](unsigned char c) { return std::tolower(c); });
    const std::string half = text.size() > 2 ? text.substr(text.size() - 2) : "";
    const bool hasHalf = half == "am" || half == "pm";
    auto parts = SplitNumbers(Trim(hasHalf ? text.substr(0, text.size() - 2) : text), ":");
    if (!parts || parts->size() < 2 || parts->size() > 3) {
        return std::nullopt;
    }
    parts->resize(3);
    auto [hour, minute, second] = std::tuple((*parts)[0], (*parts)[1], (*parts)[2]);
    if (hasHalf) {
        if (hour < 1 || hour >= 13) {
            return std::nullopt;
        }
        // 12 am is hour 0 and 12 pm hour 12, hence the remainder before the half day is added; 9
        // pm gives 21.
        hour = std::fmod(hour, 12) + (half == "pm" ? 12 : 0);
    }
    if (hour >= 24 || minute >= 60 || second >= 60) {
        return std::nullopt;
    }
    // A fraction of a day: 6:00 is 0.25. With a value before, its date is kept.
    const double time = (hour * 3600 + minute * 60 + second) / 86400;
    return GMP::IsNAN(before) ? time : GMAT::JoinDateTime(before, time);
}

NumberT ParseDate(const std::string& text, double before)
{
    const auto parts = SplitNumbers(text, "/.-");
    if (!parts || parts->size() != 3) {
        return std::nullopt;
    }
    static constexpr int orders[3][3] = {{2, 1, 0}, {2, 0, 1}, {0, 1, 2}};  // places of year, month and day
    const auto& order = orders[std::clamp(UTL::UtilitySettingsC::Get().GetDateFormat(), 0, 2)];
    long year = std::lround((*parts)[order[0]]);
    const long month = std::lround((*parts)[order[1]]), day = std::lround((*parts)[order[2]]);
    // Short years count from 2000: 24 becomes 2024.
    if (year < 100) {
        year += 2000;
    }
    // A day that the month lacks would become another one.
    const double date = GMAT::ComposeDateTime(year, month, day, 0, 0, 0);
    long y = 0, m = 0, d = 0, hour = 0, minute = 0;
    double second = 0;
    GMAT::SplitDateTime(date, y, m, d, hour, minute, second);
    // 31 April comes back as another date, so the comparison refuses it.
    if (y != year || m != month || d != day) {
        return std::nullopt;
    }
    return GMP::IsNAN(before) ? date : GMAT::JoinDateTime(date, before);
}

}  // namespace

int GetLengthUnit()
{
    return GMAT::GetUserLengthUnit(UTL::UtilitySettingsC::Get().GetDistanceUnit()).m_eUnit;
}

bool UsesInches()
{
    return GMAT::GetUserLengthUnit(UTL::UtilitySettingsC::Get().GetDistanceUnit()).m_bInches;
}

bool UsesDegreesMinutesSeconds()
{
    return UTL::UtilitySettingsC::Get().GetAngleUnit() == 1;
}

double GetFullCircle()
{
    static constexpr double circles[] = {400, 360, 360, 6400, 6000};
    return circles[std::clamp(UTL::UtilitySettingsC::Get().GetAngleUnit(), 0, 4)];
}

int GetStationDigits()
{
    // Indexed by the number of the length unit without a clamp, so each unit needs its entry; 0
    // makes ParseChainage refuse a plus.
    static constexpr int digits[] = {3, 3, 0, 2, 2};
    return digits[GetLengthUnit()];
}

std::optional<double> ParseValue(const StringC& typed, int kind, double before)
{
    std::string text = ReadCommas(ReadMarks(typed));
    const std::string unit = UnitText(kind).ToUtf8();
    if (!unit.empty() && text.size() > unit.size() && text.compare(text.size() - unit.size(), unit.size(), unit) == 0) {
        text = Trim(text.substr(0, text.size() - unit.size()));
    }
    switch (kind) {
        case IC_Int:
        case IC_Slider: {
            const NumberT value = ParseDecimal(text);
            return value && *value == std::floor(*value) ? value : std::nullopt;
        }
        case IC_Time:
            return ParseTime(text, before);
        case IC_Date:
            return ParseDate(text, before);
        case IC_SubDistance:
        case IC_Distance:
            return ParseDistance(text);
        case IC_Chainage:
            return ParseChainage(text);
        case IC_Angle:
        case IC_Azimuth:
        case IC_AngleHz:
        case IC_AngleV:
            return ParseAngle(text);
        case IC_IpAddress:
            return ParseIpAddress(text);
        case IC_Slope:
            return ParseSlope(text);
        default: {
            const NumberT value = ParseDecimal(text);
            // Kept as a plain ratio: 5 % becomes 0.05 and 20 ppm 0.00002.
            const double divisor = kind == IC_Ppm ? 1e6 : UnitText(kind) == "%" ? 100 : 1;
            return value ? NumberT(*value / divisor) : std::nullopt;
        }
    }
}

std::optional<double> ParseTimeSpan(const StringC& text)
{
    const auto parts = SplitNumbers(ReadCommas(Trim(text.ToUtf8())), ":");
    if (!parts || parts->size() > 3) {
        return std::nullopt;
    }
    // "90" and "1:30" are the same. Only what stands behind a larger unit ends at 60.
    double seconds = 0;
    // Each part moves the sum up by 60: 1:30 gives 1 * 60 + 30 = 90 seconds, returned as 0.025
    // hours; 1:90 is refused.
    for (size_t i = 0; i < parts->size(); ++i) {
        if (i > 0 && (*parts)[i] >= 60) {
            return std::nullopt;
        }
        seconds = seconds * 60 + (*parts)[i];
    }
    if (seconds != std::floor(seconds)) {
        return std::nullopt;  // shown to the second: nobody could tell what was made of it
    }
    return seconds / 3600;
}

}  // namespace GUI
