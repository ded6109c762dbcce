#pragma once

#include "API_String.h"
#include "GUI_Units.h"

#include <optional>
#include <string>

namespace GUI {

/// Rounded as a surveyor does it, halves away from zero. The fifteen digits that a double holds for certain decide;
/// what comes behind them is noise of unit conversions.
std::string FormatFixed(double value, int decimals);

int GetDecimals(int kind);  ///< the user's

/// What the user typed, in the user's unit. Nothing when it is no value of this kind. A time or a date replaces only
/// its own part of the value before.
std::optional<double> ParseValue(const StringC& text, int kind, double before);

// Spans of time in hours.
StringC FormatTimeSpan(double hours);
/// Hours out of seconds ("90"), minutes ("1:30") or hours ("0:01:30").
std::optional<double> ParseTimeSpan(const StringC& text);

// The user's units, as the conversions want them.
int GetLengthUnit();
bool UsesDegreesMinutesSeconds();
double GetFullCircle();
/// Digits behind the plus of a chainage: stations of 1000 metres or 100 feet; 0 for plain numbers.
int GetStationDigits();

}  // namespace GUI
