#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "GMP_Undefined.h"

namespace GUI {

/// The text of a token with what belongs in its places.
template <class... InsertsT>
StringC FormatText(int applicationId, int token, const InsertsT&... inserts)
{
    StringC text;
    text.Format(StringC(applicationId, token), inserts...);
    return text;
}

// Values as texts in the user's units. The texts have a decimal point and neither comma nor '|', because they go into
// lists, names, searches and files with separators. An undefined number gives an empty text.

/// The kinds are those of InputControlT; with -1 decimals the user's.
VELLOR_EXPORT StringC FormatValue(double value, int kind = 9, int withUnit = 1, int = 0, int decimals = -1);
/// A value that was cut before does not come out a step lower.
VELLOR_EXPORT StringC FormatNumber(double value, int decimals);
VELLOR_EXPORT StringC UnitText(int kind);  ///< may be empty
/// Without sign, with the word for cut or fill. The difference is that of the design to the point; of the point to the
/// design when `overDesign` says so. Beyond a limit it never reads like the limit.
VELLOR_EXPORT StringC FormatCutFill(double heightDifference, bool overDesign, double limit = GMP::UNDEFINED);
/// As many as it takes to tell a value beyond its limit from the limit; at least these, with -1 the user's.
VELLOR_EXPORT int GetDecimalsBeyond(double value, double limit, int kind, int decimals = -1);
/// A distance and the limit beside it: beyond it, both have as many decimals as it takes to read so.
VELLOR_EXPORT StringC FormatDeviation(double metres, double limit);
VELLOR_EXPORT StringC FormatLimit(double limit, double metres);

VELLOR_EXPORT double ToUserDistance(double metres);
VELLOR_EXPORT double FromUserDistance(double value);

VELLOR_EXPORT StringC Date2String(double dateTime, int = 0);
VELLOR_EXPORT StringC Time2String(double dateTime, int = 0, int = 0);

}  // namespace GUI
