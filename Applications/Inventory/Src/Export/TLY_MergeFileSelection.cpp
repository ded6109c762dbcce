/*
 * Lets the user mark files of one folder and reads the marked ones into a MergeC. Each change of
 * the marks goes through UpdateKeys, which decides whether F3 and F6 can be pressed. When Read
 * finds no fault, the controller closes with EC_KEY_CONT and the owner fetches the result with
 * TakeMerge.
 */
#include "TLY_MergeFileSelection.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_BusyIndicator.h"
#include "TLY_Message.h"
#include "TLY_Model.h"

#include <algorithm>

namespace TLY {

// The list control gets a pointer to m_files, which therefore has to be declared first.
MergeFileSelectionDialogC::MergeFileSelectionDialogC(int device, int folder)
    : m_files(device, folder), m_pListCtrl(new FileSelectionListCtrlC(&m_files))
{
    SetTitle(StringC(TEXTS, TX_ChooseFiles));
    AddCtrl(m_pListCtrl);
}

MergeFileSelectionControllerC::MergeFileSelectionControllerC(InventoryModelC* model, int device)
{
    SetModel(model);
    VERIFY(AddDialog(DLG_MergeFileSelection,
                     new MergeFileSelectionDialogC(device, model->m_merge.m_lMergeSourceDirectory), true));
    SetKey(F1, StringC(0, HT_Back));
    SetKey(F3, StringC(0, HT_MarkAll));
    SetKey(F6, StringC(0, HT_Next));
}

InventoryModelC& MergeFileSelectionControllerC::GetInventoryModel() const
{
    return static_cast<InventoryModelC&>(*GetModel());
}

MergeFileSelectionDialogC& MergeFileSelectionControllerC::GetFileDialog() const
{
    return static_cast<MergeFileSelectionDialogC&>(*GetDialog(DLG_MergeFileSelection));
}

// Tells the owner whether this selection still fits the options, or has to be built anew.
bool MergeFileSelectionControllerC::ShowsFolder(int device, int folder) const
{
    const FileSelectionListIteratorC& files = GetFileDialog().GetFiles();
    return files.GetDevice() == device && files.GetFolderChoice() == folder;
}

bool MergeFileSelectionControllerC::HasMaster() const
{
    // Both settings are needed, because the second one can still be set in the model while
    // duplicates are not allowed.
    return GetInventoryModel().m_merge.m_bAllowDuplicateItemId &&
           GetInventoryModel().m_merge.m_bUpdateMasterInventoryFile;
}

// The options may have changed since the last activation, so F4 is set or removed each time.
// Without a master in the options, one chosen earlier is taken back.
void MergeFileSelectionControllerC::OnControllerActivated()
{
    if (HasMaster()) {
        SetKey(F4, StringC(TEXTS, TX_Master));
    } else {
        RemoveKey(F4);
        GetFileDialog().GetFiles().SetMaster(false);
    }
    UpdateKeys();
}

void MergeFileSelectionControllerC::UpdateKeys()
{
    FileSelectionListIteratorC& files = GetFileDialog().GetFiles();
    EnableKey(F3, !files.IsEmpty());
    EnableKey(F6, !files.GetMarked().empty());
    GetFileDialog().Redraw();
    RefreshKeys();
}

void MergeFileSelectionControllerC::OnUserEvent(int event, int)
{
    if (event == EV_Marked) {
        UpdateKeys();
    }
}

void MergeFileSelectionControllerC::OnF3Pressed()
{
    FileSelectionListIteratorC& files = GetFileDialog().GetFiles();
    // Marks all files unless they are all marked already; then it clears the marks.
    files.MarkAll(!files.AreAllMarked());
    UpdateKeys();
}

void MergeFileSelectionControllerC::OnF4Pressed()
{
    if (HasMaster()) {
        FileSelectionListIteratorC& files = GetFileDialog().GetFiles();
        files.SetMaster(!files.IsMaster());
        UpdateKeys();
    }
}

void MergeFileSelectionControllerC::OnF6Pressed()
{
    const InventoryModelC& model = GetInventoryModel();
    const std::vector<MergeC::SourceT> files = GetFileDialog().GetFiles().GetMarked();
    // The master has to be among the marked files, otherwise there would be nothing to update.
    if (HasMaster() && std::ranges::none_of(files, &MergeC::SourceT::m_bMaster)) {
        Tell(8461, M_NoMaster);
        return;
    }
    // Each try needs a new MergeC. An earlier one keeps its files and counts, so reading the same
    // files into it again would find each id twice.
    m_pMerge = std::make_unique<MergeC>(MergeC::DuplicatesT{model.m_merge.m_bAllowDuplicateItemId,
                                                            model.m_merge.m_strDuplicateItemIdPrefix, HasMaster()});
    std::optional<FaultT> fault;
    {
        const GUI::BusyIndicatorC busy;
        fault = m_pMerge->Read(files);
    }
    if (fault) {
        Tell(fault->m_uNumber, fault->m_eText, fault->m_inserts[0], fault->m_inserts[1], fault->m_inserts[2]);
        // Stays open, so the user can change the marks and try again.
        return;
    }
    Close(EC_KEY_CONT);
}

}  // namespace TLY
