#pragma once

namespace UTLEx {

// Times that screens edit; back to seconds they are rounded.

double SecondsToHours(unsigned seconds);
long HoursToSeconds(double hours);
double SecondsToDays(unsigned seconds);
long DaysToSeconds(double days);

}  // namespace UTLEx
