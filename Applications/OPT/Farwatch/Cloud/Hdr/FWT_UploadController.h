#pragma once

#include "FWT_CloudUploader.h"
#include "GUI_Controller.h"

#include <memory>
#include <vector>

namespace GUI {
class CheckBoxCtrlC;
class CtrlC;
class LayoutC;
}  // namespace GUI

namespace FWT {

struct CloudSettings;

/// Login of the monitoring service, whether results go there by themselves, and all results of the job at once.
class UploadController : public GUI::ControllerC {
public:
    explicit UploadController(CloudUploader& uploader) : m_uploader(uploader) {}

    /// Server and login as stored; false when there is no login.
    static bool SetupCloudService(const std::shared_ptr<CloudService>& service, bool& autoSend);

    void OnInitController() override;
    void OnF1Pressed() override;
    void OnF3Pressed() override;
    void OnF5Pressed() override;
    void OnF6Pressed() override;
    void OnSHF1Pressed() override;
    void OnSHF3Pressed() override;

private:
    void CreateDialog();
    void LoadSettings();
    CloudSettings GetSettings() const;
    bool CheckInput();
    static bool CreateUploadFile(const StringC& path);
    void ShowVisitPage();

    CloudUploader& m_uploader;

    // Held by the dialog.
    GUI::LayoutC* m_pLoginLayout = nullptr;
    GUI::ComboLineCtrlC* m_uxUser = nullptr;
    GUI::ComboLineCtrlC* m_uxPass = nullptr;
    GUI::CheckBoxCtrlC* m_uxAutoSend = nullptr;
    GUI::ComboLineCtrlC* m_uxServer = nullptr;
    GUI::ComboLineCtrlC* m_uxPath = nullptr;
    std::vector<std::shared_ptr<GUI::CtrlC>> m_replaced;  ///< the login, once it has left the dialog
};

}  // namespace FWT
