#pragma once

#include "GUI_ModelHandler.h"
#include "GUI_TableDialog.h"
#include "OBS_Observer.h"

namespace GUIEx {

class FileComboModelC;
class FileListCtrlC;

/// The files to choose from. Activating a row is the same as F1.
class FileTableDialogC : public GUI::TableDialogC, public GUI::ModelHandlerC {
public:
    explicit FileTableDialogC(FileComboModelC* model);

    void RefreshList(bool rescan);
    FileListCtrlC* GetListCtrl() const { return m_pFileListCtrl; }

    void OnInitDialog() override;

private:
    void OnListEvent(int event);

    FileListCtrlC* m_pFileListCtrl = nullptr;  ///< the dialog's
    OBS::ObserverC m_listObserver;
};

}  // namespace GUIEx
