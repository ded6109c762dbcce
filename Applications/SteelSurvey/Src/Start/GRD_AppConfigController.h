#pragma once

#include "ABL_AppConfigController.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_GController.h"

namespace GRD {

class AppConfigModel;

/// Choice among the point codes of the design job.
class CodesComboLine : public GUI::ComboLineCtrlC {
public:
    CodesComboLine();

    void ShowCode(const StringC& code);  ///< also one that the job lacks
    StringC GetCode() const;
};

/// Which points of the design job are columns.
class CfgDesignPage : public GUI::GControllerC {
public:
    enum DialogIdT { DLG_Dialog = 1 };

    CfgDesignPage();

    CodesComboLine* GetCodes() const { return m_pCodes; }
    bool CanRun(WhereToRunFlagT) override { return true; }
    void OnInitController() override;

private:
    CodesComboLine* m_pCodes;  ///< held by the page
};

class AppConfigController : public ABL::AppConfigControllerC {
public:
    explicit AppConfigController(GUI::AppBaseC* application) : AppConfigControllerC(application) {}

    /// The first time it loads what is stored.
    bool SetModel(GUI::ModelC* model) override;

    void UpdateModel(unsigned id, CPI::ArchiveC* archive) override;
    void ReadModel(unsigned id, CPI::ArchiveC* archive) override;

    void OnInitController() override;
    void OnF1Pressed() override;

private:
    AppConfigModel* GetConfigModel() const;

    CfgDesignPage* m_pPage = nullptr;  ///< held by the dialog
};

}  // namespace GRD
