#include "GUIEx_ScanComboLineCtrl.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_DataManagementController.h"
#include "ABL_PointListIterator.h"
#include "API_Assert.h"
#include "IO_Path.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbJob.h"
#include "SDI_Scan.h"

namespace GUIEx {

using ABL::AppSystemInfoC;

ODM::DbScanRefC ScanComboBoxCtrl::GetSelectedScan() const
{
    auto* scans = dynamic_cast<ABL::ScanListIteratorC*>(GetIterator());
    return scans != nullptr && !scans->IsEmpty() && !scans->IsNoneSelected() ? scans->GetScanRef() : ODM::DbScanRefC();
}

StringC ScanComboBoxCtrl::GetScanFilePath(const ODM::DbScanRefC& scan)
{
    if (scan.IsNull()) {
        return StringC();
    }
    const SDI::ScanC data = scan->GetScan();
    StringC folder = data.GetScanDataFilePath();
    if (folder.IsEmpty()) {
        constexpr int scans = 2;
        ODM::DbDatabaseC* job = scan->GetDatabase();
        folder = IO::Path::Combine(IO::Path::GetDirectoryName(job->GetPath()), job->GetJob()->GetFolderName(scans));
    }
    return IO::Path::Combine(folder, data.GetScanDataFileName()) + L".sdb";
}

GUI::ListIteratorC* ScanComboBoxCtrl::CreateListIterator()
{
    VERIFY(GetIterator() == nullptr);
    return new ABL::ScanListIteratorC(m_pJob);
}

bool ScanComboBoxCtrl::OpenScanManagement()
{
    constexpr int id = 1;
    GUI::ListIteratorC* scans = GetListIterator();
    m_scanNameBackUp = scans->IsEmpty() ? StringC() : StringC(scans->GetUniqueStr());
    if (GetController(id) == nullptr) {
        AddController(id, std::make_unique<ABL::DataManagementControllerC>(m_pJob, scans));
    }
    const bool opened = SetActiveController(id, true);
    VERIFY(opened);
    return opened;
}

void ScanComboBoxCtrl::OnActiveControllerClosed(int, int exitCode)
{
    // The screen is kept for the next time, so the base, which removes it, is left out.
    if (exitCode == EC_KEY_CONT) {
        UpdateShownText();
        RaiseEvent(GUI::EV_Chosen);
    } else {
        VERIFY(exitCode == EC_KEY_ESC);
        VERIFY(m_scanNameBackUp.IsEmpty() || SetSelectedStr(m_scanNameBackUp));
    }
}

ScanComboLineCtrl::ScanComboLineCtrl() : ComboLineCtrlC(GUI::IC_ComboBoxDyn)
{
    auto box = std::make_unique<ScanComboBoxCtrl>(ABL::GetMeasurementJob());
    if (SetInputCtrl(box.get(), GUI::IC_ComboBoxDyn)) {
        box.release();
    } else {
        VERIFY(!"SetInputCtrl");
    }
    VERIFY(SetCtrlState(CS_ReadWrite));
}

}  // namespace GUIEx
