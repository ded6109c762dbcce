#pragma once

#include "API_Export.h"

namespace ABL {

/// A setting of the user's that is on or off, whatever application runs. Off until somebody sets it; kept over
/// restarts.
class VELLOR_EXPORT UserSwitchC {
public:
    /// Their numbers are stored.
    enum SwitchT {
        US_AskForJobs = 1400,  ///< applications begin with the choice of jobs
        US_CodePage = 1411,    ///< measuring screens have a page of code buttons
        US_QuickCodes = 1412,  ///< two digits typed while measuring choose a code
    };

    static bool IsOn(SwitchT id);
    static bool Set(SwitchT id, bool on);  ///< false when it could not be stored
};

}  // namespace ABL
