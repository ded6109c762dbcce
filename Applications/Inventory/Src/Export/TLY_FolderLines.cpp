#include "TLY_FolderLines.h"

#include "ABL_MemoryDeviceCtrl.h"
#include "API_HostTexts.h"
#include "CPI_Sensor.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_Dialog.h"
#include "IO_File.h"
#include "TLY_Folder.h"
#include "TLY_Message.h"
#include "TLY_Model.h"

namespace TLY {

using ABL::AppSystemInfoC;

FolderLinesC::FolderLinesC(GUI::DialogC& dialog, const StringC& deviceLabel, const StringC& folderLabel)
    : m_pDevice(new ABL::MemoryDeviceCtrlC),
      m_pFolder(new GUI::ComboLineCtrlC(-1, folderLabel, GUI::IC_ComboBox)),
      m_folderObserver([this](int event, int) {
          if (event == GUI::EV_Chosen) {
              OnFolderChanged();
          }
      })
{
    m_pDevice->SetLabel(deviceLabel);
    dialog.AddCtrl(m_pDevice);
    GUI::ComboBoxCtrlC& folders = *m_pFolder->GetComboBoxInputCtrl();
    folders.AddItem(L"Data", FD_Data);
    folders.AddItem(L"Data/Inventory", FD_Inventory);
    folders.AddItem(StringC(0, V_SAME_AS_JOB_TOK), FD_Job);
    dialog.AddCtrl(m_pFolder);
    m_folderObserver.Attach(m_pFolder->GetSubject());
}

void FolderLinesC::Show(AppSystemInfoC::eDevicesT device, int folder)
{
    if (!m_pDevice->SetSelectedMemDevice(device)) {
        m_pDevice->SetSelectedMemDevice(AppSystemInfoC::GetDefaultDevice());
    }
    m_pFolder->GetComboBoxInputCtrl()->SetSelectedId(folder);
    OnFolderChanged();
}

AppSystemInfoC::eDevicesT FolderLinesC::GetDevice() const
{
    return m_pDevice->GetSelectedDevice();
}

int FolderLinesC::GetFolder() const
{
    return m_pFolder->GetComboBoxInputCtrl()->GetSelectedId();
}

void FolderLinesC::OnFolderChanged()
{
    const bool isJobFolder = GetFolder() == FD_Job;
    if (isJobFolder) {
        m_pDevice->SetSelectedMemDevice(AppSystemInfoC::Instance()->GetJobDevice(AppSystemInfoC::JM_MeasJob));
    }
    m_pDevice->SetCtrlState(isJobFolder ? GUI::CS_FocusUnable : GUI::CS_ReadWrite);
}

bool WaitForDevice(AppSystemInfoC::eDevicesT device)
{
    using MessageT = GUI::MessageDialogC;
    const int request = device == AppSystemInfoC::eSDCard     ? HT_InsertSdCard
                        : device == AppSystemInfoC::eUSBStick ? HT_InsertUsbStick
                                                              : 0;
    while ((CPI::Sensor()->GetPresentDevices() & device) == 0) {
        if (request == 0 ||
            GUI::ShowMessageBox(MessageT::MT_Warning, static_cast<unsigned>(request), StringC(0, request),
                                MessageT::MBR_Retry | MessageT::MBR_Refuse) != MessageT::MBR_Retry) {
            return false;
        }
    }
    return true;
}

StringC FindNewFile(InventoryModelC& model, AppSystemInfoC::eDevicesT device, int folder, const StringC& fileName)
{
    if (folder == FD_Inventory && device == model.m_eLastInventoryDataFilesDevice &&
        model.GetInventoryDataFile()->IsOpen() &&
        fileName.CompareNoCase(model.m_strLastInventoryDataFile + L".tly") == 0) {
        Tell(8446, M_DataFileInUse);
        return {};
    }
    if (fileName.BeginsWith(L".")) {  // hidden, or nothing but the ending
        GUI::ShowHostMessage(HT_InvalidName, {fileName});
        return {};
    }
    const StringC path = GetFilePath(device, folder, fileName);
    if (IO::File::Exists(path) && !GUI::Ask(8445, GUI::FormatText(TEXTS, M_FileExists, fileName))) {
        return {};
    }
    return path;
}

StringC AddExtension(StringC fileName, const StringC& extension)
{
    fileName.Trim();  // keyboards on the screen add a blank to each word
    const int position = fileName.GetLength() - extension.GetLength();
    return position > 0 && fileName.Mid(position).CompareNoCase(extension) == 0 ? fileName : fileName + extension;
}

}  // namespace TLY
