#include "ODM_LevelledStation.h"

#include "ODM_DbDatabase.h"
#include "ODM_DbStore.h"
#include "ODM_Listing.h"

#include <array>
#include <map>
#include <utility>

namespace ODM {

std::unordered_set<unsigned> FindInnerLevelling(DbDatabaseC* job)
{
    std::unordered_set<unsigned> inner;
    std::map<std::array<unsigned, 3>, unsigned> last;  // of a point, its class and the line
    // A job that was monitored for years has none in most of its blocks, see ODM_Listing.h. What was stored before the
    // first result of a line is its first backsight. It repeats the height of the start, unless that was deleted.
    DbStatementC points(
        job->GetStore(),
        "WITH RECURSIVE b(block) AS (VALUES(0) UNION ALL SELECT block + 1 FROM b WHERE block < ?1 >> ?4) "
        "SELECT t.id, t.point, t.class, t.application, t.class = ?2 OR "
        "(t.class <> ?3 AND t.id < (SELECT min(id) FROM point_result WHERE application = t.application) AND "
        "EXISTS(SELECT 1 FROM technical_point n WHERE n.point = t.point AND n.id < t.id AND (n.status & 1) = 0 AND "
        "(n.class = ?3 OR ((n.status & 2) != 0 AND n.application IS NOT t.application)))) "
        "FROM b CROSS JOIN technical_point t ON t.id BETWEEN b.block << ?4 AND (b.block + 1 << ?4) - 1 "
        "WHERE NOT EXISTS(SELECT 1 FROM listing l WHERE l.block = b.block AND l.count NOT NULL) AND "
        "(t.status & 3) = 2 ORDER BY t.id",
        job->GetStore().GetLastId(), static_cast<int>(SDI::PositionC::CC_Adjusted),
        static_cast<int>(SDI::PositionC::CC_Control), BLOCK_BITS);
    while (points.Step()) {
        const unsigned id = points.GetId(0);
        if (points.GetInteger(4) != 0) {
            inner.insert(id);
        } else if (const auto [found, isFirst] =
                       last.try_emplace({points.GetId(1), points.GetId(2), points.GetId(3)}, id);
                   !isFirst) {
            inner.insert(std::exchange(found->second, id));
        }
    }
    return inner;
}

}  // namespace ODM
