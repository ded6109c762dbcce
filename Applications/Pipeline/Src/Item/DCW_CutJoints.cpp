/*
 * Keeps a list, in the job itself, of what is still to be done for joints that a weld check or a
 * cut has changed. CorrectJoint and AddRest put entries on it, each a point result of the joint
 * concerned. GoOnWithCutJoints takes the first entry and opens the screen that deals with it, and
 * OnCutJointClosed removes that entry and goes on to the next. An entry stays in the job while its
 * screen is open, so the list moves on by removal alone.
 */
#include "DCW_CutJoints.h"

#include "ABL_IdGenerator.h"
#include "ABL_PointCode.h"
#include "ABL_PointIdModel.h"
#include "ABL_PointPlace.h"
#include "CTT_Compare.h"
#include "DCW_ConfigModel.h"
#include "DCW_Item.h"
#include "DCW_ItemDialog.h"
#include "DCW_KnownItem.h"
#include "DCW_Message.h"
#include "DCW_Model.h"
#include "DCW_NewPUP.h"
#include "ODM_DbPointResult.h"
#include "ODM_StoreWhole.h"
#include "TLY_AskJob.h"
#include "TLY_SamePlace.h"

#include <string_view>

namespace DCW {
namespace {

// What is left to do is a result of the joint under a record of its own. Jobs hold these names: do not change them.
constexpr const char* RECORD = "Cut joints";
// The joint got its point from MakeJoint and is shown to the user once in a dialog of its own.
constexpr std::string_view LOOK = "look";
// The joint has become shorter. The entry holds the missing length under LENGTH, from which a PUP
// can be made.
constexpr std::string_view REST = "rest";
constexpr const char* LENGTH = "_Length";  // metres

ODM::DbPointResultRefC Add(const ODM::DbTechnicalPointRefC& joint, std::string_view what)
{
    ODM::DbDatabaseC* job = joint.GetDatabase();
    auto record = ODM::DbApplicationC::Find(job, RECORD, APP_ID);
    // The record is created with the first entry, so a job without cut joints doesn't get one.
    if (record.IsNull()) {
        record = ODM::DbApplicationC::Create(job, RECORD, ODM::DbApplicationC::RK_OwnResults, APP_ID);
    }
    // data() hands over no length, so a name passed in here has to end with a null character, as
    // the literals LOOK and REST do.
    return ODM::DbPointResultC::Create(job, what.data(), record, joint);
}

ODM::DbPointResultRefC FindFirst(ODM::DbDatabaseC* job)
{
    const auto record = ODM::DbApplicationC::Find(job, RECORD, APP_ID);
    // A job without the record has nothing left to do, which callers see as a null reference.
    return record.IsNull() ? ODM::DbPointResultRefC() : record->GetPointResults().Query().Get();
}

/// False when it stays in the job, which is told.
bool Remove(const ODM::DbPointResultRefC& left)
{
    return ODM::StoreWhole(left.GetDatabase(), "what is left of a joint", [&left] { left->Delete(); });
}

/// With what the office knows of it.
ODM::DbTechnicalPointRefC MakeJoint(const KnownItemT& joint, const ODM::DbTechnicalPointRefC& place)
{
    ODM::DbDatabaseC* job = place.GetDatabase();
    const ABL::IdGeneratorC ids(ABL::PointIdModelC::IK_Measured, nullptr);
    StringC pointId = place->GetName();
    // The search starts with the name of the place itself. While a point of that name is in the
    // job the next id is tried, until one is free or GetNext has none to give.
    while (!pointId.IsEmpty() && !ODM::DbAbstractPointC::Find(job, pointId).IsNull()) {
        pointId = ids.GetNext(pointId);
    }
    if (pointId.IsEmpty()) {  // nothing comes after "10z"
        pointId = TLY::FindFreePointId(job, ids, TruncateToPointIdSize(place->GetName() + L"_1"));
    }
    // CorrectJoint takes the null point as a sign to give up, before anything has been stored for
    // the joint.
    if (pointId.IsEmpty()) {
        return {};
    }
    const auto point = TLY::CreateBatchPoint(place, pointId);
    TLY::InventoryModelC::SetItemId(*point, joint.m_strItemId);
    ABL::AttributeValuesT values;
    for (const auto& attribute : ODM::DbCodeDescriptorC::Find(job, joint.m_strCode)->GetAttributeDescriptors()) {
        const StringC text = joint.GetValue(attribute->GetName());
        // An attribute of which nothing is known gets a null value instead of a parsed empty text,
        // so the list has one entry for each descriptor of the code.
        values.emplace_back(
            attribute, text.IsEmpty() ? ODM::DbVariantC() : ABL::ParseAttributeValue(text, attribute->GetValueType()));
    }
    ABL::StorePointCode(point, joint.m_strCode, values);
    CopyPointRecord(place, point);
    // This entry makes GoOnWithCutJoints open the new point after the weld has been stored.
    Add(point, LOOK);
    return point;
}

/// What is known of the joint can be changed, but not which one it is, and how long.
class CorrectedJointDialogC : public ItemDialogC {
public:
    using ItemDialogC::ItemDialogC;

    void OnInitDialog() override
    {
        // FixJoint passes over controls that don't exist, so it has to come after the base class
        // has set up the dialog.
        ItemDialogC::OnInitDialog();
        FixJoint();
    }
};

class CorrectedJointControllerC : public ItemControllerC {
public:
    // The item state is made from the model before the body turns the model to the joint, and is
    // given up once the base class has handled the closing. The order matters, as both screens
    // work on the same model.
    CorrectedJointControllerC(PipelineModelC* model, const ODM::DbTechnicalPointRefC& joint)
        : ItemControllerC(model), m_itemState(std::in_place, *model)
    {
        model->m_refItemTP = joint;
        // Without a batch point the dialog works with the joint's own point, see GetMeasuredPoint
        // and LosesCode.
        model->m_refBatchBaseTP = {};
    }

    void OnControllerClosed(int exitCode) override
    {
        ItemControllerC::OnControllerClosed(exitCode);
        m_itemState.reset();
    }

private:
    TLY::ItemDialogC* CreateItemDialog() override { return new CorrectedJointDialogC(GetPipelineModel()); }
    void OnItemStored() override { Close(EC_KEY_CONT); }  // what else is left is the affair of the screen below

    std::optional<TLY::ItemStateC> m_itemState;
};

// The question names the point when the joint isn't the one on the screen. The code of the PUP is
// checked after the user has agreed, and a false result for either reason makes the caller drop
// the entry.
bool CheckForPupCreation(const PipelineModelC& model, const KnownItemT& joint, double length)
{
    const StringC attribute = model.GetRoleName(CMI_JOINT_LENGTH);
    const bool isOnScreen = joint.m_point == model.m_refItemTP;
    return (isOnScreen ? Ask(8506, M_JointShorter, attribute, ToText(length))
                       : Ask(8519, M_OtherJointShorter, attribute, GetCallName(joint.m_point), ToText(length))) &&
           model.IsPupCodeHasJointLength();
}

}  // namespace

void CorrectJoint(const PipelineModelC& model, const JointCorrectionT& correction,
                  const ODM::DbTechnicalPointRefC& weld)
{
    const auto joint = FindKnownItem(model, correction.m_strItemId);
    if (!joint) {
        return;
    }
    // A joint that is known without a point gets one at the weld.
    const auto point = joint->m_point.IsNull() ? MakeJoint(*joint, weld) : joint->m_point;
    if (point.IsNull()) {
        return;  // there is no id left for it
    }
    for (const auto& value : ABL::GetPointCode(point)->GetAttributeInstances()) {
        if (value->GetDescriptor()->GetName() == model.GetRoleName(CMI_JOINT_LENGTH)) {
            value->SetValue(ToAttribute(correction.m_dLength));
        }
    }
    // With 12.0 known and 9.5 corrected, 2.5 is left over. An unknown length counts as 0.0 and
    // gives a negative rest, which a limit above zero keeps off the list.
    AddRest(model, point, GetJointLength(model, *joint).value_or(0.0) - correction.m_dLength);
}

void AddRest(const PipelineModelC& model, const ODM::DbTechnicalPointRefC& joint, double length)
{
    const ConfigModelDataC& settings = model.GetSettings();
    // With a limit of 1.0, a rest of 2.5 is entered and one of 0.4 is dropped.
    if (settings.m_bPromptForPUP && CTT::IsGreaterEqual(length, settings.m_dPUPLengthLimit) && model.HasRole(CMI_PUP)) {
        ODM::DbGenericResultAccessorC record;
        record.Attach(*Add(joint, REST));
        record.SetValue(LENGTH, length);
    }
}

// Returns true when a screen was opened, and the caller then has to wait for it to close. False
// means that the caller can finish: the list is empty, or an entry could not be removed.
bool GoOnWithCutJoints(GUI::ControllerC& screen, int childId, PipelineModelC& model)
{
    return TLY::AskJob([&] {
        // The list is asked anew in each round, since the entry before has been deleted by then.
        for (auto left = FindFirst(model.GetJob()); !left.IsNull(); left = FindFirst(model.GetJob())) {
            const KnownItemT joint = ReadItemOfPoint(ABL::FindMeanOrSelf(left->GetTechnicalPoint()));
            if (left->GetRoleName() == LOOK) {
                screen.Open(childId, std::make_unique<CorrectedJointControllerC>(&model, joint.m_point));
                TLY::TellPointStored(joint.m_point->GetName());
                Tell(8517, M_CheckCorrectedJoint, joint.m_strItemId);
                return true;
            }
            ODM::DbVariantC length;
            ODM::DbGenericResultAccessorC(left->GetGenericResult()).GetValue(LENGTH, length);
            // Whoever declines the PUP is done with this rest, so the entry is removed below and
            // the loop goes on.
            if (CheckForPupCreation(model, joint, length.GetDoubleVal())) {
                screen.Open(childId, std::make_unique<NewPupControllerC>(
                                         &model, PupParentT{joint.m_point, joint.m_strItemId, joint.m_values,
                                                            length.GetDoubleVal(), true}));
                return true;
            }
            // An entry that stays in the job would come up first again, and the loop would not
            // end.
            if (!Remove(left)) {
                return false;
            }
        }
        return false;
    });
}

bool OnCutJointClosed(GUI::ControllerC& screen, int childId, PipelineModelC& model)
{
    // The first entry is taken to be the one whose screen has just closed. It goes however that
    // screen was left, so a cancelled PUP isn't offered again.
    const auto done = TLY::AskJob([&model] { return FindFirst(model.GetJob()); });
    return (done.IsNull() || Remove(done)) && GoOnWithCutJoints(screen, childId, model);
}

}  // namespace DCW
