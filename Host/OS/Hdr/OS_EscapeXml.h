#pragma once

#include "API_Export.h"

#include <string>
#include <string_view>

namespace OS {

/// For texts and for attributes in either kind of quotation marks: readers get back what was given, tabs and line ends
/// included. Other control characters, which no document may hold, are left out.
VELLOR_EXPORT std::string EscapeXmlText(std::string_view utf8);

}  // namespace OS
