#pragma once

#include "GUI_Controller.h"
#include "ODM_DbApplication.h"

#include <memory>

namespace FWT {

class PositionSetEditorTabbedController;
class PositionSetListDynCtrl;
class PositionSetModel;

/// The sets of the measurement job: choose, make, change and delete one. Closes with EC_KEY_CONT once the chosen set is
/// read into the model.
class PositionSetTableController : public GUI::ControllerC {
public:
    enum DialogIdT { DLG_Table = 1 };
    enum ControllerIdT { CTL_New = 1, CTL_Edit = 2 };

    PositionSetTableController();

    bool SetModel(GUI::ModelC* model) override;  ///< takes only a PositionSetModel
    void OnInitController() override;
    void OnControllerActivated() override;
    void OnControllerClosed(int exitCode) override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnF1Pressed() override;
    void OnF2Pressed() override;
    void OnF3Pressed() override;
    void OnF4Pressed() override;

    StringC m_sSetToSelect;  ///< until the model has a set

protected:
    virtual void SetFunctionKeys();
    virtual std::unique_ptr<PositionSetEditorTabbedController> CreateEditor() const;

private:
    PositionSetModel& GetSetModel() const;
    bool ReadSelected();
    void OpenEditor(int id, int title);
    void RemoveNewSet();

    PositionSetListDynCtrl* m_uxList;  ///< the dialog's
    ODM::DbApplicationRefC m_newSet;   ///< stored before it is edited
};

/// The same for monitoring sets.
class MonitorigSetTableController : public PositionSetTableController {
protected:
    std::unique_ptr<PositionSetEditorTabbedController> CreateEditor() const override;
};

}  // namespace FWT
