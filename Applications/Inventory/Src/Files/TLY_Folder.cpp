#include "TLY_Folder.h"

#include "IO_File.h"
#include "IO_Path.h"
#include "IO_Utils.h"

namespace TLY {

StringC GetFilePath(int device, int folder, const StringC& fileName)
{
    StringC path = IO::Utils::ComposePath(device, folder == FD_Job ? IO::F_MeasJob : IO::F_Data);
    if (path.IsEmpty()) {
        return {};
    }
    if (folder == FD_Inventory) {
        path = IO::Path::Combine(path, L"Inventory");
        IO::Directory::CreateDirectory(path);
    }
    return IO::Path::Combine(path, fileName);
}

}  // namespace TLY
