#pragma once

#include "ABL_AppSystemInfo.h"
#include "API_Export.h"
#include "GUI_ComboLineCtrl.h"
#include "OBS_Observer.h"

#include <optional>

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

    // What goes into the folder of a job lies on the job's device. It is shown then, and the user's choice waits.
    void FollowJob(AppSystemInfoC::eDevicesT device);
    void FollowUser();
    AppSystemInfoC::eDevicesT GetChosenDevice() const;
    void SetChosenDevice(AppSystemInfoC::eDevicesT device);  ///< the default one when this one isn't there
    void ShowItem(const GUI::GModelC& model, int itemId) override;

    static StringC GetDeviceName(AppSystemInfoC::eDevicesT device);

private:
    void AddNewDevices();
    void OnBoxEvent(int event);

    OBS::ObserverC m_boxObserver;
    std::optional<AppSystemInfoC::eDevicesT> m_waiting;  ///< the user's choice while that of a job is shown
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
