/*
 * Walks and counts the records of one kind within a scope. An extent builds a query from its kind
 * and scope, lets the filter restrict it, and Start hands the resulting hit list to an iterator.
 * The iterator is just an index into that list, and an id of 0 says that it stands on no hit.
 */
#include "ODM_DbExtent.h"

#include "ODM_DbAbortTester.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbFilter.h"
#include "ODM_DbHitList.h"
#include "ODM_DbQuery.h"
#include "ODM_DbStore.h"

namespace ODM {

bool DbIteratorC::IsAtEnd() const
{
    return GetId() == 0;
}

unsigned DbIteratorC::GetId() const
{
    return m_pHits != nullptr ? m_pHits->GetId(m_iIndex) : 0;
}

DbDatabaseC* DbIteratorC::GetDatabase() const
{
    return m_pHits != nullptr ? m_pHits->GetDatabase() : nullptr;
}

void DbIteratorC::Next()
{
    // An index of -1 lies before the first hit and may be left although no id is found there.
    // Behind the last hit the index stays put.
    if (m_iIndex < 0 || !IsAtEnd()) {
        ++m_iIndex;
    }
}

void DbIteratorC::Previous()
{
    m_iIndex = std::max(m_iIndex - 1, -1);
}

void DbIteratorC::Last()
{
    // An empty list gives -1.
    m_iIndex = m_pHits != nullptr ? m_pHits->GetCount() - 1 : -1;
}

void DbIteratorC::Remove()
{
    if (m_pHits != nullptr) {
        m_pHits->Remove(m_iIndex);
    }
}

DbExtentC::DbExtentC(DbDatabaseC* job, int kind, ScopeT scope, unsigned id)
    : m_pJob(job), m_iKind(kind), m_scope(scope), m_uScopeId(id)
{
}

DbIteratorC DbExtentC::Start(const DbFilterC* filter, const DbSortCriterionC& order, DbAbortTesterI* abort) const
{
    if (m_pJob == nullptr) {
        return {};
    }
    DbQueryC query(m_iKind, m_scope, m_uScopeId);
    if (filter != nullptr) {
        filter->Restrict(query);
    }
    return DbIteratorC(std::make_shared<DbHitListC>(m_pJob, std::move(query), order, abort));
}

int DbExtentC::Count(const DbFilterC* filter, DbAbortTesterI* abort) const
{
    if (m_pJob == nullptr) {
        return 0;
    }
    // With an abort tester the count goes through the hit list, which takes the tester; otherwise
    // the database counts without building a list.
    if (abort != nullptr) {
        return Start(filter, DbSortCriterionC(), abort).m_pHits->GetCount();
    }
    DbQueryC query(m_iKind, m_scope, m_uScopeId);
    if (filter != nullptr) {
        filter->Restrict(query);
    }
    query.WherePlace();
    return query.Count(m_pJob->GetStore());
}

bool DbExtentC::IsEmpty() const
{
    return Start(nullptr, DbSortCriterionC(), nullptr).IsAtEnd();
}

unsigned DbExtentC::FindId(unsigned id) const
{
    if (m_pJob == nullptr || id == 0) {
        return 0;
    }
    DbStoreC& store = m_pJob->GetStore();
    const int kind = static_cast<int>(store.GetNumber("SELECT kind FROM object WHERE id = ?", id));
    // In an extent of technical points, the id of a point stands for the lowest technical point
    // that belongs to it.
    if (m_iKind == DK_TechnicalPoint && kind == DK_PointId) {
        return static_cast<unsigned>(store.GetNumber("SELECT min(id) FROM technical_point WHERE point = ?", id));
    }
    // Outside the job scope the query decides whether the id belongs here. In a whole job,
    // comparing the kinds is enough.
    if (m_scope != ES_Job) {
        DbQueryC query(m_iKind, m_scope, m_uScopeId);
        query.WhereId(id);
        return query.GetFirst(store);
    }
    // Lines, layers and terrain models find each other.
    const auto isFeature = [](int number) { return number >= DK_Feature && number <= DK_Terrain; };
    return kind == m_iKind || (isFeature(kind) && isFeature(m_iKind)) ? id : 0;
}

}  // namespace ODM
