#include "ABL_PointMean.h"

#include "ABL_GridConverter.h"
#include "GMAT_DateTime.h"
#include "GMP_Undefined.h"
#include "ODM_DbCodeInstance.h"
#include "ODM_DbPointResult.h"
#include "ODM_DbTechPointClassFilter.h"
#include "ODM_DbTechPointPurposeFilter.h"
#include "ODM_DbTechPointStatusFilter.h"
#include "ODM_DbTechnicalPointFilterList.h"
#include "ODM_DbTechnicalPointGenResultAccessor.h"
#include "ODM_LevelledStation.h"
#include "ODM_StoreWhole.h"
#include "SDI_Position.h"

#include <algorithm>
#include <cmath>
#include <vector>

namespace ABL {
namespace {

using PointT = ODM::DbTechnicalPointC;

constexpr int ANNOTATIONS = 4;

SDI::PositionC InGrid(SDI::PositionC position)
{
    GridConverterC().ToLocalGrid(position);
    return position;
}

bool IsMeasurement(const ODM::DbTechnicalPointRefC& point)
{
    return point->GetPurpose() == PointT::PU_Point;
}

/// The newest first.
std::vector<ODM::DbTechnicalPointRefC> FindMeasurements(const ODM::DbAbstractPointRefC& id)
{
    std::vector<ODM::DbTechnicalPointRefC> found;
    std::optional<std::size_t> sincePeg;
    constexpr int newestFirst = 1;
    const ODM::DbTechPointPurposeFilterC pointsAndPegs({PointT::PU_Point, PointT::PU_Peg});
    for (auto point = id->GetTechnicalPoints().Query(&pointsAndPegs, ODM::DbSortCriterionC(newestFirst));
         !point.IsAtEnd(); point.Next()) {
        const auto purpose = point.Get()->GetPurpose();
        const bool isHidden = (point.Get()->GetStatus() & ODM::DbTechnicalPointC::TS_LogDeleted) != 0;
        if (purpose == PointT::PU_Peg && isHidden && sincePeg) {
            constexpr double besideIt = 1.0;
            const SDI::PositionC peg = InGrid(point.Get()->GetPosition());
            const auto checks = found.begin() + static_cast<std::ptrdiff_t>(*sincePeg);
            found.erase(std::remove_if(checks, found.end(),
                                       [&](const auto& measured) {
                                           return !(GetSeparation(InGrid(measured->GetPosition()), peg) > besideIt);
                                       }),
                        found.end());
        } else if (purpose == PointT::PU_Peg && !isHidden) {
            sincePeg = found.size();
        } else if (purpose == PointT::PU_Point && !isHidden) {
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
        if (place.GetNumOfDimensions() >= 2 && place.GetCRS().GetSystemKind() == system.GetSystemKind() &&
            place.GetCRS().GetDatumKind() == system.GetDatumKind()) {
            places.push_back(place);
        }
    }
    return places;
}

/// Gives a position the mean coordinates of these, at least one.
void SetToMean(SDI::PositionC& position, const std::vector<SDI::PositionC>& places)
{
    const auto count = static_cast<double>(places.size());
    if (const auto aboveSea = std::ranges::find_if(
            places,
            [](const SDI::PositionC& each) {
                return !GMP::IsNAN(each.GetHeight()) && each.GetCRS().GetHeightKind() == SDI::CrsC::HK_Orthometric;
            });
        aboveSea != places.end()) {
        position.SetCRS(aboveSea->GetCRS());
    }
    double north = 0.0, east = 0.0, height = 0.0;
    int heights = 0;
    for (const SDI::PositionC& each : places) {
        north += each.GetNorthing() / count;
        east += each.GetEasting() / count;
        if (!GMP::IsNAN(each.GetHeight()) && each.GetCRS().GetHeightKind() == position.GetCRS().GetHeightKind()) {
            height += each.GetHeight();
            ++heights;
        }
    }
    position.SetCoordinates({north, east, heights > 0 ? height / heights : GMP::UNDEFINED});
    position.SetCoordinateClass(SDI::PositionC::CC_Averaged);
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

}  // namespace

double GetSeparation(const SDI::PositionC& one, const SDI::PositionC& other)
{
    constexpr double earthRadius = 6371000.0;
    double toNorth = 1.0, toEast = 1.0;
    if (one.GetCRS().GetSystemKind() == SDI::CrsC::CS_Geodetic) {
        toNorth = earthRadius;
        toEast = earthRadius * std::cos(one.GetNorthing());
    }
    const bool isComparable = one.GetCRS().GetHeightKind() == other.GetCRS().GetHeightKind();
    // fmax leaves out the height that one of them lacks.
    return std::fmax(std::hypot((one.GetNorthing() - other.GetNorthing()) * toNorth,
                                (one.GetEasting() - other.GetEasting()) * toEast),
                     isComparable ? std::abs(one.GetHeight() - other.GetHeight()) : GMP::UNDEFINED);
}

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

ODM::DbTechnicalPointRefC FindPlace(const ODM::DbAbstractPointRefC& id,
                                    const std::vector<ODM::DbTechnicalPointRefC>& leftOut)
{
    if (id.IsNull()) {
        return {};
    }
    const auto counts = [&leftOut](const ODM::DbTechnicalPointRefC& record) {
        return (record->GetStatus() & ODM::DbTechnicalPointC::TS_LogDeleted) == 0 &&
               std::ranges::find(leftOut, record) == leftOut.end();
    };
    const auto findNewest = [&](std::vector<PointT::PurposeT> purposes, int dimensions) {
        constexpr int newestFirst = 1;
        const ODM::DbTechPointPurposeFilterC wanted(std::move(purposes));
        for (auto point = id->GetTechnicalPoints().Query(&wanted, ODM::DbSortCriterionC(newestFirst)); !point.IsAtEnd();
             point.Next()) {
            if (counts(point.Get()) && point.Get()->GetPosition().GetNumOfDimensions() >= dimensions) {
                return point.Get();
            }
        }
        return ODM::DbTechnicalPointRefC();
    };
    for (const auto& typed : FindTyped(id)) {
        if (counts(typed) && typed->GetPosition().GetNumOfDimensions() >= 2) {
            return typed;
        }
    }
    if (const auto station = findNewest({PointT::PU_Station}, 2); !station.IsNull()) {
        return station;
    }
    for (const auto& measurement : FindMeasurements(id)) {
        if (counts(measurement) && measurement->GetPosition().GetNumOfDimensions() >= 2) {
            return FindCountingRecord(measurement);
        }
    }
    for (const auto purpose : {PointT::PU_Peg, PointT::PU_Office, PointT::PU_Series}) {
        if (const auto place = findNewest({purpose}, 2); !place.IsNull()) {
            return place;
        }
    }
    constexpr int heightAlone = 0;
    return findNewest(
        {PointT::PU_Known, PointT::PU_Station, PointT::PU_Point, PointT::PU_Peg, PointT::PU_Office, PointT::PU_Series},
        heightAlone);
}

SDI::PositionC GetPlace(const ODM::DbTechnicalPointRefC& record)
{
    SDI::PositionC place = record->GetPosition();
    if (record->GetPurpose() != PointT::PU_Known) {
        for (const auto& typed : FindTyped(record->GetAbstractPoint())) {
            const SDI::PositionC known = typed->GetPosition();
            if (known.GetNumOfDimensions() < 2 && !GMP::IsNAN(known.GetHeight())) {
                place = InGrid(place);
                place.SetHeight(known.GetHeight());
            }
        }
    }
    return place;
}

std::vector<ODM::DbTechnicalPointRefC> FindTyped(const ODM::DbAbstractPointRefC& id)
{
    std::vector<ODM::DbTechnicalPointRefC> found;
    // By class first: there may be a hundred thousand rounds.
    const ODM::DbTechPointClassFilterC classes(SDI::PositionC::CCF_Control | SDI::PositionC::CCF_Estimated);
    const ODM::DbTechPointPurposeFilterC known({PointT::PU_Known});
    ODM::DbTechnicalPointFilterListC control;
    control.Add(&classes);
    control.Add(&known);
    for (auto point = id->GetTechnicalPoints().Query(&control); !point.IsAtEnd(); point.Next()) {
        // That with which a levelling line began may be an assumed one.
        const bool isOfLine =
            ODM::IsLevelled(point.Get()->GetStatus()) && point.Get()->GetPosition().GetNumOfDimensions() < 2;
        if ((point.Get()->GetStatus() & ODM::DbTechnicalPointC::TS_LogDeleted) == 0 && !isOfLine) {
            found.push_back(point.Get());
        }
    }
    return found;
}

std::optional<FormerPlaceT> FindFormerPlace(const ODM::DbAbstractPointRefC& id, const SDI::PositionC& position,
                                            const std::vector<ODM::DbTechnicalPointRefC>& leftOut)
{
    auto former = position.GetNumOfDimensions() < 2 ? ODM::DbTechnicalPointRefC() : FindPlace(id, leftOut);
    if (former.IsNull()) {
        return std::nullopt;
    }
    // Who has agreed once isn't asked again until other coordinates are typed.
    if (const auto last = FindLastMeasurement(id); !last.IsNull() && former->GetTimeStamp() <= last->GetTimeStamp()) {
        former = FindCountingRecord(last);
    }
    const SDI::PositionC place = InGrid(position);
    const auto places = GetPlaces({former}, place.GetCRS());
    if (places.empty()) {
        return std::nullopt;
    }
    // Pegs and what the office has measured have no mean that would tell.
    const ODM::DbTechPointPurposeFilterC alone({PointT::PU_Peg, PointT::PU_Office});
    for (auto point = id->GetTechnicalPoints().Query(&alone); !point.IsAtEnd(); point.Next()) {
        const bool isAgreed = (point.Get()->GetStatus() & ODM::DbTechnicalPointC::TS_LogDeleted) == 0 &&
                              (point.Get() == former || former->GetTimeStamp() <= point.Get()->GetTimeStamp());
        const auto own = isAgreed ? GetPlaces({point.Get()}, place.GetCRS()) : std::vector<SDI::PositionC>();
        if (!own.empty() && GetSeparation(own.front(), place) <= FAR_FROM_MEAN) {
            return FormerPlaceT{GetSeparation(own.front(), place), false};
        }
    }
    const auto purpose = former->GetPurpose();
    return FormerPlaceT{GetSeparation(places.front(), place),
                        purpose != PointT::PU_Point && purpose != PointT::PU_Mean};
}

PointMeanT StorePointMean(const ODM::DbTechnicalPointRefC& measured)
{
    const ODM::DbAbstractPointRefC id = measured->GetAbstractPoint();
    if (!IsMeasurement(measured)) {
        return {};
    }
    const auto measurements = FindMeasurements(id);
    SDI::PositionC position = InGrid(measured->GetPosition());
    const auto places = GetPlaces(measurements, position.GetCRS());
    PointMeanT mean;
    mean.m_iMeasurements = static_cast<int>(measurements.size());
    if (mean.m_iMeasurements < 2 || places.empty()) {
        if (const auto old = FindPointMean(id); !old.IsNull()) {
            RenewPointMean(old);  // in jobs from before it may have had other records in it
        }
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
        const auto purpose = point->GetPurpose();
        if (purpose != PointT::PU_Known && purpose != PointT::PU_Mean) {
            MoveNotes(point, measured);
            point->SetStatus(ODM::DbTechnicalPointC::TS_LogDeleted, 0);
        }
    }
    if (const auto mean = FindPointMean(measured->GetAbstractPoint()); !former.empty() && !mean.IsNull()) {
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
    SDI::PositionC position = InGrid(mean->GetPosition());
    if (const auto places = GetPlaces(measurements, position.GetCRS()); !places.empty()) {
        SetToMean(position, places);
        mean->SetPosition(position);
        mean->SetTimeStamp(GMAT::Now());
    }
}

void RenewReceiverMeans(ODM::DbDatabaseC* job)
{
    const ODM::DbTechPointClassFilterC means(SDI::PositionC::CCF_Averaged);
    for (auto mean = ODM::DbTechnicalPointExtentC(job).Query(&means); !mean.IsAtEnd(); mean.Next()) {
        const auto measurements = FindMeasurements(mean.Get()->GetAbstractPoint());
        if (std::ranges::all_of(measurements, [](const ODM::DbTechnicalPointRefC& point) {
                return point->GetPosition().GetCRS().GetDatumKind() == SDI::CrsC::GD_WGS84;
            })) {
            RenewPointMean(mean.Get());
        }
    }
}

std::vector<ODM::DbTechnicalPointRefC> FindRecordsOfRow(const ODM::DbTechnicalPointRefC& record)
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

bool DeleteRow(const ODM::DbTechnicalPointRefC& record)
{
    return ODM::StoreWhole(record.GetDatabase(), [&] {
        const auto mean = FindPointMean(record->GetAbstractPoint());
        for (const auto& each : FindRecordsOfRow(record)) {
            each->Delete();
        }
        if (!mean.IsNull() && mean->IsInDB()) {
            RenewPointMean(mean);
        }
    });
}

void SetPointId(const ODM::DbTechnicalPointRefC& record, const StringC& pointId)
{
    const ODM::DbAbstractPointRefC before = record->GetAbstractPoint();
    const auto records = FindRecordsOfRow(record);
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
    auto last = FindLastMeasurement(mean->GetAbstractPoint());
    if (last.IsNull()) {  // they were checks of a peg
        const ODM::DbTechPointPurposeFilterC points({PointT::PU_Point});
        for (auto point = mean->GetAbstractPoint()->GetTechnicalPoints().Query(&points); !point.IsAtEnd();
             point.Next()) {
            if ((point.Get()->GetStatus() & ODM::DbTechnicalPointC::TS_LogDeleted) == 0) {
                last = point.Get();
            }
        }
    }
    if (!last.IsNull()) {
        MoveNotes(mean, last);
        MoveResults(mean, last);
    }
}

}  // namespace ABL
