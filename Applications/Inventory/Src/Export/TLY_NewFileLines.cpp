/*
 * Adds to a dialog the lines that ask for the place and name of a new file, and vets that name.
 * The constructor registers the object as the file model's name validator, so it must live as long
 * as names are checked. IsValid reads the place back from the same lines that the constructor set.
 */
#include "TLY_NewFileLines.h"

#include "GUIEx_FileNewComboLineCtrl.h"
#include "GUI_ComboBoxCtrl.h"
#include "IO_Utils.h"
#include "TLY_Folder.h"
#include "TLY_Message.h"
#include "TLY_Model.h"

namespace TLY {

NewFileLinesC::NewFileLinesC(InventoryModelC& model, GUI::DialogC& dialog, const StringC& filter,
                             ABL::AppSystemInfoC::eDevicesT device, int folder)
    : m_model(model), m_pName(GUIEx::FileNewComboLineCtrlC::AddLines(dialog, filter, {}))
{
    m_pName->GetFolderCtrl()->GetComboBoxInputCtrl()->InsertItem(1, L"Data/Inventory", IO::F_Inventory);
    m_pName->GetFileModel()->m_pNameValidator = this;
    m_pName->ShowPlace(device, GetStandardFolder(folder));
}

ABL::AppSystemInfoC::eDevicesT NewFileLinesC::GetDevice() const
{
    return static_cast<ABL::AppSystemInfoC::eDevicesT>(m_pName->GetDevice());
}

int NewFileLinesC::GetFolder() const
{
    const int folder = m_pName->GetFolder();
    // Whatever is neither the job nor the inventory folder counts as FD_Data.
    return folder == IO::F_MeasJob ? FD_Job : folder == IO::F_Inventory ? FD_Inventory : FD_Data;
}

bool NewFileLinesC::IsValid(const StringC& name)
{
    // Folder, device and name must all match while item ids are in use. The remembered name has no
    // extension: "Stock" blocks "stock.TLY" too.
    const bool isInUse = GetFolder() == FD_Inventory && GetDevice() == m_model.m_eLastInventoryDataFilesDevice &&
                         m_model.m_bUseItemId && name.CompareNoCase(m_model.m_strLastInventoryDataFile + L".tly") == 0;
    if (isInUse) {
        Tell(8446, M_DataFileInUse);
    }
    return !isInUse;
}

}  // namespace TLY
