/*
 * Makes a uniquely named folder and removes it in the destructor.
 */
#include "TST_TempFolder.h"

#include <cstdlib>
#include <stdexcept>

namespace TST {

TempFolderC::TempFolderC()
{
    std::string name = (std::filesystem::temp_directory_path() / "vellor-XXXXXX").string();
    // Replaces the six X in place, so the path is taken from the name afterwards.
    if (mkdtemp(name.data()) == nullptr) {
        throw std::runtime_error("no folder for temporary files");
    }
    m_path = name;
}

TempFolderC::~TempFolderC()
{
    std::error_code ignored;
    std::filesystem::remove_all(m_path, ignored);
}

}  // namespace TST
