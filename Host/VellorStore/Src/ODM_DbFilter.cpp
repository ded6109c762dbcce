/*
 * Turns filter objects into SQL conditions on a query. Each Restrict first checks whether the
 * query is of a kind that has the column it needs, and otherwise leaves the query as it is, so one
 * filter can be handed to different kinds of queries. A filter list passes the same query through
 * its filters in turn, and their conditions add up. Values are mostly bound as parameters; masks,
 * keys and lists of numbers are written into the text. The position filter differs: it only notes
 * a place, and the reader of the query decides how to use it.
 */
#include "ODM_DbFilter.h"

#include "GMP_GeometryBase.h"
#include "GMP_Undefined.h"
#include "ODM_DbApplicationTypeFilter.h"
#include "ODM_DbFeatureTypeFilter.h"
#include "ODM_DbImgImageInstance.h"
#include "ODM_DbImgInstOwnerFilter.h"
#include "ODM_DbPointResRolenameFilter.h"
#include "ODM_DbQuery.h"
#include "ODM_DbTechPointAnnotationFilter.h"
#include "ODM_DbTechPointClassFilter.h"
#include "ODM_DbTechPointCodeFilter.h"
#include "ODM_DbTechPointIdFilter.h"
#include "ODM_DbTechPointIdRangeFilter.h"
#include "ODM_DbTechPointNumberRangeFilter.h"
#include "ODM_DbTechPointPositionFilter.h"
#include "ODM_DbTechPointPurposeFilter.h"
#include "ODM_DbTechPointRegionFilter.h"
#include "ODM_DbTechPointStatusFilter.h"
#include "ODM_DbTechPointTimeRangeFilter.h"
#include "ODM_DbTechnicalPoint.h"
#include "ODM_DbTechnicalPointFilterList.h"
#include "SDI_Position.h"

#include <algorithm>

namespace ODM {
namespace {

/// "(15, 35)"; written out, so that SQLite can use its index.
template <class TestT>
std::string ListNumbers(int first, int last, TestT test)
{
    // Both ends belong to the range. If no number passes, the result is "()", which SQLite accepts
    // as a list that nothing is in.
    std::string list;
    for (int number = first; number <= last; ++number) {
        if (test(number)) {
            list += (list.empty() ? "" : ", ") + std::to_string(number);
        }
    }
    return "(" + list + ")";
}

// Translates a geometry type into its bit in the mask of wanted types. A mask of 0 means the type
// can't be asked for by itself. In the default branch types above 13 move down by one bit: 5 gives
// 1 << 5 = 0x20, while 15 gives 1 << 14 = 0x4000.
unsigned GetGeometryMask(int type)
{
    switch (type) {
        case GMP::GeometryBaseC::GT_MultipointCurve:
            return 0;
        case 7:
            return 0x20;
        case GMP::GeometryBaseC::GT_Bloss:
            return 0x20000;
        default:
            return 1U << (type > 13 ? type - 1 : type);
    }
}

// All bits set, so that it wins when the classes of several purposes are joined with OR: one
// purpose without fixed classes lifts the restriction by class.
constexpr unsigned ANY_CLASS = ~0U;

/// Of which points for this purpose are.
unsigned GetClasses(DbTechnicalPointC::PurposeT purpose)
{
    switch (purpose) {
        case DbTechnicalPointC::PU_Known:
            return SDI::PositionC::CCF_Control | SDI::PositionC::CCF_Estimated;
        case DbTechnicalPointC::PU_Station:
            return SDI::PositionC::CCF_Reference;
        case DbTechnicalPointC::PU_Mean:
            return SDI::PositionC::CCF_Averaged;
        default:
            return ANY_CLASS;
    }
}

}  // namespace

void DbTechnicalPointFilterListC::Add(const DbFilterC* filter)
{
    if (filter != nullptr) {
        // The empty deleter leaves the filter with the caller, who must keep it alive as long as
        // the list is used. The overload for unique_ptr takes ownership instead.
        m_filters.emplace_back(filter, [](const DbFilterC*) {});
    }
}

void DbTechnicalPointFilterListC::Add(std::unique_ptr<DbFilterC> filter)
{
    if (filter != nullptr) {
        m_filters.push_back(std::move(filter));
    }
}

void DbTechnicalPointFilterListC::Restrict(DbQueryC& query) const
{
    for (const auto& filter : m_filters) {
        filter->Restrict(query);
    }
}

void DbTechPointStatusFilterC::Restrict(DbQueryC& query) const
{
    if (query.HasPoint()) {
        // In SQLite & binds tighter than =, so no parentheses are needed. With 1 to be set and 4
        // to be clear the test is status & 5 = 1: status 3 passes, 5 and 2 do not.
        query.Where("t.status & " + std::to_string(m_uSet | m_uClear) + " = " + std::to_string(m_uSet));
    }
}

void DbTechPointClassFilterC::Restrict(DbQueryC& query) const
{
    // A mask of 0 stands for no restriction, not for no class; the purpose filter relies on this.
    if (m_uClasses != 0 && query.HasPoint()) {
        query.Where("t.class IN " +
                    ListNumbers(SDI::PositionC::CC_Control, SDI::PositionC::CC_None, [this](int number) {
                        return (DbTechnicalPointC::GetClassMask(number) & m_uClasses) != 0;
                    }));
    }
}

void DbTechPointPurposeFilterC::Restrict(DbQueryC& query) const
{
    using PointT = DbTechnicalPointC;
    if (!query.HasPoint()) {
        return;
    }
    // Rounds can be left out early only when series are not among the wanted purposes.
    if (query.IsOfJob() && std::ranges::find(m_purposes, PointT::PU_Series) == m_purposes.end()) {
        query.WhereNoRound();
    }
    // By class first, for which there is an index: a watched prism has a hundred thousand rounds.
    unsigned classes = 0;
    for (const PointT::PurposeT purpose : m_purposes) {
        classes |= GetClasses(purpose);
    }
    // This only narrows the search; the condition on the purpose below decides. ANY_CLASS becomes
    // 0, which the class filter takes as no restriction. An empty list of purposes also gives 0
    // here, but then "IN ()" below lets nothing through.
    DbTechPointClassFilterC(classes == ANY_CLASS ? 0 : classes).Restrict(query);
    query.Where(DbQueryC::GetPurpose(query.IsOfJob()) + " IN " +
                ListNumbers(PointT::PU_Known, PointT::PU_Series, [this](int purpose) {
                    return std::ranges::find(m_purposes, purpose) != m_purposes.end();
                }));
}

void DbTechPointIdFilterC::Restrict(DbQueryC& query) const
{
    if (query.HasPoint()) {
        // The name belongs to the point's entry in the object table, to which t.point refers. If
        // no such name exists, the subquery is NULL and nothing matches. A query for point ids
        // reads that table itself and compares the name directly.
        query.Where("t.point = (SELECT id FROM object WHERE kind = 1 AND name = ?)", m_strPointId);
    } else if (query.GetKind() == DK_PointId) {
        query.Where("o.name = ?", m_strPointId);
    }
}

void DbTechPointIdRangeFilterC::Restrict(DbQueryC& query) const
{
    // Either limit may be empty, which leaves that side open, and both limits belong to the range.
    // Names compare as text, so "10" comes before "9"; the number range filter is the one that
    // counts.
    const std::string id = query.GetKind() == DK_PointId ? "o.id" : "t.point";
    if (!query.HasPoint() && query.GetKind() != DK_PointId) {
        return;
    }
    // Bytes of UTF-8 have the order of the characters.
    if (!m_strFrom.IsEmpty()) {
        query.Where(id + " IN (SELECT id FROM object WHERE kind = 1 AND name >= ?)", m_strFrom);
    }
    if (!m_strTo.IsEmpty()) {
        query.Where(id + " IN (SELECT id FROM object WHERE kind = 1 AND name <= ?)", m_strTo);
    }
}

void DbTechPointNumberRangeFilterC::Restrict(DbQueryC& query) const
{
    if (!query.HasPoint()) {
        return;
    }
    // numbered_order gives the sign of the comparison, so ">= 0" keeps names at or behind the
    // lower limit. From "9" on, "10" is included. The function runs for the names one by one, as
    // an index by name has a different order.
    const std::string isInRange = "t.point IN (SELECT id FROM object WHERE kind = 1 AND numbered_order(name, ?) ";
    if (!m_strFrom.IsEmpty()) {
        query.Where(isInRange + ">= 0)", m_strFrom);
    }
    if (!m_strTo.IsEmpty()) {
        query.Where(isInRange + "<= 0)", m_strTo);
    }
}

void DbTechPointTimeRangeFilterC::Set(double from, double to)
{
    m_dFrom = from;
    m_dTo = to;
}

void DbTechPointTimeRangeFilterC::Restrict(DbQueryC& query) const
{
    // Both ends count. There is no test for points, since the query itself names the time column
    // that suits its kind.
    query.Where(query.GetTime() + " BETWEEN ? AND ?", m_dFrom, m_dTo);
}

void DbTechPointAnnotationFilterC::Restrict(DbQueryC& query) const
{
    if (query.HasPoint()) {
        // Written out, since the index knows only one key.
        const std::string key = "'_an" + std::to_string(m_iIndex) + "'";
        if (m_eMatch == AM_Beginning) {
            // A list of all would take long: from the newest one on each point is looked at.
            const std::string begins = "key = " + key + " AND value >= ? AND value < ? || char(0x10FFFF)";
            // If no annotation begins with the text, max gives NULL and no point passes.
            query.Where("t.id <= (SELECT max(object) FROM field WHERE " + begins + ")", m_strText, m_strText);
            query.Where("EXISTS (SELECT 1 FROM field WHERE object = t.id AND " + begins + ")", m_strText, m_strText);
            return;
        }
        const std::string text =
            m_eMatch == AM_End ? "substr(value, -" + std::to_string(m_strText.GetLength()) + ")" : "value";
        // Only the match of the whole text is exact. The others compare without regard to case,
        // and the 0 asks same_letters for equality instead of a beginning.
        const std::string matches = m_eMatch == AM_Whole ? "value = ?" : "same_letters(" + text + ", ?, 0)";
        query.Where("t.id IN (SELECT object FROM field WHERE key = " + key + " AND " + matches + ")", m_strText);
    }
}

void DbTechPointCodeFilterC::Restrict(DbQueryC& query) const
{
    if (!query.HasPoint()) {
        return;
    }
    const std::string code = DbQueryC::GetCode();
    // A null code asks for points whose code is not disabled. Points without any code pass too,
    // since no field row belongs to a NULL object.
    if (m_code.IsNull()) {
        query.Where("NOT EXISTS(SELECT 1 FROM field WHERE object = " + code + " AND key = '.Flags' AND value & ?)",
                    unsigned{DbCodeDescriptorC::CF_Disabled});
    } else {
        query.Where(code + " = ?", m_code.GetUniqueId());
    }
}

DbTechPointRegionFilterC::DbTechPointRegionFilterC(const SDI::CoordinatePointC& low, const SDI::CoordinatePointC& high)
    : m_dLow{low.GetNorthing(), low.GetEasting(), low.GetHeight()},
      m_dHigh{high.GetNorthing(), high.GetEasting(), high.GetHeight()}
{
}

void DbTechPointRegionFilterC::Restrict(DbQueryC& query) const
{
    if (!query.HasPoint()) {
        return;
    }
    // The index is rounded outwards, so each hit is tested with its own coordinates.
    query.WhereRegion(SDI::CrsC::CS_Grid, m_dLow[0], m_dLow[1], m_dHigh[0], m_dHigh[1]);
    query.Where("coordinate(d.data, 0) BETWEEN ? AND ?", m_dLow[0], m_dHigh[0]);
    query.Where("coordinate(d.data, 1) BETWEEN ? AND ?", m_dLow[1], m_dHigh[1]);
    // A height that is NULL makes BETWEEN give NULL, which coalesce turns into 1: such a point is
    // judged by its plan position alone. Northing and easting have no such exception.
    query.Where("coalesce(coordinate(d.data, 2) BETWEEN ? AND ?, 1)", m_dLow[2], m_dHigh[2]);
}

DbTechPointPositionFilterC::DbTechPointPositionFilterC(const SDI::PositionC& place)
    : m_iSystem(place.GetCRS().GetSystemKind()), m_dNorth(place.GetNorthing()), m_dEast(place.GetEasting())
{
}

bool DbTechPointPositionFilterC::IsValid() const
{
    return !GMP::IsNAN(m_dNorth) && !GMP::IsNAN(m_dEast);
}

void DbTechPointPositionFilterC::Restrict(DbQueryC& query) const
{
    if (query.HasPoint() && IsValid()) {
        // Adds no condition yet. DbHitListC either searches outwards from this place or turns it
        // into a condition with WherePlace.
        query.SetPlace({m_iSystem, m_dNorth, m_dEast});
    }
}

void DbApplicationTypeFilterC::Restrict(DbQueryC& query) const
{
    if (const char* application = query.GetApplicationColumn()) {
        query.Where(
            "(SELECT value FROM field WHERE object = " + std::string(application) + " AND key = '.ApplType') = ?",
            m_iType);
    }
}

void DbPointResRolenameFilterC::Restrict(DbQueryC& query) const
{
    if (query.GetKind() == DK_PointResult) {
        query.Where("o.kind = 4 AND o.name = ?", m_strRole);
    }
}

void DbImgInstOwnerFilterC::Restrict(DbQueryC& query) const
{
    if (query.GetKind() == DK_ImageInstance) {
        const int type = m_iOwnerKind == DbImgImageInstanceC::IOT_POINT ? API::VT_Point : API::VT_Feature;
        // Starting from the owner fields lets the search go from the owner to its images. The type
        // has to be compared along with the number, because the number alone does not tell a point
        // from a feature.
        query.BeginWith("field w", "o.id = w.object AND w.key = '.Owner'");
        query.Where("w.type = ? AND w.value = ?", type, m_uOwnerId);
    }
}

void DbFeatureTypeFilterC::Restrict(DbQueryC& query) const
{
    // When all sixteen low bits are set no condition is added, so types with mask 0 or with a bit
    // above these come through as well. A mask of 0 likewise means no restriction.
    constexpr unsigned all = 0xFFFF;
    if (query.GetKind() == DK_Feature && m_uTypes != 0 && (m_uTypes & all) != all) {
        query.Where("(SELECT value FROM field WHERE object = o.id AND key = '.GeometryType') IN " +
                    ListNumbers(GMP::GeometryBaseC::GT_Point, GMP::GeometryBaseC::GT_Bloss,
                                [this](int type) { return (GetGeometryMask(type) & m_uTypes) != 0; }));
    }
}

}  // namespace ODM
