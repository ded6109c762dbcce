#pragma once

#include "API_String.h"

namespace STO {

/// Tables of texts and pictures that belong to the stakeout screen.
constexpr int RESOURCES = 1002;

enum TokenT {
    T_STK_TITLE = 1,
    M_STK_NO_TARGET = 2,
    M_STK_NO_POSITION = 3,
    M_STK_PLAN_LIMIT = 4,
    M_STK_HEIGHT_LIMIT = 5,
    M_STK_STORED = 6,
    K_STK_NEXT = 8,
    L_STK_WAITING = 9,
    L_STK_NO_POINT = 10,
    L_STK_AHEAD_WALKING = 11,
    L_STK_AHEAD_NORTH = 12,
    L_STK_AHEAD_INSTRUMENT = 13,
    L_STK_AHEAD_REFERENCE = 14,
    L_STK_AHEAD_LAST = 21,
    M_STK_NO_PLAN = 22,
    L_STK_AHEAD_LINE = 23,
    K_STK_NEAREST = 24,
    K_STK_STORE_MEAN = 25,
    L_STK_UP = 26,
    L_STK_DOWN = 27,
    L_STK_FROM_INSTRUMENT = 28,
    L_STK_FURTHER = 29,
    L_STK_NEARER = 30,
    L_STK_LEFT = 31,
    L_STK_RIGHT = 32,
    K_STK_GUIDE = 33,
    K_STK_STOP = 34,
    L_STK_AIM_AND_GUIDE = 35,
    L_STK_AIM = 36,
    M_STK_STORED_HERE = 37,
    M_STK_NONE_BEHIND = 38,
};

inline StringC GetText(TokenT token)
{
    return StringC(RESOURCES, token);
}

}  // namespace STO
