#pragma once

#include "GUI_ModelHandler.h"
#include "GUI_StandardDialog.h"
#include "OBS_Command.h"
#include "OBS_Observer.h"

namespace GUI {
class BaseCtrlC;
class CheckBoxCtrlC;
class ComboLineCtrlC;
}  // namespace GUI

namespace WP {

/// A page of the stake screen, built from a list of controls. Follows the active setout and its settings.
class BaseMeasDialogC : public OBS::CommandC, public GUI::StandardDialogC, public GUI::ModelHandlerC {
public:
    enum DialogT { DLG_General = 20, DLG_Offsets = 21, DLG_Info = 22 };

    BaseMeasDialogC(DialogT id, int helpId);

    void OnInitDialog() override;
    void RefreshControls() override;

protected:
    /// Id of the control at this place, from 1 on; 0 ends the list, 1 and 2 are places without one. It forms a block
    /// with all controls from `groupCounterpart` on, unless that is 0.
    virtual int GetCtrlId(unsigned short position, int& groupCounterpart) const = 0;
    virtual GUI::BaseCtrlC* CreateCtrl(int id) = 0;  ///< for the caller; null when there is none
    virtual void SetFunctionKeys() {}
    virtual void OnRoadConfigChanged(int, int) {}
    virtual void OnSetoutModelChanged(int, int) {}
    /// Shows and hides; after each refresh.
    virtual void UpdateControlStates() {}

    /// The page's when true, else deleted.
    bool AddCtrl(GUI::BaseCtrlC* ctrl, int id);
    // Null when there is none of this kind.
    GUI::ComboLineCtrlC* GetComboLineCtrl(int id) const;
    GUI::CheckBoxCtrlC* GetCheckBoxCtrl(int id) const;
    void ShowCtrl(int id, bool show) const;
    /// A line of the host for a value of the instrument.
    GUI::BaseCtrlC* CreateSurveyCtrl(int kind) const;

private:
    OBS::ObserverC m_roadConfigObserver;
    OBS::ObserverC m_setoutModelObserver;
};

}  // namespace WP
