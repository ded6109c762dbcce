#include "ODM_DbSystemPart.h"

#include "GMAT_DateTime.h"
#include "ODM_DbRecord.h"

namespace ODM {

unsigned DbSystemPartC::CreateId(DbDatabaseC* job, int kind, const StringC& name)
{
    if (FindRecord(job, kind, name) != 0) {
        throw DbErrorC(DbErrorC::DE_General, "this part of a coordinate system exists: " + name.ToUtf8());
    }
    DbStepC step;
    const unsigned id = InsertRecord(job, kind, name);
    DbSystemPartC(job, id).SetTimeStamp(GMAT::Now());
    step.Commit();
    return id;
}

void DbSystemPartC::SetName(const StringC& name)
{
    const auto kind = static_cast<int>(ReadNumber(*this, "SELECT kind FROM object WHERE id = ?"));
    const unsigned same = FindRecord(GetDatabase(), kind, name);
    if (same != 0 && same != GetUniqueId()) {
        throw DbErrorC(DbErrorC::DE_General, "this part of a coordinate system exists: " + name.ToUtf8());
    }
    DbObjectC::SetName(name);
    OnChanged();
}

void DbSystemPartC::SetValue(const char* key, const DbVariantC& value)
{
    DbObjectC::SetValue(key, value);
    OnChanged();
}

void DbSystemPartC::SetReference(const char* key, const DbObjectC& record)
{
    DbObjectC::SetReference(key, record);
    OnChanged();
}

void DbSystemPartC::Delete()
{
    DbStepC step;
    OnChanged();
    DbObjectC::Delete();
    step.Commit();
}

void DbSystemPartC::OnChanged()
{
    // The job's system, its parts and theirs.
    constexpr char isPart[] =
        "WITH RECURSIVE part(id) AS ("
        "SELECT f.value FROM object o JOIN field f ON f.object = o.id AND f.key = '.CoordinateSystem' "
        "WHERE o.kind = 29 AND o.name NOT NULL "
        "UNION SELECT f.value FROM part JOIN field f ON f.object = part.id AND f.type = 14) "
        "SELECT 1 FROM part WHERE id = ?";
    if (ReadNumber(*this, isPart) != 0) {
        GetDatabase()->GetStore().SetSystemChanged();
    }
}

}  // namespace ODM
