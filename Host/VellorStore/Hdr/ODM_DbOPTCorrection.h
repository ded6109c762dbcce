/*
 * Keeps a set of distance corrections with its time, as a record that measurements refer to.
 * Create takes the job directly, since no other record is passed that could supply it.
 */
#pragma once

#include "API_Export.h"
#include "ODM_DbExtent.h"
#include "ODM_DbObject.h"

namespace SDI {
class OPTCorrectionC;
}

namespace ODM {

class DbOPTCorrectionRefC;

/// Distance corrections as they were set on the instrument.
class VELLOR_EXPORT DbOPTCorrectionC : public DbObjectC {
public:
    using DbObjectC::DbObjectC;

    /// Time now.
    static DbOPTCorrectionRefC Create(DbDatabaseC* job, const SDI::OPTCorrectionC& data);

    SDI::OPTCorrectionC GetCorrection() const;
    // Leaves the time alone; call SetTime as well if the new values belong to another moment.
    void SetCorrection(const SDI::OPTCorrectionC& data);
    // Undefined if no time was ever written, so check before calculating with it.
    double GetTime() const { return GetRealValue(".Time"); }
    void SetTime(double time) { SetValue(".Time", time); }
};

class VELLOR_EXPORT DbOPTCorrectionRefC : public DbRefT<DbOPTCorrectionC> {
public:
    using DbRefT::DbRefT;
};

class VELLOR_EXPORT DbOPTCorrectionIteratorC : public DbIteratorT<DbOPTCorrectionRefC> {
public:
    using DbIteratorT::DbIteratorT;
};

class VELLOR_EXPORT DbOPTCorrectionExtentC
    : public DbExtentT<DbOPTCorrectionRefC, DbOPTCorrectionIteratorC, DK_Correction> {
public:
    using DbExtentT::DbExtentT;
};

}  // namespace ODM
