#include "ODM_LevelledStation.h"

#include "ODM_DbDatabase.h"
#include "ODM_DbQuery.h"
#include "ODM_DbStore.h"

namespace ODM {

std::unordered_set<unsigned> FindInnerLevelling(DbDatabaseC* job)
{
    std::unordered_set<unsigned> inner;
    // What was stored before the first result of a line is its first backsight, which repeats the height of the start.
    // A job that was monitored for years has none in most of its blocks, see ODM_Listing.h.
    DbStatementC points(
        job->GetStore(),
        "WITH RECURSIVE b(block) AS (VALUES(0) UNION ALL SELECT block + 1 FROM b WHERE block < ? >> 15) "
        "SELECT t.id FROM b CROSS JOIN technical_point t ON t.id BETWEEN b.block << 15 AND (b.block << 15) + 32767 "
        "WHERE NOT EXISTS(SELECT 1 FROM listing l WHERE l.block = b.block AND l.count NOT NULL) AND "
        "(t.status & 2) != 0 AND (t.class = ? OR "
        "(t.class = ? AND t.id < (SELECT min(id) FROM point_result WHERE application = t.application)) OR "
        "EXISTS(SELECT 1 FROM technical_point n WHERE n.point = t.point AND n.class = t.class AND "
        "n.application IS t.application AND (n.status & 3) = 2 AND n.id > t.id))",
        job->GetStore().GetLastId(), static_cast<int>(SDI::PositionC::CC_Adjusted),
        static_cast<int>(SDI::PositionC::CC_Measured));
    while (points.Step()) {
        inner.insert(points.GetId(0));
    }
    return inner;
}

}  // namespace ODM
