/*
 * Shows and edits the code, attributes and id of an item on top of the general point code dialog,
 * and keeps its state in the shared inventory model. An id may be typed, generated, found by a
 * search or taken from an annotation; if it belongs to a known item, the values of that item are
 * taken over after the id is set. Such values are held as one joined text with a description that
 * names its columns, and while they are there they go before the stored ones. ValidateItem has to
 * run before StoreItem, because it notes the point that loses the id.
 */
#include "TLY_ItemDialog.h"

#include "ABL_CodeAttributeLine.h"
#include "ABL_PointCode.h"
#include "API_Assert.h"
#include "GUI_BusyIndicator.h"
#include "GUI_EditStringCtrl.h"
#include "TLY_AskJob.h"
#include "TLY_ItemData.h"
#include "TLY_ItemId.h"
#include "TLY_JobCode.h"
#include "TLY_Message.h"
#include "TLY_Model.h"

#include <algorithm>

namespace TLY {

ItemDialogC::ItemDialogC(InventoryModelC& model, bool usesItemId)
    : PointCodeDialogC(StringC(TEXTS, model.m_refBatchBaseTP.IsNull() ? TX_Item : TX_ItemSamePlace), model.m_refItemTP,
                       model.m_strLastCode),
      m_model(model),
      m_itemIdObserver([this](int event, int) {
          // Only a confirmed input counts, not each character typed.
          if (event == GUI::EV_Entered) {
              OnItemIdEntered(m_pItemId->GetStringInputCtrl()->GetString());
          }
      })
{
    enum HelpIdT { HI_Item = 5, HI_SamePlace = 255 };
    if (model.m_refBatchBaseTP.IsNull()) {
        SetHelpId(HI_Item, TEXTS);
    } else {
        SetHelpId(HI_SamePlace);
    }
    m_modelHolder.SetModel(&model);
    // Kept only if it is a plain note. It returns when the id is emptied, and CheckThirdNote asks
    // before an id replaces it.
    m_strThirdNote =
        InventoryModelC::GetItemId(model.m_item.m_strAnnotation3).IsEmpty() ? model.m_item.m_strAnnotation3 : StringC();
    if (!model.m_refBatchBaseTP.IsNull()) {
        // A point of a series does not exist yet, so the line cannot get its name from there.
        static_cast<GUI::ComboLineCtrlC*>(GetCtrl(LN_PointId))->SetText(model.m_strBatchPointId);
    }
    if (usesItemId) {
        m_pItemId = new GUI::ComboLineCtrlC(LN_ItemId, StringC(TEXTS, TX_ItemId), GUI::IC_String);
        m_pItemId->GetStringInputCtrl()->SetCharsCountMax(TLY_MAX_ITEM_ID_SIZE);
        m_pItemId->SetEmptyAllowed(true);
        m_pItemId->SetText(model.m_item.m_strItemID);
        // Reading the flag also clears it, so the consent holds for this one dialog.
        const bool isAgreed = std::exchange(model.m_bItemIdTakenOver, false);  // for a measurement, stored or not
        if (isAgreed && !model.m_item.m_strItemID.IsEmpty() && model.m_eTask == TK_Survey &&
            model.m_refBatchBaseTP.IsNull()) {
            // The id can no longer be changed once the user has agreed to measure this item again;
            // FocusFirstInput passes over the line.
            m_pItemId->SetCtrlState(GUI::CS_FocusUnable);
        }
        InsertBeforeCtrl(GetCtrl(LN_Code), m_pItemId);
        VERIFY(Group(LN_PointId, LN_ItemId));
        m_itemIdObserver.Attach(m_pItemId->GetSubject());
    }
}

ItemDialogC::~ItemDialogC()
{
    // The model outlives the dialog, and the description is a member here, so the pointer would
    // dangle. A description that lies elsewhere is left alone.
    if (m_model.m_item.m_pItemDataDescription == &m_itemDataDescription) {
        m_model.m_item.m_pItemDataDescription = nullptr;
    }
}

void ItemDialogC::OnInitDialog()
{
    PointCodeDialogC::OnInitDialog();
    if (m_model.m_eTask == TK_Items && ABL::GetPointCode(GetPoint()).IsNull()) {
        ShowCode(StringC());  // the last code is an offer for new items
    }
    OfferItemId();
}

void ItemDialogC::FocusFirstInput()
{
    // The focus goes to the first thing missing: an empty id, then an empty code, then the
    // attributes.
    if (m_pItemId != nullptr && m_pItemId->AcceptsFocus() && m_model.m_item.m_strItemID.IsEmpty()) {
        m_pItemId->SetFocus();
    } else if (GetCode().IsEmpty()) {
        GetCtrl(LN_Code)->SetFocus();
    } else {
        FocusFirstAttribute();
    }
}

std::vector<StringC> ItemDialogC::GetInputs() const
{
    const ItemT& item = m_model.m_item;
    std::vector<StringC> inputs = PointCodeDialogC::GetInputs();
    // The notes are edited in another controller and have no lines here, so they are added by hand
    // to what counts as input.
    inputs.insert(inputs.end(),
                  {item.m_strAnnotation1, item.m_strAnnotation2, item.m_strAnnotation3, item.m_strAnnotation4});
    return inputs;
}

void ItemDialogC::OnFocusedCtrlChanged(int ctrlId)
{
    ShowKey(F2, ctrlId == LN_ItemId);
    RefreshKeys();
    PointCodeDialogC::OnFocusedCtrlChanged(ctrlId);
}

/// An item that is measured again has one, or needs none.
void ItemDialogC::OfferItemId()
{
    const bool isNew = m_model.m_item.m_strItemID.IsEmpty() && m_model.m_item.m_refItemCodeInstance.IsNull();
    if (m_pItemId == nullptr || m_model.m_eTask != TK_Survey || !isNew) {
        return;
    }
    // An empty result means that there is nothing to offer. Any other id takes the same way as a
    // typed one, including the search for a known item.
    if (const StringC id = m_model.GenerateItemId(); !id.IsEmpty()) {
        EnterItemId(id);
    }
}

// Keeps the id, the third note and the line on the screen in step. It also drops the values of the
// item found before, so callers take over new values only afterwards. With "Kerb" as the plain
// third note, an id replaces it, and emptying the id brings "Kerb" back.
void ItemDialogC::SetItemId(const StringC& text)
{
    const StringC id = TrimItemId(text);
    m_model.m_item.m_strItemID = id;
    m_model.m_item.m_strAnnotation3 = id.IsEmpty() ? m_strThirdNote : InventoryModelC::GetAnnotation(id);
    m_model.m_item.m_bAnnotationsChanged = true;
    m_model.m_item.m_strItemData = StringC();
    m_model.m_item.m_pItemDataDescription = nullptr;
    if (m_pItemId != nullptr) {
        m_pItemId->SetText(id);
    }
}

/// Whoever only taps the line and confirms it keeps what he has typed below.
void ItemDialogC::OnItemIdEntered(const StringC& id)
{
    // Compared in trimmed form, because that is how SetItemId keeps the id.
    if (TrimItemId(id) != m_model.m_item.m_strItemID) {
        EnterItemId(id);
    }
}

// Looks for the id at the points first and in the data items second. If neither has it, the id is
// simply taken as new.
void ItemDialogC::EnterItemId(const StringC& id)
{
    // To be read before SetItemId, which empties this text.
    const bool wasKnown = !m_model.m_item.m_strItemData.IsEmpty();
    GUI::BusyIndicatorC busy;
    const auto point = m_model.GetItem(id);
    // The spelling at the point goes before the typed one, so one item does not get two spellings.
    const StringC spelled = point.IsNull() ? id : AskJob([&point] { return InventoryModelC::GetItemId(*point); });
    if (!point.IsNull() && (point == GetPoint() || AskJob([&] { return GoesWithItemId(point); }))) {
        SetItemId(spelled);
        // At the item's own point, values are reloaded only if those of another item were shown in
        // between.
        if (wasKnown || point != GetPoint()) {  // its own id, put right: what was changed below stays
            TakeOverPoint(point);
        }
        return;
    }
    if (const auto item = m_model.FindDataItem(id)) {
        SetItemId(item->m_strItemId);
        busy.Hide();  // else "Please wait" stands beside a question
        TakeOverData(*item);
        return;
    }
    SetItemId(spelled);
    // The values on the screen may come from the item found before and do not belong to the new
    // id.
    if (wasKnown) {
        ShowTypedValues();
    }
}

/// Without those of the item that was found before.
void ItemDialogC::ShowTypedValues()
{
    // ShowItem sets up the code anew, so what the user entered is fetched before and put back
    // after it.
    const auto entered = GetEnteredValues();
    ShowItem(GetCode());
    EnterValues(entered);
}

void ItemDialogC::TakeItemIdFromAnnotation3(const StringC& annotation)
{
    const StringC id = InventoryModelC::GetItemId(annotation);
    // An annotation without an id is ignored; emptying it does not take the id away from the item.
    if (m_pItemId != nullptr && !id.IsEmpty()) {
        EnterItemId(id);
    }
}

void ItemDialogC::TakeOverFoundItem()
{
    const MatchedItemRowDataC found = m_model.m_oFoundItem;
    if (found.m_strItemId.IsEmpty()) {
        return;
    }
    SetItemId(found.m_strItemId);
    // A row with a point gets its values from there. Otherwise they are read from the code and
    // text of the row itself.
    if (!found.m_refTP.IsNull()) {
        TakeOverPoint(found.m_refTP);
    } else if (const auto item = m_model.ReadDataItem(found.m_strCode, found.m_strItemData); VERIFY(item)) {
        TakeOverData(*item);
    }
}

// Expects SetItemId to have been called: the id goes into the joined text, and the old values must
// be gone if this returns early.
void ItemDialogC::TakeOverPoint(const ODM::DbTechnicalPointRefC& point)
{
    ShowItem(AskJob([&]() -> StringC {
        const auto instance = ABL::GetPointCode(point);
        if (instance.IsNull()) {
            return {};
        }
        const auto descriptor = instance->GetCode();
        const CodeC* rules = m_model.GetCodelist()->FindCode(descriptor->GetName());
        // Values that break the rules are left out with a message, and the code alone is taken
        // over.
        if (rules != nullptr && !m_model.ValidateCodeAttributeValues(instance, rules)) {
            Tell(8440, M_FoundValuesUnfit, m_model.m_item.m_strItemID);
            return descriptor->GetName();
        }
        m_itemDataDescription = CodeC(descriptor->GetName());
        for (const JobAttributeT& attribute : ReadJobAttributes(descriptor)) {
            m_itemDataDescription.AddAttribute(AttributeC(attribute.m_strName, attribute.m_eType));
        }
        // One place for each attribute, in the order of the description; missing values stay empty
        // so that the columns still match. With three attributes and only the second one set to
        // "Oak", the list is empty, "Oak", empty.
        std::vector<StringC> values(m_itemDataDescription.GetAttributes().size());
        for (const auto& value : instance->GetAttributeInstances()) {
            const auto place = std::ranges::find(m_itemDataDescription.GetAttributes(),
                                                 value->GetDescriptor().GetName(), &AttributeC::GetName);
            if (place != m_itemDataDescription.GetAttributes().end() && !value->GetValue().IsNull()) {
                values[static_cast<std::size_t>(place - m_itemDataDescription.GetAttributes().begin())] =
                    InventoryModelC::GetVariantString(value->GetValue());
            }
        }
        // Description and text are set together, as GetPresentValue can read neither without the
        // other.
        m_model.m_item.m_pItemDataDescription = &m_itemDataDescription;
        m_model.m_item.m_strItemData = JoinItemData(m_model.m_item.m_strItemID, values);
        return descriptor->GetName();
    }));
}

void ItemDialogC::TakeOverData(const DataItemT& item)
{
    // Only the pointer is kept, so the code has to live as long as the model refers to it.
    m_model.m_item.m_pItemDataDescription = item.m_pCode;
    m_model.m_item.m_strItemData = JoinItemData(m_model.m_item.m_strItemID, item.m_values);
    ShowItem(item.m_pCode->GetName());
}

/// An item without a code gets the last one, as any new item does.
void ItemDialogC::ShowItem(const StringC& code)
{
    ShowCode(code.IsEmpty() && m_model.m_eTask == TK_Survey ? m_model.m_strLastCode : code);
    FocusFirstInput();
}

ODM::DbVariantC ItemDialogC::GetPresentValue(const ODM::DbCodeAttributeDescriptorRefC& attribute) const
{
    if (m_model.m_item.m_strItemData.IsEmpty() || !VERIFY(m_model.m_item.m_pItemDataDescription != nullptr)) {
        // Without values taken over, the stored ones count, unless ReadItem found them unfit; then
        // the line starts without a value.
        return m_model.m_item.m_bIgnoreStoredValues ? ODM::DbVariantC() : PointCodeDialogC::GetPresentValue(attribute);
    }
    const auto& attributes = m_model.m_item.m_pItemDataDescription->GetAttributes();
    // An attribute that is not found gets the number of attributes as its place and so fails the
    // first check below: with three attributes that is 3, and 3 < 3 is false. The second check
    // covers a text with fewer values than the description has names.
    const auto place = std::ranges::find(attributes, attribute->GetName(), &AttributeC::GetName) - attributes.begin();
    const std::vector<StringC> values = SplitItemData(m_model.m_item.m_strItemData);
    return place < std::ssize(attributes) && place < std::ssize(values)
               ? ABL::ParseAttributeValue(values[static_cast<std::size_t>(place)], attribute->GetValueType())
               : ODM::DbVariantC();
}

ABL::CodeAttributeLineC* ItemDialogC::FindCodeAttributeComboline(const StringC& name) const
{
    const auto found = std::ranges::find(GetAttributeLines(), name, &GUI::CtrlC::GetLabel);
    return found != GetAttributeLines().end() ? *found : nullptr;
}

// Applies the rules of the codelist to one line and returns whether all its parent conditions are
// met. Without rules the line stays as it is and the answer is true.
bool ItemDialogC::AdaptAttribute(ABL::CodeAttributeLineC& line)
{
    const CodeC* code = m_model.GetCodelist()->FindCode(GetCode());
    const AttributeC* rules = code != nullptr ? code->FindAttribute(line.GetLabel()) : nullptr;
    if (rules == nullptr) {
        return true;
    }
    const auto getValue = [this](const StringC& attribute) {
        const ABL::CodeAttributeLineC* parent = FindCodeAttributeComboline(attribute);
        // A parent without a line is treated like one without a value.
        return ABL::FormatAttributeValue(parent != nullptr ? parent->GetAttributeValue() : ODM::DbVariantC());
    };
    if (rules->IsMandatory()) {
        line.SetMandatory(true);
    }
    if (!rules->GetChoiceListFilters().empty()) {
        std::vector<StringC> choices;
        std::ranges::transform(line.GetAttribute()->GetChoices(), std::back_inserter(choices),
                               ABL::FormatAttributeValue);
        for (const AttributeChoiceListFilterC& filter : rules->GetChoiceListFilters()) {
            // Only filters that match the present value of their parent apply, and each one
            // narrows what the one before has left. From A, B, C a filter with C, A, D leaves C,
            // A: the order is that of the filter, and D is dropped because the attribute does not
            // offer it.
            if (getValue(filter.GetParentAttributeName()) == filter.GetParentAttributeValue()) {
                std::vector<StringC> allowed = filter.GetValues();
                std::erase_if(allowed, [&choices](const StringC& value) {
                    return std::ranges::find(choices, value) == choices.end();
                });
                choices = std::move(allowed);
            }
        }
        line.SetChoices(choices);
    }
    return std::ranges::all_of(rules->GetParentConditions(), [&](const AttributeParentConditionC& condition) {
        return condition.HasValue(getValue(condition.GetParentAttributeName()));
    });
}

bool ItemDialogC::ValidateItem()
{
    if (m_model.m_eTask == TK_Survey && GetCode().IsEmpty() && !GUI::Ask(8458, StringC(TEXTS, M_ItemWithoutCode))) {
        GetCtrl(LN_Code)->SetFocus();
        return false;
    }
    // The first check that fails ends the row, so the user meets one problem at a time. The owner
    // comes last because it is noted for storing.
    return CheckMandatoryAttributes() && CheckRanges() && CheckParents() && CheckThirdNote() && CheckItemIdOwner();
}

/// Values of a data file were not typed.
bool ItemDialogC::CheckRanges()
{
    constexpr int isRefused = 2;
    const auto refused = std::ranges::find_if(GetAttributeLines(), [](ABL::CodeAttributeLineC* line) {
        // Hidden lines are passed over, as the user could not reach them to correct a value.
        return !line->IsHidden() && line->CheckInput() == isRefused;
    });
    if (refused != GetAttributeLines().end()) {
        (*refused)->SetFocus();
        return false;
    }
    return true;
}

/// No job takes an inventory data file in which the value is missing that decides about another one.
bool ItemDialogC::CheckParents()
{
    const CodeC* rules = m_model.GetCodelist()->FindCode(GetCode());
    for (const ABL::CodeAttributeLineC* line : GetAttributeLines()) {
        const AttributeC* attribute = rules != nullptr ? rules->FindAttribute(line->GetLabel()) : nullptr;
        // Only a line with a value can depend on a missing parent.
        if (attribute == nullptr || line->GetAttributeValue().IsNull()) {
            continue;
        }
        for (const AttributeChoiceListFilterC& filter : attribute->GetChoiceListFilters()) {
            ABL::CodeAttributeLineC* parent = FindCodeAttributeComboline(filter.GetParentAttributeName());
            if (parent == nullptr || !parent->GetAttributeValue().IsNull()) {
                continue;
            }
            // A yes covers the whole item: the check ends here, and no further missing parent is
            // asked about.
            if (GUI::Ask(8464, GUI::FormatText(TEXTS, M_ParentMissing, parent->GetLabel(), line->GetLabel()))) {
                return true;
            }
            parent->SetFocus();
            return false;
        }
    }
    return true;
}

/// Events, for one, have their time there.
bool ItemDialogC::CheckThirdNote()
{
    // Asks only if a plain note was there at the start and an id now stands in its place.
    if (m_strThirdNote.IsEmpty() || InventoryModelC::GetItemId(m_model.m_item.m_strAnnotation3).IsEmpty() ||
        GUI::Ask(8465, GUI::FormatText(TEXTS, M_IdReplacesNote, m_model.m_item.m_strItemID, m_strThirdNote))) {
        return true;
    }
    m_pItemId->SetFocus();
    return false;
}

/// An item stands at one point: the one that had this id before loses it.
bool ItemDialogC::CheckItemIdOwner()
{
    // Cleared first, so that an owner from an earlier attempt does not lose its id.
    m_model.m_item.m_refItemIdOwnerTP = {};
    try {
        const auto owner =
            m_pItemId != nullptr ? m_model.FindItem(m_model.m_item.m_strItemID) : ODM::DbTechnicalPointRefC();
        if (owner.IsNull() || owner == GetPoint()) {
            return true;
        }
        if (!MayTakeItemIdFrom(owner)) {
            return false;
        }
        m_model.m_item.m_refItemIdOwnerTP = owner;
        return true;
    } catch (const ODM::DbErrorC& error) {
        // After a database error it is unknown who has the id, so the item is not stored.
        ABL::ReportDbError(error);
        return false;
    }
}

bool ItemDialogC::MayTakeItemIdFrom(const ODM::DbTechnicalPointRefC& owner)
{
    const StringC pointId = GetPoint().IsNull() ? m_model.m_strBatchPointId : GetPoint()->GetName();
    // Another record of the same point gives up the id without a question. In a series the point
    // does not exist yet, and the id planned for it is compared.
    return owner->GetName() == pointId ||
           GUI::Ask(8439, GUI::FormatText(TEXTS, M_ItemIdOfOtherPoint, m_model.m_item.m_strItemID, owner->GetName(),
                                          pointId));
}

bool ItemDialogC::IsChanged() const
{
    // Values taken over or ignored have to count as changes although nobody typed in a line.
    return !m_model.m_item.m_strItemData.IsEmpty() || m_model.m_item.m_bIgnoreStoredValues ||
           PointCodeDialogC::IsChanged();
}

// Runs inside the unit opened by the controller, with the point already set. The former owner
// gives up its id first, and its code too if it is a different point and LosesCode agrees.
void ItemDialogC::StoreItem()
{
    if (const ODM::DbTechnicalPointRefC& owner = m_model.m_item.m_refItemIdOwnerTP; !owner.IsNull()) {
        const auto code = ABL::GetPointCode(owner);
        if (!code.IsNull() && owner->GetAbstractPoint() != GetPoint()->GetAbstractPoint() && LosesCode(owner)) {
            m_model.DeleteCodeInstance(code);
        }
        InventoryModelC::SetItemId(*owner, StringC());
    }
    Store();
    if (m_model.m_eTask == TK_Items) {
        // Not carried on from this task; ResetItem looks the last code up again when a survey
        // needs it.
        m_model.m_strLastCode = StringC();
    }
    // Read again after storing, so that the model refers to the code the point has now.
    m_model.m_item.m_refItemCodeInstance = ABL::GetPointCode(GetPoint());
}

// Expects the model to be reset and to have the next point id already.
void ItemDialogC::PrepareNextItem()
{
    SetPoint({});
    static_cast<GUI::ComboLineCtrlC*>(GetCtrl(LN_PointId))->SetText(m_model.m_strBatchPointId);
    if (m_pItemId != nullptr) {
        m_pItemId->SetEmpty();
    }
    ShowCode(m_model.m_strLastCode);
    OfferItemId();
    FocusFirstInput();
    // Comes last, so that the offered id and code do not count as changes by the user.
    RememberInputs();
}

}  // namespace TLY
