#pragma once

#include "GUI_ComboBoxDynCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_Controller.h"
#include "OBS_Observer.h"

namespace ABL {
class MemoryDeviceCtrlC;
}

namespace GUIEx {

class FileComboModelC;

/// The box of a file chooser; its list is the file management screen.
class FileComboBoxDynCtrlC : public GUI::ComboBoxDynCtrlC, public GUI::ControllerC {
public:
    explicit FileComboBoxDynCtrlC(FileComboModelC* model);
    ~FileComboBoxDynCtrlC() override;

    FileComboModelC* GetModel() const;
    FileComboModelC* GetFileModel() const { return GetModel(); }

    void InitList(bool offerNone) override;
    GUI::ListIteratorC* CreateListIterator() override;
    GUI::ListIteratorC* GetListIterator() override;
    void PositionList(int = 0) override {}  ///< InitList has done it
    GUI::TableDialogC* OpenSelection() override;
    int Validate() override;
    void OnActiveControllerClosed(int id, int exitCode) override;
};

/// Choice of an existing file. Configured through its model.
class FileComboLineCtrlC : public GUI::ComboLineCtrlC {
public:
    FileComboLineCtrlC();

    FileComboModelC* GetModel() const;
    /// The choice is kept for the next run; SaveSelection stores it.
    void SetPersistence(int archiveKey, int applicationId);
    void SaveSelection();
    void UpdateFileList();
    /// One that isn't there is not shown.
    void SelectFile(const StringC& name);
    /// Who comes back to a device finds the file that he had chosen there.
    void ChangeDevice(int device);
    /// Line and device control follow each other.
    void BindDeviceCtrl(ABL::MemoryDeviceCtrlC* ctrl);

    virtual void OnDeviceCtrlChanged(int event, int);
    void Refresh() override;

private:
    FileComboBoxDynCtrlC* GetBox() const;

    OBS::ObserverC m_deviceObserver;
};

}  // namespace GUIEx
