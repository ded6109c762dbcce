#pragma once

#include "FWT_PositionSet.h"
#include "GUI_Controller.h"
#include "GUI_StandardDialog.h"

namespace GUI {
class CheckBoxCtrlC;
class ListIteratorC;
}  // namespace GUI
namespace GUIEx {
class CheckBoxContainerCtrl;
}

namespace FWT {

class MonitoringSet;

/// One position of a set. Changes go into the set, not into the job.
class PositionDialog : public GUI::StandardDialogC {
public:
    PositionDialog();

    void ShowPosition(const PositionPtrT& position, const std::shared_ptr<PositionSet>& set);

    void UpdateData() override;

private:
    // The dialog's.
    GUI::ComboLineCtrlC* m_pclPointID;
    GUI::ComboLineCtrlC* m_pclEasting;
    GUI::ComboLineCtrlC* m_pclNorthing;
    GUI::ComboLineCtrlC* m_pclHeight;
    GUI::ComboLineCtrlC* m_pclPrism;
    GUI::CheckBoxCtrlC* m_pclMaster;
    GUIEx::CheckBoxContainerCtrl* m_pclUseAlgAz;
    GUI::ComboLineCtrlC* m_pclAlgAz;

    PositionPtrT m_spPosition;
    std::shared_ptr<MonitoringSet> m_spMonitoringSet;  ///< null for a set of another kind
};

/// Edits the positions of a list one after the other. Each is stored when it is left, whatever becomes of its set.
class PositionController : public GUI::ControllerC {
public:
    enum DialogIdT { DLG_Position = 1 };

    PositionController();

    /// Its texts are names of positions in the set of the model.
    void SetIterator(GUI::ListIteratorC* positions);

    void OnControllerActivated() override;
    bool ConfirmClose(bool leaving) override;
    void OnF1Pressed() override;
    void OnF3Pressed() override;
    void OnF4Pressed() override;

private:
    bool Store();
    void ShowPosition();
    void SetFunctionKeys();

    PositionDialog* m_pDialog;
    GUI::ListIteratorC* m_itr = nullptr;
};

}  // namespace FWT
