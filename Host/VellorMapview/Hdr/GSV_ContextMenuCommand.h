#pragma once

#include "API_Export.h"
#include "UTL_Command.h"

namespace GLL {
class SelectionItemC;
}

namespace GSV {

class GeospatialViewCtrlC;

/// An entry of the map's menu. When the menu opens, the map calls SetGsvCtrl and then CanExecute; Execute runs after
/// the menu has gone and may close the screen.
class VELLOR_EXPORT ContextMenuCommandI : public UTL::CommandI {
public:
    virtual void SetGsvCtrl(GeospatialViewCtrlC* /*gsvCtrl*/) {}
    /// Asked by the commands that delete a point.
    virtual bool AcceptsObject(const GLL::SelectionItemC& /*object*/) const { return true; }
};

}  // namespace GSV
