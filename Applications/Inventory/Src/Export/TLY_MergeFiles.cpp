/*
 * Leads the user through a merge in three steps: the options, the selection of files and the
 * destination. The options dialog writes its choices to the model, from which the selection takes
 * them, and the selection hands the MergeC it has read to the destination. OnF6Pressed starts the
 * second step, and OnActiveControllerClosed decides what follows when a step closes. The selection
 * is kept while device and folder stay the same, so its marks survive a return to the options.
 */
#include "TLY_MergeFiles.h"

#include "ABL_MemoryDeviceCtrl.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUIEx_FileComboModel.h"
#include "GUI_CheckBoxCtrl.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_EditStringCtrl.h"
#include "GUI_StandardDialog.h"
#include "GUI_TextCtrl.h"
#include "TLY_Folder.h"
#include "TLY_MergeDestinationFile.h"
#include "TLY_MergeFileSelection.h"
#include "TLY_Message.h"
#include "TLY_Model.h"

namespace TLY {

/// Where the files lie, and what happens to an item id that is there twice.
class MergeFilesDialogC : public GUI::StandardDialogC {
public:
    explicit MergeFilesDialogC(InventoryModelC& model);

    int GetDevice() const { return m_pDevice->GetSelectedDevice(); }  ///< where the files lie
    bool CheckChoices();                                              ///< false when the user wants to change them

    void UpdateData() override;
    // Has to run after each change of the folder or the tick, as the states of the other lines
    // depend on them.
    void UpdateStates();

private:
    int GetFolder() const { return m_pFolder->GetComboBoxInputCtrl()->GetSelectedId(); }

    InventoryModelC& m_model;
    ABL::MemoryDeviceCtrlC* m_pDevice;  ///< the dialog's, as all here
    GUI::ComboLineCtrlC* m_pFolder;
    GUI::CheckBoxCtrlC* m_pAllowDuplicateItemID;
    GUI::ComboLineCtrlC* m_pDuplicateItemIDPrefix;
    GUI::CheckBoxCtrlC* m_pUpdateMasterInventoryFile;
};

MergeFilesDialogC::MergeFilesDialogC(InventoryModelC& model)
    : StandardDialogC(StringC(TEXTS, TX_MergeFiles)),
      m_model(model),
      m_pDevice(new ABL::MemoryDeviceCtrlC),
      m_pFolder(new GUI::ComboLineCtrlC(-1, StringC(TEXTS, TX_SourceFolder), GUI::IC_ComboBox)),
      m_pAllowDuplicateItemID(new GUI::CheckBoxCtrlC(StringC(TEXTS, TX_AllowDoubled))),
      m_pDuplicateItemIDPrefix(new GUI::ComboLineCtrlC(-1, StringC(TEXTS, TX_Prefix), GUI::IC_String)),
      m_pUpdateMasterInventoryFile(new GUI::CheckBoxCtrlC(StringC(TEXTS, TX_ReplaceMaster)))
{
    constexpr int helpId = 10;
    constexpr int longestPrefix = 16;

    SetHelpId(helpId, TEXTS);
    AddCtrl(new GUI::TextCtrlC(StringC(TEXTS, TX_MergeInstruction)));
    m_pDevice->SetLabel(StringC(TEXTS, TX_MemoryDevice));
    m_pDevice->SetChosenDevice(model.m_merge.m_eMergeSourceDevice);
    AddCtrl(m_pDevice);
    GUI::ComboBoxCtrlC& folders = *m_pFolder->GetComboBoxInputCtrl();
    folders.AddItem(L"Data", FD_Data);
    folders.AddItem(L"Data/Inventory", FD_Inventory);
    folders.AddItem(StringC(0, V_SAME_AS_JOB_TOK), FD_Job);
    folders.SetSelectedId(model.m_merge.m_lMergeSourceDirectory);
    AddCtrl(m_pFolder);
    AddCtrl(m_pAllowDuplicateItemID);
    AddCtrl(m_pDuplicateItemIDPrefix);
    AddCtrl(m_pUpdateMasterInventoryFile);
    VERIFY(Group(m_pAllowDuplicateItemID, m_pUpdateMasterInventoryFile));

    m_pAllowDuplicateItemID->SetValue(model.m_merge.m_bAllowDuplicateItemId);
    m_pDuplicateItemIDPrefix->GetStringInputCtrl()->SetCharsCountMax(longestPrefix);
    m_pDuplicateItemIDPrefix->SetText(model.m_merge.m_strDuplicateItemIdPrefix);
    // An empty prefix is let through here because CheckChoices asks the user about it.
    m_pDuplicateItemIDPrefix->SetEmptyAllowed(true);
    m_pUpdateMasterInventoryFile->SetValue(model.m_merge.m_bUpdateMasterInventoryFile);
    // Comes last, since it reads the folder and the tick that were set above.
    UpdateStates();
}

// Reads the controls afresh and sets all dependent states, so it can be called at any time. With
// the job folder the device follows the job, otherwise the user. Prefix and master update make
// sense only when duplicates are allowed, so they are disabled without the tick.
void MergeFilesDialogC::UpdateStates()
{
    using JobsT = ABL::AppSystemInfoC;

    if (GetFolder() == FD_Job) {
        m_pDevice->FollowJob(JobsT::Instance()->GetJobDevice(JobsT::JM_MeasJob));
    } else {
        m_pDevice->FollowUser();
    }
    const auto state = m_pAllowDuplicateItemID->IsChecked() ? GUI::CS_ReadWrite : GUI::CS_Disabled;
    m_pDuplicateItemIDPrefix->SetCtrlState(state);
    m_pUpdateMasterInventoryFile->SetCtrlState(state);
}

// The device comes first; if waiting for it fails, nothing else is asked. The question about the
// prefix appears only when duplicates are allowed and the prefix is empty. If the user declines,
// the focus goes to the prefix and the dialog stays.
bool MergeFilesDialogC::CheckChoices()
{
    if (!GUIEx::WaitForDevice(GetDevice())) {
        return false;
    }
    if (!m_pAllowDuplicateItemID->IsChecked() || !m_pDuplicateItemIDPrefix->IsEmpty() ||
        GUI::Ask(8460, StringC(TEXTS, M_NoPrefix))) {
        return true;
    }
    m_pDuplicateItemIDPrefix->SetFocus();
    return false;
}

void MergeFilesDialogC::UpdateData()
{
    // Stores the chosen device, the counterpart of SetChosenDevice in the constructor, whereas
    // GetDevice returns the selected one.
    m_model.m_merge.m_eMergeSourceDevice = m_pDevice->GetChosenDevice();
    m_model.m_merge.m_lMergeSourceDirectory = GetFolder();
    m_model.m_merge.m_bAllowDuplicateItemId = m_pAllowDuplicateItemID->IsChecked();
    m_model.m_merge.m_strDuplicateItemIdPrefix = m_pDuplicateItemIDPrefix->GetStringInputCtrl()->GetString();
    // Stored even when the line is disabled, so whoever uses it has to look at
    // m_bAllowDuplicateItemId too.
    m_model.m_merge.m_bUpdateMasterInventoryFile = m_pUpdateMasterInventoryFile->IsChecked();
}

MergeFilesControllerC::MergeFilesControllerC(InventoryModelC* model)
{
    SetModel(model);
    VERIFY(AddDialog(DLG_Options, new MergeFilesDialogC(*model), true));
    SetKey(F6, StringC(0, HT_Next));
}

InventoryModelC& MergeFilesControllerC::GetInventoryModel() const
{
    return static_cast<InventoryModelC&>(*GetModel());
}

void MergeFilesControllerC::OnUserEvent(int event, int)
{
    // It doesn't matter which control sent the event, because UpdateStates looks at all it needs.
    if (event == EV_Ticked || event == EV_Chosen) {
        static_cast<MergeFilesDialogC*>(GetDialog(DLG_Options))->UpdateStates();
    }
}

void MergeFilesControllerC::OnF6Pressed()
{
    auto* dialog = static_cast<MergeFilesDialogC*>(GetDialog(DLG_Options));
    if (!dialog->CheckChoices()) {
        return;
    }
    // Has to come before the selection is compared or built, since both use the folder in the
    // model.
    dialog->UpdateData();
    InventoryModelC& model = GetInventoryModel();
    // Null on the first pass, and kept from then on until the device or folder changes.
    const auto* selection = static_cast<MergeFileSelectionControllerC*>(GetController(CTL_MergeFileSelection));
    // Compares with the same GetDevice that the selection is built with below. A change of the
    // duplicate options alone doesn't discard the selection, as it reads those from the model when
    // activated and on F6.
    if (selection != nullptr && !selection->ShowsFolder(dialog->GetDevice(), model.m_merge.m_lMergeSourceDirectory)) {
        RemoveController(CTL_MergeFileSelection);
        selection = nullptr;
    }
    if (selection == nullptr) {
        VERIFY(AddController(CTL_MergeFileSelection,
                             std::make_unique<MergeFileSelectionControllerC>(&model, dialog->GetDevice())));
    }
    VERIFY(SetActiveController(CTL_MergeFileSelection, true));
}

// When the user goes back from the selection, neither branch applies, so it stays registered and
// OnF6Pressed can find it again.
void MergeFilesControllerC::OnActiveControllerClosed(int id, int exitCode)
{
    if (id == CTL_MergeFileSelection && exitCode == EC_KEY_CONT) {
        auto* selection = static_cast<MergeFileSelectionControllerC*>(GetController(CTL_MergeFileSelection));
        // TakeMerge leaves the selection without a merge. After a return from the destination, F6
        // there reads the files again and makes a new one.
        Open(CTL_MergeFileDestination,
             std::make_unique<MergeDestinationFileControllerC>(&GetInventoryModel(), selection->TakeMerge()));
    } else if (id == CTL_MergeFileDestination) {
        // Removed whether or not the file was written, because it owns the merge it was given; the
        // next pass creates another with a fresh one.
        RemoveController(CTL_MergeFileDestination);
        if (exitCode == EC_KEY_CONT) {
            Close(EC_KEY_CONT);
        } else {
            VERIFY(SetActiveController(CTL_MergeFileSelection, true));  // with its marks
        }
    }
}

}  // namespace TLY
