#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "ODM_DbExtent.h"
#include "ODM_DbSystemPart.h"

namespace ODM {

class DbEllipsoidRefC;

class VELLOR_EXPORT DbEllipsoidC : public DbSystemPartC {
public:
    using DbSystemPartC::DbSystemPartC;

    static DbEllipsoidRefC Find(DbDatabaseC* job, const StringC& name);
    static DbEllipsoidRefC Create(DbDatabaseC* job, const StringC& name);

    double GetSemiMajorAxis() const { return GetRealValue(".SemiMajorAxis"); }
    void SetSemiMajorAxis(double metres) { SetValue(".SemiMajorAxis", metres); }
    /// A fraction, not its inverse.
    double GetFlattening() const { return GetRealValue(".Flattening"); }
    void SetFlattening(double flattening) { SetValue(".Flattening", flattening); }
};

class VELLOR_EXPORT DbEllipsoidRefC : public DbRefT<DbEllipsoidC> {
public:
    using DbRefT::DbRefT;
};

class VELLOR_EXPORT DbEllipsoidIteratorC : public DbIteratorT<DbEllipsoidRefC> {
public:
    using DbIteratorT::DbIteratorT;
};

class VELLOR_EXPORT DbEllipsoidExtentC : public DbExtentT<DbEllipsoidRefC, DbEllipsoidIteratorC, DK_Ellipsoid> {
public:
    using DbExtentT::DbExtentT;
};

}  // namespace ODM
