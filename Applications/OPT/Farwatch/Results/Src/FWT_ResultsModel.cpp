/*
 * Holds the choices and results of an evaluation as numbered items and computes them from the
 * measurements of a set. SetSet comes first and proposes a time range, Calculate then evaluates
 * the positions of the set within it, and the selection methods copy one result and one of its
 * measurements into the items. m_vecResults, m_iSelected and the position of the measurement list
 * belong together, so moving the selection goes through Select. Database errors are caught and
 * logged here; they turn into an error code or leave items as they were.
 */
#include "FWT_ResultsModel.h"

#include "API_Assert.h"
#include "API_Log.h"
#include "FWT_Accessors.h"
#include "FWT_Calcs.h"
#include "FWT_DbPositionMeasureListIterator.h"
#include "FWT_PositionResultsListIterator.h"
#include "FWT_Texts.h"
#include "GMAT_DateTime.h"
#include "GUIEx_Progress.h"
#include "GUIEx_ProgressManager.h"
#include "GUIEx_Text.h"
#include "GUI_Format.h"
#include "ODM_DbError.h"

namespace FWT {
namespace {

constexpr short PREFIX = 1;

/// False, and logged, when the job could not be read.
template <class ReadT>
bool ReadJob(ReadT read)
{
    try {
        read();
        return true;
    } catch (const ODM::DbErrorC& error) {
        API::Log(LOG, 6, "DbError: %d - %.240s", error.GetCode(), error.what());
        return false;
    }
}

}  // namespace

ResultsModel::ResultsModel()
    : m_itrListResults(std::make_unique<PositionResultsListIterator>(&m_vecResults)),
      m_itrListMeasures(std::make_unique<DbPositionMeasureListIterator>())
{
    for (int item = MI_TimeRange; item <= MI_PosMeasVecLength3D; ++item) {
        // The loop registers every id between its two ends, so an id added there becomes a real
        // number unless it is named here.
        const bool isText =
            item == MI_SetName || item == MI_PosName || item == MI_PosMeasTime || item == MI_PosMeasCounter;
        const bool isCount =
            item == MI_TimeRange || (item >= MI_SetNumPts && item <= MI_SetNumSets) || item == MI_PosNumSets;
        VERIFY(AddItem(item, isText ? VT_WString : isCount ? VT_Long : VT_Real));
    }
    VERIFY(AddItem(MI_StoreAffixType, VT_Short));
    VERIFY(AddItem(MI_StoreAffixText, VT_WString));
    for (int item = MI_PosLastTime; item <= MI_PosLastOffset; ++item) {
        VERIFY(AddItem(item, item == MI_PosLastTime ? VT_WString : VT_Real));
    }

    SetItemVal(MI_TimeRange, 0);
    // Date and time items each hold a full date and time; GetDateTimeRange joins the day of one
    // with the time of the other.
    const double now = GMAT::Now();
    for (const auto& [item, value] :
         {std::pair(MI_StartDate, GMAT::MinOleDateTimeAsMjd()), std::pair(MI_StartTime, GMAT::MinOleDateTimeAsMjd()),
          std::pair(MI_EndDate, now), std::pair(MI_EndTime, now)}) {
        SetItemVal(item, value);
    }
    SetItemVal(MI_StoreAffixType, PREFIX);
}

ResultsModel::~ResultsModel() = default;

std::shared_ptr<PositionSet> ResultsModel::GetSet() const
{
    return m_spSet;
}

// Set and time.

void ResultsModel::SetSet(const std::shared_ptr<PositionSet>& set)
{
    // Another kind of set counts as none: the items about the set are emptied, the time range
    // stays.
    m_spSet = std::dynamic_pointer_cast<MonitoringSet>(set);
    if (m_spSet == nullptr) {
        ClearItems(MI_SetName, MI_SetNumPts);
        SetItemEmpty(MI_SetNumSets);
        return;
    }
    SetItemVal(MI_SetName, m_spSet->GetName());
    SetItemVal(MI_SetNumPts, int{m_spSet->GetPointsCount()});
    ReadJob([this] {
        const ODM::DbApplicationRefC entry = m_spSet->m_refApplication;
        if (!VERIFY(!entry.IsNull())) {
            return;
        }
        DbMonitoringMeasResultAccessor measured;
        measured.Attach(*entry);
        SetItemVal(MI_SetNumSets, measured.GetSetCount());
        const double start = entry->GetCreationTime();
        // A last measurement of 0 means there is none yet; the proposed range then ends now.
        const double end = measured.GetLastMeas() == 0.0 ? GMAT::Now() : measured.GetLastMeas();
        SetItemVal(MI_StartDate, start);
        SetItemVal(MI_StartTime, start);
        SetItemVal(MI_EndDate, end);
        SetItemVal(MI_EndTime, end);
    });
    // Marks go by position name and mean nothing in another set, so they go even if the job could
    // not be read.
    m_itrListResults->ClearMarks();
}

int ResultsModel::GetSetCount() const
{
    int count = 0;
    GetItemVal(MI_SetNumSets, count);
    return count;
}

TimeRange ResultsModel::GetDateTimeRange() const
{
    // An empty item opens the range on its side, down to the earliest or up to the latest date.
    const auto join = [this](int dateItem, int timeItem, double open) {
        double date = 0.0;
        double time = 0.0;
        return GetItemVal(dateItem, date) && GetItemVal(timeItem, time) ? GMAT::JoinDateTime(date, time) : open;
    };
    return {join(MI_StartDate, MI_StartTime, GMAT::MinOleDateTimeAsMjd()),
            join(MI_EndDate, MI_EndTime, GMAT::MaxOleDateTimeAsMjd())};
}

// Shortens the position name from its beginning so that name and affix fit into 16 characters.
// MONITORPOINT01 with the prefix DAY1_ has 14 + 5 = 19, so 3 go and DAY1_ITORPOINT01 is left.
// Without type or affix the name comes back as it is, whatever its length.
StringC ResultsModel::GetStorePointName(const StringC& positionName) const
{
    constexpr int longest = 16;
    short type = PREFIX;
    StringC affix;
    if (!GetItemVal(MI_StoreAffixType, type) || !GetItemVal(MI_StoreAffixText, affix)) {
        return positionName;
    }
    // The upper limit keeps the cut within the name when the affix alone fills the 16 characters.
    const int tooMany = std::clamp(positionName.GetLength() + affix.GetLength() - longest, 0, positionName.GetLength());
    const StringC name = positionName.Mid(tooMany);
    return type == PREFIX ? affix + name : name + affix;
}

// Computation.

ResultsModel::Error ResultsModel::Calculate(GUIEx::ProgressI& progress)
{
    m_vecResults.clear();
    m_itrListResults->Reset();
    m_iSelected = NOTHING;
    m_itrListMeasures->SetProgress(&progress);
    Error result = DbError;
    const bool isRead = ReadJob([&] { result = CalculatePositions(progress); });
    // The progress belongs to the caller and may be gone after this call, so the list has to let
    // go of it, also after a database error.
    m_itrListMeasures->SetProgress(nullptr);
    if (!isRead || result != NoError) {
        m_vecResults.clear();  // a part of them would be taken for all
    }
    return isRead ? result : DbError;
}

ResultsModel::Error ResultsModel::CalculatePositions(GUIEx::ProgressI& progress)
{
    const TimeRange range = GetDateTimeRange();
    API::Log(LOG, 4, "LoadSetMeasures from %.30S to %.30S", GUIEx::DateTimeToString_ISO8601(range.m_dStart),
             GUIEx::DateTimeToString_ISO8601(range.m_dEnd));
    constexpr double oneSecond = 1.0 / 86400.0;  // whoever types an end means all of it
    // SetSet reloads the runs even for the same set, so that runs added since are found; it has to
    // precede ApplyFilter, which works on them.
    const bool isMeasured = !m_itrListMeasures->SetSet(m_spSet).empty() &&
                            !m_itrListMeasures->ApplyFilter(range.m_dStart, range.m_dEnd + oneSecond).empty();
    // A cancelled load also leaves no runs, so this has to be asked before NoMeasures is given.
    if (progress.IsCanceled()) {
        return Aborted;
    }
    if (!isMeasured) {
        return NoMeasures;
    }
    const PositionCollection& positions = *m_spSet->GetCollection();
    if (positions.Count() == 0) {
        return NoPositions;
    }
    GUIEx::ProgressManager counter(&progress);
    progress.SetProgress(1.0F);
    int mostSets = 0;
    bool isCanceled = false;
    for (const PositionPtrT& position : positions) {
        m_itrListMeasures->SetPosition(position);
        if (!m_itrListMeasures->IsEmpty()) {
            if (counter.GetMaximum() == 0) {
                // An estimate: each position is taken to have as many measurements as the first
                // one that has any. 100 measurements and 20 positions make 2000 steps.
                counter.SetMaximum(static_cast<GUIEx::ProgressManager::CountT>(m_itrListMeasures->GetItemCount()) *
                                   static_cast<GUIEx::ProgressManager::CountT>(positions.Count()));
            }
            PositionResults result;
            result.DesignPos = position;
            // The displacement reads the mean, so the statistics come first. After a cancel this
            // result is incomplete, which is why the whole list is cleared below.
            Calcs::CoordsStatistics(result, *m_itrListMeasures, counter);
            result.DisplaceAlg = Calcs::AlignmentDisplacement(result, *m_spSet, result.AvgCoords);
            // A position can miss a cycle, so the largest count stands for the number of sets.
            mostSets = std::max(mostSets, result.SetsCount);
            m_vecResults.push_back(result);
        }
        isCanceled = progress.IsCanceled() || !counter.Step();
        if (isCanceled) {
            break;
        }
    }
    if (isCanceled) {
        API::Log(LOG, 3, "Aborted by the user");
        m_vecResults.clear();
    } else {
        // Sorted before the selection, since m_iSelected is an index into this order. Equal names
        // keep the order of the set.
        std::ranges::stable_sort(m_vecResults, {}, [](const PositionResults& result) -> const StringC& {
            return result.DesignPos->GetName();
        });
        // Replaces the count of the whole set, from SetSet, with that of the evaluated range.
        SetItemVal(MI_SetNumSets, mostSets);
    }
    m_itrListResults->Reset();
    Select(m_vecResults.empty() ? NOTHING : 0);
    return isCanceled ? Aborted : NoError;
}

// Selection.

bool ResultsModel::IsPositionAtEnd() const
{
    // Nothing selected counts as the end, so NextPosition then does nothing.
    return m_iSelected == NOTHING || m_iSelected + 1 == static_cast<int>(m_vecResults.size());
}

PositionResults ResultsModel::GetPositionSelected() const
{
    return m_iSelected == NOTHING ? PositionResults() : m_vecResults[static_cast<std::size_t>(m_iSelected)];
}

/// No measurement is shown then.
void ResultsModel::Select(int index)
{
    m_iSelected = index;
    // With no selection DesignPos is null, and SetPosition empties the measurement list.
    ReadJob([this] { m_itrListMeasures->SetPosition(GetPositionSelected().DesignPos); });
    ClearItems(MI_PosMeasTime, MI_PosMeasVecLength3D);
    UpdateResults();
}

void ResultsModel::SelectPosition(const std::shared_ptr<Position>& position)
{
    // Found by name, so another Position object with the same name matches too. A position without
    // a result ends the selection.
    const auto found = std::ranges::find(m_vecResults, position->GetName(),
                                         [](const PositionResults& result) { return result.DesignPos->GetName(); });
    Select(found == m_vecResults.end() ? NOTHING : static_cast<int>(found - m_vecResults.begin()));
    m_itrListMeasures->Reset(true);
    UpdateMeasuresResults();
}

void ResultsModel::PrevPosition()
{
    if (!IsPositionAtBegin()) {
        StepPosition(-1);
    }
}

void ResultsModel::NextPosition()
{
    if (!IsPositionAtEnd()) {
        StepPosition(1);
    }
}

void ResultsModel::StepPosition(int step)
{
    // Select replaces the list, so the time is taken before it. The new position then shows its
    // measurement nearest to that time, and stepping through the positions stays close to one
    // moment.
    const StringC time = m_itrListMeasures->GetUniqueStr();
    Select(m_iSelected + step);
    if (!time.IsEmpty()) {
        m_itrListMeasures->SearchUnique(time);
    }
    UpdateMeasuresResults();
}

// Items.

void ResultsModel::ClearItems(int first, int last)
{
    for (int item = first; item <= last; ++item) {
        SetItemEmpty(item);
    }
}

// An undefined value empties the item, so that no number is shown for it.
void ResultsModel::SetOrClear(int item, double value)
{
    if (GMP::IsNAN(value)) {
        SetItemEmpty(item);
    } else {
        SetItemVal(item, value);
    }
}

// Needs the ids for X, Y and Z one after the other from firstItem on.
void ResultsModel::SetPoint(int firstItem, const Point& point)
{
    SetOrClear(firstItem, point.GetX());
    SetOrClear(firstItem + 1, point.GetY());
    SetOrClear(firstItem + 2, point.GetZ());
}

void ResultsModel::SetDisplacements(int firstItem, const Displacements& displacements)
{
    SetOrClear(firstItem, displacements.IsEmpty() ? GMP::UNDEFINED : displacements.GetAlong());
    SetOrClear(firstItem + 1, displacements.IsEmpty() ? GMP::UNDEFINED : displacements.GetOffset());
}

void ResultsModel::UpdateResults()
{
    if (m_iSelected == NOTHING) {
        ClearItems(MI_PosName, MI_PosDeltaOffset);
        ClearItems(MI_PosLastTime, MI_PosLastOffset);
        return;
    }
    const PositionResults result = GetPositionSelected();
    SetItemVal(MI_PosName, result.DesignPos->GetName());
    SetItemVal(MI_PosNumSets, result.SetsCount);
    SetPoint(MI_PosAvgX, result.AvgCoords);
    SetPoint(MI_PosStdX, result.StdCoords);
    SetPoint(MI_PosDeltaX, Calcs::CoordsDeltas(result));
    SetDisplacements(MI_PosDeltaAlong, result.DisplaceAlg);
    // Without a usable measurement LastTime is 0, which would otherwise show up as a real date.
    const bool isPlaced = !result.LastCoords.IsEmpty();
    SetItemVal(MI_PosLastTime,
               isPlaced ? GUI::Date2String(result.LastTime) + " " + GUI::Time2String(result.LastTime) : StringC());
    SetPoint(MI_PosLastDeltaX, Calcs::CoordsDeltas(result, result.LastCoords));
    SetDisplacements(MI_PosLastAlong, Calcs::AlignmentDisplacement(result, *m_spSet, result.LastCoords));
}

void ResultsModel::UpdateMeasuresResults()
{
    DbPositionMeasureListIterator& measurements = *m_itrListMeasures;
    if (m_iSelected == NOTHING || measurements.IsEmpty()) {
        ClearItems(MI_PosMeasTime, MI_PosMeasVecLength3D);
        return;
    }
    // Reading the row can fail in the database; items not reached by then keep their old values.
    ReadJob([&] {
        const PositionResults result = GetPositionSelected();
        const Point nominal = result.DesignPos->GetCoordinates();
        const Point measured = measurements.GetCurrentItem()->GetPosition().GetCoordinates();
        SetItemVal(MI_PosMeasTime, measurements.GetElementStr());
        StringC counter;
        // Counts from 1: index 2 of 12 rows gives (3 / 12).
        counter.Format("(%d / %d)", measurements.GetCurrentIndex() + 1, measurements.GetItemCount());
        SetItemVal(MI_PosMeasCounter, counter);
        SetPoint(MI_PosMeasEasting, measured);
        SetPoint(MI_PosMeasDeltaX, Calcs::CoordsDeltas(result, measured));
        SetDisplacements(MI_PosMeasDisplaceLong, Calcs::AlignmentDisplacement(result, *m_spSet, measured));
        SetOrClear(MI_PosMeasVecAz2D, nominal.AzimuthTo(measured));
        SetOrClear(MI_PosMeasVecLength2D, nominal.Distance2DTo(measured));
        SetOrClear(MI_PosMeasVecAz3D, nominal.ElevationAngleTo(measured));
        SetOrClear(MI_PosMeasVecLength3D, nominal.Distance3DTo(measured));
    });
}

}  // namespace FWT
