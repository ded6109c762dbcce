#include "DCW_Item.h"

#include "ABL_PointPlace.h"
#include "API_Assert.h"
#include "DCW_Bends.h"
#include "DCW_CutJoints.h"
#include "DCW_ItemDetails.h"
#include "DCW_ItemDialog.h"
#include "DCW_MeasureLength.h"
#include "DCW_Message.h"
#include "DCW_NewPUP.h"
#include "DCW_WeldList.h"
#include "ODM_StoreWhole.h"
#include "TLY_AskJob.h"
#include "TLY_ItemId.h"

namespace DCW {

ItemControllerC::ItemControllerC(PipelineModelC* model, ABL::SurveyModelC* surveyModel)
    : TLY::ItemControllerC(model, surveyModel)
{
}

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
    m_strOpeningItemId = model.m_item.m_strItemID;
    if (!model.m_item.m_refItemCodeInstance.IsNull()) {
        m_strOpeningCode = TLY::AskJob([&model] { return model.m_item.m_refItemCodeInstance->GetCode()->GetName(); });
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
    model.m_oCoverReference.Update(model.m_refItemTP, model.IsRole(GetItemDialog().GetCode(), CMI_GROUND_POINT));
    StoreBend();
    RenameInWelds();
    if (model.m_bend || !GoOnWithCutJoints(*this, CTL_LengthUpdate, model)) {
        Finish();
    }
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
            for (ODM::DbTechnicalPointRefC& point : old) {
                const auto hasItsId = [&point](const ODM::DbTechnicalPointRefC& each) {
                    return each->GetAbstractPoint() == point->GetAbstractPoint();
                };
                if (std::ranges::none_of(bend->m_points, hasItsId)) {
                    point = ABL::FindMeanOrSelf(point);  // with all checks of it
                }
            }
            // A point that was measured again carries the new bend.
            if (const auto& former = bend->m_formerItem;
                !former.IsNull() && former.IsInDB() &&
                former->GetAbstractPoint() != model.m_refItemTP->GetAbstractPoint()) {
                old.push_back(former);
            }
            return DeleteBendPoints(old);
        });
    } else if (model.GetPipelineMainTask() == PMT_Items && model.IsBend(m_strOpeningCode) &&
               !m_strOpeningItemId.IsEmpty() && !model.m_item.m_strItemID.IsEmpty() &&
               m_strOpeningItemId != model.m_item.m_strItemID) {
        ODM::StoreWhole(model.GetJob(), "new id of a bend",
                        [&] { UpdateBendPoints(model, m_strOpeningItemId, model.m_item.m_strItemID); });
    }
}

/// They may have meant another joint all the time, whose id this one had by mistake: only the user knows.
void ItemControllerC::RenameInWelds()
{
    PipelineModelC& model = GetPipelineModel();
    const StringC from = m_strOpeningItemId;
    const StringC to = model.m_item.m_strItemID;
    const bool isPipe = model.IsJointOrPup(m_strOpeningCode) || model.IsBend(m_strOpeningCode);
    if (model.GetPipelineMainTask() != PMT_Items || !isPipe || from.IsEmpty() || to.IsEmpty() ||
        TLY::FoldItemId(from) == TLY::FoldItemId(to)) {
        return;
    }
    const auto welds = FindWeldsOf(model, from);
    // Welds that name the new id, too, tell the two joints apart. One may lie between both.
    if (!welds.empty() && FindWeldsOf(model, to).empty() && Ask(8550, M_WeldsNameOldId, from, JoinIds(welds), to)) {
        ODM::StoreWhole(model.GetJob(), "new id of a joint", [&] {
            std::ranges::for_each(welds, [&](const auto& weld) { RenameJoint(model, *weld, from, to); });
        });
    }
}

void ItemControllerC::Finish()
{
    const PipelineModelC& model = GetPipelineModel();
    if (model.m_bend) {
        Close(EC_KEY_CONT);  // one item, also at the place of another point
    } else {
        TLY::ItemControllerC::OnItemStored();
    }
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
    Open(CTL_MeasureLength, std::make_unique<MeasureLengthControllerC>());
}

/// A piece is cut from the joint on the screen.
void ItemControllerC::OnSHF3Pressed()
{
    constexpr double shortest = 0.002;
    PipelineModelC& model = GetPipelineModel();
    const double length = GetItemDialog().GetOriginalLength().value_or(0.0);
    if (length < shortest) {
        Tell(8507, M_JointWithoutLength, model.GetRoleName(CMI_JOINT_LENGTH));
    } else if (GetItemDialog().ValidateItem() && model.IsPupCodeHasJointLength()) {
        Open(CTL_NewPup,
             std::make_unique<NewPupControllerC>(&model, PupParentT{model.m_refItemTP, model.m_item.m_strItemID,
                                                                    GetItemDialog().GetValues(), length, false}));
    }
}

void ItemControllerC::OnActiveControllerClosed(int id, int exitCode)
{
    const ControllerC* child = GetController(id);
    double length = 0.0;
    if (id == CTL_MeasureLength) {
        length = static_cast<const MeasureLengthControllerC*>(child)->GetLength();
    } else if (id == CTL_NewPup) {
        length = static_cast<const NewPupControllerC*>(child)->GetPupLength();
    }
    TLY::ItemControllerC::OnActiveControllerClosed(id, exitCode);
    switch (id) {
        case CTL_MeasureLength:
            if (exitCode == EC_KEY_CONT) {
                GetItemDialog().SetJointLength(length);
            }
            GetItemDialog().FocusJointLength();
            break;
        case CTL_LengthUpdate:
            if (!OnCutJointClosed(*this, CTL_LengthUpdate, GetPipelineModel())) {
                Finish();
            }
            break;
        case CTL_NewPup:
            if (exitCode == EC_KEY_CONT) {
                GetItemDialog().CutOff(length);
                StoreItem();
            }
            break;
        default:
            break;
    }
}

bool ItemControllerC::ConfirmClose(bool leaving)
{
    const auto& bend = GetPipelineModel().m_bend;
    if (!leaving || !bend || bend->m_points.empty()) {
        return TLY::ItemControllerC::ConfirmClose(leaving);
    }
    return Ask(8545, M_BendUnfinished, bend->m_strItemId);
}

}  // namespace DCW
