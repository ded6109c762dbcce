#pragma once

#include "GUI_ComboLineCtrl.h"
#include "GUI_Controller.h"
#include "OBS_Observer.h"

#include <memory>

namespace ABL {
class MemoryDeviceCtrlC;
}
namespace GUI {
class DialogC;
}

namespace GUIEx {

class FileComboModelC;
class FileListIteratorC;

/// Asks for the name of a file to be written. Its list shows what is there already; an empty file's name can be taken
/// over from it. Configured through its model. GUI::CheckInputs of its dialog also waits for the card, and asks before
/// a file is replaced.
class FileNewComboLineCtrlC : public GUI::ComboLineCtrlC, public GUI::ControllerC {
public:
    static constexpr int MAX_FILE_NAME_SIZE = 64;

    /// Where the lines of a dialog have ids.
    struct LineIdsT {
        int m_iDevice = -1;
        int m_iFolder = -1;
        int m_iName = -1;
    };

    FileNewComboLineCtrlC();
    ~FileNewComboLineCtrlC() override;

    /// Adds the three lines that say where a file goes: memory device, folder and name. They are the dialog's.
    /// @param filter of the files that it becomes one of, as "*.csv"
    static FileNewComboLineCtrlC* AddLines(GUI::DialogC& dialog, const StringC& filter, const LineIdsT& ids);

    FileComboModelC* GetFileModel() const;
    StringC GetNewFileName() const;
    void SetNewFileName(const StringC& name);
    void SetInputText(const StringC& name) { SetNewFileName(name); }
    StringC GetNewFilePath() const;
    void AppendDefaultExtension();
    /// Other files from now on; the name gets their extension in place of that before.
    void ChangeFilter(const StringC& filter);

    // Of the lines of the same screen.
    void ShowPlace(int device, int folder);  ///< another device when this one isn't there
    int GetDevice() const;                   ///< as it was chosen: a job's folder doesn't change it
    int GetFolder() const;                   ///< IO::FolderT
    GUI::ComboLineCtrlC* GetFolderCtrl() const { return m_uxFolder; }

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
    void FollowFolder();

    OBS::ObserverC m_editObserver;
    OBS::ObserverC m_deviceObserver;
    OBS::ObserverC m_folderObserver;
    std::unique_ptr<FileListIteratorC> m_itrFile;
    ABL::MemoryDeviceCtrlC* m_pDeviceCtrl = nullptr;
    GUI::ComboLineCtrlC* m_uxFolder = nullptr;
};

}  // namespace GUIEx
