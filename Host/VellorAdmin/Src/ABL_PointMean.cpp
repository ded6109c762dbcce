#include "ABL_PointMean.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_GridConverter.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "GMAT_DateTime.h"
#include "GMP_Undefined.h"
#include "GUI_Format.h"
#include "ODM_DbApplication.h"
#include "ODM_DbCodeInstance.h"
#include "ODM_DbError.h"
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
#include <map>
#include <vector>

namespace ABL {
namespace {

using PointT = ODM::DbTechnicalPointC;
using UserT = ODM::DbApplicationC;

constexpr int ANNOTATIONS = 4;

SDI::PositionC InGrid(SDI::PositionC position)
{
    GridConverterC().ToLocalGrid(position);
    return position;
}

bool IsHidden(const ODM::DbTechnicalPointRefC& point)
{
    return (point->GetStatus() & PointT::TS_LogDeleted) != 0;
}

using RecordsT = std::vector<ODM::DbTechnicalPointRefC>;

/// In the order of storing. Without purposes all.
/// @param without status bits that they don't have
RecordsT ReadRecords(const ODM::DbAbstractPointRefC& id, std::vector<PointT::PurposeT> purposes, unsigned without = 0)
{
    const bool isAny = purposes.empty();
    const ODM::DbTechPointPurposeFilterC wanted(std::move(purposes));
    const ODM::DbTechPointStatusFilterC visible(0, without);
    ODM::DbTechnicalPointFilterListC filters;
    filters.Add(&visible);
    filters.Add(isAny ? nullptr : &wanted);
    RecordsT records;
    if (!id.IsNull()) {
        for (auto point = id->GetTechnicalPoints().Query(&filters); !point.IsAtEnd(); point.Next()) {
            records.push_back(point.Get());
        }
    }
    return records;
}

/// Those that aren't hidden, the newest first.
RecordsT FindRecords(const ODM::DbAbstractPointRefC& id, std::vector<PointT::PurposeT> purposes)
{
    RecordsT records = ReadRecords(id, std::move(purposes), PointT::TS_LogDeleted);
    std::ranges::reverse(records);
    return records;
}

/// What the point's mean is made of, the newest first. Whoever measures beside a peg that was set anew later, or that
/// was staked for a measured point, wants to know how the peg stands, not where the point is.
/// @param records of the point id, with its measurements and pegs, in the order of storing
RecordsT ChooseMeasurements(const RecordsT& records)
{
    struct PegT {
        SDI::PositionC m_place;
        bool m_bOnlyChecked;
    };
    std::vector<PegT> pegs;
    const auto isCheck = [&pegs](const SDI::PositionC& place) {
        constexpr double besideIt = 1.0;
        const auto peg = std::find_if(pegs.rbegin(), pegs.rend(), [&place](const PegT& each) {
            return GetSeparation(each.m_place, place) <= besideIt;
        });
        return peg != pegs.rend() && peg->m_bOnlyChecked;
    };
    const bool isStaked = std::ranges::any_of(
        records, [](const auto& record) { return record->GetPurpose() == PointT::PU_Peg && !IsHidden(record); });
    RecordsT found;
    for (const auto& record : records) {
        const auto purpose = record->GetPurpose();
        if (purpose == PointT::PU_Peg) {
            const bool isReplaced = isStaked && IsHidden(record);
            pegs.push_back({InGrid(record->GetPosition()), isReplaced || !found.empty()});
        } else if (purpose == PointT::PU_Point && !IsHidden(record) &&
                   (pegs.empty() || !isCheck(InGrid(record->GetPosition())))) {
            found.push_back(record);
        }
    }
    std::ranges::reverse(found);
    return found;
}

RecordsT FindMeasurements(const ODM::DbAbstractPointRefC& id)
{
    return ChooseMeasurements(ReadRecords(id, {PointT::PU_Point, PointT::PU_Peg}));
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

/// Of at least two measurements.
void Average(const ODM::DbTechnicalPointRefC& mean, const RecordsT& measurements)
{
    SDI::PositionC position = InGrid(mean->GetPosition());
    if (const auto places = GetPlaces(measurements, position.GetCRS()); !places.empty()) {
        SetToMean(position, places);
        mean->SetPosition(position);
        mean->SetTimeStamp(GMAT::Now());
    }
}

/// The mean of the measurements that are left, or none.
void Renew(const ODM::DbTechnicalPointRefC& mean)
{
    const auto measurements = FindMeasurements(mean->GetAbstractPoint());
    if (measurements.size() < 2) {
        GiveBackNotes(mean);
        mean->Delete();
        return;
    }
    Average(mean, measurements);
}

/// The results of all that was stored at the place of another point without being measured itself, such as more signs
/// on a pole.
std::vector<ODM::DbPointResultRefC> FindOrigins(ODM::DbDatabaseC* job)
{
    std::vector<ODM::DbPointResultRefC> origins;
    for (const char* name : {UserT::OPT_HIDDEN_POINT, UserT::GPS_HIDDEN_POINT}) {
        if (const auto application = ODM::DbApplicationC::Find(job, name); !application.IsNull()) {
            for (auto origin = application->GetPointResults().Query(); !origin.IsAtEnd(); origin.Next()) {
                origins.push_back(origin.Get());
            }
        }
    }
    // A piece stands where its joint does, and that one at a weld: what is below was stored first.
    std::ranges::sort(origins, {}, &ODM::DbPointResultRefC::GetUniqueId);
    return origins;
}

ODM::DbTechnicalPointRefC GetBase(const ODM::DbPointResultRefC& origin)
{
    ODM::DbVariantC value;
    origin->GetGenericResult()->GetField(UserT::HIDDEN_POINT_BASE, value);
    return value.IsNull() ? ODM::DbTechnicalPointRefC() : value.GetPointVal();
}

/// They go where the point is by now.
/// @param places the records that count, by point id
void MoveItemsAt(ODM::DbDatabaseC* job, std::map<unsigned, ODM::DbTechnicalPointRefC> places)
{
    for (const auto& origin : FindOrigins(job)) {
        const auto base = GetBase(origin);
        const auto place = base.IsNull() ? places.end() : places.find(base->GetAbstractPoint().GetUniqueId());
        const auto item = place == places.end() ? ODM::DbTechnicalPointRefC() : origin->GetTechnicalPoint();
        if (item.IsNull() || item->GetAbstractPoint() == base->GetAbstractPoint()) {
            continue;  // who has given it the point's own id has made it one of its measurements
        }
        const SDI::PositionC former = item->GetPosition();
        if (former.GetCoordinateSubClass() == SDI::PositionC::CSC_CoordGeom) {
            continue;  // its own place was typed
        }
        origin->GetGenericResult()->SetField(UserT::HIDDEN_POINT_BASE, place->second);
        const auto known = FindPlaceOfRow(place->second);  // never moved by what is measured there
        SDI::PositionC position = GetPlace(known->GetPurpose() == PointT::PU_Known ? known : place->second);
        if (position.GetNumOfDimensions() < 2) {
            continue;  // what is left was measured without a station
        }
        position.SetCoordinateClass(former.GetCoordinateClass());
        position.SetInstrumentGroup(former.GetInstrumentGroup());
        position.SetCoordinateSubClass(former.GetCoordinateSubClass());
        item->SetPosition(position);
        const auto id = item->GetAbstractPoint();
        if (const auto mean = FindPointMean(id); !mean.IsNull()) {  // the item was measured itself later
            if (const auto measurements = FindMeasurements(id); measurements.size() > 1) {
                Average(mean, measurements);
            }
        }
        places.emplace(id.GetUniqueId(), FindCountingRecord(item));
    }
}

void MoveItemsAt(const ODM::DbTechnicalPointRefC& point)
{
    MoveItemsAt(point.GetDatabase(), {{point->GetAbstractPoint().GetUniqueId(), point}});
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

std::vector<StringC> FindItemsAt(const ODM::DbAbstractPointRefC& id)
{
    std::vector<StringC> names;
    for (const auto& origin : FindOrigins(id.GetDatabase())) {
        const auto base = GetBase(origin);
        const auto item = origin->GetTechnicalPoint();
        if (!base.IsNull() && !item.IsNull() && base->GetAbstractPoint() == id && !(item->GetAbstractPoint() == id)) {
            names.push_back(item->GetName());
        }
    }
    return names;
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
    const auto mean = record->GetPurpose() == PointT::PU_Point ? FindPointMean(record->GetAbstractPoint())
                                                               : ODM::DbTechnicalPointRefC();
    return mean.IsNull() ? record : mean;
}

ODM::DbTechnicalPointRefC MoveToCountingRecord(const ODM::DbTechnicalPointRefC& record)
{
    const auto counting = FindCountingRecord(record);
    if (counting->GetPurpose() == PointT::PU_Mean) {
        for (const auto& measurement : FindMeasurements(record->GetAbstractPoint())) {
            MoveNotes(measurement, counting);
        }
    }
    return counting;
}

ODM::DbTechnicalPointRefC FindPlace(const ODM::DbAbstractPointRefC& id, const RecordsT& leftOut)
{
    enum DimensionsT { HeightAlone, Plan = 2 };
    const auto find = [&leftOut](const RecordsT& records, DimensionsT dimensions = Plan) {
        const auto found = std::ranges::find_if(records, [&](const ODM::DbTechnicalPointRefC& record) {
            return std::ranges::find(leftOut, record) == leftOut.end() &&
                   record->GetPosition().GetNumOfDimensions() >= dimensions;
        });
        return found != records.end() ? FindCountingRecord(*found) : ODM::DbTechnicalPointRefC();
    };
    if (const auto known = find(FindTyped(id)); !known.IsNull()) {
        return known;
    }
    if (const auto station = find(FindRecords(id, {PointT::PU_Station})); !station.IsNull()) {
        return station;
    }
    // Read once: there may be a hundred thousand rounds to look through.
    const RecordsT measured = ReadRecords(id, {PointT::PU_Point, PointT::PU_Peg, PointT::PU_Office});
    RecordsT byWeight = ChooseMeasurements(measured);
    std::ranges::copy(FindRecords(id, {PointT::PU_Mean}), std::back_inserter(byWeight));
    for (const auto purpose : {PointT::PU_Peg, PointT::PU_Office}) {
        std::copy_if(measured.rbegin(), measured.rend(), std::back_inserter(byWeight),
                     [purpose](const auto& record) { return record->GetPurpose() == purpose && !IsHidden(record); });
    }
    if (const auto place = find(byWeight); !place.IsNull()) {
        return place;
    }
    const RecordsT all = FindRecords(id, {});
    const auto ofRun = find(all);
    return ofRun.IsNull() ? find(all, HeightAlone) : ofRun;
}

ODM::DbTechnicalPointRefC FindPlaceOfRow(const ODM::DbTechnicalPointRefC& record)
{
    const auto id = record.IsNull() ? ODM::DbAbstractPointRefC() : record->GetAbstractPoint();
    const auto place = FindPlace(id);
    if (place.IsNull() || place == record) {
        return record;
    }
    const auto own = FindCountingRecord(record);
    const auto purpose = own->GetPurpose();
    if (purpose == PointT::PU_Series) {
        return place;
    }
    if (place == own || purpose == PointT::PU_Peg) {
        return own;
    }
    // Who types coordinates for what he has measured means this thing, however often it is measured again.
    const bool isPoint = purpose == PointT::PU_Point || purpose == PointT::PU_Mean;
    const RecordsT measurements = isPoint ? FindMeasurements(id) : RecordsT();
    const double since = (measurements.empty() ? own : measurements.back())->GetTimeStamp();
    const SDI::PositionC here = InGrid(own->GetPosition());
    const auto there = GetPlaces({place}, here.GetCRS());
    const bool isElsewhere =
        since > place->GetTimeStamp() && !there.empty() && GetSeparation(here, there.front()) > FAR_FROM_MEAN;
    return isElsewhere ? own : place;
}

ODM::DbTechnicalPointRefC FindChosen(const ODM::DbTechnicalPointRefC& record)
{
    constexpr double samePlace = 1.0;
    if (record.IsNull() || ODM::IsLevelled(record->GetStatus())) {
        return record;
    }
    const auto own = FindPlaceOfRow(record);
    if (own->GetPurpose() != PointT::PU_Peg) {
        return own;
    }
    const auto point = FindPlace(own->GetAbstractPoint());
    const SDI::PositionC peg = InGrid(own->GetPosition()), place = InGrid(point->GetPosition());
    const bool isThere =
        std::hypot(peg.GetEasting() - place.GetEasting(), peg.GetNorthing() - place.GetNorthing()) <= samePlace;
    return isThere ? point : own;  // another design may have the same ids
}

std::vector<PointT::PurposeT> GetDesignPurposes()
{
    return {PointT::PU_Known, PointT::PU_Point, PointT::PU_Mean};
}

std::vector<PointT::PurposeT> GetGivenPurposes(const ODM::DbDatabaseC* job)
{
    return job == GetMeasurementJob() ? std::vector{PointT::PU_Known} : GetDesignPurposes();
}

bool IsGiven(const ODM::DbTechnicalPointRefC& record)
{
    const ODM::DbApplicationRefC user = record->GetApplication();
    const bool isColumn = !user.IsNull() && user->GetApplType() == UserT::AT_Girderon;
    return std::ranges::count(GetGivenPurposes(record.GetDatabase()), record->GetPurpose()) > 0 &&
           !(isColumn && record.GetDatabase() == GetMeasurementJob());
}

SDI::PositionC GetPlace(const ODM::DbTechnicalPointRefC& record)
{
    constexpr int plan = 2;
    SDI::PositionC place = record->GetPosition();
    const auto takeHeight = [&place](const ODM::DbTechnicalPointRefC& other) {
        const SDI::PositionC known = other->GetPosition();
        const bool isHeight = known.GetNumOfDimensions() < plan && !GMP::IsNAN(known.GetHeight());
        if (isHeight) {
            place = InGrid(place);
            place.SetHeight(known.GetHeight());
        }
        return isHeight;
    };
    const ODM::DbAbstractPointRefC id = record->GetAbstractPoint();
    if (record->GetPurpose() != PointT::PU_Known) {
        std::ranges::for_each(FindTyped(id), takeHeight);
    }
    if (place.GetNumOfDimensions() == plan) {
        std::ranges::any_of(FindRecords(id, {PointT::PU_Series}), takeHeight);
    }
    return place;
}

std::vector<ODM::DbTechnicalPointRefC> FindTyped(const ODM::DbAbstractPointRefC& id)
{
    RecordsT typed = ReadRecords(id, {PointT::PU_Known}, PointT::TS_LogDeleted);
    // The height with which a levelling line began may be an assumed one: it counts for the line alone.
    std::erase_if(typed, [](const ODM::DbTechnicalPointRefC& point) {
        return ODM::IsLevelled(point->GetStatus()) && point->GetPosition().GetNumOfDimensions() < 2;
    });
    return typed;
}

namespace {

struct FormerPlaceT {
    double m_dDistance;  ///< in plan or height, whichever is more
    bool m_bTyped;       ///< or set out, or of a run: no mean is taken with it
};

/// How far this position lies from where the id is: from its place, or from what was measured there since, to which
/// somebody has agreed. Nothing for a new id.
std::optional<FormerPlaceT> FindFormerPlace(const ODM::DbAbstractPointRefC& id, const SDI::PositionC& position,
                                            const RecordsT& leftOut)
{
    auto former = position.GetNumOfDimensions() < 2 ? ODM::DbTechnicalPointRefC() : FindPlace(id, leftOut);
    if (former.IsNull()) {
        return std::nullopt;
    }
    // Who has agreed to a second place isn't asked again until other coordinates are typed.
    const auto isAgreed = [&leftOut, since = former->GetTimeStamp()](const ODM::DbTechnicalPointRefC& point) {
        return since <= point->GetTimeStamp() && std::ranges::find(leftOut, point) == leftOut.end();
    };
    if (const auto last = FindLastMeasurement(id); !last.IsNull() && isAgreed(last)) {
        former = FindCountingRecord(last);
    }
    const SDI::PositionC place = InGrid(position);
    const auto getDistance = [&place](const ODM::DbTechnicalPointRefC& point) -> std::optional<double> {
        const auto places = GetPlaces({point}, place.GetCRS());
        return places.empty() ? std::nullopt : std::optional(GetSeparation(places.front(), place));
    };
    const auto distance = getDistance(former);
    if (!distance) {
        return std::nullopt;
    }
    for (const auto& alone : FindRecords(id, {PointT::PU_Peg, PointT::PU_Office})) {  // they have no mean
        if (const auto own = isAgreed(alone) ? getDistance(alone) : std::nullopt; own && *own <= FAR_FROM_MEAN) {
            return FormerPlaceT{*own, false};
        }
    }
    const auto purpose = former->GetPurpose();
    return FormerPlaceT{*distance, purpose != PointT::PU_Point && purpose != PointT::PU_Mean};
}

bool IsFar(const std::optional<FormerPlaceT>& former)
{
    return former && former->m_dDistance > FAR_FROM_MEAN;
}

QuestionT MakeQuestion(int number, const StringC& pointId, double distance)
{
    return {number, GUI::FormatText(0, number, pointId, GUI::FormatValue(distance), GUI::FormatValue(FAR_FROM_MEAN))};
}

}  // namespace

std::optional<QuestionT> FindPlaceQuestion(const StringC& pointId, const SDI::PositionC& position,
                                           PointT::PurposeT purpose, const RecordsT& replaced,
                                           const ODM::DbTechnicalPointRefC& better)
{
    try {
        if (!better.IsNull()) {
            return MakeQuestion(HT_ConfirmReplace, pointId,
                                GetSeparation(InGrid(better->GetPosition()), InGrid(position)));
        }
        const auto id = ODM::DbAbstractPointC::Find(GetMeasurementJob(), pointId);
        const auto former = FindFormerPlace(id, position, replaced);
        // What else has the id of a peg was asked about when its old one was stored, as far from there.
        const auto isAgreed = [&](const ODM::DbTechnicalPointRefC& old) {
            return old->GetPurpose() == PointT::PU_Peg && IsFar(FindFormerPlace(id, old->GetPosition(), replaced));
        };
        if (!IsFar(former) || (purpose == PointT::PU_Peg && std::ranges::any_of(replaced, isAgreed))) {
            return std::nullopt;
        }
        int question = HT_ConfirmSecondPlace;
        if (purpose == PointT::PU_Office) {
            question = FindPlace(id)->GetPurpose() == PointT::PU_Office ? HT_ConfirmReplace : question;
        } else if (!former->m_bTyped) {
            question = purpose == PointT::PU_Peg ? HT_ConfirmPeg : HT_ConfirmMean;
        }
        return MakeQuestion(question, pointId, former->m_dDistance);
    } catch (const ODM::DbErrorC& error) {
        API::Log(nullptr, 6, "Looking for point %s: %s", pointId, error.what());  // the store itself will tell
        return std::nullopt;
    }
}

PointMeanT StorePointMean(const ODM::DbTechnicalPointRefC& measured)
{
    const ODM::DbAbstractPointRefC id = measured->GetAbstractPoint();
    const auto measurements = FindMeasurements(id);
    PointMeanT mean;
    if (std::ranges::find(measurements, measured) == measurements.end()) {
        return mean;
    }
    mean.m_iMeasurements = static_cast<int>(measurements.size());
    mean.m_record = FindPointMean(id);
    SDI::PositionC position = InGrid(measured->GetPosition());
    const auto places = GetPlaces(measurements, position.GetCRS());
    if (mean.m_iMeasurements < 2 || places.empty()) {
        if (const auto old = std::exchange(mean.m_record, {}); !old.IsNull()) {
            RenewPointMean(id);  // in jobs from before it may have had other records in it
        }
        return mean;
    }
    SetToMean(position, places);
    mean.m_iInMean = static_cast<int>(places.size());
    for (const SDI::PositionC& place : places) {
        mean.m_dFarthest = std::max(mean.m_dFarthest, GetSeparation(position, place));
    }
    if (mean.m_record.IsNull()) {
        mean.m_record = ODM::DbTechnicalPointC::Create(measured.GetDatabase(), id, position);
        for (const auto& measurement : measurements) {
            mean.m_record->SetFlags(measurement->GetFlags());  // staked once, it isn't the next one to stake
        }
    } else {
        mean.m_record->SetPosition(position);
        mean.m_record->SetTimeStamp(GMAT::Now());
    }
    MoveNotes(measured, mean.m_record, true);
    MoveToCountingRecord(measured);
    MoveItemsAt(mean.m_record);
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
    if (!former.empty()) {
        RenewPointMean(measured->GetAbstractPoint());
    }
}

void RenewPointMean(const ODM::DbAbstractPointRefC& id)
{
    if (const auto mean = FindPointMean(id); !mean.IsNull()) {
        Renew(mean);
    }
    if (const auto last = FindLastMeasurement(id); !last.IsNull()) {
        MoveItemsAt(FindCountingRecord(last));
    }
}

void RenewReceiverMeans(ODM::DbDatabaseC* job)
{
    std::map<unsigned, ODM::DbTechnicalPointRefC> renewed;
    const ODM::DbTechPointClassFilterC means(SDI::PositionC::CCF_Averaged);
    for (auto mean = ODM::DbTechnicalPointExtentC(job).Query(&means); !mean.IsAtEnd(); mean.Next()) {
        const auto id = mean.Get()->GetAbstractPoint();
        if (std::ranges::all_of(FindMeasurements(id), [](const ODM::DbTechnicalPointRefC& point) {
                return point->GetPosition().GetCRS().GetDatumKind() == SDI::CrsC::GD_WGS84;
            })) {
            Renew(mean.Get());
            if (mean.Get()->IsInDB()) {
                renewed.emplace(id.GetUniqueId(), mean.Get());
            }
        }
    }
    MoveItemsAt(job, std::move(renewed));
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
        const auto id = record->GetAbstractPoint();
        for (const auto& each : FindRecordsOfRow(record)) {
            each->Delete();
        }
        RenewPointMean(id);
    });
}

void SetPointId(const ODM::DbTechnicalPointRefC& record, const StringC& pointId)
{
    const ODM::DbAbstractPointRefC before = record->GetAbstractPoint();
    const auto records = FindRecordsOfRow(record);
    auto id = ODM::DbAbstractPointC::Find(record.GetDatabase(), pointId);
    if (id.IsNull() && static_cast<int>(records.size()) == before->GetTechnicalPoints().Count()) {
        before->SetPointId(pointId);
        return;
    }
    if (id.IsNull()) {
        id = ODM::DbAbstractPointC::Create(record.GetDatabase(), pointId);
    }
    // Codes of what is hidden aren't those of the next point with this id.
    const auto forgetCodes = [](const ODM::DbAbstractPointRefC& unused) {
        for (auto code = unused->GetCodeInstances().Query(); !code.IsAtEnd(); code.Next()) {
            code.Get()->Delete();
        }
    };
    forgetCodes(id);
    if (const auto code = record->GetCodeInstances().Query(); !code.IsAtEnd()) {
        code.Get()->CopyTo(id);
    }
    for (const auto& each : records) {
        each->SetAbstractPoint(id);
    }
    if (FindPlace(before).IsNull()) {
        forgetCodes(before);
    }
    RenewPointMean(before);
}

void GiveBackNotes(const ODM::DbTechnicalPointRefC& mean)
{
    auto heirs = FindMeasurements(mean->GetAbstractPoint());
    if (heirs.empty()) {  // they were checks of a peg
        heirs = FindRecords(mean->GetAbstractPoint(), {PointT::PU_Point});
    }
    if (heirs.empty()) {  // in jobs from before: of pegs or rounds
        heirs = FindRecords(mean->GetAbstractPoint(), {});
        std::erase(heirs, mean);
    }
    if (!heirs.empty()) {
        MoveNotes(mean, heirs.front());
        MoveResults(mean, heirs.front());
        MoveItemsAt(heirs.front());
    }
}

}  // namespace ABL
