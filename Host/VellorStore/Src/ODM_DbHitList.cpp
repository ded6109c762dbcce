/*
 * Collects the ids of a query's hits, as far as possible only when they are asked for. Read is the
 * single source: it takes the next row of an open statement or, when sorting by distance from a
 * place, the next ring around it. GetId reads up to the wanted index and GetCount to the end. An
 * open statement or a radius above 0 means that more may come; Stop ends both and keeps the ids
 * read so far.
 */
#include "ODM_DbHitList.h"

#include "ODM_DbAbortTester.h"
#include "ODM_DbDatabase.h"
#include "SDI_Position.h"

#include <cmath>

namespace ODM {
namespace {

constexpr std::size_t HITS_BETWEEN_TESTS = 4096;
constexpr double EARTH_RADIUS = 6378137.0;

}  // namespace

DbHitListC::DbHitListC(DbDatabaseC* job, DbQueryC query, const DbSortCriterionC& order, DbAbortTesterI* abort)
    : m_pJob(job), m_pStore(job->GetStore().shared_from_this()), m_query(std::move(query))
{
    m_query.WhereStored(*m_pStore);

    const auto& place = m_query.GetPlace();
    if (place && order.GetKey() == DbSortCriterionC::SC_Distance) {
        // The first ring reaches one metre. Geodetic places are in radians, where one metre on the
        // ground is about 1 / 6378137.
        m_dRadius = place->m_iSystem == SDI::CrsC::CS_Geodetic ? 1.0 / EARTH_RADIUS : 1.0;
    } else {
        m_query.WherePlace();
        m_query.SetOrder(order);
        m_pSelect = m_query.Select(*m_pStore);
        // Queries that read the region index are read to the end at once. The others keep their
        // statement open, so the store has to know the list until Stop takes it off again.
        if (m_query.ReadsRegion()) {
            while (Read()) {
            }
        } else {
            m_pStore->GetReadingLists().push_back(this);
        }
    }
    if (abort != nullptr) {
        std::size_t tested = 0;
        while (Read()) {
            // One Read of a ring can add many ids, so the distance to the last test is measured
            // instead of counting calls.
            if (m_ids.size() - tested >= HITS_BETWEEN_TESTS) {
                tested = m_ids.size();
                if (abort->IsAborted()) {
                    Stop();
                }
            }
        }
    }
    if (m_dRadius > 0.0 && order.IsDescending()) {
        GetCount();
        std::ranges::reverse(m_ids);
    }
}

DbHitListC::~DbHitListC()
{
    Stop();
}

void DbHitListC::Stop()
{
    m_dRadius = 0.0;
    m_pSelect.reset();
    std::erase(m_pStore->GetReadingLists(), this);
}

bool DbHitListC::Read()
{
    if (m_pSelect == nullptr) {
        return m_dRadius > 0.0 && ReadRing();
    }
    if (!m_pSelect->Step()) {
        Stop();
        return false;
    }
    m_ids.push_back(m_pSelect->GetId());
    return true;
}

bool DbHitListC::ReadRing()
{
    const DbQueryC::PlaceT place = *m_query.GetPlace();
    // A step in longitude is shorter than one in latitude.
    const double eastFactor =
        place.m_iSystem == SDI::CrsC::CS_Geodetic ? std::max(std::cos(place.m_dNorth), 1e-6) : 1.0;
    const std::size_t before = m_ids.size();

    // Empty rings are skipped, so a return without new ids means the end.
    while (m_ids.size() == before && m_dRadius > 0.0) {
        const double northMin = place.m_dNorth - m_dRadius;
        const double northMax = place.m_dNorth + m_dRadius;
        const double eastMin = place.m_dEast - m_dRadius / eastFactor;
        const double eastMax = place.m_dEast + m_dRadius / eastFactor;
        const auto isBeyond = [&](const char* condition, double limit) {
            return m_pStore->GetNumber(
                       "SELECT 1 FROM region WHERE system0 = ? AND " + std::string(condition) + " LIMIT 1",
                       place.m_iSystem, limit) != 0;
        };
        // When nothing in the index reaches beyond the box, this ring has no outer limit, which
        // also takes in the corners of the box that lie outside the circle.
        const bool last = !isBeyond("north0 < ?", northMin) && !isBeyond("north1 > ?", northMax) &&
                          !isBeyond("east0 < ?", eastMin) && !isBeyond("east1 > ?", eastMax);

        // A copy, so that the limits of one ring do not stay for the next.
        DbQueryC ring = m_query;
        ring.WhereRegion(place.m_iSystem, northMin, eastMin, northMax, eastMax);
        const std::string distance = "plan_distance(d.data, ?, ?, ?)";
        ring.Where(distance + " > ?", place.m_dNorth, place.m_dEast, eastFactor, m_dInner);
        if (!last) {
            ring.Where(distance + " <= ?", place.m_dNorth, place.m_dEast, eastFactor, m_dRadius);
        }
        ring.SetOrder(distance + ", t.id", place.m_dNorth, place.m_dEast, eastFactor);
        for (const auto select = ring.Select(*m_pStore); select->Step();) {
            m_ids.push_back(select->GetId());
        }
        // The rings join without overlap: the distance must be above the old radius and at most
        // the new one, as in 1 to 2, then 2 to 4. A radius of 0 marks the end.
        m_dInner = m_dRadius;
        m_dRadius = last ? 0.0 : 2.0 * m_dRadius;
    }
    return m_ids.size() > before;
}

unsigned DbHitListC::GetId(int index)
{
    if (index < 0) {
        return 0;
    }
    const auto position = static_cast<std::size_t>(index);
    // Reads no further than needed. An id of 0 tells that there is no such hit.
    while (position >= m_ids.size() && Read()) {
    }
    return position < m_ids.size() ? m_ids[position] : 0;
}

int DbHitListC::GetCount()
{
    while (Read()) {
    }
    return static_cast<int>(m_ids.size());
}

void DbHitListC::Remove(int index)
{
    // GetId makes sure that the hit has been read before it is erased; later hits move down by
    // one.
    if (GetId(index) != 0) {
        m_ids.erase(m_ids.begin() + index);
    }
}

void DbHitListC::Finish() noexcept
{
    try {
        // Reads the rest, after which the list no longer needs its statement. A database error
        // must end here because of noexcept, and the ids read until then remain.
        GetCount();
    } catch (const DbErrorC&) {
        return;
    }
}

}  // namespace ODM
