#include "DCW_Item.h"

#include "ABL_PointCode.h"
#include "ABL_PointIdModel.h"
#include "API_Assert.h"
#include "CTT_Compare.h"
#include "DCW_Bends.h"
#include "DCW_ConfigModel.h"
#include "DCW_ItemDetails.h"
#include "DCW_ItemDialog.h"
#include "DCW_ItemState.h"
#include "DCW_KnownItem.h"
#include "DCW_MeasureLength.h"
#include "DCW_Message.h"
#include "DCW_NewPUP.h"
#include "DCW_WeldList.h"
#include "ODM_StoreWhole.h"
#include "TLY_AskJob.h"
#include "TLY_SamePlace.h"

namespace DCW {

ItemControllerC::ItemControllerC(PipelineModelC* model, ABL::SurveyModelC* surveyModel)
    : TLY::ItemControllerC(model, surveyModel), m_pointIds(ABL::PointIdModelC::IK_Measured, nullptr)
{
}

ItemControllerC::~ItemControllerC() = default;

PipelineModelC& ItemControllerC::GetPipelineModel() const
{
    return static_cast<PipelineModelC&>(*GetModel());
}

ItemDialogC& ItemControllerC::GetItemDialog() const
{
    return static_cast<ItemDialogC&>(*m_pItemDialog);
}

TLY::ItemDialogC* ItemControllerC::CreateItemDialog()
{
    PipelineModelC& model = GetPipelineModel();
    m_strOpeningItemId = model.m_strItemID;
    if (!model.m_refItemCodeInstance.IsNull()) {
        m_strOpeningCode = TLY::AskJob([&model] { return model.m_refItemCodeInstance->GetCode()->GetName(); });
    }
    // The points of a bend have no ids of their own, only the bend has one.
    const bool usesItemId = model.m_bUseItemId;
    model.m_bUseItemId = usesItemId && (!model.m_bend || model.m_bend->m_bItemOpen);
    auto* dialog = new ItemDialogC(model);
    model.m_bUseItemId = usesItemId;
    return dialog;
}

void ItemControllerC::OnItemStored()
{
    PipelineModelC& model = GetPipelineModel();
    KeepPlace(model);
    if (model.m_pWeldListIter != nullptr) {
        model.m_pWeldListIter->Update(model.m_refItemTP);
    }
    if (model.IsRole(GetItemDialog().GetCode(), CMI_GROUND_POINT)) {
        model.m_oCoverReference.Add(model.m_refItemTP);
    }
    StoreBend();
    m_bStored = true;
    m_bPupOffered = false;
    GoOn();
}

/// What belongs to the bend follows it: to its new id, or away when it was measured again.
void ItemControllerC::StoreBend()
{
    const PipelineModelC& model = GetPipelineModel();
    const auto& bend = model.m_bend;
    if (bend && bend->m_bItemOpen && bend->m_bAgain) {
        ODM::StoreWhole(model.GetJob(), "bend measured again", [&] {
            std::vector<ODM::DbTechnicalPointRefC> old = FindBendPoints(model, bend->m_strItemId);
            std::erase_if(old, [&bend](const ODM::DbTechnicalPointRefC& point) {
                return std::ranges::find(bend->m_points, point) != bend->m_points.end();
            });
            // A point that was measured again carries the new bend.
            if (const auto& former = bend->m_formerItem;
                !former.IsNull() && former.IsInDB() &&
                former->GetAbstractPoint() != model.m_refItemTP->GetAbstractPoint()) {
                old.push_back(former);
            }
            return DeleteBendPoints(old);
        });
    } else if (model.GetPipelineMainTask() == PMT_Items && model.IsBend(m_strOpeningCode) &&
               !m_strOpeningItemId.IsEmpty() && !model.m_strItemID.IsEmpty() &&
               m_strOpeningItemId != model.m_strItemID) {
        ODM::StoreWhole(model.GetJob(), "new id of a bend",
                        [&] { UpdateBendPoints(model, m_strOpeningItemId, model.m_strItemID); });
    }
}

void ItemControllerC::GoOn()
{
    PipelineModelC& model = GetPipelineModel();
    if (!std::exchange(m_bPupOffered, true) && CheckForPupCreation()) {
        return;
    }
    while (!model.m_jointUpdate && !model.m_jointCorrections.empty()) {
        const JointCorrectionT correction = model.m_jointCorrections.front();
        model.m_jointCorrections.pop_front();
        if (UpdateJointLengthAndCheckForPupCreation(correction)) {
            return;
        }
    }
    m_bStored = false;
    if (model.m_jointUpdate || model.m_bend) {
        if (!model.m_refBatchBaseTP.IsNull()) {
            TLY::TellPointStored(model.m_strBatchPointId);
        }
        Close(EC_KEY_CONT);  // one item, also at the place of another point
    } else {
        TLY::ItemControllerC::OnItemStored();
    }
}

bool ItemControllerC::CheckForPupCreation()
{
    const PipelineModelC& model = GetPipelineModel();
    const ConfigModelDataC& settings = model.GetSettings();
    const double cut = GetItemDialog().GetCutLength();
    if (!settings.m_bPromptForPUP || cut <= 0.0 || !CTT::IsGreaterEqual(cut, settings.m_dPUPLengthLimit) ||
        !model.HasRole(CMI_PUP) || !Ask(8506, M_JointShorter, model.GetRoleName(CMI_JOINT_LENGTH), ToText(cut)) ||
        !model.IsPupCodeHasJointLength()) {
        return false;
    }
    const StringC itemId = model.m_strItemID;
    OpenPup(model.m_refItemTP, itemId, GetItemDialog().GetValues(), cut, true);
    return true;
}

bool ItemControllerC::UpdateJointLengthAndCheckForPupCreation(const JointCorrectionT& correction)
{
    PipelineModelC& model = GetPipelineModel();
    const auto joint = TLY::AskJob([&] { return FindKnownItem(model, correction.m_strItemId); });
    if (!joint) {
        return false;
    }
    if (joint->m_point.IsNull()) {
        // So far only the office knows it. It gets a point here, where it ends.
        const ODM::DbTechnicalPointRefC place = model.m_refItemTP;
        m_pItemState = std::make_unique<ItemStateC>(model);
        model.m_jointUpdate = correction;
        model.m_refBatchBaseTP = place;
        model.m_refItemTP = {};
        model.m_strBatchPointId = TLY::AskJob([&place] { return place->GetName(); });
        model.m_pBatchPointIdGenerator = &m_pointIds;
        AddController(CTL_LengthUpdate, std::make_unique<ItemControllerC>(&model));
        VERIFY(SetActiveController(CTL_LengthUpdate, true));
        static_cast<ItemControllerC*>(GetController(CTL_LengthUpdate))->StoreCorrectedJoint();
        return true;
    }
    const StringC attribute = model.GetRoleName(CMI_JOINT_LENGTH);
    double cut = 0.0;
    const bool isStored = ODM::StoreWhole(model.GetJob(), "length of a joint", [&] {
        cut = GetJointLength(model, *joint).value_or(0.0) - correction.m_dLength;
        for (const auto& value : ABL::GetPointCode(joint->m_point)->GetAttributeInstances()) {
            if (value->GetDescriptor()->GetName() == attribute) {
                value->SetValue(ToAttribute(correction.m_dLength));
            }
        }
    });
    const ConfigModelDataC& settings = model.GetSettings();
    if (!isStored || !settings.m_bPromptForPUP || CTT::IsLessEqual(cut, settings.m_dPUPLengthLimit) ||
        !model.HasRole(CMI_PUP) || !Ask(8519, M_OtherJointShorter, attribute, correction.m_strItemId, ToText(cut)) ||
        !model.IsPupCodeHasJointLength()) {
        return false;
    }
    OpenPup(joint->m_point, correction.m_strItemId, joint->m_values, cut, true);
    return true;
}

/// Before anybody looks at it: whoever leaves the screen, or runs out of battery, has agreed to the new length.
void ItemControllerC::StoreCorrectedJoint()
{
    PipelineModelC& model = GetPipelineModel();
    if (StoreItem()) {
        m_bStored = true;
        KeepPlace(model);
        model.m_refBatchBaseTP = {};  // it has its point
        TLY::TellPointStored(model.m_strBatchPointId);
        Tell(8517, M_CheckCorrectedJoint, model.m_jointUpdate->m_strItemId);
    }
}

void ItemControllerC::OpenPup(const ODM::DbTechnicalPointRefC& joint, const StringC& itemId,
                              const std::vector<std::pair<StringC, StringC>>& values, double length, bool isRest)
{
    PipelineModelC& model = GetPipelineModel();
    m_pItemState = std::make_unique<ItemStateC>(model);
    AddController(CTL_NewPup,
                  std::make_unique<NewPupControllerC>(&model, PupParentT{joint, itemId, values, length, isRest}));
    VERIFY(SetActiveController(CTL_NewPup, true));
}

void ItemControllerC::OnF6Pressed()
{
    const StringC joint = GetItemDialog().GetFocusedJoint();
    if (!joint.IsEmpty()) {
        OpenItemDetails(*this, CTL_ItemDetails, GetPipelineModel(), joint, GetItemDialog().GetFocusedLabel());
    }
}

void ItemControllerC::OnSHF2Pressed()
{
    AddController(CTL_MeasureLength, std::make_unique<MeasureLengthControllerC>());
    VERIFY(SetActiveController(CTL_MeasureLength, true));
}

/// A piece is cut from the joint on the screen.
void ItemControllerC::OnSHF3Pressed()
{
    constexpr double shortest = 0.002;
    const PipelineModelC& model = GetPipelineModel();
    const double length = GetItemDialog().GetOriginalLength().value_or(0.0);
    if (length < shortest) {
        Tell(8507, M_JointWithoutLength, model.GetRoleName(CMI_JOINT_LENGTH));
    } else if (GetItemDialog().ValidateItem() && model.IsPupCodeHasJointLength()) {
        OpenPup(model.m_refItemTP, model.m_strItemID, GetItemDialog().GetValues(), length, false);
    }
}

void ItemControllerC::OnActiveControllerClosed(int id, int exitCode)
{
    PipelineModelC& model = GetPipelineModel();
    const ControllerC* child = GetController(id);
    double length = 0.0;
    if (id == CTL_MeasureLength) {
        length = static_cast<const MeasureLengthControllerC*>(child)->GetLength();
    } else if (id == CTL_NewPup) {
        length = static_cast<const NewPupControllerC*>(child)->GetPupLength();
    }
    m_pItemState.reset();
    TLY::ItemControllerC::OnActiveControllerClosed(id, exitCode);
    switch (id) {
        case CTL_MeasureLength:
            if (exitCode == EC_KEY_CONT) {
                GetItemDialog().SetJointLength(length);
            }
            GetItemDialog().FocusJointLength();
            break;
        case CTL_LengthUpdate:
            model.m_jointUpdate.reset();
            GoOn();
            break;
        case CTL_NewPup:
            if (m_bStored) {
                GoOn();
            } else if (exitCode == EC_KEY_CONT) {
                GetItemDialog().SetJointLength(*GetItemDialog().GetOriginalLength() - length);
                if (StoreItem()) {
                    GetItemDialog().AcceptLength();
                }
            }
            break;
        default:
            break;
    }
}

bool ItemControllerC::ConfirmClose(bool leaving)
{
    if (leaving && GetPipelineModel().m_jointUpdate && m_bStored && !std::exchange(m_bPupOffered, true) &&
        CheckForPupCreation()) {
        return false;  // the rest of the joint comes first
    }
    const auto& bend = GetPipelineModel().m_bend;
    return !leaving || !bend || bend->m_points.empty() || Ask(8545, M_BendUnfinished, bend->m_strItemId);
}

void ItemControllerC::OnControllerClosed(int exitCode)
{
    if (!GetPipelineModel().m_jointUpdate) {
        GetPipelineModel().m_jointCorrections.clear();
    }
    TLY::ItemControllerC::OnControllerClosed(exitCode);
}

}  // namespace DCW
