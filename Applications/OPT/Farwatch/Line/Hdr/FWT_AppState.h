#pragma once

namespace FWT {

/// What the application is doing; the office knows these numbers.
enum AppStateT {
    AS_Undefined = 0,
    AS_MainMenu = 1,
    AS_Remote = 2,
    AS_Farwatch = 3,  ///< the office measures a set
    AS_RemoteResection = 4,
    AS_MonitoringSets = 5,
    AS_MonitoringSurvey = 6,
    AS_ResectionSets = 7,
    AS_ResectionSurvey = 8,
};

}  // namespace FWT
