/*
 * Numbers the texts of the application and fetches them: Text hands the application id and a
 * number to StringC, which looks up the wording.
 */
#pragma once

#include "FDC_ConfigModel.h"

namespace FDC {

/// The application's own texts; Texts/15040.txt has their wording.
enum TextT : int {
    // The numbers are the link to the wording, so a text keeps its number for good. New ones go to
    // the end instead of between others; 15, 24 and 38 are not in use here.
    T_FDC_NAME = 0,
    TT_FDC_PAGE = 1,
    P_FDC_AUTOSTART = 2,
    P_FDC_CONDITION = 3,
    P_FDC_AT_LEAST = 4,
    T_FDC_SETTINGS = 5,
    TT_FDC_STREAM_CONF_TOK = 6,
    TT_FDC_STREAM_INTERF_TOK = 7,
    P_FDC_RECORDS_SENT = 8,
    P_FDC_LAST_RECORD = 9,
    V_FDC_REPLY_A = 10,
    V_FDC_REMOTE_BY_NAME = 11,
    V_FDC_NORTH_EAST_STAMP = 12,
    V_FDC_EAST_NORTH_STAMP = 13,
    V_FDC_TCP = 14,
    V_FDC_KVTOUTPUT_DEVICE_TOK = 16,
    V_FDC_SERIAL = 17,
    P_FDC_SERIAL_PORT = 18,
    V_FDC_REPLY_B = 19,
    K_FDC_COMPARE = 20,
    V_FDC_UDP = 21,
    T_FDC_COMPARING = 22,
    P_FDC_COMPARISONS = 23,
    M_FDC_COMPARED = 25,
    M_FDC_COMPARED_WITH_DELAY = 26,
    V_FDC_NORTH_EAST_ALL = 27,
    V_FDC_EAST_NORTH_ALL = 28,
    M_FDC_NO_CLOCK = 29,
    V_FDC_EACH_MEASUREMENT = 30,
    V_FDC_REMOTE_BY_KIND = 31,
    P_FDC_REMOTE = 32,
    M_FDC_INSTRUMENT_CHANGED = 33,
    P_FDC_FOLLOW_DRIFT = 34,
    V_FDC_FILE = 35,
    P_FDC_IP_ADDRESS = 36,
    T_FDC_FILES = 37,
    P_FDC_EXISTING_FILE = 39,
    M_FDC_ENDING_ADDED = 40,
    V_FDC_STANDING_STILL = 41,
    M_FDC_STOPPED_WITHOUT_PLACE = 42,
    M_FDC_NO_RECEIVER = 43,
    K_FDC_SEND = 44,
    K_FDC_STOP = 45,
    M_FDC_NO_DISTANCES = 46,
    M_FDC_NO_FILE = 47,
    M_FDC_WRONG_PORT = 48,
    M_FDC_NO_POSITION = 49,
    M_FDC_NO_TARGET = 50,
    M_FDC_NOT_OPEN = 51,
    M_FDC_NOT_COMPARED = 52,
    L_FDC_OWN_UNITS = 53,
    L_FDC_ONLY_HERE = 54,
};

// Taking a TextT instead of an int keeps plain numbers out, since they do not convert to it
// without a cast.
inline StringC Text(TextT text)
{
    return StringC(AT_Feedcast, text);
}

}  // namespace FDC
