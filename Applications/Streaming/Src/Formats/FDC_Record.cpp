/*
 * Renders one record as a line of text in the format with the given number. FormatRecord picks the
 * builder: data words go to FormatDataWords, the other formats are put together here from shared
 * pieces for lengths, times, dates and coordinates. Units come from the record itself, which
 * OfUser can fill from the user's settings; a record without them has the defaults of UnitsT.
 * Sentences with a "$" pass through Close last, since its checksum covers the finished text.
 */
#include "FDC_Record.h"

#include "FDC_DataWords.h"
#include "GMAT_Constants.h"
#include "GMAT_DateTime.h"
#include "GMAT_Length.h"
#include "UTL_UtilitySettings.h"

#include <cmath>

namespace FDC {
namespace {

/// The user's feet and inches are feet here: no receiver reads them otherwise.
GMAT::LengthUnitT GetUnit(const RecordT& record)
{
    return GMAT::GetUserLengthUnit(record.m_units.m_iDistanceUnit).m_eUnit;
}

std::string FormatLength(const RecordT& record, double metres, int decimals)
{
    // A missing length gives an empty field, so the commas around it keep their places.
    return GMP::IsNAN(metres) ? std::string() : Print("%.*f", decimals, GMAT::ConvertLength(metres, GetUnit(record)));
}

// decimals is also the index into mostSeconds, so it must be 0, 1 or 2.
std::string FormatTime(const RecordT& record, bool withColons, int decimals)
{
    constexpr double mostSeconds[] = {59.0, 59.9, 59.99};  // or they would be rounded up to 60

    long year = 0, month = 0, day = 0, hour = 0, minute = 0;
    double second = 0.0;
    GMAT::SplitDateTime(record.m_measurement.GetTime(), year, month, day, hour, minute, second);
    const char* half = "";
    if (record.m_units.m_iTimeFormat == 1) {
        half = hour > 12 ? "pm" : "am";
        hour -= hour > 12 ? 12 : 0;
    }
    // The width counts the point: 5.5 s with two decimals needs five places for "05.50". 59.996 is
    // held at 59.99.
    return Print(withColons ? "%02ld:%02ld:%0*.*f%s" : "%02ld%02ld%0*.*f%s", hour, minute,
                 decimals == 0 ? 2 : 3 + decimals, decimals, std::min(second, mostSeconds[decimals]), half);
}

std::string FormatDate(const RecordT& record)
{
    long year = 0, month = 0, day = 0, hour = 0, minute = 0;
    double second = 0.0;
    GMAT::SplitDateTime(record.m_measurement.GetTime(), year, month, day, hour, minute, second);
    // 0 puts the day first and 1 the month; other numbers put the year first.
    switch (record.m_units.m_iDateFormat) {
        case 0:
            return Print("%02ld.%02ld.%02ld", day, month, year);
        case 1:
            return Print("%02ld/%02ld/%02ld", month, day, year);
        default:
            return Print("%02ld/%02ld/%02ld", year, month, day);
    }
}

std::string FormatReply(const RecordT& record, bool withDistance)
{
    const SDI::OPTMeasDataC& m = record.m_measurement;
    // The replies differ in order too: the time stamp comes last in this one, but ahead of the
    // inclinations in the other.
    if (withDistance) {
        return Print("%%R1P,0,0:0,%.12f,%.12f,0.0,%.12f,%.12f,0.0,%.4f,%u\r\n", m.GetHz(), m.GetV(),
                     m.GetCrossInclination(), m.GetLengthInclination(), m.GetSlopeDistance(), m.GetTimeStamp());
    }
    return Print("%%R1P,0,0:0,%.12f,%.12f,0.0,%u,%.12f,%.12f,0.0,0,0\r\n", m.GetHz(), m.GetV(), m.GetTimeStamp(),
                 m.GetCrossInclination(), m.GetLengthInclination());
}

/// Id, the two plan coordinates, height.
std::string FormatCoordinates(const RecordT& record, bool northFirst, int decimals)
{
    const std::string north = FormatLength(record, record.m_position.GetNorthing(), decimals);
    const std::string east = FormatLength(record, record.m_position.GetEasting(), decimals);
    // The id stands first and unchanged; FormatSimrad relies on this to cut it off again.
    return record.m_strPointId + "," + (northFirst ? north + "," + east : east + "," + north) + "," +
           FormatLength(record, record.m_position.GetHeight(), decimals);
}

enum class TimeT { Both, Stamp };

std::string FormatTimes(const RecordT& record, TimeT what)
{
    const std::string stamp = Print("%u", record.m_measurement.GetTimeStamp());
    // Stamp leaves out the time of day together with its comma. The line end is added here, so
    // this must be the last piece of a line.
    return FormatDate(record) + "," + (what == TimeT::Both ? FormatTime(record, true, 2) + "," : "") + stamp + "\r\n";
}

std::string FormatLine(const RecordT& record, bool northFirst, TimeT times)
{
    return FormatCoordinates(record, northFirst, record.m_units.m_iDistanceDecimals) + "," + FormatTimes(record, times);
}

std::string FormatLongLine(const RecordT& record, bool northFirst)
{
    const SDI::OPTMeasDataC& m = record.m_measurement;
    return FormatCoordinates(record, northFirst, record.m_units.m_iDistanceDecimals) +
           Print(",%.12f,%.12f,%.4f,%d,%d,", m.GetHz(), m.GetV(), m.GetSlopeDistance(), m.GetEDMKind(),
                 m.GetEDMMode()) +
           FormatTimes(record, TimeT::Both);
}

/// With the exclusive or of all bytes behind the "$".
std::string Close(const std::string& sentence)
{
    // The first character is skipped, so the sentence must begin with its "$". "$AB" gives 41 xor
    // 42 = 03 in hexadecimal and ends in "*03".
    unsigned char sum = 0;
    for (const char byte : sentence.substr(1)) {
        sum ^= static_cast<unsigned char>(byte);
    }
    return sentence + Print("*%02X\r\n", static_cast<unsigned>(sum));
}

const char* GetUnitLetter(const RecordT& record)
{
    switch (GetUnit(record)) {
        case GMAT::LU_Metre:
            return "M";
        case GMAT::LU_InternationalFoot:
        case GMAT::LU_UsSurveyFoot:
            return "F";
        default:
            return "-";
    }
}

/// Degrees and minutes with seven decimals; full minutes go into the degrees.
std::string FormatArc(double radians, int degreeDigits, char above, char below)
{
    constexpr long long perMinute = 10'000'000;

    // Rounded to 1e-7 minutes before the split. 8.5 degrees are 510 minutes, so three degree
    // digits give "00830.0000000". The sign shows in the letter alone, and 0 takes the one for
    // below.
    const long long all = std::llround(std::abs(radians) * 180.0 / GMAT::PI * 60.0 * perMinute);
    const long long minutes = all / perMinute;
    return Print("%0*lld%02lld.%07lld,%c", degreeDigits, minutes / 60, minutes % 60, all % perMinute,
                 radians > 0.0 ? above : below);
}

std::string FormatGga(const RecordT& record)
{
    const std::string time = FormatTime(record, false, 2);
    // Without a geodetic position the sentence still goes out with its time, the other fields
    // being empty.
    if (!record.m_geodetic) {
        return Close("$GPGGA," + time + ",,,,,,,,,,,,,");
    }
    // The height is in the user's unit, followed by its letter, the separation in metres. The
    // fields "1,05,1.0" are constants and tell nothing about the measurement.
    return Close("$GPGGA," + time + "," + FormatArc(record.m_geodetic->m_dLatitude, 2, 'N', 'S') + "," +
                 FormatArc(record.m_geodetic->m_dLongitude, 3, 'E', 'W') + ",1,05,1.0," +
                 FormatLength(record, record.m_position.GetHeight(), 2) + "," + GetUnitLetter(record) +
                 Print(",%02.2f,M,0.0,0001", record.m_geodetic->m_dSeparation));
}

std::string FormatGgaGrid(const RecordT& record)
{
    // The layout of FormatGga, with plan coordinates in the places of latitude and longitude. The
    // letters are fixed, so a negative northing keeps its minus: "-5.00,N".
    return Close(
        "$GPGGA," + FormatTime(record, false, 2) + "," + FormatLength(record, record.m_position.GetNorthing(), 2) +
        ",N," + FormatLength(record, record.m_position.GetEasting(), 2) + ",E,1,05,1.0," +
        FormatLength(record, record.m_position.GetHeight(), 2) + "," + GetUnitLetter(record) + ",0.0,M,0.0,0001");
}

std::string FormatSimrad(const RecordT& record, bool northFirst, int timeDecimals)
{
    double accuracy = -1.0;
    if (!record.m_position.GetCoordinateQuality(SDI::PositionC::QK_Space, accuracy)) {
        // Set again, whatever the failed call left there; the sentence then shows -1.00.
        accuracy = -1.0;
    }
    // The id already stands further forward in the sentence, so it is cut off here:
    // "P7,1.00,2.00,3.00" leaves ",1.00,2.00,3.00". The two decimals do not depend on the user's
    // setting.
    const std::string all = FormatCoordinates(record, northFirst, 2);
    return Close("$PSIMSSB," + FormatTime(record, false, timeDecimals) + "," + record.m_strPointId + ",A,,C," +
                 (northFirst ? "N" : "H") + ",M" + all.substr(record.m_strPointId.size()) +
                 Print(",%.2f,N,,", accuracy));
}

}  // namespace

UnitsT UnitsT::OfUser()
{
    const UTL::UtilitySettingsC& user = UTL::UtilitySettingsC::Get();
    // Filled by position, and the members are all int: the order must follow UnitsT, as the
    // compiler would not notice a swap.
    return {user.GetAngleUnit(), user.GetDistanceUnit(), user.GetDistanceDecimals(), user.GetTimeFormat(),
            user.GetDateFormat()};
}

bool HasCoordinates(unsigned format)
{
    // Must agree with what FormatRecord prints; of the data words, those with the indices 81 to 83
    // belong here.
    switch (format) {
        case RF_WordsAll:
        case RF_WordsCoordinatesLong:
        case RF_NorthEast:
        case RF_EastNorth:
        case RF_Gga:
        case RF_GgaGrid:
        case RF_NorthEastStamp:
        case RF_EastNorthStamp:
        case RF_NorthEastAll:
        case RF_EastNorthAll:
        case RF_SimradNorthEast:
        case RF_SimradNorthEastCs:
        case RF_SimradXY:
        case RF_SimradXYCs:
            return true;
        default:
            return false;
    }
}

bool IsNmea(unsigned format)
{
    // The range works because the Simrad formats are numbered 16 to 19 without a gap.
    return format == RF_Gga || format == RF_GgaGrid || (format >= RF_SimradNorthEast && format <= RF_SimradXYCs);
}

std::string FormatRecord(unsigned format, const RecordT& record)
{
    // Data words know neither kilometres nor miles.
    const GMAT::LengthUnitT unit = GetUnit(record);
    const bool isFeet = unit != GMAT::LU_Metre && unit != GMAT::LU_Kilometre;
    // Kilometres become metres and miles US survey feet; other units stay. This concerns the data
    // words alone, since the text formats convert by GetUnit.
    const int wordUnit = !isFeet ? GMAT::LU_Metre : unit == GMAT::LU_Mile ? GMAT::LU_UsSurveyFoot : unit;
    const auto toWord = [&](double metres) { return GMAT::ConvertLength(metres, wordUnit); };
    const auto words = [&](WordLengthT length, std::initializer_list<int> indices) {
        return FormatDataWords(record, length, indices, isFeet, toWord);
    };

    switch (format) {
        case RF_ReplyA:
            return FormatReply(record, true);
        case RF_ReplyB:
            return FormatReply(record, false);
        case RF_WordsAll:
            return words(WL_Short, {11, 21, 22, 31, 51, 81, 82, 83, 87});
        case RF_WordsMeasurementsLong:
            // A "*" goes in front of these lines of sixteen-digit words; the default below is long
            // too, but goes without it.
            return "*" + words(WL_Long, {11, 21, 22, 31, 51, 87});
        case RF_WordsCoordinatesLong:
            return "*" + words(WL_Long, {11, 81, 82, 83, 87});
        case RF_WordsAngles:
            return words(WL_Short, {11, 21, 22, 31, 51});
        case RF_WordsAnglesLong:
            return "*" + words(WL_Long, {11, 21, 22, 31, 51});
        case RF_NorthEast:
            return FormatLine(record, true, TimeT::Both);
        case RF_EastNorth:
            return FormatLine(record, false, TimeT::Both);
        case RF_NorthEastStamp:
            return FormatLine(record, true, TimeT::Stamp);
        case RF_EastNorthStamp:
            return FormatLine(record, false, TimeT::Stamp);
        case RF_NorthEastAll:
            return FormatLongLine(record, true);
        case RF_EastNorthAll:
            return FormatLongLine(record, false);
        case RF_Gga:
            return FormatGga(record);
        case RF_GgaGrid:
            return FormatGgaGrid(record);
        case RF_SimradNorthEast:
            return FormatSimrad(record, true, 0);
        case RF_SimradNorthEastCs:
            // The Cs kinds differ from the plain ones in the time alone, which gets two decimals.
            return FormatSimrad(record, true, 2);
        case RF_SimradXY:
            return FormatSimrad(record, false, 0);
        case RF_SimradXYCs:
            return FormatSimrad(record, false, 2);
        default:
            return words(WL_Long, {11, 87});
    }
}

}  // namespace FDC
