/*
 * Holds the set being measured, the order in which its positions are aimed at, and the values the
 * pages show. SetPositionSet comes first, then CreateIterator sorts the positions by direction,
 * and GetCurrent and Advance walk through them. Displacements are reckoned in two ways: against
 * the place aimed at for the limit, and against the nominal place for display. TakeUpRun fills the
 * same values from the job when a run is resumed.
 */
#include "FWT_MeasModel.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_ReportDbError.h"
#include "API_Assert.h"
#include "FWT_Accessors.h"
#include "FWT_Calcs.h"
#include "FWT_MonitoringSet.h"
#include "FWT_SessionGuard.h"
#include "GMAT_DateTime.h"
#include "GUI_Format.h"
#include "MAT_Inverse.h"
#include "MAT_Result.h"
#include "MAT_SetupTransformation.h"
#include "ODM_DbApplication.h"
#include "ODM_DbApplicationTypeFilter.h"
#include "ODM_DbError.h"
#include "ODM_DbOPTMeasurement.h"
#include "ODM_DbTechPointClassFilter.h"
#include "ODM_DbTechPointIdFilter.h"
#include "ODM_DbTechPointTimeRangeFilter.h"
#include "ODM_DbTechnicalPointFilterList.h"
#include "TBL_SurveyModel.h"
#include "TPI_Sensor.h"

#include <algorithm>
#include <numbers>
#include <tuple>

namespace FWT {
namespace {

/// Begins behind the widest gap, so that the telescope turns one way and never through it.
void OrderByDirection(std::vector<MeasModel::PositionData>& targets)
{
    // Stable, so positions in the same direction keep the order they have in the set.
    std::ranges::stable_sort(targets, {}, &MeasModel::PositionData::Hz);
    auto first = targets.begin();
    double widest = -1.0;
    for (auto target = targets.begin(); target != targets.end(); ++target) {
        // The last target is followed by the first, which closes the circle. A single target
        // follows itself with a gap of 0, still wider than the initial -1.
        const auto next = std::next(target) != targets.end() ? std::next(target) : targets.begin();
        double gap = next->Hz - target->Hz;
        // Only the step from the last target back to the first can be negative. For directions
        // 0.1, 0.3 and 6.0 the gaps are 0.2, 5.7 and -5.9 + 6.283 = 0.383. The widest ends at 6.0,
        // so the order becomes 6.0, 0.1, 0.3 and the telescope turns by 0.583 in all instead of
        // 5.9.
        if (gap < 0.0) {
            gap += 2.0 * std::numbers::pi;
        }
        if (gap > widest) {
            widest = gap;
            first = next;
        }
    }
    std::rotate(targets.begin(), first, targets.end());
}

/// Its last measurement in the job.
ODM::DbTechnicalPointRefC FindStored(const Position& position)
{
    // Times are counted in days, and a day has 1440 minutes.
    constexpr double oneMinute = 1.0 / 1440.0;
    ODM::DbTechPointTimeRangeFilterC time;
    // The controller stamps the position just after storing the point, so the point is a little
    // older than m_dLastMeasTime. The minute before it covers that delay.
    time.Set(position.m_dLastMeasTime - oneMinute, position.m_dLastMeasTime);
    ODM::DbTechPointIdFilterC id;
    id.Set(position.GetName());
    const ODM::DbTechPointClassFilterC measured(SDI::PositionC::CCF_Measured);
    ODM::DbTechnicalPointFilterListC filters;
    filters.Add(&time);
    filters.Add(&id);
    filters.Add(&measured);
    const ODM::DbTechnicalPointSortCriterionC byTime(0, ODM::DbSortCriterionC::SC_Time);
    ODM::DbTechnicalPointRefC last;
    for (auto found = ODM::DbTechnicalPointExtentC(ABL::GetMeasurementJob()).Query(&filters, byTime); !found.IsAtEnd();
         found.Next()) {
        // The query is sorted by time, and the last hit is kept.
        last = found.Get();
    }
    return last;
}

bool IsSameStation(const SDI::OPTSetupDataC& a, const SDI::OPTSetupDataC& b)
{
    // Angles depend on all three values, so a difference in any of them makes old readings
    // useless.
    return a.GetStationPosition() == b.GetStationPosition() && a.GetOrientation() == b.GetOrientation() &&
           a.GetInstrumentHeight() == b.GetInstrumentHeight();
}

/// The last angles and distances to it, unless they were read from another station than the one in force.
SDI::OPTMeasDataC FindReadings(const Position& position, const SDI::OPTSetupDataC& station)
{
    try {
        const ODM::DbTechnicalPointRefC point = FindStored(position);
        const auto measurement = point.IsNull() ? ODM::DbOPTMeasurementRefC() : point->GetMeasurement();
        if (!measurement.IsNull() && !measurement->GetSetup().IsNull() &&
            IsSameStation(measurement->GetSetup()->GetSetupData(), station)) {
            return measurement->GetMeasData();
        }
    } catch (const ODM::DbErrorC& error) {
        // A database error is reported and then treated like a missing measurement, so the caller
        // gets undefined angles and not an exception.
        ABL::ReportDbError(error, 0);
    }
    SDI::OPTMeasDataC none;
    none.SetHz(GMP::UNDEFINED);
    none.SetV(GMP::UNDEFINED);
    return none;
}

/// Of the newest run over the set.
int FindRound(const PositionSet& set)
{
    const ODM::DbApplicationTypeFilterC filter(ODM::DbApplicationC::AT_Farwatch);
    const int id = static_cast<int>(set.m_refApplication.GetUniqueId());
    for (auto found = ODM::DbApplicationExtentC(ABL::GetMeasurementJob()).Query(&filter, ODM::NEWEST_FIRST);
         !found.IsAtEnd(); found.Next()) {
        const ODM::DbApplicationRefC run = found.Get();
        DbMonitoringMeasSettingAccessor setting;
        // Runs come newest first, so the first match is the one wanted. A run counts only if
        // Attach returns zero and its setting names this set.
        if (run.GetName() == StringC("TM_Measurements") && !setting.Attach(*run) && setting.GetSetUniqueId() == id) {
            DbMonitoringMeasResultAccessor measured;
            measured.Attach(*run);
            // A negative count would turn into a huge number in the cast to unsigned in TakeUpRun.
            return std::max(measured.GetSetCount(), 0);
        }
    }
    return 0;
}

bool IsWhole(const SDI::CoordinatePointC& place)
{
    // Plan coordinates alone are not enough, because without a height no vertical angle can be
    // computed.
    return !place.IsEmpty() && !GMP::IsNAN(place.GetHeight());
}

}  // namespace

MeasModel::MeasModel()
{
    VERIFY(AddItem(MI_PointId, VT_WString));
    VERIFY(AddItem(MI_MeasuredId, VT_WString));
    VERIFY(AddItem(MI_MeasuredTime, VT_WString));
    // Relies on the items from MI_DeltaX to MI_Offset having consecutive numbers, as ResetCalcs
    // does. A new real value belongs between them.
    for (int item = MI_DeltaX; item <= MI_Offset; ++item) {
        VERIFY(AddItem(item, VT_Real));
    }
}

bool MeasModel::SetModel(GUI::ModelC* model)
{
    // Another kind of model is refused and the present one stays; GetSurveyModel depends on this
    // type.
    return VERIFY(dynamic_cast<TBL::SurveyModelC*>(model) != nullptr) && ModelHandlerC::SetModel(model);
}

TBL::SurveyModelC* MeasModel::GetSurveyModel() const
{
    return dynamic_cast<TBL::SurveyModelC*>(GetModel());
}

void MeasModel::SetPositionSet(const std::shared_ptr<PositionSet>& set)
{
    // A null or empty set is refused and the old one stays in force.
    if (!VERIFY(set != nullptr) || !VERIFY(set->GetCollection()->Count() > 0)) {
        return;
    }
    m_spSet = set;
    m_strTitleBase = set->GetName();
    // Until CreateIterator is called there is no order, and GetCurrent returns null.
    m_data.clear();
    m_iIndex = 0;
    m_pointDisplacement.SetEmpty();
    // A run that goes on after a restart shows what it has measured.
    if (!SessionGuard::Instance()->IsRestoring()) {
        for (const PositionPtrT& position : *set->GetCollection()) {
            // From here on a time of 0.0 means not measured in this run; ShowRound and
            // ShowLastMeasured pass over such positions.
            position->m_dLastMeasTime = 0.0;
            position->m_bLastMeasured = false;
        }
    }
}

SDI::CoordinatePointC MeasModel::GetTarget(const Position& position) const
{
    // A position that came without such a place would never be measured.
    return m_spSet->GetPositToLast() && IsWhole(position.GetExpected()) ? position.GetExpected()
                                                                        : position.GetCoordinates();
}

SDI::CoordinatePointC MeasModel::GetOtherTarget(const Position& position) const
{
    // Without a whole last place the retry aims at the normal target again.
    return IsWhole(position.GetLastMeasured()) ? position.GetLastMeasured() : GetTarget(position);
}

bool MeasModel::ComputeAngles(const SDI::CoordinatePointC& target, double reflectorHeight, double& hz, double& v) const
{
    if (!VERIFY(GetSurveyModel() != nullptr)) {
        return false;
    }
    const TPI::InstrumentSetupC setup = GetSurveyModel()->GetSetup();
    SDI::PositionC from = setup.GetStationPosition();
    // Starts as a copy of the station, so that both ends agree in everything but the coordinates.
    SDI::PositionC to = from;
    to.SetCoordinates(target);
    const MAT::SetupTransformationC correction(setup);
    // Both ends need the same correction, or the direction between them would be wrong.
    correction.Apply(from);
    correction.Apply(to);
    MAT::InverseC inverse;
    const double scale = SDI::OPTCorrectionC::ConvertPPMToScaleFactor(TPI::Sensor()->GetCorrection().GetPpm());
    // Anything less than a solution in three dimensions counts as failure, since the telescope
    // needs both angles. The outputs are written only on success.
    if (MAT::Inverse(inverse, from, to, setup.GetDeltaAzimuthCorrection(), setup.GetInstrumentHeight(), reflectorHeight,
                     scale) != MAT::MAT_3DSolution) {
        return false;
    }
    hz = inverse.hz;
    v = inverse.v;
    return true;
}

void MeasModel::CreateIterator()
{
    if (!VERIFY(m_spSet != nullptr) || !VERIFY(GetSurveyModel() != nullptr)) {
        return;
    }
    m_data.clear();
    m_iIndex = 0;
    m_bPassBegun = false;
    std::vector<PositionData> failing;
    for (const PositionPtrT& position : *m_spSet->GetCollection()) {
        PositionData data{0.0, 0.0, position};
        // The angles here serve for sorting and to see whether the position can be aimed at. A
        // reflector height of 0.0 will do, because MeasurePosition computes them again with the
        // real one.
        const bool isReachable = ComputeAngles(GetTarget(*position), 0.0, data.Hz, data.Vt);
        (isReachable ? m_data : failing).push_back(data);
    }
    OrderByDirection(m_data);
    // Positions without angles go to the end, so that they are still tried and reported as failed.
    // If none has angles the order stays empty, and MeasurePosition reports that it is not ready.
    if (!m_data.empty()) {  // else it is the station that is missing
        m_data.insert(m_data.end(), failing.begin(), failing.end());
    }
}

bool MeasModel::IsMeasuredInPass(const Position& position) const
{
    // m_bLastMeasured may date from an earlier set, so only positions before the current one
    // count. With m_iIndex at 2 these are entries 0 and 1.
    const auto end = m_data.begin() + m_iIndex;
    return position.m_bLastMeasured &&
           std::any_of(m_data.begin(), end, [&](const PositionData& data) { return data.Pos.get() == &position; });
}

bool MeasModel::IsAnyMeasuredInPass() const
{
    return std::any_of(m_data.begin(), m_data.begin() + m_iIndex,
                       [](const PositionData& data) { return data.Pos->m_bLastMeasured; });
}

MeasModel::PositionData* MeasModel::GetCurrent()
{
    // Points into m_data, so the pointer must not be kept across CreateIterator or SetPositionSet.
    return m_data.empty() ? nullptr : &m_data[static_cast<std::size_t>(m_iIndex)];
}

bool MeasModel::Advance()
{
    // At the last entry the index stays where it is: with three entries and index 2, 3 >= 3 gives
    // false. An empty order gives false as well.
    if (m_iIndex + 1 >= static_cast<int>(m_data.size())) {
        return false;
    }
    ++m_iIndex;
    return true;
}

void MeasModel::ResetCalcs()
{
    m_pointDisplacement.SetEmpty();
    for (int item = MI_DeltaX; item <= MI_Offset; ++item) {
        SetItemEmpty(item);
    }
}

void MeasModel::CalcPointDisplacement()
{
    const PositionData* const current = GetCurrent();
    if (VERIFY(current != nullptr)) {
        // Takes the survey model's current position, so it has to run before the telescope turns
        // to the next target.
        ShowMoved(*current->Pos, GetSurveyModel()->GetCurrentPosition().GetCoordinates(), GMAT::Now());
    }
}

GMP::VectorC MeasModel::GetDisplacement(const Position& position, const Point& measured) const
{
    // Measured from the place aimed at. If that is the last place, this is the movement since then
    // and not the whole movement.
    const Point moved = Calcs::Deltas(GetTarget(position), measured);
    return {moved.GetX(), moved.GetY(), moved.GetZ()};
}

bool MeasModel::IsBeyondLimit(const GMP::VectorC& displacement) const
{
    const auto set = std::dynamic_pointer_cast<MonitoringSet>(m_spSet);
    // Only the movement in plan counts, not the height, and a value equal to the limit is still
    // within it.
    return VERIFY(set != nullptr) && set->GetUseBlander() && displacement.GetPlanLength() > set->GetBlander();
}

bool MeasModel::IsBeyondLimit() const
{
    return IsBeyondLimit(m_pointDisplacement);
}

void MeasModel::ShowMoved(const Position& position, const Point& measured, double time)
{
    // Kept for the limit, whereas the items below count from the nominal place. With nominal
    // 100.000, expected 100.020 and measured 100.021 the limit sees 0.001 and the page shows
    // 0.021.
    m_pointDisplacement = GetDisplacement(position, measured);
    SetItemVal(MI_MeasuredId, position.GetName());
    SetItemVal(MI_MeasuredTime, GUI::Date2String(time) + " " + GUI::Time2String(time));
    const Point deltas = Calcs::Deltas(position.GetCoordinates(), measured);
    SetItemVal(MI_DeltaX, deltas.GetX());
    SetItemVal(MI_DeltaY, deltas.GetY());
    SetItemVal(MI_DeltaZ, deltas.GetZ());
    // The distance of the differences from the origin is the length of the movement.
    SetItemVal(MI_Dist3D, deltas.Distance3DTo({0.0, 0.0, 0.0}));
}

void MeasModel::CalcAlignmentDisplacement()
{
    const PositionData* const current = GetCurrent();
    if (VERIFY(current != nullptr)) {
        ShowMovedAlong(*current->Pos, GetSurveyModel()->GetCurrentPosition().GetCoordinates());
    }
}

void MeasModel::ShowMovedAlong(const Position& position, const Point& measured)
{
    const auto set = std::dynamic_pointer_cast<MonitoringSet>(m_spSet);
    if (!VERIFY(set != nullptr)) {
        return;
    }
    // A position's own azimuth takes precedence over that of the set.
    const AlignmentAzimuth azimuth =
        position.m_alignmentAzimuth.IsActive() ? position.m_alignmentAzimuth : set->GetAlignmentAz();
    const Displacements moved = Calcs::AlignmentDisplacement(position.GetCoordinates(), measured, azimuth);
    // Emptied, or the values of the target before would remain beside the new name.
    if (moved.IsEmpty()) {
        SetItemEmpty(MI_DistAlong);
        SetItemEmpty(MI_Offset);
    } else {
        SetItemVal(MI_DistAlong, moved.GetAlong());
        SetItemVal(MI_Offset, moved.GetOffset());
    }
}

void MeasModel::TakeUpRun()
{
    try {
        // The set must have been given before. The round is read first, so that counting goes on
        // from the last run's number.
        m_spSet->SetSetCount(static_cast<unsigned>(FindRound(*m_spSet)));
        ShowLastMeasured();
        ShowRound();
    } catch (const ODM::DbErrorC& error) {
        ABL::ReportDbError(error, 0);
    }
}

void MeasModel::ShowRound()
{
    const PositionCollection& positions = *m_spSet->GetCollection();
    // Compares in this order: measured at all, last try successful, beyond the limit, distance
    // from the nominal place. A target beyond the limit that lies 0.012 away is thus preferred to
    // one within it at 0.030.
    const auto shown = std::ranges::max_element(positions, {}, [this](const PositionPtrT& position) {
        const Point measured = position->GetLastMeasured();
        return std::tuple(position->m_dLastMeasTime > 0.0, position->m_bLastMeasured,
                          IsBeyondLimit(GetDisplacement(*position, measured)),
                          Point(position->GetCoordinates()).Distance3DTo(measured));
    });
    if (shown != positions.end() && (*shown)->m_dLastMeasTime > 0.0) {
        ShowMoved(**shown, (*shown)->GetLastMeasured(), (*shown)->m_dLastMeasTime);
        ShowMovedAlong(**shown, (*shown)->GetLastMeasured());
    }
}

void MeasModel::ShowLastMeasured()
{
    const PositionCollection& positions = *m_spSet->GetCollection();
    const auto last =
        std::ranges::max_element(positions, {}, [](const PositionPtrT& position) { return position->m_dLastMeasTime; });
    // If even the latest time is 0.0, nothing has been measured and the display stays as it is.
    if (last == positions.end() || !((*last)->m_dLastMeasTime > 0.0)) {
        return;
    }
    const Position& position = **last;
    SetItemVal(MI_PointId, position.GetName());
    SDI::PositionC place;
    place.SetCoordinates(position.GetLastMeasured());
    // The readings may be undefined if the station has changed; the place is set separately and is
    // shown all the same.
    GetSurveyModel()->SetCurrentMeasurement(FindReadings(position, GetSurveyModel()->GetSetup()));
    GetSurveyModel()->SetCurrentPosition(place);
}

}  // namespace FWT
