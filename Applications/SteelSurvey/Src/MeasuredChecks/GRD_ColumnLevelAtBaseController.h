#pragma once

#include "GRD_MeasController.h"
#include "GRD_TaskCommand.h"
#include "GUIEx_GsvDataManagementBinding.h"

namespace GRD {

/// How high a measured point stands over the design height; a base plate still to come counts with it.
class ColumnLevelAtBaseCmd : public TaskCmd {
public:
    bool Execute() override;
    bool CanExecute() const override;
    bool ValidateBeforeStore() const override;
    double GetToleranceFor(double value) const override;
    using TaskCmd::StoreResults;
    bool StoreResults(GUI::ModelC* surveyModel) override;

private:
    void DrawResult(double difference) const;
};

/// Measures at the base of the design column that is chosen on the page of the results.
class ColumnLevelAtBaseController : public MeasController {
public:
    ColumnLevelAtBaseController();

    void OnInitController() override;
    virtual void OnCtrlEvent(int event, int ctrlId);

protected:
    void AddPages() override;
    void InitGsv() override;
    void SetResultsApplication() override;
    void ClearNumbers() override;

private:
    void LoadConfig();
    void SaveConfig();
    void OnColumnsChanged(int event);
    void TakeDesignColumn();
    void Compare();

    ColumnLevelAtBaseCmd m_cmd;
    GUIEx::GsvDataManagementBinding m_binding;
    double m_dDesignHeight = GMP::UNDEFINED;  ///< of the column that is shown; another one can be typed
    OBS::ObserverC m_ctrlObserver{[this](int event, int id) { OnCtrlEvent(event, id); }};
    OBS::ObserverC m_columnsObserver{[this](int event, int) { OnColumnsChanged(event); }};
};

}  // namespace GRD
