/*
 * Turns folder numbers into absolute paths. GetPath asks the sensor for the host folder on a
 * device; the public functions choose that device, which for job folders comes from the job in
 * use. An empty text stands for failure and is passed on to the caller.
 */
#include "IO_Utils.h"

#include "ABL_AppSystemInfo.h"
#include "API_File.h"
#include "CPI_Sensor.h"
#include "IO_File.h"
#include "IO_Path.h"

namespace IO::Utils {
namespace {

using ABL::AppSystemInfoC;

bool IsJobFolder(int folder)
{
    // Relies on the job folders having numbers without a gap, 5 to 9.
    return folder >= F_MeasJob && folder <= F_DataJob;
}

CPI::SensorC::FolderT GetHostFolder(int folder)
{
    if (IsJobFolder(folder)) {
        // All job folders share this one; GetFolderPath adds the name of the job's own folder.
        return CPI::SensorC::ftAddJobs;
    }
    return folder == F_Root      ? CPI::SensorC::ftRoot
           : folder == F_Formats ? CPI::SensorC::ftFormats
                                 : CPI::SensorC::ftUserAscii;
}

StringC GetPath(unsigned device, int folder)
{
    StringC path;
    if (CPI::Sensor()->GetPath(device, GetHostFolder(folder), path) != CPI::RC_OK) {
        return {};
    }
    if (folder == F_Inventory) {
        path = Path::Combine(path, L"Inventory");
        // Made on each request. The result isn't used, as false also means that the folder is
        // there already.
        Directory::CreateDirectory(path);
    }
    return path;
}

}  // namespace

unsigned GetDeviceCPI(const StringC& path)
{
    const StringC system(API::ToSystemPath(path).string());
    for (const unsigned device : CPI::SensorC::Devices) {
        // The folder of a file at the very root comes without the separator at its end.
        const StringC root = GetPath(device, F_Root);
        // A device without a root is passed over. The first match wins, so the order of the
        // devices counts.
        if (!root.IsEmpty() && (system + L"/").BeginsWith(root)) {
            return device;
        }
    }
    return 0;
}

int GetJobFolderKind(int folder)
{
    switch (folder) {
        case F_RoadJob:
            return AppSystemInfoC::JM_RoadJob;
        case F_RailJob:
            return AppSystemInfoC::JM_RailJob;
        case F_TunnelJob:
            return AppSystemInfoC::JM_TunnelJob;
        case F_DataJob:
            return AppSystemInfoC::JM_DataJob;
        // F_MeasJob, and also every number that is no job folder.
        default:
            return AppSystemInfoC::JM_MeasJob;
    }
}

StringC GetFolderPath(int folder)
{
    if (!IsJobFolder(folder)) {
        return GetPath(AppSystemInfoC::GetDefaultDevice(), folder);
    }
    const auto mode = static_cast<AppSystemInfoC::JobModeT>(GetJobFolderKind(folder));
    AppSystemInfoC* const jobs = AppSystemInfoC::Instance();
    const StringC path = GetPath(jobs->GetJobDevice(mode), folder);
    // Combine would give the bare folder name for an empty path, and that would be a relative
    // path.
    return path.IsEmpty() ? path : Path::Combine(path, jobs->GetJobFolderName(mode));
}

StringC ComposePath(int device, int folder)
{
    return IsJobFolder(folder) ? GetFolderPath(folder) : GetPath(static_cast<unsigned>(device), folder);
}

}  // namespace IO::Utils
