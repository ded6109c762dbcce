#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "ODM_DbObject.h"

namespace ODM {

/// What coordinate systems and their parts have in common. Names are unique in a kind.
class VELLOR_EXPORT DbSystemPartC : public DbObjectC {
public:
    using DbObjectC::DbObjectC;

    double GetTimeStamp() const { return GetRealValue(".TimeStamp"); }
    void SetTimeStamp(double time) { SetValue(".TimeStamp", time); }
    void SetName(const StringC& name) override;
    void Delete() override;

protected:
    /// As in all records; the job's observers hear of it when this is its coordinate system or a part of it.
    void SetValue(const char* key, const DbVariantC& value);
    void SetReference(const char* key, const DbObjectC& record);
    void OnChanged();

    static unsigned CreateId(DbDatabaseC* job, int kind, const StringC& name);
};

}  // namespace ODM
