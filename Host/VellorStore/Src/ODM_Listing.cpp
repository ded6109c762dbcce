#include "ODM_Listing.h"

#include "GMP_Undefined.h"
#include "ODM_DbQuery.h"
#include "ODM_DbStore.h"
#include "ODM_DbTechPointClassFilter.h"
#include "ODM_DbTechPointStatusFilter.h"
#include "ODM_DbTechnicalPoint.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <ranges>

namespace ODM {
namespace {

constexpr int BLOCK_BITS = 15;  ///< of a record id, those that a block leaves open
constexpr double NEVER = -std::numeric_limits<double>::infinity();

unsigned GetFirstId(unsigned block)
{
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

/// Behind all that were measured before, and behind those of the same time that were stored before.
int FindRow(DbStoreC& store, const PointRowsC& rows, double time, unsigned id)
{
    const auto isBefore = [&](int row) {
        DbStatementC other(store, "SELECT time FROM technical_point WHERE id = ?", rows[row]);
        return other.Step() && std::pair(GetTime(other, 0), rows[row]) < std::pair(time, id);
    };
    return *std::ranges::partition_point(std::views::iota(0, rows.GetCount()), isBefore);
}

}  // namespace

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

std::optional<PointRowsC> ReadListing(DbStoreC& store, const std::unordered_set<unsigned>& without)
{
    constexpr std::size_t most = 1000;

    store.PackPoints();
    PointRowsC rows;
    double latest = NEVER;
    std::vector<std::pair<double, unsigned>> late;  // copies from another job, or the clock was set back
    for (unsigned block = 0; block <= GetOpenBlock(store); ++block) {
        DbStatementC packed(store, "SELECT first, last, count, rows FROM listing WHERE block = ?", block);
        if (packed.Step() && packed.GetReal(0) >= latest) {
            rows.Append(PointRowsC(static_cast<int>(packed.GetInteger(2)), packed.GetBytes(3)));
            latest = packed.GetReal(1);
            continue;
        }
        for (const auto point = SelectBlock(store, block); point->Step();) {
            const double time = GetTime(*point, 1);
            if (without.contains(point->GetId())) {
                continue;
            }
            if (time >= latest) {
                rows.Append(point->GetId());
                latest = time;
            } else if (late.size() < most) {
                late.emplace_back(time, point->GetId());
            } else {
                return std::nullopt;
            }
        }
    }
    for (const auto& [time, id] : late) {
        rows.Insert(FindRow(store, rows, time, id), id);
    }
    return rows;
}

bool HasUnpacked(DbStoreC& store)
{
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
    PointRowsC rows;
    double first = GMP::UNDEFINED;
    double last = NEVER;
    bool isInOrder = store.GetNumber("SELECT 1 FROM technical_point WHERE id BETWEEN ? AND ? AND status & 2",
                                     GetFirstId(block), GetFirstId(block + 1) - 1) == 0;
    for (const auto point = SelectBlock(store, block); isInOrder && point->Step();) {
        const double time = GetTime(*point, 1);
        isInOrder = time >= last;
        first = rows.GetCount() == 0 ? time : first;
        last = time;
        rows.Append(point->GetId());
    }
    if (isInOrder) {
        store.Write("INSERT INTO listing VALUES(?, ?, ?, ?, ?)", block, first, last, rows.GetCount(),
                    DbBytesT{rows.Pack()});
    } else {
        store.Write("INSERT INTO listing(block) VALUES(?)", block);
    }
    return true;
}

}  // namespace ODM
