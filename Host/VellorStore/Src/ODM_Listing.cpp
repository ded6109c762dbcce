/*
 * Builds the list of points by time without reading all of them each time. PackNextBlock stores
 * the rows of a complete block of record ids with its first and last time, and triggers delete
 * that entry when its points change. ReadListing joins the packed blocks with points that it reads
 * singly, and takes a block apart where others fall into its time. Packing and reading share the
 * query of GetListedPoints and the rule of GetTime for a missing time, so that both see the same
 * points in the same order.
 */
#include "ODM_Listing.h"

#include "GMP_Undefined.h"
#include "ODM_DbQuery.h"
#include "ODM_DbRecord.h"
#include "ODM_DbStore.h"
#include "ODM_DbTechPointClassFilter.h"
#include "ODM_DbTechPointStatusFilter.h"
#include "ODM_DbTechnicalPoint.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <ranges>
#include <utility>
#include <vector>

namespace ODM {
namespace {

// Less than any real time. NaN would compare false with everything, and sorting needs a strict
// order.
constexpr double NEVER = -std::numeric_limits<double>::infinity();

unsigned GetFirstId(unsigned block)
{
    // With 15 bits, block 1 begins at id 32768 and ends at 65535, just before the first id of
    // block 2.
    return block << BLOCK_BITS;
}

/// The block that new points go into.
unsigned GetOpenBlock(DbStoreC& store)
{
    return store.GetLastId() >> BLOCK_BITS;
}

std::unique_ptr<DbStatementC> SelectBlock(DbStoreC& store, unsigned block)
{
    DbQueryC query = GetListedPoints();
    query.Where("t.id BETWEEN ? AND ?", GetFirstId(block), GetFirstId(block + 1) - 1);
    return query.SelectTimes(store);
}

/// What a list by time is sorted by: of the same time, the point that was stored first stands first.
using PlaceT = std::pair<double, unsigned>;

void ReadBlock(DbStoreC& store, unsigned block, const std::unordered_set<unsigned>& without,
               std::vector<PlaceT>& points)
{
    for (const auto point = SelectBlock(store, block); point->Step();) {
        if (!without.contains(point->GetId())) {
            points.emplace_back(GetTime(*point, 1), point->GetId());
        }
    }
}

/// Nearly all are stored in the order of time, and looking is quicker.
void Sort(std::vector<PlaceT>& points)
{
    if (!std::ranges::is_sorted(points)) {
        std::ranges::sort(points);
    }
}

struct PackedT {
    unsigned m_uBlock;
    PlaceT m_first, m_last;
    PointRowsC m_rows;
};

}  // namespace

std::string GetListingSchema()
{
    const std::string forget =
        "\n  BEGIN DELETE FROM listing WHERE block = old.id >> " + std::to_string(BLOCK_BITS) + "; END;\n";
    // The triggers watch the columns that decide whether a point is listed and where; changes of
    // others leave the block packed. A change of point 40000 deletes the entry of block 1.
    return "CREATE TABLE IF NOT EXISTS "
           "listing(block INTEGER PRIMARY KEY, first REAL, last REAL, count INTEGER, rows BLOB);\n"
           "CREATE TRIGGER IF NOT EXISTS listing_update AFTER UPDATE OF class, time, status ON technical_point" +
           forget + "CREATE TRIGGER IF NOT EXISTS listing_delete AFTER DELETE ON technical_point" + forget;
}

DbQueryC GetListedPoints()
{
    constexpr unsigned withCoordinates = 254;

    DbQueryC query(DK_TechnicalPoint, DbExtentC::ES_Job, 0);
    DbTechPointStatusFilterC(0, DbTechnicalPointC::TS_LogDeleted).Restrict(query);
    DbTechPointClassFilterC(withCoordinates).Restrict(query);
    return query;
}

double GetTime(const DbStatementC& row, int column)
{
    const double time = row.GetReal(column);
    return std::isnan(time) ? NEVER : time;
}

PointRowsC ReadListing(DbStoreC& store, const std::unordered_set<unsigned>& without)
{
    store.PackPoints();
    std::vector<PackedT> blocks;
    std::vector<PlaceT> points;  // of all other blocks
    for (unsigned block = 0, open = GetOpenBlock(store); block <= open; ++block) {
        DbStatementC packed(store, "SELECT first, last, count, rows FROM listing WHERE block = ?", block);
        const PointRowsC rows =
            packed.Step() ? PointRowsC(static_cast<int>(packed.GetInteger(2)), packed.GetBytes(3)) : PointRowsC();
        // A missing entry and one without rows both end here, as does the open block, which
        // PackNextBlock doesn't pack.
        if (rows.GetCount() == 0) {
            ReadBlock(store, block, without, points);
        } else {
            blocks.push_back(
                {block, {packed.GetReal(0), rows[0]}, {packed.GetReal(1), rows[rows.GetCount() - 1]}, rows});
        }
    }
    // Blocks go into the list as they are. Where the clock was set back, or a point was measured again and has its new
    // time, others were measured meanwhile.
    std::ranges::sort(blocks, {}, &PackedT::m_last);
    PlaceT last(NEVER, 0);
    // Keeps blocks whose times don't overlap. If one covers 10 to 20 and the next 15 to 30, the
    // second is read into `points` and `last` stays at 20. `last` is captured by reference, for
    // the algorithm may copy the predicate.
    std::erase_if(blocks, [&](const PackedT& block) {
        const bool isApart = last < block.m_first;
        if (!isApart) {
            ReadBlock(store, block.m_uBlock, without, points);
        }
        last = isApart ? block.m_last : last;
        return !isApart;
    });
    Sort(points);
    PointRowsC rows;
    auto point = points.cbegin();
    // Hands out the points before `end` and moves on past them. This relies on ends that don't go
    // back, which holds as the blocks left are sorted and apart.
    const auto takeUntil = [&](const PlaceT& end) {
        const auto first = std::exchange(point, std::lower_bound(point, points.cend(), end));
        return std::ranges::subrange(first, point);
    };
    const auto append = [&rows](const auto& places) {
        for (const PlaceT& place : places) {
            rows.Append(place.second);
        }
    };
    for (const PackedT& block : blocks) {
        append(takeUntil(block.m_first));
        const auto meanwhile = takeUntil(block.m_last);
        if (meanwhile.empty()) {
            // Taken whole, without a look at `without`. So that may only name points with
            // TS_Levelled, which PackNextBlock keeps out of packed rows.
            rows.Append(block.m_rows);
            continue;
        }
        // Points from elsewhere were measured between the first and the last of this block, so its
        // own points are read again and sorted together with them.
        std::vector<PlaceT> mixed(meanwhile.begin(), meanwhile.end());
        ReadBlock(store, block.m_uBlock, without, mixed);
        Sort(mixed);
        append(mixed);
    }
    append(std::ranges::subrange(point, points.cend()));
    return rows;
}

bool HasUnpacked(DbStoreC& store)
{
    // With 70000 as the last id, block 2 is open and blocks 0 and 1 are complete, so a single
    // entry means that one is left. Blocks that got no rows have an entry and count as done.
    return store.GetNumber("SELECT count(*) FROM listing") < GetOpenBlock(store);
}

bool PackNextBlock(DbStoreC& store)
{
    unsigned block = 0;
    while (store.GetNumber("SELECT 1 FROM listing WHERE block = ?", block) != 0) {
        ++block;
    }
    if (block >= GetOpenBlock(store)) {
        return false;
    }
    DbStepC step;
    // From here on no other program changes its points, or what it did while they are read would never be listed.
    store.Write("INSERT OR IGNORE INTO listing(block) VALUES(?)", block);
    PointRowsC rows;
    double first = GMP::UNDEFINED;
    double last = NEVER;
    // One levelled point is enough to leave the block without rows, since ReadListing may have to
    // omit such points and can't do so in packed rows.
    bool isInOrder =
        store.GetNumber("SELECT 1 FROM technical_point WHERE id BETWEEN ? AND ? AND status & ?", GetFirstId(block),
                        GetFirstId(block + 1) - 1, int{DbTechnicalPointC::TS_Levelled}) == 0;
    for (const auto point = SelectBlock(store, block); isInOrder && point->Step();) {
        const double time = GetTime(*point, 1);
        // Equal times pass. The first point does in any case, as `last` starts at NEVER.
        isInOrder = time >= last;
        first = rows.GetCount() == 0 ? time : first;
        last = time;
        rows.Append(point->GetId());
    }
    if (isInOrder) {
        store.Write("UPDATE listing SET first = ?, last = ?, count = ?, rows = ? WHERE block = ?", first, last,
                    rows.GetCount(), DbBytesT{rows.Pack()}, block);
    }
    // Also committed when the block got no rows: its bare entry keeps the search above from
    // stopping at it again, until a change of its points deletes the entry.
    step.Commit();
    return true;
}

}  // namespace ODM
