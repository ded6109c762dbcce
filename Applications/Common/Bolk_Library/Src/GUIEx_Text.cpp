/*
 * Turns file sizes and dates into text and typed dates and times into the day numbers that GMAT
 * works with. The functions share no state. The two parsers start from fixed values and overwrite
 * what they can read, so incomplete text still gives a number and not an error.
 */
#include "GUIEx_Text.h"

#include "API_Assert.h"
#include "GMAT_DateTime.h"

#include <algorithm>
#include <cstdio>

namespace GUIEx {

StringC FileSizeToString_IEC(unsigned long long bytes)
{
    constexpr const wchar_t* units[] = {L"KiB", L"MiB", L"GiB", L"TiB"};
    StringC text;
    for (int i = 3; i >= 0; --i) {
        // Tried from the largest unit down: 1536 bytes are too few for TiB, GiB and MiB and give
        // "1.5 KiB". Less than 1024 bytes fall through to the plain count.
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

double TextToDate(const StringC& text, int dateFormat)
{
    // Parts that are not typed keep these values: "5.3" in format 0 becomes 5 March 1858.
    int day = 17, month = 11, year = 1858;
    const std::string typed = text.ToUtf8();
    switch (dateFormat) {
        case 0:
            std::sscanf(typed.c_str(), "%d.%d.%d", &day, &month, &year);
            break;
        case 1:
            std::sscanf(typed.c_str(), "%d/%d/%d", &month, &day, &year);
            break;
        case 2:
            std::sscanf(typed.c_str(), "%d/%d/%d", &year, &month, &day);
            break;
        default:
            VERIFY(!"a date format");
    }
    return GMAT::ComposeDateTime(year, month, day, 0, 0, 0.0);
}

double TextToTime(const StringC& text, int timeFormat)
{
    int hour = 0, minute = 0, second = 0;
    VERIFY(timeFormat == 0 || timeFormat == 1);
    const std::string typed = text.ToUtf8();
    std::sscanf(typed.c_str(), "%d:%d:%d", &hour, &minute, &second);
    if (timeFormat == 1) {
        // "1:30 pm" becomes 13:30 and "12:05 am" becomes 0:05, while "12:05 pm" stays as it is.
        const bool isAfternoon = typed.find("pm") != std::string::npos;
        if (isAfternoon && hour < 12) {
            hour += 12;
        } else if (!isAfternoon && hour == 12 && typed.find("am") != std::string::npos) {
            hour = 0;
        }
    }
    // A time alone carries the same date that TextToDate starts from.
    return GMAT::ComposeDateTime(1858, 11, 17, hour, minute, second);
}

}  // namespace GUIEx
