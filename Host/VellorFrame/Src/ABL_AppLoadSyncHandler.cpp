/*
 * Lets an application load unless it is already running or just starting.
 */
#include "ABL_AppLoadSyncHandler.h"

#include "ABL_RunningApplications.h"

namespace ABL {

bool AppLoadSyncHandlerC::MayLoad(int applicationId) const
{
    const RunningApplicationsC& running = RunningApplicationsC::Get();
    return !running.IsRunning(applicationId) && !running.IsStarting(applicationId);
}

}  // namespace ABL
