#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "ODM_DbExtent.h"
#include "ODM_DbObject.h"

namespace ODM {

class DbAbstractPointRefC;
class DbCodeInstanceExtentC;
class DbTechnicalPointExtentC;

/// A point id of the job: one record for each text, on which any number of technical points and the code hang.
class VELLOR_EXPORT DbAbstractPointC : public DbObjectC {
public:
    using DbObjectC::DbObjectC;

    /// Of what users type; longer ones are kept whole.
    static constexpr int MAX_POINT_ID_SIZE = 16;

    /// Exact text; null when there is none.
    static DbAbstractPointRefC Find(DbDatabaseC* job, const StringC& pointId);
    /// Throws DE_PointIdExists for one that exists.
    static DbAbstractPointRefC Create(DbDatabaseC* job, const StringC& pointId);

    StringC GetPointId() const { return GetName(); }
    /// For all its points.
    void SetPointId(const StringC& pointId) { SetName(pointId); }
    DbTechnicalPointExtentC GetTechnicalPoints() const;
    /// The first one counts.
    DbCodeInstanceExtentC GetCodeInstances() const;

    /// With all its points.
    void Delete() override;
};

class VELLOR_EXPORT DbAbstractPointRefC : public DbRefT<DbAbstractPointC> {
public:
    using DbRefT::DbRefT;
};

class VELLOR_EXPORT DbAbstractPointIteratorC : public DbIteratorT<DbAbstractPointRefC> {
public:
    using DbIteratorT::DbIteratorT;
};

class VELLOR_EXPORT DbAbstractPointExtentC
    : public DbExtentT<DbAbstractPointRefC, DbAbstractPointIteratorC, DK_PointId> {
public:
    using DbExtentT::DbExtentT;
};

}  // namespace ODM
