#pragma once

#include "ODM_DbExtent.h"
#include "ODM_DbSortCriterion.h"
#include "ODM_DbStore.h"

#include <algorithm>
#include <memory>
#include <optional>
#include <string>
#include <variant>
#include <vector>

namespace ODM {

/// A SELECT over the records of one kind, put together from the conditions of filters. They name the record's row in
/// `object` o, and the technical point that it is or belongs to t.
class DbQueryC {
public:
    /// Place that hits are sorted around.
    struct PlaceT {
        int m_iSystem;
        double m_dNorth;
        double m_dEast;
    };

    DbQueryC(int kind, DbExtentC::ScopeT scope, unsigned scopeId);

    int GetKind() const { return m_iKind; }
    /// Whether t can be used.
    bool HasPoint() const;
    /// The application that the record belongs to; null for kinds without.
    const char* GetApplicationColumn() const;
    /// Expression for the record's time.
    std::string GetTime() const;
    /// Expression for the id of the code of t; of several the first one counts.
    static std::string GetCode();
    /// Expression for the id of the record on which the code of t hangs: the point id, so that all points of it have
    /// the code, or t itself when it keeps its own.
    static constexpr char CODE_OWNER[] = "CASE WHEN t.status & 4 THEN t.id ELSE t.point END";

    /// Expression for what t was stored for, a DbTechnicalPointC::PurposeT. From what each job has, also an old one.
    /// @param ofAll of most points of a job: lists the pegs first, where one is asked for its results else
    static std::string GetPurpose(bool ofAll);

    /// Leaves out what most of a job may be, and is soon told from points: a purpose takes several questions each.
    void WhereNoRound();

    /// Whether it isn't limited to what belongs to a record.
    bool IsOfJob() const { return m_scope == DbExtentC::ES_Job; }

    /// Each "?" stands for the next value.
    template <class... ValuesT>
    void Where(std::string condition, const ValuesT&... values)
    {
        if (sizeof...(values) == 0 && std::ranges::find(m_conditions, condition) != m_conditions.end()) {
            return;  // the filters of a list and its job are mostly the same
        }
        m_conditions.push_back(std::move(condition));
        (m_values.push_back(ToValue(values)), ...);
    }
    /// For records without a table of their own: reads those that this table names, in place of all of their kind.
    void BeginWith(const std::string& table, const std::string& condition);
    /// Technical points of a coordinate system in a box; their positions can be tested exactly as d.data.
    void WhereRegion(int system, double northMin, double eastMin, double northMax, double eastMax);
    void WhereId(unsigned id);
    /// Only what was stored until now, or a loop that stores records of this kind would never end.
    void WhereStored(DbStoreC& store);
    /// Only points in the same system as the place.
    void WherePlace();
    void SetPlace(const PlaceT& place) { m_place = place; }
    const std::optional<PlaceT>& GetPlace() const { return m_place; }

    /// Whether both have the same hits, because their conditions are the same.
    bool IsLike(const DbQueryC& other) const;

    /// After all conditions.
    void SetOrder(const DbSortCriterionC& order);
    template <class... ValuesT>
    void SetOrder(std::string order, const ValuesT&... values)
    {
        m_strOrder = std::move(order);
        (m_values.push_back(ToValue(values)), ...);
    }

    /// SELECT of the ids.
    std::unique_ptr<DbStatementC> Select(DbStoreC& store) const;
    /// The same of points with their times, in the order of storing.
    std::unique_ptr<DbStatementC> SelectTimes(DbStoreC& store) const;
    int Count(DbStoreC& store) const;
    /// Id of the hit that was stored first; 0 without any.
    unsigned GetFirst(DbStoreC& store) const;
    /// While such a SELECT runs, no point can be stored.
    bool ReadsRegion() const { return m_bRegion; }

private:
    using ValueT = std::variant<long long, double, std::string>;

    static ValueT ToValue(int value) { return static_cast<long long>(value); }
    static ValueT ToValue(unsigned value) { return static_cast<long long>(value); }
    static ValueT ToValue(double value) { return value; }
    static ValueT ToValue(const std::string& value) { return value; }
    static ValueT ToValue(const StringC& value) { return value.ToUtf8(); }

    const char* GetId() const;
    std::unique_ptr<DbStatementC> Prepare(DbStoreC& store, const std::string& result, const std::string& order) const;

    int m_iKind;
    DbExtentC::ScopeT m_scope;
    std::string m_strTables;
    std::vector<std::string> m_conditions;
    std::vector<ValueT> m_values;
    std::string m_strOrder;
    std::optional<PlaceT> m_place;
    bool m_bRegion = false;
};

}  // namespace ODM
