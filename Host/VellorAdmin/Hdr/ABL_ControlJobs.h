#pragma once

#include "ABL_AppSystemInfo.h"
#include "API_Export.h"
#include "OBS_Observer.h"

namespace ABL {

/// A job comes with the control job that was last chosen for it, wherever it is opened. Points are called 1, 2, 3 in
/// all of them: with the control job of another one, a station would come out there, and nothing tells.
class VELLOR_EXPORT ControlJobsC {
public:
    /// Sees to it from now on, and for the job that is open.
    ControlJobsC();

    /// The job itself when none was chosen.
    static AppSystemInfoC::JobIdT FindFor(const AppSystemInfoC::JobIdT& job);

private:
    OBS::ObserverC m_jobObserver;
};

}  // namespace ABL
