/*
 * Drops a number such as " (2)" from the proposed name and counts up from 2 until no file has the
 * path: "Hall (2)" becomes "Hall (3)" when the first is taken.
 */
#include "PCC_FreeFileName.h"

#include "GUIEx_FileNewComboLineCtrl.h"
#include "IO_File.h"
#include "IO_Path.h"

#include <regex>
#include <string>

namespace PCC {

void ProposeFreeName(GUIEx::FileNewComboLineCtrlC& file)
{
    const std::string name = IO::Path::GetFileNameWithoutExtension(file.GetNewFileName()).ToUtf8();
    const std::string first = std::regex_replace(name, std::regex(R"( \(\d+\)$)"), "");
    for (int number = 2; IO::File::Exists(file.GetNewFilePath()); ++number) {
        file.SetNewFileName(StringC(first + " (" + std::to_string(number) + ")"));
        file.AppendDefaultExtension();
    }
}

}  // namespace PCC
