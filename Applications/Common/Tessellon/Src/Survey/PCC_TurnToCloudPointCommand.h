#pragma once

#include "GSV_ContextMenuCommand.h"
#include "GUI_ModelHandler.h"

namespace GSV {
class GeospatialViewCtrlC;
}

namespace PCC {

/// Turns the total station to the point whose values the model shows.
class TurnToCloudPointCommand : public GSV::ContextMenuCommandI, public GUI::ModelHandlerC {
public:
    bool Execute() override;
    bool CanExecute() const override;
};

/// Adds it to a map's menu, and the host's command of the same name, which keeps the zenith angle: that one is for
/// points without a height.
void AddTurnToPoint(GSV::GeospatialViewCtrlC& map, GUI::ModelC* model);

}  // namespace PCC
