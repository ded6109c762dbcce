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

class InventoryModelC;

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

/// Asks for a card or stick that isn't there; false when the user gives up.
VELLOR_EXPORT bool WaitForDevice(ABL::AppSystemInfoC::eDevicesT device);

/// The path of a new file. Empty, and the user knows why, when it would replace one that is to stay.
VELLOR_EXPORT StringC FindNewFile(InventoryModelC& model, ABL::AppSystemInfoC::eDevicesT device, int folder,
                                  const StringC& fileName);

/// With this extension at its end, which may be there already.
VELLOR_EXPORT StringC AddExtension(StringC fileName, const StringC& extension);

}  // namespace TLY
