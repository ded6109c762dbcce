#pragma once

#include "API_FormatArgument.h"

#include <initializer_list>
#include <string>
#include <string_view>

namespace API {

/// Writes the text into `result`; false when the conversions and the arguments are not equally many.
bool FormatText(std::wstring& result, std::wstring_view format, std::initializer_list<FormatArgumentC> arguments);

}  // namespace API
