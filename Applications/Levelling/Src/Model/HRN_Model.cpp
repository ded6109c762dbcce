/*
 * Carries heights along a levelling line, station by station, and finds the points it needs in the
 * job measured into and the one with known points. SetApplication chooses the line. StartStation
 * then reads from its stored results where it ended and makes that point the backsight.
 * ComputeSight puts a measurement into the point of the current sight kind, and UpdateHeights
 * takes the elevation from the backsight over the instrument axis to the other sights. Several
 * lookups let database errors through, so their callers must catch and report them.
 */
#include "HRN_Model.h"

#include "ABL_PointPlace.h"
#include "ABL_ReportDbError.h"
#include "API_Assert.h"
#include "CTT_Compare.h"
#include "CVT_Converter.h"
#include "GMP_Undefined.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "HRN_ConfigModel.h"
#include "HRN_LineList.h"
#include "HRN_Records.h"
#include "HRN_Sights.h"
#include "HRN_Texts.h"
#include "IO_File.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbError.h"
#include "ODM_DbOPTInstrumentSetup.h"
#include "ODM_DbTechPointClassFilter.h"
#include "ODM_DbTechPointStatusFilter.h"
#include "ODM_DbTechnicalPointFilterList.h"
#include "TPI_InstrumentInfo.h"
#include "TPI_Sensor.h"

#include <algorithm>

namespace HRN {
namespace {

// A point can exist without a height; its elevation is then NaN, which would spoil any sum it
// enters.
bool HasHeight(const ODM::DbTechnicalPointRefC& point)
{
    return !point.IsNull() && !GMP::IsNAN(GetElevation(point));
}

/// Null without a sight, too.
ODM::DbOPTMeasurementRefC FindMeasurement(const ODM::DbPointResultRefC& sight)
{
    if (sight.IsNull()) {
        return {};
    }
    ACS::DbPointResultAccessorC result;
    result.Attach(*sight);
    return ODM::DbOPTMeasurementExtentC(sight.GetDatabase()).Find(result.GetF1MeasId(0));
}

/// The newest; null where nothing was levelled. A station is of neither class: it has the height of its axis.
/// @param classes measured for a sight, control for the height with which a line began
ODM::DbTechnicalPointRefC FindLevelled(const ODM::DbAbstractPointRefC& id,
                                       unsigned classes = SDI::PositionC::CCF_Measured)
{
    if (id.IsNull()) {
        return {};
    }
    const ODM::DbTechPointStatusFilterC levelled(ODM::DbTechnicalPointC::TS_Levelled,
                                                 ODM::DbTechnicalPointC::TS_LogDeleted);
    const ODM::DbTechPointClassFilterC ofClasses(classes);
    ODM::DbTechnicalPointFilterListC filters;
    filters.Add(&levelled);
    filters.Add(&ofClasses);
    const auto sight = id->GetTechnicalPoints().Query(&filters, ODM::NEWEST_FIRST);
    return sight.IsAtEnd() ? ODM::DbTechnicalPointRefC() : sight.Get();
}

}  // namespace

ModelC::ModelC()
{
    SetTarget(TG_Rod);
    LockSetup();
}

ModelC::~ModelC() = default;

// Null for a model of another type. StartStation checks for that, while the methods about faces
// use the result directly, so the configuration must be set before them.
ConfigModelC* ModelC::GetConfigModel() const
{
    return dynamic_cast<ConfigModelC*>(m_pConfigModel.GetModel());
}

void ModelC::SetConfigModel(ConfigModelC* config)
{
    VERIFY(config != nullptr && m_pConfigModel.SetModel(config));
}

/// A file that was deleted or unplugged takes measurements as long as it is open, and then they are gone.
bool ModelC::IsJobPresent() const
{
    const ODM::DbDatabaseC* job = GetMeasJobDatabase();
    if (!VERIFY(job != nullptr)) {
        return false;
    }
    const bool isPresent = IO::File::Exists(job->GetPath());
    if (!isPresent) {
        constexpr unsigned number = 8222;
        GUI::Tell(number, GUI::FormatText(APPLICATION_ID, TX_JobGone, job->GetJobName()),
                  GUI::MessageDialogC::MT_Error);
    }
    return isPresent;
}

void ModelC::SelectLine()
{
    const LineRowDataC* row = VERIFY(GetLinesList() != nullptr) ? GetLinesList()->GetSelectedRow() : nullptr;
    // Without a selected row the line chosen before stays in force.
    if (row != nullptr) {
        SetApplication(row->m_refLine);
    }
}

void ModelC::SetApplication(const ODM::DbApplicationRefC& line)
{
    // The start of one line must not pass to another. When the same line is set again, its first
    // backsight is kept and not read anew.
    if (!(m_application == line)) {
        m_firstBacksight = ODM::DbTechnicalPointRefC();
    }
    m_application = line;
    // Cleared first, so that a line that is refused or can't be read doesn't leave the id of the
    // previous one behind.
    m_session.m_strLineId = StringC();
    if (!VERIFY(!line.IsNull() && line->GetApplType() == APPLICATION_ID)) {
        return;
    }
    try {
        ACS::DbApplSettingsAccessorC settings;
        settings.Attach(*line);
        m_session.m_strLineId = settings.GetLineId();
        if (m_firstBacksight.IsNull()) {
            m_firstBacksight = settings.GetFirstBacksight();  // of a line without a station
            // The status is read from the record itself, so the record must be in the database.
            if (m_firstBacksight.IsInDB() &&
                (m_firstBacksight->GetStatus() & ODM::DbTechnicalPointC::TS_LogDeleted) != 0) {
                m_firstBacksight = FindStart(m_firstBacksight->GetName());  // its station was taken back
            }
        }
    } catch (const ODM::DbErrorC& error) {
        ABL::ReportDbError(error);
    }
}

bool ModelC::HasNoResults() const
{
    try {
        // A missing line and a database error both give false, so true means that the line was
        // read and is empty.
        return !m_application.IsNull() && m_application->GetPointResults().IsEmpty();
    } catch (const ODM::DbErrorC& error) {
        ABL::ReportDbError(error);
        return false;
    }
}

/// The newest sight of the line that carries its height on; intermediate ones don't.
ODM::DbPointResultRefC ModelC::FindLastTurningPoint(const ODM::DbApplicationRefC& line)
{
    // With a backsight, a foresight and two intermediate sights stored in this order, the two
    // newest are skipped and the foresight is returned. A line with nothing but intermediate
    // sights gives null. The line must not be null.
    auto result = line->GetPointResults().Query(nullptr, ODM::NEWEST_FIRST);
    while (!result.IsAtEnd() && result.Get()->GetName() == ODM::DbApplicationC::INTERMEDIATE_SIGHT) {
        result.Next();
    }
    return result.IsAtEnd() ? ODM::DbPointResultRefC() : result.Get();
}

bool ModelC::StartStation()
{
    // A fresh station drops the sights, heights and id generator of the one before. The foresight
    // point gets its id from the model's current point id.
    m_station = StationT();
    m_station.m_oForesightPoint.m_strPointId = GetPointId();
    m_sightKind = SK_Backsight;
    if (!VERIFY(GetConfigModel() != nullptr && !m_application.IsNull())) {
        return false;
    }
    try {
        return TakeBacksight();
    } catch (const ODM::DbErrorC& error) {
        ABL::ReportDbError(error);
        return false;
    }
}

// Makes the point where the line ended the new backsight, or the first backsight if the line has
// no turning point yet. Returns false if that point has no usable height. Needs the line and the
// configuration, which StartStation has checked, and leaves database errors to it.
bool ModelC::TakeBacksight()
{
    const StringC prefix = GetConfigModel()->GetStationIdPrefix();
    // If no earlier station is found, counting starts from 0: with the prefix ST this is ST0, and
    // the first station becomes ST1.
    StringC lastStationId = prefix + L"0";
    LevelPointC& backsight = GetBacksightPoint();
    const ODM::DbPointResultRefC last = FindLastTurningPoint(m_application);
    const ODM::DbOPTMeasurementRefC measurement = FindMeasurement(last);
    if (!measurement.IsNull()) {
        backsight.SetReflectorHeight(measurement->GetMeasData().GetReflectorHeight());
        const ODM::DbTechnicalPointRefC station = measurement->GetStationPoint();
        if (station.IsInDB() && !station->GetName().IsEmpty()) {  // somebody may have deleted it
            lastStationId = station->GetName();
        }
    }
    m_station.m_idGenerator.Init(lastStationId, prefix);

    const ODM::DbTechnicalPointRefC point = last.IsNull() ? m_firstBacksight : last->GetTechnicalPoint();
    // A missing point ends the attempt without a message here, whereas GetPointGridPosition
    // reports a point without a height itself.
    const auto position = point.IsInDB() ? GetPointGridPosition(point) : std::nullopt;
    if (!position) {
        return false;
    }
    m_station.m_refBacksight = point;
    // If the last turning point is a backsight, its foresight was never stored: the station is
    // unfinished, and its sights are to be taken up. After a foresight, null is passed and the
    // station begins afresh.
    const bool isForesightMissing = !measurement.IsNull() && last->GetName() == ODM::DbApplicationC::BACKSIGHT;
    const bool isTakenUp = TakeUpSights(isForesightMissing ? last : ODM::DbPointResultRefC());
    backsight.m_strPointId = point->GetName();
    // Must be set before UpdateHeights, which derives the axis and the other sights from this
    // elevation.
    backsight.m_dElevation = position->GetHeight();
    UpdateHeights();
    // An unfinished station whose sights could not be taken up has to have its backsight measured
    // a second time.
    m_station.m_bMeasuredAgain = isForesightMissing && !isTakenUp;
    return true;
}

void ModelC::ReturnToStation()
{
    // Past this point the backsight must have a stored result with a measurement, as its setup is
    // the one put back in force.
    if (!HasIntermediateResults()) {
        return;
    }
    try {
        PutInForce(FindMeasurement(GetBacksightPoint().m_refPR)->GetSetup());
    } catch (const ODM::DbErrorC& error) {
        ABL::ReportDbError(error);
    }
}

/// The station from before was left as well, unless it was set up since the backsight.
void ModelC::LeaveStation()
{
    const ODM::DbPointResultRefC backsight = GetBacksightPoint().m_refPR;
    // A setup of 10:00 with a backsight of 10:05 drops the station before; a setup of 10:10 is
    // newer than that backsight and keeps it.
    if (!backsight.IsNull() && TPI::Sensor()->GetSetup().GetTime() <= backsight->GetTimeStamp()) {
        m_stationBefore.Drop();
    }
    ResetSights();
}

/// The last sight came from the station in force, and the line goes on from elsewhere. One set up by hand may have its
/// id, but not its place.
bool ModelC::IsCarriedOn() const
{
    // Needs a line, and passes database errors on to the caller.
    const ODM::DbOPTMeasurementRefC last = FindMeasurement(FindLastTurningPoint(m_application));
    const auto station = last.IsNull() ? ODM::DbOPTInstrumentSetupRefC() : last->GetSetup();
    return station.IsInDB() &&
           station->GetSetupData().GetStationPosition() == TPI::Sensor()->GetSetup().GetStationPosition();
}

bool ModelC::CreateNextStationId()
{
    StringC& id = m_station.m_strStationId;
    // The points of the screen are not in the job yet.
    const auto isTaken = [&] {
        return id == GetBacksightPoint().m_strPointId || id == GetForesightPoint().m_strPointId ||
               id == GetIntermediateSightPoint().m_strPointId || PointExists(id);
    };
    // Passes over ids in use: after 3, with 4 and 5 taken, the station becomes 6. The loop ends at
    // the latest when the generator runs out of length and returns an empty id.
    do {
        id = m_station.m_idGenerator.Next();
    } while (!id.IsEmpty() && isTaken());
    if (id.IsEmpty()) {
        constexpr unsigned number = 8210;
        // Current still gives the last id that fitted, so the message can name it.
        GUI::Tell(number, GUI::FormatText(APPLICATION_ID, TX_NoStationId, m_station.m_idGenerator.Current()));
    }
    return !id.IsEmpty();
}

bool ModelC::IsMotorised()
{
    return TPI::Sensor()->IsDeviceAvailable(TPI::InstrumentInfoC::DC_Motorised);
}

bool ModelC::TurnsFaceByItself() const
{
    return GetConfigModel()->GetAutoTurningFace() && IsMotorised();
}

LevelPointC& ModelC::GetCurrentSightPoint()
{
    switch (m_sightKind) {
        case SK_Foresight:
            return GetForesightPoint();
        case SK_Intermediate:
            return GetIntermediateSightPoint();
        // SK_None ends up here as well; ComputeSight refuses that kind before it asks for the
        // point.
        default:
            return GetBacksightPoint();
    }
}

bool ModelC::ComputeSight()
{
    const TPI::MeasDataC measurement = GetCurrentMeasurement();
    const int face = measurement.GetFaceKind();
    // TakeMeasurement puts whatever isn't face 2 into face 1, so an unknown face must be stopped
    // here.
    if (!VERIFY(m_sightKind != SK_None && (face == TPI::MeasDataC::FK_Face1 || face == TPI::MeasDataC::FK_Face2))) {
        return false;
    }
    if (!GetCurrentSightPoint().TakeMeasurement(measurement, GetRefraction())) {
        return false;
    }
    if (!HasIntermediateResults()) {
        m_stationBefore.Doubt();  // whoever begins a station may have carried the instrument there
    }
    UpdateHeights();
    return true;
}

double ModelC::GetRefraction() const
{
    const TPI::CorrectionC correction = GetCorrection();
    // Zero stands for a correction that is switched off.
    return correction.IsRefractionOn() ? correction.GetRefraction() : 0.0;
}

// The order matters: the backsight gives the axis, and the axis gives the other sights. An
// elevation of 100.000 with a difference of 1.500 puts the axis at 101.500, and a foresight with a
// difference of 1.200 then lies at 100.300. A sight without a valid face has a difference of 0 and
// so gets the axis elevation.
void ModelC::UpdateHeights()
{
    GetBacksightPoint().Average();
    m_station.m_dInstrumentElevation = GetBacksightPoint().m_dElevation + GetBacksightPoint().m_dHeightDifference;
    for (LevelPointC* sight : {&GetForesightPoint(), &GetIntermediateSightPoint()}) {
        sight->Average();
        sight->m_dElevation = m_station.m_dInstrumentElevation - sight->m_dHeightDifference;
    }
}

std::optional<double> ModelC::FindFaceDifference(const LevelPointC& sight) const
{
    const double difference = std::abs(sight.m_faces[0].m_dHeightDifference - sight.m_faces[1].m_dHeightDifference);
    // Faces of 1.302 and 1.306 differ by 0.004 and are beyond a limit of 0.003. A difference equal
    // to the limit is still within it, and a single face is never beyond.
    const bool isBeyond = GetConfigModel()->GetCheckHeightDifference() && sight.HasBothFaces() &&
                          !CTT::IsLessEqual(difference, GetConfigModel()->GetHeightDifferenceLimit());
    return isBeyond ? std::optional(difference) : std::nullopt;
}

bool ModelC::CheckFaceDifference(LevelPointC& sight) const
{
    const auto difference = FindFaceDifference(sight);
    // An accepted difference isn't asked about again until TakeMeasurement replaces a face. After
    // a refusal the next check asks once more.
    if (!difference || sight.m_bDifferenceAccepted) {
        return true;
    }
    constexpr unsigned number = 8215;
    const double limit = GetConfigModel()->GetHeightDifferenceLimit();
    sight.m_bDifferenceAccepted =
        GUI::Ask(number, GUI::FormatText(APPLICATION_ID, TX_FacesDiffer, GUI::FormatDeviation(*difference, limit),
                                         GUI::FormatLimit(limit, *difference), sight.m_strPointId));
    return sight.m_bDifferenceAccepted;
}

bool ModelC::PointExists(const StringC& pointId) const
{
    try {
        return !ODM::DbTechnicalPointC::Find(GetMeasJobDatabase(), pointId).IsNull();
    } catch (const ODM::DbErrorC& error) {
        ABL::ReportDbError(error);
        // After an error the point counts as not found, so CreateNextStationId stops searching
        // instead of going on through a failing database.
        return false;
    }
}

std::optional<SDI::PositionC> ModelC::GetPointGridPosition(const ODM::DbTechnicalPointRefC& point) const
{
    SDI::PositionC position = point->GetPosition();
    try {
        // Positions have a height with one dimension or three, but not with two.
        const bool hasHeight = position.GetNumOfDimensions() % 2 == 1;
        if (hasHeight && CVT::ConverterC().Convert(position)) {
            return position;
        }
    } catch (const CVT::ErrorC& error) {
        GUI::ShowHostMessage(CVT::ErrorC::GetMessageNumber(error.GetCode()));
        // The failed conversion has been reported with its own message; the one about a missing
        // height would be wrong here.
        return std::nullopt;
    }
    constexpr unsigned number = 8207;
    GUI::Tell(number, GUI::FormatText(APPLICATION_ID, TX_NoHeight, point->GetName()));
    return std::nullopt;
}

/// From the job that is measured into. Where nothing was typed, the height with which a line began: that may be an
/// assumed one. A column's centre and the prisms of a monitoring set have the class of known points, but were measured.
ODM::DbTechnicalPointRefC ModelC::FindKnownPoint(const StringC& pointId) const
{
    const auto id = ODM::DbAbstractPointC::Find(GetMeasJobDatabase(), pointId);
    const auto known = ABL::FindTyped(id);
    // Among the typed points the first given one is taken; the start height of a line counts only
    // if there is none.
    const auto given = std::ranges::find_if(known, ABL::IsGiven);
    return given == known.end() ? FindLevelled(id, SDI::PositionC::CCF_Control) : *given;
}

/// From the job with the known points, when that is another one.
ODM::DbTechnicalPointRefC ModelC::FindLentPoint(const StringC& pointId) const
{
    ODM::DbDatabaseC* const job = GetDataJobDatabase();
    // With a single job for both purposes the point was already looked for there, and its height
    // would be compared with itself.
    if (job == nullptr || job == GetMeasJobDatabase()) {
        return {};
    }
    const auto id = ODM::DbAbstractPointC::Find(job, pointId);
    const auto typed = ABL::FindTyped(id);
    return typed.empty() ? ABL::FindPlace(id) : typed.front();
}

// A height in the job measured into comes first. A point without one gives way to the lent point,
// if there is any. The result may therefore still lack a height, and callers test it with
// HasHeight.
ODM::DbTechnicalPointRefC ModelC::FindBenchMark(const StringC& pointId) const
{
    const auto find = [this](const StringC& id) {
        const ODM::DbTechnicalPointRefC known = FindKnownPoint(id);
        const ODM::DbTechnicalPointRefC lent = HasHeight(known) ? ODM::DbTechnicalPointRefC() : FindLentPoint(id);
        return lent.IsNull() ? known : lent;
    };
    try {
        ODM::DbTechnicalPointRefC found = find(pointId);
        // Other spellings are tried only when the exact one found nothing, first in the job
        // measured into. Once something is found, the second job isn't searched.
        for (ODM::DbDatabaseC* const job : {GetMeasJobDatabase(), GetDataJobDatabase()}) {
            StringC tried = pointId;
            for (const unsigned id : job == nullptr || !found.IsNull()
                                         ? std::vector<unsigned>()
                                         : ODM::DbTechnicalPointC::FindAnyCase(job, pointId, false)) {
                const StringC spelling = ODM::DbTechnicalPointRefC(job, id)->GetName();
                // Records that follow each other with the same name cost one search: for bm1 typed
                // and a long run of BM1 stored, find runs once with BM1.
                if (found.IsNull() && spelling != tried) {  // a watched prism has thousands of records
                    tried = spelling;
                    found = find(spelling);
                }
            }
        }
        return found;
    } catch (const ODM::DbErrorC& error) {
        ABL::ReportDbError(error);
        return {};
    }
}

// Finds a height from which a line can start, from the best source down: a bench mark, then the
// newest levelled height in the job measured into, then a levelled or measured height in the job
// of a known point that has none itself. Null if none of them has a height.
ODM::DbTechnicalPointRefC ModelC::FindStart(const StringC& pointId) const
{
    const ODM::DbTechnicalPointRefC known = FindBenchMark(pointId);
    if (HasHeight(known)) {
        return known;
    }
    try {
        // Levelled points are looked up by exact name, so the typed id is first brought to the
        // spelling in use.
        const auto levelled = FindLevelled(ODM::DbAbstractPointC::Find(GetMeasJobDatabase(), GetSpelling(pointId)));
        if (!levelled.IsNull() || known.IsNull()) {
            return levelled;
        }
        const auto lent = FindLevelled(known->GetAbstractPoint());
        const auto measured = lent.IsNull() ? ABL::FindMeasuredAt(known) : lent;
        return HasHeight(measured) ? measured : ODM::DbTechnicalPointRefC();
    } catch (const ODM::DbErrorC& error) {
        ABL::ReportDbError(error);
        return {};
    }
}

// Prefers the id as typed, then the name of a bench mark, then another spelling in the job
// measured into. An id that matches nothing comes back unchanged, as that of a new point.
StringC ModelC::GetSpelling(const StringC& pointId) const
{
    if (pointId.IsEmpty() || PointExists(pointId)) {
        return pointId;
    }
    try {
        if (const auto known = FindBenchMark(pointId); !known.IsNull()) {
            return known->GetName();
        }
        ODM::DbDatabaseC* const job = GetMeasJobDatabase();
        for (const unsigned id : ODM::DbTechnicalPointC::FindAnyCase(job, pointId, false)) {
            if (const StringC spelling = ODM::DbTechnicalPointRefC(job, id)->GetName(); PointExists(spelling)) {
                return spelling;
            }
        }
    } catch (const ODM::DbErrorC& error) {
        ABL::ReportDbError(error);
    }
    return pointId;
}

StringC ModelC::DescribeElevation(const StringC& pointId, double elevation) const
{
    const ODM::DbTechnicalPointRefC known = FindBenchMark(pointId);
    // Without a known height there is nothing to close on, so the text gives the elevation alone.
    if (!HasHeight(known)) {
        return GUI::FormatText(APPLICATION_ID, TX_ElevationOf, pointId, GUI::FormatValue(elevation));
    }
    const StringC height = GUI::FormatValue(GetElevation(known));
    const StringC closing =
        GUI::FormatText(APPLICATION_ID, TX_ClosingErrorOf, pointId, GUI::FormatValue(elevation), height,
                        known.GetDatabase()->GetJobName(), GUI::FormatValue(elevation - GetElevation(known)));
    const StringC other = DescribeLentHeight(known);
    return other.IsEmpty() ? closing : closing + L" " + other;
}

StringC ModelC::DescribeLentHeight(const ODM::DbTechnicalPointRefC& known) const
{
    try {
        const ODM::DbTechnicalPointRefC lent = FindLentPoint(known->GetName());
        const StringC height = HasHeight(lent) ? GUI::FormatValue(GetElevation(lent)) : StringC();
        // The texts are compared, not the numbers, so the user isn't told of a difference that
        // can't be seen: shown with three decimals, 100.3001 and 100.3004 are both 100.300.
        return height.IsEmpty() || height == GUI::FormatValue(GetElevation(known))
                   ? StringC()
                   : GUI::FormatText(APPLICATION_ID, TX_OtherJobHeight, lent.GetDatabase()->GetJobName(), height);
    } catch (const ODM::DbErrorC& error) {
        ABL::ReportDbError(error);
        return {};
    }
}

StringC ModelC::GetLastForesightId() const
{
    try {
        auto sight = m_application->GetPointResults().Query(nullptr, ODM::NEWEST_FIRST);
        // Unlike FindLastTurningPoint this passes over backsights too, so an unfinished station
        // doesn't hide the foresight before it. The line must be set.
        while (!sight.IsAtEnd() && sight.Get()->GetName() != ODM::DbApplicationC::FORESIGHT) {
            sight.Next();
        }
        return sight.IsAtEnd() ? StringC() : sight.Get()->GetTechnicalPoint()->GetName();
    } catch (const ODM::DbErrorC& error) {
        ABL::ReportDbError(error);
        return {};
    }
}

StringC ModelC::DescribeLineEnd(const ODM::DbApplicationRefC& line) const
{
    try {
        const ODM::DbPointResultRefC last = FindLastTurningPoint(line);
        // A line that stops at a backsight has no end to describe yet and gives an empty text.
        if (last.IsNull() || last->GetName() != ODM::DbApplicationC::FORESIGHT) {
            return {};
        }
        const ODM::DbTechnicalPointRefC point = last->GetTechnicalPoint();
        return DescribeElevation(point->GetName(), GetElevation(point));
    } catch (const ODM::DbErrorC& error) {
        ABL::ReportDbError(error);
        return {};
    }
}

}  // namespace HRN
