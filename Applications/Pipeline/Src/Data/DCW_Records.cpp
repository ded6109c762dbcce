#include "DCW_Records.h"

#include "ODM_DbPointResult.h"
#include "SDI_Position.h"
#include "TLY_Model.h"

namespace DCW {

LineResultsT ReadLineResults(const ODM::DbTechnicalPointRefC& point)
{
    const auto read = [](const ODM::DbTechnicalPointRefC& record) {
        LineResultsT results;
        for (auto result = record->GetPointResults().Query(); !results.m_chainage && !result.IsAtEnd(); result.Next()) {
            ACS::DbPointResultAccessorC accessor;
            accessor.Attach(*result.Get());
            results.m_chainage = accessor.GetChainage();
            results.m_offset = accessor.GetOffset();
            results.m_heightDifference = accessor.GetHeightDiff();
        }
        return results;
    };
    LineResultsT results = read(point);
    if (!results.m_chainage && point->GetCoordinateClass() == SDI::PositionC::CC_Averaged) {
        for (auto records = point->GetAbstractPoint()->GetTechnicalPoints().Query(nullptr, ODM::DbSortCriterionC(1));
             !results.m_chainage && !records.IsAtEnd(); records.Next()) {
            results = read(records.Get());
        }
    }
    return results;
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
