/*
 * Moves a monitoring set between memory and the measurement job. In the job a set is an
 * application record with the values of the set, plus one point result for each position, which
 * refers to a control point. Load, NewSet and SaveSet make a set the current one by filling
 * m_spSet and m_ApplicationRef; UpdateSet, UpdatePositions and AddPoint then work on these two.
 * Positions keep a reference to their record in m_refPR. Changes in several records are stored
 * together, and references in memory mostly follow once that has succeeded.
 */
#include "FWT_PositionSetModel.h"

#include "ABL_AppConfigModel.h"
#include "ABL_AppSystemInfo.h"
#include "ABL_DatabaseListIterator.h"
#include "ABL_JobHelper.h"
#include "ABL_JobManagementController.h"
#include "ABL_PointListIterator.h"
#include "ABL_PointPlace.h"
#include "ABL_PointUse.h"
#include "ABL_ReportDbError.h"
#include "ABL_Version.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "CVT_Converter.h"
#include "FWT_Point.h"
#include "FWT_PositionSetDbListIterator.h"
#include "FWT_Texts.h"
#include "GMAT_DateTime.h"
#include "GUIEx_PointListController.h"
#include "GUI_Message.h"
#include "ODM_DbApplication.h"
#include "ODM_DbError.h"
#include "ODM_DbOPTMeasurement.h"
#include "ODM_DbPointResRolenameFilter.h"
#include "ODM_DbTechPointClassFilter.h"
#include "ODM_DbTechPointStatusFilter.h"
#include "ODM_DbTechnicalPointFilterList.h"
#include "ODM_StoreWhole.h"
#include "SDI_OPTMeasData.h"
#include "TPI_ReflectorConfig.h"
#include "TPI_Sensor.h"
#include "UTL_TextIncrementer.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

namespace FWT {
namespace {

// An empty id stands for a point that can't be named: ReadSet skips it and AddPoint refuses it.
StringC GetPointId(const ODM::DbTechnicalPointRefC& point)
{
    return point.IsNull() || point->GetAbstractPoint().IsNull() ? StringC() : point->GetAbstractPoint()->GetPointId();
}

/// Each value once, in the order of the record: its getter and setter in the set, then those in the record.
template <class VisitT>
void VisitValues(VisitT visit)
{
    using SetT = PositionSet;
    using RecordT = DbPositionSetAccessor;
    // WriteSetFields and ReadSetFields both run through this list, so a new value needs one more
    // line here and is then written and read alike.
    visit(&SetT::GetName, &SetT::SetName, &RecordT::GetName, &RecordT::SetName);
    visit(&SetT::GetPointsCount, &SetT::SetPointsCount, &RecordT::GetPointsCount, &RecordT::SetPointsCount);
    visit(&SetT::GetUseTwoFaces, &SetT::SetUseTwoFaces, &RecordT::GetUseTwoFaces, &RecordT::SetUseTwoFaces);
    visit(&SetT::GetStoreMeasPoint, &SetT::SetStoreMeasPoint, &RecordT::GetStoreMeasPoint, &RecordT::SetStoreMeasPoint);
    visit(&SetT::GetPositToLast, &SetT::SetPositToLast, &RecordT::GetPositToLast, &RecordT::SetPositToLast);
    visit(&SetT::GetShowMeasErrors, &SetT::SetShowMeasErrors, &RecordT::GetShowMeasErrors, &RecordT::SetShowMeasErrors);
    visit(&SetT::GetMeasErrorTimeout, &SetT::SetMeasErrorTimeout, &RecordT::GetMeasErrorTimeout,
          &RecordT::SetMeasErrorTimeout);
    visit(&SetT::GetDefaultReflector, &SetT::SetDefaultReflector, &RecordT::GetDefaultReflector,
          &RecordT::SetDefaultReflector);
}

/// Where a position is nominally, as a control point of the job.
SDI::PositionC MakeControlPosition(const SDI::CoordinatePointC& coordinates)
{
    // Zeros as quality say that the coordinates have no error, as they are nominal ones and not
    // measured.
    constexpr std::array<double, 6> exact{};
    SDI::PositionC position;
    position.SetCoordinateClass(SDI::PositionC::CC_Control);
    position.SetCoordinateSubClass(SDI::PositionC::CSC_PositionAndHeight);
    position.SetCoordinateSourcePos(SDI::PositionC::CSRC_Typed);
    position.SetCoordinateSourceHgt(SDI::PositionC::CSRC_Typed);
    position.SetCRS(SDI::CrsC(SDI::CrsC::CS_Grid, SDI::CrsC::GD_Local, SDI::CrsC::HK_Orthometric));
    position.SetQuality(
        SDI::QualityC(exact.data(), 0.0, SDI::QualityC::QF_Plan | SDI::QualityC::QF_Mixed | SDI::QualityC::QF_Height));
    position.SetCoordinates(coordinates);
    return position;
}

/// The job's control point of this id, wherever it is. A job without one gets it at this place.
/// @param set null for a known point; else the copy of a measured one, which is nobody else's
ODM::DbTechnicalPointRefC GetControlPoint(ODM::DbDatabaseC* job, const StringC& id, SDI::PositionC position,
                                          const ODM::DbApplicationRefC& set)
{
    const auto known = FindControlPoint(job, id);
    if (!known.IsNull()) {
        return known;
    }
    // The id may exist with measured points alone. It is used again then, so that the control
    // point comes under the same name.
    auto name = ODM::DbAbstractPointC::Find(job, id);
    if (name.IsNull()) {
        name = ODM::DbAbstractPointC::Create(job, id);
    }
    // The position may come from a measured point and have its class. As a control point it is
    // found by FindControlPoint the next time, and no second one is created.
    position.SetCoordinateClass(SDI::PositionC::CC_Control);
    // With a set given, DeletePosition recognises the point as a copy and removes it with the last
    // position that uses it. With null the point belongs to the job and outlives the set.
    return ODM::DbTechnicalPointC::Create(job, name, position, set);
}

/// Where another set watches the prism high above this mark; without one it stands on the mark. Sets from the office
/// may have another point of this id.
double FindPrismHeight(const ODM::DbAbstractPointRefC& id, const Point& mark, double rodHeight)
{
    const auto control = FindControlPoint(id.GetDatabase(), id->GetPointId());
    double prism = mark.GetZ();
    if (control.IsNull()) {
        return prism;
    }
    for (auto found = control->GetPointResults().Query(); !found.IsAtEnd(); found.Next()) {
        DbPositionAccessor position;
        position.Attach(*found.Get());
        SDI::CoordinatePointC place;
        position.GetCoordinates(place);
        const Point watched(place);
        // Half the rod height tells a watched prism from a watched mark. With the mark at 100.0
        // and a rod of 1.5, a position at 101.5 is 1.5 away, more than 0.75, and gives the prism
        // height; one at 100.0 doesn't count. If several match, the last one decides.
        if (position.GetName() == id->GetPointId() && watched.Distance2DTo(mark) <= ABL::BESIDE_IT &&
            std::abs(watched.GetZ() - mark.GetZ()) > std::abs(rodHeight) / 2.0) {
            prism = watched.GetZ();
        }
    }
    return prism;
}

/// What a record lacks is taken from the job's point. False, and told, when that can't be converted.
bool CompletePlace(Position& position, const ODM::DbTechnicalPointRefC& point)
{
    const Point own = position.GetCoordinates();
    // A record with all three coordinates keeps them, even if the point in the job has another
    // place by now.
    if (!own.IsEmpty() && own.Is3D()) {
        return true;
    }
    try {
        SDI::PositionC known = point->GetPosition();
        CVT::ConverterC().Convert(known);
        position.SetCoordinates(known.GetCoordinates());
        return true;
    } catch (const CVT::ErrorC& error) {
        constexpr int seconds = 10;  // a station reads its set after a restart, and nobody is there
        GUI::ShowHostMessage(CVT::ErrorC::GetMessageNumber(error.GetCode()), {}, seconds);
        return false;
    }
}

ODM::DbDatabaseC* OpenMeasurementJob(ABL::JobHelperC& helper)
{
    // The helper belongs to the caller, so that it is still there while the caller works with the
    // job.
    return helper.Open(ABL::JobHelperC::JUT_MeasJob);
}

}  // namespace

ODM::DbTechnicalPointRefC FindControlPoint(ODM::DbDatabaseC* job, const StringC& id)
{
    const auto name = ODM::DbAbstractPointC::Find(job, id);
    if (name.IsNull()) {
        return {};
    }
    // A typed point comes before a copy, and the first one is taken if there are several.
    if (const auto known = ABL::FindTyped(name); !known.empty()) {
        return known.front();
    }
    // The height with which a levelling line began has the class of these copies, too.
    const ODM::DbTechPointClassFilterC control(SDI::PositionC::CCF_Control);
    // No flag is demanded, and two are excluded: the copies that DeletePosition has marked as
    // deleted, and the levelled heights.
    const ODM::DbTechPointStatusFilterC copies(
        0, ODM::DbTechnicalPointC::TS_LogDeleted | ODM::DbTechnicalPointC::TS_Levelled);
    ODM::DbTechnicalPointFilterListC filters;
    filters.Add(&control);
    filters.Add(&copies);
    const auto copy = name->GetTechnicalPoints().Query(&filters);
    return copy.IsAtEnd() ? ODM::DbTechnicalPointRefC() : copy.Get();
}

bool PositionSetModel::ExistsSet(const StringC& name) const
{
    PositionSetDbListIterator sets;
    sets.Load(GetAppId(), GetPositionRoleName());
    // Upper and lower case make no difference. The current set is left out, so that it may keep
    // its own name.
    return std::ranges::any_of(sets.GetEntries(), [&](const ODM::DbApplicationRefC& entry) {
        return entry != m_ApplicationRef && name.CompareNoCase(DbApplicationName(entry)) == 0;
    });
}

// Reading.

int PositionSetModel::ReadSet(const ODM::DbApplicationRefC& entry)
{
    if (!VERIFY(!entry.IsNull())) {
        return E_FAILED;
    }
    // The set is built apart from the model. When the database throws, m_spSet and
    // m_ApplicationRef still hold the former set.
    const SetPtrT set = CreateSet();
    try {
        const ODM::DbPointResRolenameFilterC filter(GetPositionRoleName());
        for (auto found = entry->GetPointResults().Query(&filter); !found.IsAtEnd(); found.Next()) {
            const ODM::DbPointResultRefC record = found.Get();
            const auto point = record->GetTechnicalPoint();
            // Results whose point has no id or is marked as deleted don't become positions.
            if (GetPointId(point).IsEmpty() || (point->GetStatus() & ODM::DbTechnicalPointC::TS_LogDeleted) != 0) {
                continue;
            }
            const PositionPtrT position = CreatePosition();
            position->SetName(GetPointId(point));
            ReadPosition(record, position);
            position->m_refPR = record;
            // A position without a usable place is left out, and the rest of the set is still
            // read.
            if (CompletePlace(*position, point)) {
                set->GetCollection()->Add(position);
            }
        }
        ReadSetRecord(entry, set);
    } catch (const ODM::DbErrorC& error) {
        API::Log(LOG, 6, "DbError: %d - %.240s", error.GetCode(), error.what());
        ABL::ReportDbError(error);
        return E_FAILED;
    }
    set->m_refApplication = entry;
    // This replaces the count from the record, as positions may have been skipped above: a record
    // that says 5 gives 4 when one point is marked as deleted.
    set->SetPointsCount(static_cast<unsigned short>(set->GetCollection()->Count()));
    m_ApplicationRef = entry;
    m_spSet = set;
    m_bNew = m_bPointsChanged = false;
    return E_OK;
}

int PositionSetModel::ReloadSet()
{
    // The model gets a new set object. Changes that weren't stored are lost, and positions held
    // from before no longer belong to the current set.
    return ReadSet(m_ApplicationRef);
}

int PositionSetModel::Load(const StringC& name, const StringC& appId, ODM::DbDatabaseC* job)
{
    PositionSetDbListIterator sets;
    sets.Load(appId, GetPositionRoleName(), job);
    if (sets.IsEmpty()) {
        return E_NO_SET;
    }
    // An empty name takes the current entry of the loaded list. E_NO_SET says that there are no
    // sets at all, E_FAILED that none has this name or that reading failed.
    return name.IsEmpty() || sets.Search(name) ? ReadSet(sets.GetCurrentItem()) : int(E_FAILED);
}

void PositionSetModel::ReadPosition(const ODM::DbPointResultRefC& record, const PositionPtrT& position) const
{
    DbPositionAccessor accessor;
    accessor.Attach(*record);
    position->SetName(accessor.GetName());
    position->SetReflectorName(accessor.GetReflectorName());
    SDI::CoordinatePointC place = position->GetCoordinates();
    accessor.GetCoordinates(place);
    position->SetCoordinates(place);
    place = position->GetExpected();
    accessor.GetExpected(place);
    position->SetExpected(place);
    place = position->GetLastMeasured();
    accessor.GetLastMeasured(place);
    position->SetLastMeasured(place);
    position->m_dLastMeasTime = accessor.GetLastMeasTime();
    // A time of 0 means never measured, which is neither success nor failure. With a time above 0,
    // the flag of the record decides between the two.
    position->m_bLastMeasured = position->m_dLastMeasTime > 0.0 && !accessor.GetLastTryFailed();
    position->m_alignmentAzimuth = accessor.GetAlignmentAz();
}

std::unique_ptr<DbPositionAccessor> PositionSetModel::CreatePositionAccessor(const PositionPtrT& position) const
{
    auto accessor = std::make_unique<DbPositionAccessor>();
    accessor->SetName(position->GetName());
    accessor->SetReflectorName(position->GetReflectorName());
    accessor->SetCoordinates(position->GetCoordinates());
    accessor->SetExpected(position->GetExpected());
    accessor->SetLastMeasured(position->GetLastMeasured());
    accessor->SetLastMeasTime(position->m_dLastMeasTime);
    // The reverse of ReadPosition: time 0 is stored as not failed, a time above 0 without a valid
    // measurement as failed. Otherwise a position that was never tried would come back as a
    // failure.
    accessor->SetLastTryFailed(position->m_dLastMeasTime > 0.0 && !position->m_bLastMeasured);
    accessor->SetAlignmentAz(position->m_alignmentAzimuth);
    return accessor;
}

void PositionSetModel::WriteSetFields(DbPositionSetAccessor& accessor, const PositionSet& set)
{
    // From the getter of the set to the setter of the record; the other two members of each line
    // are for reading.
    VisitValues([&](auto get, auto, auto, auto store) { std::invoke(store, accessor, std::invoke(get, set)); });
}

void PositionSetModel::ReadSetFields(const DbPositionSetAccessor& accessor, PositionSet& set)
{
    VisitValues([&](auto, auto take, auto load, auto) { std::invoke(take, set, std::invoke(load, accessor)); });
}

// Writing.

ODM::DbApplicationRefC PositionSetModel::CreateSetRecord(ODM::DbDatabaseC* job, const StringC& appId) const
{
    // The values come from m_spSet, so callers have to set that first, as SaveSet and NewSet do.
    ABL::VersionC version;
    VERIFY(ABL::AppConfigModelC::ReadAppVersion(AT_AppId, version));
    const auto entry =
        ODM::DbApplicationC::Create(job, appId, ODM::DbApplicationC::RK_TotalStation, ODM::DbApplicationC::AT_Farwatch);
    entry->SetVersion(version.GetNumber());
    WriteSetRecord(entry);
    return entry;
}

void PositionSetModel::WriteSetRecord(const ODM::DbApplicationRefC& entry) const
{
    // The accessor is a temporary that owns the result and ends with this statement, so the result
    // has to be handed over within it.
    entry->SetGenericResult(*CreateSetAccessor(m_spSet)->GetResult());
    ABL::PointUseAccessorC use;
    use.Attach(*entry);
    use.SetText(GetUseOfPoints(*m_spSet));
}

ODM::DbPointResultRefC PositionSetModel::CreatePositionRecord(ODM::DbDatabaseC* job,
                                                              const ODM::DbApplicationRefC& entry,
                                                              const PositionPtrT& position,
                                                              const ODM::DbTechnicalPointRefC& point) const
{
    const auto record = ODM::DbPointResultC::Create(job, GetPositionRoleName(), entry, point);
    record->SetGenericResult(*CreatePositionAccessor(position)->GetResult());
    entry->SetFlags(1);  // has point results
    return record;
}

void PositionSetModel::SaveSet(const SetPtrT& set, const StringC& appId)
{
    ABL::JobHelperC helper;
    ODM::DbDatabaseC* const job = OpenMeasurementJob(helper);
    if (!VERIFY(set != nullptr) || !VERIFY(job != nullptr)) {
        return;
    }
    // CreateSetRecord reads m_spSet, so this comes before the writing. A set without a name
    // becomes the current one, too, but isn't stored.
    m_spSet = set;
    if (set->GetName().IsEmpty()) {
        return;
    }
    ODM::DbTransactionC transaction(job);
    // Deleting the old set of this name and writing the new one belong to one transaction, so the
    // job isn't left with neither of them.
    transaction.Begin();
    PositionSetDbListIterator sets;
    sets.Load(appId, GetPositionRoleName(), job);
    if (sets.Search(set->GetName())) {
        VERIFY(sets.Delete());
    }
    const ODM::DbApplicationRefC entry = CreateSetRecord(job, appId);
    std::vector<ODM::DbPointResultRefC> records;
    for (const PositionPtrT& position : *set->GetCollection()) {
        // No set is given, so a point created here belongs to the job and stays when the set is
        // deleted.
        const auto point =
            GetControlPoint(job, position->GetName(), MakeControlPosition(position->GetCoordinates()), {});
        records.push_back(CreatePositionRecord(job, entry, position, point));
    }
    transaction.Commit();

    m_ApplicationRef = set->m_refApplication = entry;
    // The references are given out after the commit, so that no position refers to a record that
    // was never stored. Both loops walk the same unchanged collection, which is why the records
    // fit by their order.
    auto record = records.begin();
    for (const PositionPtrT& position : *set->GetCollection()) {
        position->m_refPR = *record++;
    }
}

StringC PositionSetModel::MakeSetName() const
{
    constexpr int partOfName = 13;  // ids have 16 characters
    const StringC jobName = ABL::AppSystemInfoC::Instance()->GetJobName(ABL::AppSystemInfoC::JM_MeasJob);
    if (!ExistsSet(jobName)) {
        return jobName;
    }
    // Three characters are left for the number. A job "TunnelEastPortal" whose name is taken gives
    // "TunnelEastPor_01" with 16 characters, then "_02" and so on until a name is free or the
    // number can't go up.
    UTL::TextIncrementerC number(jobName.Left(partOfName) + "_01");
    while (ExistsSet(number.GetText()) && VERIFY(number.Inc())) {
    }
    return number.GetText();
}

void PositionSetModel::NewSet(const StringC& name)
{
    ABL::JobHelperC helper;
    ODM::DbDatabaseC* const job = OpenMeasurementJob(helper);
    if (!VERIFY(job != nullptr)) {
        return;
    }
    // Has to be empty before MakeSetName is called: ExistsSet leaves out the current set, and the
    // new one could otherwise get the name of the set that was open before.
    m_ApplicationRef = ODM::DbApplicationRefC();
    const SetPtrT set = CreateSet();
    set->SetName(name.IsEmpty() ? MakeSetName() : name);
    m_spSet = set;
    m_bNew = true;
    m_bPointsChanged = false;
    ODM::DbApplicationRefC entry;
    // If this fails, the new set stays in memory while m_ApplicationRef stays null, and UpdateSet
    // and AddPoint then return E_FAILED.
    if (ODM::StoreWhole(job, [&] { entry = CreateSetRecord(job, GetAppId()); })) {
        m_ApplicationRef = set->m_refApplication = entry;
    }
}

int PositionSetModel::UpdateSet()
{
    if (m_ApplicationRef.IsNull() || !m_ApplicationRef.IsInDB() || m_spSet == nullptr) {
        return E_FAILED;
    }
    if (m_spSet->GetName().IsEmpty()) {
        return E_NO_SET;
    }
    const bool isStored = ODM::StoreWhole(m_ApplicationRef.GetDatabase(), [this] {
        m_ApplicationRef->SetTimeStamp(GMAT::Now());
        WriteSetRecord(m_ApplicationRef);
        WritePositions();
    });
    // The flag is cleared only when the whole set is stored; after a failure it keeps its value.
    m_bPointsChanged = m_bPointsChanged && !isStored;
    return isStored ? E_OK : E_FAILED;
}

bool PositionSetModel::UpdatePositions()
{
    // Needs a stored set, as m_ApplicationRef is used at once. The record of the set itself isn't
    // written, so success sets m_bPointsChanged, and that lasts until UpdateSet has stored the set
    // or another one is opened.
    const bool isStored = ODM::StoreWhole(m_ApplicationRef.GetDatabase(), [this] { WritePositions(); });
    m_bPointsChanged = m_bPointsChanged || isStored;
    return isStored;
}

void PositionSetModel::WritePositions() const
{
    const ODM::DbPointResRolenameFilterC filter(GetPositionRoleName());
    auto found = m_ApplicationRef->GetPointResults().Query(&filter);
    // The first argument sets bits and the second clears them: bit 1 is on when there are results
    // and off when there are none.
    m_ApplicationRef->SetFlags(found.IsAtEnd() ? 0 : 1, found.IsAtEnd() ? 1 : 0);
    for (; !found.IsAtEnd(); found.Next()) {
        const ODM::DbPointResultRefC record = found.Get();
        DbPositionAccessor stored;
        stored.Attach(*record);
        // Records and positions are matched by the name in the record. Existing records are
        // rewritten, but a position without one gets none here; that is the work of AddPoint.
        const PositionPtrT position = m_spSet->GetCollection()->Find(stored.GetName());
        // A position with an empty name stands for no match, and the record then stays as it is.
        if (position->GetName().IsEmpty()) {
            continue;
        }
        record->SetGenericResult(*CreatePositionAccessor(position)->GetResult());
        position->m_refPR = record;
    }
}

int PositionSetModel::AddPoint(const ODM::DbTechnicalPointRefC& point, double prismsSince)
{
    if (m_ApplicationRef.IsNull() || !m_ApplicationRef.IsInDB() || m_spSet == nullptr ||
        !VERIFY(!GetPointId(point).IsEmpty())) {
        return E_FAILED;
    }
    // A point that is already watched counts as added, and its position isn't changed.
    if (m_spSet->GetCollection()->Contains(GetPointId(point))) {
        return E_OK;
    }
    const PositionPtrT position = CreatePosition();
    position->SetName(GetPointId(point));
    SDI::PositionC place = ABL::FindMeanOrSelf(point)->GetPosition();
    try {
        CVT::ConverterC().Convert(place);
    } catch (const CVT::ErrorC&) {
        GUI::ShowHostMessage(HT_CheckCoordinateSystem);
        return E_FAILED;
    }
    // From here on there are two places: target may be raised to the prism and goes into the
    // position, while place stays at the mark and goes to the control point.
    SDI::CoordinatePointC target = place.GetCoordinates();
    const bool isMean = point->GetPurpose() == ODM::DbTechnicalPointC::PU_Mean;  // which knows no prism
    // For a mean, the last measurement of the same id tells the reflector and the rod height.
    const auto measured = isMean ? ABL::FindLastMeasurement(point->GetAbstractPoint()) : point;
    if (!measured.IsNull() && !measured->GetMeasurement().IsNull()) {
        const SDI::OPTMeasDataC data = measured->GetMeasurement()->GetMeasData();
        position->SetReflectorName(data.GetReflectorName());
        const auto rodHeight = static_cast<double>(data.GetReflectorHeight());
        // Points measured from this time on get the prism as target: a mark at 100.0 and a rod of
        // 1.5 give 101.5. For older ones the target is raised only if another set already watches
        // the prism there. Without a rod height it stays on the mark.
        if (measured->GetTimeStamp() >= prismsSince) {
            target.SetHeight(target.GetHeight() + rodHeight);
        } else if (rodHeight != 0.0) {
            target.SetHeight(FindPrismHeight(point->GetAbstractPoint(), target, rodHeight));
        }
    }
    position->SetCoordinates(target);
    position->SetExpected(target);
    // Typed points have no measurement, so there is no reflector name to take over.
    if (position->GetReflectorName().IsEmpty()) {
        position->SetReflectorName(m_spSet->GetDefaultReflector());
    }
    ODM::DbDatabaseC* const job = m_ApplicationRef.GetDatabase();
    const bool isStored = ODM::StoreWhole(job, [&] {
        // The set is passed on, so that a control point created here is removed with its position.
        // If the job already has one, that is used where it is.
        const auto control = GetControlPoint(job, position->GetName(), place, m_ApplicationRef);
        position->m_refPR = CreatePositionRecord(job, m_ApplicationRef, position, control);
    });
    if (isStored) {
        // The set in memory grows only after the job has the position, so that the two agree after
        // a failure.
        m_spSet->GetCollection()->Add(position);
        m_spSet->SetPointsCount(static_cast<unsigned short>(m_spSet->GetCollection()->Count()));
        m_bPointsChanged = true;
    }
    return isStored ? E_OK : E_FAILED;
}

int PositionSetModel::Add(ABL::PointListIteratorC* points, double prismsSince)
{
    if (points == nullptr || points->IsEmpty()) {
        return E_FAILED;
    }
    int result = E_FAILED;
    // The points are read in full before AddPoint writes to the job, so the iterator isn't moved
    // while points are being added.
    for (const ODM::DbTechnicalPointRefC& point : GUIEx::ReadPoints(*points)) {
        result = AddPoint(point, prismsSince);
    }
    return result;
}

void PositionSetModel::DeleteSet(const StringC& name, const StringC& appId)
{
    PositionSetDbListIterator sets;
    sets.Load(appId, GetPositionRoleName());
    // With a name, one set is deleted, and a name that isn't found is no error. Without a name,
    // all sets of this application id go.
    if (!name.IsEmpty()) {
        if (sets.Search(name)) {
            VERIFY(sets.Delete());
        }
        return;
    }
    // Each success takes one entry from the list. The first failure ends the loop, which would
    // otherwise try the same entry forever.
    while (!sets.IsEmpty() && VERIFY(sets.Delete())) {
    }
}

// Around sets.

/// That on the rod, also while somebody measures without one.
StringC PositionSetModel::GetPrismInUse()
{
    TPI::MeasDataC config = TPI::Sensor()->GetConfig();
    // Only the local configuration is switched to infrared to ask for its reflector; it isn't sent
    // back to the sensor.
    config.SetEDMKind(SDI::OPTMeasDataC::EK_IR);
    return config.GetReflectorName();
}

StringC PositionSetModel::GetReflectorGuiName(const StringC& reflectorName)
{
    using ConfigT = TPI::ReflectorConfigC;
    constexpr std::pair<int, int> names[] = {
        {ConfigT::RT_None, HT_Reflectorless},
        {ConfigT::RT_Round, HT_PrismRound},
        {ConfigT::RT_360, HT_Prism360},
        {ConfigT::RT_Mini, HT_PrismMini},
        {ConfigT::RT_MiniZero, HT_PrismMini0},
        {ConfigT::RT_Mini360, HT_PrismMini360},
        {ConfigT::RT_Foil, HT_Foil},
        {ConfigT::RT_HDS, HT_ScanTarget},
        {12, HT_Target12},
        {13, HT_Target13},
    };
    ConfigT reflectors;
    if (!reflectors.Get()) {
        return {};
    }
    for (bool isThere = reflectors.First(); isThere; isThere = reflectors.Next()) {
        if (reflectors.GetName() != reflectorName) {
            continue;
        }
        const int type = reflectors.GetType();
        // Reflectors defined by the user have no text of the system, so their own name is shown.
        if (type >= ConfigT::RT_User1 && type <= ConfigT::RT_User3) {
            return reflectorName;
        }
        const auto* const known = std::ranges::find(names, type, &std::pair<int, int>::first);
        // A type that isn't in the table gives an empty text, just like a name that the
        // configuration doesn't have.
        return known != std::end(names) ? StringC(0, known->second) : StringC();
    }
    return {};
}

bool PositionSetModel::CreateNewMeasJob()
{
    constexpr auto mode = ABL::AppSystemInfoC::JM_MeasJob;
    constexpr int partOfName = 29;  // jobs have 32 characters
    constexpr int last = 256;
    ABL::AppSystemInfoC* const inUse = ABL::AppSystemInfoC::Instance();
    const auto device = inUse->GetJobDevice(mode);
    // Remembered before the new job is activated, so that it can be put back at the end.
    const auto control = inUse->GetJobId(ABL::AppSystemInfoC::JM_DataJob);
    const StringC base = inUse->GetJobName(mode).Left(partOfName);
    ABL::DatabaseListIteratorC jobs(static_cast<unsigned>(device));
    StringC name;
    int number = 0;
    do {
        if (++number > last) {
            return false;
        }
        // The number is hexadecimal: for a job "Dam", 1 gives "Dam_01" and 10 gives "Dam_0A". The
        // loop goes on while a job of that name exists on the device, and gives up after 256
        // tries.
        name.Format(L"%s_%02X", base, number);
    } while (jobs.Search(name));
    ABL::JobModelC job(device, name);
    // The job has to exist before it can be activated. If either step fails, the control job isn't
    // set again.
    if (!VERIFY(ABL::JobManagementControllerC::CreateNewJob(&job, true)) ||
        !VERIFY(inUse->ActivateJob(&job.GetDBInfo(), device, mode))) {
        return false;
    }
    inUse->ActivateJob(control, ABL::AppSystemInfoC::JM_DataJob);  // the new job has no known points
    return true;
}

}  // namespace FWT
