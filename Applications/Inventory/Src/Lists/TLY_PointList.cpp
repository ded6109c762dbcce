/*
 * Reads the points of the job into rows and decides which of them the list shows. ReadPoints
 * gathers the rows and notes for each point id what was measured, averaged or set as a peg;
 * IsListed and PassesFilter then pick from them, and the rest is sorted by point id. Refresh wraps
 * this and brings the current row back afterwards. A point id can occur in several rows, so
 * m_iUniquePointId is what identifies one.
 */
#include "TLY_PointList.h"

#include "ABL_PointPlace.h"
#include "ABL_ReportDbError.h"
#include "API_HostTexts.h"
#include "GUI_BusyIndicator.h"
#include "GUI_Format.h"
#include "GUI_ListRow.h"
#include "ODM_DbError.h"
#include "ODM_DbTechnicalPoint.h"
#include "SDI_Position.h"
#include "TLY_ItemId.h"
#include "TLY_Model.h"

#include <algorithm>
#include <unordered_map>

namespace TLY {
namespace {

// Written into the rows themselves where a code or an item id is empty. A test for a missing one
// therefore has to compare with this text, and the filter is given it too for a point without a
// code.
constexpr const wchar_t* NONE = L"-----";

const PointRowDataC& GetPoint(const std::shared_ptr<GTK::RowDataC>& row)
{
    return static_cast<const PointRowDataC&>(*row);
}

const StringC& GetPointId(const std::shared_ptr<GTK::RowDataC>& row)
{
    return GetPoint(row).m_strPointId;
}

bool PassesFilter(const InventoryModelC& model, const StringC& code)
{
    // Only the setting of the active mode counts. An empty set or an empty code means that there
    // is no filter, so every point passes.
    if (model.m_bFilterMultipleCodes) {
        return model.m_oFilterCodelist.GetCodes().empty() || model.m_oFilterCodelist.FindCode(code) != nullptr;
    }
    return model.m_strFilterCode.IsEmpty() || code == model.m_strFilterCode;
}

/// What the job has of a point id.
struct RecordsT {
    std::shared_ptr<PointRowDataC> m_measured;  ///< the newest one
    bool m_bPeg = false;
    std::shared_ptr<PointRowDataC> m_mean;
};

/// An item stands in the list once, however often somebody has looked at it.
bool IsListed(const PointRowDataC& row, ODM::DbTechnicalPointC::PurposeT purpose, const RecordsT& records)
{
    using PointT = ODM::DbTechnicalPointC;
    // A measured point gives way to the mean of its id. If the mean has no item id yet, it takes
    // the one of this row, so the first measured point with an item id, in reading order, supplies
    // it. The mean is a shared row, so this works even if it is already in the list.
    if (purpose == PointT::PU_Point && records.m_mean != nullptr) {
        if (!records.m_mean->HasItemId()) {
            records.m_mean->m_strItemId = row.m_strItemId;
        }
        return false;
    }
    // Comes before the rules on purpose: apart from measured points with a mean, a row with an
    // item id is listed whatever else the job has under its point id.
    if (row.HasItemId()) {
        return true;
    }
    if (purpose == PointT::PU_Office) {
        // An office point is listed just as long as nothing was measured or averaged under its id.
        return records.m_measured == nullptr && records.m_mean == nullptr;
    }
    const bool isPeg = purpose == PointT::PU_Peg;
    const bool isMeasuredPeg = records.m_bPeg && records.m_measured != nullptr;
    // What follows weighs a peg against points measured under the same id. Rows of another
    // purpose, and ids that lack either the peg or the measured point, are listed without that.
    if (!isMeasuredPeg || (!isPeg && purpose != PointT::PU_Point)) {
        return true;
    }
    // Take a peg P and measured points M1 and M2, all without an item id and without a mean. If M2
    // is the last measurement, M1 drops out and M2 stays, while P stays only if FindPlaceOfTap
    // leads back to P itself.
    const auto measured = ABL::FindLastMeasurement(row.m_refTP->GetAbstractPoint());
    if (measured.IsNull()) {  // the peg was set anew since, but what was built there is still the item
        // m_measured is the last measured row that was read, so exactly one row stays here: the
        // peg and earlier measured points drop out.
        return &row == records.m_measured.get();
    }
    // At its own place a peg is for what was built there. Another design may have the same ids. Whoever measured beside
    // its peg looked at the peg.
    return isPeg ? ABL::FindPlaceOfTap(row.m_refTP) == row.m_refTP : measured == row.m_refTP;
}

}  // namespace

bool PointRowDataC::HasItemId() const
{
    return m_strItemId != StringC(NONE);
}

PointListIteratorC::PointListIteratorC(InventoryModelC* model) : m_pInventoryModel(model)
{
    Refresh(true);
}

void PointListIteratorC::Refresh(bool reload)
{
    // The current row is noted by number and by a copy of its point id before ReadPoints clears
    // the rows; the pointer must not be used after that.
    const PointRowDataC* current = GetPointRowData();
    const int unique = current != nullptr ? current->m_iUniquePointId : -1;
    const StringC pointId = GetElementStr();
    if (reload) {
        ReadPoints();
    }
    // The number finds the very same point. If that is gone, the point id may still lead to
    // another record of the same id, and only then does the list start anew.
    if (!Search(unique) && !Search(pointId)) {
        Reset();
    }
}

void PointListIteratorC::ReadPoints()
{
    using PointT = ODM::DbTechnicalPointC;
    using SDI::PositionC;
    const GUI::BusyIndicatorC busy;
    ClearVector();
    ODM::DbDatabaseC* job = m_pInventoryModel->GetJob();
    std::unordered_map<std::wstring, RecordsT> recordsById;
    std::vector<std::pair<std::shared_ptr<PointRowDataC>, PointT::PurposeT>> rows;
    try {
        PointT::ForEachListed(job, PositionC::CCF_Averaged | PositionC::CCF_Measured | PositionC::CCF_Navigated,
                              [&](const PointT::ListedT& point) {
                                  const auto row = std::make_shared<PointRowDataC>();
                                  const StringC itemId = InventoryModelC::GetItemId(point.m_strAnnotation3);
                                  row->m_strPointId = point.m_strPointId;
                                  row->m_strCode = point.m_strCode.IsEmpty() ? StringC(NONE) : point.m_strCode;
                                  row->m_strItemId = itemId.IsEmpty() ? StringC(NONE) : itemId;
                                  row->m_dTimeStamp = point.m_dTime;
                                  row->m_refTP = {job, point.m_uId};
                                  // The same number as in m_refTP, so a point picked on the map or
                                  // found by a search can be looked up by it.
                                  row->m_iUniquePointId = static_cast<int>(point.m_uId);
                                  RecordsT& records = recordsById[point.m_strPointId.c_str()];
                                  records.m_bPeg |= point.m_purpose == PointT::PU_Peg;
                                  if (point.m_purpose == PointT::PU_Point) {
                                      // Overwritten by each measured point of the id, so the last
                                      // one read remains.
                                      records.m_measured = row;
                                  } else if (point.m_purpose == PointT::PU_Mean) {
                                      records.m_mean = row;
                                  }
                                  rows.emplace_back(row, point.m_purpose);
                              });
        // Needs a pass of its own, because IsListed asks for all records of an id: a mean or a peg
        // may be read after the point that it affects.
        for (const auto& [row, purpose] : rows) {
            if (IsListed(*row, purpose, recordsById[row->m_strPointId.c_str()]) &&
                PassesFilter(*m_pInventoryModel, row->m_strCode)) {
                m_vecRowData.push_back(row);
            }
        }
    } catch (const ODM::DbErrorC& error) {
        // After an error during the reading m_vecRowData is still empty; after one in the second
        // pass it holds the rows taken so far.
        ABL::ReportDbError(error);
    }
    std::ranges::reverse(m_vecRowData);  // of equal ids the newest comes first
    // Has to be stable, or the order made by the reversal is lost. Points read as A (old), B, A
    // (new) are reversed to A (new), B, A (old) and sorted to A (new), A (old), B.
    std::ranges::stable_sort(m_vecRowData, IsCountedBefore, GetPointId);
}

bool PointListIteratorC::Search(const StringC& pointId, bool nearest)
{
    return SearchRow<PointRowDataC>(pointId, nearest, &PointRowDataC::m_strPointId);
}

bool PointListIteratorC::Search(int uniquePointId)
{
    // The current row is tried first, so looking for it again neither walks the list nor selects
    // anew.
    if (const PointRowDataC* current = GetPointRowData();
        current != nullptr && current->m_iUniquePointId == uniquePointId) {
        EndNone();
        return true;
    }
    const auto found = std::ranges::find(m_vecRowData, uniquePointId, [](const std::shared_ptr<GTK::RowDataC>& row) {
        return GetPoint(row).m_iUniquePointId;
    });
    // The position in m_vecRowData is what Select takes. If the number is not listed, the result
    // is false and the current row is left alone.
    return found != m_vecRowData.end() && Select(static_cast<int>(found - m_vecRowData.begin()));
}

bool PointListIteratorC::SearchUnique(const StringC& uniquePointId, bool)
{
    // Reads back the decimal number that GetUniqueStr writes. Text that does not begin with a
    // number gives 0, and the search is then for point number 0.
    return Search(static_cast<int>(std::wcstol(uniquePointId.c_str(), nullptr, 10)));
}

const StringC& PointListIteratorC::GetElementStr()
{
    static const StringC none;
    const PointRowDataC* point = GetPointRowData();
    return point != nullptr ? point->m_strPointId : none;
}

const StringC& PointListIteratorC::GetUniqueStr()
{
    const PointRowDataC* point = GetPointRowData();
    // Kept in a member because a reference is returned. The text holds good until the next call,
    // and it is empty without a current row.
    m_strUnique = point != nullptr ? StringC(std::to_string(point->m_iUniquePointId)) : StringC();
    return m_strUnique;
}

PointListCtrlC::PointListCtrlC(PointListIteratorC* points, bool showItemId)
{
    AddCol(StringC(0, MD_POINT_ID_TOK), colPointId);
    AddCol(StringC(0, MD_POINT_CODE_TOK), colCode);
    if (showItemId) {
        AddCol(StringC(TEXTS, TX_ItemIdColumn), colItemId);
    }
    AddCol(StringC(0, MD_DATE_TOK), colDate);
    AddCol(StringC(0, MD_TIME_TOK), colTime);
    // With item ids there are two views, and the one with the item id is added first. Without them
    // the view with date and time is the only one.
    if (showItemId) {
        AddColumnView({colPointId, colCode, colItemId});
    }
    AddColumnView({colPointId, colCode, colDate, colTime});
    SetIterator(points);
}

bool PointListCtrlC::FillRow(GUI::ListIteratorC* list, GUI::ListRowC* row)
{
    const PointRowDataC* point = static_cast<const PointListIteratorC*>(list)->GetPointRowData();
    if (point == nullptr) {
        return false;
    }
    row->SetItemText(colPointId, point->m_strPointId);
    row->SetItemText(colCode, point->m_strCode);
    // Set even if the constructor added no such column; the results of these calls do not decide
    // whether the row counts as filled.
    row->SetItemText(colItemId, point->m_strItemId);
    row->SetItemText(colDate, GUI::Date2String(point->m_dTimeStamp));
    row->SetItemText(colTime, GUI::Time2String(point->m_dTimeStamp));
    return true;
}

}  // namespace TLY
