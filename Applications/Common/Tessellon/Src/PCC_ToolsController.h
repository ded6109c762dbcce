#pragma once

#include "GUI_Controller.h"
#include "OBS_Observer.h"

namespace PCC {

class AppModel;

/// The menu of tools, with those that the present data allow. It ends with the tool that was chosen.
class ToolsController : public GUI::ControllerC {
public:
    void OnInitController() override;
    void OnActiveControllerClosed(int controllerId, int exitCode) override;
    void OnF1Pressed() override;
    void OnSHF6Pressed() override;

    virtual void OnMenuEvent(int eventCode, int itemId);

private:
    enum DialogT { DLG_MenuGraph = 1, DLG_ExportScan = 2 };
    enum ControllerT { CTL_Report = 1, CTL_ExportMesh = 2, CTL_Statistics = 3, CTL_CreateSections = 4 };
    enum MenuItemT { MGI_Statistics = 1, MGI_CreateReport = 2, MGI_ExportMesh = 3, MGI_CreateSections = 5 };

    AppModel* GetAppModel() const;
    void CreateMenu();
    template <class ControllerT>
    void Run(int controllerId);
    void RunCreateSections();
    void ExportScan();

    OBS::ObserverC m_menuObserver{[this](int code, int id) { OnMenuEvent(code, id); }};
};

}  // namespace PCC
