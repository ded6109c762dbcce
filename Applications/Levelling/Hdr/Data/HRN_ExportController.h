#pragma once

#include "GUI_Controller.h"

namespace ABL {
class MemoryDeviceCtrlC;
}
namespace GUI {
class CheckBoxCtrlC;
}
namespace GUIEx {
class ProgressI;
}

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
    enum FormatT { EF_Text = 0, EF_LandXml = 1 };

    ModelC& GetLevelling() const;
    void AddChoice(int ctrlId, const StringC& label, const StringC& first, const StringC& second, int chosen);
    void OnFolderChanged();  ///< the job's folder lies on the job's device
    void KeepChoices();
    bool IsMemoryDeviceReady() const;
    StringC GetFileName() const;
    std::optional<ExportT> MakeFile(GUIEx::ProgressI& progress) const;

    ABL::MemoryDeviceCtrlC* m_pDevice;  ///< the dialog's, as the next
    GUI::CheckBoxCtrlC* m_pAllLines;
};

}  // namespace HRN
