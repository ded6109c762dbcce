/*
 * Puts a memory device line and a folder line into a dialog and keeps the two in step. Choosing
 * the job folder moves the device to that of the measurement job and locks the line, and another
 * folder unlocks it. The controls themselves hold the state: Show sets it, GetDevice and GetFolder
 * read it back.
 */
#include "TLY_FolderLines.h"

#include "ABL_MemoryDeviceCtrl.h"
#include "API_HostTexts.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_Dialog.h"
#include "TLY_Folder.h"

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
    // Has to come after the folder is set, because it reads the folder back from the control. With
    // FD_Job it replaces the device selected above.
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
    // Leaving the job folder only unlocks the line; the job's device stays selected until the user
    // picks another.
    m_pDevice->SetCtrlState(isJobFolder ? GUI::CS_FocusUnable : GUI::CS_ReadWrite);
}

}  // namespace TLY
