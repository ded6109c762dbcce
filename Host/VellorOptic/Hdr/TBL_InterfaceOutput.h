#pragma once

#include "API_Export.h"
#include "API_String.h"

#include <utility>
#include <vector>

namespace TBL {

/// Output of measurements on the serial devices "Port0" to "Port3".
class VELLOR_EXPORT InterfaceOutputC {
public:
    /// The bytes as they are. False when the port is not open or did not take them all after this long at most.
    static bool Send(unsigned char port, const char* text, int length, int milliseconds = 100);
    /// Names and numbers 0 to 3.
    static void GetPorts(std::vector<std::pair<StringC, int>>& ports);
};

}  // namespace TBL
