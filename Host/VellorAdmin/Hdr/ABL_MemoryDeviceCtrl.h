#pragma once

#include "ABL_AppSystemInfo.h"
#include "API_Export.h"
#include "GUI_ComboLineCtrl.h"
#include "OBS_Observer.h"

namespace ABL {

/// Choice of a memory device: those present of 1, 8 and 16, which are also the ids of its entries. The user's change
/// raises event 1 and then 6.
class VELLOR_EXPORT MemoryDeviceCtrlC : public GUI::ComboLineCtrlC {
public:
    MemoryDeviceCtrlC();

    AppSystemInfoC::eDevicesT GetSelectedDevice() const;
    /// False when the device is not there.
    bool SetSelectedMemDevice(AppSystemInfoC::eDevicesT device);
    void Refresh() override;

    static StringC GetDeviceName(AppSystemInfoC::eDevicesT device);

private:
    void AddNewDevices();
    void OnBoxEvent(int event);

    OBS::ObserverC m_boxObserver;
};

/// Choice of a file of one folder by a filter such as "ALN*.KVT", whatever the case.
class VELLOR_EXPORT FileComboLineCtrlC : public GUI::ComboLineCtrlC {
public:
    FileComboLineCtrlC(const StringC& title, const StringC& chooserTitle, const StringC& filter);

    void SetDevice(AppSystemInfoC::eDevicesT device);
    bool OpenFolder(const StringC& path);
    bool SelectFile(const StringC& name);
    StringC GetFolder() const { return m_strFolder; }
    /// Host text 5056 for none.
    StringC GetFileName() const;

private:
    void ReadFolder();

    StringC m_strFilter;
    StringC m_strFolder;
};

}  // namespace ABL
