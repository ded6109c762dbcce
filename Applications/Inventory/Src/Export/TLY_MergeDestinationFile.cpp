#include "TLY_MergeDestinationFile.h"

#include "ABL_MemoryDeviceCtrl.h"
#include "API_Assert.h"
#include "API_File.h"
#include "API_HostTexts.h"
#include "GUI_BusyIndicator.h"
#include "GUI_EditStringCtrl.h"
#include "GUI_StandardDialog.h"
#include "IO_Path.h"
#include "TLY_Folder.h"
#include "TLY_Message.h"
#include "TLY_Model.h"
#include "TLY_TextLine.h"

namespace TLY {

MergeDestinationFileControllerC::MergeDestinationFileControllerC(InventoryModelC* model, std::unique_ptr<MergeC> merge)
    : m_pMerge(std::move(merge)),
      m_pDialog(new GUI::StandardDialogC(StringC(TEXTS, TX_MergedFile))),
      m_folderLines(*m_pDialog, StringC(0, HT_ToDevice), StringC(TEXTS, TX_Folder)),
      m_pFileName(AddTextLine(*m_pDialog, TX_MergedFileName, StringC(), false)),
      m_pCompanyName(AddTextLine(*m_pDialog, TX_Company, model->m_strExportCompanyName, true)),
      m_pComment(AddTextLine(*m_pDialog, TX_Comment, StringC(), true))
{
    SetModel(model);
    m_folderLines.Show(model->m_merge.m_eMergeFileDevice, model->m_merge.m_lMergeFileChoice);
    VERIFY(m_pDialog->Group(m_folderLines.GetDeviceLine(), m_pFileName));
    VERIFY(AddDialog(DLG_Destination, m_pDialog, true));
    SetKey(F1, StringC(0, HT_Back));
    SetKey(F6, StringC(TEXTS, TX_Merge));
}

InventoryModelC& MergeDestinationFileControllerC::GetInventoryModel() const
{
    return static_cast<InventoryModelC&>(*GetModel());
}

void MergeDestinationFileControllerC::OnControllerActivated()
{
    m_pFileName->SetFocus();  // the one thing that has to be typed
}

void MergeDestinationFileControllerC::UpdateData()
{
    InventoryModelC& model = GetInventoryModel();
    model.m_merge.m_eMergeFileDevice = m_folderLines.GetDevice();
    model.m_merge.m_lMergeFileChoice = m_folderLines.GetFolder();
    model.m_strExportCompanyName = m_pCompanyName->GetStringInputCtrl()->GetString();
}

void MergeDestinationFileControllerC::OnF6Pressed()
{
    using MessageT = GUI::MessageDialogC;

    InventoryModelC& model = GetInventoryModel();
    if (!CheckInputs(*m_pDialog)) {
        return;
    }
    UpdateData();
    if (!WaitForDevice(model.m_merge.m_eMergeFileDevice)) {
        return;
    }
    const StringC fileName = AddExtension(m_pFileName->GetStringInputCtrl()->GetString(), L".tly");
    const StringC path =
        FindNewFile(model, model.m_merge.m_eMergeFileDevice, model.m_merge.m_lMergeFileChoice, fileName);
    if (path.IsEmpty()) {
        m_pFileName->SetFocus();
        return;
    }
    MergeC::ResultT result;
    bool isWritten = false;
    {
        const GUI::BusyIndicatorC busy;
        result = m_pMerge->Write(model.m_strExportCompanyName, m_pComment->GetStringInputCtrl()->GetString());
        isWritten = API::WriteWholeFile(path, result.m_bytes);
    }
    if (!isWritten) {
        GUI::Tell(8453, GUI::FormatText(TEXTS, M_NotWritten, fileName), MessageT::MT_Error);
        return;
    }
    TellResult(result, fileName);
    Close(EC_KEY_CONT);
}

void MergeDestinationFileControllerC::TellResult(const MergeC::ResultT& result, const StringC& fileName)
{
    using MessageT = GUI::MessageDialogC;

    InventoryModelC& model = GetInventoryModel();
    if (result.m_iPrefixed > 0) {
        GUI::Tell(8462, GUI::FormatText(TEXTS, M_Prefixed, result.m_iPrefixed), MessageT::MT_Information);
    }
    if (model.m_merge.m_lMergeFileChoice == FD_Inventory) {
        model.m_strMergeFileName = IO::Path::GetFileNameWithoutExtension(fileName);
        model.m_bMergeFileCreated = GUI::Ask(8449, GUI::FormatText(TEXTS, M_MergedUseIt, result.m_iItems, fileName));
    } else {
        GUI::Tell(8456, GUI::FormatText(TEXTS, M_Merged, result.m_iItems, fileName), MessageT::MT_Information);
    }
}

}  // namespace TLY
