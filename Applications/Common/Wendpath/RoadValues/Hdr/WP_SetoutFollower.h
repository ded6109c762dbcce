#pragma once

#include "GUI_ModelHandler.h"
#include "OBS_Command.h"
#include "OBS_Observer.h"

namespace WP {

class SetoutModelC;

/// Second base of controls that show or take a value of the active setout.
class SetoutFollowerC : public OBS::CommandC, public GUI::ModelHandlerC {
public:
    /// A SetoutModelC; the active one is set already.
    bool SetModel(GUI::ModelC* model) override;

protected:
    SetoutFollowerC();

    SetoutModelC* GetSetoutModel() const;  ///< reported when missing
    virtual void OnSetoutModelChanged(int, int) {}

private:
    OBS::ObserverC m_setoutModelObserver;
};

}  // namespace WP
