#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "ODM_DbExtent.h"
#include "ODM_DbObject.h"

#include <string>

namespace ODM {

class DbInstrumentRefC;

/// A total station that measured in the job; its model is the name.
class VELLOR_EXPORT DbInstrumentC : public DbObjectC {
public:
    using DbObjectC::DbObjectC;

    static DbInstrumentRefC Create(DbDatabaseC* job, const StringC& name);

    std::string GetSerialNumber() const { return GetNarrowValue(".SerialNumber"); }
    void SetSerialNumber(const std::string& serialNumber) { SetValue(".SerialNumber", serialNumber.c_str()); }
    std::string GetFamily() const { return GetNarrowValue(".Family"); }
    void SetFamily(const std::string& family) { SetValue(".Family", family.c_str()); }
    std::string GetType() const { return GetNarrowValue(".Type"); }
    void SetType(const std::string& type) { SetValue(".Type", type.c_str()); }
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
