/*
 * Translates the program's folder numbers into the platform's, with F_Data for any unknown one,
 * and builds full file paths.
 */
#include "TLY_Folder.h"

#include "IO_Path.h"
#include "IO_Utils.h"

namespace TLY {

int GetStandardFolder(int folder)
{
    return folder == FD_Job ? IO::F_MeasJob : folder == FD_Inventory ? IO::F_Inventory : IO::F_Data;
}

StringC GetFilePath(int device, int folder, const StringC& fileName)
{
    const StringC path = IO::Utils::ComposePath(device, GetStandardFolder(folder));
    // An empty path is passed on as a failure; combined with the name it could pass for a usable
    // path.
    return path.IsEmpty() ? path : IO::Path::Combine(path, fileName);
}

}  // namespace TLY
