/*
 * Keeps an instrument's calibration as a separate record, which measurements refer to through
 * DbOPTMeasurementC::SetCalibration.
 */
#pragma once

#include "API_Export.h"
#include "ODM_DbExtent.h"
#include "ODM_DbInstrument.h"
#include "ODM_DbObject.h"

namespace SDI {
// Enough for the signatures below; a caller of GetCalibration, which returns by value, needs the
// full definition.
class OPTCalibrationC;
}

namespace ODM {

class DbOPTCalibrationRefC;

/// Errors of an instrument as they were when it measured.
class VELLOR_EXPORT DbOPTCalibrationC : public DbObjectC {
public:
    using DbObjectC::DbObjectC;

    static DbOPTCalibrationRefC Create(const DbInstrumentC& instrument, const SDI::OPTCalibrationC& data);

    SDI::OPTCalibrationC GetCalibration() const;
    // Changes the record in place, so measurements that already refer to it see the new values; a
    // later state of the instrument needs its own Create.
    void SetCalibration(const SDI::OPTCalibrationC& data);
    DbInstrumentRefC GetInstrument() const;
    void SetInstrument(const DbInstrumentC& instrument);
};

class VELLOR_EXPORT DbOPTCalibrationRefC : public DbRefT<DbOPTCalibrationC> {
public:
    using DbRefT::DbRefT;
};

class VELLOR_EXPORT DbOPTCalibrationIteratorC : public DbIteratorT<DbOPTCalibrationRefC> {
public:
    using DbIteratorT::DbIteratorT;
};

class VELLOR_EXPORT DbOPTCalibrationExtentC
    : public DbExtentT<DbOPTCalibrationRefC, DbOPTCalibrationIteratorC, DK_Calibration> {
public:
    using DbExtentT::DbExtentT;
};

}  // namespace ODM
