/*
 * Gathers the id, code name and attribute texts of an item into one value, from a point of the job
 * or, when the job has none, from the model's data items. The point reference is filled only in
 * the first case, so a null one marks an item known from the data alone. Joint lengths are parsed
 * out of these texts, through the attribute and code names that the model holds for its roles.
 */
#include "DCW_KnownItem.h"

#include "ABL_PointCode.h"
#include "CTT_Compare.h"
#include "DCW_Model.h"
#include "GUI_Format.h"

#include <algorithm>
#include <cmath>
#include <cwchar>

namespace DCW {
namespace {

std::optional<KnownItemT> FindItemOfOffice(const PipelineModelC& model, const StringC& itemId)
{
    const auto found = model.FindDataItem(itemId);
    if (!found) {
        return std::nullopt;
    }
    KnownItemT item{{}, found->m_strItemId, found->m_pCode->GetName(), {}};
    // Values and attributes are matched by position, so the code needs at least as many attributes
    // as the item has values.
    for (std::size_t i = 0; i < found->m_values.size(); ++i) {
        item.m_values.emplace_back(found->m_pCode->GetAttributes()[i].GetName(), found->m_values[i]);
    }
    return item;
}

}  // namespace

StringC KnownItemT::GetValue(const StringC& attribute) const
{
    // An attribute that is absent and one that is present without a value both give an empty text.
    const auto found = std::ranges::find(m_values, attribute, &std::pair<StringC, StringC>::first);
    return found != m_values.end() ? found->second : StringC();
}

KnownItemT ReadItemOfPoint(const ODM::DbTechnicalPointRefC& point)
{
    KnownItemT item{point, TLY::InventoryModelC::GetItemId(*point), {}, {}};
    const auto instance = ABL::GetPointCode(point);
    if (instance.IsNull()) {
        return item;
    }
    item.m_strCode = instance->GetCode()->GetName();
    // An entry for each attribute of the code comes first, in the code's order, so that an
    // attribute without a value still appears, with an empty text. The second loop only fills in
    // values.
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

StringC GetCallName(const ODM::DbTechnicalPointRefC& point)
{
    const StringC itemId = TLY::InventoryModelC::GetItemId(*point);
    return itemId.IsEmpty() ? point->GetName() : itemId;
}

std::optional<KnownItemT> FindKnownItem(const PipelineModelC& model, const StringC& itemId)
{
    const auto point = model.FindItem(itemId);
    return point.IsNull() ? FindItemOfOffice(model, itemId) : ReadItemOfPoint(point);
}

std::optional<KnownItemT> FindJointWithLength(const PipelineModelC& model, const StringC& itemId)
{
    auto joint = FindKnownItem(model, itemId);
    // A bend surveyed in the job may have no usable length, so the data item of the same id is
    // tried instead. The last line then lets nothing through that lacks a length.
    if (joint && model.IsBend(joint->m_strCode) && !GetJointLength(model, *joint)) {
        joint = FindItemOfOffice(model, itemId);
    }
    return joint && GetJointLength(model, *joint) ? joint : std::nullopt;
}

double ToMetres(const ODM::DbVariantC& attribute)
{
    return GUI::FromUserDistance(ABL::GetAttributeNumber(attribute));
}

std::optional<double> GetJointLength(const PipelineModelC& model, const KnownItemT& joint)
{
    // An empty or non-numeric text is parsed as 0, so anything shorter than this counts as no
    // length.
    constexpr double shortest = 0.0001;
    const bool isPipe = model.IsJointOrPup(joint.m_strCode) || model.IsRole(joint.m_strCode, CMI_FIELD_BEND);
    if (!isPipe || !model.HasRole(CMI_JOINT_LENGTH)) {
        return std::nullopt;
    }
    const StringC text = joint.GetValue(model.GetRoleName(CMI_JOINT_LENGTH));
    const double length = GUI::FromUserDistance(std::wcstod(text.c_str(), nullptr));
    return CTT::IsGreaterEqual(length, shortest) ? std::optional(length) : std::nullopt;
}

bool HasOwnLength(const PipelineModelC& model, const KnownItemT& joint)
{
    constexpr double finest = 0.001;
    const auto length = GetJointLength(model, joint);
    const auto office = length ? FindItemOfOffice(model, joint.m_strItemId) : std::nullopt;
    const auto given = office ? GetJointLength(model, *office) : std::nullopt;
    // A length is the joint's own when the data has none for this id or a different one. With
    // 12.000 in the data, 12.0004 is the same length (0.0004 < 0.001), while 12.002 is an own one.
    return length && !(given && std::abs(*length - *given) < finest);
}

}  // namespace DCW
