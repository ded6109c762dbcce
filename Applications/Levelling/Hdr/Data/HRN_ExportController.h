#pragma once

#include "GUI_Controller.h"

namespace GUI {
class CheckBoxCtrlC;
}
namespace GUIEx {
class FileNewComboLineCtrlC;
class ProgressI;
}  // namespace GUIEx

namespace HRN {

class ModelC;
struct ExportT;

/// Writes the current line, or all lines of the job, into one file.
class ExportControllerC : public GUI::ControllerC {
public:
    explicit ExportControllerC(ModelC* model);

    void OnF1Pressed() override;
    void OnUserEvent(int event, int ctrlId) override;

private:
    enum CtrlT { CI_Format = 1, CI_Device, CI_Folder, CI_FileName, CI_AllLines };

    ModelC& GetLevelling() const;
    int GetFormat() const;
    void KeepChoices();
    std::optional<ExportT> MakeFile(GUIEx::ProgressI& progress) const;

    GUIEx::FileNewComboLineCtrlC* m_pFile;  ///< the dialog's, as the next
    GUI::CheckBoxCtrlC* m_pAllLines;
};

}  // namespace HRN
