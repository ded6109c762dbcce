#pragma once

#include "GUI_Controller.h"

namespace GUIEx {
class FileNewComboLineCtrlC;
}

namespace PCC {

/// Asks for a file and writes the triangles of the reference into it.
class ExportMeshController : public GUI::ControllerC {
public:
    enum { DLG_ExportMesh = 0 };

    void OnInitController() override;
    void OnF1Pressed() override;

private:
    bool Export();
    unsigned long long EstimateDxfSize() const;

    GUIEx::FileNewComboLineCtrlC* m_uxFile = nullptr;
};

}  // namespace PCC
