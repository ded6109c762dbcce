#pragma once

#include "ABL_JobHelperRef.h"
#include "API_Export.h"
#include "GSV_ObjectKey.h"

namespace GSV {

class GeospatialViewCtrlC;

class VELLOR_EXPORT GeospatialViewCtrlSetupHelperC {
public:
    /// Draws the job and the further ones with all their objects, and offers plan and navigation view. False only
    /// without a control.
    static bool SetupTemplate4(GeospatialViewCtrlC* gsvCtrl, const ABL::JobHelperRefC& job,
                               const JobVecT& further = JobVecT());
};

}  // namespace GSV
