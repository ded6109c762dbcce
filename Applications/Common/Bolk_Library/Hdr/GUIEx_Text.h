#pragma once

#include "API_String.h"

namespace GUIEx {

/// "1.5 KiB", with one decimal from 1024 bytes on.
StringC FileSizeToString_IEC(unsigned long long bytes);

/// "2026-05-04T09:08:07.50", without time zone.
StringC DateTimeToString_ISO8601(double dateTime);

}  // namespace GUIEx
