#pragma once

#include "API_Export.h"
#include "ODM_DbInstrument.h"
#include "ODM_DbOPTCalibration.h"
#include "ODM_DbOPTCorrection.h"
#include "ODM_DbOPTInstrumentSetup.h"
#include "ODM_DbTechnicalPoint.h"

#include <vector>

namespace TPI {
class CalibrationC;
class InstrumentInfoC;
}  // namespace TPI

namespace TBL {

/// A new record of where the total station stands. What was measured under its id may be something else, such as a lamp
/// of that number: then the station keeps a code of its own.
VELLOR_EXPORT ODM::DbTechnicalPointRefC CreateStation(ODM::DbDatabaseC* job, const StringC& id, SDI::PositionC position,
                                                      const ODM::DbApplicationC& application = {});

/// Instrument, calibration, correction and setup to which new measurements in a job refer. What the job lacks is first
/// written from the instrument.
class VELLOR_EXPORT OptJobContextC {
public:
    static OptJobContextC* Get(ODM::DbDatabaseC* job);

    /// Write a record when the data are new.
    void SetInstrument(const TPI::InstrumentInfoC& instrument);
    void SetCalibration(const TPI::CalibrationC& calibration);
    /// Follows the transaction: after a rollback the old one is current again.
    void SetSetup(const ODM::DbOPTInstrumentSetupRefC& setup);

    ODM::DbInstrumentRefC GetInstrument();
    ODM::DbOPTCalibrationRefC GetCalibration();
    /// The job's newest.
    ODM::DbOPTCorrectionRefC GetCorrection();
    ODM::DbOPTInstrumentSetupRefC GetSetup();

private:
    explicit OptJobContextC(ODM::DbDatabaseC* job) : m_pJob(job) {}

    ODM::DbDatabaseC* m_pJob;
    ODM::DbInstrumentRefC m_instrument;
    ODM::DbOPTCalibrationRefC m_calibration;
    std::vector<ODM::DbOPTInstrumentSetupRefC> m_setups;  ///< the current one last
};

}  // namespace TBL
