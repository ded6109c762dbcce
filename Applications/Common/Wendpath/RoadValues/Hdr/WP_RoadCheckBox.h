#pragma once

#include "GUI_CheckBoxCtrl.h"
#include "WP_SetoutFollower.h"

namespace WP {

/// A switch of the active setout.
class RoadCheckBoxC : public GUI::CheckBoxCtrlC, public SetoutFollowerC {
public:
    RoadCheckBoxC(int labelToken, int item);

    void RefreshControl();

protected:
    /// After the setout has the new state and has announced it.
    virtual void OnValueStored() {}

private:
    void OnSetoutModelChanged(int item, int) override;
    void OnCtrlChanged(int event, int);

    OBS::ObserverC m_ctrlChangedObserver;
    int m_iItem;
};

}  // namespace WP
