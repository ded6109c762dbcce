/*
 * Keeps one averaged record per measured point in step with its measurements, and moves along
 * whatever was stored relative to that point. A new measurement enters through StorePointMean;
 * where the set of measurements changes otherwise, RenewPointMean recomputes the mean or deletes
 * it once fewer than two are left. MoveItemsAt then passes the coordinates on to dependent points
 * and to what stands on those in turn. The only shared state is the job itself, so order matters:
 * notes, results and dependents are handed over before a record is deleted, and means are renewed
 * after it.
 */
#include "ABL_PointMean.h"

#include "ABL_PegTarget.h"
#include "ABL_PointPlace.h"
#include "ABL_PointRecords.h"
#include "GMAT_DateTime.h"
#include "GMP_Undefined.h"
#include "ODM_DbApplication.h"
#include "ODM_DbCodeInstance.h"
#include "ODM_DbPointResult.h"
#include "ODM_DbTechPointClassFilter.h"
#include "ODM_DbTechnicalPointGenResultAccessor.h"
#include "ODM_LevelledStation.h"
#include "ODM_StoreWhole.h"
#include "SDI_Position.h"

#include <algorithm>
#include <map>

namespace ABL {
namespace {

using PointT = ODM::DbTechnicalPointC;
using UserT = ODM::DbApplicationC;

constexpr int ANNOTATIONS = 4;

/// Gives a position the mean coordinates of these, at least one.
void SetToMean(SDI::PositionC& position, const std::vector<SDI::PositionC>& places)
{
    // An empty list would not fail here but give the coordinates 0, 0, so the callers test for it.
    const auto count = static_cast<double>(places.size());
    // One place with a height above the sea decides which heights count. With 100.0 and 100.2 of
    // that kind and an ellipsoidal 147.0 the mean height is 100.1, from two, while northing and
    // easting are averaged over all three.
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
    // Without a usable height the mean has a plan position only; a 0 would pass for a real height.
    position.SetCoordinates({north, east, heights > 0 ? height / heights : GMP::UNDEFINED});
    // FindPointMean looks for this class. A mean stored without it would not be found, and the
    // next measurement would create a second one.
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
        // With "gate" to be moved onto "fence", a newer source leaves "gate" in the target and
        // "fence" in the source; otherwise both stay. An empty target takes the text and the
        // source gets the empty one. An empty source text never replaces anything.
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
        // Collected first, so that no query is running over the results while SetTechnicalPoint
        // takes them away.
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
    // Starts from the mean's own position, so that the mean stays in its grid. If no measurement
    // has a place there, coordinates and time remain as they were.
    SDI::PositionC position = InGrid(mean->GetPosition());
    if (const auto places = GetPlaces(measurements, position.GetCRS()); !places.empty()) {
        SetToMean(position, places);
        mean->SetPosition(position);
        mean->SetTimeStamp(GMAT::Now());
    }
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
    // The base is a record, not an id. Callers ask it for the id it has now, so dependents still
    // find it after SetPointId has moved it to another one.
    ODM::DbVariantC value;
    origin->GetGenericResult()->GetField(UserT::HIDDEN_POINT_BASE, value);
    return value.IsNull() ? ODM::DbTechnicalPointRefC() : value.GetPointVal();
}

/// They go where the point is by now.
/// @param places the records that count, by point id
void MoveItemsAt(ODM::DbDatabaseC* job, std::map<unsigned, ODM::DbTechnicalPointRefC> places)
{
    // One pass is enough because FindOrigins sorts by age and the map grows on the way. With a
    // joint at a weld and a piece at the joint, the map begins with the weld; the joint is moved
    // and added, and then the piece finds it.
    for (const auto& origin : FindOrigins(job)) {
        const auto base = GetBase(origin);
        const auto place = base.IsNull() ? places.end() : places.find(base->GetAbstractPoint().GetUniqueId());
        const auto item = place == places.end() ? ODM::DbTechnicalPointRefC() : origin->GetTechnicalPoint();
        // Who has given it the point's own id has made it one of its measurements.
        if (item.IsNull() || item->GetAbstractPoint() == base->GetAbstractPoint() || IsTypedOver(item)) {
            continue;
        }
        // Set even if the coordinates can't follow below, so that the item refers to the record
        // that counts and not to one about to be deleted.
        origin->GetGenericResult()->SetField(UserT::HIDDEN_POINT_BASE, place->second);
        const auto known = FindPlaceOfRow(place->second);  // never moved by what is measured there
        // Typed coordinates win where they are the place of the row. The measured record is passed
        // as well, so that GetPlace can take a height from it if they have none.
        SDI::PositionC position =
            GetPlace(known->GetPurpose() == PointT::PU_Known ? known : place->second, place->second);
        if (position.GetNumOfDimensions() < 2) {
            continue;  // what is left was measured without a station
        }
        // Only the location comes from the base. Class and subclass tell how the item itself came
        // about, and IsTypedOver depends on both in the next pass.
        const SDI::PositionC former = item->GetPosition();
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
        // What stands on this item needs its mean, if it has one. An id that is in the map already
        // keeps its record, since emplace doesn't replace.
        places.emplace(id.GetUniqueId(), FindMeanOrSelf(item));
    }
}

void MoveItemsAt(const ODM::DbTechnicalPointRefC& point)
{
    MoveItemsAt(point.GetDatabase(), {{point->GetAbstractPoint().GetUniqueId(), point}});
}

/// Before these records of one point are deleted: what stands there would no longer know where.
void HandOverItems(const RecordsT& deleted)
{
    const auto isDeleted = [&deleted](const ODM::DbTechnicalPointRefC& record) {
        return std::ranges::find(deleted, record) != deleted.end();
    };
    // The list needs at least one record, all of one id and still in the job.
    auto left = FindMeasurements(deleted.front()->GetAbstractPoint());
    std::erase_if(left, isDeleted);
    // The mean still includes the deleted ones here. RenewPointMean moves the items again once it
    // has been recomputed.
    if (!left.empty()) {
        MoveItemsAt(FindMeanOrSelf(left.front()));
    } else if (const auto place = FindPlaceOfRow(deleted.front());
               place->GetPurpose() == PointT::PU_Known && !isDeleted(place)) {
        // Nothing measured is left, but typed coordinates are. Without those the items stay where
        // they are and keep their base.
        MoveItemsAt(place);
    }
}

/// Before it is deleted.
void GiveBackNotes(const ODM::DbTechnicalPointRefC& mean)
{
    auto heirs = FindMeasurements(mean->GetAbstractPoint());
    if (heirs.empty()) {  // they were checks of a peg
        heirs = FindRecords(mean->GetAbstractPoint(), {PointT::PU_Point});
    }
    if (heirs.empty()) {  // in jobs from before: of pegs or rounds
        heirs = FindRecords(mean->GetAbstractPoint(), {});
        // Asking for no particular purpose brings the mean as well, and it can't be its own heir.
        std::erase(heirs, mean);
    }
    if (!heirs.empty()) {
        MoveNotes(mean, heirs.front());
        MoveResults(mean, heirs.front());
        MoveItemsAt(heirs.front());
    }
}

/// The mean of the measurements that are left, or none.
void Renew(const ODM::DbTechnicalPointRefC& mean)
{
    const auto measurements = FindMeasurements(mean->GetAbstractPoint());
    // The mean of a single measurement would only repeat it. Whoever holds the record must ask
    // IsInDB afterwards, as RenewReceiverMeans does.
    if (measurements.size() < 2) {
        GiveBackNotes(mean);
        mean->Delete();
        return;
    }
    Average(mean, measurements);
}

}  // namespace

// Finds what stands at this point directly or on another item there, changing nothing. Each id
// found joins the list that later origins are compared with, which works because the older ones
// come first. An id is taken once, and what was typed over is left out along with whatever hangs
// on it alone.
RecordsT FindItemsAt(const ODM::DbAbstractPointRefC& id)
{
    RecordsT items;
    std::vector ids = {id};
    const auto isThere = [&ids](const ODM::DbTechnicalPointRefC& point) {
        return std::ranges::find(ids, point->GetAbstractPoint()) != ids.end();
    };
    for (const auto& origin : FindOrigins(id.GetDatabase())) {
        const auto base = GetBase(origin);
        const auto item = origin->GetTechnicalPoint();
        if (!base.IsNull() && !item.IsNull() && isThere(base) && !isThere(item) && !IsTypedOver(item)) {
            ids.push_back(item->GetAbstractPoint());
            items.push_back(item);
        }
    }
    return items;
}

// Fills the empty notes of the mean from its measurements; per note the first one with a text
// wins. Returns the record that carries the notes, which is the given one if there is no mean.
ODM::DbTechnicalPointRefC MoveNotesToMean(const ODM::DbTechnicalPointRefC& record)
{
    const auto target = FindMeanOrSelf(record);
    if (target->GetPurpose() == PointT::PU_Mean) {
        for (const auto& measurement : FindMeasurements(record->GetAbstractPoint())) {
            MoveNotes(measurement, target);
        }
    }
    return target;
}

// The measurement must be stored already and be one of those that count, otherwise the result
// stays as constructed. With fewer than two measurements, or no place for them in the grid, the
// result has their number but no record.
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
        // The record is taken out of the result first, as RenewPointMean may delete it.
        if (const auto old = std::exchange(mean.m_record, {}); !old.IsNull()) {
            RenewPointMean(id);  // in jobs from before it may have had other records in it
        }
        return mean;
    }
    SetToMean(position, places);
    mean.m_iInMean = static_cast<int>(places.size());
    for (const SDI::PositionC& place : places) {
        // Measured against the mean, not between the measurements: northings of 10.00 and 10.04
        // give 10.02, and so 0.02 for either.
        mean.m_dFarthest = std::max(mean.m_dFarthest, GetSeparation(position, place));
    }
    if (mean.m_record.IsNull()) {
        mean.m_record = ODM::DbTechnicalPointC::Create(measured.GetDatabase(), id, position);
        for (const auto& measurement : measurements) {
            mean.m_record->SetFlags(measurement->GetFlags());  // staked once, it isn't the next one to stake
        }
    } else {
        // The same record is kept, and with it the results and the references to it.
        mean.m_record->SetPosition(position);
        mean.m_record->SetTimeStamp(GMAT::Now());
    }
    // The latest texts replace those of the mean, which go to the new measurement in exchange. The
    // next call then only fills notes that are still empty. Items come last because they copy the
    // position stored above.
    MoveNotes(measured, mean.m_record, true);
    MoveNotesToMean(measured);
    MoveItemsAt(mean.m_record);
    return mean;
}

// The replaced records are only marked as deleted. Typed coordinates stay, and the mean is
// recomputed below from what still counts.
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

// To be called once a change is stored, since the measurements are read again. The mean comes
// first: Renew may delete it, and the items must then go to the last measurement instead.
void RenewPointMean(const ODM::DbAbstractPointRefC& id)
{
    if (const auto mean = FindPointMean(id); !mean.IsNull()) {
        Renew(mean);
    }
    if (const auto last = FindLastMeasurement(id); !last.IsNull()) {
        MoveItemsAt(FindMeanOrSelf(last));
    } else if (const auto typed = FindTyped(id); !typed.empty()) {
        MoveItemsAt(typed.front());
    }
}

void RenewReceiverMeans(ODM::DbDatabaseC* job)
{
    std::map<unsigned, ODM::DbTechnicalPointRefC> renewed;
    const ODM::DbTechPointClassFilterC means(SDI::PositionC::CCF_Averaged);
    for (auto mean = ODM::DbTechnicalPointExtentC(job).Query(&means); !mean.IsAtEnd(); mean.Next()) {
        // Read before Renew, which may delete the record.
        const auto id = mean.Get()->GetAbstractPoint();
        // This also holds for a mean without any measurements, which Renew then deletes. One
        // measurement of another datum is enough to leave a mean alone.
        if (std::ranges::all_of(FindMeasurements(id), [](const ODM::DbTechnicalPointRefC& point) {
                return point->GetPosition().GetCRS().GetDatumKind() == SDI::CrsC::GD_WGS84;
            })) {
            Renew(mean.Get());
            if (mean.Get()->IsInDB()) {
                renewed.emplace(id.GetUniqueId(), mean.Get());
            }
        }
    }
    // Moved in one go after the last mean, so that chains across several points are followed with
    // final coordinates.
    MoveItemsAt(job, std::move(renewed));
}

// A row may stand for several records: a mean of three measurements gives four, the mean first.
// For a levelled record it is all the levelled ones of the id; the list is cleared before, as the
// query brings the record itself again.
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

// Deletes one record, not its row. A deleted mean isn't made again here, as RenewPointMean only
// renews one that exists; its items go to the last measurement.
void DeleteRecord(const ODM::DbTechnicalPointRefC& record)
{
    const auto id = record->GetAbstractPoint();
    if (record->GetPurpose() == PointT::PU_Mean) {
        GiveBackNotes(record);
    } else {
        HandOverItems({record});
        ReleasePegTarget(record);
    }
    record->Delete();
    RenewPointMean(id);
}

bool DeleteRow(const ODM::DbTechnicalPointRefC& record)
{
    return ODM::StoreWhole(record.GetDatabase(), [&] {
        const auto id = record->GetAbstractPoint();
        const auto records = FindRecordsOfRow(record);
        // Gets the whole list at once, so that nothing is handed to a record that is deleted next.
        HandOverItems(records);
        for (const auto& each : records) {
            ReleasePegTarget(each);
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
    // Renaming will do if the row is all the old id has. A mean with two measurements and nothing
    // else is 3 of 3; with typed coordinates beside them it is 3 of 4, and the three move to a new
    // id.
    if (id.IsNull() && static_cast<int>(records.size()) == before->GetTechnicalPoints().Count()) {
        before->SetPointId(pointId);
        RenewPegTarget(record);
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
    // Has to come before the copying, or the copied code would be deleted too.
    forgetCodes(id);
    if (const auto code = record->GetCodeInstances().Query(); !code.IsAtEnd()) {
        code.Get()->CopyTo(id);
    }
    for (const auto& each : records) {
        each->SetAbstractPoint(id);
    }
    // The old id keeps its codes as long as any record can still serve as its place.
    if (FindPlace(before).IsNull()) {
        forgetCodes(before);
    }
    RenewPegTarget(record);
    RenewPointMean(before);
}

}  // namespace ABL
