/*
 * Numbers the texts of the road application, which are looked up by APP_ID together with one of
 * these tokens.
 */
#pragma once

namespace RDT {

// The exported start function carries the same number in its name.
constexpr int APP_ID = 16997;

/// Texts/16997.txt.
enum TokenT {
    T_RDT_NAME = 0,
    L_RDT_LINE = 1,
    // Each menu label is followed by its description, as the menu takes the label's token plus
    // one. A new item needs two adjacent numbers.
    L_RDT_LINE_DESC = 2,
    L_RDT_SLOPE = 3,
    L_RDT_SLOPE_DESC = 4,
    L_RDT_LAYER = 5,
    L_RDT_LAYER_DESC = 6,
    L_RDT_CHECK = 7,
    L_RDT_CHECK_DESC = 8,
    L_RDT_DATA = 9,
    L_RDT_DATA_DESC = 10,
    L_RDT_JOBS = 11,
    L_RDT_JOBS_DESC = 12,
    L_RDT_CHECK_LINE = 13,
    L_RDT_CHECK_LINE_DESC = 14,
    P_RDT_TASK = 20,
    V_RDT_NEW_TASK = 21,
    P_RDT_NAME = 22,
    P_RDT_LAYER = 23,
    P_RDT_LINE = 24,
    P_RDT_HINGE = 25,
    P_RDT_SECOND_LINE = 26,
    V_RDT_NONE = 27,
    P_RDT_SLOPE = 28,
    P_RDT_SHIFT_RIGHT = 29,
    P_RDT_SHIFT_UP = 30,
    P_RDT_TERRAIN = 31,
    V_RDT_DESIGN = 32,
    P_RDT_SECOND_TERRAIN = 33,
    K_RDT_TURN = 34,
    L_RDT_SCALE_FACTOR = 35,
    L_RDT_ROAD_JOB = 36,
    M_RDT_NO_ROAD = 40,
    M_RDT_DELETE = 41,
    M_RDT_NAME_MISSING = 42,
    M_RDT_NO_POSITION = 43,
    M_RDT_NOT_AT_POINT = 44,
    M_RDT_NO_POINT = 45,
    M_RDT_JOB_UNFIT = 46,
    M_RDT_LINE_MISSING = 47,
    M_RDT_SLOPE_MISSING = 48,
    M_RDT_NAME_TAKEN = 49,
    M_RDT_TERRAIN_MISSING = 50,
};

}  // namespace RDT
