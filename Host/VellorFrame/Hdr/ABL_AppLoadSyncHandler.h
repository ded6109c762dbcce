#pragma once

#include "API_Export.h"

namespace ABL {

class VELLOR_EXPORT AppLoadSyncHandlerC {
public:
    /// False while this application is being started or runs.
    bool MayLoad(int applicationId) const;
};

}  // namespace ABL
