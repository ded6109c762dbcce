#include "GUIEx_Text.h"

#include "GMAT_DateTime.h"

#include <algorithm>

namespace GUIEx {

StringC FileSizeToString_IEC(unsigned long long bytes)
{
    constexpr const wchar_t* units[] = {L"KiB", L"MiB", L"GiB", L"TiB"};
    StringC text;
    for (int i = 3; i >= 0; --i) {
        const unsigned long long unit = 1ULL << 10 * (i + 1);
        if (bytes >= unit) {
            text.Format(L"%.1f %s", static_cast<double>(bytes) / static_cast<double>(unit), units[i]);
            return text;
        }
    }
    text.Format(L"%d bytes", static_cast<int>(bytes));
    return text;
}

StringC DateTimeToString_ISO8601(double dateTime)
{
    long year = 0, month = 0, day = 0, hour = 0, minute = 0;
    double second = 0.0;
    GMAT::SplitDateTime(dateTime, year, month, day, hour, minute, second);
    StringC text;
    // Never rounded up to a second 60.
    text.Format(L"%04ld-%02ld-%02ldT%02ld:%02ld:%05.2f", year, month, day, hour, minute,
                std::clamp(second, 0.0, 59.99));
    return text;
}

}  // namespace GUIEx
