#include "ODM_LevelledStation.h"

#include "ODM_DbDatabase.h"
#include "ODM_DbQuery.h"
#include "ODM_DbStore.h"

namespace ODM {

std::unordered_set<unsigned> FindInnerLevelling(DbDatabaseC* job)
{
    std::unordered_set<unsigned> inner;
    DbStatementC points(job->GetStore(),
                        "SELECT t.id, t.class FROM technical_point t WHERE (t.status & 2) != 0 AND (t.class = ? OR "
                        "EXISTS(SELECT 1 FROM technical_point n WHERE n.point = t.point AND n.class = t.class AND "
                        "n.application IS t.application AND (n.status & 3) = 2 AND n.id > t.id))",
                        static_cast<int>(SDI::PositionC::CC_Adjusted));
    while (points.Step()) {
        inner.insert(points.GetId(0));
    }
    return inner;
}

}  // namespace ODM
