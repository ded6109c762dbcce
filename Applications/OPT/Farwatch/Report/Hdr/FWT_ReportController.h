#pragma once

#include "GUI_GController.h"

#include <functional>

namespace GUI {
class TextCtrlC;
}
namespace GUIEx {
class FileComboLineCtrlC;
class FileNewComboLineCtrlC;
class ProgressI;
}  // namespace GUIEx

namespace FWT {

class ResultsModel;

/// Writes the report, as it is or through a stylesheet.
class ReportController : public GUI::GControllerC {
public:
    /// The results outlive it.
    explicit ReportController(ResultsModel& results);

    void OnInitController() override;
    void OnUserEvent(int event, int ctrlId) override;
    void OnF1Pressed() override;

private:
    void BuildDialog();
    void ChooseStylesheet();
    void UpdateStylesheetInfo();
    void SaveSettings();

    // False after telling the user why, unless he has cancelled.
    bool Write(const StringC& path);
    /// Write answers why it couldn't.
    static bool ShowProgress(const std::function<StringC(GUIEx::ProgressI& progress)>& write);

    ResultsModel& m_results;

    // Held by the dialog.
    GUIEx::FileComboLineCtrlC* m_uxStylesheet = nullptr;
    GUI::TextCtrlC* m_uxStylesheetDescription = nullptr;
    GUIEx::FileNewComboLineCtrlC* m_uxToFilename = nullptr;
};

}  // namespace FWT
