#include "ODM_DbQuery.h"

#include "ODM_DbKind.h"
#include "ODM_DbTechnicalPoint.h"
#include "SDI_Position.h"

#include <array>
#include <limits>

namespace ODM {
namespace {

std::string FieldValue(const char* key, const std::string& object = "o.id")
{
    return "(SELECT value FROM field WHERE object = " + object + " AND key = '" + key + "')";
}

template <class NumbersT>
std::string List(const NumbersT& numbers)
{
    std::string list;
    for (const int number : numbers) {
        list += (list.empty() ? "(" : ", ") + std::to_string(number);
    }
    return list + ")";
}

/// One case of a CASE, and its end.
std::string When(int value, const std::string& result)
{
    return " WHEN " + std::to_string(value) + " THEN " + result;
}

std::string Else(const std::string& result)
{
    return " ELSE " + result + " END";
}

}  // namespace

DbQueryC::DbQueryC(int kind, DbExtentC::ScopeT scope, unsigned scopeId) : m_iKind(kind), m_scope(scope)
{
    const bool owned = scope == DbExtentC::ES_Owner;
    if (kind == DK_TechnicalPoint) {
        m_strTables = "technical_point t";
    } else if (kind == DK_PointResult || kind == DK_Measurement) {
        const std::string table = kind == DK_PointResult ? "point_result r" : "measurement r";
        // Written in the order in which they are best read; what a query doesn't need, SQLite leaves out.
        m_strTables =
            owned ? "object o CROSS JOIN " + table + " ON r.id = o.id" : table + " LEFT JOIN object o ON o.id = r.id";
        m_strTables += " LEFT JOIN technical_point t ON t.id = o.owner";
    } else {
        // SQLite would rather read the whole table in the order of ids than sort a few records.
        m_strTables = owned ? "object o INDEXED BY object_owner" : "object o INDEXED BY object_name";
        Where("o.kind = " + std::to_string(kind) + " AND o.name NOT NULL");
    }
    switch (scope) {
        case DbExtentC::ES_Job:
            if (kind == DK_CodeInstance) {
                Where("o.owner IS NULL");
            }
            break;
        case DbExtentC::ES_Owner:
            Where("o.owner = ?", scopeId);
            break;
        case DbExtentC::ES_Point:
            Where("t.point = ?", scopeId);
            break;
        case DbExtentC::ES_Application:
            Where("r.application = ?", scopeId);
            break;
    }
}

bool DbQueryC::HasPoint() const
{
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
            return FieldValue(".TimeStamp", FieldValue(".Image"));
        default:
            return FieldValue(".TimeStamp");
    }
}

std::string DbQueryC::GetCode()
{
    return std::string(
               "(SELECT f.value FROM object c JOIN field f ON f.object = c.id AND f.key = '.Code' "
               "WHERE c.owner = ") +
           CODE_OWNER + " AND c.kind = 13 ORDER BY c.id LIMIT 1)";
}

std::string DbQueryC::GetPurpose(bool ofAll)
{
    using UserT = DbApplicationC;
    using PositionT = SDI::PositionC;
    constexpr int levelled = DbTechnicalPointC::TS_Levelled;

    const std::string point = std::to_string(DbTechnicalPointC::PU_Point);
    const std::string series = std::to_string(DbTechnicalPointC::PU_Series);
    const std::string known = std::to_string(DbTechnicalPointC::PU_Known);
    const std::string byUser = "CASE " + FieldValue(".ApplType", "t.application");
    // Copies that belong to a set, but not what its results were stored for.
    const std::string bySet = "CASE (SELECT name FROM object WHERE id = t.application) WHEN '" +
                              std::string(UserT::MONITORING_RESULTS) + "' THEN " + known + Else(series);
    const std::string given = byUser + When(UserT::AT_Farwatch, bySet) + Else(known);
    const std::string byOffice = "CASE " + FieldValue(".Kind", "t.application") +
                                 When(UserT::RK_TotalStation, std::to_string(DbTechnicalPointC::PU_Office)) +
                                 Else(point);
    const std::string isStakeout = "r.name = '" + std::string(DbTechnicalPointC::STAKEOUT) + "')";
    const std::string bySurveyor = (ofAll ? "CASE t.id IN (SELECT r.owner FROM object r WHERE r.kind = 4 AND "
                                          : "CASE EXISTS(SELECT 1 FROM object r WHERE r.owner = t.id AND ") +
                                   isStakeout + When(1, std::to_string(DbTechnicalPointC::PU_Peg)) + Else(point);
    std::string measured = byUser;
    for (const int run : UserT::RUNS) {
        measured += When(run, series);
    }
    measured += When(UserT::AT_Quarrant, byOffice) + Else(bySurveyor);
    return "(CASE t.class" + When(PositionT::CC_Control, given) + When(PositionT::CC_Estimated, given) +
           When(PositionT::CC_Reference, std::to_string(DbTechnicalPointC::PU_Station)) +
           When(PositionT::CC_Averaged, std::to_string(DbTechnicalPointC::PU_Mean)) + When(PositionT::CC_None, series) +
           Else("CASE t.status & " + std::to_string(levelled) + When(levelled, series) + Else(measured)) + ")";
}

void DbQueryC::WhereNoRound()
{
    using PositionT = SDI::PositionC;
    constexpr std::array measured{PositionT::CC_Adjusted, PositionT::CC_Measured, PositionT::CC_Navigated};

    Where(
        "(t.application IN (SELECT a.id FROM object a JOIN field f ON f.object = a.id AND f.key = '.ApplType' "
        "WHERE a.kind = 3 AND a.name NOT NULL AND f.value IN " +
        List(DbApplicationC::RUNS) + ") AND t.class IN " + List(measured) + ") IS NOT TRUE");
}

void DbQueryC::BeginWith(const std::string& table, const std::string& condition)
{
    m_strTables = table + " CROSS JOIN object o";
    Where(condition);
}

void DbQueryC::WhereRegion(int system, double northMin, double eastMin, double northMax, double eastMax)
{
    if (!m_bRegion) {
        m_strTables += " JOIN object d ON d.id = t.id";
        m_bRegion = true;
    }
    Where(
        "t.id IN (SELECT id FROM region WHERE system0 <= ? AND system1 >= ? AND north0 <= ? AND north1 >= ? AND "
        "east0 <= ? AND east1 >= ?)",
        system, system, northMax, northMin, eastMax, eastMin);
}

void DbQueryC::WherePlace()
{
    constexpr double everywhere = std::numeric_limits<double>::infinity();
    if (m_place) {
        WhereRegion(m_place->m_iSystem, -everywhere, -everywhere, everywhere, everywhere);
    }
}

void DbQueryC::WhereId(unsigned id)
{
    Where(GetId() + std::string(" = ?"), id);
}

void DbQueryC::WhereStored(DbStoreC& store)
{
    Where(GetId() + std::string(" <= ?"), store.GetLastId());
}

bool DbQueryC::IsLike(const DbQueryC& other) const
{
    return m_strTables == other.m_strTables && m_conditions == other.m_conditions && m_values == other.m_values;
}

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
                Where("p.kind = 1 AND p.name NOT NULL AND t.point = p.id");
                key = "p.name";
            } else {
                key = m_iKind == DK_Measurement ? "(SELECT name FROM object WHERE id = t.point)" : "o.name";
            }
            break;
        case DbSortCriterionC::SC_Time:
            key = GetTime();
            break;
        case DbSortCriterionC::SC_Code:
            key = HasPoint() ? "(SELECT name FROM object WHERE id = " + GetCode() + ")" : "";
            break;
        default:
            break;
    }
    const char* direction = order.IsDescending() ? " DESC" : "";
    m_strOrder = key.empty() ? std::string(GetId()) + direction : key + direction + ", " + GetId();
}

std::unique_ptr<DbStatementC> DbQueryC::Prepare(DbStoreC& store, const std::string& result,
                                                const std::string& order) const
{
    std::string sql = "SELECT " + result + " FROM " + m_strTables;
    const char* conjunction = " WHERE ";
    for (const std::string& condition : m_conditions) {
        sql += conjunction + condition;
        conjunction = " AND ";
    }
    auto statement = std::make_unique<DbStatementC>(store, sql + order);
    for (const ValueT& value : m_values) {
        std::visit([&statement](const auto& bound) { statement->Bind(bound); }, value);
    }
    return statement;
}

std::unique_ptr<DbStatementC> DbQueryC::Select(DbStoreC& store) const
{
    return Prepare(store, GetId(), m_strOrder.empty() ? "" : " ORDER BY " + m_strOrder);
}

std::unique_ptr<DbStatementC> DbQueryC::SelectTimes(DbStoreC& store) const
{
    return Prepare(store, "t.id, t.time", " ORDER BY t.id");
}

int DbQueryC::Count(DbStoreC& store) const
{
    const auto statement = Prepare(store, "count(*)", "");
    return statement->Step() ? static_cast<int>(statement->GetInteger(0)) : 0;
}

unsigned DbQueryC::GetFirst(DbStoreC& store) const
{
    const auto statement = Prepare(store, std::string("min(") + GetId() + ")", "");
    return statement->Step() ? statement->GetId() : 0;
}

}  // namespace ODM
