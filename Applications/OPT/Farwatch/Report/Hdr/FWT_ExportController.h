#pragma once

#include "ABL_DMPointFilterSetting.h"
#include "GUI_Controller.h"

#include <optional>

namespace GUIEx {
class FileComboLineCtrlC;
class FileNewComboLineCtrlC;
}  // namespace GUIEx

namespace FWT {

class PositionSet;

/// Writes the job's points into a text file, in the layout that the office has chosen.
class ExportController : public GUI::ControllerC {
public:
    void OnInitController() override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnF1Pressed() override;
    void OnSHF4Pressed() override;
    void OnSHF6Pressed() override;

private:
    enum ControllerIdT { CTL_Filter = 1, CTL_CoorSys = 2 };

    void BuildDialog();
    void LoadSettings();
    void SaveSettings();
    std::optional<int> Export();

    ABL::DMPointFilterSettingC m_filter;

    // Held by the dialog.
    GUIEx::FileComboLineCtrlC* m_uxFormat = nullptr;
    GUIEx::FileNewComboLineCtrlC* m_uxPath = nullptr;
};

}  // namespace FWT
