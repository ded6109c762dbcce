#pragma once

#include "GUI_ComboLineCtrl.h"
#include "GUI_Controller.h"
#include "OBS_Observer.h"

#include <memory>

namespace ABL {
class MemoryDeviceCtrlC;
}

namespace GUIEx {

class FileComboModelC;
class FileListIteratorC;

/// Asks for the name of a file to be written. Its list shows what is there already; an empty file's name can be taken
/// over from it. Configured through its model.
class FileNewComboLineCtrlC : public GUI::ComboLineCtrlC, public GUI::ControllerC {
public:
    static constexpr int MAX_FILE_NAME_SIZE = 64;

    FileNewComboLineCtrlC();
    ~FileNewComboLineCtrlC() override;

    FileComboModelC* GetFileModel() const;
    StringC GetNewFileName() const;
    void SetNewFileName(const StringC& name);
    void SetInputText(const StringC& name) { SetNewFileName(name); }
    StringC GetNewFilePath() const;
    void AppendDefaultExtension();

    // Controls of the same screen that the line follows; null for none.
    void BindDeviceCtrl(ABL::MemoryDeviceCtrlC* ctrl);
    void BindFolderCtrl(GUI::ComboLineCtrlC* ctrl);  ///< a choice of IO::FolderT

    virtual void OpenFileManagement();
    virtual void OnEditEvent(int event, int);
    virtual void OnDeviceCtrlChanged(int event, int);
    virtual void OnFolderCtrlChanged(int event, int);

    bool HasList() const override { return true; }
    void OpenList() override { OpenFileManagement(); }
    void Refresh() override;
    int Validate() override;
    void OnActiveControllerClosed(int id, int exitCode) override;

private:
    void SyncFromBoundControls();

    OBS::ObserverC m_editObserver;
    OBS::ObserverC m_deviceObserver;
    OBS::ObserverC m_folderObserver;
    std::unique_ptr<FileListIteratorC> m_itrFile;
    ABL::MemoryDeviceCtrlC* m_pDeviceCtrl = nullptr;
    GUI::ComboLineCtrlC* m_uxFolder = nullptr;
};

}  // namespace GUIEx
