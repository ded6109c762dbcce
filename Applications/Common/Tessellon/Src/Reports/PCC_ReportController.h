#pragma once

#include "GUI_GController.h"

namespace GUI {
class TextCtrlC;
}
namespace GUIEx {
class FileComboLineCtrlC;
class FileNewComboLineCtrlC;
}  // namespace GUIEx

namespace PCC {

class AppModel;

/// Writes the report, as it is or through a stylesheet, with the pictures beside it.
class ReportController : public GUI::GControllerC {
public:
    void OnInitController() override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnUserEvent(int event, int ctrlId) override;
    void OnF1Pressed() override;
    void OnSHF1Pressed() override;

private:
    enum { CTL_Config = 1, DLG_File = 1 };

    AppModel& GetAppModel() const;
    void CreateDialog();
    void SetFunctionKeys();
    void ChooseStylesheet();
    void CheckStylesheet();

    // False after telling the user why.
    bool WriteReport(const StringC& path);
    bool WriteXml(const StringC& path);
    bool WriteThroughStylesheet(const StringC& path);
    bool CopyImages(const StringC& folder);

    bool m_bOnlyNamedPoints = false;  ///< that is all the stylesheet shows

    // Held by the dialog.
    GUIEx::FileComboLineCtrlC* m_uxStylesheet = nullptr;
    GUIEx::FileNewComboLineCtrlC* m_uxFile = nullptr;
    GUI::TextCtrlC* m_uxWarning = nullptr;
    GUI::TextCtrlC* m_uxDescription = nullptr;
};

}  // namespace PCC
