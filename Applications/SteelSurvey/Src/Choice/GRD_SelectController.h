#pragma once

#include "GRD_GsvCanvas.h"
#include "GRD_ResultsController.h"
#include "GUIEx_GsvDataManagementBinding.h"
#include "GUI_GController.h"
#include "GUI_TabbedController.h"

#include <memory>

namespace ABL {
class DataManagementFeatureCtrlC;
}

namespace GRD {

class AppModel;
class DataManagementColumnComboLine;
class MeasuredI;
class TaskCmd;

/// The fields of a choice, below a text that explains it.
class SelectInputPage : public GUI::GControllerC {
public:
    enum DialogIdT { DLG_Input = 1 };

    void CreateDialog(const StringC& description);

    bool CanRun(WhereToRunFlagT where) override { return (where & WTR_TabbedDialog) != 0; }
};

/// First step of a task: which columns, and for some tasks which line, it works on. Tasks derive from it, build their
/// fields in OnInitController and go on in OnContinue.
class SelectController : public GUI::TabbedControllerC {
public:
    enum ControllerIdT { CTL_MeasMenu = 2, CTL_Results = 3 };

    SelectController();

    void OnInitController() override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnF1Pressed() override;
    void OnF5Pressed() override;
    void OnSHF2Pressed() override;

    virtual void UpdateFunctionKeys();
    virtual void OnContinue() {}
    /// The chosen columns and line into the model; false without a usable line.
    virtual bool TakeSelection(bool withMessages);
    virtual void OnCtrlEvent(int event, int ctrlId);
    virtual void OnGsvShowEvent(int, int view);

    GsvCanvas& GetGsvCanvas() { return m_gsvCanvas; }

protected:
    virtual TaskCmd& GetTaskCmd() = 0;

    /// First of all in OnInitController; the fields follow, and then OnInitController of this class.
    void CreatePages(int titleToken, int descriptionToken);

    GUIEx::StandardDialog* GetInputDialog() const;
    /// @param ctrlId one of AppModel::MI_ColumnName1 to 3; the first field begins on the first column, the second on
    /// the second
    /// @param promptToken shown when a tap on the map moves on to this field
    DataManagementColumnComboLine* AddColumnCombo(int ctrlId, int promptToken, int labelToken);
    enum FeatureKindT { FK_Line, FK_Area };
    /// Gets the id AppModel::MI_LineName.
    ABL::DataManagementFeatureCtrlC* AddLineCtrl(const GSV::JobVecT& jobs, FeatureKindT kind);
    DataManagementColumnComboLine* GetColumnCombo(int ctrlId) const;  ///< null when the task has no such field
    ColumnPtrT GetColumnFromCombo(int ctrlId) const;                  ///< an empty one when nothing is chosen

    /// What the task draws before there is a result.
    void Redraw(bool withMessages);
    /// The first `count` fields into the model. False, and no column there, unless they hold different columns.
    bool TakeColumns(int count);
    void OpenResults(int titleToken, int pointCount, ResultsController::SelectionModeT mode);
    void OpenStep(std::unique_ptr<GUI::ControllerC> step);  ///< as CTL_Results
    AppModel* GetAppModel() const;

private:
    void CreateInputPage(int descriptionToken);
    void CreateGsv();
    void TakeMeasured(const MeasuredI& measured);

    GUIEx::GsvDataManagementBinding m_binding;
    int m_iMeasureFieldId = 0;               ///< field whose column is being measured
    SelectInputPage* m_InputPage = nullptr;  ///< held by the dialog, as the map
    GSV::GeospatialViewCtrlC* m_gsv = nullptr;
    GsvCanvas m_gsvCanvas;
    OBS::ObserverC m_ctrlObserver{[this](int event, int id) { OnCtrlEvent(event, id); }};
    OBS::ObserverC m_showObserver{[this](int a, int view) { OnGsvShowEvent(a, view); }};
};

}  // namespace GRD
