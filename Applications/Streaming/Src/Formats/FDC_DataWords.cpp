/*
 * Builds a line of fixed-width words from a record. Angles and lengths are turned into the user's
 * unit, scaled to whole numbers and packed with their sign into eight or sixteen digits; a digit
 * in front tells the reader the unit and the decimals. The words follow the order of the indices
 * asked for, and Print does the formatting underneath.
 */
#include "FDC_DataWords.h"

#include "GMAT_Constants.h"

#include <cmath>
#include <cstdarg>
#include <cstdio>

namespace FDC {
namespace {

constexpr long long EIGHT_DIGITS = 100'000'000;

/// Halves up, but negative values are cut.
long long Round(double value)
{
    // Converting these to an integer would be undefined.
    if (!std::isfinite(value)) {
        return 0;
    }
    // 2.5 gives 2, a rest of 0.5 and so 3; -2.7 gives -2, a rest of -0.7 and stays -2.
    const auto whole = static_cast<long long>(value);
    return value - static_cast<double>(whole) >= 0.5 ? whole + 1 : whole;
}

std::string Pack(long long value, WordLengthT length)
{
    const long long size = std::abs(value);
    // The width is the sign plus the digits: 1234 becomes "+00001234" in a short word.
    if (size < EIGHT_DIGITS) {
        return Print("%+0*lld", length + 1, value);
    }
    if (length == WL_Short) {
        return Print("%+09lld", size % EIGHT_DIGITS);
    }
    // The sign goes with the upper half alone: -123456789012 gives "-00001234" and "56789012".
    return Print("%+09lld%08lld", value / EIGHT_DIGITS, size % EIGHT_DIGITS);
}

/// DDD.MMSSs as a whole number; full seconds and minutes are carried.
long long ToSexagesimal(double radians)
{
    // Rounded once before the split, so that 60 seconds cannot show: 12 degrees 29 minutes 59.99
    // seconds are 449999.9 tenths, become 450000 and give 1230000, read as 12.30000.
    const long long tenths = std::llround(radians * 180.0 / GMAT::PI * 36000.0);
    return tenths / 36000 * 100'000 + tenths / 600 % 60 * 1000 + tenths % 600;
}

struct ScaledT {
    char m_cUnit;
    long long m_iValue;
};

// Factor and unit digit belong together. A full circle fits a short word: 400 x 100'000 is
// 40'000'000, and 6400 x 10'000 is 64'000'000.
ScaledT ScaleAngle(double radians, int unit)
{
    switch (unit) {
        case 0:
            return {'2', Round(radians * 200.0 / GMAT::PI * 100'000.0)};
        case 1:
            return {'4', ToSexagesimal(radians)};
        case 2:
            return {'3', Round(radians * 180.0 / GMAT::PI * 100'000.0)};
        default:
            return {'5', Round(radians * 3200.0 / GMAT::PI * 10'000.0)};
    }
}

ScaledT ScaleLength(double length, bool isFeet, int decimals)
{
    if (decimals <= 3) {
        return {isFeet ? '1' : '0', Round(length * 1000.0)};
    }
    // Feet stop at four decimals, also when five are set.
    if (isFeet || decimals == 4) {
        return {isFeet ? '7' : '6', Round(length * 10'000.0)};
    }
    return {'8', Round(length * 100'000.0)};
}

std::string FormatPointId(const RecordT& record, WordLengthT length)
{
    const std::string& id = record.m_strPointId;
    const auto size = static_cast<std::size_t>(length);
    if (id.size() >= size) {
        // A short word keeps the end of the id, a long one the beginning: "STATION0012" becomes
        // "TION0012" in a short one.
        return length == WL_Short ? id.substr(id.size() - size) : id.substr(0, size);
    }
    return std::string(size - id.size(), '0') + id;
}

std::string FormatScaleAndPrism(const RecordT& record, WordLengthT length)
{
    double scale = 1.0;
    for (const double ppm : record.m_ppm) {
        scale *= 1.0 + ppm * 1e-6;
    }
    // Corrections of 10 and 20 ppm multiply to 30.0002, cut to 30.
    auto ppm = static_cast<int>((scale - 1.0) * 1e6);
    const double constant = static_cast<float>(record.m_measurement.GetReflectorConstant()) * 1000.0F;
    auto millimetres = static_cast<int>(std::clamp(Round(constant), -999LL, 999LL));
    // Four digits of ppm and three of millimetres with its sign fill the short word; a fifth ppm
    // digit would widen it, so both become 0.
    if (length == WL_Short && ppm > 9999) {
        ppm = millimetres = 0;
    }
    // 30 ppm and -34 mm give "+0030-034"; in a long word 13 + 4 places make a sign and sixteen
    // more.
    return Print("%+0*d%+04d", length == WL_Short ? 5 : 13, ppm, millimetres);
}

}  // namespace

std::string Print(const char* format, ...)
{
    char text[512];
    std::va_list arguments;
    va_start(arguments, format);
    // Longer texts are cut at 511 characters.
    std::vsnprintf(text, sizeof text, format, arguments);
    va_end(arguments);
    return text;
}

std::string FormatDataWords(const RecordT& record, WordLengthT length, std::initializer_list<int> indices, bool isFeet,
                            const std::function<double(double)>& toUnit)
{
    const SDI::OPTMeasDataC& m = record.m_measurement;
    const auto angle = [&](int index, double radians) {
        constexpr unsigned first = 0x400, second = 0x800;
        const ScaledT scaled = ScaleAngle(radians, record.m_units.m_iAngleUnit);
        return Print("%d.%c%c%c", index, (m.GetStatus() & first) != 0 ? '3' : '0',
                     (m.GetStatus() & second) != 0 ? '2' : '3', scaled.m_cUnit) +
               Pack(scaled.m_iValue, length);
    };
    const auto distance = [&](int index, double metres, char source = '0') {
        if (GMP::IsNAN(metres)) {
            return std::string();  // a word with 0 would be a place of its own
        }
        // A slope distance of 12.3456 m with three decimals gives "31..00+00012346" in a short
        // word.
        const ScaledT scaled = ScaleLength(toUnit(metres), isFeet, record.m_units.m_iDistanceDecimals);
        return Print("%d..%c%c", index, source, scaled.m_cUnit) + Pack(scaled.m_iValue, length);
    };

    std::string words;
    for (const int index : indices) {
        std::string word;
        switch (index) {
            case 11:
                word = Print("11%04u+", record.m_uCounter) + FormatPointId(record, length);
                break;
            case 21:
                word = angle(index, m.GetHz());
                break;
            case 22:
                word = angle(index, m.GetV());
                break;
            case 31:
                word = distance(index, m.GetSlopeDistance());
                break;
            case 51:
                word = "51...." + FormatScaleAndPrism(record, length);
                break;
            case 81:
                word = distance(index, record.m_position.GetEasting());
                break;
            case 82:
                word = distance(index, record.m_position.GetNorthing());
                break;
            case 83:
                word = distance(index, record.m_position.GetHeight());
                break;
            case 87:
                word = distance(index, static_cast<double>(m.GetReflectorHeight()), '1');
                break;
            default:
                break;
        }
        // An empty word, from a missing distance or an unknown index, adds no space either.
        words += word.empty() ? word : word + " ";
    }
    return words + "\r\n";
}

}  // namespace FDC
