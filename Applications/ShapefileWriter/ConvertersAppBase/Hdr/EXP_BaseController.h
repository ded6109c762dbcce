#pragma once

#include "ABL_JobHelper.h"
#include "EXP_BaseConfigModel.h"
#include "EXP_BaseConverter.h"
#include "GUI_Controller.h"

namespace ABL {
class JobComboBoxC;
class MemoryDeviceCtrlC;
}  // namespace ABL

namespace EXP {

/// The screen of an export: which job, where to, under which name. F1 runs it.
class BaseControllerC : public GUI::ControllerC {
public:
    enum CtrlT { CI_Job = 1, CI_CoordinateSystem = 2, CI_Name = 3, CI_Folder = 4, CI_Device = 5 };
    enum ChildT { DID_Dialog = 10, CID_Config = 20, CID_Filter = 21 };

    /// @param config settings, loaded by CreateConfigController
    BaseControllerC(BaseConfigModelC* config, const StringC& title, const StringC& nameLabel);

    void OnInitController() override;
    void OnUserEvent(int event, int ctrlId) override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnF1Pressed() override;
    void OnSHF1Pressed() override;
    void OnSHF4Pressed() override;

protected:
    /// With the model given to the constructor.
    virtual std::unique_ptr<ABL::AppConfigControllerC> CreateConfigController() = 0;
    virtual std::unique_ptr<BaseConverterC> CreateConverter(const BaseConfigC& config) = 0;
    /// Asks about output that exists. False: no export.
    virtual bool CheckOutput(const BaseConfigC& config) = 0;
    /// What a complete export tells.
    virtual StringC GetSummary(const BaseDataInfoC& info) const;

    BaseConfigModelC* GetConfigModel() const;

private:
    void ShowJob();
    void OnFolderTypeChanged();
    void KeepChoices();
    void StoreSettings();
    /// False after telling the user what is missing.
    bool PrepareRun(BaseConfigC& config);
    void Run(const BaseConfigC& config);
    void ShowResult(ResultT result, const BaseDataInfoC& info);

    ABL::JobComboBoxC* m_pJobs;         ///< held by its line
    ABL::MemoryDeviceCtrlC* m_pDevice;  ///< held by the dialog
    ABL::JobHelperC m_job;              ///< open while it is chosen
};

}  // namespace EXP
