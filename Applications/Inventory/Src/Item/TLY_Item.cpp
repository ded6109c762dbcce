/*
 * Takes one inventory item, or a series of items at the place of one base point, from reading to
 * storing. On activation the controller fills the shared model and only then builds the dialog,
 * which works on that same model. F1 validates, stores everything as one unit and then closes or
 * goes on with the next point of the series. F2 and F3 open other controllers, whose results are
 * fetched when those close. While a survey model is attached, its third annotation can also bring
 * in an item id.
 */
#include "TLY_Item.h"

#include "ABL_PointCode.h"
#include "ABL_PointMean.h"
#include "ABL_PointPlace.h"
#include "ABL_SurveyModel.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_BusyIndicator.h"
#include "ODM_DbTechPointStatusFilter.h"
#include "ODM_DbTechnicalPointGenResultAccessor.h"
#include "ODM_StoreWhole.h"
#include "SDI_Position.h"
#include "TLY_AskJob.h"
#include "TLY_FindItem.h"
#include "TLY_ItemDialog.h"
#include "TLY_Message.h"
#include "TLY_Model.h"
#include "TLY_SamePlace.h"

namespace TLY {
namespace {

// The place in this array is the index under which the point keeps the note, so the order must
// stay as it is. The pointers lead into the item itself: writing through them changes it.
std::array<StringC*, 4> GetAnnotations(ItemT& item)
{
    return {&item.m_strAnnotation1, &item.m_strAnnotation2, &item.m_strAnnotation3, &item.m_strAnnotation4};
}

/// The record that carries the item of a measured point or of a mean.
ODM::DbTechnicalPointRefC FindCarrier(const ODM::DbTechnicalPointRefC& point)
{
    const auto carrier = ABL::MoveNotesToMean(point);
    if (carrier->GetPurpose() == ODM::DbTechnicalPointC::PU_Mean) {
        return carrier;
    }
    // Reached only without a mean. The last measurement of the same abstract point then goes
    // first, and the record found above serves if there is none.
    const auto last = ABL::FindLastMeasurement(point->GetAbstractPoint());
    return last.IsNull() ? carrier : last;  // whoever measures beside its peg checks the peg alone
}

/// A peg that was set anew has left the item and its notes with measurements from before. Whoever measures the point
/// again has agreed to go on with that item.
void TakeOverItem(const ODM::DbTechnicalPointRefC& carrier)
{
    const ODM::DbTechPointStatusFilterC notDeleted(0, ODM::DbTechnicalPointC::TS_LogDeleted);
    // A carrier with an id of its own already has its item, so nothing is moved to it.
    if (!InventoryModelC::GetItemId(*carrier).IsEmpty()) {
        return;
    }
    ODM::DbTechnicalPointGenResultAccessorC present(*carrier);
    // With the newest first, the latest note wins: once it has filled a slot of the carrier, older
    // records find that slot taken.
    for (auto others = carrier->GetAbstractPoint()->GetTechnicalPoints().Query(&notDeleted, ODM::NEWEST_FIRST);
         !others.IsAtEnd(); others.Next()) {
        if (others.Get() == carrier || others.Get()->GetPurpose() != ODM::DbTechnicalPointC::PU_Point) {
            continue;
        }
        ODM::DbTechnicalPointGenResultAccessorC before(*others.Get());
        for (int i = 0; i < 4; ++i) {
            StringC note, own;
            before.GetPointAnnotation(i, note);
            present.GetPointAnnotation(i, own);
            // Each slot is decided alone. If the carrier has only its second note and an older
            // record has the first two, the first one moves and the older second one stays where
            // it is.
            if (own.IsEmpty() && !note.IsEmpty()) {
                present.SetPointAnnotation(i, note.c_str());
                // Emptied at the source, since an item id among the notes would otherwise stand at
                // two records.
                before.SetPointAnnotation(i, L"");
            }
        }
    }
}

/// The third note then belongs to the item, and the user reads the id alone.
bool HoldsItemId(const InventoryModelC& model)
{
    return model.m_bUseItemId || !InventoryModelC::GetItemId(model.m_item.m_strAnnotation3).IsEmpty();
}

}  // namespace

ItemControllerC::ItemControllerC(InventoryModelC* model, ABL::SurveyModelC* surveyModel)
    : m_pSurveyModel(surveyModel), m_annotationObserver([this](int, int) { OnAnnotation3Changed(); })
{
    SetModel(model);
    SetKey(F1, StringC(0, HT_Store));
    SetKey(F3, StringC(0, HT_Notes));
    SetKey(F4, StringC(0, HT_Last));
    SetKey(F5, StringC(0, HT_Default));
    // Without a survey model there is nothing to observe, and OnAnnotation3Changed, which uses the
    // model unchecked, is never called.
    if (surveyModel != nullptr) {
        m_annotationObserver.Attach(surveyModel->GetSubject());
    }
}

InventoryModelC& ItemControllerC::GetInventoryModel() const
{
    // The cast is unchecked and relies on the constructor having set an InventoryModelC.
    return static_cast<InventoryModelC&>(*GetModel());
}

ItemDialogC* ItemControllerC::CreateItemDialog()
{
    return new ItemDialogC(GetInventoryModel(), GetInventoryModel().m_bUseItemId);
}

void ItemControllerC::OnControllerActivated()
{
    // Coming back from the search or the notes, the dialog is still there, and a reset would lose
    // what was entered.
    if (IsReturning()) {
        return;
    }
    InventoryModelC& model = GetInventoryModel();
    // A base point is the sign of a series. Its points do not exist until they are stored, so only
    // the other case needs an item point.
    const bool isBatch = !model.m_refBatchBaseTP.IsNull();
    if (!VERIFY(isBatch || !model.m_refItemTP.IsNull())) {
        Close(EC_KEY_ESC);
        return;
    }
    // The reset has to come before reading, as it empties the item, and the dialog after both, as
    // its constructor takes its texts from the model.
    ResetItem();
    if (!(isBatch ? GenerateNextBatchPointId() : ReadItem())) {
        Close(EC_KEY_ESC);
        return;
    }
    m_pItemDialog = CreateItemDialog();
    m_pItemDialog->SetKey(F2, StringC(TEXTS, TX_Find));
    m_pItemDialog->ShowKey(F2, false);  // it goes with the item id
    VERIFY(AddDialog(DLG_Item, m_pItemDialog, true));
}

void ItemControllerC::ResetItem()
{
    InventoryModelC& model = GetInventoryModel();
    model.m_item = {};
    // Forgotten too, so that the same annotation counts as new for the next item.
    m_strLastAnnotation3 = StringC();
    if (model.m_strLastCode.IsEmpty() && model.m_eTask == TK_Survey) {
        model.m_strLastCode = AskJob([&model] { return model.GetLastCode(); });  // that of the day before
    }
}

bool ItemControllerC::ReadItem()
{
    InventoryModelC& model = GetInventoryModel();
    // Reading can move notes from one record to another, so it runs as one unit like the storing.
    const bool isRead = ODM::StoreWhole(model.GetJob(), "item of a point", [&model] {
        // Outside a survey only an averaged point is exchanged for its carrier; otherwise the
        // chosen record stays.
        if (model.m_eTask == TK_Survey || model.m_refItemTP->GetCoordinateClass() == SDI::PositionC::CC_Averaged) {
            model.m_refItemTP = FindCarrier(model.m_refItemTP);
        }
        if (model.m_eTask == TK_Survey) {
            TakeOverItem(model.m_refItemTP);
        }
        const ODM::DbTechnicalPointGenResultAccessorC point(*model.m_refItemTP);
        for (int i = 0; StringC * annotation : GetAnnotations(model.m_item)) {
            point.GetPointAnnotation(i++, *annotation);
        }
        // The id has no field of its own at the point but is derived from the third note.
        model.m_item.m_strItemID = InventoryModelC::GetItemId(model.m_item.m_strAnnotation3);
        model.m_item.m_refItemCodeInstance = ABL::GetPointCode(model.m_refItemTP);
        if (!model.m_item.m_refItemCodeInstance.IsNull()) {
            const CodeC* rules =
                model.GetCodelist()->FindCode(model.m_item.m_refItemCodeInstance->GetCode()->GetName());
            // A code that the codelist does not have is not checked, and its stored values stay in
            // use.
            model.m_item.m_bIgnoreStoredValues =
                rules != nullptr && !model.ValidateCodeAttributeValues(model.m_item.m_refItemCodeInstance, rules);
        }
    });
    // Values that do not fit need the user's consent; a refusal counts as a failed read and closes
    // the controller.
    return isRead && (!model.m_item.m_bIgnoreStoredValues || GUI::Ask(8418, StringC(TEXTS, M_StoredValuesUnfit)));
}

bool ItemControllerC::GenerateNextBatchPointId()
{
    InventoryModelC& model = GetInventoryModel();
    // The search starts at the previous id. That one is in use once its point is stored, so the
    // search moves on; an id that is still free is kept.
    model.m_strBatchPointId = AskJob(
        [&model] { return FindFreePointId(model.GetJob(), *model.m_pBatchPointIdGenerator, model.m_strBatchPointId); });
    return !model.m_strBatchPointId.IsEmpty();
}

void ItemControllerC::OnF1Pressed()
{
    // The order matters: validating asks the user and notes the former owner of the id, and in a
    // series the point named below exists only after storing.
    if (m_pItemDialog->ValidateItem() && StoreItem()) {
        TellPointStored(GetInventoryModel().m_refItemTP->GetName());
        OnItemStored();
    }
}

void ItemControllerC::OnItemStored()
{
    InventoryModelC& model = GetInventoryModel();
    // To be done before ResetItem, which forgets the owner. Its row is out of date because it has
    // lost its id.
    if (!model.m_item.m_refItemIdOwnerTP.IsNull()) {
        model.ResetRowDataDescription(model.m_item.m_refItemIdOwnerTP.GetUniqueId());
    }
    if (model.m_refBatchBaseTP.IsNull()) {
        Close(EC_KEY_CONT);
        return;
    }
    model.m_refItemTP = {};
    ResetItem();
    if (GenerateNextBatchPointId()) {
        m_pItemDialog->PrepareNextItem();
    } else {
        Close(EC_KEY_CONT);
    }
}

bool ItemControllerC::StoreItem()
{
    InventoryModelC& model = GetInventoryModel();
    const GUI::BusyIndicatorC busy;
    const bool isBatch = !model.m_refBatchBaseTP.IsNull();
    const bool isStored = ODM::StoreWhole(model.GetJob(), "item", [&] {
        if (isBatch) {
            // Created inside the unit, so that a failure leaves no point without an item. The
            // dialog must have the point before it stores, because it writes to it.
            model.m_refItemTP = CreateBatchPoint(model.m_refBatchBaseTP, model.m_strBatchPointId);
            m_pItemDialog->SetPoint(model.m_refItemTP);
        }
        m_pItemDialog->StoreItem();
        if (model.m_item.m_bAnnotationsChanged) {
            StoreAnnotations();
        }
    });
    if (!isStored && isBatch) {
        model.m_refItemTP = {};  // its point was undone as well
        m_pItemDialog->SetPoint({});
    } else if (isStored) {
        // Changes are forgotten only after success, so a failed attempt can be repeated with the
        // same inputs.
        m_pItemDialog->ForgetChanges();
        model.m_item.m_bAnnotationsChanged = false;
    }
    return isStored;
}

void ItemControllerC::StoreAnnotations()
{
    InventoryModelC& model = GetInventoryModel();
    ODM::DbTechnicalPointGenResultAccessorC point(*model.m_refItemTP);
    // Empty notes are written as well; otherwise a note that the user has cleared would remain at
    // the point.
    for (int i = 0; const StringC* annotation : GetAnnotations(model.m_item)) {
        point.SetPointAnnotation(i++, annotation->c_str());
    }
}

void ItemControllerC::OnF2Pressed()
{
    GetInventoryModel().m_eFindItemMode = FIM_DatabaseAndFile;
    Open(CTL_FindItem, std::make_unique<FindItemControllerC>(&GetInventoryModel()));
}

void ItemControllerC::OnF3Pressed()
{
    InventoryModelC& model = GetInventoryModel();
    // The notes are edited in a copy, so leaving that controller without confirming changes
    // nothing in the item.
    std::ranges::transform(GetAnnotations(model.m_item), m_editedAnnotations.begin(),
                           [](const StringC* text) { return *text; });
    unsigned fixed = 0;
    if (HoldsItemId(model)) {
        // One bit for each note: this one marks the note with the id as fixed. The copy shows the
        // bare id in its place.
        fixed = 1U << InventoryModelC::ITEM_ID_ANNOTATION;
        m_editedAnnotations[InventoryModelC::ITEM_ID_ANNOTATION] =
            InventoryModelC::GetItemId(model.m_item.m_strAnnotation3);
    }
    Open(CTL_Annotations, std::make_unique<ABL::AnnotationsControllerC>(m_editedAnnotations, fixed));
}

void ItemControllerC::OnF4Pressed()
{
    m_pItemDialog->FillLastValues();
}

void ItemControllerC::OnF5Pressed()
{
    m_pItemDialog->FillDefaultValues();
}

void ItemControllerC::OnActiveControllerClosed(int id, int exitCode)
{
    InventoryModelC& model = GetInventoryModel();
    if (id == CTL_Annotations && exitCode == EC_KEY_CONT) {
        if (HoldsItemId(model)) {
            // The copy still has the bare id from OnF3Pressed. The full note is put back first, or
            // the loop would see a change and store the id without its note form.
            m_editedAnnotations[InventoryModelC::ITEM_ID_ANNOTATION] = model.m_item.m_strAnnotation3;
        }
        for (std::size_t i = 0; StringC * annotation : GetAnnotations(model.m_item)) {
            // Changes add up: a flag set earlier, by a new id for example, survives an edit
            // without changes.
            model.m_item.m_bAnnotationsChanged |= *annotation != m_editedAnnotations[i];
            *annotation = m_editedAnnotations[i++];
        }
    } else if (id == CTL_FindItem && exitCode == EC_KEY_CONT) {
        m_pItemDialog->TakeOverFoundItem();
    }
    ControllerC::OnActiveControllerClosed(id, exitCode);
}

void ItemControllerC::OnAnnotation3Changed()
{
    const StringC annotation = m_pSurveyModel->GetAnnotation(InventoryModelC::ITEM_ID_ANNOTATION);
    // Other events of the survey model arrive here too, so only a text that differs from the last
    // one is passed on.
    if (m_pItemDialog != nullptr && annotation != m_strLastAnnotation3) {
        m_strLastAnnotation3 = annotation;
        m_pItemDialog->TakeItemIdFromAnnotation3(annotation);
    }
}

bool ItemControllerC::ConfirmClose(bool leaving)
{
    return !leaving || m_pItemDialog == nullptr || m_pItemDialog->ConfirmLeaving();
}

void ItemControllerC::OnControllerClosed(int exitCode)
{
    if (m_pSurveyModel != nullptr) {
        // Detached first, so that emptying the annotation does not reach the dialog as a change.
        m_annotationObserver.Detach();
        // The next point is another item.
        m_pSurveyModel->SetAnnotation(InventoryModelC::ITEM_ID_ANNOTATION, StringC());
    }
    ControllerC::OnControllerClosed(exitCode);
}

}  // namespace TLY
