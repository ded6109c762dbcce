#pragma once

#include "ABL_AppSystemInfo.h"
#include "API_Export.h"
#include "OBS_Observer.h"

namespace ABL {

/// A job comes with the control job that was last chosen for it, wherever it is opened, and with its road, its tunnel
/// and its terrain. Points are called 1, 2, 3 in all of them, and two designs of one road have the same chainages: with
/// those of another job, a station or a peg would come out there, and nothing tells.
class VELLOR_EXPORT ControlJobsC {
public:
    /// Sees to it from now on, and for the job that is open.
    ControlJobsC();

    /// When none was chosen, the job itself as control job, and the design in use.
    static AppSystemInfoC::JobIdT FindFor(const AppSystemInfoC::JobIdT& job, AppSystemInfoC::JobModeT mode);
    /// For a new job: what was chosen for a former one of this name isn't its own.
    static void Forget(const AppSystemInfoC::JobIdT& job);

private:
    OBS::ObserverC m_jobObserver;
    OBS::ObserverC m_cardObserver;
};

}  // namespace ABL
