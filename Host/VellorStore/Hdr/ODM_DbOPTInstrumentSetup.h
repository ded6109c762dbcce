/*
 * Records a station setup: the station point, the instrument and the setup data, with optional
 * links to a backsight and a further station. Create takes the first three and stamps the time;
 * the other links have setters of their own. Measurements then refer to the setup and find their
 * station through it.
 */
#pragma once

#include "API_Export.h"
#include "ODM_DbExtent.h"
#include "ODM_DbInstrument.h"
#include "ODM_DbObject.h"
#include "ODM_DbTechnicalPoint.h"

namespace SDI {
class OPTSetupDataC;
}

namespace ODM {

// Declared ahead because Create returns it, while its definition derives from the record class and
// must follow it.
class DbOPTInstrumentSetupRefC;

/// A station setup.
class VELLOR_EXPORT DbOPTInstrumentSetupC : public DbObjectC {
public:
    using DbObjectC::DbObjectC;

    /// Time now.
    static DbOPTInstrumentSetupRefC Create(const DbTechnicalPointC& station, const SDI::OPTSetupDataC& data,
                                           const DbInstrumentC& instrument);

    SDI::OPTSetupDataC GetSetupData() const;
    void SetSetupData(const SDI::OPTSetupDataC& data);
    DbTechnicalPointRefC GetStationPoint() const;
    void SetStationPoint(const DbTechnicalPointC& point);
    // The result can be null, and operator-> of DbRefT does not check for that; ask IsNull or Ptr
    // first.
    DbTechnicalPointRefC GetBacksightPoint() const;
    void SetBacksightPoint(const DbTechnicalPointC& point);
    DbTechnicalPointRefC GetFurtherStation() const;
    void SetFurtherStation(const DbTechnicalPointC& point);
    DbInstrumentRefC GetInstrument() const;
    void SetInstrument(const DbInstrumentC& instrument);
    double GetTime() const { return GetRealValue(".Time"); }
    // Needed after Create when the setup belongs to an earlier moment.
    void SetTime(double time) { SetValue(".Time", time); }
};

class VELLOR_EXPORT DbOPTInstrumentSetupRefC : public DbRefT<DbOPTInstrumentSetupC> {
public:
    using DbRefT::DbRefT;
};

class VELLOR_EXPORT DbOPTInstrumentSetupIteratorC : public DbIteratorT<DbOPTInstrumentSetupRefC> {
public:
    using DbIteratorT::DbIteratorT;
};

class VELLOR_EXPORT DbOPTInstrumentSetupExtentC
    : public DbExtentT<DbOPTInstrumentSetupRefC, DbOPTInstrumentSetupIteratorC, DK_Setup> {
public:
    using DbExtentT::DbExtentT;
};

}  // namespace ODM
