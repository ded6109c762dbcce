#pragma once

#include "GUI_Controller.h"
#include "GUI_TableDialog.h"
#include "TLY_FileSelectionList.h"

#include <memory>

namespace TLY {

class InventoryModelC;

class MergeFileSelectionDialogC : public GUI::TableDialogC {
public:
    MergeFileSelectionDialogC(int device, int folder);

    FileSelectionListIteratorC& GetFiles() { return m_files; }
    void Redraw() { m_pListCtrl->Refresh(false); }

private:
    FileSelectionListIteratorC m_files;
    FileSelectionListCtrlC* m_pListCtrl;  ///< the dialog's
};

/// The user marks the files that become one. Closes with EC_KEY_CONT when they go together.
class MergeFileSelectionControllerC : public GUI::ControllerC {
public:
    MergeFileSelectionControllerC(InventoryModelC* model, int device);

    bool ShowsFolder(int device, int folder) const;
    std::unique_ptr<MergeC> TakeMerge() { return std::move(m_pMerge); }  ///< what was read

    void OnControllerActivated() override;
    void OnUserEvent(int event, int ctrlId) override;
    void OnF1Pressed() override { Close(EC_KEY_ESC); }
    void OnF3Pressed() override;
    void OnF4Pressed() override;
    void OnF6Pressed() override;

private:
    enum DialogIdT { DLG_MergeFileSelection = 1 };

    InventoryModelC& GetInventoryModel() const;
    MergeFileSelectionDialogC& GetFileDialog() const;
    bool HasMaster() const;  ///< one of the files can be the master
    void UpdateKeys();

    std::unique_ptr<MergeC> m_pMerge;
};

}  // namespace TLY
