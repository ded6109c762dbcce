#pragma once

#include "ABL_AppSystemInfo.h"
#include "OBS_Observer.h"

namespace ABL {
class MemoryDeviceCtrlC;
}
namespace GUI {
class ComboLineCtrlC;
class DialogC;
}  // namespace GUI

namespace TLY {

/// Two lines of a dialog, memory device and folder. The job's folder brings its device along.
class VELLOR_EXPORT FolderLinesC {
public:
    /// Adds the lines, which are the dialog's.
    FolderLinesC(GUI::DialogC& dialog, const StringC& deviceLabel, const StringC& folderLabel);

    void Show(ABL::AppSystemInfoC::eDevicesT device, int folder);  ///< another device when this one isn't there
    ABL::AppSystemInfoC::eDevicesT GetDevice() const;
    int GetFolder() const;  ///< FolderT
    ABL::MemoryDeviceCtrlC* GetDeviceLine() const { return m_pDevice; }

private:
    void OnFolderChanged();

    ABL::MemoryDeviceCtrlC* m_pDevice;
    GUI::ComboLineCtrlC* m_pFolder;
    OBS::ObserverC m_folderObserver;
};

}  // namespace TLY
