#pragma once

#include "ODM_DbQuery.h"

#include <memory>
#include <vector>

namespace ODM {

class DbAbortTesterI;
class DbDatabaseC;

/// Ids of the hits of a query, read from the job only as far as they are asked for. Shared by the iterators over it.
class DbHitListC {
public:
    /// With a tester, which need not live longer than this call, all hits are read at once.
    DbHitListC(DbDatabaseC* job, DbQueryC query, const DbSortCriterionC& order, DbAbortTesterI* abort);
    ~DbHitListC();

    DbHitListC(const DbHitListC&) = delete;
    DbHitListC& operator=(const DbHitListC&) = delete;

    DbDatabaseC* GetDatabase() const { return m_pJob; }
    /// 0 outside the list.
    unsigned GetId(int index);
    int GetCount();
    void Remove(int index);

    /// Reads what is left, so that the job is free. An error shows when the list is walked further.
    void Finish() noexcept;

private:
    /// Next hits; false when there are none.
    bool Read();
    bool ReadRing();
    void Stop();

    DbDatabaseC* m_pJob;
    std::shared_ptr<DbStoreC> m_pStore;
    DbQueryC m_query;
    std::unique_ptr<DbStatementC> m_pSelect;
    double m_dRadius = 0.0;  ///< of the next ring around the place, 0 when hits are not sorted by distance
    double m_dInner = -1.0;  ///< radius up to which all hits were read
    std::vector<unsigned> m_ids;
};

}  // namespace ODM
