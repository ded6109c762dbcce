#pragma once

#include "GUI_GController.h"

namespace GUIEx {
class FileComboLineCtrlC;
}

namespace PCC {

class PointCloudI;

/// Reads measured points from a file and makes them the compared cloud.
class PointsImporterController : public GUI::GControllerC {
public:
    enum { DLG_File = 1 };

    /// An ImportResultT. The file type is RS_FromPts, RS_FromPtsXY or RS_FromPtsYX; the unit factor leads to metres. At
    /// most 900,000 points are taken. Trouble with the file is an IO::IOException.
    static int ImportPoints(const StringC& path, PointCloudI& cloud, int fileType, double unitFactor);

    void OnInitController() override;
    void OnUserEvent(int event, int controlId) override;
    void OnF1Pressed() override;

private:
    void CreateDialog();
    void ApplyFileType();

    GUIEx::FileComboLineCtrlC* m_uxFile = nullptr;
};

}  // namespace PCC
