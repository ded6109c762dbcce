#pragma once

#include "GUI_Controller.h"

namespace FWT {

class PositionListDynControl;
class PositionSetModel;

/// The page with the positions of a set. They are added, changed and removed in the job at once, whatever becomes of
/// the editor.
class PositionTableController : public GUI::ControllerC {
public:
    enum DialogIdT { DLG_Table = 1, DLG_JobSelection = 2 };
    enum ControllerIdT { CTL_New = 1, CTL_Edit = 2 };

    PositionTableController();

    bool SetModel(GUI::ModelC* model) override;
    bool CanRun(WhereToRunFlagT where) override { return where == WTR_TabbedDialog; }
    void OnControllerActivated() override;
    void OnActiveDialogClosed(int id, int exitCode) override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnF2Pressed() override;
    void OnF3Pressed() override;
    void OnF4Pressed() override;
    void OnSHF4Pressed() override;

private:
    PositionSetModel& GetSetModel() const;
    void SetFunctionKeys();
    void ShowJobMenu();
    void ChoosePoints(int jobUse);
    void AddChosenPoints();
    /// Tells what happens to the rounds, if there are some.
    bool ConfirmRemoval(StringC question) const;
    bool RemoveSelected();

    PositionListDynControl* m_uxList;  ///< the dialog's
    double m_dOpenedAt;                ///< date-time; the surveyor may go back and forth between measuring and choosing
};

}  // namespace FWT
