#include "DCW_Records.h"

#include "ODM_DbPointResult.h"
#include "ODM_DbTechPointStatusFilter.h"
#include "SDI_Position.h"
#include "TLY_HiddenPointResult.h"
#include "TLY_Model.h"

#include <algorithm>
#include <string_view>
#include <unordered_map>

namespace DCW {
namespace {

bool IsPipelineRecord(const ODM::DbPointResultRefC& result)
{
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
        if (IsPipelineRecord(result) && !isOfFormerPlace) {
            ACS::DbPointResultAccessorC record;
            record.Attach(*result);
            return record;
        }
    }
    return std::nullopt;
}

/// The point at whose place this one stands; null when it was measured itself.
ODM::DbTechnicalPointRefC FindBase(const ODM::DbTechnicalPointRefC& point)
{
    ODM::DbTechnicalPointRefC base;
    for (auto results = point->GetPointResults().Query(); base.IsNull() && !results.IsAtEnd(); results.Next()) {
        TLY::HiddenPointResultAccessorC origin;
        origin.Attach(*results.Get());
        base = origin.GetAuxPoint();
    }
    return base;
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
            if (point.m_strCode.IsEmpty() || std::ranges::find(codes, point.m_strCode) == codes.end()) {
                return;
            }
            const auto [place, isNew] = places.try_emplace(point.m_strPointId.c_str(), points.size());
            if (isNew) {
                points.push_back(point);
            } else if (ODM::DbTechnicalPointC::ListedT& known = points[place->second];
                       point.m_iClass == PositionC::CC_Averaged || known.m_iClass != PositionC::CC_Averaged) {
                known = point;
            }
        });
    return points;
}

std::optional<ACS::DbPointResultAccessorC> FindPointRecord(const ODM::DbTechnicalPointRefC& point)
{
    if (auto own = FindOwnRecord(point)) {
        return own;
    }
    const ODM::DbTechPointStatusFilterC notDeleted(0, ODM::DbTechnicalPointC::TS_LogDeleted);
    const ODM::DbSortCriterionC newestFirst(1);
    for (auto others = point->GetAbstractPoint()->GetTechnicalPoints().Query(&notDeleted, newestFirst);
         !others.IsAtEnd(); others.Next()) {
        if (auto record = FindOwnRecord(others.Get())) {
            return record;
        }
    }
    const ODM::DbTechnicalPointRefC base = FindBase(point);
    return base.IsNull() ? std::nullopt : FindPointRecord(base);
}

bool IsMeasuredForBend(const ODM::DbTechnicalPointRefC& point)
{
    const auto record = FindPointRecord(point);
    return record && !record->GetBendItemID().IsEmpty();
}

void DeletePointRecords(const ODM::DbTechnicalPointRefC& point)
{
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
        record.SetValue("#ptResultTP", to);
        record.SetBendItemID(StringC());  // only what was measured for it belongs to a bend
    }
}

LineResultsT ReadLineResults(const ODM::DbTechnicalPointRefC& point)
{
    const auto record = FindPointRecord(point);
    return record ? LineResultsT{record->GetChainage(), record->GetOffset(), {}, record->GetHeightDiff()}
                  : LineResultsT();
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
