/*
 * Stores map projections as named parts of coordinate systems, found or created by name and
 * exchanged as CVT::ProjectionC values.
 */
#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "ODM_DbExtent.h"
#include "ODM_DbSystemPart.h"

namespace CVT {
class ProjectionC;
}

namespace ODM {

class DbProjectionRefC;

// SetValue is not virtual: the base DbSystemPartC hides the one of DbObjectC, and only calls that
// resolve to the hiding one can reach the job's observers.
class VELLOR_EXPORT DbProjectionC : public DbSystemPartC {
public:
    using DbSystemPartC::DbSystemPartC;

    static DbProjectionRefC Find(DbDatabaseC* job, const StringC& name);
    // Names are unique in a kind, so try Find first.
    static DbProjectionRefC Create(DbDatabaseC* job, const StringC& name);

    /// With the record's name.
    CVT::ProjectionC GetProjection() const;
    void SetProjection(const CVT::ProjectionC& projection);
};

class VELLOR_EXPORT DbProjectionRefC : public DbRefT<DbProjectionC> {
public:
    using DbRefT::DbRefT;
};

class VELLOR_EXPORT DbProjectionIteratorC : public DbIteratorT<DbProjectionRefC> {
public:
    using DbIteratorT::DbIteratorT;
};

class VELLOR_EXPORT DbProjectionExtentC : public DbExtentT<DbProjectionRefC, DbProjectionIteratorC, DK_Projection> {
public:
    using DbExtentT::DbExtentT;
};

}  // namespace ODM
