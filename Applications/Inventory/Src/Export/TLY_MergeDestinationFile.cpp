/*
 * Asks for the name, place, company and comment of the merged file, lets MergeC build it in memory
 * and saves it. The merge must have been read before it is handed over. Pressing F6 runs the whole
 * sequence, and the controller closes only once the file is written; otherwise it stays open for
 * another try.
 */
#include "TLY_MergeDestinationFile.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUIEx_FileNewComboLineCtrl.h"
#include "GUI_BusyIndicator.h"
#include "GUI_CheckInputs.h"
#include "GUI_EditStringCtrl.h"
#include "GUI_StandardDialog.h"
#include "IO_Path.h"
#include "TLY_Folder.h"
#include "TLY_Message.h"
#include "TLY_Model.h"
#include "TLY_TextLine.h"
#include "UTLEx_CheckFreeSpace.h"

namespace TLY {

// The file lines and text lines are given the dialog while they are built, so m_pDialog has to be
// declared before them.
MergeDestinationFileControllerC::MergeDestinationFileControllerC(InventoryModelC* model, std::unique_ptr<MergeC> merge)
    : m_pMerge(std::move(merge)),
      m_pDialog(new GUI::StandardDialogC(StringC(TEXTS, TX_MergedFile))),
      m_fileLines(*model, *m_pDialog, L"*.tly", model->m_merge.m_eMergeFileDevice, model->m_merge.m_lMergeFileChoice),
      m_pCompanyName(AddTextLine(*m_pDialog, TX_Company, model->m_strExportCompanyName)),
      m_pComment(AddTextLine(*m_pDialog, TX_Comment, StringC()))
{
    SetModel(model);
    m_fileLines.GetName().SetNewFileName(StringC());
    m_fileLines.GetName().GetFileModel()->SetText(StringC(TEXTS, TX_MergedFile));
    VERIFY(AddDialog(DLG_Destination, m_pDialog, true));
    SetKey(F1, StringC(0, HT_Back));
    SetKey(F6, StringC(TEXTS, TX_Merge));
}

InventoryModelC& MergeDestinationFileControllerC::GetInventoryModel() const
{
    // The cast holds because the constructor sets an InventoryModelC as the model.
    return static_cast<InventoryModelC&>(*GetModel());
}

void MergeDestinationFileControllerC::OnControllerActivated()
{
    m_fileLines.GetName().SetFocus();  // the one thing that has to be typed
}

// The comment is not stored in the model, so it starts empty each time, while the company name
// comes back.
void MergeDestinationFileControllerC::UpdateData()
{
    InventoryModelC& model = GetInventoryModel();
    model.m_merge.m_eMergeFileDevice = m_fileLines.GetDevice();
    model.m_merge.m_lMergeFileChoice = m_fileLines.GetFolder();
    model.m_strExportCompanyName = m_pCompanyName->GetStringInputCtrl()->GetString();
}

void MergeDestinationFileControllerC::OnF6Pressed()
{
    // Comes before the check, so the choices are stored even when an input is refused, and the
    // company name below is read from the model.
    UpdateData();
    if (!GUI::CheckInputs(*m_pDialog)) {
        return;
    }
    MergeC::ResultT result;
    {
        const GUI::BusyIndicatorC busy;
        result =
            m_pMerge->Write(GetInventoryModel().m_strExportCompanyName, m_pComment->GetStringInputCtrl()->GetString());
    }
    const StringC path = m_fileLines.GetName().GetNewFilePath();
    if (UTLEx::WriteFile(path, result.m_bytes)) {
        // Comes before closing, so the model already has the user's answer when the owner reacts
        // to the exit code.
        TellResult(result, IO::Path::GetFileName(path));
        Close(EC_KEY_CONT);
    }
}

void MergeDestinationFileControllerC::TellResult(const MergeC::ResultT& result, const StringC& fileName)
{
    using MessageT = GUI::MessageDialogC;

    InventoryModelC& model = GetInventoryModel();
    if (result.m_iPrefixed > 0) {
        GUI::Tell(8462, GUI::FormatText(TEXTS, M_Prefixed, result.m_iPrefixed), MessageT::MT_Information);
    }
    // Only a file in the inventory folder is offered for use. For the other folders the file name
    // and the flag in the model stay as they were.
    if (model.m_merge.m_lMergeFileChoice == FD_Inventory) {
        model.m_strMergeFileName = IO::Path::GetFileNameWithoutExtension(fileName);
        model.m_bMergeFileCreated = GUI::Ask(8449, GUI::FormatText(TEXTS, M_MergedUseIt, result.m_iItems, fileName));
    } else {
        GUI::Tell(8456, GUI::FormatText(TEXTS, M_Merged, result.m_iItems, fileName), MessageT::MT_Information);
    }
}

}  // namespace TLY
