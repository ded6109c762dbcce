/*
 * Turns points in time into a count of days since 17 November 1858 and back into calendar fields.
 * The whole part of the number is the date and the fraction the time of day. The local offset is
 * added only where a clock reading or a count of seconds comes in; splitting, composing and
 * subtracting take the number as it is.
 */
#include "GMAT_DateTime.h"

#include "OS_Clock.h"

#include <algorithm>
#include <chrono>
#include <cmath>

namespace GMAT {
namespace {

using std::chrono::days;
using std::chrono::sys_days;

constexpr double SECONDS_A_DAY = 86400.0;
constexpr double MICROSECONDS_A_DAY = 86400e6;
constexpr double UNIX_EPOCH = 40587.0;
constexpr sys_days EPOCH = std::chrono::year(1858) / 11 / 17;

}  // namespace

double Now()
{
    const OS::ClockC& clock = OS::ClockC::Get();
    const long long utc = clock.GetUtc();
    // The clock counts microseconds but the offset is in seconds, hence the factor on the offset
    // alone.
    return UNIX_EPOCH + (static_cast<double>(utc) + clock.GetLocalOffset(utc) * 1e6) / MICROSECONDS_A_DAY;
}

void SplitDateTime(double dateTime, long& year, long& month, long& day, long& hour, long& minute, double& second)
{
    year = month = day = hour = minute = 0;
    second = 0.0;
    // Negated so that NaN, which fails both comparisons, also leaves here with all fields zero.
    if (!(dateTime >= MinOleDateTimeAsMjd() && dateTime <= MaxOleDateTimeAsMjd())) {
        return;
    }
    // Rounded as a whole before it is cut: 12:34:56 has no 55.99 seconds.
    double date = std::floor(dateTime);
    auto time = std::llround((dateTime - date) * MICROSECONDS_A_DAY);
    // Less than half a microsecond before midnight the time rounds to a full day; it becomes 0:00
    // of the next date instead of hour 24.
    if (time >= static_cast<long long>(MICROSECONDS_A_DAY)) {
        time = 0;
        date += 1.0;
    }
    const std::chrono::year_month_day calendar(EPOCH + days(static_cast<long>(date)));
    year = int(calendar.year());
    month = unsigned(calendar.month());
    day = unsigned(calendar.day());
    hour = time / 3'600'000'000;
    minute = time / 60'000'000 % 60;
    second = static_cast<double>(time % 60'000'000) / 1e6;
}

double ComposeDateTime(long year, long month, long day, long hour, long minute, double second)
{
    constexpr double lastSecond = 59.999999;
    const auto calendarMonth = std::chrono::year(static_cast<int>(std::clamp(year, 100L, 9999L))) /
                               static_cast<unsigned>(std::clamp(month, 1L, 12L));
    // Year and month must be clamped before this: day 31 of February becomes 28 in 2023 and 29 in
    // 2024.
    const auto last = static_cast<long>(unsigned((calendarMonth / std::chrono::last).day()));
    const sys_days date = calendarMonth / static_cast<unsigned>(std::clamp(day, 1L, last));

    const double seconds = std::isnan(second) ? 0.0 : std::clamp(second, 0.0, lastSecond);
    const double time =
        static_cast<double>(std::clamp(hour, 0L, 23L) * 3600 + std::clamp(minute, 0L, 59L) * 60) + seconds;
    return static_cast<double>((date - EPOCH).count()) + time / SECONDS_A_DAY;
}

double JoinDateTime(double date, double time)
{
    // With floor a negative time still gives a part of the day from 0 up: -0.25 counts as 0.75.
    return std::floor(date) + (time - std::floor(time));
}

void DateTimeDifference(double later, double earlier, long& days, long& hours, long& minutes, long& seconds)
{
    // Ten seconds must not count as nine because of the last bit.
    const auto total = std::llround((later - earlier) * SECONDS_A_DAY * 1e5) / 100000;
    // Division cuts towards zero and remainders keep the sign, so -1.5 days gives -1 day and -12
    // hours.
    days = total / 86400;
    hours = total / 3600 % 24;
    minutes = total / 60 % 60;
    seconds = total % 60;
}

double DateTimeFromTimeT(long long seconds)
{
    return UNIX_EPOCH +
           static_cast<double>(seconds + OS::ClockC::Get().GetLocalOffset(seconds * 1'000'000)) / SECONDS_A_DAY;
}

}  // namespace GMAT
