/*
 * Prepares a map for one job, with or without further ones, lifts earlier limits on its objects
 * and offers two views.
 */
#include "GSV_GeospatialViewCtrlSetupHelper.h"

#include "GSV_GeospatialViewCtrl.h"

namespace GSV {

bool GeospatialViewCtrlSetupHelperC::SetupTemplate4(GeospatialViewCtrlC* gsvCtrl, const ABL::JobHelperRefC& job,
                                                    const JobVecT& further)
{
    if (gsvCtrl == nullptr) {
        return false;
    }
    if (further.empty()) {
        gsvCtrl->SetJob(job);
    } else {
        JobVecT jobs = further;
        // The job comes first, as the JSON state names jobs by their place in the list.
        jobs.insert(jobs.begin(), job.GetDatabase());
        gsvCtrl->SetJobs(jobs);
    }
    gsvCtrl->ShowAllObjects();
    gsvCtrl->OfferViewType(VT_Plan);
    gsvCtrl->OfferViewType(VT_Navigation);
    return true;
}

}  // namespace GSV
