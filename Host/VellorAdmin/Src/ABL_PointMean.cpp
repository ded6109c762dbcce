#include "ABL_PointMean.h"

#include "ABL_GridConverter.h"
#include "GMAT_DateTime.h"
#include "GMP_Undefined.h"
#include "ODM_DbCodeInstance.h"
#include "ODM_DbPointResult.h"
#include "ODM_DbTechPointClassFilter.h"
#include "ODM_DbTechPointStatusFilter.h"
#include "ODM_DbTechnicalPointGenResultAccessor.h"
#include "ODM_LevelledStation.h"
#include "SDI_Position.h"

#include <algorithm>
#include <cmath>
#include <vector>

namespace ABL {
namespace {

constexpr int ANNOTATIONS = 4;

SDI::PositionC InGrid(SDI::PositionC position)
{
    GridConverterC().ToLocalGrid(position);
    return position;
}

bool IsMeasurement(const ODM::DbTechnicalPointRefC& point)
{
    return point->GetCoordinateClass() == SDI::PositionC::CC_Measured && !ODM::IsLevelled(point->GetStatus());
}

/// The newest first.
std::vector<ODM::DbTechnicalPointRefC> FindMeasurements(const ODM::DbAbstractPointRefC& id)
{
    std::vector<ODM::DbTechnicalPointRefC> found;
    constexpr int newestFirst = 1;
    const ODM::DbTechPointStatusFilterC notDeleted(0, ODM::DbTechnicalPointC::TS_LogDeleted);
    for (auto point = id->GetTechnicalPoints().Query(&notDeleted, ODM::DbSortCriterionC(newestFirst)); !point.IsAtEnd();
         point.Next()) {
        if (IsMeasurement(point.Get())) {
            found.push_back(point.Get());
        }
    }
    return found;
}

/// Of those that have a place in this coordinate system.
std::vector<SDI::PositionC> GetPlaces(const std::vector<ODM::DbTechnicalPointRefC>& points, const SDI::CrsC& system)
{
    std::vector<SDI::PositionC> places;
    for (const auto& point : points) {
        const SDI::PositionC place = InGrid(point->GetPosition());
        if (place.GetNumOfDimensions() >= 2 && place.GetCRS() == system) {
            places.push_back(place);
        }
    }
    return places;
}

/// Gives a position the mean coordinates of these, at least one.
void SetToMean(SDI::PositionC& position, const std::vector<SDI::PositionC>& places)
{
    const auto count = static_cast<double>(places.size());
    double north = 0.0, east = 0.0, height = 0.0;
    int heights = 0;
    for (const SDI::PositionC& each : places) {
        north += each.GetNorthing() / count;
        east += each.GetEasting() / count;
        if (!GMP::IsNAN(each.GetHeight())) {
            height += each.GetHeight();
            ++heights;
        }
    }
    position.SetCoordinates({north, east, heights > 0 ? height / heights : GMP::UNDEFINED});
    position.SetCoordinateClass(SDI::PositionC::CC_Averaged);
}

/// Metres in plan or in height, whichever is more.
double GetSeparation(const SDI::PositionC& one, const SDI::PositionC& other)
{
    constexpr double earthRadius = 6371000.0;
    double toNorth = 1.0, toEast = 1.0;
    if (one.GetCRS().GetSystemKind() == SDI::CrsC::CS_Geodetic) {
        toNorth = earthRadius;
        toEast = earthRadius * std::cos(one.GetNorthing());
    }
    // fmax leaves out the height that one of them lacks.
    return std::fmax(std::hypot((one.GetNorthing() - other.GetNorthing()) * toNorth,
                                (one.GetEasting() - other.GetEasting()) * toEast),
                     std::abs(one.GetHeight() - other.GetHeight()));
}

/// Where both have a text none is lost: they change places when the one to be moved is newer, else both stay.
void MoveNotes(const ODM::DbTechnicalPointRefC& from, const ODM::DbTechnicalPointRefC& to, bool isNewer = false)
{
    ODM::DbTechnicalPointGenResultAccessorC source(*from);
    ODM::DbTechnicalPointGenResultAccessorC target(*to);
    for (int i = 0; i < ANNOTATIONS; ++i) {
        StringC text, present;
        source.GetPointAnnotation(i, text);
        target.GetPointAnnotation(i, present);
        if (!text.IsEmpty() && (isNewer || present.IsEmpty())) {
            target.SetPointAnnotation(i, text.c_str());
            source.SetPointAnnotation(i, present.c_str());
        }
    }
}

/// What applications have hung on the record, unless the other one has the same of its own.
void MoveResults(const ODM::DbTechnicalPointRefC& from, const ODM::DbTechnicalPointRefC& to)
{
    const auto getAll = [](const ODM::DbTechnicalPointRefC& point) {
        std::vector<ODM::DbPointResultRefC> results;
        for (auto result = point->GetPointResults().Query(); !result.IsAtEnd(); result.Next()) {
            results.push_back(result.Get());
        }
        return results;
    };
    const auto own = getAll(to);
    for (const auto& result : getAll(from)) {
        const bool isThere = std::ranges::any_of(own, [&result](const auto& present) {
            return present->GetName() == result->GetName() && present->GetApplication() == result->GetApplication();
        });
        if (!isThere) {
            result->SetTechnicalPoint(*to);
        }
    }
}

/// All that stand behind one row of a list.
std::vector<ODM::DbTechnicalPointRefC> GetRecordsOfRow(const ODM::DbTechnicalPointRefC& record)
{
    std::vector<ODM::DbTechnicalPointRefC> records = {record};
    if (record->GetCoordinateClass() == SDI::PositionC::CC_Averaged) {
        const auto measurements = FindMeasurements(record->GetAbstractPoint());
        records.insert(records.end(), measurements.begin(), measurements.end());
    } else if (ODM::IsLevelled(record->GetStatus())) {
        records.clear();
        for (auto other = record->GetAbstractPoint()->GetTechnicalPoints().Query(); !other.IsAtEnd(); other.Next()) {
            if (ODM::IsLevelled(other.Get()->GetStatus())) {
                records.push_back(other.Get());
            }
        }
    }
    return records;
}

}  // namespace

ODM::DbTechnicalPointRefC FindPointMean(const ODM::DbAbstractPointRefC& id)
{
    const ODM::DbTechPointClassFilterC averaged(SDI::PositionC::CCF_Averaged);
    const auto found = id->GetTechnicalPoints().Query(&averaged);
    return found.IsAtEnd() ? ODM::DbTechnicalPointRefC() : found.Get();
}

ODM::DbTechnicalPointRefC FindLastMeasurement(const ODM::DbAbstractPointRefC& id)
{
    const auto measurements = FindMeasurements(id);
    return measurements.empty() ? ODM::DbTechnicalPointRefC() : measurements.front();
}

ODM::DbTechnicalPointRefC FindCountingRecord(const ODM::DbTechnicalPointRefC& record)
{
    const auto mean = IsMeasurement(record) ? FindPointMean(record->GetAbstractPoint()) : ODM::DbTechnicalPointRefC();
    return mean.IsNull() ? record : mean;
}

ODM::DbTechnicalPointRefC MoveToCountingRecord(const ODM::DbTechnicalPointRefC& record)
{
    const auto counting = FindCountingRecord(record);
    if (IsMeasurement(record) || counting->GetCoordinateClass() == SDI::PositionC::CC_Averaged) {
        for (const auto& measurement : FindMeasurements(record->GetAbstractPoint())) {
            if (measurement != counting) {
                MoveNotes(measurement, counting);
            }
        }
    }
    return counting;
}

std::vector<ODM::DbTechnicalPointRefC> FindTyped(const ODM::DbAbstractPointRefC& id)
{
    std::vector<ODM::DbTechnicalPointRefC> found;
    const ODM::DbTechPointClassFilterC control(SDI::PositionC::CCF_Control);
    for (auto point = id->GetTechnicalPoints().Query(&control); !point.IsAtEnd(); point.Next()) {
        if (!ODM::IsLevelled(point.Get()->GetStatus())) {
            found.push_back(point.Get());
        }
    }
    return found;
}

std::optional<FormerPlaceT> FindFormerPlace(const ODM::DbAbstractPointRefC& id, const SDI::PositionC& position,
                                            const std::vector<ODM::DbTechnicalPointRefC>& leftOut)
{
    if (id.IsNull() || position.GetNumOfDimensions() < 2) {
        return std::nullopt;
    }
    const SDI::PositionC place = InGrid(position);
    const auto getPlaces = [&](std::vector<ODM::DbTechnicalPointRefC> points) {
        std::erase_if(points, [&](const auto& point) { return std::ranges::find(leftOut, point) != leftOut.end(); });
        return GetPlaces(points, place.GetCRS());
    };
    if (const auto measured = getPlaces(FindMeasurements(id)); !measured.empty()) {
        SDI::PositionC mean = place;
        SetToMean(mean, measured);
        return FormerPlaceT{GetSeparation(mean, place), false};
    }
    std::optional<FormerPlaceT> nearest;
    for (const SDI::PositionC& typed : getPlaces(FindTyped(id))) {
        const double distance = GetSeparation(typed, place);
        if (!nearest || distance < nearest->m_dDistance) {
            nearest = FormerPlaceT{distance, true};
        }
    }
    return nearest;
}

PointMeanT StorePointMean(const ODM::DbTechnicalPointRefC& measured)
{
    const ODM::DbAbstractPointRefC id = measured->GetAbstractPoint();
    const auto measurements = FindMeasurements(id);
    SDI::PositionC position = InGrid(measured->GetPosition());
    const auto places = GetPlaces(measurements, position.GetCRS());
    PointMeanT mean;
    mean.m_iMeasurements = static_cast<int>(measurements.size());
    if (mean.m_iMeasurements < 2 || places.empty()) {
        return mean;
    }
    SetToMean(position, places);
    mean.m_iInMean = static_cast<int>(places.size());
    for (const SDI::PositionC& place : places) {
        mean.m_dFarthest = std::max(mean.m_dFarthest, GetSeparation(position, place));
    }
    mean.m_record = FindPointMean(id);
    if (mean.m_record.IsNull()) {
        mean.m_record = ODM::DbTechnicalPointC::Create(measured.GetDatabase(), id, position);
    } else {
        mean.m_record->SetPosition(position);
        mean.m_record->SetTimeStamp(GMAT::Now());
    }
    MoveNotes(measured, mean.m_record, true);
    MoveToCountingRecord(measured);
    return mean;
}

void TakePlaceOf(const std::vector<ODM::DbTechnicalPointRefC>& former, const ODM::DbTechnicalPointRefC& measured)
{
    for (const auto& point : former) {
        if (IsMeasurement(point)) {
            MoveNotes(point, measured);
            point->SetStatus(ODM::DbTechnicalPointC::TS_LogDeleted, 0);
        }
    }
    if (const auto mean = FindPointMean(measured->GetAbstractPoint()); !mean.IsNull()) {
        RenewPointMean(mean);
    }
}

void RenewPointMean(const ODM::DbTechnicalPointRefC& mean)
{
    const auto measurements = FindMeasurements(mean->GetAbstractPoint());
    if (measurements.size() < 2) {
        GiveBackNotes(mean);
        mean->Delete();
        return;
    }
    SDI::PositionC position = mean->GetPosition();
    if (const auto places = GetPlaces(measurements, position.GetCRS()); !places.empty()) {
        SetToMean(position, places);
        mean->SetPosition(position);
        mean->SetTimeStamp(GMAT::Now());
    }
}

void SetPointId(const ODM::DbTechnicalPointRefC& record, const StringC& pointId)
{
    const ODM::DbAbstractPointRefC before = record->GetAbstractPoint();
    const auto records = GetRecordsOfRow(record);
    if (static_cast<int>(records.size()) == before->GetTechnicalPoints().Count()) {
        before->SetPointId(pointId);
        return;
    }
    const auto id = ODM::DbAbstractPointC::Create(record.GetDatabase(), pointId);
    if (const auto code = record->GetCodeInstances().Query(); !code.IsAtEnd()) {
        code.Get()->CopyTo(id);
    }
    for (const auto& each : records) {
        each->SetAbstractPoint(id);
    }
    if (const auto mean = FindPointMean(before); !mean.IsNull()) {
        RenewPointMean(mean);
    }
}

void GiveBackNotes(const ODM::DbTechnicalPointRefC& mean)
{
    if (const auto last = FindLastMeasurement(mean->GetAbstractPoint()); !last.IsNull()) {
        MoveNotes(mean, last);
        MoveResults(mean, last);
    }
}

}  // namespace ABL
