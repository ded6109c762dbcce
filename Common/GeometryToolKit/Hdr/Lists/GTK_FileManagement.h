#pragma once

#include "GUI_Controller.h"
#include "GUI_TableDialog.h"
#include "OBS_Observer.h"

#include <memory>
#include <vector>

namespace GTK {

class GtkFileListCtrlC;
class GtkFileListIteratorC;
class GtkFileModelC;

/// The files of one memory device. Activating a row is the same as F1.
class GtkFileMainDialogC : public GUI::TableDialogC {
public:
    explicit GtkFileMainDialogC(const GtkFileModelC& model);
    ~GtkFileMainDialogC() override;

    void RefreshList(bool reload);
    GtkFileListIteratorC* GetFileList() const { return m_pFileList.get(); }

private:
    void OnListEvent(int event);

    std::unique_ptr<GtkFileListIteratorC> m_pFileList;
    GtkFileListCtrlC* m_pListCtrl;  ///< the dialog's
    OBS::ObserverC m_listObserver;
};

/// Choose a file, copy it to the internal memory, delete it, go to the next memory device. Closes with EC_KEY_CONT when
/// a file was chosen; it is the selected one of GetFileList.
class GtkFileManagementControllerC : public GUI::ControllerC {
public:
    explicit GtkFileManagementControllerC(GtkFileModelC* model);

    GtkFileListIteratorC* GetFileList() const;

    void OnControllerActivated() override;
    void OnF1Pressed() override;
    void OnF3Pressed() override;
    void OnF4Pressed() override;
    void OnF6Pressed() override;

private:
    enum IdT { DID_Files = 1 };
    struct CopyT {
        StringC m_strSource;
        StringC m_strTarget;
    };

    GtkFileModelC& GetFileModel() const;
    GtkFileMainDialogC* GetFiles() const;
    int GetNextDevice() const;  ///< the present one again when there is no other
    void UpdateKeys();
    std::vector<CopyT> ListCopies(const StringC& fileName) const;  ///< none without the internal memory
    static bool CopyWhole(const std::vector<CopyT>& copies);       ///< all files, or none
    bool DeleteFiles(const StringC& fileName) const;
};

}  // namespace GTK
