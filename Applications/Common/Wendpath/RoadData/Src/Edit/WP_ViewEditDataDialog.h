#pragma once

#include "GUI_StandardDialog.h"
#include "OBS_Command.h"
#include "OBS_Observer.h"
#include "RCL_Double.h"

namespace GUI {
class ComboLineCtrlC;
}

namespace WP {

class ViewEditDataModelC;

/// Job, layer, chainage and step. Shows and takes what is measured on the ground.
class ViewEditDataDialogC : public OBS::CommandC, public GUI::StandardDialogC {
public:
    enum CtrlT {
        CTRL_JobName = 1,
        CTRL_Layer = 2,
        CTRL_LineCount = 3,
        CTRL_CentreLine = 4,
        CTRL_Chainage = 5,
        CTRL_Increment = 6,
    };

    explicit ViewEditDataDialogC(ViewEditDataModelC& model);

    void Refresh();

    void OnInitDialog() override;
    void UpdateData() override;

private:
    GUI::ComboLineCtrlC& GetLine(CtrlT id) const;
    void OnLayerChosen(int event, int);
    void ShowLayers();
    void ShowLayer();
    void ShowChainage();

    ViewEditDataModelC& m_model;  ///< held by the controller
    OBS::ObserverC m_layerObserver;
    unsigned m_uChainageLine = 0;  ///< the one whose chainages were shown last
    RCL::DoubleC m_start;          ///< where it begins
};

}  // namespace WP
