#include "DCW_Records.h"

#include "ODM_DbPointResult.h"
#include "ODM_DbTechPointStatusFilter.h"
#include "TLY_HiddenPointResult.h"
#include "TLY_Model.h"

#include <string_view>

namespace DCW {
namespace {

std::optional<ACS::DbPointResultAccessorC> FindOwnRecord(const ODM::DbTechnicalPointRefC& point)
{
    for (auto results = point->GetPointResults().Query(); !results.IsAtEnd(); results.Next()) {
        ACS::DbPointResultAccessorC record;
        if (results.Get()->GetGenericResult()->GetTypeName() == std::string_view(record.GetAccessorName())) {
            record.Attach(*results.Get());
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
