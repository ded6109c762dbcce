/*
 * Holds the rows of a point list as record ids and fetches a point from the job only when it is
 * needed. Reload fills the rows, either from a filter or from a fixed set of ids, and tries to
 * stay on the current point. Searches ask the job first and then look for the hits among the rows,
 * since the job also finds points that the list leaves out. Marks are kept by id and so do not
 * depend on the row. The scan list at the end holds its records directly and keeps its marks in
 * the job.
 */
#include "ABL_PointListIterator.h"

#include "ABL_DBCommonFunctions.h"
#include "ABL_PointPlace.h"
#include "ABL_PointUse.h"
#include "ODM_DbAbstractPoint.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbTechPointIdRangeFilter.h"
#include "ODM_DbTechnicalPointFilterList.h"
#include "ODM_DbTechnicalPointSortCriterion.h"
#include "ODM_ManyPoints.h"
#include "ODM_StoreWhole.h"
#include "SDI_Scan.h"

#include <algorithm>

namespace ABL {

PointListIteratorC::PointListIteratorC(ODM::DbDatabaseC* job, const DMPointFilterSettingC& filter)
    : m_pJob(job), m_filter(filter)
{
    Reload();
}

PointListIteratorC::PointListIteratorC(ODM::DbDatabaseC* job, const FilterSettingC& filter)
    : m_pJob(job), m_only(filter.GetIds())
{
    Reload();
}

void PointListIteratorC::TakeIn(const ODM::DbTechnicalPointRefC& point)
{
    // Matters only for a list of fixed ids, where each id is taken once. The point shows up with
    // the next Reload.
    if (m_only && std::ranges::find(*m_only, point.GetUniqueId()) == m_only->end()) {
        m_only->push_back(point.GetUniqueId());
    }
}

bool PointListIteratorC::Reload()
{
    // Has to be read before the rows are emptied, as it comes from them.
    const unsigned current = GetCurrentId();
    m_ids = ODM::PointRowsC();
    if (m_pJob == nullptr) {
        return false;
    }
    if (m_only) {
        for (const unsigned id : *m_only) {
            // Ids of deleted points are passed over but stay in m_only.
            if (!ODM::DbTechnicalPointExtentC(m_pJob).Find(id).IsNull()) {
                m_ids.Append(id);
            }
        }
    } else {
        std::shared_ptr<ODM::DbTechnicalPointFilterListC> filters;
        std::shared_ptr<ODM::DbTechnicalPointSortCriterionC> order;
        m_filter.GetQuery(m_pJob, filters, order);
        DMPointFilterSettingC ofJob;
        ofJob.ReadFromJob(m_pJob);
        std::shared_ptr<ODM::DbTechnicalPointFilterListC> filtersOfJob;
        std::shared_ptr<ODM::DbTechnicalPointSortCriterionC> orderOfJob;
        ofJob.GetQuery(m_pJob, filtersOfJob, orderOfJob);
        // The filter of the job applies on top of the one of this list, while the sort order is
        // that of this list alone.
        filters->Add(filtersOfJob.get());
        m_ids = ODM::ReadPointRows(m_pJob, *filters, *order);
    }
    if (!MoveTo(current)) {
        // If the point is gone, the row number is kept as far as possible: row 7 becomes 4 when
        // five rows are left, and -1 when none are.
        SetRow(std::min(GetRow(), CountRows() - 1));
    }
    return true;
}

bool PointListIteratorC::MoveTo(unsigned id)
{
    // Id 0 stands for no point and is not searched for.
    const int row = id != 0 ? m_ids.Find(id) : -1;
    if (row >= 0) {
        SetRow(row);
    }
    return row >= 0;
}

ODM::DbTechnicalPointRefC PointListIteratorC::GetPointRef() const
{
    return GetRow() < 0 ? ODM::DbTechnicalPointRefC() : ODM::DbTechnicalPointExtentC(m_pJob).Find(GetCurrentId());
}

std::vector<unsigned> PointListIteratorC::GetIds() const
{
    std::vector<unsigned> ids;
    for (int row = 0; row < CountRows(); ++row) {
        ids.push_back(m_ids[row]);
    }
    return ids;
}

StringC PointListIteratorC::GetRowText(int row) const
{
    const auto point = ODM::DbTechnicalPointExtentC(m_pJob).Find(m_ids[row]);
    return point.IsNull() ? StringC() : point->GetName();
}

/// Asks the job, which has an index of the ids.
bool PointListIteratorC::Search(const StringC& text, bool nearest)
{
    if (m_pJob == nullptr) {
        return false;
    }
    // Takes the first hit that is also in the list and passes over those filtered out.
    const auto choose = [this](auto points) {
        for (; !points.IsAtEnd(); points.Next()) {
            if (Choose(points.Get())) {
                return true;
            }
        }
        return false;
    };
    if (nearest) {
        const ODM::DbTechPointIdRangeFilterC behind(text, StringC());
        return choose(ODM::DbTechnicalPointExtentC(m_pJob).Query(&behind, {0, ODM::DbSortCriterionC::SC_Name}));
    }
    const auto id = ODM::DbAbstractPointC::Find(m_pJob, text);
    if (id.IsNull()) {
        return false;
    }
    // The record that gives the point its place is preferred; if the list does not show it,
    // another record with the same id will do.
    return Choose(FindPlace(id)) || choose(id->GetTechnicalPoints().Query());
}

bool PointListIteratorC::SearchUnique(const StringC& text, bool)
{
    // Reads the decimal id that GetUniqueStr writes. Text without a number gives 0, which MoveTo
    // refuses.
    return Choose({m_pJob, static_cast<unsigned>(std::wcstoul(text.c_str(), nullptr, 10))});
}

bool PointListIteratorC::Choose(const ODM::DbTechnicalPointRefC& point)
{
    // Ids are unique only within one job, so a point of another job could otherwise hit a wrong
    // row.
    const bool isFound = point.GetDatabase() == m_pJob && MoveTo(point.GetUniqueId());
    if (isFound) {
        EndNone();
    }
    return isFound;
}

/// Asks the job, for reading each row would take seconds.
bool PointListIteratorC::SearchAnyCase(const StringC& text, bool onlyBeginning)
{
    if (m_pJob == nullptr) {
        return false;
    }
    const std::vector<unsigned> found = ODM::DbTechnicalPointC::FindAnyCase(m_pJob, text, onlyBeginning);
    int first = found.empty() ? CountRows() : 0;
    // Walks the rows in list order, so the topmost hit wins whatever the order of the ids found.
    // The binary search needs these in ascending order.
    while (first < CountRows() && !std::ranges::binary_search(found, m_ids[first])) {
        ++first;
    }
    if (first == CountRows()) {
        return false;
    }
    const auto place = FindPlace(ODM::DbTechnicalPointExtentC(m_pJob).Find(m_ids[first])->GetAbstractPoint());
    // Falls back to the row found if the record with the place is not in the list.
    if (place.IsNull() || !MoveTo(place.GetUniqueId())) {
        SetRow(first);
    }
    return true;
}

const StringC& PointListIteratorC::GetUniqueStr()
{
    // Kept in a member because a reference is returned; the next call replaces the text.
    m_strUnique = GetRow() >= 0 ? StringC(std::to_string(GetCurrentId())) : StringC();
    return m_strUnique;
}

bool PointListIteratorC::IsDeletable()
{
    return !IsNoneSelected() && GetRow() >= 0;
}

bool PointListIteratorC::Delete()
{
    if (!IsDeletable() || GetPointRef().IsNull()) {
        return false;
    }
    const ODM::DbTechnicalPointRefC point = GetPointRef();
    // Looked up before the deletion, which may remove the mean along with the point.
    const ODM::DbTechnicalPointRefC mean = FindPointMean(point->GetAbstractPoint());
    if (DBCommonFunctionsC::DeletePoint(m_pJob, point) != OD_DeleteSuccess) {
        return false;
    }
    int row = GetRow();
    for (const ODM::DbTechnicalPointRefC& gone : {point, mean}) {
        const int found = m_ids.Find(gone.GetUniqueId());
        // The mean leaves the list only if it is really gone from the job.
        if (found >= 0 && !gone->IsInDB()) {
            // A row erased above the current one moves it up. With the point at row 5 and its mean
            // at 2, erasing 5 changes nothing and erasing 2 gives 4, where the point that followed
            // now stands.
            row -= found < row ? 1 : 0;
            m_marked.erase(gone.GetUniqueId());
            m_ids.Erase(found);
        }
    }
    // After the last row was deleted the new last one is current, and -1 if the list is empty.
    SetRow(std::min(row, CountRows() - 1));
    return true;
}

GUI::ListIteratorC* PointListIteratorC::Clone()
{
    return new PointListIteratorC(*this);
}

bool PointListIteratorC::IsMarked()
{
    return m_marked.contains(GetCurrentId());
}

void PointListIteratorC::SetMarked(bool marked)
{
    if (GetRow() < 0) {
        return;
    }
    if (marked) {
        m_marked.insert(GetCurrentId());
    } else {
        m_marked.erase(GetCurrentId());
    }
}

ScanListIteratorC::ScanListIteratorC(ODM::DbDatabaseC* job)
{
    if (job != nullptr) {
        for (auto scan = ODM::DbScanExtentC(job).Query(); !scan.IsAtEnd(); scan.Next()) {
            m_scans.push_back(scan.Get());
        }
    }
}

StringC ScanListIteratorC::GetRowText(int row) const
{
    return m_scans[static_cast<std::size_t>(row)]->GetScan().GetName();
}

ODM::DbScanRefC ScanListIteratorC::GetScanRef() const
{
    return GetRow() >= 0 ? m_scans[static_cast<std::size_t>(GetRow())] : ODM::DbScanRefC();
}

bool ScanListIteratorC::IsMarked()
{
    return GetRow() >= 0 && GetScanRef()->IsSelected();
}

void ScanListIteratorC::SetMarked(bool marked)
{
    if (const ODM::DbScanRefC scan = GetScanRef(); !scan.IsNull()) {
        // The mark is a property of the scan in the job, so setting it is a write to the database,
        // unlike the marks of points, which live in the iterator.
        ODM::StoreWhole(scan.GetDatabase(), [&] { scan->SetSelected(marked); });
    }
}

}  // namespace ABL
