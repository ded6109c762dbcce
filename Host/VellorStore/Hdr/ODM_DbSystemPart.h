#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "ODM_DbObject.h"

namespace ODM {

/// What coordinate systems and their parts have in common. Names are unique in a kind.
class VELLOR_EXPORT DbSystemPartC : public DbObjectC {
public:
    using DbObjectC::DbObjectC;

    double GetTimeStamp() const;
    void SetTimeStamp(double time);

protected:
    static unsigned FindId(DbDatabaseC* job, int kind, const StringC& name);
    static unsigned CreateId(DbDatabaseC* job, int kind, const StringC& name);
};

}  // namespace ODM
