/*
 * Asks for the item on which a bend is to be measured and prepares the survey of it. The id can be
 * typed, come from an annotation of the survey model or be picked in a search; each way ends in
 * the same input line. On confirmation ChooseBend checks the id and asks whether to repeat or go
 * on with earlier work, and its answer is put into the model before the dialog closes.
 */
#include "DCW_BendItemID.h"

#include "ABL_SurveyModel.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "DCW_Bends.h"
#include "DCW_KnownItem.h"
#include "DCW_Message.h"
#include "DCW_Model.h"
#include "GUI_CheckInputs.h"
#include "GUI_EditStringCtrl.h"
#include "GUI_StandardDialog.h"
#include "GUI_TextCtrl.h"
#include "TLY_AskJob.h"
#include "TLY_FindItem.h"
#include "TLY_ItemId.h"

namespace DCW {

BendItemIdControllerC::BendItemIdControllerC(PipelineModelC* model, ABL::SurveyModelC* surveyModel)
    : m_pSurveyModel(surveyModel), m_annotationObserver([this](int, int) {
          constexpr int itemIdAnnotation = 2;
          const StringC itemId = TLY::InventoryModelC::GetItemId(m_pSurveyModel->GetAnnotation(itemIdAnnotation));
          // An annotation without an item id leaves the text of the line as it is.
          if (!itemId.IsEmpty()) {
              GetComboLine(LN_ItemId)->SetText(itemId);
          }
      })
{
    constexpr int helpId = 220;
    SetModel(model);
    SetKey(F1, StringC(0, HT_Ok));
    SetKey(F2, StringC(APP_ID, TX_Find));
    auto* dialog = new GUI::StandardDialogC(StringC(APP_ID, TX_Bend));
    dialog->SetHelpId(helpId, APP_ID);
    dialog->AddCtrl(new GUI::TextCtrlC(StringC(APP_ID, TX_BendInstruction)));
    auto* line = new GUI::ComboLineCtrlC(LN_ItemId, StringC(APP_ID, TX_ItemId), GUI::IC_String);
    line->GetStringInputCtrl()->SetCharsCountMax(TLY::TLY_MAX_ITEM_ID_SIZE);
    dialog->AddCtrl(line);
    VERIFY(AddDialog(DLG_BendItemId, dialog, true));
    if (surveyModel != nullptr) {
        // Attached last, because the observer writes to the line added above. Without a survey
        // model it is not attached, so its null pointer is never followed.
        m_annotationObserver.Attach(surveyModel->GetSubject());
    }
}

PipelineModelC& BendItemIdControllerC::GetPipelineModel() const
{
    return static_cast<PipelineModelC&>(*GetModel());
}

std::optional<BendSurveyT> BendItemIdControllerC::ChooseBend(const StringC& typedId) const
{
    const PipelineModelC& model = GetPipelineModel();
    const auto item = TLY::AskJob([&] { return FindKnownItem(model, typedId); });
    // A known item supplies the id as it is stored; an unknown one is accepted as typed, apart
    // from trimming.
    const StringC itemId = item ? item->m_strItemId : TLY::TrimItemId(typedId);
    if (item && !model.IsJointOrPup(item->m_strCode) && !model.IsBend(item->m_strCode)) {
        Tell(8539, M_NoBendItem, item->m_strCode.IsEmpty() ? StringC(0, HT_None) : item->m_strCode, itemId);
        return std::nullopt;
    }
    const bool isInJob = item && !item->m_point.IsNull();
    if (isInJob && model.IsBend(item->m_strCode)) {
        if (!Ask(8540, M_BendAgain, itemId)) {
            return std::nullopt;
        }
        // If both kinds of bend share one code, the field bend is chosen.
        const int role = model.IsRole(item->m_strCode, CMI_FIELD_BEND) ? CMI_FIELD_BEND : CMI_MANUFACTURED_BEND;
        return BendSurveyT{
            .m_strItemId = itemId, .m_iRole = role, .m_bAgain = true, .m_formerItem = item->m_point, .m_points = {}};
    }
    // Points that have this id without a bend are from a survey that was cut off.
    BendSurveyT bend{.m_strItemId = itemId, .m_points = TLY::AskJob([&] { return FindBendPoints(model, itemId); })};
    const auto rows = TLY::AskJob([&] { return GetRows(bend.m_points); });
    // Declining does not cancel: the earlier points are dropped from the list and the bend is
    // marked as measured again.
    if (!rows.empty() && !Ask(8548, M_BendGoesOn, itemId, static_cast<int>(rows.size()))) {
        bend.m_points.clear();
        bend.m_bAgain = true;
    }
    // The kind is asked for only if the item is not in the job and the two roles have different
    // names; otherwise the role keeps its default.
    if (!isInJob && model.GetRoleName(CMI_FIELD_BEND) != model.GetRoleName(CMI_MANUFACTURED_BEND) &&
        Ask(8541, M_ManufacturedBend)) {
        bend.m_iRole = CMI_MANUFACTURED_BEND;
    }
    return bend;
}

void BendItemIdControllerC::OnF1Pressed()
{
    GUI::ComboLineCtrlC* line = GetComboLine(LN_ItemId);
    const StringC itemId = line->GetStringInputCtrl()->GetString();
    if (itemId.IsEmpty()) {
        GUI::ShowInfoText(GUI::GetMissingText(*line));
        line->SetFocus();
        return;
    }
    // An empty result means that the item was refused or the user declined, so the dialog stays
    // open for another id.
    if (std::optional<BendSurveyT> bend = ChooseBend(itemId)) {
        GetPipelineModel().m_bend = std::move(bend);
        Close(EC_KEY_CONT);
    }
}

void BendItemIdControllerC::OnF2Pressed()
{
    GetPipelineModel().m_eFindItemMode = TLY::FIM_DatabaseAndFile;
    Open(CTL_FindItem, std::make_unique<TLY::FindItemControllerC>(&GetPipelineModel()));
}

void BendItemIdControllerC::OnActiveControllerClosed(int id, int exitCode)
{
    const StringC found = GetPipelineModel().m_oFoundItem.m_strItemId;
    // The exit code is tested as well, so that a search left without a choice does not replace
    // what was typed.
    if (id == CTL_FindItem && exitCode == EC_KEY_CONT && !found.IsEmpty()) {
        GetComboLine(LN_ItemId)->SetText(found);
        GetComboLine(LN_ItemId)->SetFocus();
    }
    ControllerC::OnActiveControllerClosed(id, exitCode);
}

}  // namespace DCW
