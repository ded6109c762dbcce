#pragma once

#include "API_String.h"

namespace IO {

/// Standard folders: 5 to 9 belong to the jobs in use, the others lie on a memory device.
enum FolderT {
    F_Root = 0,
    F_Data = 1,  ///< also for every number without a folder
    F_Formats = 4,
    F_MeasJob = 5,
    F_RoadJob = 6,
    F_RailJob = 7,
    F_TunnelJob = 8,
    F_DataJob = 9,
    F_Inventory = 10,  ///< inside F_Data
};

namespace Utils {

/// The memory device on which a path lies, as the device service numbers it; 0 when it lies on none.
unsigned GetDeviceCPI(const StringC& path);
/// Mode (ABL::AppSystemInfoC::JobModeT) of the job that a folder from 5 to 9 belongs to.
int GetJobFolderKind(int folder);
/// Absolute; on the default device, or of a job. Empty when there is none.
StringC GetFolderPath(int folder);
/// The same on this device (ABL::AppSystemInfoC::eDevicesT), which job folders ignore.
StringC ComposePath(int device, int folder);

}  // namespace Utils
}  // namespace IO
