#pragma once

#include "GUI_ComboBoxDynCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_Controller.h"
#include "ODM_DbScan.h"

namespace ABL {
class ScanListIteratorC;
}

namespace GUIEx {

/// The scans of a job; its list is the data screen of the scans.
class ScanComboBoxCtrl : public GUI::ComboBoxDynCtrlC, public GUI::ControllerC {
public:
    explicit ScanComboBoxCtrl(ODM::DbDatabaseC* job) : m_pJob(job) {}

    ODM::DbScanRefC GetSelectedScan() const;  ///< null for none
    /// Of the scan's data; empty for a null scan.
    static StringC GetScanFilePath(const ODM::DbScanRefC& scan);

    GUI::ListIteratorC* CreateListIterator() override;
    GUI::TableDialogC* OpenSelection() override { return OpenScanManagement(), nullptr; }
    bool OpenScanManagement();
    void OnActiveControllerClosed(int id, int exitCode) override;

private:
    ODM::DbDatabaseC* m_pJob;
    StringC m_scanNameBackUp;
};

/// Choice of a scan of the measurement job.
class ScanComboLineCtrl : public GUI::ComboLineCtrlC {
public:
    ScanComboLineCtrl();
};

}  // namespace GUIEx
