/*
 * Looks up the application's own texts by token. Text joins the token with the application's
 * number, so callers name only the text they want.
 */
#pragma once

#include "API_String.h"

namespace HRN {

// Besides the texts, the LandXML export reads the application's version under this number.
inline constexpr int APPLICATION_ID = 16007;

/// The application's own texts, as far as more than a label depends on them.
enum TextT {
    // These values are the tokens handed to StringC, so each is spelled out and gaps may stay.
    // Renumbering one would fetch a different text.
    TX_UnfinishedStation = 19,
    TX_BothSightsMissing = 20,
    TX_ClearBacksight = 21,
    TX_ReflectorHeightMissing = 22,
    TX_Open = 38,
    TX_Closed = 39,
    TX_Adjusted = 40,
    TX_NoHeight = 60,
    TX_OtherPosition = 61,
    TX_OtherHeight = 62,
    TX_ForesightTitle = 63,
    TX_Ended = 64,
    TX_Foresight = 66,
    TX_IntermediateSight = 67,
    TX_NoStationId = 68,
    TX_OneFaceOnly = 69,
    TX_BacksightMissing = 70,
    TX_Intermediate = 71,
    TX_IntermediateTitle = 73,
    TX_ForesightMissing = 81,
    TX_MeasureForesight = 85,
    TX_FacesDiffer = 100,
    TX_StoreStation = 102,
    TX_ClearForesight = 116,
    TX_ClearIntermediate = 117,
    TX_AnotherIntermediate = 118,
    TX_WhatWithLine = 119,
    TX_GoOn = 120,
    TX_StillTurning = 121,
    TX_LeaveUnstored = 122,
    TX_BacksightTitle = 123,
    TX_JobGone = 124,
    TX_ElevationOf = 125,
    TX_ClosingErrorOf = 126,
    TX_AxisAbovePoint = 127,  ///< what exports call "Height difference"
};

inline StringC Text(int token)
{
    return StringC(APPLICATION_ID, token);
}

}  // namespace HRN
