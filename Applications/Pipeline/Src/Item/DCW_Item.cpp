/*
 * Runs the screen of one pipeline item: what follows when the item is stored, and the child
 * screens that its keys open. Storing updates the weld list and the cover reference, replaces a
 * bend that was measured again, and then works through the cut joints one screen at a time before
 * Finish ends the item. The child screens for measuring and for a new PUP give back a length,
 * which goes into the dialog when they close.
 */
#include "DCW_Item.h"

#include "ABL_PointCode.h"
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

namespace DCW {

ItemControllerC::ItemControllerC(PipelineModelC* model, ABL::SurveyModelC* surveyModel)
    : TLY::ItemControllerC(model, surveyModel)
{
}

PipelineModelC& ItemControllerC::GetPipelineModel() const
{
    // The cast holds because the constructor takes a PipelineModelC.
    return static_cast<PipelineModelC&>(*GetModel());
}

ItemDialogC& ItemControllerC::GetItemDialog() const
{
    // An override of CreateItemDialog has to return an ItemDialogC or a class derived from it, or
    // this cast is wrong.
    return static_cast<ItemDialogC&>(*m_pItemDialog);
}

TLY::ItemDialogC* ItemControllerC::CreateItemDialog()
{
    return new ItemDialogC(GetPipelineModel());
}

void ItemControllerC::OnItemStored()
{
    PipelineModelC& model = GetPipelineModel();
    KeepPlace(model);
    if (model.m_pWeldListIter != nullptr) {
        model.m_pWeldListIter->Update(model.m_refItemTP);
    }
    const ODM::DbTechnicalPointRefC& former = model.m_item.m_refItemIdOwnerTP;
    // A former owner of the id that has lost its code can't be a ground point any longer, so the
    // cover reference is told before the new point is entered.
    if (!former.IsNull() && TLY::AskJob([&former] { return ABL::GetPointCode(former).IsNull(); })) {
        model.m_oCoverReference.Update(former, false);
    }
    model.m_oCoverReference.Update(model.m_refItemTP, model.IsRole(GetItemDialog().GetCode(), CMI_GROUND_POINT));
    ReplaceBend();
    // If a screen opens for a cut joint, Finish has to wait: it is called from
    // OnActiveControllerClosed after the last of them. A bend skips the cut joints.
    if (model.m_bend || !GoOnWithCutJoints(*this, CTL_LengthUpdate, model)) {
        Finish();
    }
}

void ItemControllerC::ReplaceBend()
{
    const PipelineModelC& model = GetPipelineModel();
    const auto& bend = model.m_bend;
    if (!bend || !bend->m_bItemOpen || !bend->m_bAgain) {
        return;
    }
    ODM::StoreWhole(model.GetJob(), "bend measured again", [&] {
        std::vector<ODM::DbTechnicalPointRefC> old = FindBendPoints(model, bend->m_strItemId);
        // What remains are the points stored under the bend's id that don't belong to the new
        // measurement.
        std::erase_if(old, [&bend](const ODM::DbTechnicalPointRefC& point) {
            return std::ranges::find(bend->m_points, point) != bend->m_points.end();
        });
        for (ODM::DbTechnicalPointRefC& point : old) {
            const auto hasItsId = [&point](const ODM::DbTechnicalPointRefC& each) {
                return each->GetAbstractPoint() == point->GetAbstractPoint();
            };
            // If a new point has the same abstract point, the old technical point alone is listed,
            // so that the new one isn't reached through their mean.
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
}

void ItemControllerC::Finish()
{
    const PipelineModelC& model = GetPipelineModel();
    if (model.m_bend) {
        Close(EC_KEY_CONT);  // one item, also at the place of another point
    } else {
        // OnItemStored doesn't call the base class itself, so its part is done here, after the
        // screens for the cut joints.
        TLY::ItemControllerC::OnItemStored();
    }
}

void ItemControllerC::OnF6Pressed()
{
    // The text is empty when the cursor isn't in a field for a joint id, or when that field is
    // empty.
    const StringC joint = GetItemDialog().GetFocusedJoint();
    if (!joint.IsEmpty()) {
        OpenItemDetails(*this, CTL_ItemDetails, GetPipelineModel(), joint, GetItemDialog().GetFocusedLabel());
    }
}

void ItemControllerC::OnSHF2Pressed()
{
    // The measured length is fetched in OnActiveControllerClosed.
    Open(CTL_MeasureLength, std::make_unique<MeasureLengthControllerC>());
}

/// A piece is cut from the joint on the screen.
void ItemControllerC::OnSHF3Pressed()
{
    constexpr double shortest = 0.002;
    PipelineModelC& model = GetPipelineModel();
    // This is the length before the user typed another one. A joint without any counts as 0.0 and
    // is refused like one of 0.001, while 0.002 is enough.
    const double length = GetItemDialog().GetOriginalLength().value_or(0.0);
    if (length < shortest) {
        Tell(8507, M_JointWithoutLength, model.GetRoleName(CMI_JOINT_LENGTH));
    } else if (GetItemDialog().ValidateItem() && model.IsPupCodeHasJointLength()) {
        // The item is validated before the PUP screen opens, because it is stored at once when
        // that screen is confirmed.
        Open(CTL_NewPup,
             std::make_unique<NewPupControllerC>(&model, PupParentT{model.m_refItemTP, model.m_item.m_strItemID,
                                                                    GetItemDialog().GetValues(), length, false}));
    }
}

void ItemControllerC::OnActiveControllerClosed(int id, int exitCode)
{
    // The length is read from the child before the base class handles the closing, and the child
    // isn't touched after that.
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
            // The cursor goes back to the length after a cancelled measurement, too.
            GetItemDialog().FocusJointLength();
            break;
        case CTL_LengthUpdate:
            // Another entry may open the next screen under the same id, which leads back to this
            // case. Finish follows when there is none.
            if (!OnCutJointClosed(*this, CTL_LengthUpdate, GetPipelineModel())) {
                Finish();
            }
            break;
        case CTL_NewPup:
            if (exitCode == EC_KEY_CONT) {
                // The joint is shortened before it is stored. If the PUP screen was cancelled, the
                // joint keeps its length and isn't stored.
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
    // The question about the unfinished bend needs a bend with at least one point and a user who
    // is leaving. Any other case is left to the base class.
    if (!leaving || !bend || bend->m_points.empty()) {
        return TLY::ItemControllerC::ConfirmClose(leaving);
    }
    return Ask(8545, M_BendUnfinished, bend->m_strItemId);
}

}  // namespace DCW
