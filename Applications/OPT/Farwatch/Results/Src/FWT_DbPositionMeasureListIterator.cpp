/*
 * Finds the stored measurements of one position and lists them by time. The calls go from wide to
 * narrow: SetSet loads the measurement runs of a set, ApplyFilter drops those outside a time
 * range, and SetPosition reads the points of one position from the runs that are left. Rows are
 * cached by position name until the next SetSet, so going back to a position needs no query. The
 * searches rely on the time order of the rows. A cancelled load ends with an empty list instead of
 * a partial one.
 */
#include "FWT_DbPositionMeasureListIterator.h"

#include "API_Assert.h"
#include "API_File.h"
#include "API_Log.h"
#include "FWT_Accessors.h"
#include "FWT_Texts.h"
#include "GMAT_DateTime.h"
#include "GUIEx_Progress.h"
#include "GUIEx_Text.h"
#include "GUI_Format.h"
#include "ODM_DbAbortTester.h"
#include "ODM_DbApplication.h"
#include "ODM_DbApplicationTypeFilter.h"
#include "ODM_DbError.h"
#include "ODM_DbTechPointClassFilter.h"
#include "ODM_DbTechPointIdFilter.h"
#include "ODM_DbTechPointStatusFilter.h"
#include "ODM_DbTechPointTimeRangeFilter.h"
#include "ODM_DbTechnicalPointFilterList.h"
#include "SDI_Position.h"
#include "UTL_UtilitySettings.h"

#include <unordered_set>

namespace FWT {
namespace {

constexpr double ONE_SECOND = 1.0 / 86400.0;

class AbortTesterAdapter : public ODM::DbAbortTesterI {
public:
    explicit AbortTesterAdapter(GUIEx::ProgressI* progress) : m_pProgress(progress) {}

    // Without a progress there is nobody to cancel, so the query runs to its end.
    bool IsAborted() override { return m_pProgress != nullptr && m_pProgress->IsCanceled(); }

private:
    GUIEx::ProgressI* m_pProgress;
};

void LogDbError(const ODM::DbErrorC& error)
{
    API::Log(LOG, 6, "DbError: %d - %.240s", error.GetCode(), error.what());
}

}  // namespace

DbTechnicalPointName::DbTechnicalPointName(const ODM::DbTechnicalPointRefC& point)
{
    const double time = point.GetTimeStamp();
    // Search splits its text at a blank and compares it with this one, so both have to keep the
    // same form.
    m_strTime = GUI::Date2String(time) + " " + GUI::Time2String(time);
}

// The measurements.

DbPositionMeasureListIterator::DbPositionMeasureListIterator()
{
    API::Log(LOG, 3, "DbPositionMeasureListIterator");
}

DbPositionMeasureListIterator::~DbPositionMeasureListIterator()
{
    API::Log(LOG, 3, "~DbPositionMeasureListIterator");
}

const DbPositionMeasureListIterator::RunsT& DbPositionMeasureListIterator::SetSet(
    const std::shared_ptr<PositionSet>& set)
{
    m_spSet = set;
    m_spPosition = nullptr;
    m_dFrom = GMAT::MinOleDateTimeAsMjd();
    m_dTo = GMAT::MaxOleDateTimeAsMjd();
    // m_pRows points into m_cache, so it and the list are detached before the cache is cleared.
    m_pRows = nullptr;
    SetVector(nullptr);
    m_cache.clear();
    LoadRuns();
    return m_runs;
}

void DbPositionMeasureListIterator::LoadRuns()
{
    API::Log(LOG, 4, "DPMLI.LoadDbApplications");
    m_runs.clear();
    if (m_spSet == nullptr || !m_spSet->m_refApplication.IsInDB()) {
        return;
    }
    const int id = static_cast<int>(m_spSet->m_refApplication.GetUniqueId());
    const ODM::DbApplicationTypeFilterC filter(ODM::DbApplicationC::AT_Farwatch);
    AbortTesterAdapter abort(m_pProgress);
    // Collected apart and moved over only at the end: when cancelled, m_runs stays empty.
    RunsT runs;
    auto found = ODM::DbApplicationExtentC(m_spSet->m_refApplication.GetDatabase()).Query(&filter, {}, &abort);
    for (; !found.IsAtEnd(); found.Next()) {
        if (abort.IsAborted()) {
            return;
        }
        const ODM::DbApplicationRefC run = found.Get();
        DbMonitoringMeasSettingAccessor setting;
        // Only the id in its settings ties a run to the set; the name is checked first, which
        // spares attaching to other applications.
        if (run.GetName() == StringC("TM_Measurements") && !setting.Attach(*run) && setting.GetSetUniqueId() == id) {
            runs.push_back(run);
        }
    }
    m_runs = std::move(runs);
    API::Log(LOG, 3, "DPMLI.Applications count: %d", static_cast<int>(m_runs.size()));
}

const DbPositionMeasureListIterator::RunsT& DbPositionMeasureListIterator::ApplyFilter(double from, double to)
{
    API::Log(LOG, 4, "DPMLI.ApplyFilter from %.30S to %.30S", GUIEx::DateTimeToString_ISO8601(from),
             GUIEx::DateTimeToString_ISO8601(to));
    // Runs dropped earlier can't be brought back by filtering, so a wider range loads them all
    // again. This also drops the position and the cache, and SetPosition has to follow.
    if (from < m_dFrom || m_dTo < to) {
        SetSet(m_spSet);
    }
    m_dFrom = from;
    m_dTo = to;
    if (m_runs.empty()) {
        return m_runs;
    }
    // The newest run may be under way: its own time is that of the last cycle that was completed.
    DbMonitoringMeasResultAccessor set;
    set.Attach(*m_spSet->m_refApplication);
    // Copied, because erase_if moves the elements while the comparison still needs this one.
    const ODM::DbApplicationRefC newest = m_runs.back();
    const double lastMeasured = set.GetLastMeas();
    std::erase_if(m_runs, [&](const ODM::DbApplicationRefC& run) {
        const double end = run == newest ? std::max(run->GetTimeStamp(), lastMeasured) : run->GetTimeStamp();
        // A run stays if it overlaps the range at all. For a range from 10 to 12, a run from 9 to
        // 10.5 stays; one that ended at 9.9 or began at 12.1 goes.
        return end < from || run->GetCreationTime() > to;
    });
    API::Log(LOG, 3, "DPMLI.Remaining apps: %d", static_cast<int>(m_runs.size()));
    return m_runs;
}

// Null empties the list. If the query throws, the list stays empty too and nothing is cached, so
// the next call tries again.
void DbPositionMeasureListIterator::SetPosition(const PositionPtrT& position)
{
    m_spPosition = position;
    m_pRows = nullptr;
    SetVector(nullptr);
    if (position == nullptr) {
        return;
    }
    auto known = m_cache.find(position->GetName());
    if (known == m_cache.end()) {
        RowsT rows;
        LoadPosition(position->GetName(), rows);
        known = m_cache.emplace(position->GetName(), std::move(rows)).first;
    }
    m_pRows = &known->second;
    SetVector(m_pRows);
}

void DbPositionMeasureListIterator::LoadPosition(const StringC& name, RowsT& rows) const
{
    API::Log(LOG, 3, "DPMLI.SetupIterator for %S", name);
    if (m_runs.empty()) {
        return;
    }
    std::unordered_set<unsigned> runs;
    // The query below covers the whole database, so points of other runs are sifted out by these
    // ids.
    std::ranges::transform(m_runs, std::inserter(runs, runs.end()), &ODM::DbObjectC::GetUniqueId);

    ODM::DbTechPointTimeRangeFilterC time;
    time.Set(m_dFrom, m_dTo);
    ODM::DbTechPointIdFilterC id;
    id.Set(name);
    const ODM::DbTechPointStatusFilterC status(0, ODM::DbTechnicalPointC::TS_LogDeleted);
    // With the class, the index finds a week among years.
    const ODM::DbTechPointClassFilterC measured(SDI::PositionC::CCF_Measured);
    ODM::DbTechnicalPointFilterListC filters;
    for (const ODM::DbFilterC* filter :
         {static_cast<const ODM::DbFilterC*>(&time), static_cast<const ODM::DbFilterC*>(&id),
          static_cast<const ODM::DbFilterC*>(&status), static_cast<const ODM::DbFilterC*>(&measured)}) {
        filters.Add(filter);
    }
    AbortTesterAdapter abort(m_pProgress);
    const ODM::DbTechnicalPointSortCriterionC byTime(0, ODM::DbSortCriterionC::SC_Time);
    auto found = ODM::DbTechnicalPointExtentC(m_runs.front().GetDatabase()).Query(&filters, byTime, &abort);
    constexpr int pointsPerTest = 1024;
    for (; !found.IsAtEnd(); found.Next()) {
        // Asked only at each 1024th point, since a test for every point would slow the loop.
        if (found.GetIndex() % pointsPerTest == 0 && abort.IsAborted()) {
            rows.clear();
            break;
        }
        const ODM::DbTechnicalPointRefC point = found.Get();
        if (runs.contains(point->GetApplication().GetUniqueId())) {
            rows.push_back(point);
        }
    }
    API::Log(LOG, 3, "DPMLI.Point count: %d", static_cast<int>(rows.size()));
}

// The list.

void DbPositionMeasureListIterator::MoveTo(int index)
{
    m_nIndex = index;
    EndNone();
}

// Needs m_pRows to be set. Gives the row count when all rows are older, so a caller has to limit
// it before using it as an index.
int DbPositionMeasureListIterator::FindNotBefore(double dateTime) const
{
    const auto isOlder = [dateTime](const ODM::DbTechnicalPointRefC& row) { return row->GetTimeStamp() < dateTime; };
    return static_cast<int>(std::ranges::partition_point(*m_pRows, isOlder) - m_pRows->begin());
}

const StringC& DbPositionMeasureListIterator::GetUniqueStr()
{
    m_strUnique = StringC();
    try {
        if (!IsEmpty()) {
            // Eight decimals of a day are about a millisecond, fine enough to find the same moment
            // again in the rows of another position.
            m_strUnique.Format("%.8f", GetCurrentItem()->GetTimeStamp());
        }
    } catch (const ODM::DbErrorC& error) {
        LogDbError(error);
    }
    return m_strUnique;
}

bool DbPositionMeasureListIterator::SearchUnique(const StringC& text, bool)
{
    if (text.IsEmpty() || IsEmpty()) {
        return false;
    }
    const std::string number = text.ToUtf8();
    if (!VERIFY(number.find_first_not_of("-.0123456789") == std::string::npos)) {
        return false;
    }
    const double target = API::ParseNumber(number.c_str());
    try {
        int index = std::min(FindNotBefore(target), GetItemCount() - 1);
        const auto getDistance = [&](int row) {
            return std::abs((*m_pRows)[static_cast<std::size_t>(row)]->GetTimeStamp() - target);
        };
        // FindNotBefore gives the later neighbour, so the earlier one is compared too, and wins a
        // tie. With rows at 10.0 and 10.4, target 10.1 first gives row 1 at distance 0.3, then row
        // 0 at 0.1.
        if (index > 0 && getDistance(index - 1) <= getDistance(index)) {
            --index;
        }
        MoveTo(index);
        return true;
    } catch (const ODM::DbErrorC& error) {
        LogDbError(error);
        return false;
    }
}

bool DbPositionMeasureListIterator::Search(const StringC& text, bool nearest)
{
    std::string date;
    std::string time;
    std::istringstream tokens(text.ToUtf8());
    tokens >> date;
    // The rest of the line is the time, so one with a blank in it stays whole.
    std::getline(tokens >> std::ws, time);
    if (date.empty() || IsEmpty()) {
        return false;
    }
    const UTL::UtilitySettingsC& formats = UTL::UtilitySettingsC::Get();
    try {
        if (!time.empty()) {
            const double target = GMAT::JoinDateTime(GUIEx::TextToDate(date.c_str(), formats.GetDateFormat()),
                                                     GUIEx::TextToTime(time.c_str(), formats.GetTimeFormat()));
            // Texts have whole seconds.
            const int first = FindNotBefore(target - 0.6 * ONE_SECOND);
            // The wanted row can lie a fraction of a second to either side of target, so
            // candidates are compared as texts until one is over a second late.
            for (int row = first; row < GetItemCount(); ++row) {
                const auto& point = (*m_pRows)[static_cast<std::size_t>(row)];
                if (StringC(DbTechnicalPointName(point)) == text) {
                    MoveTo(row);
                    return true;
                }
                if (point->GetTimeStamp() > target + ONE_SECOND) {
                    break;
                }
            }
            if (nearest) {
                // No text matched: the first row not before the target is taken, or the last row
                // when all are older.
                MoveTo(std::min(FindNotBefore(target - 1e-8), GetItemCount() - 1));
            }
            return nearest;
        }
        // The beginning of a date is enough. A date alone is no exact match, so without nearest
        // the list stays where it is and the answer is false.
        const auto row = std::ranges::find_if(*m_pRows, [&](const ODM::DbTechnicalPointRefC& point) {
            return GUI::Date2String(point->GetTimeStamp()).ToUtf8().starts_with(date);
        });
        if (nearest && row != m_pRows->end()) {
            MoveTo(static_cast<int>(row - m_pRows->begin()));
        }
        return nearest;
    } catch (const ODM::DbErrorC& error) {
        LogDbError(error);
        return false;
    }
}

// Rows and cache are left out, because m_pRows points into the cache of this object. The copy
// shares the set and needs SetPosition before it lists anything.
GUI::ListIteratorC* DbPositionMeasureListIterator::Clone()
{
    auto* const copy = new DbPositionMeasureListIterator;
    copy->m_spSet = m_spSet;
    copy->m_runs = m_runs;
    copy->m_dFrom = m_dFrom;
    copy->m_dTo = m_dTo;
    return copy;
}

}  // namespace FWT
