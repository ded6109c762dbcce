/*
 * Walks through the positions of one set, which are the point results of its application record
 * with a given role, and deletes them together with the points that were copied for them. Init has
 * to name the set before LoadList can query its records; moving, searching and deleting then work
 * on the loaded records.
 */
#include "FWT_PointResultDbListIterator.h"

#include "API_Assert.h"
#include "FWT_Accessors.h"
#include "ODM_DbApplication.h"
#include "ODM_DbPointResRolenameFilter.h"
#include "ODM_DbTechnicalPoint.h"
#include "ODM_StoreWhole.h"

namespace FWT {
namespace {

/// The set's own, whatever the job's point is called by now.
StringC GetPositionName(const ODM::DbPointResultRefC& record)
{
    if (record.IsNull()) {
        return {};
    }
    DbPositionAccessor position;
    position.Attach(*record);
    return position.GetName();
}

StringC GetRecordId(const ODM::DbPointResultRefC& record)
{
    return record.IsNull() ? StringC() : StringC(std::to_string(record.GetUniqueId()));
}

}  // namespace

void DeletePosition(const ODM::DbPointResultRefC& position)
{
    constexpr unsigned targetOfSetup = 1;  // the flag that station setups leave with the points that they stand on

    const ODM::DbTechnicalPointRefC point = position->GetTechnicalPoint();
    // A copy made for a set carries the application of that set, see GetControlPoint. Known points
    // of the job don't, and they stay.
    const bool isCopy = !point.IsNull() && point->GetApplication() == position->GetApplication();
    // The result goes first, so that the query below finds just those of others.
    position->Delete();
    if (!isCopy) {
        return;
    }
    if (const auto other = point->GetPointResults().Query(); !other.IsAtEnd()) {
        // The copy passes to another set that still uses it. If A and B share a copy, deleting A's
        // position makes it B's, and deleting B's then removes it.
        point->SetApplication(other.Get()->GetApplication());
    } else if ((point->GetFlags() & targetOfSetup) != 0) {
        // A station setup still refers to this point, so it is merely marked as deleted, and
        // FindControlPoint passes over it.
        point->SetStatus(ODM::DbTechnicalPointC::TS_LogDeleted, 0);
    } else {
        point->Delete();
    }
}

void PointResultDbListIterator::Init(const StringC& role, const ODM::DbApplicationRefC& set)
{
    if (VERIFY(!set.IsNull()) && VERIFY(set.IsInDB())) {
        m_strRole = role.ToUtf8();
        m_refApp = set;
        SetDatabase(set.GetDatabase(), &m_records);
    }
}

bool PointResultDbListIterator::LoadList()
{
    if (!HasDatabase() || !VERIFY(m_refApp.IsInDB())) {
        return false;
    }
    const ODM::DbPointResRolenameFilterC filter(m_strRole.c_str());
    m_records = m_refApp->GetPointResults().Query(&filter);
    Reset();
    return true;
}

int PointResultDbListIterator::GetItemCount()
{
    if (m_refApp.IsNull()) {
        return 0;
    }
    const ODM::DbPointResRolenameFilterC filter(m_strRole.c_str());
    // Counted in the job and not in the loaded records, so the number is right before LoadList,
    // too.
    return m_refApp->GetPointResults().Count(&filter);
}

const StringC& PointResultDbListIterator::GetElementStr()
{
    // The caller gets a reference to this member, so the next call changes the text that it refers
    // to.
    m_strElement = GetPositionName(GetCurrentRecord());
    return m_strElement;
}

const StringC& PointResultDbListIterator::GetUniqueStr()
{
    m_strUnique = GetRecordId(GetCurrentRecord());
    return m_strUnique;
}

/// False, and no move, when none matches.
template <class MatchT>
bool PointResultDbListIterator::MoveTo(MatchT matches)
{
    const int index = m_records.GetIndex();
    for (m_records.SetIndex(0); !m_records.IsAtEnd(); m_records.Next()) {
        if (matches(m_records.Get())) {
            UpdateIndex();
            return true;
        }
    }
    // The search has moved the records themselves, so the old index is put back.
    m_records.SetIndex(index);
    return false;
}

bool PointResultDbListIterator::Search(const StringC& text, bool)
{
    return !text.IsEmpty() && MoveTo([&text](const auto& record) { return GetPositionName(record) == text; });
}

bool PointResultDbListIterator::SearchUnique(const StringC& text, bool)
{
    return !text.IsEmpty() && MoveTo([&text](const auto& record) { return GetRecordId(record) == text; });
}

bool PointResultDbListIterator::Delete()
{
    const ODM::DbPointResultRefC record = GetCurrentRecord();
    if (!VERIFY(!record.IsNull()) || !ODM::StoreWhole(record.GetDatabase(), [&record] { DeletePosition(record); })) {
        return false;
    }
    // The list loses the element only after the job has stored the deletion; otherwise both would
    // differ.
    RemoveElement();
    UpdateIndex();
    return true;
}

}  // namespace FWT
