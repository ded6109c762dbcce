/*
 * Writes the data of the messages to the office and reads the data of those that come from it. The
 * packing methods join their fields with commas and give them to Pack, which sets the id and makes
 * the line; the unpacking ones test the number of fields and then read them by position. Where a
 * kind goes both ways, the two methods must keep the same order of fields. Several fields hold a
 * switch and its value in one, with 0 or -1 for off.
 */
#include "API_File.h"
#include "FWT_Accessors.h"
#include "FWT_Message.h"
#include "FWT_MonitoringSet.h"
#include "FWT_PositionMeasData.h"
#include "FWT_ResectionData.h"
#include "FWT_ResectionSet.h"
#include "GMAT_DateTime.h"
#include "IO_IOException.h"
#include "IO_Utf8.h"
#include "TPI_ReflectorConfig.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdlib>
#include <limits>
#include <string_view>

// What stands in the messages, one after the other.

namespace FWT {
namespace {

// Into the line.

std::string Join(std::initializer_list<std::string> fields)
{
    std::string data;
    for (const std::string& field : fields) {
        // The address tells the first field from the others, not its text, so an empty or repeated
        // field still gets its comma: "a", "", "a" gives "a,,a".
        data += (&field == fields.begin() ? "" : ",") + field;
    }
    return data;
}

/// The same in every language.
std::string Fixed(double value, int decimals)
{
    char text[400];  // the largest double has 309 digits
    // Infinity and NaN would go out as words, so they become 0. With sign, point and the 12
    // decimals at most asked for here, 323 of the 400 characters are used.
    const double known = std::isfinite(value) ? value : 0.0;
    return {text, std::to_chars(text, std::end(text), known, std::chars_format::fixed, decimals).ptr};
}

// 7 gives "07" and 12 stays "12"; a negative number is left as it is.
std::string TwoDigits(long number)
{
    return (number >= 0 && number < 10 ? "0" : "") + std::to_string(number);
}

std::string Flag(bool on)
{
    return on ? "1" : "0";
}

std::string FormatTimeStamp(double dateTime)
{
    constexpr double halfMillisecond = 0.0005 / 86400.0;  // or a whole second may come out as the one before
    long year = 0, month = 0, day = 0, hour = 0, minute = 0;
    double second = 0.0;
    GMAT::SplitDateTime(dateTime + halfMillisecond, year, month, day, hour, minute, second);
    const long shortYear = year % 100;
    // The year is filled up with a blank, the rest with zeros, and the fraction of the second is
    // cut off: 5 March 2009, 14:07:30.8 gives " 90305140730".
    return (shortYear < 10 ? " " : "") + std::to_string(shortYear) + TwoDigits(month) + TwoDigits(day) +
           TwoDigits(hour) + TwoDigits(minute) + TwoDigits(static_cast<long>(second));
}

// The line has no character longer than three bytes: what lies beyond goes as two halves.
constexpr wchar_t BEYOND = 0x10000;
// UTF-16 keeps these ranges for pairs: first halves run to 0xDBFF, second halves to 0xDFFF, and
// BEHIND_HALVES is the first code after both.
constexpr wchar_t FIRST_HALF = 0xD800;
constexpr wchar_t SECOND_HALF = 0xDC00;
constexpr wchar_t BEHIND_HALVES = 0xE000;

// Splits a character beyond 0xFFFF into its pair and writes each half as three bytes. 0x1F600 less
// 0x10000 is 0xF600; its upper bits are 0x3D and its lower ten 0x200, so 0xD83D and 0xDE00 go out.
// This needs a wchar_t of more than 16 bits.
std::string ToLine(const std::string& text)
{
    constexpr int bits = 10;
    const StringC characters(text);
    std::string bytes;
    for (const wchar_t character : std::wstring_view(characters.c_str())) {
        if (character < BEYOND) {
            IO::AppendUtf8(bytes, character);
        } else {
            IO::AppendUtf8(bytes, FIRST_HALF + ((character - BEYOND) >> bits));
            IO::AppendUtf8(bytes, SECOND_HALF + ((character - BEYOND) & ((1 << bits) - 1)));
        }
    }
    return bytes;
}

// The way back from ToLine: 0xD83D followed by 0xDE00 becomes 0x1F600 again. A half without its
// partner is kept as it is, so that ReadText can refuse it afterwards.
std::wstring JoinHalves(const wchar_t* characters)
{
    std::wstring text;
    for (const wchar_t character : std::wstring_view(characters)) {
        const bool isSecond = character >= SECOND_HALF && character < BEHIND_HALVES;
        if (isSecond && !text.empty() && text.back() >= FIRST_HALF && text.back() < SECOND_HALF) {
            text.back() = BEYOND + ((text.back() - FIRST_HALF) << 10) + (character - SECOND_HALF);
        } else {
            text += character;
        }
    }
    return text;
}

// Id and response mark must be set first, because PackMessageData writes them into the line. The
// transaction id remains the one the message already has.
void Pack(Message& message, std::uint16_t id, const std::string& data)
{
    message.SetId(id);
    message.SetResponse();
    message.PackMessageData(ToLine(data));
}

void PackPosition(Message& message, std::uint16_t id, const Position& position)
{
    const SDI::CoordinatePointC place = position.GetCoordinates();
    Pack(message, id,
         Join({position.GetName().ToUtf8(), Fixed(place.GetEasting(), 3), Fixed(place.GetNorthing(), 3),
               Fixed(place.GetHeight(), 3), position.GetReflectorName().ToUtf8()}));
}

std::uint16_t GetMeasuredId(const PositionMeasData& data)
{
    return data.m_iKind == PositionMeasData::PK_Monitoring ? Message::MSG_PositionMeasured
                                                           : Message::MSG_ResectionPositionMeasured;
}

// One field for two settings: -1 says that errors are not shown, and the unpacking methods take
// any value up to 0 as that.
std::string GetErrorTimeout(const PositionSet& set)
{
    return std::to_string(set.GetShowMeasErrors() ? set.GetMeasErrorTimeout() : -1);
}

// Out of the line. What is no number is 0, what is too large the largest.

template <class T = int>
T ReadInteger(const std::string& text)
{
    constexpr long least = std::numeric_limits<T>::min();
    constexpr long most = std::numeric_limits<T>::max();
    // Limited before the cast, which would otherwise cut off the upper bits: as unsigned short,
    // "70000" gives 65535 and not 4464, and "-1" gives 0.
    return static_cast<T>(std::clamp(std::strtol(text.c_str(), nullptr, 10), least, most));
}

bool ReadFlag(const std::string& text)
{
    return ReadInteger(text) != 0;
}

double ReadDecimal(const std::string& text)
{
    return API::ParseNumber(text.c_str());
}

/// Half of one, or nothing at all. No report with it could be read.
bool IsNoCharacter(wchar_t code)
{
    // The mask finds the last two codes of every plane, such as 0xFFFE, 0xFFFF and 0x1FFFF, which
    // Unicode assigns to no character.
    return (code >= FIRST_HALF && code < BEHIND_HALVES) || (code & 0xFFFE) == 0xFFFE;
}

/// False for what is no UTF-8.
bool ReadText(const std::string& bytes, StringC& text)
{
    const int length = static_cast<int>(bytes.size());
    // UTF-8 takes at least one byte for a character, so there is room for all of them. The zeros
    // end the text behind the last one decoded.
    std::wstring characters(bytes.size() + 1, L'\0');
    try {
        IO::DecodeUtf8(bytes.c_str(), length, characters.data(), length);
    } catch (const IO::IOException&) {
        return false;
    }
    // Joined before the test, so that whole pairs pass and single halves fail. The text is set
    // even then, so callers must go by the result.
    const std::wstring joined = JoinHalves(characters.c_str());
    text = StringC(joined);
    return std::ranges::none_of(joined, &IsNoCharacter);
}

}  // namespace

void Message::PackQueueCount(Message& message, std::size_t count)
{
    Pack(message, MSG_QueueCount, std::to_string(count));
}

void Message::PackApplicationState(Message& message, int state)
{
    Pack(message, MSG_AppState, std::to_string(state));
}

void Message::PackMeasuringState(Message& message, const StringC& setName, int state, int kind)
{
    Pack(message, MSG_MeasuringState, Join({setName.ToUtf8(), std::to_string(state), std::to_string(kind)}));
}

void Message::PackMonitoringSet(Message& message, const MonitoringSet& set)
{
    const std::string masters = set.GetMasterReflects().ToUtf8();
    // The masters come last because their number varies; the commas in their list divide them into
    // fields. Without any, no comma is added and twelve fields remain. Blander and sleep seconds
    // go as 0 when they are switched off.
    Pack(message, MSG_MonitoringSet,
         Join({set.GetName().ToUtf8(), std::to_string(set.GetCollection()->Count()), Flag(set.GetUseTwoFaces()),
               Flag(set.GetStoreMeasPoint()), GetErrorTimeout(set), Flag(set.GetPositToLast()),
               Fixed(set.GetUseBlander() ? set.GetBlander() : 0.0, 3), Flag(set.GetAsSolid()),
               std::to_string(set.GetLowVisMode()), std::to_string(set.GetMeasureMode()),
               std::to_string(set.GetSleepOn() ? set.GetSleepSeconds() : 0), set.GetDefaultReflector().ToUtf8()}) +
             (masters.empty() ? "" : "," + masters));
}

void Message::PackMonitoringPosition(Message& message, const Position& position)
{
    PackPosition(message, MSG_MonitoringPosition, position);
}

void Message::PackPositionMeasured(Message& message, const PositionMeasData& data)
{
    Pack(message, GetMeasuredId(data),
         Join({data.m_strName, TwoDigits(data.m_uCode), Fixed(data.m_dEasting, 4), Fixed(data.m_dNorthing, 4),
               Fixed(data.m_dHeight, 4), Fixed(data.m_dHz, 8), Fixed(data.m_dV, 8), Fixed(data.m_dSlopeDistance, 4),
               FormatTimeStamp(data.m_dTime), data.m_strSerialNumber}));
}

void Message::PackPositionMeasError(Message& message, const PositionMeasData& data)
{
    // Same id and same ten fields as PackPositionMeasured: the six zeros stand for the three
    // coordinates, the two angles and the distance, so time and serial number keep their places.
    Pack(message, GetMeasuredId(data),
         Join({data.m_strName, TwoDigits(data.m_uCode), "0,0,0,0,0,0", FormatTimeStamp(data.m_dTime),
               data.m_strSerialNumber}));
}

void Message::PackResectionSet(Message& message, const ResectionSet& set)
{
    Pack(message, MSG_ResectionSet,
         Join({set.GetName().ToUtf8(), std::to_string(set.GetCollection()->Count()), Flag(set.GetUseTwoFaces()),
               Flag(set.GetStoreMeasPoint()), GetErrorTimeout(set),
               std::to_string(set.GetIsAutomatic() ? set.GetInterval() : 0), Flag(set.GetCQ_On()),
               Fixed(set.GetTolOri(), 4), Fixed(set.GetTolPos(), 3), Fixed(set.GetTolHeight(), 3),
               std::to_string(set.GetMinReflectors()), std::to_string(set.GetMethod()), Flag(set.GetCalcScale())}));
}

void Message::PackResectionPosition(Message& message, const Position& position)
{
    PackPosition(message, MSG_ResectionPosition, position);
}

void Message::PackResectionResult(Message& message, const ResectionResultsData& data)
{
    Pack(message, MSG_ResectionResult,
         Join({std::to_string(data.m_iResult), data.m_strStation, Fixed(data.m_dOrientation, 8),
               Fixed(data.m_dEasting, 4), Fixed(data.m_dNorthing, 4), Fixed(data.m_dHeight, 4),
               std::to_string(data.m_uChecks), Fixed(data.m_dOrientationDeviation, 8),
               Fixed(data.m_dEastingDeviation, 5), Fixed(data.m_dNorthingDeviation, 5),
               Fixed(data.m_dHeightDeviation, 5), Fixed(data.m_dScale, 12)}));
}

void Message::PackResectionTarget(Message& message, const ResectionTargetData& data)
{
    Pack(message, MSG_ResectionTarget,
         Join({std::to_string(data.m_uFlags), data.m_strName, Fixed(data.m_dDirection, 8), Fixed(data.m_dDistance, 4),
               Fixed(data.m_dEast, 4), Fixed(data.m_dNorth, 4), Fixed(data.m_dHeight, 4)}));
}

/// On one line, so the text's own line ends become strokes.
void Message::PackMessageRaised(Message& message, const GUIEx::MessageAutocloser::MessageData& data)
{
    std::string text = data.Text.ToUtf8();
    // Removed first, so that "a\r\nb" gets one stroke and not a stroke beside a stray CR.
    std::erase(text, '\r');
    std::ranges::replace(text, '\n', '\\');
    std::string keys;
    for (const StringC& key : data.KeyTexts) {
        keys += (keys.empty() ? "" : ",") + key.ToUtf8();
    }
    Pack(message, MSG_MessageRaised,
         Join({std::to_string(data.Type), std::to_string(data.Nr), std::to_string(data.AppId),
               FormatTimeStamp(data.Time), std::to_string(data.AllowedKeys.to_ulong()), "\"" + text + "\"", keys}));
}

void Message::PackMessageClosed(Message& message, const GUIEx::MessageAutocloser::MessageData& data)
{
    // The same five fields that PackMessageRaised begins with, so that the closing can be matched
    // with the raising.
    Pack(message, MSG_MessageClosed,
         Join({std::to_string(data.Type), std::to_string(data.Nr), std::to_string(data.AppId),
               FormatTimeStamp(data.Time), std::to_string(data.AllowedKeys.to_ulong())}));
}

void Message::PackReflectorNames(Message& message)
{
    std::string names;
    TPI::ReflectorConfigC reflectors;
    // First is asked after Get has succeeded; if either fails, the message goes out with an empty
    // list.
    for (bool found = reflectors.Get() && reflectors.First(); found; found = reflectors.Next()) {
        names += (names.empty() ? "" : ",") + reflectors.GetName().ToUtf8();
    }
    Pack(message, MSG_ReflectorNames, names);
}

bool Message::UnPackApplicationState(const Message& message, int& state)
{
    if (message.m_Params.size() != 1) {
        return false;
    }
    state = ReadInteger(message.m_Params[0]);
    return true;
}

bool Message::UnPackPressFunctionKey(const Message& message, int& key)
{
    // Both fields must be there, though the first one is not read.
    if (message.m_Params.size() != 2) {
        return false;
    }
    key = ReadInteger(message.m_Params[1]);
    return true;
}

bool Message::UnPackMonitoringSet(const Message& message, std::shared_ptr<MonitoringSet>& set)
{
    constexpr std::size_t withoutMasters = 12;
    constexpr double leastLimit = 0.0001;
    const auto& fields = message.m_Params;
    StringC name;
    StringC reflector;
    // The count is tested first, as it guards the access to fields[11].
    if (fields.size() < withoutMasters || !ReadText(fields[0], name) || !ReadText(fields[11], reflector)) {
        return false;
    }
    // Up to here a refusal leaves the caller's pointer alone. A bad master further down returns
    // false with a partly filled set, so the result must be tested before the set is used.
    set = MonitoringSet::Create();
    set->SetName(name);
    set->SetPointsCount(ReadInteger<unsigned short>(fields[1]));
    set->SetUseTwoFaces(ReadFlag(fields[2]));
    set->SetStoreMeasPoint(ReadFlag(fields[3]));
    set->SetMeasErrorTimeout(ReadInteger<short>(fields[4]));
    set->SetShowMeasErrors(set->GetMeasErrorTimeout() > 0);
    set->SetPositToLast(ReadFlag(fields[5]));
    set->SetBlander(static_cast<float>(ReadDecimal(fields[6])));
    // Pack writes three decimals, so the smallest value other than 0 is 0.001, well above this
    // limit; "0.000" switches it off.
    set->SetUseBlander(ReadDecimal(fields[6]) > leastLimit);
    set->SetAsSolid(ReadFlag(fields[7]));
    set->SetLowVisMode(ReadInteger(fields[8]));
    set->SetMeasureMode(ReadInteger(fields[9]));
    set->SetSleepSeconds(ReadInteger(fields[10]));
    set->SetSleepOn(set->GetSleepSeconds() > 0);
    set->SetDefaultReflector(reflector);
    // Fields beyond the greatest number of masters are ignored, not refused.
    const std::size_t end = std::min(fields.size(), withoutMasters + MonitoringSet::MAX_MASTERS);
    for (std::size_t i = withoutMasters; i < end; ++i) {
        StringC master;
        if (!ReadText(fields[i], master)) {
            return false;
        }
        if (!master.IsEmpty()) {
            set->SetMaster(master, true);
        }
    }
    // Tested at the end, since the limit is for the whole list and not for a single name.
    return set->GetMasterReflects().GetLength() <= DbMonitoringSetAccessor::LONGEST_MASTERS;
}

bool Message::UnPackResectionSet(const Message& message, std::shared_ptr<ResectionSet>& set)
{
    constexpr std::size_t count = 13;
    const auto& fields = message.m_Params;
    StringC name;
    // Exactly thirteen here, as no list of varying length follows.
    if (fields.size() != count || !ReadText(fields[0], name)) {
        return false;
    }
    set = ResectionSet::Create();
    set->SetName(name);
    set->SetPointsCount(ReadInteger<unsigned short>(fields[1]));
    set->SetUseTwoFaces(ReadFlag(fields[2]));
    set->SetStoreMeasPoint(ReadFlag(fields[3]));
    set->SetMeasErrorTimeout(ReadInteger<short>(fields[4]));
    set->SetShowMeasErrors(set->GetMeasErrorTimeout() > 0);
    set->SetInterval(ReadInteger(fields[5]));
    // An interval of 0 is how PackResectionSet writes a set that isn't automatic.
    set->SetIsAutomatic(set->GetInterval() > 0);
    set->SetCQ_On(ReadFlag(fields[6]));
    set->SetTolOri(ReadDecimal(fields[7]));
    set->SetTolPos(static_cast<float>(ReadDecimal(fields[8])));
    set->SetTolHeight(static_cast<float>(ReadDecimal(fields[9])));
    set->SetMinReflectors(ReadInteger<short>(fields[10]));
    set->SetMethod(ReadInteger(fields[11]));
    set->SetCalcScale(ReadFlag(fields[12]));
    return true;
}

bool Message::UnPackPosition(const Message& message, std::shared_ptr<Position>& position)
{
    constexpr std::size_t count = 5;
    const auto& fields = message.m_Params;
    StringC name;
    StringC reflector;
    if (fields.size() != count || !ReadText(fields[0], name) || !ReadText(fields[4], reflector)) {
        return false;
    }
    position = Position::Create();
    position->SetName(name);
    // The line has the easting before the northing, but the point is built with the northing
    // first.
    position->SetCoordinates({ReadDecimal(fields[2]), ReadDecimal(fields[1]), ReadDecimal(fields[3])});
    position->SetReflectorName(reflector);
    return true;
}

}  // namespace FWT
