/*
 * Turns a GPS week and time of week into calendar text, and cuts the time of day out of such a
 * text.
 */
#include "PLS_EventTime.h"

#include <chrono>

namespace PLS {

StringC FormatEventTime(int week, unsigned ms, unsigned ns, int leapSeconds)
{
    using namespace std::chrono;
    constexpr sys_days start = year(1980) / January / 6;
    // Counts whole seconds; the milliseconds return below as ms % 1000. Week 2011, 389122845 ms
    // and 18 leap seconds give 2018:07:26:12:05:04.845.
    const sys_seconds time = start + weeks(week) + seconds(ms / 1000) - seconds(leapSeconds);
    const sys_days day = floor<days>(time);
    const year_month_day date(day);
    const hh_mm_ss clock(time - day);
    StringC text;
    text.Format(L"%d:%02d:%02d:%02d:%02d:%02d.%03u%06u", static_cast<int>(date.year()),
                static_cast<int>(static_cast<unsigned>(date.month())),
                static_cast<int>(static_cast<unsigned>(date.day())), static_cast<int>(clock.hours().count()),
                static_cast<int>(clock.minutes().count()), static_cast<int>(clock.seconds().count()), ms % 1000, ns);
    return text;
}

StringC GetTimeOfDay(const StringC& eventTime)
{
    // Ten characters of date and the colon behind them.
    constexpr int dateLength = 11;
    return eventTime.GetLength() > dateLength ? eventTime.Mid(dateLength) : StringC();
}

}  // namespace PLS
