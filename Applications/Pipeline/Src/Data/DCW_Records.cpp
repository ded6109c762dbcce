/*
 * Finds, reads, copies and deletes the pipeline results stored with points. The central search
 * prefers the record of a point's base, then the point's own, then that of another row of the same
 * point; line results and the test for bend points build on it. Line results are withheld once
 * coordinates no longer match what was measured, and are averaged for a mean that has no record of
 * its own. The accessor methods at the end write values that belong together in pairs and convert
 * the bend id to and from its stored form.
 */
#include "DCW_Records.h"

#include "ABL_GridConverter.h"
#include "ABL_PointMean.h"
#include "ABL_PointPlace.h"
#include "ODM_DbPointResult.h"
#include "ODM_DbTechPointStatusFilter.h"
#include "SDI_Position.h"
#include "TLY_Model.h"
#include "TLY_SamePlace.h"

#include <algorithm>
#include <string_view>
#include <unordered_map>

namespace DCW {
namespace {

bool IsPipelineRecord(const ODM::DbPointResultRefC& result)
{
    // Points can carry results of other types, so the type must match before a record is attached.
    // The string_view makes this a comparison of characters rather than of addresses.
    return result->GetGenericResult()->GetTypeName() ==
           std::string_view(ACS::DbPointResultAccessorC().GetAccessorName());
}

std::optional<ACS::DbPointResultAccessorC> FindOwnRecord(const ODM::DbTechnicalPointRefC& point)
{
    const bool isMean = point->GetCoordinateClass() == SDI::PositionC::CC_Averaged;
    for (auto results = point->GetPointResults().Query(); !results.IsAtEnd(); results.Next()) {
        const ODM::DbPointResultRefC result = results.Get();
        // A mean moves when one of its measurements is deleted, or another application measures the point.
        const bool isOfFormerPlace = isMean && result->GetTimeStamp() < point->GetTimeStamp();
        // The time is compared for means only; a result older than its mean is passed over, and
        // the search goes on with the next one.
        if (IsPipelineRecord(result) && !isOfFormerPlace) {
            ACS::DbPointResultAccessorC record;
            record.Attach(*result);
            return record;
        }
    }
    return std::nullopt;
}

/// Other coordinates were typed for what was measured: its record tells of another place.
bool IsCorrected(const ODM::DbTechnicalPointRefC& point)
{
    // The position is taken by value, so the conversion does not touch that of the point.
    const auto inGrid = [](SDI::PositionC position) {
        ABL::GridConverterC().ToLocalGrid(position);
        return position;
    };
    const auto measured = ABL::FindMeanOrSelf(point);
    // Both positions are brought into the local grid before they are compared, so that their
    // separation is a distance within one system.
    const SDI::PositionC place = ABL::GetPlace(ABL::FindPlaceOfRow(measured));
    return ABL::IsTypedOver(point) ||
           GetSeparation(inGrid(measured->GetPosition()), inGrid(place)) > ABL::FAR_FROM_MEAN;
}

/// Which of the records of an id says where its item is: not the one of a peg, nor that of a look from elsewhere or at
/// the peg.
int GetRank(const ODM::DbTechnicalPointC::ListedT& point)
{
    using PointT = ODM::DbTechnicalPointC;
    // A mean ranks highest, then a point with an item id, then a point without one. Other purposes
    // rank 0 and serve only while nothing better has the same point id.
    if (point.m_purpose == PointT::PU_Point) {
        return TLY::InventoryModelC::GetItemId(point.m_strAnnotation3).IsEmpty() ? 1 : 2;
    }
    return point.m_purpose == PointT::PU_Mean ? 3 : 0;
}

}  // namespace

std::vector<ODM::DbTechnicalPointC::ListedT> FindPointsOfCodes(ODM::DbDatabaseC* job, const std::vector<StringC>& codes)
{
    using SDI::PositionC;
    std::vector<ODM::DbTechnicalPointC::ListedT> points;
    std::unordered_map<std::wstring, std::size_t> places;  // in points, by point id
    ODM::DbTechnicalPointC::ForEachListed(
        job, PositionC::CCF_Averaged | PositionC::CCF_Measured | PositionC::CCF_Navigated,
        [&](const ODM::DbTechnicalPointC::ListedT& point) {
            // The code is tested before the id is noted, so a row with another code never competes
            // for its point id.
            if (point.m_strCode.IsEmpty() || std::ranges::find(codes, point.m_strCode) == codes.end()) {
                return;
            }
            // The number stored is the index the new entry is about to get. For an id seen before,
            // try_emplace changes nothing and returns the existing index.
            const auto [place, isNew] = places.try_emplace(point.m_strPointId.c_str(), points.size());
            if (isNew) {
                points.push_back(point);
            } else if (auto& known = points[place->second]; GetRank(point) >= GetRank(known)) {
                // Replacing in place keeps the indexes valid and the order of first appearance. At
                // equal rank the later row wins: ranks 1, 3, 2 leave the second row, ranks 2, 2
                // the second as well.
                known = point;
            }
        });
    return points;
}

std::optional<ACS::DbPointResultAccessorC> FindPointRecord(const ODM::DbTechnicalPointRefC& point)
{
    const ODM::DbTechnicalPointRefC base = TLY::FindBase(point);
    // The recursion climbs from base to base, so the record found furthest up wins over those
    // nearer to the point. It ends at a point without a base.
    if (auto there = base.IsNull() ? std::nullopt : FindPointRecord(base)) {
        return there;
    }
    if (auto own = FindOwnRecord(point)) {
        return own;
    }
    const ODM::DbTechPointStatusFilterC notDeleted(0, ODM::DbTechnicalPointC::TS_LogDeleted);
    // As a last resort the other rows of the same point are searched from the newest on, leaving
    // out those marked as deleted.
    for (auto others = point->GetAbstractPoint()->GetTechnicalPoints().Query(&notDeleted, ODM::NEWEST_FIRST);
         !others.IsAtEnd(); others.Next()) {
        if (auto record = FindOwnRecord(others.Get())) {
            return record;
        }
    }
    return std::nullopt;
}

std::vector<double> FindDepthsOfCover(const ODM::DbTechnicalPointRefC& point)
{
    std::vector<double> depths;
    // Unlike FindPointRecord, this takes the depths from all rows of the point, with no filter on
    // status or age, so one point can yield several.
    for (auto records = point->GetAbstractPoint()->GetTechnicalPoints().Query(); !records.IsAtEnd(); records.Next()) {
        for (auto results = records.Get()->GetPointResults().Query(); !results.IsAtEnd(); results.Next()) {
            if (IsPipelineRecord(results.Get())) {
                ACS::DbPointResultAccessorC record;
                record.Attach(*results.Get());
                if (const auto depth = record.GetDepthOfCover()) {
                    depths.push_back(*depth);
                }
            }
        }
    }
    return depths;
}

bool IsMeasuredForBend(const ODM::DbTechnicalPointRefC& point)
{
    // A point with a base is ruled out first, because the search would return the record of the
    // base and with it a bend id that belongs to the measurement.
    const auto record = TLY::FindBase(point).IsNull() ? FindPointRecord(point) : std::nullopt;
    return record && !record->GetBendItemID().IsEmpty();
}

void DeletePointRecords(const ODM::DbTechnicalPointRefC& point)
{
    // The records are collected before any is deleted, so that the query is not changed while it
    // runs.
    std::vector<ODM::DbPointResultRefC> records;
    for (auto results = point->GetPointResults().Query(); !results.IsAtEnd(); results.Next()) {
        if (IsPipelineRecord(results.Get())) {
            records.push_back(results.Get());
        }
    }
    for (const ODM::DbPointResultRefC& record : records) {
        record->Delete();
    }
}

void CopyPointRecord(const ODM::DbTechnicalPointRefC& from, const ODM::DbTechnicalPointRefC& to)
{
    if (const auto known = FindPointRecord(from)) {
        const auto copy = ODM::DbPointResultC::Create(to.GetDatabase(), "measured", to->GetApplication(), to);
        copy->SetGenericResult(*known->GetResult());
        ACS::DbPointResultAccessorC record;
        record.Attach(*copy);
        // The copied content still refers to the point it came from, so the reference must be set
        // anew after the copy.
        record.SetValue("#ptResultTP", to);
        record.SetBendItemID(StringC());  // only what was measured for it belongs to a bend
    }
}

LineResultsT ReadLineResults(const ODM::DbTechnicalPointRefC& point)
{
    if (IsCorrected(point)) {
        return {};
    }
    // The base is read by a call of this same method, so it is tested for corrected coordinates
    // too.
    if (const auto base = TLY::FindBase(point); !base.IsNull() && FindPointRecord(base)) {
        return ReadLineResults(base);
    }
    std::vector<ACS::DbPointResultAccessorC> records;
    // A mean without a valid record of its own is worked out from its measurements. If one that
    // has a record was corrected, no results are given at all, since the average would mix two
    // places.
    if (point->GetCoordinateClass() == SDI::PositionC::CC_Averaged && !FindOwnRecord(point)) {
        for (const auto& measurement : ABL::FindRecordsOfRow(point)) {
            if (const auto record = FindOwnRecord(measurement)) {
                if (IsCorrected(measurement)) {
                    return {};
                }
                records.push_back(*record);
            }
        }
    } else if (const auto record = FindPointRecord(point)) {
        records.push_back(*record);
    }
    // Along a line they are averaged as coordinates are.
    const auto average = [&records](std::optional<double> (ACS::DbPointResultAccessorC::*get)() const) {
        double sum = 0.0;
        int count = 0;
        for (const auto& record : records) {
            // Each value has its own count, so a record that lacks it does not pull the average
            // down: chainages 100.0, none and 100.4 give 100.2.
            if (const auto value = (record.*get)()) {
                sum += *value;
                ++count;
            }
        }
        return count > 0 ? std::optional(sum / count) : std::nullopt;
    };
    using RecordT = ACS::DbPointResultAccessorC;
    // The design height is left empty. Passed on to SetLineResults, these results would therefore
    // write chainage and offset but no heights.
    return {average(&RecordT::GetChainage), average(&RecordT::GetOffset), {}, average(&RecordT::GetHeightDiff)};
}

}  // namespace DCW

namespace DCW::ACS {
namespace {

constexpr const char* BEND_ITEM_ID = "_BendItemID";

}  // namespace

std::optional<double> DbPointResultAccessorC::Get(const char* key) const
{
    ODM::DbVariantC value;
    return GetValue(key, value) ? std::optional(value.GetDoubleVal()) : std::nullopt;
}

void DbPointResultAccessorC::SetLineResults(const LineResultsT& results)
{
    // Each pair is written whole or not at all. Half a pair leaves the values stored earlier as
    // they were.
    if (results.m_chainage && results.m_offset) {
        SetValue("_Chainage", *results.m_chainage);
        SetValue("_Offset", *results.m_offset);
    }
    if (results.m_designHeight && results.m_heightDifference) {
        SetValue("_DesignOrthoHt", *results.m_designHeight);
        SetValue("_HeightDiff", *results.m_heightDifference);
    }
}

void DbPointResultAccessorC::SetCover(double groundHeight, double depth, const ODM::DbTechnicalPointRefC& ground)
{
    // Without a ground point an earlier reference stays in the record, while height and depth are
    // replaced in any case.
    if (!ground.IsNull()) {
        SetValue("_CoverRefTP", ground);
    }
    SetValue("_CoverRefHeight", groundHeight);
    SetValue("_DepthOfCover", depth);
}

StringC DbPointResultAccessorC::GetBendItemID() const
{
    return TLY::InventoryModelC::GetItemId(GetTextValue(BEND_ITEM_ID));
}

void DbPointResultAccessorC::SetBendItemID(const StringC& itemId)
{
    Trace("DbPointResultAccessorC::SetBendItemID()\n");
    // Stored in the form of an annotation, which GetBendItemID turns back into a plain id.
    SetValue(BEND_ITEM_ID, TLY::InventoryModelC::GetAnnotation(itemId));
}

void DbApplSettingsAccessorC::InitDefaults()
{
    SetMethod("");
    SetRefLineID(L"");
    SetCtrlJobName(L"");
    SetDesignHtSource("");
    SetValue("_RefOffset", 0.0);
    SetValue("_RefHtOffset", 0.0);
    SetRefChainage(0.0);
}

}  // namespace DCW::ACS
