#pragma once

#include "GUI_ComboLineCtrl.h"
#include "GUI_ModelHandler.h"
#include "OBS_Observer.h"

namespace ABL {

/// Shows and edits the point id of a model.
class PointIdLineC : public GUI::ComboLineCtrlC, public GUI::ModelHandlerC {
public:
    PointIdLineC();

    bool SetModel(GUI::ModelC* model) override;
    void Refresh() override;

private:
    class InputC;

    void ShowPointId();

    bool m_bIndividual = false;
    OBS::ObserverC m_modelObserver;
};

}  // namespace ABL
