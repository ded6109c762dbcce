#pragma once

#include "GUI_CheckBoxCtrl.h"
#include "GUI_ModelHandler.h"
#include "OBS_Command.h"
#include "OBS_Observer.h"

namespace WP {

class SetoutModelC;

/// A switch of the active setout.
class RoadCheckBoxC : public OBS::CommandC, public GUI::CheckBoxCtrlC, public GUI::ModelHandlerC {
public:
    RoadCheckBoxC(int labelToken, int item);

    /// A SetoutModelC; the active one is set already.
    bool SetModel(GUI::ModelC* model) override;
    void RefreshControl();

protected:
    /// After the setout has the new state and has announced it.
    virtual void OnValueStored() {}

private:
    void OnSetoutModelChanged(int item, int);
    void OnCtrlChanged(int event, int);
    SetoutModelC* GetSetoutModel() const;

    OBS::ObserverC m_setoutModelObserver;
    OBS::ObserverC m_ctrlChangedObserver;
    int m_iItem;
};

}  // namespace WP
