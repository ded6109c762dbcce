#pragma once

#include "API_String.h"
#include "GUI_GController.h"

#include <map>
#include <memory>

namespace GUIEx {
class FileComboLineCtrlC;
}

namespace PCC {

class Surface;
struct MeshInfo;

/// Reads a design surface from a file and makes it the reference.
class SurfaceImporterController : public GUI::GControllerC {
public:
    enum { DLG_File = 1 };

    /// An ImportResultT. The file type is one of RS_FromDxf3DFace to RS_FromStl; the unit factor leads to metres.
    /// Trouble with the file is an IO::IOException.
    static int ImportSurface(Surface& surface, const StringC& path, int fileType, double unitFactor);

    void OnInitController() override;
    void OnUserEvent(int event, int controlId) override;
    void OnF1Pressed() override;

private:
    void CreateDialog();
    void ApplyFileType(int fileType);
    void OfferDataTypes(bool offer);
    void ShowInfo();
    void ShowCounts(const MeshInfo& info) const;
    void UseAsReference(std::unique_ptr<Surface> surface, const StringC& name);

    GUIEx::FileComboLineCtrlC* m_uxFile = nullptr;
    int m_iFileType = 0;
    std::map<int, StringC> m_files;  ///< chosen before the user looked at another type
};

}  // namespace PCC
