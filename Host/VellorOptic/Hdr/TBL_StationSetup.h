#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "ODM_DbPointResult.h"
#include "ODM_DbTechnicalPoint.h"
#include "SDI_OPTMeasData.h"

namespace ODM {
class DbTransformationSetC;
}

namespace TBL {

/// Sets a station from a known position and one direction.
class VELLOR_EXPORT StationSetupC {
public:
    void SetMode(int mode) { m_iMode = mode; }
    void SetBacksightId(const StringC& id) { m_strBacksightId = id; }
    void SetBacksight(const SDI::OPTMeasDataC& measurement) { m_backsight = measurement; }
    void SetAzimuth(double bearing) { m_dAzimuth = bearing; }
    void SetStation(const ODM::DbTechnicalPointRefC& station) { m_station = station; }
    void SetStation(const ODM::DbPointResultRefC& station);
    void SetInstrumentHeight(float height) { m_fInstrumentHeight = height; }

    /// Writes the setup record, makes it the job's current one and puts it in force: at the backsight's Hz the
    /// instrument now reads the bearing. False = nothing changed.
    bool Set();
    /// Tells the user why.
    void ShowFailure();

private:
    int m_iMode = 1;
    StringC m_strBacksightId;
    SDI::OPTMeasDataC m_backsight;
    double m_dAzimuth = 0.0;
    ODM::DbTechnicalPointRefC m_station;
    float m_fInstrumentHeight = 0.0F;
    StringC m_strFailure;
};

/// Asks before measuring without a station, once for each job with one that was set up in another job, and once whether
/// the instrument still stands where it did before a levelling or a setup that was cut off. True: measure.
VELLOR_EXPORT bool ConfirmStation();
/// The scale belongs to the job's grid: asks while another one is in force than the job has. Without an answer nothing
/// changes.
VELLOR_EXPORT void ConfirmScale();
/// From now on the job has this coordinate system. What the receiver has measured follows it, and so does its mean;
/// station and scale are those of the grid from before, and go. False when nothing was stored.
VELLOR_EXPORT bool UseCoordinateSystem(ODM::DbDatabaseC* job, const ODM::DbTransformationSetC& system);

namespace STP {

class VELLOR_EXPORT SetupHelperC {
public:
    /// Remembers the survey configuration and switches to the one for station setups; a second call remembers nothing
    /// new.
    static bool ActivateSetupMeasConfig();
    /// Puts it back, if there is one.
    static void ActivateSurveyConfig();
};

}  // namespace STP
}  // namespace TBL
