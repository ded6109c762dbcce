/*
 * Adds to the general item dialog what pipelines need: fixed ids and codes for bends, values
 * filled in for welds and loose ends, and keys that depend on the focused field. It remembers the
 * length a joint had before the user changed it, so that a cut can be told from the difference.
 * ValidateItem has to run before StoreItem, because it collects the corrected joints and the welds
 * to rename, which StoreItem then writes. What is left of shortened joints goes into the job
 * through AddRest and CorrectJoint.
 */
#include "DCW_ItemDialog.h"

#include "ABL_CodeAttributeLine.h"
#include "ABL_PointCode.h"
#include "ABL_PointPlace.h"
#include "ABL_RangeletHelper.h"
#include "DCW_Bends.h"
#include "DCW_CutJoints.h"
#include "DCW_KnownItem.h"
#include "DCW_Message.h"
#include "DCW_Util.h"
#include "DCW_WeldChecks.h"
#include "DCW_WeldList.h"
#include "GUI_EditStringCtrl.h"
#include "GUI_EditValueCtrl.h"
#include "TLY_AskJob.h"
#include "TLY_ItemId.h"

#include <cmath>

namespace DCW {
namespace {

void Fix(GUI::CtrlC* ctrl)
{
    // Null is accepted, so callers can pass the result of a search for a line that the code may
    // not have.
    if (ctrl != nullptr) {
        static_cast<GUI::BaseCtrlC*>(ctrl)->SetCtrlState(GUI::CS_FocusUnable);
    }
}

bool IsSamePlace(const ODM::DbTechnicalPointRefC& one, const ODM::DbTechnicalPointRefC& other)
{
    // Plan distance and height are compared separately with the same limit. If either point has no
    // place, they don't count as the same.
    const auto a = FindPlace(one);
    const auto b = FindPlace(other);
    return a && b && GMP::PlanDistance(*a, *b) <= ABL::FAR_FROM_MEAN &&
           std::abs(a->GetZ() - b->GetZ()) <= ABL::FAR_FROM_MEAN;
}

}  // namespace

/// The points of a bend have no ids of their own, only the bend has one.
ItemDialogC::ItemDialogC(PipelineModelC& model)
    : TLY::ItemDialogC(model, model.m_bUseItemId && (!model.m_bend || model.m_bend->m_bItemOpen)), m_pipeline(model)
{
    enum HelpIdT { HI_Item = 208, HI_BendPoint = 219, HI_BendItem = 221 };
    if (model.m_bend) {
        const bool isItem = model.m_bend->m_bItemOpen;
        SetTitle(StringC(APP_ID, isItem ? TX_BendItem : TX_BendPoint));
        SetHelpId(isItem ? HI_BendItem : HI_BendPoint, APP_ID);
    } else if (model.m_refBatchBaseTP.IsNull()) {
        // On a batch point that isn't part of a bend, the help id is left as the base class has
        // it.
        SetHelpId(HI_Item, APP_ID);
    }
    SetKey(F6, StringC(APP_ID, K_DCW_DETAILS_TOK));
    SetKey(SHIFT_F2, StringC(APP_ID, TX_MeasureLength));
    SetKey(SHIFT_F3, StringC(APP_ID, TX_NewPup));
    for (const int key : {F6, SHIFT_F2, SHIFT_F3}) {
        ShowKey(key, false);  // each goes with one field
    }
}

void ItemDialogC::OnInitDialog()
{
    TLY::ItemDialogC::OnInitDialog();
    // The bend as an item has its id and code fixed, and the code comes from its role. A single
    // point of the bend gets just a fixed code.
    if (const auto& bend = m_pipeline.m_bend; bend && bend->m_bItemOpen) {
        ShowFixedItemId(bend->m_strItemId);
        ShowFixedCode(m_pipeline.GetRoleName(static_cast<RoleT>(bend->m_iRole)));
    } else if (bend) {
        ShowFixedCode(m_pipeline.GetRoleName(CMI_BEND_POINT));
    }
}

void ItemDialogC::ShowFixedCode(const StringC& code)
{
    ShowCode(code);
    Fix(GetCtrl(LN_Code));
}

void ItemDialogC::ShowFixedItemId(const StringC& itemId)
{
    EnterItemId(itemId);
    Fix(m_pItemId);
}

void ItemDialogC::FixJoint()
{
    Fix(m_pItemId);
    Fix(GetCtrl(LN_Code));
    Fix(FindLine(CMI_JOINT_LENGTH));
}

/// A joint that was cut stays as short, whichever of the office's it turns out to be. Only the user knows whether it
/// was cut, or has its length from other data.
void ItemDialogC::TakeOverData(const TLY::DataItemT& item)
{
    // A length counts as the joint's own when it differs from the one last given by an item and
    // the stored point has its own length, too.
    const std::optional<double> length = GetJointLength();
    const bool hasOwnLength = length && length != m_givenLength && !GetPoint().IsNull() &&
                              TLY::AskJob([this] { return HasOwnLength(m_pipeline, ReadItemOfPoint(GetPoint())); });
    // The base class may change the code, and OnCodeChanged would then overwrite the original
    // length.
    const std::optional<double> original = m_originalLength;
    TLY::ItemDialogC::TakeOverData(item);
    const std::optional<double> given = m_givenLength = GetJointLength();
    // Lengths are compared as they are shown, so a difference that the user couldn't see raises no
    // question.
    const bool differs = hasOwnLength && (!given || ToText(*given) != ToText(*length));
    // Without a given length the own one is kept unasked. With 12.0 given and 9.5 of its own, the
    // user decides.
    if (differs && (!given || Ask(8551, M_KeepLength, item.m_strItemId, ToText(*given), ToText(*length)))) {
        SetJointLength(*length);
        // If 12.0 stayed here as the original beside a kept 9.5, StoreItem would enter the 2.5
        // between them as a rest.
        m_originalLength = original;
    }
}

void ItemDialogC::OfferItemId()
{
    if (!m_pipeline.m_bend) {
        TLY::ItemDialogC::OfferItemId();
    }
}

/// Whoever chose an item for a bend has agreed already.
bool ItemDialogC::MayTakeItemIdFrom(const ODM::DbTechnicalPointRefC& owner)
{
    return m_pipeline.m_bend || TLY::ItemDialogC::MayTakeItemIdFrom(owner);
}

/// The ground stays where it is, whatever its id was.
bool ItemDialogC::GoesWithItemId(const ODM::DbTechnicalPointRefC& owner) const
{
    return !m_pipeline.IsRole(ReadItemOfPoint(owner).m_strCode, CMI_GROUND_POINT);
}

/// Ground keeps its code without its id, unless it was this item: measured anew, or a pipe that was called ground.
bool ItemDialogC::LosesCode(const ODM::DbTechnicalPointRefC& owner) const
{
    // On a batch point, ground keeps its code even at the same place.
    const bool isMeasured = m_pipeline.m_refBatchBaseTP.IsNull();
    return GoesWithItemId(owner) ||
           (isMeasured && (m_pipeline.IsRole(GetCode(), CMI_GROUND_POINT) || IsSamePlace(owner, GetPoint())));
}

/// Of an item at the same place that of the point there.
ODM::DbTechnicalPointRefC ItemDialogC::GetMeasuredPoint() const
{
    return GetPoint().IsNull() ? m_pipeline.m_refBatchBaseTP : GetPoint();
}

ABL::CodeAttributeLineC* ItemDialogC::FindLine(RoleT attribute) const
{
    const StringC name = m_pipeline.GetRoleName(attribute);
    // A role without a name in the settings has no line, so there is no search for an empty name.
    return name.IsEmpty() ? nullptr : FindCodeAttributeComboline(name);
}

StringC ItemDialogC::GetText(RoleT attribute) const
{
    const ABL::CodeAttributeLineC* line = FindLine(attribute);
    const ODM::DbVariantC value = line != nullptr ? line->GetAttributeValue() : ODM::DbVariantC();
    return value.IsNull() ? StringC() : ABL::FormatAttributeValue(value);
}

void ItemDialogC::EnterText(RoleT attribute, const StringC& text)
{
    ABL::CodeAttributeLineC* line = FindLine(attribute);
    // A value that is there already stays, whether it was typed or stored. Filling in can
    // therefore be repeated without loss.
    if (line != nullptr && !text.IsEmpty() && line->GetAttributeValue().IsNull()) {
        line->EnterValue(text);
    }
}

void ItemDialogC::OnCodeChanged()
{
    TLY::ItemDialogC::OnCodeChanged();
    const bool isSurvey = m_pipeline.GetPipelineMainTask() == PMT_Survey;
    const StringC code = GetCode();
    const bool isWeld = m_pipeline.IsRole(code, CMI_WELD);
    if (ABL::CodeAttributeLineC* length = FindCodeAttributeComboline(m_pipeline.GetLengthAttribute(code))) {
        length->SetLength();
    }
    if (isWeld) {
        if (isSurvey) {
            FillJoint();
        }
        const ODM::DbCodeInstanceRefC& stored = m_pipeline.m_item.m_refItemCodeInstance;
        const auto wasWeld = [&] {
            return m_pipeline.IsRole(TLY::AskJob([&] { return stored->GetCode()->GetName(); }), CMI_WELD);
        };
        // Outside the survey, an item that was stored as a weld keeps its stored depth. The code
        // is read from the job after the null check, since wasWeld needs a stored instance.
        if (isSurvey || stored.IsNull() || !wasWeld()) {
            FillCover();
        }
    } else if (isSurvey && m_pipeline.IsRole(code, CMI_LOOSE_END)) {
        FillLooseEnd();
    } else if (m_pipeline.m_bend && m_pipeline.IsRole(code, CMI_BEND_POINT)) {
        EnterText(CMI_BEND_POINT_BEND_ID, m_pipeline.m_bend->m_strItemId);
    }
    // Taken after the lines have been filled, so it is the length that came with the item.
    // StoreItem compares with it to find out how much was cut off.
    m_originalLength = GetJointLength();
    ShowFieldKeys();
}

void ItemDialogC::FillJoint()
{
    // Both joint fields have to be empty: if one is filled, the user or the stored item has
    // decided already, and the open joint of the last weld could end up on the wrong side.
    if (m_pipeline.m_pWeldListIter != nullptr && m_pipeline.m_item.m_strItemData.IsEmpty() &&
        GetText(CMI_WELD_JOINT_BEHIND).IsEmpty() && GetText(CMI_WELD_JOINT_AHEAD).IsEmpty()) {
        const auto [location, joint, isAhead] = m_pipeline.m_pWeldListIter->FindOpenJointOfLastWeld();
        EnterText(CMI_WELD_LOCATION, location);
        EnterText(isAhead ? CMI_WELD_JOINT_AHEAD : CMI_WELD_JOINT_BEHIND, joint);
    }
}

void ItemDialogC::FillCover()
{
    ABL::CodeAttributeLineC* cover = FindLine(CMI_WELD_DEPTH_OF_COVER);
    const ODM::DbTechnicalPointRefC point = GetMeasuredPoint();
    if (cover == nullptr || cover->GetFloatInputCtrl() == nullptr || point.IsNull()) {
        return;
    }
    // A depth that can be computed replaces the value in the line and is fixed. If there is none,
    // the line stays open for typing.
    if (const std::optional<double> depth = m_pipeline.GetDepthOfCover(point)) {
        cover->EnterValue(ToAttribute(*depth));
        Fix(cover);
    }
}

void ItemDialogC::FillLooseEnd()
{
    if (m_pipeline.m_pWeldListIter != nullptr && m_pipeline.m_item.m_strItemData.IsEmpty()) {
        const auto [location, joint, isAhead] = m_pipeline.m_pWeldListIter->FindOpenJointOfLastWeld();
        EnterText(CMI_LOOSE_END_LOCATION, location);
        EnterText(CMI_LOOSE_END_JOINT_ID, joint);
    }
}

std::optional<double> ItemDialogC::GetJointLength() const
{
    // There is no length for codes other than joints and PUPs, for a code without that attribute,
    // or while the field is empty.
    const ABL::CodeAttributeLineC* line = m_pipeline.IsJointOrPup(GetCode()) ? FindLine(CMI_JOINT_LENGTH) : nullptr;
    const ODM::DbVariantC length = line != nullptr ? line->GetAttributeValue() : ODM::DbVariantC();
    return length.IsNull() ? std::nullopt : std::optional(ToMetres(length));
}

void ItemDialogC::SetJointLength(double length)
{
    if (ABL::CodeAttributeLineC* line = FindLine(CMI_JOINT_LENGTH)) {
        line->EnterValue(ToAttribute(length));
    }
}

/// Whoever has typed a length before the cut means what is left of the joint, or corrects it: that is little beside the
/// piece.
void ItemDialogC::CutOff(double piece)
{
    // There has to be an original length, which OnSHF3Pressed makes sure of before it opens the
    // PUP screen.
    const double before = *GetOriginalLength();
    const double typed = GetJointLength().value_or(before);
    // With 12.0 before and a piece of 3.0, a typed 11.8 differs by less than 1.5 and is a
    // correction: 8.8 is left. A typed 9.0 differs by 3.0 and is the remainder itself, so 12.0 -
    // 3.0 gives 9.0 and the piece isn't taken off twice.
    const bool isCorrected = typed > piece && before - typed < piece / 2.0;
    SetJointLength((isCorrected ? typed : before) - piece);
    // The original length follows the cut, or StoreItem would enter the piece as a rest although
    // its PUP has been made.
    m_originalLength = GetJointLength();
}

std::vector<std::pair<StringC, StringC>> ItemDialogC::GetValues() const
{
    std::vector<std::pair<StringC, StringC>> values;
    for (const ABL::CodeAttributeLineC* line : GetAttributeLines()) {
        const ODM::DbVariantC value = line->GetAttributeValue();
        // Empty attributes are listed, too, with an empty text.
        values.emplace_back(line->GetLabel(), value.IsNull() ? StringC() : ABL::FormatAttributeValue(value));
    }
    return values;
}

void ItemDialogC::FocusJointLength()
{
    if (ABL::CodeAttributeLineC* line = FindLine(CMI_JOINT_LENGTH)) {
        line->SetFocus();
    }
}

void ItemDialogC::OnFocusedCtrlChanged(int ctrlId)
{
    TLY::ItemDialogC::OnFocusedCtrlChanged(ctrlId);
    // ShowFieldKeys and GetFocusedLabel go by this id, so it is set before the keys are shown.
    m_iFocusedCtrl = ctrlId;
    ShowFieldKeys();
}

/// Those that go with the field under the cursor.
void ItemDialogC::ShowFieldKeys()
{
    // This tells whether the cursor is in a field that holds the id of a joint, not whether the
    // item is a joint.
    const bool isJoint = !GetFocusedLabel().IsEmpty();
    const ABL::CodeAttributeLineC* length = FindLine(CMI_JOINT_LENGTH);
    ShowKey(F2, m_pItemId != nullptr && (isJoint || m_iFocusedCtrl == LN_ItemId));
    ShowKey(F6, isJoint && m_pipeline.m_bUseItemId);
    // Measuring needs the cursor in the length field and a rangelet that is available.
    ShowKey(SHIFT_F2, length != nullptr && length->GetId() == m_iFocusedCtrl && ABL::RangeletHelperC().IsAvailable());
    // The key for a new PUP doesn't depend on the cursor, but on the task, the code of the item
    // and the roles in the settings.
    ShowKey(SHIFT_F3, m_pipeline.GetPipelineMainTask() != PMT_Survey && m_pipeline.IsJointOrPup(GetCode()) &&
                          m_pipeline.HasRole(CMI_PUP) && m_pipeline.HasRole(CMI_JOINT_LENGTH));
    RefreshKeys();
}

StringC ItemDialogC::GetFocusedLabel() const
{
    for (const RoleT role : JOINT_IDS) {
        const ABL::CodeAttributeLineC* line = FindLine(role);
        if (line != nullptr && line->GetId() == m_iFocusedCtrl) {
            return line->GetLabel();
        }
    }
    return {};
}

StringC ItemDialogC::GetFocusedJoint() const
{
    const StringC label = GetFocusedLabel();
    const ABL::CodeAttributeLineC* line = label.IsEmpty() ? nullptr : FindCodeAttributeComboline(label);
    return line != nullptr && !line->GetAttributeValue().IsNull() ? StringC(line->GetAttributeValue().GetWStringVal())
                                                                  : StringC();
}

void ItemDialogC::EnterJoint(const StringC& itemId)
{
    if (!itemId.IsEmpty()) {
        // The cursor has to be in a joint field, otherwise there is no line to enter the id into.
        // Both callers check the label first.
        FindCodeAttributeComboline(GetFocusedLabel())->EnterValue(itemId);
        // Runs the focus handling again for the same field, which also shows the keys anew.
        OnFocusedCtrlChanged(m_iFocusedCtrl);
    }
}

void ItemDialogC::TakeItemIdFromAnnotation3(const StringC& annotation)
{
    if (m_pipeline.m_bend) {
        return;  // its id is chosen already
    }
    // The id goes to the field under the cursor: into a joint field as the id of that joint,
    // otherwise to the item itself.
    if (GetFocusedLabel().IsEmpty()) {
        TLY::ItemDialogC::TakeItemIdFromAnnotation3(annotation);
    } else {
        EnterJoint(TLY::InventoryModelC::GetItemId(annotation));
    }
}

void ItemDialogC::TakeOverFoundItem()
{
    if (GetFocusedLabel().IsEmpty()) {
        TLY::ItemDialogC::TakeOverFoundItem();
    } else {
        EnterJoint(m_pipeline.m_oFoundItem.m_strItemId);
    }
}

/// A weld has other joints than the one before, and its own depth; a point belongs to the bend that is measured now.
void ItemDialogC::FillLastValues()
{
    std::vector<RoleT> roles;
    if (m_pipeline.GetPipelineMainTask() == PMT_Survey && m_pipeline.IsRole(GetCode(), CMI_WELD)) {
        roles = {CMI_WELD_JOINT_BEHIND, CMI_WELD_JOINT_AHEAD, CMI_WELD_DEPTH_OF_COVER};
    } else if (m_pipeline.m_bend && m_pipeline.IsRole(GetCode(), CMI_BEND_POINT)) {
        roles = {CMI_BEND_POINT_BEND_ID};
    }
    std::vector<std::pair<ABL::CodeAttributeLineC*, ODM::DbVariantC>> own;
    for (const RoleT role : roles) {
        if (ABL::CodeAttributeLineC* line = FindLine(role)) {
            // Empty values are remembered as well, so that a field that was empty is emptied again
            // after the base class has filled it.
            own.emplace_back(line, line->GetAttributeValue());
        }
    }
    TLY::ItemDialogC::FillLastValues();
    for (const auto& [line, value] : own) {
        line->EnterValue(value);
    }
}

/// A joint that is known keeps its spelling: phones write small letters.
void ItemDialogC::SpellJoints()
{
    for (const RoleT role : JOINT_IDS) {
        const StringC typed = GetText(role);
        // An id that isn't known stays as typed. If "AB12" is known and "ab12" was typed, the
        // field gets "AB12".
        const auto joint = TLY::AskJob([&] { return FindKnownItem(m_pipeline, typed); });
        if (joint && joint->m_strItemId != typed) {
            FindLine(role)->EnterValue(joint->m_strItemId);
        }
    }
}

bool ItemDialogC::ValidateItem()
{
    // Spelling comes first, so that the checks below work with the ids as they are known.
    SpellJoints();
    // Corrections from an earlier attempt are dropped, or they would be stored along with those
    // that CheckWeld collects now.
    m_corrections.clear();
    if (!TLY::ItemDialogC::ValidateItem() || (m_pipeline.GetPipelineMainTask() == PMT_Survey && !CheckWeld())) {
        return false;
    }
    // The question comes after all checks, so nobody is asked about the welds of an item that is
    // then refused.
    AskAboutWelds();
    return true;
}

/// As stored: a joint, PUP or bend that is going to get another id. Nothing for all other items.
std::optional<KnownItemT> ItemDialogC::FindRenamedPipe() const
{
    if (m_pipeline.GetPipelineMainTask() != PMT_Items) {
        return std::nullopt;
    }
    // The old id is read from the stored point, so this has to be called before the item is
    // stored.
    const KnownItemT stored = ReadItemOfPoint(GetPoint());
    const StringC& itemId = m_pipeline.m_item.m_strItemID;
    const bool isPipe = m_pipeline.IsJointOrPup(stored.m_strCode) || m_pipeline.IsBend(stored.m_strCode);
    // An item that gets its first id, or loses the one it had, isn't renamed.
    const bool isRenamed = !stored.m_strItemId.IsEmpty() && !itemId.IsEmpty() && stored.m_strItemId != itemId;
    return isPipe && isRenamed ? std::optional(stored) : std::nullopt;
}

/// They may have meant another joint all the time, whose id this one had by mistake: only the user knows.
void ItemDialogC::AskAboutWelds()
{
    m_renamedWelds.clear();
    const auto stored = TLY::AskJob([this] { return FindRenamedPipe(); });
    const StringC& to = m_pipeline.m_item.m_strItemID;
    // Ids that are equal once folded name the same joint, so a mere change of spelling raises no
    // question.
    if (!stored || TLY::FoldItemId(stored->m_strItemId) == TLY::FoldItemId(to)) {
        return;
    }
    auto welds = FindWeldsOf(m_pipeline, stored->m_strItemId);
    // Welds that name the new id, too, tell the two joints apart. One may lie between both.
    if (!welds.empty() && FindWeldsOf(m_pipeline, to).empty() &&
        Ask(8550, M_WeldsNameOldId, stored->m_strItemId, JoinIds(welds), to)) {
        m_renamedWelds = std::move(welds);
    }
}

void ItemDialogC::StoreItem()
{
    // Found before the base class stores the item, since after that the point carries the new id
    // and the old one can't be read from it.
    const auto renamed = FindRenamedPipe();
    TLY::ItemDialogC::StoreItem();
    if (renamed) {
        const StringC& itemId = m_pipeline.m_item.m_strItemID;
        // The points of a bend follow its new id without a question. Welds are renamed if the user
        // agreed in AskAboutWelds.
        if (m_pipeline.IsBend(renamed->m_strCode)) {
            UpdateBendPoints(m_pipeline, renamed->m_strItemId, itemId);
        }
        for (const auto& weld : m_renamedWelds) {
            RenameJoint(m_pipeline, *weld, renamed->m_strItemId, itemId);
        }
    }
    // With an original length of 12.0 and 9.5 now, a rest of 2.5 goes to AddRest, which decides
    // whether it is long enough to be kept.
    if (const std::optional<double> length = GetJointLength(); length && m_originalLength) {
        AddRest(m_pipeline, GetPoint(), *m_originalLength - *length);
    }
    for (const JointCorrectionT& correction : m_corrections) {
        // The weld is stored by now, so its point can serve as the place for a joint that has none
        // yet. The entries made here are worked off by the controller in OnItemStored.
        CorrectJoint(m_pipeline, correction, GetPoint());
    }
}

bool ItemDialogC::CheckWeld()
{
    const bool isWeld = m_pipeline.IsRole(GetCode(), CMI_WELD);
    const ODM::DbTechnicalPointRefC point = GetMeasuredPoint();
    // Items other than welds and loose ends have nothing to check here and pass.
    if (!isWeld && !m_pipeline.IsRole(GetCode(), CMI_LOOSE_END)) {
        return true;
    }
    if (!isWeld) {
        const StringC joint = GetText(CMI_LOOSE_END_JOINT_ID);
        // A loose end has one joint, which is passed for both sides. Depth of cover and offset
        // aren't checked for it.
        return CheckWeldAdjacentJointsLength(m_pipeline, {joint, joint, GetText(CMI_LOOSE_END_LOCATION), true}, point,
                                             m_corrections);
    }
    const ABL::CodeAttributeLineC* line = FindLine(CMI_WELD_DEPTH_OF_COVER);
    // Stays without a value if the code has no such line or the field is empty, so that a missing
    // depth isn't taken for 0.0.
    std::optional<double> depth;
    if (line != nullptr && !line->GetAttributeValue().IsNull()) {
        depth = ToMetres(line->GetAttributeValue());
    }
    // The checks stop at the first that fails. The joint lengths come last, so corrections are
    // collected when depth and offset have passed.
    return CheckWeldDepthOfCover(m_pipeline, depth) && CheckWeldReferenceLineOffset(m_pipeline, point) &&
           CheckWeldAdjacentJointsLength(
               m_pipeline,
               {GetText(CMI_WELD_JOINT_BEHIND), GetText(CMI_WELD_JOINT_AHEAD), GetText(CMI_WELD_LOCATION), false},
               point, m_corrections);
}

}  // namespace DCW
