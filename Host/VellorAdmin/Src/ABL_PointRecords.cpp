/*
 * Reads the stored records of a point id and picks those that its mean is made of. ReadRecords
 * does the one query; FindRecords and FindMeasurements shape its result, the latter through
 * ChooseMeasurements. Records are walked in the order of storing and turned round at the end,
 * because whether a measurement counts depends on the pegs stored before it. Places go through
 * InGrid before they are compared.
 */
#include "ABL_PointRecords.h"

#include "ABL_GridConverter.h"
#include "ABL_PointPlace.h"
#include "ODM_DbGenericResult.h"
#include "ODM_DbTechPointPurposeFilter.h"
#include "ODM_DbTechPointStatusFilter.h"
#include "ODM_DbTechnicalPointFilterList.h"

#include <algorithm>

namespace ABL {

using PointT = ODM::DbTechnicalPointC;

bool IsHidden(const ODM::DbTechnicalPointRefC& point)
{
    return (point->GetStatus() & PointT::TS_LogDeleted) != 0;
}

RecordsT ReadRecords(const ODM::DbAbstractPointRefC& id, std::vector<PointT::PurposeT> purposes, unsigned without)
{
    // Has to be read before purposes is moved from on the next line.
    const bool isAny = purposes.empty();
    const ODM::DbTechPointPurposeFilterC wanted(std::move(purposes));
    const ODM::DbTechPointStatusFilterC visible(0, without);
    ODM::DbTechnicalPointFilterListC filters;
    // The list gets the addresses of these local filters, so they must live as long as the query
    // below.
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

RecordsT FindRecords(const ODM::DbAbstractPointRefC& id, std::vector<PointT::PurposeT> purposes)
{
    RecordsT records = ReadRecords(id, std::move(purposes), PointT::TS_LogDeleted);
    std::ranges::reverse(records);
    return records;
}

RecordsT ChooseMeasurements(const RecordsT& records)
{
    struct PegT {
        SDI::PositionC m_place;
        bool m_bOnlyChecked;
    };
    std::vector<PegT> pegs;
    // Searches from the newest peg back, so that a peg set again at the same place overrules the
    // older one there.
    const auto isCheck = [&pegs](const SDI::PositionC& place) {
        const auto peg = std::find_if(pegs.rbegin(), pegs.rend(), [&place](const PegT& each) {
            return GetSeparation(each.m_place, place) <= BESIDE_IT;
        });
        return peg != pegs.rend() && peg->m_bOnlyChecked;
    };
    const bool isStaked = std::ranges::any_of(
        records, [](const auto& record) { return record->GetPurpose() == PointT::PU_Peg && !IsHidden(record); });
    RecordsT found;
    for (const auto& record : records) {
        const auto purpose = record->GetPurpose();
        if (purpose == PointT::PU_Peg) {
            // A hidden peg counts as replaced while some visible peg exists. A peg stored after an
            // accepted measurement was staked for it. Example: point A, peg, point B beside the
            // peg. A is found, the peg is marked as a check, and B is left out. With the peg
            // stored first, both points count.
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

RecordsT FindSources(const ODM::DbPointResultRefC& computed)
{
    RecordsT sources;
    std::string key;
    ODM::DbVariantC value;
    // Fields are read by index until GetField returns false; a null point is passed on to the
    // caller.
    for (int i = 0; computed->GetGenericResult()->GetField(i, key, value); ++i) {
        if (value.GetValueType() == ODM::DbVariantC::VT_Point) {
            sources.push_back(value.GetPointVal());
        }
    }
    return sources;
}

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

SDI::PositionC InGrid(SDI::PositionC position)
{
    // ToLocalGrid changes its argument, which is a copy here, so the caller's position stays as it
    // was.
    GridConverterC().ToLocalGrid(position);
    return position;
}

}  // namespace ABL
