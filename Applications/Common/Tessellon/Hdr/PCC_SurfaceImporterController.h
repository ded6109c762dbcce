#pragma once

#include "GUI_GController.h"

namespace PCC {

class Surface;

/// Reads a design surface from a file and makes it the reference.
class SurfaceImporterController : public GUI::GControllerC {
public:
    enum { DLG_File = 1 };

    /// An ImportResultT. The file type is one of RS_FromDxf3DFace to RS_FromStl; the unit factor leads to metres.
    /// Trouble with the file is an IO::IOException.
    static int ImportSurface(Surface& surface, const StringC& path, int fileType, double unitFactor);

    void OnActiveControllerClosed(int controllerId, int exitCode) override;
    void OnInitController() override;
    void OnUserEvent(int event, int controlId) override;
    void OnF1Pressed() override;
};

}  // namespace PCC
