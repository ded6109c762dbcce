/*
 * Decides which record speaks for a point when typed, set out, measured, averaged and levelled
 * ones share an id. FindPlace answers for the id by a fixed order of preference; FindPlaceOfRow
 * and FindPlaceOfTap refine that for one record, and GetPlace completes its height. Before
 * something is stored, FindPlaceQuestion uses the same answer to see whether the new position lies
 * too far off and what to ask the user. Nothing here writes to the job, and the comparisons of
 * time rely on FindMeasurements having the last measurement in front.
 */
#include "ABL_PointPlace.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_PointRecords.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "GMP_Undefined.h"
#include "GUI_Format.h"
#include "ODM_DbApplication.h"
#include "ODM_DbError.h"
#include "ODM_DbPointResRolenameFilter.h"
#include "ODM_DbPointResult.h"
#include "ODM_DbTechPointClassFilter.h"
#include "ODM_LevelledStation.h"
#include "SDI_Position.h"

#include <algorithm>

namespace ABL {

using PointT = ODM::DbTechnicalPointC;

namespace {

/// A lamp with the number of a station is a thing of its own, whichever came first.
bool IsLamp(const ODM::DbTechnicalPointRefC& thing, const ODM::DbTechnicalPointRefC& station)
{
    // Only the distance in plan counts, so a difference in height alone doesn't make it another
    // thing.
    return station->GetPurpose() == PointT::PU_Station && thing->GetPurpose() != PointT::PU_Station &&
           GetPlanDistance(InGrid(station->GetPosition()), InGrid(thing->GetPosition())) > BESIDE_IT;
}

}  // namespace

// Tries typed coordinates, then stations, measurements, means, pegs, office points and at last any
// record, first with a plan position and then without. The first match wins, and a measured one is
// exchanged for its mean. Records in leftOut are passed over, so a caller can ask what would count
// without them.
ODM::DbTechnicalPointRefC FindPlace(const ODM::DbAbstractPointRefC& id, const RecordsT& leftOut)
{
    // HeightAlone is 0, so with it the number of dimensions excludes nothing; Plan demands at
    // least two.
    enum DimensionsT { HeightAlone, Plan = 2 };
    const auto find = [&leftOut](const RecordsT& records, DimensionsT dimensions = Plan) {
        const auto found = std::ranges::find_if(records, [&](const ODM::DbTechnicalPointRefC& record) {
            return std::ranges::find(leftOut, record) == leftOut.end() &&
                   record->GetPosition().GetNumOfDimensions() >= dimensions;
        });
        return found != records.end() ? FindMeanOrSelf(*found) : ODM::DbTechnicalPointRefC();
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
    // Reached when no measurement serves as a place, so that a mean left without any is still
    // found.
    std::ranges::copy(FindRecords(id, {PointT::PU_Mean}), std::back_inserter(byWeight));
    for (const auto purpose : {PointT::PU_Peg, PointT::PU_Office}) {
        // Copied from the back, so among several pegs the one read last is tried first.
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

// Tells which record gives the coordinates for this one: the place of its id, or its own mean or
// self if it is a thing apart. Two things must hold for the latter: it came later than the place
// or is a lamp, and it is farther off than FAR_FROM_MEAN.
ODM::DbTechnicalPointRefC FindPlaceOfRow(const ODM::DbTechnicalPointRefC& record)
{
    const auto id = record.IsNull() ? ODM::DbAbstractPointRefC() : record->GetAbstractPoint();
    const auto place = FindPlace(id);
    if (place.IsNull() || place == record) {
        return record;
    }
    const auto own = FindMeanOrSelf(record);
    const auto purpose = own->GetPurpose();
    // What belongs to a levelling line has no plan position to defend and goes by the place of the
    // id.
    if (purpose == PointT::PU_Series) {
        return place;
    }
    if (place == own || purpose == PointT::PU_Peg) {
        return own;
    }
    const bool isPoint = purpose == PointT::PU_Point || purpose == PointT::PU_Mean;
    if (isPoint && place->GetPurpose() == PointT::PU_Peg) {
        return own;  // built at the peg before this one
    }
    // Who types coordinates for what he has measured means this thing, however often it is measured again.
    const RecordsT measurements = isPoint ? FindMeasurements(id) : RecordsT();
    // The earliest measurement counts, not the latest. If one was taken at 9:00, coordinates were
    // typed at 10:00 and another was taken at 11:00, then 9:00 is before 10:00 and the typed ones
    // apply to all. Had 11:00 been the only one, the distance would decide.
    const double since = (measurements.empty() ? own : measurements.back())->GetTimeStamp();
    const SDI::PositionC here = InGrid(own->GetPosition());
    const auto there = GetPlaces({place}, here.GetCRS());
    const bool isOwnThing = since > place->GetTimeStamp() || IsLamp(own, place);
    // If the place can't be given in this grid there is nothing to compare, and the place of the
    // id stands.
    const bool isElsewhere = isOwnThing && !there.empty() && GetSeparation(here, there.front()) > FAR_FROM_MEAN;
    return isElsewhere ? own : place;
}

ODM::DbTechnicalPointRefC FindPlaceOfTap(const ODM::DbTechnicalPointRefC& record)
{
    if (record.IsNull() || ODM::IsLevelled(record->GetStatus())) {
        return record;
    }
    const auto own = FindPlaceOfRow(record);
    if (own->GetPurpose() != PointT::PU_Peg) {
        return own;
    }
    const auto point = FindPlace(own->GetAbstractPoint());
    const SDI::PositionC peg = InGrid(own->GetPosition()), place = InGrid(point->GetPosition());
    // A peg gives way to the point only when both are beside each other in plan; farther off, the
    // tap means the peg itself.
    return GetPlanDistance(peg, place) <= BESIDE_IT ? point : own;
}

ODM::DbTechnicalPointRefC FindPointMean(const ODM::DbAbstractPointRefC& id)
{
    const ODM::DbTechPointClassFilterC averaged(SDI::PositionC::CCF_Averaged);
    const auto found = id->GetTechnicalPoints().Query(&averaged);
    // Takes the first averaged record, as StorePointMean updates an existing mean and doesn't add
    // another.
    return found.IsAtEnd() ? ODM::DbTechnicalPointRefC() : found.Get();
}

ODM::DbTechnicalPointRefC FindLastMeasurement(const ODM::DbAbstractPointRefC& id)
{
    const auto measurements = FindMeasurements(id);
    return measurements.empty() ? ODM::DbTechnicalPointRefC() : measurements.front();
}

ODM::DbTechnicalPointRefC FindMeanOrSelf(const ODM::DbTechnicalPointRefC& record)
{
    // Only measured points are exchanged. Typed ones, stations and pegs come back as they are,
    // even if their id has a mean. Whether this very record is part of the mean isn't checked.
    const auto mean = record->GetPurpose() == PointT::PU_Point ? FindPointMean(record->GetAbstractPoint())
                                                               : ODM::DbTechnicalPointRefC();
    return mean.IsNull() ? record : mean;
}

std::vector<PointT::PurposeT> GetDesignPurposes()
{
    return {PointT::PU_Known, PointT::PU_Point, PointT::PU_Mean};
}

std::vector<PointT::PurposeT> GetGivenPurposes(const ODM::DbDatabaseC* job)
{
    // Among one's own measurements only typed coordinates are given; in another job its measured
    // and averaged points are as well.
    return job == GetMeasurementJob() ? std::vector{PointT::PU_Known} : GetDesignPurposes();
}

bool IsGiven(const ODM::DbTechnicalPointRefC& record)
{
    const ODM::DbApplicationRefC user = record->GetApplication();
    const bool isColumn = !user.IsNull() && user->GetApplType() == ODM::DbApplicationC::AT_Girderon;
    // In the measurement job a record of this kind of application isn't given, even with the
    // purpose of a typed one.
    return std::ranges::count(GetGivenPurposes(record.GetDatabase()), record->GetPurpose()) > 0 &&
           !(isColumn && record.GetDatabase() == GetMeasurementJob());
}

bool IsComputed(const ODM::DbTechnicalPointRefC& record)
{
    const ODM::DbPointResRolenameFilterC ofComputed(ODM::DbApplicationC::COMPUTED_POINT);
    const auto found = record->GetPointResults().Query(&ofComputed);
    if (found.IsAtEnd()) {
        return false;
    }
    // One source that is gone or hidden is enough for a no, and so is an empty list, for which
    // none_of alone would say yes.
    const RecordsT sources = FindSources(found.Get());
    return !sources.empty() &&
           std::ranges::none_of(sources, [](const auto& source) { return source.IsNull() || IsHidden(source); });
}

// Completes the height of a record from others of its id. A height typed alone beats even a
// measured one: with 12.30 measured and 12.50 typed the result has 12.50. Levelled heights and
// then the measured record are used only while the place has exactly two dimensions. The measured
// record may be null, which skips the last step.
SDI::PositionC GetPlace(const ODM::DbTechnicalPointRefC& record, const ODM::DbTechnicalPointRefC& measured)
{
    constexpr int plan = 2;
    SDI::PositionC place = record->GetPosition();
    // Takes over a height only from a record without a plan position, and tells whether it did.
    // The place is brought into the grid first, so that the height joins northing and easting.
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
        // Goes through all of them, so the last height typed alone is the one that stays.
        std::ranges::for_each(FindTyped(id), takeHeight);
    }
    if (place.GetNumOfDimensions() == plan) {
        for (const auto& levelled : FindRecords(id, {PointT::PU_Series})) {
            if (takeHeight(levelled)) {
                break;
            }
        }
    }
    if (place.GetNumOfDimensions() == plan && !measured.IsNull()) {
        place = InGrid(place);
        // The mean is preferred to the single measurement, so the height agrees with the one shown
        // for the point.
        if (const auto there = GetPlaces({FindMeanOrSelf(measured)}, place.GetCRS()); !there.empty()) {
            place.SetCRS(there.front().GetCRS());  // its height may be one above the ellipsoid
            place.SetHeight(there.front().GetHeight());
        }
    }
    return place;
}

ODM::DbTechnicalPointRefC FindMeasuredAt(const ODM::DbTechnicalPointRefC& place)
{
    const auto measured = FindLastMeasurement(place->GetAbstractPoint());
    // A measurement that is a thing of its own elsewhere doesn't count as taken at this place, and
    // the result is null.
    return FindPlaceOfRow(measured) == place ? FindMeanOrSelf(measured) : ODM::DbTechnicalPointRefC();
}

bool IsTypedOver(const ODM::DbTechnicalPointRefC& record)
{
    // Goes by class and subclass together. MoveItemsAt and FindItemsAt leave such records alone,
    // so what somebody typed isn't overwritten when the base moves.
    const int subClass = record->GetPosition().GetCoordinateSubClass();
    return record->GetCoordinateClass() == SDI::PositionC::CC_Measured &&
           (subClass == SDI::PositionC::CSC_CoordGeom || subClass == SDI::PositionC::CSC_PositionAndHeight);
}

void MarkTypedOver(SDI::PositionC& position)
{
    using PositionT = SDI::PositionC;
    const int former = position.GetCoordinateSubClass();
    // CSC_CoordGeom is among them so that marking a position a second time changes nothing. The
    // class isn't touched, and IsTypedOver asks for CC_Measured as well.
    const bool wasComputed = former == PositionT::CSC_GpsHiddenPoint || former == PositionT::CSC_OptHiddenPoint ||
                             former == PositionT::CSC_CoordGeom;
    // Ids go on differently from what somebody has aimed at.
    position.SetCoordinateSubClass(wasComputed ? PositionT::CSC_CoordGeom : PositionT::CSC_PositionAndHeight);
}

std::vector<ODM::DbTechnicalPointRefC> FindTyped(const ODM::DbAbstractPointRefC& id)
{
    RecordsT typed = ReadRecords(id, {PointT::PU_Known}, PointT::TS_LogDeleted);
    // The height with which a levelling line began may be an assumed one: it counts for the line alone.
    std::erase_if(typed, [](const ODM::DbTechnicalPointRefC& point) {
        // A levelled record that also has a plan position stays in the list.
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
                                            PointT::PurposeT purpose, const RecordsT& leftOut)
{
    // A position without a plan has no distance to anything, so it raises no question.
    auto former = position.GetNumOfDimensions() < 2 ? ODM::DbTechnicalPointRefC() : FindPlace(id, leftOut);
    if (former.IsNull()) {
        return std::nullopt;
    }
    // Who has agreed to a second place isn't asked again until other coordinates are typed.
    const auto isAgreed = [&leftOut, place = former](const ODM::DbTechnicalPointRefC& point) {
        return (place->GetTimeStamp() <= point->GetTimeStamp() || IsLamp(point, place)) &&
               std::ranges::find(leftOut, point) == leftOut.end();
    };
    if (const auto last = FindLastMeasurement(id); !last.IsNull() && isAgreed(last)) {
        former = FindMeanOrSelf(last);
    }
    const SDI::PositionC place = InGrid(position);
    const auto getDistance = [&place](const ODM::DbTechnicalPointRefC& point) -> std::optional<double> {
        const auto places = GetPlaces({point}, place.GetCRS());
        return places.empty() ? std::nullopt : std::optional(GetSeparation(places.front(), place));
    };
    // Nothing can be said if the former place has no position in this grid.
    const auto distance = getDistance(former);
    if (!distance) {
        return std::nullopt;
    }
    const bool isTyped = former->GetPurpose() != PointT::PU_Point && former->GetPurpose() != PointT::PU_Mean;
    // At its peg a measured point is checked. Another thing with its number, built there, would be lost.
    if (purpose == PointT::PU_Point && !isTyped && *distance > BESIDE_IT) {
        return FormerPlaceT{*distance, false};
    }
    for (const auto& alone : FindRecords(id, {PointT::PU_Peg, PointT::PU_Office})) {  // they have no mean
        // Agreed to once, a peg or office point near the new position settles it. With typed
        // coordinates 50 m away and such a peg 0.01 m away the answer is 0.01, provided that is
        // within the limit.
        if (const auto own = isAgreed(alone) ? getDistance(alone) : std::nullopt; own && *own <= FAR_FROM_MEAN) {
            return FormerPlaceT{*own, false};
        }
    }
    return FormerPlaceT{*distance, isTyped};
}

bool IsFar(const std::optional<FormerPlaceT>& former)
{
    // No former place is never far, and neither is a distance of exactly the limit.
    return former && former->m_dDistance > FAR_FROM_MEAN;
}

QuestionT MakeQuestion(int number, const StringC& pointId, double distance)
{
    // The number goes back along with the finished text, so the caller can tell which question it
    // was.
    return {number, GUI::FormatText(0, number, pointId, GUI::FormatDeviation(distance, FAR_FROM_MEAN),
                                    GUI::FormatLimit(FAR_FROM_MEAN, distance))};
}

}  // namespace

// Returns the question to ask before storing, or nothing if it may go ahead. Records about to be
// replaced are left out of the search, so a point isn't compared with what it replaces. A failing
// database gives no question either.
std::optional<QuestionT> FindPlaceQuestion(const StringC& pointId, const SDI::PositionC& position,
                                           PointT::PurposeT purpose, const RecordsT& replaced,
                                           const ODM::DbTechnicalPointRefC& better)
{
    try {
        // A better record is always asked about, however near it is; the distance only goes into
        // the text.
        if (!better.IsNull()) {
            return MakeQuestion(HT_ConfirmReplacePeg, pointId,
                                GetSeparation(InGrid(better->GetPosition()), InGrid(position)));
        }
        const auto id = ODM::DbAbstractPointC::Find(GetMeasurementJob(), pointId);
        const auto former = FindFormerPlace(id, position, purpose, replaced);
        // What else has the id of a peg was asked about when its old one was stored, as far from there.
        const auto isAgreed = [&](const ODM::DbTechnicalPointRefC& old) {
            // If the old peg lay just as far from the place of its id, the user has agreed to that
            // already, and replacing the peg doesn't ask again.
            return old->GetPurpose() == PointT::PU_Peg &&
                   IsFar(FindFormerPlace(id, old->GetPosition(), PointT::PU_Peg, replaced));
        };
        if (!IsFar(former) || (purpose == PointT::PU_Peg && std::ranges::any_of(replaced, isAgreed))) {
            return std::nullopt;
        }
        int question = HT_ConfirmSecondPlace;
        if (purpose == PointT::PU_Office) {
            // FindPlace can't be null here, since a former place was found even with the replaced
            // ones left out. Only an office point that counts for the id is replaced; beside
            // anything else this becomes a second place.
            question = FindPlace(id)->GetPurpose() == PointT::PU_Office ? HT_ConfirmReplace : question;
        } else if (purpose == PointT::PU_Peg) {
            question = HT_ConfirmPeg;  // most of its screens have no line for another id
        } else if (!former->m_bTyped) {
            question = HT_ConfirmMean;
        }
        return MakeQuestion(question, pointId, former->m_dDistance);
    } catch (const ODM::DbErrorC& error) {
        API::Log(nullptr, 6, "Looking for point %s: %s", pointId, error.what());  // the store itself will tell
        return std::nullopt;
    }
}

}  // namespace ABL
