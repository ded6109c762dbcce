/*
 * Puts together the SQL that selects the records of one kind. The constructor chooses the tables,
 * in which o is the object, t the technical point and r the point result or measurement; the Where
 * methods add conditions, SetOrder adds the order, and Prepare makes a statement of it. Conditions
 * and their values are kept in two lists in the order of the calls, and values are bound by
 * position, so the two must grow together. An alias may be used only if the kind or a method has
 * brought in its table.
 */
#include "ODM_DbQuery.h"

#include "ODM_DbApplication.h"
#include "ODM_DbKind.h"

#include <limits>
#include <string_view>

namespace ODM {
namespace {

std::string FieldValue(const char* key, const std::string& object = "o.id")
{
    // Key and object go into the text as they are, so they have to be constants or SQL made here.
    // The object can be such a subquery itself.
    return "(SELECT value FROM field WHERE object = " + object + " AND key = '" + key + "')";
}

template <class NumbersT>
std::string List(const NumbersT& numbers)
{
    std::string list;
    for (const int number : numbers) {
        // 1, 2 and 3 give "(1, 2, 3)". The opening bracket comes with the first number, so there
        // has to be one.
        list += (list.empty() ? "(" : ", ") + std::to_string(number);
    }
    return list + ")";
}

/// Puts values in the place of these words, each of which the text has once.
std::string Fill(std::string text, std::initializer_list<std::pair<std::string_view, std::string>> words)
{
    for (const auto& [word, value] : words) {
        // The first place of each word is replaced, in the order of the list, so a value must not
        // contain a word that comes later. For a word that isn't in the text, replace throws
        // std::out_of_range.
        text.replace(text.find(word), word.size(), value);
    }
    return text;
}

}  // namespace

DbQueryC::DbQueryC(int kind, DbExtentC::ScopeT scope, unsigned scopeId) : m_iKind(kind), m_scope(scope)
{
    const bool owned = scope == DbExtentC::ES_Owner;
    if (kind == DK_TechnicalPoint) {
        // The object table is not joined for technical points. Their conditions have to use t.
        m_strTables = "technical_point t";
    } else if (kind == DK_PointResult || kind == DK_Measurement) {
        // Both tables get the alias r, so that r.id and r.application serve either kind.
        const std::string table = kind == DK_PointResult ? "point_result r" : "measurement r";
        // Written in the order in which they are best read; what a query doesn't need, SQLite leaves out.
        m_strTables =
            owned ? "object o CROSS JOIN " + table + " ON r.id = o.id" : table + " LEFT JOIN object o ON o.id = r.id";
        // A LEFT JOIN keeps records whose owner is no technical point; the columns of t are NULL
        // for them.
        m_strTables += " LEFT JOIN technical_point t ON t.id = o.owner";
    } else {
        // SQLite would rather read the whole table in the order of ids than sort a few records.
        m_strTables = owned ? "object o INDEXED BY object_owner" : "object o INDEXED BY object_name";
        // INDEXED BY makes SQLite refuse the statement if the index doesn't exist or can't be
        // used, so the names of the indexes must agree with those in the job.
        Where("o.kind = " + std::to_string(kind) + " AND o.name NOT NULL");
    }
    switch (scope) {
        case DbExtentC::ES_Job:
            // A code instance with an owner belongs to that object and is found by the owner's
            // scope. The list for the job has those that stand alone.
            if (kind == DK_CodeInstance) {
                Where("o.owner IS NULL");
            }
            break;
        case DbExtentC::ES_Owner:
            Where("o.owner = ?", scopeId);
            break;
        case DbExtentC::ES_Point:
            // Needs t, so this scope is for the kinds for which HasPoint is true.
            Where("t.point = ?", scopeId);
            break;
        case DbExtentC::ES_Application:
            // Needs r, which point results and measurements have.
            Where("r.application = ?", scopeId);
            break;
    }
}

bool DbQueryC::HasPoint() const
{
    // These are the kinds whose tables include t.
    return m_iKind == DK_TechnicalPoint || m_iKind == DK_PointResult || m_iKind == DK_Measurement;
}

const char* DbQueryC::GetApplicationColumn() const
{
    switch (m_iKind) {
        case DK_Application:
            return "o.id";
        case DK_TechnicalPoint:
            return "t.application";
        case DK_PointResult:
        case DK_Measurement:
            return "r.application";
        default:
            // Callers have to expect null: records of the other kinds have no column for an
            // application.
            return nullptr;
    }
}

const char* DbQueryC::GetId() const
{
    switch (m_iKind) {
        case DK_TechnicalPoint:
            return "t.id";
        case DK_PointResult:
        case DK_Measurement:
            return "r.id";
        default:
            return "o.id";
    }
}

std::string DbQueryC::GetTime() const
{
    switch (m_iKind) {
        // A measurement has the time of its technical point, whereas a point result has its own.
        case DK_TechnicalPoint:
        case DK_Measurement:
            return "t.time";
        case DK_PointResult:
            return "r.time";
        case DK_Setup:
        case DK_Correction:
        case DK_CodeInstance:
            return FieldValue(".Time");
        case DK_Code:
        case DK_Feature:
        case DK_Layer:
        case DK_Terrain:
            return FieldValue(".ModificationTime");
        case DK_ImageInstance:
            // An instance has no time itself. The inner query gives the id of its picture, the
            // outer one the time stamp of that.
            return FieldValue(".TimeStamp", FieldValue(".Image"));
        default:
            return FieldValue(".TimeStamp");
    }
}

std::string DbQueryC::GetCode()
{
    // Gives the id of the code, not its name. If there are several code instances for the owner,
    // the one with the smallest id decides.
    return std::string(
               "(SELECT f.value FROM object c JOIN field f ON f.object = c.id AND f.key = '.Code' "
               "WHERE c.owner = ") +
           CODE_OWNER + " AND c.kind = 13 ORDER BY c.id LIMIT 1)";
}

// The first branch that fits decides, so their order matters: a point of class 30 with status 2 is
// a mean (2) and not part of a series (6). An application type that the inner CASE doesn't know
// gives NULL, and coalesce goes on to ask whether the point was staked out. With ofAll, SQLite can
// collect the staked points once and look each point up among them; otherwise the results of the
// one point are searched.
std::string DbQueryC::GetPurpose(bool ofAll)
{
    // In numbers of PurposeT, from those of CoordinateClassT, StatusT, ApplTypeT and KindT.
    return Fill(R"sql((CASE
WHEN t.class = 15 OR t.class = 45 THEN  -- control, estimated
  CASE (SELECT value FROM field WHERE object = t.application AND key = '.ApplType')
  WHEN 15030 THEN  -- Farwatch: the copy that belongs to a set, but not what its results were stored for
    CASE (SELECT name FROM object WHERE id = t.application) WHEN '$RESULTS' THEN 0 ELSE 6 END
  ELSE 0 END  -- known
WHEN t.class = 25 THEN 1  -- station
WHEN t.class = 30 THEN 2  -- mean
WHEN t.class = 50 OR t.status & 2 THEN 6  -- series: without coordinates, levelled
ELSE coalesce(
  (SELECT CASE
    WHEN value IN $RUNS THEN 6  -- series
    WHEN value = 15036 THEN  -- Quarrant: for the office with the total station, points with the receiver
      CASE (SELECT value FROM field WHERE object = t.application AND key = '.Kind') WHEN 2 THEN 5 ELSE 3 END
    END FROM field WHERE object = t.application AND key = '.ApplType'),
  CASE WHEN $STAKED THEN 4 ELSE 3 END)  -- peg, point
END))sql",
                {{"$RESULTS", DbApplicationC::MONITORING_RESULTS},
                 {"$RUNS", List(DbApplicationC::RUNS)},
                 {"$STAKED", ofAll ? "t.id IN (SELECT owner FROM object WHERE kind = 4 AND name = 'Stakeout')"
                                   : "EXISTS(SELECT 1 FROM object WHERE owner = t.id AND name = 'Stakeout')"}});
}

void DbQueryC::WhereNoRound()
{
    // IS NOT TRUE keeps points for which the test gives NULL, as with class 20 and no application.
    // A plain NOT would leave NULL as it is and drop them. Points of other classes, such as means,
    // stay even if they come from a run.
    Where(Fill(R"sql((t.class IN (20, 35, 40) AND t.application IN (
SELECT a.id FROM object a JOIN field f ON f.object = a.id AND f.key = '.ApplType'
WHERE a.kind = 3 AND a.name NOT NULL AND f.value IN $RUNS)) IS NOT TRUE)sql",
               {{"$RUNS", List(DbApplicationC::RUNS)}}));
}

void DbQueryC::BeginWith(const std::string& table, const std::string& condition)
{
    // Replaces the tables chosen by the constructor but keeps its conditions, so it suits kinds
    // that use o alone and has to come before methods that add tables. CROSS JOIN makes SQLite
    // read the given table first. The condition comes without values, so it must not have a
    // question mark.
    m_strTables = table + " CROSS JOIN object o";
    Where(condition);
}

void DbQueryC::WhereRegion(int system, double northMin, double eastMin, double northMax, double eastMax)
{
    // An area and a place can both ask for this join, but the alias d may be in the tables just
    // once.
    if (!m_bRegion) {
        m_strTables += " JOIN object d ON d.id = t.id";
        m_bRegion = true;
    }
    // Two ranges overlap if each begins before the other ends, hence the maximum goes with the
    // lower bound. For north 100 to 200, an entry from 190 to 210 passes and one from 201 to 210
    // does not. Entries in the index are rounded outwards, so a hit can lie slightly outside.
    Where(
        "t.id IN (SELECT id FROM region WHERE system0 <= ? AND system1 >= ? AND north0 <= ? AND north1 >= ? AND "
        "east0 <= ? AND east1 >= ?)",
        system, system, northMax, northMin, eastMax, eastMin);
}

void DbQueryC::WherePlace()
{
    constexpr double everywhere = std::numeric_limits<double>::infinity();
    if (m_place) {
        // The infinite area excludes no position. What remains is the condition that the point has
        // an entry in the system of the place.
        WhereRegion(m_place->m_iSystem, -everywhere, -everywhere, everywhere, everywhere);
    }
}

void DbQueryC::WhereId(unsigned id)
{
    Where(GetId() + std::string(" = ?"), id);
}

void DbQueryC::WhereStored(DbStoreC& store)
{
    // The last id is read once, now. Records added with higher ids while the hits are being read
    // do not turn up among them.
    Where(GetId() + std::string(" <= ?"), store.GetLastId());
}

bool DbQueryC::IsLike(const DbQueryC& other) const
{
    // The order itself is not compared. Sorting technical points by name does count, though,
    // because it changes tables and conditions.
    return m_strTables == other.m_strTables && m_conditions == other.m_conditions && m_values == other.m_values;
}

// To be called once, after the tables are settled: sorting technical points by name puts another
// table in front of them, and a second call would add it again.
void DbQueryC::SetOrder(const DbSortCriterionC& order)
{
    // Pictures and scans are always listed by time.
    const bool timeOnly = m_iKind == DK_Image || m_iKind == DK_ImageInstance || m_iKind == DK_Scan;
    std::string key;
    switch (timeOnly ? int{DbSortCriterionC::SC_Time} : order.GetKey()) {
        case DbSortCriterionC::SC_Name:
            if (m_iKind == DK_TechnicalPoint) {
                // The index of the point ids gives the order, so the first hits come at once.
                m_strTables = "object p INDEXED BY object_name CROSS JOIN " + m_strTables;
                // Each hit is now reached through its point id p, so the order of the names comes
                // from reading that index and not from a sort.
                Where("p.kind = 1 AND p.name NOT NULL AND t.point = p.id");
                key = "p.name";
            } else {
                // Measurements have no name and are sorted by that of their point. For a point
                // result, o.name is the role.
                key = m_iKind == DK_Measurement ? "(SELECT name FROM object WHERE id = t.point)" : "o.name";
            }
            break;
        case DbSortCriterionC::SC_Time:
            key = GetTime();
            break;
        case DbSortCriterionC::SC_Code:
            // Kinds without a point leave the key empty and are sorted by id.
            key = HasPoint() ? "(SELECT name FROM object WHERE id = " + GetCode() + ")" : "";
            break;
        default:
            break;
    }
    const char* direction = order.IsDescending() ? " DESC" : "";
    // The id settles ties, so that equal keys come in the same order each time. The direction
    // belongs to the key: names descending give "o.name DESC, o.id". Without a key it applies to
    // the id.
    m_strOrder = key.empty() ? std::string(GetId()) + direction : key + direction + ", " + GetId();
}

std::unique_ptr<DbStatementC> DbQueryC::Prepare(DbStoreC& store, const std::string& result,
                                                const std::string& order) const
{
    std::string sql = "SELECT " + result + " FROM " + m_strTables;
    const char* conjunction = " WHERE ";
    // The first condition follows WHERE, the others AND. Their order has to stay that of the
    // calls, because the values below are bound one after the other to the question marks.
    for (const std::string& condition : m_conditions) {
        sql += conjunction + condition;
        conjunction = " AND ";
    }
    auto statement = std::make_unique<DbStatementC>(store, sql + order);
    for (const ValueT& value : m_values) {
        // The visit picks the Bind for the type that the value has. Neither result nor order may
        // have question marks; one in the result would take the first value.
        std::visit([&statement](const auto& bound) { statement->Bind(bound); }, value);
    }
    return statement;
}

std::unique_ptr<DbStatementC> DbQueryC::Select(DbStoreC& store) const
{
    // Nothing is read yet: the hits come one by one as the caller steps through the statement.
    return Prepare(store, GetId(), m_strOrder.empty() ? "" : " ORDER BY " + m_strOrder);
}

std::unique_ptr<DbStatementC> DbQueryC::SelectTimes(DbStoreC& store) const
{
    // Uses t whatever the kind, so it is meant for technical points and for kinds that join them.
    return Prepare(store, "t.id, t.time", " ORDER BY t.id");
}

int DbQueryC::Count(DbStoreC& store) const
{
    // The order is left out, as it would not change the number.
    const auto statement = Prepare(store, "count(*)", "");
    return statement->Step() ? static_cast<int>(statement->GetInteger(0)) : 0;
}

unsigned DbQueryC::GetFirst(DbStoreC& store) const
{
    // This is the smallest id, whatever SetOrder was given. Without hits, min still gives a row,
    // with NULL in it, which SQLite reads as the number 0.
    const auto statement = Prepare(store, std::string("min(") + GetId() + ")", "");
    return statement->Step() ? statement->GetId() : 0;
}

}  // namespace ODM
