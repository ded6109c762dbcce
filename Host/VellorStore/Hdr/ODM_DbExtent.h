#pragma once

#include "API_Export.h"
#include "ODM_DbKind.h"
#include "ODM_DbSortCriterion.h"

#include <memory>

namespace ODM {

class DbAbortTesterI;
class DbDatabaseC;
class DbFilterC;
class DbHitListC;

/// Place in the hits of a query. Reads the job only as far as it is asked. It stands on the first hit, and stays valid
/// while records are deleted and transactions end and begin.
class VELLOR_EXPORT DbIteratorC {
public:
    DbIteratorC() = default;

    bool IsAtEnd() const;
    void Next();
    /// At the end when there is none before.
    void Previous();
    void Last();
    int GetIndex() const { return m_iIndex; }
    void SetIndex(int index) { m_iIndex = index; }
    /// The present hit leaves the list; the next one takes its place.
    void Remove();

protected:
    explicit DbIteratorC(std::shared_ptr<DbHitListC> hits) : m_pHits(std::move(hits)) {}

    DbDatabaseC* GetDatabase() const;
    /// 0 at the end.
    unsigned GetId() const;

private:
    friend class DbExtentC;

    std::shared_ptr<DbHitListC> m_pHits;
    int m_iIndex = 0;
};

template <class RefT>
class DbIteratorT : public DbIteratorC {
public:
    DbIteratorT() = default;
    explicit DbIteratorT(const DbIteratorC& hits) : DbIteratorC(hits) {}

    /// Null at the end.
    RefT Get() const { return RefT(GetDatabase(), GetId()); }
};

/// All records of one kind in a job, or those that belong to one record.
class VELLOR_EXPORT DbExtentC {
public:
    /// What the records belong to.
    enum ScopeT { ES_Job, ES_Owner, ES_Point, ES_Application };

    /// Both read no record.
    int Count(const DbFilterC* filter = nullptr, DbAbortTesterI* abort = nullptr) const;
    bool IsEmpty() const;

protected:
    DbExtentC(DbDatabaseC* job, int kind, ScopeT scope, unsigned id);

    DbDatabaseC* GetDatabase() const { return m_pJob; }
    /// 0 when there is none.
    unsigned FindId(unsigned id) const;
    DbIteratorC Start(const DbFilterC* filter, const DbSortCriterionC& order, DbAbortTesterI* abort) const;

private:
    DbDatabaseC* m_pJob;
    int m_iKind;
    ScopeT m_scope;
    unsigned m_uScopeId;
};

template <class RefT, class IteratorT, int KIND>
class DbExtentT : public DbExtentC {
public:
    explicit DbExtentT(DbDatabaseC* job, int = 1) : DbExtentC(job, KIND, ES_Job, 0) {}
    DbExtentT(DbDatabaseC* job, ScopeT scope, unsigned id) : DbExtentC(job, KIND, scope, id) {}

    /// Null when there is none.
    RefT Find(unsigned id) const { return RefT(GetDatabase(), FindId(id)); }
    IteratorT Query(const DbFilterC* filter = nullptr, const DbSortCriterionC& order = DbSortCriterionC(),
                    DbAbortTesterI* abort = nullptr) const
    {
        return IteratorT(Start(filter, order, abort));
    }
};

}  // namespace ODM
