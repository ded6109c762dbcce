#pragma once

namespace PLS {

/// The application's own texts; Texts/16023.txt has their wording.
enum TextT : int {
    T_PLS_EVENTS = 2,
    TT_PLS_SURVEY = 3,
    T_PLS_EVENT = 4,
    P_PLS_EVENT_NUMBER = 5,
    I_PLS_EVENT_NOT_STORED = 8,
    I_PLS_NEXT_SCREEN = 9,
    I_PLS_WITHOUT_CODE = 10,
    P_PLS_POSITION = 11,
    P_PLS_EVENT_TIME = 12,
};

}  // namespace PLS
