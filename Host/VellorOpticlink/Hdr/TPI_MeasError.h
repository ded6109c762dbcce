/*
 * Numbers the reasons for a failed measurement and declares two lookups that turn such a number
 * into a name or a broader kind. The lookups take a plain unsigned, so a number outside the
 * enumeration can reach them, too.
 */
#pragma once

#include "API_Export.h"

namespace TPI {

/// Why a measurement failed.
enum MeasErrorT {
    // Only this value is written out and the others count up from it: ME_EDMBoomerang is 5,
    // ME_LockingIn 31. A value inserted in between shifts all those after it.
    ME_Unknown = 0,
    ME_Void,
    ME_AbortedOrOccupied,
    ME_EDMGeneral,
    ME_EDMDistRangeExceeded,
    ME_EDMBoomerang,
    ME_EDMMeasTimeExceeded,
    ME_EDMSignalTooWeak,
    ME_EDMMultiTarget,
    ME_EDMFluctuation,
    ME_EDMDistOutOfTol,
    ME_EDMNoiseTooStrong,
    ME_EDMRatioSignalNoise,
    ME_EDMSignalTooStrong,
    ME_AngleGeneral,
    ME_InclineOutOfRange,
    ME_InclineMeasFail,
    ME_ATRGeneral,
    ME_ATRNoPrismFoundSmallRange,
    ME_ATRNoPrismFoundWideRange,
    ME_ATRAccuracyExceeded,
    ME_LossOfLock,
    ME_LockedInAfterLossOfLock,
    ME_MOTPositGeneral,
    ME_MOTPositNotAchieved,
    ME_MOTDetendReached,
    ME_ATRBackgroundTooBright,
    ME_MOTSideCoverError,
    ME_EDMNoPreciseMeasPossible,
    ME_EDMDistNotAllowed,
    ME_EDMDistanceTooShort,
    ME_LockingIn,
};

enum MeasErrorKindT { MK_Other = 0, MK_User = 1, MK_Distance = 2, MK_Angle = 3, MK_Motor = 4, MK_Recognition = 5 };

/// As the office program knows it: "EDMBoomerang".
VELLOR_EXPORT const char* GetMeasErrorName(unsigned code);
VELLOR_EXPORT MeasErrorKindT GetMeasErrorKind(unsigned code);

}  // namespace TPI
