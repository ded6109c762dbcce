/*
 * Reads and writes the office program's points, the station and the project's time in the job
 * database. Points and stations take the same path: the link's own point is looked up by name,
 * then created or moved, and new ones are tied to the application record cached in the model. A
 * narrow search finds what may be changed, a wider one what may be read. Eastings lose the zone
 * prefix on the way in and get it back on the way out. A set-up stores the station first, then
 * goes to the instrument, and only then updates the model.
 */
#include "QRT_DbHelper.h"

#include "ABL_DatabaseListIterator.h"
#include "ABL_JobHelper.h"
#include "ABL_PointMean.h"
#include "ABL_PointPlace.h"
#include "ABL_PointUse.h"
#include "API_Log.h"
#include "CVT_Converter.h"
#include "CVT_Error.h"
#include "GMAT_Constants.h"
#include "GMAT_DateTime.h"
#include "MAT_Angle.h"
#include "ODM_DbApplication.h"
#include "ODM_DbApplicationTypeFilter.h"
#include "ODM_DbCodeDescriptor.h"
#include "ODM_DbCodeInstance.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbGenericResultAccessor.h"
#include "ODM_DbTechPointPurposeFilter.h"
#include "ODM_DbTechPointStatusFilter.h"
#include "ODM_DbTechnicalPoint.h"
#include "ODM_DbTechnicalPointFilterList.h"
#include "ODM_StoreWhole.h"
#include "QRT_Texts.h"
#include "TBL_MeasResults.h"
#include "TBL_OptJobContext.h"
#include "TBL_StationSetup.h"
#include "TBL_SurveyModel.h"
#include "TPI_InstrumentInfo.h"
#include "TPI_Sensor.h"

#include <algorithm>
#include <iterator>

namespace QRT {
namespace {

constexpr const char* LOG = "QRT_Quarrant";
constexpr const wchar_t* NAME = L"Quarrant";
constexpr const char* UPDATED = "_QuarrUpdated";  ///< the office program has sent this point once
// Two records bear the same NAME: the one that points are tied to is created with APP_ID, the one
// for the project's time with this number, by which Find gets it back.
constexpr int JOB_RECORD = 2;

using PointT = ODM::DbTechnicalPointC;

/// What the link keeps in the job's own record.
class DbJobAccessor : public ODM::DbGenericResultAccessorC {
public:
    using DbGenericResultAccessorC::DbGenericResultAccessorC;
    const char* GetAccessorName() const override { return "Quarrant"; }
    void InitDefaults() override { SetJobUpdateTime(0.0); }

    double GetJobUpdateTime() const
    {
        // An undefined value reads as 0.0, the same as InitDefaults writes, so callers need no
        // test for NaN.
        const double time = GetRealValue(KEY);
        return GMP::IsNAN(time) ? 0.0 : time;
    }
    void SetJobUpdateTime(double time) { SetValue(KEY, time); }

private:
    static constexpr const char* KEY = "_JobQuarrUpdate";
};

/// What stands before an easting in this job.
double GetZonePrefix()
{
    // The zone number stands before the easting as whole millions: zone 32 gives 32000000. Without
    // an active system or a projection, or with one other than UTM, the prefix is 0.
    constexpr double metres = 1000000.0;
    const CVT::CoordinateSystemC* const system = CVT::GetActiveSystem();
    const CVT::ProjectionC* const projection = system != nullptr ? system->GetProjection() : nullptr;
    return projection != nullptr && projection->kind == CVT::ProjectionC::PK_Utm ? projection->zoneNumber * metres
                                                                                 : 0.0;
}

/// What the office program may change: the known point, then what was measured for it.
std::vector<ODM::DbTechnicalPointRefC> FindOwnPoints(const ODM::DbAbstractPointRefC& id)
{
    // The order counts, since FindOwnPoint takes the first: known points come before measured
    // ones, and those come newest first. FindTyped is not called with a null id; FindMeasured
    // tests for it itself.
    auto own = id.IsNull() ? std::vector<ODM::DbTechnicalPointRefC>() : ABL::FindTyped(id);
    std::ranges::copy(FindMeasured(id, {PointT::PU_Office}), std::back_inserter(own));
    return own;
}

// Null when the office program has nothing of its own under this name, even if others have
// measured the point.
ODM::DbTechnicalPointRefC FindOwnPoint(const ODM::DbAbstractPointRefC& id)
{
    const auto own = FindOwnPoints(id);
    return own.empty() ? ODM::DbTechnicalPointRefC() : own.front();
}

/// What it may read: also what others have measured, when it has no place of its own for the point.
ODM::DbTechnicalPointRefC FindPoint(const ODM::DbAbstractPointRefC& id)
{
    const auto place = ABL::FindPlace(id);
    const auto own = FindMeasured(id, {PointT::PU_Office, PointT::PU_Point});
    // A known place wins over measurements. Otherwise the newest measured point decides, by way of
    // its mean if it has one. With nothing measured by the link, the place is returned whatever
    // its purpose, null included.
    return own.empty() || place->GetPurpose() == PointT::PU_Known ? place : ABL::FindMeanOrSelf(own.front());
}

SDI::PositionC ToJobPosition(const PointInfoC& point)
{
    SDI::PositionC position;
    position.SetCRS(SDI::CrsC(SDI::CrsC::CS_Grid, SDI::CrsC::GD_Local, SDI::CrsC::HK_Orthometric));
    if (point.HasPlan()) {
        // m_dX is the northing and m_dY the easting. What is missing is left unset, so a point may
        // have a plan position without a height, or a height alone.
        position.SetNorthing(point.m_dX);
        position.SetEasting(ToJobEasting(point.m_dY));
    }
    if (!GMP::IsNAN(point.m_dZ)) {
        position.SetHeight(point.m_dZ);
    }
    return position;
}

ODM::DbTechnicalPointRefC CreatePoint(ODM::DbDatabaseC* job, const StringC& pointId, SDI::PositionC position,
                                      const ODM::DbApplicationRefC& application)
{
    // A name that the job knows keeps its abstract point, and the new coordinates join what is
    // stored under it. Class and sources mark them as control coordinates from an application, not
    // as measured ones.
    auto id = ODM::DbAbstractPointC::Find(job, pointId);
    if (id.IsNull()) {
        id = ODM::DbAbstractPointC::Create(job, pointId);
    }
    position.SetCoordinateClass(SDI::PositionC::CC_Control);
    position.SetCoordinateSourcePos(SDI::PositionC::CSRC_Application);
    position.SetCoordinateSourceHgt(SDI::PositionC::CSRC_Application);
    return ODM::DbTechnicalPointC::Create(job, id, position, application);
}

void StoreAttribute(const ODM::DbCodeDescriptorRefC& code, const ODM::DbCodeInstanceRefC& given, const wchar_t* name,
                    const StringC& text)
{
    using DescriptorC = ODM::DbCodeAttributeDescriptorC;
    // The descriptor belongs to the code, the instance to the point. A descriptor of this name is
    // used again; a missing one is created as text.
    ODM::DbCodeAttributeDescriptorRefC descriptor;
    for (const auto& known : code->GetAttributeDescriptors()) {
        if (known->GetName() == name) {
            descriptor = known;
            break;
        }
    }
    if (descriptor.IsNull()) {
        descriptor = DescriptorC::Create(code, name, ODM::DbVariantC::VT_WString);
    }
    descriptor->SetStatus(0, DescriptorC::CAS_HasDefault | DescriptorC::CAS_HasLastValue);
    // Default and last value belong to the code, so they hold the text that was stored last for
    // whichever point has this code.
    descriptor->SetDefaultValue(text);
    descriptor->SetLastValue(text);
    for (const auto& present : given->GetAttributeInstances()) {
        // After a change of code the point still has the attribute of the same name under the
        // other descriptor. Without the deletion it would carry both.
        if (present->GetDescriptor()->GetName() == name && !(present->GetDescriptor() == descriptor)) {
            present->Delete();  // of the code before
        }
    }
    given->CreateAttributeInstance(descriptor, text);
}

}  // namespace

double ToJobEasting(double easting)
{
    const double prefix = GetZonePrefix();
    // In zone 32 the easting 32456789.0 becomes 456789.0, while 456789.0 is not above 32000000 and
    // stays as it is, so both forms are accepted. With a prefix of 0 nothing changes.
    return easting > prefix ? easting - prefix : easting;
}

std::vector<ODM::DbTechnicalPointRefC> FindMeasured(const ODM::DbAbstractPointRefC& id,
                                                    std::vector<ODM::DbTechnicalPointC::PurposeT> purposes)
{
    std::vector<ODM::DbTechnicalPointRefC> found;
    // An unknown name gives an empty list, so callers can pass on what Find returned without a
    // test.
    if (id.IsNull()) {
        return found;
    }
    const ODM::DbApplicationTypeFilterC own(APP_ID);
    const ODM::DbTechPointPurposeFilterC wanted(std::move(purposes));
    const ODM::DbTechPointStatusFilterC notHidden(0, PointT::TS_LogDeleted);
    // The list takes the addresses of the three filters, so they have to live until the query is
    // through.
    ODM::DbTechnicalPointFilterListC filter;
    filter.Add(&own);
    filter.Add(&wanted);
    filter.Add(&notHidden);
    // Callers take the first element for the newest measurement, so this order must stay.
    for (auto point = id->GetTechnicalPoints().Query(&filter, ODM::NEWEST_FIRST); !point.IsAtEnd(); point.Next()) {
        found.push_back(point.Get());
    }
    return found;
}

ODM::DbApplicationRefC DbHelperC::GetApplicationRecord()
{
    ODM::DbDatabaseC* const job = ABL::GetMeasurementJob();
    ODM::DbApplicationRefC& record = m_model.m_application;
    // The cached record serves only while it belongs to the present job and is still in the
    // database. Otherwise new points would be tied to a record of another job or to a deleted one.
    if (record.IsNull() || record.GetDatabase() != job || !record.IsInDB()) {
        record = ODM::DbApplicationC::Create(job, NAME, ODM::DbApplicationC::RK_OwnResults, APP_ID);
        if (TPI::InstrumentInfoC().Get()) {  // or a job of the receiver would get one without a name
            record->SetInstrument(TBL::OptJobContextC::Get(job)->GetInstrument());
        }
    }
    return record;
}

// Points.

bool DbHelperC::StorePoint(bool synchronise)
{
    return StorePointRecord(m_model.m_point, synchronise);
}

bool DbHelperC::StorePointRecord(const PointInfoC& info, bool synchronise)
{
    ODM::DbDatabaseC* const job = ABL::GetMeasurementJob();
    if (job == nullptr || info.m_strId.IsEmpty()) {
        return false;
    }
    return ODM::StoreWhole(job, "StorePointRecord", [&] {
        const SDI::PositionC position = ToJobPosition(info);
        // The search covers only the link's own points, so what others have measured under this
        // name is not moved; the office program gets its own point beside it.
        auto point = FindOwnPoint(ODM::DbAbstractPointC::Find(job, info.m_strId));
        if (point.IsNull()) {
            point = CreatePoint(job, info.m_strId, position, GetApplicationRecord());
        } else {
            SDI::PositionC stored = point->GetPosition();
            // When synchronising, an unchanged position ends the work before code and time stamp,
            // so the point doesn't look modified. Without synchronise both are written again even
            // if the place is the same.
            if (synchronise && stored == position) {
                return;
            }
            ODM::DbVariantC isUpdated;
            // A first message without coordinates leaves the place alone, which may have been
            // typed in. Once the point is marked with UPDATED, the office program's word counts,
            // and its position is written even without coordinates.
            if (info.HasCoordinates() || point->GetGenericResult()->GetField(UPDATED, isUpdated)) {
                // Only the reference system and the coordinates are taken over. The copy keeps the
                // rest of the stored position, such as its class and sources.
                stored.SetCRS(position.GetCRS());
                stored.SetCoordinates(position.GetCoordinates());
                ABL::MovePoint(point, stored);
            }
            point->SetTimeStamp(GMAT::Now());
        }
        StorePointCoding(info, point);
        // Set last, because the test above has to see how things stood before this message.
        point->GetGenericResult()->SetField(UPDATED, true);
    });
}

void DbHelperC::StorePointCoding(const PointInfoC& info, const ODM::DbTechnicalPointC& point)
{
    ODM::DbDatabaseC* const job = point.GetDatabase();
    ODM::DbCodeInstanceRefC given = point.GetCodeInstances().Query().Get();
    if (info.m_strCode.IsEmpty() && !given.IsNull()) {
        return;  // it may be the surveyor's
    }
    // A point that has no code at all gets this one, so that the two attributes have a code to
    // belong to.
    const StringC name = info.m_strCode.IsEmpty() ? StringC(L"<Empty>") : info.m_strCode;
    auto code = ODM::DbCodeDescriptorC::Find(job, name);
    if (code.IsNull()) {
        code = ODM::DbCodeDescriptorC::Create(job, name, {});
        code->SetDescription(L"Code from QUARR");
    } else {
        code->SetCreationTime(GMAT::Now());
        code->SetModificationTime(GMAT::Now());
    }
    // A code instance that is there is turned to the new code instead of adding a second one
    // beside it.
    if (given.IsNull()) {
        given = ODM::DbCodeInstanceC::Create(code, point);
    } else {
        given->SetCode(code);
        given->SetTime(GMAT::Now());
    }
    StoreAttribute(code, given, L"Vermarkung", info.m_strAttibute1);
    StoreAttribute(code, given, L"VHTC", info.m_strAttibute2);
}

std::optional<SDI::PositionC> DbHelperC::GetGridPosition(const StringC& pointId) const
{
    try {
        const auto point = FindPoint(ODM::DbAbstractPointC::Find(ABL::GetMeasurementJob(), pointId));
        if (point.IsNull()) {
            return std::nullopt;
        }
        SDI::PositionC position = ABL::GetPlace(point);
        // Callers get grid coordinates whatever system the point is stored in. A failed conversion
        // or search is logged and ends as nullopt, the same answer as for an unknown point.
        if (position.GetCRS().GetSystemKind() != SDI::CrsC::CS_Grid) {
            CVT::ConverterC().Convert(position);
        }
        return position;
    } catch (const CVT::ErrorC& error) {
        API::Log(LOG, 4, "The position of %s does not convert: %s", pointId, error.what());
    } catch (const ODM::DbErrorC& error) {
        API::Log(LOG, 6, "Looking for point %s: %s", pointId, error.what());
    }
    return std::nullopt;
}

bool DbHelperC::GetPointCoordinates(const StringC& pointId, double& easting, double& northing, double& height) const
{
    const auto position = GetGridPosition(pointId);
    const double undefined = GMP::UNDEFINED;  // with 0 a station would stand at the origin
    // The reverse of ToJobEasting: in zone 32 the job's 456789.0 goes out as 32456789.0. Without a
    // position all three values are undefined and the result is false.
    easting = position ? position->GetEasting() + GetZonePrefix() : undefined;
    northing = position ? position->GetNorthing() : undefined;
    height = position ? position->GetHeight() : undefined;
    return position.has_value();
}

bool DbHelperC::RenamePoint(const StringC& before, const StringC& after)
{
    ODM::DbDatabaseC* const job = ABL::GetMeasurementJob();
    if (job == nullptr || before.IsEmpty() || after.IsEmpty()) {
        return false;
    }
    return ODM::StoreWhole(job, "RenamePoint", [&] {
        const auto id = ODM::DbAbstractPointC::Find(job, before);
        // The points are collected before the first one is renamed, because the search goes by the
        // name that SetPointId changes.
        auto points = FindOwnPoints(id);
        if (const auto located = FindMeasured(id, {PointT::PU_Point}); !located.empty()) {
            points.push_back(ABL::FindMeanOrSelf(located.front()));  // the receiver's: a mean takes them all along
        }
        // The new name has to be free. If the job has a place under it, nothing is renamed, or the
        // points of two names would be mixed.
        if (points.empty() || !ABL::FindPlace(ODM::DbAbstractPointC::Find(job, after)).IsNull()) {
            return false;
        }
        for (const auto& point : points) {
            ABL::SetPointId(point, after);
        }
        return true;
    });
}

unsigned DbHelperC::GetPointObjectId(const StringC& pointId) const
{
    try {
        // The same search as in GetGridPosition, so the object selected on the map is the one
        // whose coordinates are used. A database error gives 0.
        return FindPoint(ODM::DbAbstractPointC::Find(ABL::GetMeasurementJob(), pointId)).GetUniqueId();
    } catch (const ODM::DbErrorC& error) {
        API::Log(LOG, 6, "Looking for point %s: %s", pointId, error.what());
        return 0;
    }
}

// Station.

namespace {

/// Where the instrument read what then and which bearing that is.
struct BacksightT {
    // The difference of the two is the turn that the new set-up brings; equal angles turn nothing.
    double m_dHz = 0.0;
    double m_dAzimuth = 0.0;
};

/// What the host wrote for earlier set-ups here gives way to this point.
void ReplaceStations(ODM::DbDatabaseC* job, const ODM::DbTechnicalPointRefC& station)
{
    const auto find = [&] {
        return ODM::DbTechnicalPointC::Find(job, station->GetName(), SDI::PositionC::CCF_Reference);
    };
    for (auto old = find(); !old.IsNull(); old = find()) {
        // The set-ups of the old point are switched over before it is deleted, or they would refer
        // to a point that is gone. The outer loop searches again after each deletion, as there may
        // be several.
        for (auto setup = ODM::DbOPTInstrumentSetupExtentC(job).Query(); !setup.IsAtEnd(); setup.Next()) {
            if (setup.Get()->GetStationPoint() == old) {
                setup.Get()->SetStationPoint(station);
            }
        }
        old->Delete();
    }
}

/// What others have measured, but for stations: those give way to that of the office.
ODM::DbTechnicalPointRefC FindOthersPoint(const ODM::DbAbstractPointRefC& id)
{
    const auto place = ABL::FindPlace(id);
    return place.IsNull() || place->GetPurpose() == PointT::PU_Station ? ODM::DbTechnicalPointRefC() : place;
}

/// The office program has the place from this point: it doesn't become a known one because the instrument stands there.
bool IsAt(const ODM::DbTechnicalPointRefC& point, const SDI::PositionC& position)
{
    // Compared in grid and in plan, so the height plays no part. With equal northings, eastings of
    // 500.0000 and 500.0004 are the same place, 500.0000 and 500.0020 are not.
    constexpr double samePlace = 0.001;
    return GetPlanDistance(TBL::ToGrid(point->GetPosition()), position) < samePlace;
}

BacksightT GetBacksight(const QuarrantModelC& model)
{
    BacksightT backsight;
    SDI::OPTMeasDataC now;
    if (model.m_direction) {
        // The telescope may have turned since, and another set-up may have changed what it reads.
        backsight.m_dHz = model.m_direction->m_dCircle + model.GetOptSurveyModel()->GetSetup().GetOrientation();
        // With a circle reading of 1.0 and an orientation of 0.5 in force, the direction now reads
        // 1.5. With 0.25 sent for it and a bearing of 2.0, its azimuth is 2.25.
        backsight.m_dAzimuth = model.m_direction->m_dSent + model.m_setup.m_dBearing;
    } else if (TPI::Sensor()->GetMeasurement(TPI::Sensor()->GetMeasHandleLast(), now)) {
        // Without a direction from the office program the last measurement serves for both angles.
        // If there is none either, both stay 0.
        backsight.m_dHz = backsight.m_dAzimuth = now.GetHz();
    }
    // A sum can go past the full circle, so both angles are brought back into range.
    MAT::AdjustAngle(backsight.m_dHz);
    MAT::AdjustAngle(backsight.m_dAzimuth);
    return backsight;
}

}  // namespace

/// @param station null when the office program did not say where it is, and the job does not know it either
bool DbHelperC::StoreStation(ODM::DbDatabaseC* job, const PointInfoC& info, ODM::DbTechnicalPointRefC& station)
{
    return ODM::StoreWhole(job, "SetInstrumentSetup", [&] {
        const auto id = ODM::DbAbstractPointC::Find(job, info.m_strId);
        const auto own = FindOwnPoint(id);
        station = own.IsNull() ? FindOthersPoint(id) : own;
        // Without plan coordinates the point that was found serves as it is, and nothing in the
        // job is changed.
        if (!info.HasPlan()) {
            return;
        }
        const SDI::PositionC position = ToJobPosition(info);
        // With no own point, one is created, unless somebody else's lies at this very place and
        // can serve untouched. An own point is moved only if its position differs; the copy again
        // keeps its class and sources.
        if (own.IsNull() && !(!station.IsNull() && IsAt(station, position))) {
            station = CreatePoint(job, info.m_strId, position, GetApplicationRecord());
        } else if (!own.IsNull() && !(own->GetPosition() == position)) {
            SDI::PositionC moved = own->GetPosition();
            moved.SetCRS(position.GetCRS());
            moved.SetCoordinates(position.GetCoordinates());
            ABL::MovePoint(own, moved);
        }
        // Has to wait until station is settled, for the earlier set-ups are switched to that
        // point.
        ReplaceStations(job, station);
    });
}

bool DbHelperC::SetInstrumentSetup()
{
    ODM::DbDatabaseC* const job = ABL::GetMeasurementJob();
    SetupInfoC& setup = m_model.m_setup;
    if (job == nullptr || setup.m_strStationId.IsEmpty()) {
        return false;
    }
    PointInfoC info;
    info.m_strId = setup.m_strStationId;
    // Half a position counts as none: unless easting and northing are both given, not even the
    // height is passed on, and StoreStation relies on what the job knows.
    if (!GMP::IsNAN(setup.m_dEasting) && !GMP::IsNAN(setup.m_dNorthing)) {
        info.m_dX = setup.m_dNorthing;
        info.m_dY = setup.m_dEasting;
        info.m_dZ = setup.m_dHeight;
    }
    ODM::DbTechnicalPointRefC station;
    if (!StoreStation(job, info, station)) {
        return false;
    }
    const BacksightT sight = GetBacksight(m_model);
    TPI::MeasDataC backsight;
    backsight.Get();
    backsight.SetHz(sight.m_dHz);
    // No target was measured here: a right angle stands for a level sight, and the validity admits
    // the two angles but no distance.
    backsight.SetV(GMAT::PI / 2.0);
    backsight.SetValidity(SDI::OPTMeasDataC::VF_Hz | SDI::OPTMeasDataC::VF_V);
    backsight.SetTime(GMAT::Now());

    TBL::StationSetupC writer;
    writer.SetMode(1);
    writer.SetBacksightId(L"QUARR_Ori");
    writer.SetBacksight(backsight);
    writer.SetAzimuth(sight.m_dAzimuth);
    writer.SetStation(station);
    writer.SetInstrumentHeight(static_cast<float>(setup.m_dInstrumentHeight));
    if (!writer.Set()) {
        return false;
    }
    TPI::Sensor()->ResetDist();  // with the directions of the set-up before it would make a wrong point
    API::Log(LOG, 4, "SetInstrumentSetup: SeupName=%s", info.m_strId);
    // The log calls the easting X and the northing Y, the other way round from m_dX and m_dY.
    API::Log(LOG, 4, "SetInstrumentSetup: X=%f", info.m_dY);
    API::Log(LOG, 4, "SetInstrumentSetup: Y=%f", info.m_dX);
    API::Log(LOG, 4, "SetInstrumentSetup: Z=%f", info.m_dZ);
    API::Log(LOG, 4, "SetInstrumentSetup: New Azimuth=%f", sight.m_dAzimuth);
    // Reached only when the set-up has been written. After a failure further up m_bPending and the
    // values below stay as they were.
    setup.m_bPending = false;
    const TPI::InstrumentSetupC inForce = m_model.GetOptSurveyModel()->GetSetup();
    // The orientation is read back after the set-up. With a bearing of 2.0 and an orientation of
    // 0.5 this gives 1.5, the circle reading that leads to the bearing when the orientation is
    // added, as GetBacksight does.
    setup.m_dCircle = setup.m_dBearing - inForce.GetOrientation();
    setup.m_dTime = inForce.GetTime();
    API::Log(LOG, 4, "SetInstrumentSetup: Orientation=%f", setup.m_dBearing);
    // The instrument is set up by now, so a failure to store is only logged and the result stays
    // true.
    if (!setup.StoreCfgSetData()) {
        API::Log(LOG, 6, "The orientation is not stored: after a restart the office program has to send it again");
    }
    return true;
}

// Project.

bool DbHelperC::ReadJobUpdateTime()
{
    ODM::DbDatabaseC* const job = ABL::GetMeasurementJob();
    // Cleared first, or the time of the job before would remain when there is no job or the search
    // fails. A job without the record is no error: the result is true and the time 0.0.
    m_model.m_project.m_dFileTime = 0.0;
    if (job == nullptr) {
        return false;
    }
    try {
        const auto record = ODM::DbApplicationC::Find(job, NAME, JOB_RECORD);
        if (!record.IsNull()) {
            m_model.m_project.m_dFileTime = DbJobAccessor(record->GetGenericResult()).GetJobUpdateTime();
        }
        return true;
    } catch (const ODM::DbErrorC& error) {
        API::Log(LOG, 6, "The time of the project: %s", error.what());
        return false;
    }
}

bool DbHelperC::StoreJobUpdateTime()
{
    ProjectInfoC& project = m_model.m_project;
    ABL::DatabaseListIteratorC jobs(static_cast<unsigned>(project.m_device));
    // The order of the tests matters: UpdateProjectFileTime runs only for a complete project whose
    // job was found on its device.
    if (project.m_strJobName.IsEmpty() || project.m_bIncomplete || !jobs.Search(project.m_strJobName) ||
        !project.UpdateProjectFileTime()) {
        return false;
    }
    ABL::JobHelperC helper;
    // The job is opened by the project's name and device, so it need not be the one that is
    // measured in. The helper lives until the record is stored.
    ODM::DbDatabaseC* const job = helper.Open(jobs.GetInfo(), jobs.GetDevice());
    return job != nullptr && ODM::StoreWhole(job, "StoreJobUpdateTime", [&] {
               auto record = ODM::DbApplicationC::Find(job, NAME, JOB_RECORD);
               if (record.IsNull()) {
                   record = ODM::DbApplicationC::Create(job, NAME, ODM::DbApplicationC::RK_OwnResults, JOB_RECORD);
               }
               DbJobAccessor(record->GetGenericResult()).SetJobUpdateTime(project.m_dFileTime);
           });
}

}  // namespace QRT
