#pragma once

#include "ABL_AppSystemInfo.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_ModelHandler.h"
#include "OBS_Observer.h"
#include "PCC_WendpathLayer.h"

#include <map>

namespace PCC {

/// The choice of a road or a tunnel; with it go a line for the layer and one that shows the layer's centreline. All
/// three belong to their dialog.
class AlignmentDesignCtrl : public GUI::ComboLineCtrlC, public GUI::ModelHandlerC {
public:
    static constexpr int CENTRELINE = 666;

    /// Whether there is a job of this kind, in the grid of the points.
    static bool IsOffered(ABL::AppSystemInfoC::JobModeT mode);

    AlignmentDesignCtrl();

    // Each once; null afterwards.
    GUI::ComboLineCtrlC* CreateLayersCtrl();  ///< takes the id of the item with the layer's name
    GUI::ComboLineCtrlC* CreateCenterlineCtrl();

    /// Design and layer name, by the ids of the two lines.
    void UpdateModel(GUI::ModelC* model) const;
    void ReadFromModel(GUI::ModelC* model);

    ABL::AppSystemInfoC::JobModeT GetLayerKind() const;
    /// An empty one when none is chosen.
    const RoadLayerInfo& GetSelectedLayer() const { return m_layer; }

    void InitCtrl() override;
    void ExitCtrl() override;

private:
    void ShowLayers();
    void ShowSelectedLayer();

    GUI::ComboLineCtrlC* m_pclLayers = nullptr;
    GUI::ComboLineCtrlC* m_pclCenterline = nullptr;
    std::vector<RoadLayerInfo> m_layers;
    RoadLayerInfo m_layer;
    std::map<ABL::AppSystemInfoC::JobModeT, StringC> m_chosenLayers;  ///< of each design
    OBS::ObserverC m_designObserver;
    OBS::ObserverC m_layerObserver;
};

}  // namespace PCC
