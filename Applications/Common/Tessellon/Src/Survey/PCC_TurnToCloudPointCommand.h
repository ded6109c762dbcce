#pragma once

#include "GSV_ContextMenuCommand.h"
#include "GUI_ModelHandler.h"

namespace PCC {

/// Turns the total station to the point whose values the model shows.
class TurnToCloudPointCommand : public GSV::ContextMenuCommandI, public GUI::ModelHandlerC {
public:
    bool Execute() override;
    bool CanExecute() const override;
};

}  // namespace PCC
