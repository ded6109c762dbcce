#pragma once

#include "GUI_GController.h"
#include "PCC_AppConfigModel.h"

namespace GUI {
class CtrlC;
class DialogC;
}  // namespace GUI

namespace PCC {

/// A page of the configuration: each control has the id of the item that it shows and changes.
class ConfigPage : public GUI::GControllerC {
public:
    ConfigPage();

    bool CanRun(WhereToRunFlagT) override { return true; }

protected:
    enum { DLG_Dialog = 1 };

    const AppConfigModel& GetSettings() const;
    void AddInfo(int token);
    void AddBox(AppConfigModel::ItemT item, int token);
    void AddDistance(AppConfigModel::ItemT item, int token, double min, double max);

    GUI::DialogC* m_pDialog;
};

class CfgMapController : public ConfigPage {
public:
    CfgMapController();
    void OnInitController() override;  ///< the debug mode shows two lines more
};

class CfgParametersController : public ConfigPage {
public:
    CfgParametersController();
};

class CfgMeshingController : public ConfigPage {
public:
    CfgMeshingController();
    void OnControllerActivated() override;
};

class CfgReportController : public ConfigPage {
public:
    CfgReportController();
};

class CfgDesignController : public ConfigPage {
public:
    CfgDesignController();
};

}  // namespace PCC
