#pragma once

#include "GUI_Controller.h"

#include <filesystem>
#include <vector>

namespace GUI {
class ListMultiColCtrlC;
}

namespace VLR {

/// What applications have written for people; F1 shows one.
class FilesControllerC : public GUI::ControllerC {
public:
    FilesControllerC();

    void OnF1Pressed() override;

private:
    std::vector<std::filesystem::path> m_files;
    GUI::ListMultiColCtrlC* m_pList;  ///< held by the dialog; its rows are the places in m_files
};

}  // namespace VLR
