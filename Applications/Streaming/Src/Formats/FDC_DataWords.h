#pragma once

#include "FDC_Record.h"

#include <functional>
#include <initializer_list>
#include <string>

namespace FDC {

/// printf into a text.
[[gnu::format(printf, 1, 2)]] std::string Print(const char* format, ...);

enum WordLengthT { WL_Short = 8, WL_Long = 16 };

/// The instrument's own recording format: index, four characters of information, sign and digits.
/// @param toUnit metres into metres or feet
std::string FormatDataWords(const RecordT& record, WordLengthT length, std::initializer_list<int> indices, bool isFeet,
                            const std::function<double(double)>& toUnit);

}  // namespace FDC
