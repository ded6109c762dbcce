#pragma once

#include "API_String.h"

namespace QRT {

class QuarrantModelC;

/// Small things that several screens of the link need.
class UtilsC {
public:
    /// False when it is only the place where it usually is.
    static bool GetOfficeProgramPath(StringC& path);
    /// The office program goes out of the way of this one.
    static void ShowFieldApplication(QuarrantModelC& model);
    /// Brings it to the front. False, after telling the user, when it is not there or does not answer.
    static bool ActivateQuarrantApp(QuarrantModelC& model);
    /// A function of the host by its number. False also when the screen that it opened last is still there.
    static bool ExecuteFunction(int id);
    /// Modified Julian date.
    static double GpsTimeToMjd(int week, unsigned milliseconds);
    /// "2025-06-15T15:06:40Z"
    static StringC FormatIsoTime(double dateTime);
};

}  // namespace QRT
