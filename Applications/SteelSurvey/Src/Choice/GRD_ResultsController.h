#pragma once

#include "GRD_GsvCanvas.h"
#include "GUI_GController.h"
#include "GUI_TabbedController.h"

#include <set>

namespace GRD {

class AppModel;
class DataManagementColumnComboLine;
class TaskCmd;

/// The chosen columns and the result, laid out for the model's task.
class ResultsPage : public GUI::GControllerC {
public:
    enum DialogIdT { DLG_Results = 1 };

    void CreateCtrls();
    std::vector<DataManagementColumnComboLine*> GetColumnFields() const;

    bool CanRun(WhereToRunFlagT where) override { return (where & WTR_TabbedDialog) != 0; }
};

/// Second step of a task: runs its command as soon as enough columns are chosen, in the fields or on the map.
class ResultsController : public GUI::TabbedControllerC {
public:
    /// Which point of the map goes when one too many is tapped.
    enum SelectionModeT { SM_DropOldest = 1, SM_DropLastButOne = 2 };

    ResultsController();

    // Before the screen opens. The command is borrowed.
    void SetCommand(TaskCmd* command);
    void SetPointCount(int count) { m_PointCount = count; }
    void SetSelectionMode(SelectionModeT mode) { m_eSelectionMode = mode; }
    /// 1 begins on the map.
    void SetFirstPage(int page) { m_iFirstPage = page; }

    void OnInitController() override;
    void OnControllerClosed(int exitCode) override;
    void OnF1Pressed() override;
    void OnF3Pressed() override;
    void OnSHF2Pressed() override;

    virtual void OnGsvSelectionEvent(int id, int type);
    virtual void OnGsvShowEvent(int, int view);
    virtual void OnCtrlEvent(int event, int ctrlId);
    void OnColumnsChanged(int event);

private:
    AppModel* GetAppModel() const;
    void CreatePages();
    void InitGsv();
    void UpdateFunctionKeys();
    void UpdateGsvFromModel();
    void UpdateModelFromGsv();
    void UpdateModelFromFields();
    void KeepTapped(int id);
    GSV::ObjectKeyC GetTapped() const;
    bool IsChoiceAt(const GSV::ObjectKeyC& place) const;
    void TakeNextAtPlace();
    void RunCommand();
    bool Store();

    std::set<int> m_shownViews;
    ResultsPage* m_pPage = nullptr;  ///< held by the dialog, as the map
    GSV::GeospatialViewCtrlC* m_gsv = nullptr;
    GsvCanvas m_gsvCanvas;
    TaskCmd* m_cmd = nullptr;
    int m_PointCount = -1;
    int m_iFirstPage = 0;
    SelectionModeT m_eSelectionMode = SM_DropLastButOne;
    bool m_bHasResult = false;
    bool m_bStored = false;  ///< until the columns change
    OBS::ObserverC m_selectionObserver{[this](int id, int type) { OnGsvSelectionEvent(id, type); }};
    OBS::ObserverC m_showObserver{[this](int a, int view) { OnGsvShowEvent(a, view); }};
    OBS::ObserverC m_ctrlObserver{[this](int event, int id) { OnCtrlEvent(event, id); }};
    OBS::ObserverC m_columnsObserver{[this](int event, int) { OnColumnsChanged(event); }};
};

}  // namespace GRD
