#pragma once

#include "API_String.h"

#include <string>
#include <string_view>

namespace TLY {

// Texts in files that have one byte a character, the character's number.

std::string ToBytes(const StringC& text);  ///< "?" for characters above 255
StringC FromBytes(std::string_view bytes);

/// A field of an inventory data file. The format knows no quotes, so ";" stands for a comma and a blank for a line
/// break.
StringC ToDataField(StringC text);
/// The first field of an item, behind a blank where it would pass for a code.
StringC ToDataKey(const StringC& id);
/// A field of a comma-separated file, in quotes where it needs them.
StringC ToQuotedField(const StringC& text);

constexpr std::string_view LINE_BREAK = "\r\n";

/// The first line of an inventory data file, without its end.
std::string MakeDataHeader(StringC company, const StringC& comment);

}  // namespace TLY
