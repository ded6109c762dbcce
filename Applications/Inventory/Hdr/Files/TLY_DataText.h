#pragma once

#include "API_String.h"

#include <algorithm>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace TLY {

class CodeC;

// Texts in files that have one byte a character, the character's number.

std::string ToBytes(const StringC& text);  ///< "?" for characters above 255
int CountUnwritable(const StringC& text);  ///< those for which ToBytes writes "?"
StringC FromBytes(std::string_view bytes);

/// A field of an inventory data file. The format knows no quotes, so ";" stands for a comma and a blank for a line
/// break.
StringC ToDataField(StringC text);
/// The first field of an item, behind a blank where it would pass for a code.
StringC ToDataKey(const StringC& id);
/// A field of a comma-separated file, in quotes where it needs them.
StringC ToQuotedField(const StringC& text);

/// The element of this name, or else the one whose name the file can only write like this; the end for none.
template <class ListT, class NameT = std::identity>
auto FindWritten(const ListT& list, const StringC& field, NameT name = {})
{
    const auto exact = std::ranges::find(list, field, name);
    return exact != list.end() ? exact : std::ranges::find(list, field, [&name](const auto& element) {
        return FromBytes(ToBytes(ToDataField(std::invoke(name, element))));
    });
}

/// One value for each attribute of the code; a choice as the job has it.
std::vector<StringC> ReadDataValues(std::vector<StringC> fields, const CodeC& code);

constexpr std::string_view LINE_BREAK = "\r\n";

/// The first line of an inventory data file, without its end.
std::string MakeDataHeader(StringC company, const StringC& comment);

}  // namespace TLY
