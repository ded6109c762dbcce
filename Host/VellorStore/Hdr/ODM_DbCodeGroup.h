#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "ODM_DbExtent.h"
#include "ODM_DbObject.h"

namespace ODM {

class DbCodeGroupRefC;

/// Group of codes in the job's code list.
class VELLOR_EXPORT DbCodeGroupC : public DbObjectC {
public:
    using DbObjectC::DbObjectC;

    static DbCodeGroupRefC Find(DbDatabaseC* job, const StringC& name);
    static DbCodeGroupRefC Create(DbDatabaseC* job, const StringC& name);
};

class VELLOR_EXPORT DbCodeGroupRefC : public DbRefT<DbCodeGroupC> {
public:
    using DbRefT::DbRefT;
};

class VELLOR_EXPORT DbCodeGroupIteratorC : public DbIteratorT<DbCodeGroupRefC> {
public:
    using DbIteratorT::DbIteratorT;
};

class VELLOR_EXPORT DbCodeGroupExtentC : public DbExtentT<DbCodeGroupRefC, DbCodeGroupIteratorC, DK_CodeGroup> {
public:
    using DbExtentT::DbExtentT;
};

}  // namespace ODM
