#pragma once

#include "GUI_CheckBoxCtrl.h"
#include "OBS_Observer.h"

#include <initializer_list>
#include <vector>

namespace GUI {
class DialogC;
}

namespace GUIEx {

/// A control that holds further controls of its dialog.
class ContainerCtrl {
public:
    virtual ~ContainerCtrl() = default;
    virtual GUI::BaseCtrlC* GetFirstCtrl() = 0;
    virtual GUI::BaseCtrlC* GetNextCtrl() = 0;
    virtual void UpdateCtrls() = 0;

    /// The container and all that it holds, nested ones included; the dialog owns them then.
    bool AddToDialog(GUI::DialogC* dialog, bool group);

protected:
    GUI::BaseCtrlC* m_ctrl = nullptr;
};

/// A check box that shows its controls only while it is ticked.
class CheckBoxContainerCtrl : public ContainerCtrl, public GUI::CheckBoxCtrlC {
public:
    CheckBoxContainerCtrl(int id, const StringC& label, std::initializer_list<GUI::BaseCtrlC*> ctrls = {});

    GUI::BaseCtrlC* AddCtrl(GUI::BaseCtrlC* ctrl);  ///< before the box is in a dialog; gives it back

    GUI::BaseCtrlC* GetFirstCtrl() override;
    GUI::BaseCtrlC* GetNextCtrl() override;
    void UpdateCtrls() override;
    virtual void OnCtrlEvent(int event, int);

    void SetValue(bool checked) override;
    void Refresh() override;

private:
    std::vector<GUI::BaseCtrlC*> m_ctrls;  ///< the dialog's
    int m_iWalk = -1;
    OBS::ObserverC m_observer;
};

}  // namespace GUIEx
