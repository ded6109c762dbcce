/*
 * Asks for the end of an item id and looks for it in the point list or, in the other mode, in the
 * job and then in the data file. The mode in the model also decides where a hit goes: it becomes
 * the current row of the list, or it is copied to m_oFoundItem. One hit is taken at once, several
 * go through ChooseItemControllerC, and both ways end in TakeItem.
 */
#include "TLY_FindItem.h"

#include "API_Assert.h"
#include "GUI_BusyIndicator.h"
#include "GUI_CheckInputs.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditStringCtrl.h"
#include "GUI_StandardDialog.h"
#include "GUI_TextCtrl.h"
#include "TLY_AskJob.h"
#include "TLY_ChooseItem.h"
#include "TLY_ItemId.h"
#include "TLY_ItemSearch.h"
#include "TLY_Message.h"
#include "TLY_Model.h"
#include "TLY_PointList.h"

namespace TLY {

FindItemControllerC::FindItemControllerC(InventoryModelC* model)
{
    constexpr int helpId = 7;
    constexpr int longest = 30;
    SetModel(model);
    SetKey(F1, StringC(TEXTS, TX_Find));
    auto* dialog = new GUI::StandardDialogC(StringC(TEXTS, TX_FindItem));
    dialog->SetHelpId(helpId, TEXTS);
    dialog->AddCtrl(new GUI::TextCtrlC(StringC(TEXTS, TX_FindInstruction)));
    auto* line = new GUI::ComboLineCtrlC(LN_ItemId, StringC(TEXTS, TX_FindItemId), GUI::IC_String);
    line->GetStringInputCtrl()->SetCharsCountMax(longest);
    dialog->AddCtrl(line);
    VERIFY(AddDialog(DLG_FindItem, dialog, true));
}

InventoryModelC& FindItemControllerC::GetInventoryModel() const
{
    return static_cast<InventoryModelC&>(*GetModel());
}

void FindItemControllerC::OnControllerActivated()
{
    GetComboLine(LN_ItemId)->SetFocus();
}

void FindItemControllerC::OnF1Pressed()
{
    InventoryModelC& model = GetInventoryModel();
    const bool isInList = model.m_eFindItemMode == FIM_PointList;
    const StringC end = model.m_strFindItemId = TrimItemId(GetComboLine(LN_ItemId)->GetStringInputCtrl()->GetString());
    // Emptied before the search, so that a search without a hit does not leave the item of an
    // earlier one.
    model.m_oFoundItem = {};
    if (end.IsEmpty() || !VERIFY(!isInList || model.m_pPointListIter != nullptr)) {
        GUI::ShowInfoText(GUI::GetMissingText(*GetComboLine(LN_ItemId)));
        return;
    }
    std::vector<MatchedItemRowDataC> items;
    {
        // Lives in this block alone, so it has ended before a message or the choice comes up.
        const GUI::BusyIndicatorC busy;
        items = isInList ? FindInList(*model.m_pPointListIter, end) : AskJob([&] { return FindInJob(model, end); });
        // The data file is read only if the job has no match, so an item of the job hides one of
        // the file with the same ending.
        if (items.empty() && !isInList) {
            items = FindInDataFile(model, end);
        }
    }
    // The searches stop at 21 matches, one above MOST_MATCHES. Nothing is taken then, and the
    // controller stays open for a longer entry.
    if (items.size() > MOST_MATCHES) {
        Tell(8438, M_FoundTooMany, end);
    } else if (items.size() > 1) {
        Tell(8437, M_FoundSeveral, end);
        Open(CTL_ChooseItem, std::make_unique<ChooseItemControllerC>(items));
    } else if (items.size() == 1) {
        TakeItem(items.front());
    } else {
        if (isInList) {
            Tell(8436, M_NotFoundInList, end);
        } else if (model.GetInventoryDataCodelist() == nullptr) {
            Tell(8441, M_NotFoundInJob, end);
        } else {
            Tell(8442, M_NotFoundAnywhere, end);
        }
        // The exit code is the same as after a hit; in job mode the empty m_oFoundItem is what
        // tells the two apart.
        Close(EC_KEY_CONT);
    }
}

void FindItemControllerC::TakeItem(const MatchedItemRowDataC& item)
{
    InventoryModelC& model = GetInventoryModel();
    if (model.m_eFindItemMode == FIM_PointList) {
        // The list keeps this same number as m_iUniquePointId, so the search makes the found point
        // the current row.
        VERIFY(model.m_pPointListIter->Search(static_cast<int>(item.m_refTP.GetUniqueId())));
    } else {
        model.m_oFoundItem = item;
    }
    Close(EC_KEY_CONT);
}

void FindItemControllerC::OnActiveControllerClosed(int id, int exitCode)
{
    if (id == CTL_ChooseItem && exitCode == EC_KEY_CONT) {
        // Read before the base class handles the closing, because the row belongs to the
        // controller that closes.
        TakeItem(static_cast<const ChooseItemControllerC*>(GetController(id))->GetChosenItem());
    }
    ControllerC::OnActiveControllerClosed(id, exitCode);
}

}  // namespace TLY
