/*
 * Reads the records of jobs in which single points may hold very many of them. ReadPointIds turns
 * a filter and an order into ids, and ReadPointRows packs these into rows without the records of
 * inner levelling. The two ForEachOnMap hand records to a visitor: the first thins out points with
 * more than MANY records, the second fetches just the ids it is given. Their own queries end in
 * Visit and have to deliver the same five columns.
 */
#include "ODM_ManyPoints.h"

#include "ODM_DbData.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbFilter.h"
#include "ODM_DbQuery.h"
#include "ODM_DbStore.h"
#include "ODM_LevelledStation.h"
#include "ODM_Listing.h"
#include "SDI_Position.h"

#include <algorithm>

namespace ODM {
namespace {

constexpr int MANY = 1000;      ///< records of one point
constexpr int ON_ONE_DOT = 50;  ///< of these

/// Points with so many records; mostly none.
std::vector<unsigned> FindWatched(DbStoreC& store)
{
    std::vector<unsigned> watched;
    // Both are soon counted, and nearly all jobs need no more.
    const long long enough = MANY + store.GetNumber("SELECT count(*) FROM object WHERE kind = 1 AND name NOT NULL");
    // One point with 1001 records among n named ones means at least 1000 + n records, if each of
    // the others has one: with three points, 1001 + 1 + 1 = 1003. Fewer records rule out a watched
    // point without a look at each. The LIMIT stops the count there, however large the job is.
    if (store.GetNumber("SELECT count(*) FROM (SELECT 1 FROM technical_point LIMIT ?)", enough) == enough) {
        // The OFFSET skips 1000 records, so a point counts from its 1001st on.
        DbStatementC points(store,
                            "SELECT p.id FROM object p WHERE p.kind = 1 AND p.name NOT NULL AND "
                            "EXISTS(SELECT 1 FROM technical_point WHERE point = p.id LIMIT 1 OFFSET ?)",
                            MANY);
        while (points.Step()) {
            watched.push_back(points.GetId());
        }
    }
    return watched;
}

// Needs the columns id, name, packed position, status and class, in this order. Levelled stations
// are left out here and not in SQL, so a query with a LIMIT may give fewer visits than rows.
void Visit(DbStatementC& points, const DbTechnicalPointC::VisitorT& visit)
{
    while (points.Step()) {
        if (!IsLevelledStation(points.GetId(3), static_cast<int>(points.GetInteger(4)))) {
            visit(points.GetId(0), points.GetText(1), UnpackData<SDI::PositionC>(points.GetBytes(2)));
        }
    }
}

}  // namespace

std::vector<unsigned> ReadPointIds(DbDatabaseC* job, const DbFilterC& filter, const DbSortCriterionC& order,
                                   const std::function<void()>& report)
{
    constexpr std::size_t pointsUnreported = 5000;
    const auto count = [&report](std::size_t read) {
        if (report && read % pointsUnreported == 0) {
            report();
        }
    };
    DbQueryC query(DK_TechnicalPoint, DbExtentC::ES_Job, 0);
    filter.Restrict(query);
    std::vector<unsigned> ids;
    if (order.GetKey() != DbSortCriterionC::SC_Time) {
        query.SetOrder(order);
        for (const auto select = query.Select(job->GetStore()); select->Step();) {
            ids.push_back(select->GetId());
            count(ids.size());
        }
        return ids;
    }
    // Nearly all are stored in the order of time. SQLite doesn't know that, and would sort for seconds.
    struct HitT {
        double m_dTime;
        unsigned m_uId;
    };
    std::vector<HitT> hits;
    for (const auto select = query.SelectTimes(job->GetStore()); select->Step();) {
        hits.push_back({GetTime(*select, 1), select->GetId()});
        count(hits.size());
    }
    // One pass shows whether a sort is needed at all. It is stable, so records of equal time stay
    // as the query gave them; the reversal below turns these round too: ids 7, 3, 4 at times 5,
    // 10, 10 become 4, 3, 7.
    if (!std::ranges::is_sorted(hits, {}, &HitT::m_dTime)) {
        std::ranges::stable_sort(hits, {}, &HitT::m_dTime);
    }
    if (order.IsDescending()) {
        std::ranges::reverse(hits);
    }
    ids.reserve(hits.size());
    std::ranges::transform(hits, std::back_inserter(ids), &HitT::m_uId);
    return ids;
}

PointRowsC ReadPointRows(DbDatabaseC* job, const DbFilterC& filter, const DbSortCriterionC& order)
{
    const std::unordered_set<unsigned> inner = FindInnerLevelling(job);
    DbQueryC query(DK_TechnicalPoint, DbExtentC::ES_Job, 0);
    filter.Restrict(query);
    // The listing serves only this filter in the order of time. Anything else goes through the
    // ids, where inner levelling is taken out one by one.
    if (order.GetKey() == DbSortCriterionC::SC_Time && query.IsLike(GetListedPoints())) {
        PointRowsC rows = ReadListing(job->GetStore(), inner);
        if (order.IsDescending()) {
            rows.Reverse();
        }
        return rows;
    }
    PointRowsC rows;
    for (const unsigned id : ReadPointIds(job, filter, order)) {
        if (!inner.contains(id)) {
            rows.Append(id);
        }
    }
    return rows;
}

void ForEachOnMap(DbDatabaseC* job, const DbTechnicalPointC::VisitorT& visit)
{
    DbStoreC& store = job->GetStore();
    const std::vector<unsigned> watched = FindWatched(store);
    if (watched.empty()) {
        DbTechnicalPointC::ForEach(job, visit);
        return;
    }
    // CROSS JOIN makes SQLite start from the points and go to their records from there. Bit 1 of
    // the status marks deleted records.
    const std::string points =
        "SELECT t.id, p.name, o.data, t.status, t.class FROM object p CROSS JOIN technical_point t ON t.point = p.id "
        "JOIN object o ON o.id = t.id WHERE (t.status & 1) = 0 AND ";
    std::string ids;
    for (const unsigned id : watched) {
        ids += (ids.empty() ? "" : ", ") + std::to_string(id);
        // Of each class, or the rounds would hide what was typed.
        for (int kind = SDI::PositionC::CC_Control; kind <= SDI::PositionC::CC_None; ++kind) {
            if (DbTechnicalPointC::GetClassMask(kind) != 0) {
                // Of a point with one typed record and 1100 measured ones, this gives 1 + 50.
                DbStatementC newest(store, points + "p.id = ? AND t.class = ? ORDER BY t.time DESC LIMIT ?", id, kind,
                                    ON_ONE_DOT);
                Visit(newest, visit);
            }
        }
    }
    // The list of ids isn't empty here, as that case has returned above. They stand in the text
    // because a bound parameter would hold just one.
    DbStatementC others(store, points + "p.kind = 1 AND p.name NOT NULL AND p.id NOT IN (" + ids + ")");
    Visit(others, visit);
}

// An id that is missing or marked as deleted gives no row and so no visit. The visits keep the
// order of the ids.
void ForEachOnMap(DbDatabaseC* job, const std::vector<unsigned>& ids, const DbTechnicalPointC::VisitorT& visit)
{
    for (const unsigned id : ids) {
        DbStatementC point(job->GetStore(),
                           "SELECT t.id, p.name, o.data, t.status, t.class FROM technical_point t "
                           "JOIN object o ON o.id = t.id JOIN object p ON p.id = t.point "
                           "WHERE (t.status & 1) = 0 AND t.id = ?",
                           id);
        Visit(point, visit);
    }
}

}  // namespace ODM
