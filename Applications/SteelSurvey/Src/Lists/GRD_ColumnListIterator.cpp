/*
 * Walks through a vector of columns that belongs to the caller and gives each row a key, icons and
 * its database point. Keys tie it together: FormatColumnKey makes them for rows, FormatObjectKey
 * for selected objects, and FindItem turns one back into a position, so all of them must agree on
 * the format. Delete removes the points from the job first and the rows from the shared vector
 * afterwards. SetVector has to come before any search or deletion.
 */
#include "GRD_ColumnListIterator.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_DBCommonFunctions.h"
#include "ABL_PointMean.h"
#include "API_Assert.h"
#include "GLL_SelectionItem.h"
#include "GRD_AppId.h"
#include "GUI_Resource.h"
#include "ODM_StoreWhole.h"
#include "SDI_Position.h"

#include <algorithm>

namespace GRD {
namespace {

using ABL::AppSystemInfoC;

ODM::DbDatabaseC* GetJob(AppSystemInfoC::JobModeT mode)
{
    return AppSystemInfoC::Instance()->GetJobDatabase(mode);
}

StringC MakeKey(bool isDesign, unsigned id)
{
    return StringC((isDesign ? "1#" : "0#") + std::to_string(id));
}

const char* GetCornersIcon(const Column& column)
{
    // Indexed by the value of the subtype, so the order has to follow MeasureSubType. Without a
    // subtype the number of points decides: two points show as a face, and none or more than four
    // give no icon.
    constexpr const char* bySubType[] = {nullptr,           "ColumnCorners4",  "ColumnCorners3",
                                         "ColumnCorners2D", "ColumnCorners2F", "ColumnCornersIncomplete"};
    constexpr const char* byCount[] = {nullptr, "ColumnCornersIncomplete", "ColumnCorners2F", "ColumnCorners3",
                                       "ColumnCorners4"};
    const auto count = static_cast<std::size_t>(column.GetPointCount());
    return column.GetSubType() != MST_None ? bySubType[column.GetSubType()]
           : count < std::size(byCount)    ? byCount[count]
                                           : nullptr;
}

/// By how it was measured, else by its class.
const char* GetPointIcon(const ODM::DbTechnicalPointRefC& point)
{
    using PositionT = SDI::PositionC;
    const auto application = point->GetApplication();
    const StringC name = application.IsNull() ? StringC() : application->GetName();
    if (name == "GirderonColCalcCenterCorners") {
        return "Corner";
    }
    if (name == "GirderonColCalcCenterFlanges") {
        return "Flange";
    }
    switch (point->GetCoordinateClass()) {
        case PositionT::CC_Control:
            return "ControlPoint_256";
        case PositionT::CC_Adjusted:
            return "AdjustedPoint_256";
        case PositionT::CC_Reference:
            return "BasePoint_256";
        case PositionT::CC_Averaged:
            return "AveragePoint_256";
        case PositionT::CC_Measured:
            return "MeasuredPoint_256";
        case PositionT::CC_Navigated:
            return "NavigatedPoint_256";
        case PositionT::CC_Estimated:
            return "EstimatedPoint_256";
        default:
            return "IndefinitePoint";
    }
}

const char* GetIconName(const Column& column)
{
    switch (column.GetType()) {
        case Column::MT_Flanges:
            return column.GetPointCount() == 2 ? "ColumnFlanges" : "ColumnFlangesIncomplete";
        case Column::MT_Corners:
            return GetCornersIcon(column);
        case Column::MT_Design:
            return "ColumnDesign";
        case Column::MT_Single:
            return column.GetTechPoint().IsNull() ? nullptr : GetPointIcon(column.GetTechPoint());
        default:
            return nullptr;
    }
}

StringC GetIconUrl(const char* name)
{
    // The name may contain a folder: "State/ColumnDesignMissing" becomes
    // "TableIcons/State/ColumnDesignMissing.png".
    return GUI::GetAppResourceUrl(AT_AppId, StringC("TableIcons/") + name + ".png");
}

}  // namespace

// The jobs are compared once, here. An iterator keeps the answer for its lifetime, and copies take
// it over.
ColumnListIterator::ColumnListIterator()
    : m_bSameJob(GetJob(AppSystemInfoC::JM_MeasJob) == GetJob(AppSystemInfoC::JM_DataJob))
{
}

ColumnListIterator::ColumnListIterator(const ColumnListIterator& other)
    : VectorListIterator(), TechnicalPointRefCtrlI(), m_bSameJob(other.m_bSameJob)
{
    SetVector(other.m_pColumns);
}

void ColumnListIterator::SetVector(ColumnVecT* columns)
{
    // The base class has its own pointer, but FindItem and Delete work on the vector directly.
    // Both pointers must name the same vector, so it has to be set through this method.
    m_pColumns = columns;
    VectorListIterator::SetVector(columns);
}

void ColumnListIterator::FormatColumnKey(StringC& key, const Column& column) const
{
    // A column without a point leaves key as it was, which is why GetUniqueStr clears it first.
    if (const auto point = column.GetTechPoint(); VERIFY(!point.IsNull())) {
        key = MakeKey(column.GetType() == Column::MT_Design && !m_bSameJob, point.GetUniqueId());
    }
}

const StringC& ColumnListIterator::GetUniqueStr()
{
    m_strKey = {};
    if (!IsEmpty()) {
        FormatColumnKey(m_strKey, *GetCurrentItem());
    }
    // The reference is to a member that the next call overwrites; copy it to keep the key.
    return m_strKey;
}

bool ColumnListIterator::FindItem(const StringC& key)
{
    const std::size_t separator = key.ToUtf8().find('#');
    if (m_pColumns == nullptr || separator == std::string::npos) {
        return false;
    }
    const auto id = static_cast<unsigned>(std::strtoul(key.ToUtf8().c_str() + separator + 1, nullptr, 10));
    const auto found = std::ranges::find_if(*m_pColumns, [&](const ColumnPtrT& column) {
        StringC own;
        // The id alone is not enough, as both jobs may have a record 17: the whole text tells
        // "1#17" from "0#17". It also refuses "0#17x", from which strtoul reads 17 as well.
        return column->GetTechPoint().GetUniqueId() == id && (FormatColumnKey(own, *column), own == key);
    });
    if (found == m_pColumns->end()) {
        return false;
    }
    Reset();
    for (auto before = m_pColumns->begin(); before != found; ++before) {
        Advance();
    }
    EndNone();
    return true;
}

bool ColumnListIterator::SearchUnique(const StringC& key, bool reset)
{
    if (IsEmpty()) {
        return false;
    }
    // A miss leaves the current row alone unless reset is set. With reset, true doesn't prove that
    // the key was found; only an empty list still gives false.
    const bool isFound = FindItem(key);
    if (!isFound && reset) {
        Reset();
    }
    return isFound || reset;
}

bool ColumnListIterator::SearchAnyCase(const StringC& text, bool onlyBeginning)
{
    // The plain text goes first, and "#17" is tried only when "17" finds nothing.
    return VectorListIterator::SearchAnyCase(text, onlyBeginning) ||
           VectorListIterator::SearchAnyCase(StringC("#") + text, onlyBeginning);
}

std::vector<ODM::DbTechnicalPointRefC> ColumnListIterator::GetPoints() const
{
    // The current item is used unchecked, so the list must not be empty.
    auto points = GetCurrentItem()->GetMeasuredPoints();
    if (const auto point = GetCurrentItem()->GetTechPoint(); !point.IsNull() && point->IsInDB()) {
        const auto records = ABL::FindRecordsOfRow(point);
        points.insert(points.begin(), records.begin(), records.end());
    }
    return points;
}

bool ColumnListIterator::Delete()
{
    if (!VERIFY(!IsEmpty()) || !IsDeletable()) {
        return false;
    }
    // Collected before anything is deleted, since the same points decide afterwards which rows go.
    const auto points = GetPoints();
    const bool isDeleted = ODM::StoreWhole(GetTechnicalPointJvq(), [&points] {
        // Stops at the first point that can't be deleted, and then no row is removed. Points that
        // are null or not in the database count as done.
        return std::ranges::all_of(points, [](const ODM::DbTechnicalPointRefC& point) {
            return point.IsNull() || !point->IsInDB() ||
                   ABL::DBCommonFunctionsC::DeletePoint(point.GetDatabase(), point) == ABL::OD_DeleteSuccess;
        });
    });
    if (!isDeleted) {
        return false;
    }
    // The list may have its corners as well.
    const auto isGone = [&points](const ColumnPtrT& row) {
        return std::ranges::count(points, row->GetTechPoint()) > 0;
    };
    // Counted before erasing, while m_nIndex still fits the vector. With row 5 current and two
    // rows going before it, 5 - 2 - 1 = 2 is the last row left ahead of it. From row 0 the result
    // would be -1, hence the lower limit.
    const auto goneBefore = std::count_if(m_pColumns->begin(), m_pColumns->begin() + m_nIndex, isGone);
    m_nIndex = std::max(m_nIndex - static_cast<int>(goneBefore) - 1, 0);
    std::erase_if(*m_pColumns, isGone);
    return true;
}

bool ColumnListIterator::GetStateIcons(StringC& first, StringC& second)
{
    if (IsEmpty()) {
        return false;
    }
    const Column& column = *GetCurrentItem();
    const bool isMeasured = column.GetType() == Column::MT_Flanges || column.GetType() == Column::MT_Corners;
    if (isMeasured && column.GetCenterDesign().IsNull()) {
        first = second = GetIconUrl("State/ColumnDesignMissing");
    }
    // True only says that there is a row; without a missing design both icons stay unchanged.
    return true;
}

bool ColumnListIterator::GetIcon(StringC& icon)
{
    const char* const name = IsEmpty() ? nullptr : GetIconName(*GetCurrentItem());
    if (name != nullptr) {
        icon = GetIconUrl(name);
    }
    return name != nullptr;
}

ODM::DbTechnicalPointRefC ColumnListIterator::GetTechnicalPointRef()
{
    return IsEmpty() ? ODM::DbTechnicalPointRefC() : GetCurrentItem()->GetTechPoint();
}

ODM::DbDatabaseC* ColumnListIterator::GetTechnicalPointJvq()
{
    // An empty list counts as measured and gives the measuring job.
    const bool isDesign = !IsEmpty() && GetCurrentItem()->GetType() == Column::MT_Design;
    return GetJob(isDesign ? AppSystemInfoC::JM_DataJob : AppSystemInfoC::JM_MeasJob);
}

void ColumnListIterator::FormatObjectKey(StringC& key, const GLL::SelectionItemC& object)
{
    ODM::DbDatabaseC* const job = object.GetDatabase();
    // Has to follow the rule of FormatColumnKey, or a selected object would not find its row. An
    // object from a third job leaves key unchanged.
    if (m_bSameJob || job == GetJob(AppSystemInfoC::JM_MeasJob)) {
        key = MakeKey(false, object.GetUniqueId());
    } else if (job == GetJob(AppSystemInfoC::JM_DataJob)) {
        key = MakeKey(true, object.GetUniqueId());
    }
}

}  // namespace GRD
