#pragma once

#include "API_Export.h"
#include "API_String.h"

namespace TLY {

/// Where files of the inventory lie, as the settings keep it.
enum FolderT {
    FD_Data = 0,
    FD_Inventory = 1,
    FD_Job = 2,  ///< of the measurement job, on its own device
};

int GetStandardFolder(int folder);  ///< IO::FolderT

/// Absolute, in a folder that exists; empty without the device or the job.
VELLOR_EXPORT StringC GetFilePath(int device, int folder, const StringC& fileName);

}  // namespace TLY
