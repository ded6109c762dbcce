#pragma once

#include "GRD_Column.h"
#include "GRD_GsvCanvas.h"
#include "GUIEx_GsvDataManagementBinding.h"
#include "GUI_GController.h"
#include "GUI_TabbedController.h"

namespace ABL {
class DataManagementFeatureCtrlC;
}

namespace GRD {

class AppModel;
class DataManagementColumnComboLine;

/// The fields of a choice, below a text that explains it.
class SelectInputPage : public GUI::GControllerC {
public:
    enum IdT { DLG_Input = 1, CT_Description = 9999 };

    void SetDescription(const StringC& description) { m_strDescription = description; }
    void CreateDialog();

    bool CanRun(WhereToRunFlagT where) override { return (where & WTR_TabbedDialog) != 0; }
    void OnInitController() override;

private:
    StringC m_strDescription;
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
    // In this order, then the fields, then OnInitController of this class.
    void CreateGsv();
    void CreateInputPage(const StringC& description);

    /// The model's column lists 0 to 2 are the measured columns.
    void UseMeasuredColumns();
    GUIEx::StandardDialog* GetInputDialog() const;
    /// The caller gives it one of the ids 7, 8, 9 and a label.
    /// @param prompt shown when a tap on the map moves on to this field
    DataManagementColumnComboLine* AddColumnCombo(const StringC& prompt, ColumnVecT* columns);
    enum FeatureKindT { FK_Line, FK_Area };
    /// Gets the id 6.
    ABL::DataManagementFeatureCtrlC* AddLineCtrl(const StringC& prompt, ODM::DbDatabaseC* job, FeatureKindT kind);
    ColumnPtrT GetColumnFromCombo(int ctrlId) const;  ///< an empty one when nothing is chosen
    int GetMeasureFieldId() const { return m_iMeasureFieldId; }
    void OpenMeasMenu();
    AppModel* GetAppModel() const;

private:
    GUIEx::GsvDataManagementBinding m_binding;
    int m_iMeasureFieldId = 0;               ///< field whose column is being measured
    SelectInputPage* m_InputPage = nullptr;  ///< held by the dialog, as the map
    GSV::GeospatialViewCtrlC* m_gsv = nullptr;
    GsvCanvas m_gsvCanvas;
    OBS::ObserverC m_ctrlObserver{[this](int event, int id) { OnCtrlEvent(event, id); }};
    OBS::ObserverC m_showObserver{[this](int a, int view) { OnGsvShowEvent(a, view); }};
};

}  // namespace GRD
