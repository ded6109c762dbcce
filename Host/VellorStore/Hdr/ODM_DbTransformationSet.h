/*
 * Keeps a coordinate system as a record of the job, made up of two numbers in named fields and
 * links to separately stored parts: an ellipsoid, up to three transformations, a projection and
 * two kinds of model. GetCoordinateSystem is the way from the record to the CVT object, and takes
 * the folders of model files from the caller.
 */
#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "ODM_DbExtent.h"
#include "ODM_DbSystemPart.h"

namespace CVT {
class CoordinateSystemC;
}

namespace ODM {

// Names alone are enough for the declarations below. Code that calls a getter has to include the
// header of that part, since its reference type is incomplete here.
class DbCscsModelC;
class DbCscsModelRefC;
class DbEllipsoidC;
class DbEllipsoidRefC;
class DbGeoidModelC;
class DbGeoidModelRefC;
class DbProjectionC;
class DbProjectionRefC;
class DbTransformationC;
class DbTransformationRefC;
class DbTransformationSetRefC;

/// A coordinate system. Any of its parts may be null.
class VELLOR_EXPORT DbTransformationSetC : public DbSystemPartC {
public:
    using DbSystemPartC::DbSystemPartC;

    static DbTransformationSetRefC Find(DbDatabaseC* job, const StringC& name);
    static DbTransformationSetRefC Create(DbDatabaseC* job, const StringC& name);

    /// 0 none, 1 classic, 2 one step, 3 two steps, 8 WGS84.
    int GetKind() const { return GetIntegerValue(".Kind"); }
    // Written as given, so the caller keeps to the numbers listed at GetKind.
    void SetKind(int kind) { SetValue(".Kind", kind); }
    /// 0 to 4.
    int GetResidualDistribution() const { return GetIntegerValue(".ResidualDistribution"); }
    void SetResidualDistribution(int distribution) { SetValue(".ResidualDistribution", distribution); }
    DbEllipsoidRefC GetEllipsoid() const;
    void SetEllipsoid(const DbEllipsoidC& ellipsoid);
    DbTransformationRefC GetDatumTransformation() const;
    // The datum, projected and local transformations share one type, so the compiler does not
    // notice when one is set in place of another.
    void SetDatumTransformation(const DbTransformationC& transformation);
    DbTransformationRefC GetProjectedTransformation() const;
    void SetProjectedTransformation(const DbTransformationC& transformation);
    DbTransformationRefC GetLocalTransformation() const;
    void SetLocalTransformation(const DbTransformationC& transformation);
    DbProjectionRefC GetProjection() const;
    void SetProjection(const DbProjectionC& projection);
    DbGeoidModelRefC GetGeoidModel() const;
    void SetGeoidModel(const DbGeoidModelC& model);
    DbCscsModelRefC GetCscsModel() const;
    void SetCscsModel(const DbCscsModelC& model);

    /// Files of models are looked for in these folders.
    CVT::CoordinateSystemC GetCoordinateSystem(const StringC& geoidFolder, const StringC& cscsFolder) const;
};

class VELLOR_EXPORT DbTransformationSetRefC : public DbRefT<DbTransformationSetC> {
public:
    using DbRefT::DbRefT;
};

class VELLOR_EXPORT DbTransformationSetIteratorC : public DbIteratorT<DbTransformationSetRefC> {
public:
    using DbIteratorT::DbIteratorT;
};

class VELLOR_EXPORT DbTransformationSetExtentC
    : public DbExtentT<DbTransformationSetRefC, DbTransformationSetIteratorC, DK_TransformationSet> {
public:
    using DbExtentT::DbExtentT;
};

}  // namespace ODM
