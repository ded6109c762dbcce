/*
 * Gives SQLite the functions that the filters and the hit list use in their SQL texts: coordinates
 * and distances from packed positions, and comparisons of names. The functions with a
 * sqlite3_context only fetch arguments and hand back results; the helpers beside them do the work.
 * RegisterFunctions binds them to one connection and has to run before a statement on it uses
 * them.
 */
#include "ODM_DbFunctions.h"

#include "API_String.h"
#include "ODM_DbData.h"

#include <sqlite3.h>

#include <algorithm>
#include <cmath>
#include <string_view>

namespace ODM {
namespace {

double GetCoordinate(sqlite3_value* data, int axis)
{
    return UnpackCoordinate(sqlite3_value_blob(data), sqlite3_value_bytes(data), axis);
}

void Coordinate(sqlite3_context* context, int, sqlite3_value** values)
{
    sqlite3_result_double(context, GetCoordinate(values[0], sqlite3_value_int(values[1])));
}

void PlanDistance(sqlite3_context* context, int, sqlite3_value** values)
{
    const double north = GetCoordinate(values[0], 0) - sqlite3_value_double(values[1]);
    const double east = GetCoordinate(values[0], 1) - sqlite3_value_double(values[2]);
    // The factor scales the easting before the distance is taken: differences of 3 north and 8
    // east with factor 0.5 give hypot(3, 4) = 5. SQLite turns a NaN result into NULL, which passes
    // no comparison.
    sqlite3_result_double(context, std::hypot(north, east * sqlite3_value_double(values[3])));
}

std::string_view GetText(sqlite3_value* value)
{
    // The bytes are asked for before their length, since fetching them may convert the value. The
    // view does not own them and must not outlive the call of the SQL function. NULL gives an
    // empty view.
    const void* const bytes = sqlite3_value_blob(value);
    return {static_cast<const char*>(bytes), static_cast<std::size_t>(sqlite3_value_bytes(value))};
}

/// Whether a name is a text, or begins with it, whatever the case of the letters.
bool HasSameLetters(std::string_view name, std::string_view text, bool onlyBeginning)
{
    const auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c - 'A' + 'a') : c; };
    const auto [inName, inText] = std::ranges::mismatch(name, text, {}, lower, lower);
    // The text is used up: good for a beginning, while equality needs the name to end here too.
    if (inText == text.end()) {
        return onlyBeginning || inName == name.end();
    }
    // Two differing plain ASCII bytes settle it. Otherwise, as with "ä" and "Ä", which differ in
    // their second byte, the slower comparison of whole characters decides.
    if (inName == name.end() || ((*inName | *inText) & 0x80) == 0) {
        return false;
    }
    // Letters beyond A to Z take several bytes.
    const StringC whole{std::string(name)};
    const StringC wanted{std::string(text)};
    return (onlyBeginning ? whole.Left(wanted.GetLength()) : whole).CompareNoCase(wanted) == 0;
}

void SameLetters(sqlite3_context* context, int, sqlite3_value** values)
{
    sqlite3_result_int(context,
                       HasSameLetters(GetText(values[0]), GetText(values[1]), sqlite3_value_int(values[2]) != 0));
}

std::string ToCapitals(std::string_view text)
{
    StringC capitals{std::string(text)};
    capitals.ToUpper();
    return capitals.ToUtf8();
}

/// Above 0 when the name comes behind the text as people count: 10 behind 9.
int CompareNumbered(std::string_view name, std::string_view text)
{
    const auto isDigit = [](char c) { return c >= '0' && c <= '9'; };
    const auto [inName, inText] = std::ranges::mismatch(name, text);
    // Counts the digits from the first difference on. "10" against "9" has 2 to 1, so it comes
    // behind; "P1" against "P12" has 0 to 1 after a common digit, so it comes before; "P12"
    // against "P13" has 1 each and is left to the plain comparison.
    const auto digitsOfName = std::find_if_not(inName, name.end(), isDigit) - inName;
    const auto digitsOfText = std::find_if_not(inText, text.end(), isDigit) - inText;
    // Of two numbers with the same beginning the one with more digits to come is greater.
    const bool areNumbers = (inName != name.begin() && isDigit(inName[-1])) || (digitsOfName > 0 && digitsOfText > 0);
    return areNumbers && digitsOfName != digitsOfText ? (digitsOfName > digitsOfText ? 1 : -1) : name.compare(text);
}

void NumberedOrder(sqlite3_context* context, int, sqlite3_value** values)
{
    // Capitals on both sides make the order independent of case.
    sqlite3_result_int(context, CompareNumbered(ToCapitals(GetText(values[0])), ToCapitals(GetText(values[1]))));
}

}  // namespace

void RegisterFunctions(sqlite3* connection)
{
    // Deterministic promises SQLite the same result for the same arguments, so the functions must
    // not depend on any outside state.
    constexpr int flags = SQLITE_UTF8 | SQLITE_DETERMINISTIC;

    sqlite3_create_function(connection, "coordinate", 2, flags, nullptr, Coordinate, nullptr, nullptr);
    sqlite3_create_function(connection, "plan_distance", 4, flags, nullptr, PlanDistance, nullptr, nullptr);
    sqlite3_create_function(connection, "same_letters", 3, flags, nullptr, SameLetters, nullptr, nullptr);
    sqlite3_create_function(connection, "numbered_order", 2, flags, nullptr, NumberedOrder, nullptr, nullptr);
}

}  // namespace ODM
