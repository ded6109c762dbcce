#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "ODM_DbExtent.h"
#include "ODM_DbSystemPart.h"

namespace ODM {

class DbGeoidModelRefC;

class VELLOR_EXPORT DbGeoidModelC : public DbSystemPartC {
public:
    using DbSystemPartC::DbSystemPartC;

    static DbGeoidModelRefC Find(DbDatabaseC* job, const StringC& name);
    static DbGeoidModelRefC Create(DbDatabaseC* job, const StringC& name);

    StringC GetFileName() const { return GetTextValue(".FileName"); }
    void SetFileName(const StringC& fileName) { SetValue(".FileName", fileName); }
    /// 2: a file that can be taken over.
    int GetType() const { return GetIntegerValue(".Type"); }
    void SetType(int type) { SetValue(".Type", type); }
    /// As in SDI::CrsC.
    int GetDatumKind() const { return GetIntegerValue(".DatumKind"); }
    void SetDatumKind(int datumKind) { SetValue(".DatumKind", datumKind); }
    int GetSystemKind() const { return GetIntegerValue(".SystemKind"); }
    void SetSystemKind(int systemKind) { SetValue(".SystemKind", systemKind); }
};

class VELLOR_EXPORT DbGeoidModelRefC : public DbRefT<DbGeoidModelC> {
public:
    using DbRefT::DbRefT;
};

class VELLOR_EXPORT DbGeoidModelIteratorC : public DbIteratorT<DbGeoidModelRefC> {
public:
    using DbIteratorT::DbIteratorT;
};

class VELLOR_EXPORT DbGeoidModelExtentC : public DbExtentT<DbGeoidModelRefC, DbGeoidModelIteratorC, DK_GeoidModel> {
public:
    using DbExtentT::DbExtentT;
};

}  // namespace ODM
