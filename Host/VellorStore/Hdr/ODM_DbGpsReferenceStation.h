#pragma once

#include "API_Export.h"
#include "ODM_DbExtent.h"
#include "ODM_DbObject.h"
#include "ODM_DbTechnicalPoint.h"

namespace ODM {

class DbGpsReferenceStationRefC;

/// Station whose corrections a GNSS receiver used.
class VELLOR_EXPORT DbGpsReferenceStationC : public DbObjectC {
public:
    using DbObjectC::DbObjectC;

    static DbGpsReferenceStationRefC Create(const DbTechnicalPointC& point, float antennaHeight);

    float GetAntennaHeight() const { return GetValue(".AntennaHeight").GetFloatVal(); }
    DbTechnicalPointRefC GetTechnicalPoint() const;
};

class VELLOR_EXPORT DbGpsReferenceStationRefC : public DbRefT<DbGpsReferenceStationC> {
public:
    using DbRefT::DbRefT;
};

class VELLOR_EXPORT DbGpsReferenceStationIteratorC : public DbIteratorT<DbGpsReferenceStationRefC> {
public:
    using DbIteratorT::DbIteratorT;
};

class VELLOR_EXPORT DbGpsReferenceStationExtentC
    : public DbExtentT<DbGpsReferenceStationRefC, DbGpsReferenceStationIteratorC, DK_ReferenceStation> {
public:
    using DbExtentT::DbExtentT;
};

}  // namespace ODM
