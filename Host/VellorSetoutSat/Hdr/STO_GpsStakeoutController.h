#pragma once

#include "API_Export.h"
#include "GBL_Measurement.h"
#include "STO_StakeoutController.h"

namespace STO::GPS {

class StoGpsConfigModelC;
class StoGpsStakeoutModelC;

/// F1 begins an occupation, and ends and stores it; F3 stores the position of this moment.
class VELLOR_EXPORT GpsStakeoutControllerC : public StakeoutControllerC, public GBL::MeasurementC {
public:
    GpsStakeoutControllerC(GUI::ApplicationC* application, StoGpsConfigModelC* config, StoGpsStakeoutModelC* model,
                           int ownDialog = 0);
    ~GpsStakeoutControllerC() override;

    /// True when the point is in the job.
    virtual bool StorePoint();
    virtual bool StartMeasuring();

    // The mix-in's ways in; they only call the two above.
    bool Store() override;
    bool StartOccupation() override;

    void OnControllerActivated() override;
    void OnControllerClosed(int exitCode) override;
    void OnF1Pressed() override;
    void OnF3Pressed() override;
    void UpdateDisplay(int state) override;

protected:
    void OnTargetShown() override;
};

}  // namespace STO::GPS
