/*
 * Ties a fixed table of roles to the code and attribute names mapped for the job, and answers
 * questions about items through those names. The constructor registers the table's rows as mapping
 * parameters, and ValidateCodeMapping later checks the mapped names against the same table.
 * Lengths in item data are converted from the unit of the data file when read and back to it when
 * written. The model also holds the state that screens share, such as the bend being surveyed and
 * the base point, and guards point ids while a bend is in progress.
 */
#include "DCW_Model.h"

#include "ABL_PointCode.h"
#include "ABL_PointMean.h"
#include "ABL_PointPlace.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "DCW_ConfigModel.h"
#include "DCW_KnownItem.h"
#include "DCW_Message.h"
#include "DCW_WeldList.h"
#include "GMAT_Length.h"
#include "GTK_Model.h"
#include "GUI_ModelHandler.h"
#include "ODM_DbCodeAttributeDescriptor.h"
#include "ODM_DbCodeAttributeInstance.h"
#include "ODM_StoreWhole.h"
#include "TLY_AskJob.h"
#include "TLY_Export.h"

#include <cwchar>

namespace DCW {
namespace {

// One row for each role. For an attribute, m_owner is the code it must belong to and m_value the
// kind it must have: Real wants a real number, Other refuses one, and Any accepts both.
struct RoleInfoT {
    RoleT m_role;
    const char* m_szInternalName;  ///< in code-rules files
    RoleT m_owner;                 ///< itself for a code
    enum class ValueT { None, Real, Other, Any } m_value;
};

constexpr auto CODE = RoleInfoT::ValueT::None;
constexpr auto REAL = RoleInfoT::ValueT::Real;
constexpr auto OTHER = RoleInfoT::ValueT::Other;
constexpr auto ANY = RoleInfoT::ValueT::Any;

// ValidateAttribute uses the role itself as index into this table, so the rows must stand in the
// order of the role values.
constexpr RoleInfoT ROLES[] = {
    {CMI_JOINT, "Joint", CMI_JOINT, CODE},
    {CMI_JOINT_LENGTH, "Joint length", CMI_JOINT, REAL},
    {CMI_WELD, "Weld", CMI_WELD, CODE},
    {CMI_WELD_LOCATION, "Weld location", CMI_WELD, OTHER},
    {CMI_WELD_JOINT_BEHIND, "Weld joint behind", CMI_WELD, OTHER},
    {CMI_WELD_JOINT_AHEAD, "Weld joint ahead", CMI_WELD, OTHER},
    {CMI_WELD_DEPTH_OF_COVER, "Weld depth of cover", CMI_WELD, REAL},
    {CMI_FIELD_BEND, "Field bend", CMI_FIELD_BEND, CODE},
    {CMI_MANUFACTURED_BEND, "Manufactured bend", CMI_MANUFACTURED_BEND, CODE},
    {CMI_BEND_POINT, "Bend point", CMI_BEND_POINT, CODE},
    {CMI_BEND_POINT_BEND_ID, "Bend point bend ID", CMI_BEND_POINT, OTHER},
    {CMI_LOOSE_END, "Loose end", CMI_LOOSE_END, CODE},
    {CMI_LOOSE_END_LOCATION, "Loose end location", CMI_LOOSE_END, OTHER},
    {CMI_LOOSE_END_JOINT_ID, "Loose end joint ID", CMI_LOOSE_END, OTHER},
    {CMI_PUP, "PUP", CMI_PUP, CODE},
    {CMI_GROUND_POINT, "Ground point", CMI_GROUND_POINT, CODE},
    {CMI_INTERSECTION, "Intersection", CMI_INTERSECTION, CODE},
    {CMI_INTERSECTION_ANGLE, "Intersection angle", CMI_INTERSECTION, ANY},
    {CMI_INTERSECTION_VERTICAL_SEPARATION, "Intersection vertical separation", CMI_INTERSECTION, ANY},
};
// Stops the build when a role is added without its row. It compares the count only, not the order.
static_assert(std::size(ROLES) == CMI_LAST_PLUS_ONE);

/// Both kinds of bend may share a code.
bool MayShareName(const RoleInfoT& a, const RoleInfoT& b)
{
    // A code and an attribute may have the same name, and so may attributes of different codes:
    // the locations of weld and loose end can share one, the joints behind and ahead of a weld
    // cannot. The test for bends works in one direction only, so a must be the earlier row.
    return (a.m_value == CODE) != (b.m_value == CODE) || (a.m_value != CODE && a.m_owner != b.m_owner) ||
           (a.m_role == CMI_FIELD_BEND && b.m_role == CMI_MANUFACTURED_BEND);
}

}  // namespace

PipelineModelC::PipelineModelC() : InventoryModelC(APP_ID), m_eDataFileUnit(InventoryModelC::GetExportUnit())
{
    GetCodeMapping()->SetApplicationName(L"Pipeline");
    for (const RoleInfoT& role : ROLES) {
        using ParameterT = TLY::CodeMappingParameterT;
        GetCodeMapping()->AddParameter({role.m_szInternalName, StringC(0, HT_None), role.m_role,
                                        role.m_value == CODE ? ParameterT::CMK_Code : ParameterT::CMK_Attribute});
    }
    auto* gtk = new GTK::GtkModelC;
    gtk->SetReferenceNoneOption(true);
    gtk->SetDisplayMapAlignmentTitle(false);
    m_gtkModel.SetModel(gtk);
    m_configModel.SetModel(new ConfigModelC);
}

PipelineModelC::~PipelineModelC()
{
    // Whoever sets the weld list iterator must clear it before the model is destroyed.
    VERIFY(m_pWeldListIter == nullptr);
}

GTK::GtkModelC& PipelineModelC::GetGtkModel() const
{
    return static_cast<GTK::GtkModelC&>(*m_gtkModel.GetModel());
}

void PipelineModelC::SetConfigModel(ConfigModelC* config)
{
    if (VERIFY(config != nullptr)) {
        m_configModel.SetModel(config);
    }
}

const ConfigModelDataC& PipelineModelC::GetSettings() const
{
    return static_cast<const ConfigModelC&>(*m_configModel.GetModel()).m_settings;
}

void PipelineModelC::SetPipelineMainTask(TYPE_PipelineMainTasksT task)
{
    m_eMainTask = task;
    // The model keeps two task values in step: items and weld mapping count as work on items, all
    // other tasks as survey.
    m_eTask = task == PMT_Items || task == PMT_WeldMapping ? TLY::TK_Items : TLY::TK_Survey;
}

StringC PipelineModelC::GetCoverReference() const
{
    switch (GetSettings().m_eCoverReference) {
        case CR_NewestGroundPoint:
            return {APP_ID, TX_NewestGroundPoint};
        case CR_NearestGroundPoint:
            return {APP_ID, TX_NearestGroundPoint};
        case CR_FixedPoint:
            return {APP_ID, TX_FixedGroundPoint};
        case CR_TerrainModel:
            return {APP_ID, TX_TerrainModel};
        default:
            return {};
    }
}

StringC PipelineModelC::GetLengthAttribute(const StringC& code) const
{
    // For a weld the length is its depth of cover, for joints, pups and bends the joint length.
    // The result is empty for other codes, and also when the attribute's role is not mapped.
    if (IsRole(code, CMI_WELD)) {
        return GetRoleName(CMI_WELD_DEPTH_OF_COVER);
    }
    return IsJointOrPup(code) || IsBend(code) ? GetRoleName(CMI_JOINT_LENGTH) : StringC();
}

std::vector<StringC> PipelineModelC::GetOwnColumns() const
{
    return {StringC(APP_ID, TX_Chainage), StringC(APP_ID, TX_Offset), StringC(0, HT_HeightDifference)};
}

int PipelineModelC::GetExportUnit() const
{
    // The unit of the data file applies to the export of inventory data alone; other exports keep
    // the unit of the base class.
    return m_lExportSelection == TLY::EF_InventoryData ? m_eDataFileUnit : InventoryModelC::GetExportUnit();
}

bool PipelineModelC::IsItem(const ODM::DbTechnicalPointRefC& measured) const
{
    return !IsMeasuredForBend(measured);
}

StringC PipelineModelC::GetLastItemId() const
{
    StringC itemId;
    if (!m_refBatchBaseTP.IsNull()) {
        // Among the items at the base point the last one that is not a pup wins, because a pup
        // leaves the id found so far unchanged. An item without a code counts as no pup.
        for (const auto& item : ABL::FindItemsAt(m_refBatchBaseTP->GetAbstractPoint())) {
            const auto code = ABL::GetPointCode(item);
            const bool isPiece = !code.IsNull() && IsRole(code->GetCode()->GetName(), CMI_PUP);
            itemId = isPiece ? itemId : GetItemId(*item);
        }
    }
    // Runs only if the base point gave no id. It stops at the first own point with an id, passing
    // over points measured for a bend, which are no items.
    for (auto points = FindOwnPoints(); itemId.IsEmpty() && !points.IsAtEnd(); points.Next()) {
        if (IsItem(points.Get())) {
            itemId = GetItemId(*ABL::FindMeanOrSelf(points.Get()));
        }
    }
    return itemId;
}

StringC PipelineModelC::GetRoleName(RoleT role) const
{
    // The cast is needed because GetCodeMapping is not const; the const reference keeps this
    // method to reading.
    const TLY::CodeMappingC& roles = *const_cast<PipelineModelC*>(this)->GetCodeMapping();
    return roles.IsDefined(role) ? roles.GetCodelistName(role) : StringC();
}

bool PipelineModelC::IsBend(const StringC& code) const
{
    return IsRole(code, CMI_FIELD_BEND) || IsRole(code, CMI_MANUFACTURED_BEND);
}

bool PipelineModelC::IsPupCodeHasJointLength() const
{
    auto type = TLY::AVT_None;
    // A role that is not mapped gives a plain false without a message. The user is told only when
    // both are mapped and the attribute does not belong to the pup's code.
    if (!HasRole(CMI_PUP) || !HasRole(CMI_JOINT_LENGTH)) {
        return false;
    }
    if (!IsAttributeBelongToCode(GetRoleName(CMI_PUP), GetRoleName(CMI_JOINT_LENGTH), type)) {
        Tell(8531, M_AttributeMissing, GetRoleName(CMI_JOINT_LENGTH));
        return false;
    }
    return type == TLY::AVT_Real;
}

bool PipelineModelC::ValidateAttribute(RoleT attribute, RoleT code) const
{
    const StringC name = GetRoleName(attribute);
    auto type = TLY::AVT_None;
    if (!IsAttributeBelongToCode(GetRoleName(code), name, type)) {
        Tell(8531, M_AttributeMissing, name);
        return false;
    }
    const auto wanted = ROLES[attribute].m_value;
    // Fails when just one side is real: a text attribute mapped to the joint length, or a real one
    // mapped to the weld location.
    if (wanted != ANY && (wanted == REAL) != (type == TLY::AVT_Real)) {
        Tell(8532, M_AttributeOfOtherKind, name);
        return false;
    }
    return true;
}

// Stops at the first conflict, after telling the user. Roles that are not mapped are skipped, so a
// partial mapping can pass.
bool PipelineModelC::ValidateCodeMapping()
{
    m_knownWelds = {};  // other codes may stand for welds now
    for (const RoleInfoT& role : ROLES) {
        // An attribute without its code stands on no screen.
        if (!HasRole(role.m_role) || !HasRole(role.m_owner)) {
            continue;
        }
        if (role.m_value != CODE) {
            if (!ValidateAttribute(role.m_role, role.m_owner)) {
                return false;
            }
        } else if (!IsPointCodeExist(GetRoleName(role.m_role))) {
            Tell(8501, M_CodeMissing, GetRoleName(role.m_role));
            return false;
        }
        // Looking at earlier rows only checks each pair once and gives MayShareName its arguments
        // in table order. Attributes whose code is not mapped are left out here as well.
        for (const RoleInfoT* other = ROLES; other != &role; ++other) {
            if (!MayShareName(*other, role) && HasRole(other->m_owner) &&
                IsRole(GetRoleName(role.m_role), other->m_role)) {
                Tell(8503, M_SameRoleTwice, GetRoleName(role.m_role));
                return false;
            }
        }
    }
    return true;
}

std::vector<StringC> PipelineModelC::ReadItemValues(const StringC& itemData, const TLY::CodeC& code) const
{
    std::vector<StringC> values = InventoryModelC::ReadItemValues(itemData, code);
    const StringC length = GetLengthAttribute(code.GetName());
    for (std::size_t i = 0; i < values.size(); ++i) {
        const TLY::AttributeC& attribute = code.GetAttributes()[i];
        // Only the length attribute of this code is converted, and only if it is typed freely; a
        // choice must keep the text of its list. With feet as the file's unit, 40 becomes 12.192
        // metres before it is turned into text again.
        if (!values[i].IsEmpty() && attribute.GetName() == length && attribute.GetChoiceListFilters().empty()) {
            const double metres = GMAT::LengthToMetres(std::wcstod(values[i].c_str(), nullptr), m_eDataFileUnit);
            values[i] = GetVariantString({metres, ODM::DbVariantC::VU_Length});
        }
    }
    return values;
}

StringC PipelineModelC::GetDataValue(const ODM::DbCodeInstanceRefC& item,
                                     const ODM::DbCodeAttributeInstanceRefC& value) const
{
    constexpr double finest = 0.0001;  // as in all texts of lengths
    const auto& attribute = value->GetDescriptor();
    const bool hasChoices = (attribute->GetStatus() & ODM::DbCodeAttributeDescriptorC::CAS_HasChoiceList) != 0;
    // Choices, null values and attributes that are not this code's length keep the text of the
    // base class.
    if (hasChoices || value->GetValue().IsNull() ||
        attribute->GetName() != GetLengthAttribute(item->GetCode()->GetName())) {
        return InventoryModelC::GetDataValue(item, value);
    }
    // Rounding comes after the conversion, so the four decimals are those of the file's unit:
    // 12.19204 metres become 40.00013 feet and are written as 40.0001.
    return GetVariantString(GMAT::Round(GMAT::ConvertLength(ToMetres(value->GetValue()), m_eDataFileUnit), finest));
}

void PipelineModelC::ResetRowDataDescription(unsigned pointNumber)
{
    InventoryModelC::ResetRowDataDescription(pointNumber);
    if (m_pWeldListIter != nullptr) {
        m_pWeldListIter->Remove(pointNumber);
    }
}

/// As a point of a bend it would be no weld any more, nor the ground.
bool PipelineModelC::CheckDuplicatePointID(const StringC& pointId)
{
    const auto isTaken = [&] {
        const auto point = ABL::FindPlace(ODM::DbAbstractPointC::Find(GetJob(), pointId));
        const auto code = point.IsNull() ? ODM::DbCodeInstanceRefC() : ABL::GetPointCode(point);
        // An id is free if it has no point, if its point has no code, or if it is a bend point
        // already.
        if (code.IsNull() || IsRole(code->GetCode()->GetName(), CMI_BEND_POINT)) {
            return false;
        }
        // A bend of one point may keep that of its joint, or its own.
        const auto item = m_bend->m_bSeveralPoints ? ODM::DbTechnicalPointRefC() : FindItem(m_bend->m_strItemId);
        // For a bend of several points the item is null here, so the id counts as taken. For a
        // bend of one point it is free only if the bend's item lies at the same point.
        return item.IsNull() || item->GetAbstractPoint() != point->GetAbstractPoint();
    };
    // This stricter test applies only while a bend is being surveyed; the check of the base class
    // follows in either case unless the id is refused.
    if (m_bend && TLY::AskJob(isTaken)) {
        Tell(8529, M_PointIdExists);
        return false;
    }
    return InventoryModelC::CheckDuplicatePointID(pointId);
}

// Gives the item the pipeline record of the base point it was made from. Nothing happens without a
// base point or when that point has no record.
void KeepPlace(const PipelineModelC& model)
{
    if (!model.m_refBatchBaseTP.IsNull()) {
        ODM::StoreWhole(model.GetJob(), "place of an item",
                        [&model] { CopyPointRecord(model.m_refBatchBaseTP, model.m_refItemTP); });
    }
}

std::optional<double> PipelineModelC::GetDepthOfCover(const ODM::DbTechnicalPointRefC& point) const
{
    return TLY::AskJob([&] {
        // FindPointRecord also searches the base and other records of the same point, so the depth
        // need not be stored with this very row. The result is empty without a record or when the
        // record holds no depth.
        const auto record = FindPointRecord(point);
        return record ? record->GetDepthOfCover() : std::nullopt;
    });
}

}  // namespace DCW
