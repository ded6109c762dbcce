#include "DCW_Records.h"

#include "TLY_Model.h"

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
