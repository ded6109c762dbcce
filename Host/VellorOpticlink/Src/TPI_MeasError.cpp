/*
 * Turns the numeric result code of a measurement into a name and into a coarse kind, so that a
 * caller can print it or react by group. Both functions work from the number alone and keep no
 * state. Neither rejects a code: one outside the known range gets the name "Unknown" and the kind
 * MK_Other.
 */
#include "TPI_MeasError.h"

#include <iterator>

namespace TPI {

const char* GetMeasErrorName(unsigned code)
{
    // The position in the table is the code, so entries have to stay in the numeric order of the
    // ME_ values. Code 19, for example, gives "ATRNoPrismFoundWideRange".
    constexpr const char* names[] = {"Unknown",
                                     "Void",
                                     "AbortedOrOccupied",
                                     "EDMGeneral",
                                     "EDMDistRangeExceeded",
                                     "EDMBoomerang",
                                     "EDMMeasTimeExceeded",
                                     "EDMSignalTooWeak",
                                     "EDMMultiTarget",
                                     "EDMFluctuation",
                                     "EDMDistOutOfTol",
                                     "EDMNoiseTooStrong",
                                     "EDMRatioSignalNoise",
                                     "EDMSignalTooStrong",
                                     "AngleGeneral",
                                     "InclineOutOfRange",
                                     "InclineMeasFail",
                                     "ATRGeneral",
                                     "ATRNoPrismFoundSmallRange",
                                     "ATRNoPrismFoundWideRange",
                                     "ATRAccuracyExceeded",
                                     "LossOfLock",
                                     "LockedInAfterLossOfLock",
                                     "MOTPositGeneral",
                                     "MOTPositNotAchieved",
                                     "MOTDetendReached",
                                     "ATRBackgroundTooBright",
                                     "MOTSideCoverError",
                                     "EDMNoPreciseMeasPossible",
                                     "EDMDistNotAllowed",
                                     "EDMDistanceTooShort",
                                     "LockingIn"};
    // The table has 32 entries, so 31 is the last code with a name of its own. The argument is
    // unsigned, so a negative int passed in becomes a large number and falls back to names[0] too.
    return code < std::size(names) ? names[code] : names[0];
}

MeasErrorKindT GetMeasErrorKind(unsigned code)
{
    switch (code) {
        case ME_AbortedOrOccupied:
            return MK_User;
        case ME_AngleGeneral:
        case ME_InclineOutOfRange:
        case ME_InclineMeasFail:
            return MK_Angle;
        case ME_MOTPositGeneral:
        case ME_MOTPositNotAchieved:
        case ME_MOTDetendReached:
        case ME_MOTSideCoverError:
            return MK_Motor;
        case ME_ATRGeneral:
        case ME_ATRNoPrismFoundSmallRange:
        case ME_ATRNoPrismFoundWideRange:
        case ME_ATRAccuracyExceeded:
        case ME_LossOfLock:
        case ME_LockedInAfterLossOfLock:
        case ME_ATRBackgroundTooBright:
        case ME_LockingIn:
            return MK_Recognition;
        default:
            // The distance codes lie in two runs, 3 to 13 and 28 to 30 by their place in the name
            // table. What is in neither run nor a case above, such as 1 or 32, is MK_Other.
            return (code >= ME_EDMGeneral && code <= ME_EDMSignalTooStrong) ||
                           (code >= ME_EDMNoPreciseMeasPossible && code <= ME_EDMDistanceTooShort)
                       ? MK_Distance
                       : MK_Other;
    }
}

}  // namespace TPI
