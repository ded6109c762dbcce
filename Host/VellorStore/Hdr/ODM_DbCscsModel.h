#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "ODM_DbExtent.h"
#include "ODM_DbSystemPart.h"

namespace ODM {

class DbCscsModelRefC;

/// Corrections from one coordinate system to another.
class VELLOR_EXPORT DbCscsModelC : public DbSystemPartC {
public:
    using DbSystemPartC::DbSystemPartC;

    static DbCscsModelRefC Find(DbDatabaseC* job, const StringC& name);
    static DbCscsModelRefC Create(DbDatabaseC* job, const StringC& name);

    StringC GetFileName() const { return GetTextValue(".FileName"); }
    void SetFileName(const StringC& fileName) { SetValue(".FileName", fileName); }
    /// 1 Cartesian, 2 geodetic, 3 grid, 4 ellipsoidal.
    int GetType() const { return GetIntegerValue(".Type"); }
    void SetType(int type) { SetValue(".Type", type); }
};

class VELLOR_EXPORT DbCscsModelRefC : public DbRefT<DbCscsModelC> {
public:
    using DbRefT::DbRefT;
};

class VELLOR_EXPORT DbCscsModelIteratorC : public DbIteratorT<DbCscsModelRefC> {
public:
    using DbIteratorT::DbIteratorT;
};

class VELLOR_EXPORT DbCscsModelExtentC : public DbExtentT<DbCscsModelRefC, DbCscsModelIteratorC, DK_CscsModel> {
public:
    using DbExtentT::DbExtentT;
};

}  // namespace ODM
