/*
 * Writes the sights of a levelling line to the job, takes the last station back and stores known
 * heights. StoreSights is the path for foresights and intermediate sights: it checks the faces,
 * stores the instrument station and the backsight first if the station is new, and then the sight
 * itself, all in one StoreInJob call. The result record of the backsight stands for the station
 * and carries its distance, balance and height difference; AddForesight adds these to the sums of
 * the line and DeleteLastStation subtracts them. If storing a sight fails, m_station is set back.
 */
#include "ABL_JobSpaceController.h"
#include "ABL_PointPlace.h"
#include "ABL_PointUse.h"
#include "ABL_ReportDbError.h"
#include "API_Assert.h"
#include "GMAT_Constants.h"
#include "GMAT_DateTime.h"
#include "GMP_Undefined.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "HRN_Model.h"
#include "HRN_Records.h"
#include "HRN_Sights.h"
#include "HRN_Texts.h"
#include "ODM_DbApplicationTypeFilter.h"
#include "ODM_DbError.h"
#include "ODM_DbOPTInstrumentSetup.h"
#include "ODM_LevelledStation.h"
#include "TBL_OptJobContext.h"
#include "TBL_StationSetup.h"
#include "TPI_Sensor.h"

#include <algorithm>

namespace HRN {
namespace {

using SDI::CrsC;
using SDI::PositionC;

PositionC MakePosition(int source, int coordinateClass, int subClass, const CrsC& crs,
                       const SDI::CoordinatePointC& coordinates)
{
    PositionC position;
    position.SetCoordinateSourcePos(source);
    position.SetCoordinateClass(coordinateClass);
    position.SetInstrumentGroup(PositionC::IG_OPT);
    position.SetCoordinateSubClass(subClass);
    position.SetCoordinateSourceHgt(PositionC::CSRC_Application);
    position.SetCRS(crs);
    position.SetCoordinates(coordinates);
    return position;
}

// Easting and northing are left undefined, so the point carries a height only.
PositionC MakeHeight(int source, int coordinateClass, int subClass, double height)
{
    return MakePosition(source, coordinateClass, subClass,
                        CrsC(CrsC::CS_Vertical, CrsC::GD_Local, CrsC::HK_Orthometric),
                        SDI::CoordinatePointC(GMP::UNDEFINED, GMP::UNDEFINED, height));
}

void Hide(const ODM::DbTechnicalPointRefC& point)
{
    if (!point.IsNull()) {
        point->SetStatus(ODM::DbTechnicalPointC::TS_LogDeleted, 0);
    }
}

/// The measurements of a sight stay in the job, marked as not used; its points are hidden.
void TakeBackSight(const ODM::DbPointResultRefC& sight)
{
    ACS::DbPointResultAccessorC result;
    result.Attach(*sight);
    const ODM::DbOPTMeasurementExtentC measurements(sight.GetDatabase());
    for (int i = 0; i < ACS::DbPointResultAccessorC::MEASUREMENT_COUNT; ++i) {
        // StoreSight fills slot 0 only; a slot whose id finds no measurement is skipped.
        const auto face1 = measurements.Find(result.GetF1MeasId(i));
        if (face1.IsNull()) {
            continue;
        }
        ACS::DbMeasurementResultsAccessorC used;
        used.Attach(*face1);
        used.SetStatisticsUsed(false);
        Hide(face1->GetTechnicalPoint());
        Hide(face1->GetStationPoint());
        // StoreSight writes the id of face 2 into the record of face 1, so this is the way to
        // reach it.
        if (const auto face2 = measurements.Find(used.GetF2MeasId()); !face2.IsNull()) {
            Hide(face2->GetTechnicalPoint());
        }
    }
    Hide(sight->GetTechnicalPoint());
    sight->Delete();
}

/// Another line that has begun at this point keeps the height from there.
bool MayTakeBack(const ODM::DbPointResultRefC& sight)
{
    constexpr unsigned number = 8224;
    const ODM::DbTechnicalPointRefC point = sight->GetTechnicalPoint();
    const ODM::DbApplicationTypeFilterC levelling(APPLICATION_ID);
    for (auto other = ODM::DbApplicationExtentC(sight.GetDatabase()).Query(&levelling); !other.IsAtEnd();
         other.Next()) {
        ACS::DbApplSettingsAccessorC line;
        line.Attach(*other.Get());
        const ODM::DbTechnicalPointRefC start = line.GetFirstBacksight();
        // Only a start that was itself levelled and measured counts. One of class CC_Control, such
        // as StoreKnownPoint writes, has its height from elsewhere and raises no question.
        const bool isMeasured = start.IsInDB() && ODM::IsLevelled(start->GetStatus()) &&
                                start->GetCoordinateClass() == PositionC::CC_Measured;
        // Abstract points are compared, since each sight creates technical points of its own under
        // the same id. After a yes the search goes on with the next line.
        if (isMeasured && start->GetAbstractPoint() == point->GetAbstractPoint() &&
            !(other.Get() == sight->GetApplication()) &&
            !GUI::Ask(number,
                      GUI::FormatText(APPLICATION_ID, TX_LineBeginsThere, line.GetLineId(), point->GetName()))) {
            return false;
        }
    }
    return true;
}

/// The centre of a column that was measured under this id: it moves with its corners. Null without one.
ODM::DbTechnicalPointRefC FindColumn(ODM::DbDatabaseC* job, const StringC& pointId)
{
    const auto known = ABL::FindTyped(ODM::DbAbstractPointC::Find(job, pointId));
    const auto column = std::ranges::find_if_not(known, ABL::IsGiven);
    return column == known.end() ? ODM::DbTechnicalPointRefC() : *column;
}

/// @param sign 1 adds the station to the sums of the line, -1 takes it away
void SumUp(ACS::DbApplSettingsAccessorC& line, const ACS::DbPointResultAccessorC& station, double sign)
{
    line.SetTotalDistance(line.GetTotalDistance().value_or(0.0) + sign * station.GetStnDistance().value_or(0.0));
    line.SetDistanceBalance(line.GetDistanceBalance().value_or(0.0) + sign * station.GetStnDistBalance().value_or(0.0));
    line.SetTotalHeight(line.GetTotalHeight().value_or(0.0) + sign * station.GetStnDeltaHeight().value_or(0.0));
}

}  // namespace

bool ModelC::StoreForesight()
{
    return StoreSights(GetForesightPoint(), &ModelC::AddForesight);
}

bool ModelC::StoreIntermediateSight()
{
    return StoreSights(GetIntermediateSightPoint(), &ModelC::AddIntermediateSight);
}

// The common part of storing; store is AddForesight or AddIntermediateSight. The backsight is
// stored together with the first sight that follows it, so a new station writes two sights and
// later calls only their own.
bool ModelC::StoreSights(LevelPointC& sight, void (ModelC::*store)())
{
    // Taken now, because StoreSight gives the backsight its result record and
    // HasIntermediateResults would answer differently afterwards.
    const bool isStationNew = !HasIntermediateResults();
    UpdateHeights();  // a measurement that was repeated without success is still in the means
    if (!VERIFY(!m_application.IsNull())) {
        return false;
    }
    if (isStationNew && !CheckFaceDifference(GetBacksightPoint())) {
        m_sightKind = SK_Backsight;  // it is the one to be measured again
        return false;
    }
    if (!CheckFaceDifference(sight)) {
        return false;
    }
    const StationT before = m_station;
    if (isStationNew && !CreateNextStationId()) {
        return false;
    }
    TPI::InstrumentSetupC setupBefore = TPI::Sensor()->GetSetup();
    if (isStationNew) {
        if (IsCarriedOn()) {
            m_stationBefore.Drop();
        }
        m_stationBefore.Doubt();
    }
    TBL::StationSetupC setup;
    const bool isStored = StoreInJob([&] {
        if (isStationNew && !StoreBacksight(setup)) {
            return false;
        }
        (this->*store)();
        WriteSights();
        return true;
    });
    if (!isStored) {
        // Without this the references would point to records that the job doesn't hold, and the
        // backsight would pass for stored.
        m_station = before;
        if (isStationNew) {
            setupBefore.PutInForce();  // the instrument doesn't know that the job has lost the station
            setup.ShowFailure();
        }
    }
    return isStored;
}

bool ModelC::StoreBacksight(TBL::StationSetupC& setup)
{
    ACS::DbApplSettingsAccessorC line;
    line.Attach(*m_application);
    // The station stands beyond the end of the line so far by the distance of its backsight: a
    // total of 120.0 and a backsight of 30.0 give an easting of 150.0.
    CreateStationPoint(line.GetTotalDistance().value_or(0.0) + GetBacksightPoint().m_dHzDistance);
    // Needs the station point created above and comes before StoreSight, because
    // CreateMeasurementRecord attaches the setup that the job context holds at that moment.
    if (!SetInstrumentStation(setup)) {
        return false;
    }
    StoreSight(GetBacksightPoint(), ODM::DbApplicationC::BACKSIGHT);
    ACS::DbPointResultAccessorC station;
    station.Attach(*GetBacksightPoint().m_refPR);
    station.SetInstrElevation(GetInstrumentElevation());
    m_station.m_refBacksight = GetBacksightPoint().m_refPR->GetTechnicalPoint();
    return true;
}

void ModelC::AddForesight()
{
    const LevelPointC& backsight = GetBacksightPoint();
    const LevelPointC& foresight = GetForesightPoint();
    StoreSight(GetForesightPoint(), ODM::DbApplicationC::FORESIGHT);

    ACS::DbPointResultAccessorC station;
    station.Attach(*backsight.m_refPR);
    // A backsight of 30.0 and a foresight of 32.0 give a balance of 2.0 and a distance of 62.0;
    // elevations of 100.0 and 101.2 give a height difference of 1.2.
    station.SetStnDistBalance(foresight.m_dHzDistance - backsight.m_dHzDistance);
    station.SetStnDistance(backsight.m_dHzDistance + foresight.m_dHzDistance);
    station.SetStnDeltaHeight(foresight.m_dElevation - backsight.m_dElevation);
    ACS::DbApplSettingsAccessorC line;
    line.Attach(*m_application);
    SumUp(line, station, 1.0);
    station.SetTotalDistance(*line.GetTotalDistance());
    station.SetDistanceBalance(*line.GetDistanceBalance());
}

void ModelC::AddIntermediateSight()
{
    StoreSight(GetIntermediateSightPoint(), ODM::DbApplicationC::INTERMEDIATE_SIGHT);
}

// Leaves one point for each valid face and one for the mean, all under the same id, and links
// them: the result points to face 1, and the record of face 1 points to face 2.
void ModelC::StoreSight(LevelPointC& sight, const char* role)
{
    // Face 1 is used below without a check and only face 2 is asked whether it is valid, so a
    // single measured face has to sit in the first slot.
    sight.MoveToFace1();
    for (LevelPointC::FaceT& face : sight.m_faces) {
        if (face.m_bValid) {
            // What this face alone would have given.
            const double height = sight.m_dElevation + sight.m_dHeightDifference - face.m_dHeightDifference;
            // With an elevation of 100.000 and a mean difference of 1.500, faces of 1.502 and
            // 1.498 give heights of 99.998 and 100.002.
            face.m_refTP = CreateHeightPoint(sight.m_strPointId, height);
            face.m_measurement.SetReflectorHeight(static_cast<float>(sight.m_dReflectorHeight),
                                                  TPI::MeasDataC::DS_UserSpecified);
            face.m_refMeasurement = CreateMeasurementRecord(face.m_measurement, face.m_refTP);
        }
    }
    const auto& [face1, face2] = sight.m_faces;
    sight.m_refPR = ODM::DbPointResultC::Create(GetMeasJobDatabase(), role, m_application,
                                                CreateHeightPoint(sight.m_strPointId, sight.m_dElevation));
    ACS::DbPointResultAccessorC result;
    result.Attach(*sight.m_refPR);
    result.SetValue("#ptResultRole", role);
    result.SetValue("#ptResultTP", face1.m_refTP);
    result.SetHeightDiffAvg(sight.m_dHeightDifference);
    result.SetHzDistanceAvg(sight.m_dHzDistance);
    result.SetF1MeasId(0, face1.m_refMeasurement.GetUniqueId());

    ACS::DbMeasurementResultsAccessorC measurement;
    measurement.Attach(*face1.m_refMeasurement);
    measurement.SetHeightDiffAvg(sight.m_dHeightDifference);
    measurement.SetHzDistanceAvg(sight.m_dHzDistance);
    measurement.SetStatisticsUsed(true);
    if (face2.m_bValid) {
        measurement.SetF2MeasId(face2.m_refMeasurement.GetUniqueId());
    }
}

/// The stations of a line stand one behind the other on the easting axis.
void ModelC::CreateStationPoint(double easting)
{
    m_station.m_refStationPoint =
        CreatePoint(m_station.m_strStationId,
                    MakePosition(PositionC::CSRC_Application, PositionC::CC_Adjusted, PositionC::CSC_PositionAndHeight,
                                 CrsC(CrsC::CS_Grid, CrsC::GD_Local, CrsC::HK_Orthometric),
                                 SDI::CoordinatePointC(0.0, easting, GetInstrumentElevation())));
}

bool ModelC::SetInstrumentStation(TBL::StationSetupC& setup)
{
    // 270 degrees: the eastings grow along the line, so the backsight lies to the west of the
    // station.
    constexpr double west = 1.5 * GMAT::PI;

    // A level sight at direction 0 stands in for the backsight here; together with the azimuth it
    // makes direction zero point west.
    TPI::MeasDataC backsight;
    CompleteMeasurement(backsight);
    backsight.SetFaceKind(TPI::MeasDataC::FK_Face1);
    backsight.SetHz(0.0);
    backsight.SetV(GMAT::PI / 2.0);
    backsight.SetReflectorHeight(0.0F, TPI::MeasDataC::DS_UserSpecified);
    backsight.SetTime(GMAT::Now());

    UnlockSetup();
    setup.SetMode(1);
    setup.SetBacksightId(GetBacksightPoint().m_strPointId);
    setup.SetBacksight(backsight);
    setup.SetAzimuth(west);
    setup.SetStation(m_station.m_refStationPoint);
    // Zero, because the height of the station point is already the elevation of the instrument.
    setup.SetInstrumentHeight(0.0F);
    // The outcome is held until the setup is locked again, so a failure leaves it locked too.
    const bool isSet = setup.Set();
    LockSetup();
    return isSet;
}

// The abstract point is looked up first and created only if the id is new; each call adds another
// technical point under it. The levelled status set here is one of the things MayTakeBack looks
// for.
ODM::DbTechnicalPointRefC ModelC::CreatePoint(const StringC& pointId, const SDI::PositionC& position)
{
    ODM::DbDatabaseC* const job = GetMeasJobDatabase();
    auto id = ODM::DbAbstractPointC::Find(job, pointId);
    if (id.IsNull()) {
        id = ODM::DbAbstractPointC::Create(job, pointId);
    }
    const auto point = ODM::DbTechnicalPointC::Create(job, id, position, m_application);
    point->SetStatus(ODM::DbTechnicalPointC::TS_Levelled, 0);
    return point;
}

ODM::DbTechnicalPointRefC ModelC::CreateHeightPoint(const StringC& pointId, double height)
{
    return CreatePoint(pointId,
                       MakeHeight(PositionC::CSRC_Application, PositionC::CC_Measured, PositionC::CSC_Level, height));
}

ODM::DbOPTMeasurementRefC ModelC::CreateMeasurementRecord(const TPI::MeasDataC& measurement,
                                                          const ODM::DbTechnicalPointRefC& target)
{
    TBL::OptJobContextC* const context = TBL::OptJobContextC::Get(GetMeasJobDatabase());
    const auto record = ODM::DbOPTMeasurementC::Create(target, measurement);
    record->SetApplication(m_application);
    record->SetSetup(context->GetSetup());
    record->SetCalibration(context->GetCalibration());
    record->SetCorrection(context->GetCorrection());
    return record;
}

// Leaves a station alone that is already in force under an id; otherwise the newest setup of the
// job is activated. Without a job or a stored setup nothing happens.
void ModelC::ResumeStation()
{
    TPI::InstrumentSetupC inForce;
    if ((inForce.Get() && !inForce.GetStationId().IsEmpty()) || GetMeasJobDatabase() == nullptr) {
        return;
    }
    try {
        const auto stored = ODM::DbOPTInstrumentSetupExtentC(GetMeasJobDatabase()).Query(nullptr, ODM::NEWEST_FIRST);
        if (!stored.IsAtEnd()) {
            PutInForce(stored.Get());
        }
    } catch (const ODM::DbErrorC& error) {
        ABL::ReportDbError(error);
    }
}

void ModelC::PutInForce(const ODM::DbOPTInstrumentSetupRefC& station)
{
    TBL::OptJobContextC::Get(GetMeasJobDatabase())->SetSetup(station);
    m_stationBefore.PutAside();
    TPI::InstrumentSetupC(station->GetSetupData()).Activate();
}

bool ModelC::EndLine()
{
    return StoreInJob([&] {
        ACS::DbApplSettingsAccessorC line;
        line.Attach(*m_application);
        line.SetStatus(L"Ended");
    });
}

// Works in two passes, newest sight first. The first only asks, so a refusal leaves the job as it
// was; the second deletes up to and including the newest backsight. With a backsight, an
// intermediate sight and a foresight stored in this order, the foresight goes first and the
// backsight ends the loop.
bool ModelC::DeleteLastStation()
{
    try {
        for (auto hit = m_application->GetPointResults().Query(nullptr, ODM::NEWEST_FIRST);
             !hit.IsAtEnd() && hit.Get()->GetName() != ODM::DbApplicationC::BACKSIGHT; hit.Next()) {
            if (!MayTakeBack(hit.Get())) {
                return false;
            }
        }
    } catch (const ODM::DbErrorC& error) {
        ABL::ReportDbError(error);
        return false;
    }
    return StoreInJob([&] {
        bool isStationGone = false;
        for (auto hit = m_application->GetPointResults().Query(nullptr, ODM::NEWEST_FIRST);
             !hit.IsAtEnd() && !isStationGone; hit.Next()) {
            const ODM::DbPointResultRefC sight = hit.Get();
            isStationGone = sight->GetName() == ODM::DbApplicationC::BACKSIGHT;
            if (isStationGone) {
                ACS::DbPointResultAccessorC station;
                station.Attach(*sight);
                ACS::DbApplSettingsAccessorC line;
                line.Attach(*m_application);
                // The figures must be read before TakeBackSight deletes the record that holds
                // them.
                SumUp(line, station, -1.0);
                line.SetStatus(L"Open");
            }
            TakeBackSight(sight);
        }
    });
}

/// At once: whoever comes back before the first station is stored doesn't type the height again.
bool ModelC::BeginLineAt(const ODM::DbTechnicalPointRefC& firstBacksight)
{
    m_firstBacksight = firstBacksight;
    return StoreInJob([&] {
        ACS::DbApplSettingsAccessorC line;
        line.Attach(*m_application);
        line.SetFirstBacksight(firstBacksight);
    });
}

// Returns the known point if its height already fits, a new one if the id is unknown, and null if
// the user refuses or storing fails. A known point keeps its easting and northing and gets only
// the new height.
ODM::DbTechnicalPointRefC ModelC::CreateKnownHeightPoint(const StringC& pointId, double elevation)
{
    constexpr unsigned otherHeight = 8209;

    const ODM::DbTechnicalPointRefC known = FindKnownPoint(pointId);
    if (known.IsNull()) {
        return StoreKnownPoint(
            pointId, known,
            MakeHeight(PositionC::CSRC_Typed, PositionC::CC_Control, PositionC::CSC_HeightOnly, elevation));
    }
    PositionC position = known->GetPosition();
    if (IsSameHeight(position.GetHeight(), elevation)) {
        return known;
    }
    // A known point may have a position without a height; then a height is added and none
    // replaced, so the question is another.
    const int question = GMP::IsNAN(position.GetHeight()) ? TX_HeightForPoint : TX_OtherHeight;
    if (!GUI::Ask(otherHeight, GUI::FormatText(APPLICATION_ID, question, pointId))) {
        return {};
    }
    position.SetHeight(elevation, CrsC::HK_Orthometric);
    return StoreKnownPoint(pointId, known, position);
}

// Finds or makes the point of the measurement job for a control point. One that is already there
// is returned as it is, a fitting one is copied with its full position, and in the other cases
// only the height is taken. Null means that the user refused or that storing failed.
ODM::DbTechnicalPointRefC ModelC::CopyControlPoint(const ODM::DbTechnicalPointRefC& controlPoint)
{
    constexpr unsigned otherPosition = 8208;
    constexpr int equal = 14;
    constexpr int dataJob = 4429;

    const StringC pointId = controlPoint->GetName();
    const PositionC position = controlPoint->GetPosition();
    const ODM::DbTechnicalPointRefC column = FindColumn(GetMeasJobDatabase(), pointId);
    if (controlPoint.GetDatabase() == GetMeasJobDatabase() && controlPoint != column) {
        return controlPoint;
    }
    if (!column.IsNull() || !ABL::DoesControlJobFit()) {
        // A column has its own easting and northing, and those of another grid would be wrong here.
        return CreateKnownHeightPoint(pointId, GetElevation(controlPoint));
    }
    const ODM::DbTechnicalPointRefC known = FindKnownPoint(pointId);
    if (!known.IsNull()) {
        if (known->GetPosition().Compare(position, 0.0, 0.0) == equal) {
            return known;
        }
        if (!GUI::Ask(otherPosition, GUI::FormatText(APPLICATION_ID, TX_OtherPosition, pointId, StringC(0, dataJob),
                                                     m_oDataJobHelper.GetJobName()))) {
            return {};
        }
    }
    return StoreKnownPoint(pointId, known, position);
}

// The position is a copy, so source, class and instrument group are overwritten here without
// touching the caller's. A known point is moved and keeps its reference; an unknown one is
// created.
ODM::DbTechnicalPointRefC ModelC::StoreKnownPoint(const StringC& pointId, const ODM::DbTechnicalPointRefC& known,
                                                  PositionC position)
{
    position.SetCoordinateSourcePos(PositionC::CSRC_Typed);
    position.SetCoordinateClass(PositionC::CC_Control);
    position.SetInstrumentGroup(PositionC::IG_OPT);
    ODM::DbTechnicalPointRefC point = known;
    const bool isStored = StoreInJob([&] {
        if (known.IsNull()) {
            point = CreatePoint(pointId, position);
        } else {
            ABL::MovePoint(point, position);
        }
    });
    // After a failed store, point may refer to a record that the job doesn't hold, so null goes
    // back instead.
    return isStored ? point : ODM::DbTechnicalPointRefC();
}

}  // namespace HRN
