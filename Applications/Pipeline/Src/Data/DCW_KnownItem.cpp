#include "DCW_KnownItem.h"

#include "ABL_PointCode.h"
#include "CTT_Compare.h"
#include "DCW_Model.h"
#include "GUI_Format.h"
#include "TLY_DataText.h"
#include "TLY_ItemData.h"

#include <algorithm>
#include <cmath>
#include <cwchar>

namespace DCW {

StringC KnownItemT::GetValue(const StringC& attribute) const
{
    const auto found = std::ranges::find(m_values, attribute, &std::pair<StringC, StringC>::first);
    return found != m_values.end() ? found->second : StringC();
}

KnownItemT ReadItemOfPoint(const ODM::DbTechnicalPointRefC& point)
{
    KnownItemT item{point, {}, {}};
    const auto instance = ABL::GetPointCode(point);
    if (instance.IsNull()) {
        return item;
    }
    item.m_strCode = instance->GetCode()->GetName();
    for (const auto& attribute : instance->GetCode()->GetAttributeDescriptors()) {
        item.m_values.emplace_back(attribute->GetName(), StringC());
    }
    for (const auto& value : instance->GetAttributeInstances()) {
        const auto place =
            std::ranges::find(item.m_values, value->GetDescriptor()->GetName(), &std::pair<StringC, StringC>::first);
        if (place != item.m_values.end() && !value->GetValue().IsNull()) {
            place->second = TLY::InventoryModelC::GetVariantString(value->GetValue());
        }
    }
    return item;
}

std::optional<KnownItemT> FindKnownItem(const PipelineModelC& model, const StringC& itemId)
{
    if (const auto point = model.FindItem(itemId); !point.IsNull()) {
        return ReadItemOfPoint(point);
    }
    const StringC found = model.GetInventoryCodeAndItemData(itemId);
    const int comma = found.Find(L",");
    const auto* codelist = comma >= 0 ? model.GetInventoryDataCodelist() : nullptr;
    if (codelist == nullptr) {
        return std::nullopt;
    }
    const auto& codes = codelist->GetCodes();
    const auto code = TLY::FindWritten(codes, found.Left(comma), &TLY::CodeC::GetName);
    if (code == codes.end()) {
        return std::nullopt;
    }
    const std::vector<StringC> values = TLY::ReadDataValues(TLY::SplitItemData(found.Mid(comma + 1)), *code);
    KnownItemT item{{}, code->GetName(), {}};
    for (std::size_t i = 0; i < values.size(); ++i) {
        item.m_values.emplace_back(code->GetAttributes()[i].GetName(), values[i]);
    }
    return item;
}

ODM::DbVariantC ToAttribute(double metres)
{
    constexpr double steps = 10000.0;
    return {std::round(metres * steps) / steps, ODM::DbVariantC::VU_Length};
}

double ToMetres(const ODM::DbVariantC& attribute)
{
    return GUI::FromUserDistance(ABL::GetAttributeNumber(attribute));
}

std::optional<double> GetJointLength(const PipelineModelC& model, const KnownItemT& joint)
{
    constexpr double shortest = 0.0001;
    if (!model.IsJointOrPup(joint.m_strCode) || !model.HasRole(CMI_JOINT_LENGTH)) {
        return std::nullopt;
    }
    const StringC text = joint.GetValue(model.GetRoleName(CMI_JOINT_LENGTH));
    const double length = GUI::FromUserDistance(std::wcstod(text.c_str(), nullptr));
    return CTT::IsGreaterEqual(length, shortest) ? std::optional(length) : std::nullopt;
}

}  // namespace DCW
