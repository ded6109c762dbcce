#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "ODM_DbExtent.h"
#include "ODM_DbObject.h"

#include <string>

namespace ODM {

class DbInstrumentRefC;

/// An instrument that measured in the job, total station or GNSS receiver; its model is the name.
class VELLOR_EXPORT DbInstrumentC : public DbObjectC {
public:
    using DbObjectC::DbObjectC;

    static DbInstrumentRefC Create(DbDatabaseC* job, const StringC& name);

    std::string GetSerialNumber() const;
    void SetSerialNumber(const std::string& serialNumber);
    std::string GetFamily() const;
    void SetFamily(const std::string& family);
    std::string GetType() const;
    void SetType(const std::string& type);
};

class VELLOR_EXPORT DbInstrumentRefC : public DbRefT<DbInstrumentC> {
public:
    using DbRefT::DbRefT;
};

class VELLOR_EXPORT DbInstrumentIteratorC : public DbIteratorT<DbInstrumentRefC> {
public:
    using DbIteratorT::DbIteratorT;
};

class VELLOR_EXPORT DbInstrumentExtentC : public DbExtentT<DbInstrumentRefC, DbInstrumentIteratorC, DK_Instrument> {
public:
    using DbExtentT::DbExtentT;
};

}  // namespace ODM
