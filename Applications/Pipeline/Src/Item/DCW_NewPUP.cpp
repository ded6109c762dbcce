/*
 * Stores a piece of a joint as an item of its own. The controller keeps the model's current item
 * in m_itemState, puts the piece's values into the model and leaves the rest to the item dialog of
 * TLY, which gets its attribute values from the parent. F1 checks the length, then both ids,
 * before the base class goes on. On closing, the former item returns to the model; until then the
 * model points to m_pointIds, which belongs to this controller.
 */
#include "DCW_NewPUP.h"

#include "ABL_CodeAttributeLine.h"
#include "ABL_DBCommonFunctions.h"
#include "ABL_PointCode.h"
#include "ABL_PointIdModel.h"
#include "DCW_ConfigModel.h"
#include "DCW_KnownItem.h"
#include "DCW_Message.h"
#include "DCW_Model.h"
#include "GUI_EditStringCtrl.h"
#include "GUI_EditValueCtrl.h"
#include "TLY_AskJob.h"
#include "TLY_ItemDialog.h"
#include "TLY_ItemIdGenerator.h"

#include <algorithm>

namespace DCW {

// An id that has an underscore already stays as it is, and FindFreeId then moves on to a free one.
// With numbers "J12" becomes "J12_1", otherwise "J12_A".
StringC AppendPupSuffix(const StringC& id, int suffix)
{
    return id.Find(L"_") >= 0 ? id : id + (suffix == PIS_Number ? L"_1" : L"_A");
}

// Shortens what stands before the underscore, so that the suffix survives. If 16 were the limit,
// an id of 18 characters with its underscore at index 16 would keep its first 14 and its last 2.
// Without an underscore, or with too little before it, the end is simply cut off.
StringC TruncateToPointIdSize(const StringC& id)
{
    constexpr int longest = ODM::DbAbstractPointC::MAX_POINT_ID_SIZE;
    const int surplus = id.GetLength() - longest;
    const int ending = id.Find(L"_");
    if (surplus <= 0 || ending <= surplus) {
        return id.Left(longest);
    }
    return id.Left(ending - surplus) + id.Mid(ending);
}

// Holds the parent by reference, so the controller that owns it must outlive the dialog.
class NewPupControllerC::NewPupDialogC : public TLY::ItemDialogC {
public:
    NewPupDialogC(PipelineModelC& model, const PupParentT& parent)
        : TLY::ItemDialogC(model, model.m_bUseItemId), m_pipeline(model), m_parent(parent)
    {
        SetTitle(StringC(APP_ID, TX_NewPupTitle));
        SetHelpId(0);
        GetPointIdLine()->SetCtrlState(GUI::CS_ReadWrite);
        GetPointIdLine()->GetStringInputCtrl()->SetCharsCountMax(ODM::DbAbstractPointC::MAX_POINT_ID_SIZE);
    }

    GUI::ComboLineCtrlC* GetPointIdLine() const { return static_cast<GUI::ComboLineCtrlC*>(GetCtrl(LN_PointId)); }
    GUI::ComboLineCtrlC* GetItemIdLine() const { return m_pItemId; }

    ABL::CodeAttributeLineC* GetLengthLine() const
    {
        return FindCodeAttributeComboline(m_pipeline.GetRoleName(CMI_JOINT_LENGTH));
    }

    void OnInitDialog() override
    {
        TLY::ItemDialogC::OnInitDialog();
        ShowCode(m_pipeline.GetRoleName(CMI_PUP));
        static_cast<GUI::BaseCtrlC*>(GetCtrl(LN_Code))->SetCtrlState(GUI::CS_FocusUnable);
    }

    /// What is known of another item with this id doesn't concern the piece.
    void EnterItemId(const StringC& id) override { SetItemId(id); }

    // The base class runs first, so that F2 ends up hidden whatever it did to the key for the
    // newly focused line.
    void OnFocusedCtrlChanged(int ctrlId) override
    {
        TLY::ItemDialogC::OnFocusedCtrlChanged(ctrlId);
        ShowKey(F2, false);
        RefreshKeys();
    }

protected:
    void OfferItemId() override {}

    /// A piece of no length, or less, would leave the joint as long as it was or longer.
    void OnCodeChanged() override
    {
        constexpr double shortest = 0.001;
        constexpr double longest = 100.0;
        TLY::ItemDialogC::OnCodeChanged();
        ABL::CodeAttributeLineC* line = GetLengthLine();
        if (line != nullptr) {
            line->SetLength();
        }
        GUI::EditValueCtrlC* input = line != nullptr ? line->GetFloatInputCtrl() : nullptr;
        // A range of the attribute's own goes before this one. The limits are in metres and the
        // input is in the user's unit, hence the conversion.
        if (input != nullptr &&
            (line->GetAttribute()->GetStatus() & ODM::DbCodeAttributeDescriptorC::CAS_HasRange) == 0) {
            input->SetRangeStd(GUI::ToUserDistance(shortest), GUI::ToUserDistance(longest));
        }
    }

    /// Of the joint; but how long the piece is only the user knows, unless it is all that is left.
    ODM::DbVariantC GetPresentValue(const ODM::DbCodeAttributeDescriptorRefC& attribute) const override
    {
        if (attribute->GetName() == m_pipeline.GetRoleName(CMI_JOINT_LENGTH)) {
            return m_parent.m_bIsRest ? ToAttribute(m_parent.m_dLength) : ODM::DbVariantC();
        }
        const auto value =
            std::ranges::find(m_parent.m_values, attribute->GetName(), &std::pair<StringC, StringC>::first);
        return value != m_parent.m_values.end() ? ABL::ParseAttributeValue(value->second, attribute->GetValueType())
                                                : ODM::DbVariantC();
    }

private:
    const PipelineModelC& m_pipeline;
    const PupParentT& m_parent;
};

NewPupControllerC::NewPupControllerC(PipelineModelC* model, PupParentT parent)
    : TLY::ItemControllerC(model, nullptr),
      m_parent(std::move(parent)),
      m_itemState(std::in_place, *model),
      m_pointIds(ABL::PointIdModelC::IK_Measured, nullptr)
{
}

PipelineModelC& NewPupControllerC::GetPipelineModel() const
{
    return static_cast<PipelineModelC&>(*GetModel());
}

// Counts on from the given id until one is unused; the given one comes back if it is free. An
// empty id ends the search, so the result can be empty.
StringC NewPupControllerC::FindFreeId(StringC id, const std::function<bool(const StringC&)>& isUsed) const
{
    TLY::ItemIdGeneratorC ids;
    ids.SetLastItemId(id);
    while (!id.IsEmpty() && isUsed(id)) {
        id = ids.GetNextItemId();
    }
    return id;
}

void NewPupControllerC::OnControllerActivated()
{
    // Only for the first activation: a return from a screen above would otherwise replace the ids
    // and the item at hand.
    if (!IsReturning()) {
        PipelineModelC& model = GetPipelineModel();
        const StringC pointId = TLY::AskJob([this] { return m_parent.m_joint->GetName(); });
        model.m_eTask = TLY::TK_Survey;  // a new item
        model.m_refItemTP = {};
        model.m_refBatchBaseTP = m_parent.m_joint;
        // This points into the controller; m_itemState puts the former generator back when the
        // screen closes.
        model.m_pBatchPointIdGenerator = &m_pointIds;
        model.m_strBatchPointId = TLY::AskJob([&] {
            const StringC first = AppendPupSuffix(pointId, model.GetSettings().m_ePUPIdSuffix);
            return FindFreeId(TruncateToPointIdSize(first), [&model](const StringC& id) {
                return !ODM::DbAbstractPointC::Find(model.GetJob(), id).IsNull();
            });
        });
    }
    TLY::ItemControllerC::OnControllerActivated();
}

TLY::ItemDialogC* NewPupControllerC::CreateItemDialog()
{
    PipelineModelC& model = GetPipelineModel();
    if (model.m_bUseItemId && !m_parent.m_strItemId.IsEmpty()) {
        const StringC first = AppendPupSuffix(m_parent.m_strItemId, model.GetSettings().m_ePUPIdSuffix);
        model.m_item.m_strItemID = FindFreeId(first, [&model](const StringC& id) { return model.IsItemIdExist(id); });
        model.m_item.m_strAnnotation3 = TLY::InventoryModelC::GetAnnotation(model.m_item.m_strItemID);
        model.m_item.m_bAnnotationsChanged = true;
    }
    return new NewPupDialogC(model, m_parent);
}

/// False when one of them belongs to something else already.
bool NewPupControllerC::TakeIds()
{
    PipelineModelC& model = GetPipelineModel();
    const auto& dialog = static_cast<const NewPupDialogC&>(*m_pItemDialog);
    const StringC pointId = dialog.GetPointIdLine()->GetStringInputCtrl()->GetString();
    if (!ABL::DBCommonFunctionsC::IsPointIdUsable(pointId)) {
        dialog.GetPointIdLine()->SetFocus();
        return false;
    }
    if (TLY::AskJob([&] { return !ODM::DbAbstractPointC::Find(model.GetJob(), pointId).IsNull(); })) {
        Tell(8529, M_PointIdExists);
        dialog.GetPointIdLine()->SetFocus();
        return false;
    }
    if (!model.GetItem(model.m_item.m_strItemID).IsNull()) {
        Tell(8530, M_ItemIdExists);
        dialog.GetItemIdLine()->SetFocus();
        return false;
    }
    // Goes to the model only after both ids have passed, so a refused entry leaves the former
    // proposal in place.
    model.m_strBatchPointId = pointId;
    return true;
}

void NewPupControllerC::OnF1Pressed()
{
    constexpr double shortest = 0.001;
    const auto& dialog = static_cast<const NewPupDialogC&>(*m_pItemDialog);
    ABL::CodeAttributeLineC* line = dialog.GetLengthLine();
    const ODM::DbVariantC value = line != nullptr ? line->GetAttributeValue() : ODM::DbVariantC();
    m_dPupLength = value.IsNull() ? 0.0 : ToMetres(value);
    // More than a millimetre of the joint must be left: of 12.0 m, a piece of 11.9 leaves 0.1 and
    // passes, one of 11.9995 leaves 0.0005 and is refused, as is a missing length. The rest itself
    // isn't checked, since it may use up the whole length.
    if (!m_parent.m_bIsRest && (value.IsNull() || m_parent.m_dLength - m_dPupLength <= shortest)) {
        Tell(8505, M_PupTooLong, GetPipelineModel().GetRoleName(CMI_JOINT_LENGTH), ToText(m_parent.m_dLength));
        if (line != nullptr) {
            line->SetFocus();
        }
        return;
    }
    if (TakeIds()) {
        TLY::ItemControllerC::OnF1Pressed();
    }
}

/// The joint is shorter already: nobody would miss the piece.
bool NewPupControllerC::ConfirmClose(bool leaving)
{
    if (!leaving || !m_parent.m_bIsRest) {
        return TLY::ItemControllerC::ConfirmClose(leaving);
    }
    return Ask(8549, M_RestWithoutPup, ToText(m_parent.m_dLength),
               TLY::AskJob([this] { return GetCallName(m_parent.m_joint); }));
}

// The base class closes first, while the model still holds the piece; then the reset puts the
// former item back.
void NewPupControllerC::OnControllerClosed(int exitCode)
{
    TLY::ItemControllerC::OnControllerClosed(exitCode);
    m_itemState.reset();
}

void NewPupControllerC::OnItemStored()
{
    KeepPlace(GetPipelineModel());
    // PointsControllerC reads and clears this to refresh its list.
    GetPipelineModel().m_bPupStored = true;
    Close(EC_KEY_CONT);
}

}  // namespace DCW
