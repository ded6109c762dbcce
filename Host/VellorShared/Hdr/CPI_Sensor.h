#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "CPI_Result.h"

#include <array>
#include <filesystem>
#include <functional>

namespace CPI {

/// The controller as a device: its memory devices with their folders. They lie below one root that the host program
/// sets; a card or stick is there as long as its folder is.
class VELLOR_EXPORT SensorC {
public:
    enum DeviceT : unsigned {
        DE_Internal = 1,
        DE_System = 4,  ///< never offered to users
        DE_SDCard = 8,
        DE_Usb = 16,
    };
    /// All that the host knows; 2 is never present.
    static constexpr std::array<unsigned, 5> Devices{DE_Internal, 2, DE_System, DE_SDCard, DE_Usb};

    enum FolderT {
        ftRoot,
        ftUserAscii,  ///< data
        ftFormats,    ///< stylesheets and format files
        ftAddJobs,    ///< jobs
        ftPointRelatedDB = ftAddJobs,
        ftGeoid,  ///< geoid and correction models
    };

    static SensorC* GetInstance();

    /// Absolute, with "/" at the end. The folder exists and can be written to. Not RC_OK, and `path` unchanged, when
    /// the device is absent.
    int GetPath(unsigned device, FolderT folder, StringC& path);
    unsigned GetPresentDevices();
    /// Not RC_OK for 0 and absent devices.
    int GetFreeSpaceOnDevice(unsigned device, unsigned long long* bytes);
    /// Of the connected total station.
    int GetSerialNumber(StringC& number);
    /// In the installed viewer; false without one.
    bool DisplayFile(const StringC& path);
    bool IsReducedDevice() const { return false; }

    // For the host program and tests.
    void SetRoot(const StringC& path);
    /// Puts a card or stick in, or takes it out; it keeps what is on it.
    bool SetPresent(unsigned device, bool present);
    void SetFileViewer(std::function<bool(const StringC& path)> viewer) { m_viewer = std::move(viewer); }

private:
    SensorC();

    std::filesystem::path GetFolder(unsigned device) const;
    bool IsPresent(unsigned device) const;

    std::filesystem::path m_root;
    std::function<bool(const StringC&)> m_viewer;
};

VELLOR_EXPORT SensorC* Sensor();

}  // namespace CPI
