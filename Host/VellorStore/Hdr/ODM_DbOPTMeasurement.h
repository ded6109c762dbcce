/*
 * Joins a technical point to its raw measurement and to the circumstances it was taken under.
 * Create takes just the point and the data; application, setup, calibration and correction are
 * linked afterwards by their setters. The station is not held here but reached through the setup.
 */
#pragma once

#include "API_Export.h"
#include "ODM_DbApplication.h"
#include "ODM_DbExtent.h"
#include "ODM_DbOPTCalibration.h"
#include "ODM_DbOPTCorrection.h"
#include "ODM_DbOPTInstrumentSetup.h"
#include "ODM_DbObject.h"
#include "ODM_DbTechnicalPoint.h"

namespace SDI {
class OPTMeasDataC;
}

namespace ODM {

class DbOPTMeasurementRefC;

/// The total-station measurement behind a technical point.
class VELLOR_EXPORT DbOPTMeasurementC : public DbObjectC {
public:
    using DbObjectC::DbObjectC;

    static DbOPTMeasurementRefC Create(const DbTechnicalPointC& point, const SDI::OPTMeasDataC& data);

    SDI::OPTMeasDataC GetMeasData() const;
    void SetMeasData(const SDI::OPTMeasDataC& data);
    DbApplicationRefC GetApplication() const;
    // References are stored as ids within one job, so the record must come from the same job as
    // the measurement: id 7 of another job would name a different record here.
    void SetApplication(const DbApplicationC& application);
    DbOPTInstrumentSetupRefC GetSetup() const;
    // Also decides what GetStationPoint gives, so it must be set before the station is asked for.
    void SetSetup(const DbOPTInstrumentSetupC& setup);
    DbOPTCalibrationRefC GetCalibration() const;
    void SetCalibration(const DbOPTCalibrationC& calibration);
    DbOPTCorrectionRefC GetCorrection() const;
    void SetCorrection(const DbOPTCorrectionC& correction);

    DbTechnicalPointRefC GetTechnicalPoint() const;
    void SetTechnicalPoint(const DbTechnicalPointC& point);
    /// That of its setup.
    DbTechnicalPointRefC GetStationPoint() const;
};

class VELLOR_EXPORT DbOPTMeasurementRefC : public DbRefT<DbOPTMeasurementC> {
public:
    using DbRefT::DbRefT;
};

class VELLOR_EXPORT DbOPTMeasurementIteratorC : public DbIteratorT<DbOPTMeasurementRefC> {
public:
    using DbIteratorT::DbIteratorT;
};

class VELLOR_EXPORT DbOPTMeasurementExtentC
    : public DbExtentT<DbOPTMeasurementRefC, DbOPTMeasurementIteratorC, DK_Measurement> {
public:
    using DbExtentT::DbExtentT;
};

}  // namespace ODM
