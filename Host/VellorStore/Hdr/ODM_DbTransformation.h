#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "ODM_DbExtent.h"
#include "ODM_DbSystemPart.h"

namespace CVT {
class TransformationC;
}

namespace ODM {

class DbTransformationParamC;
class DbTransformationRefC;

/// Datum or local transformation. Its parameters are part of it.
class VELLOR_EXPORT DbTransformationC : public DbSystemPartC {
public:
    using DbSystemPartC::DbSystemPartC;

    static DbTransformationRefC Find(DbDatabaseC* job, const StringC& name);
    static DbTransformationRefC Create(DbDatabaseC* job, const StringC& name);

    /// With the record's name; a hybrid one with the parameters of its two parts.
    CVT::TransformationC GetTransformation() const;
    /// Stored as given.
    void SetKind(int kind, int secondKind);
    DbTransformationParamC GetParameters() const;
    void SetParameters(const DbTransformationParamC& parameters);
};

class VELLOR_EXPORT DbTransformationRefC : public DbRefT<DbTransformationC> {
public:
    using DbRefT::DbRefT;
};

class VELLOR_EXPORT DbTransformationIteratorC : public DbIteratorT<DbTransformationRefC> {
public:
    using DbIteratorT::DbIteratorT;
};

class VELLOR_EXPORT DbTransformationExtentC
    : public DbExtentT<DbTransformationRefC, DbTransformationIteratorC, DK_Transformation> {
public:
    using DbExtentT::DbExtentT;
};

}  // namespace ODM
