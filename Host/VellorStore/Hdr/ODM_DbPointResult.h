#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "ODM_DbApplication.h"
#include "ODM_DbExtent.h"
#include "ODM_DbObject.h"
#include "ODM_DbTechnicalPoint.h"

#include <string>

namespace ODM {

class DbPointResultRefC;

/// A result under an application, mostly of a point.
class VELLOR_EXPORT DbPointResultC : public DbObjectC {
public:
    using DbObjectC::DbObjectC;

    /// Longer ones are kept whole.
    static constexpr int MAX_ROLE_ID_SIZE = 16;

    /// Time now. Throws without an application; the point may be null.
    static DbPointResultRefC Create(DbDatabaseC* job, const char* role, const DbApplicationC& application,
                                    const DbTechnicalPointC& point);

    /// The name given at creation; valid until the next call.
    const char* GetRoleName() const;
    void SetRoleName(const char* role);
    DbApplicationRefC GetApplication() const;
    void SetApplication(const DbApplicationC& application);
    DbTechnicalPointRefC GetTechnicalPoint() const;
    void SetTechnicalPoint(const DbTechnicalPointC& point);
    double GetTimeStamp() const;
    void SetTimeStamp(double time);
    int GetSec() const { return 0; }

private:
    mutable std::string m_strRole;
};

class VELLOR_EXPORT DbPointResultRefC : public DbRefT<DbPointResultC> {
public:
    using DbRefT::DbRefT;
};

class VELLOR_EXPORT DbPointResultIteratorC : public DbIteratorT<DbPointResultRefC> {
public:
    using DbIteratorT::DbIteratorT;
};

class VELLOR_EXPORT DbPointResultExtentC : public DbExtentT<DbPointResultRefC, DbPointResultIteratorC, DK_PointResult> {
public:
    using DbExtentT::DbExtentT;
};

}  // namespace ODM
