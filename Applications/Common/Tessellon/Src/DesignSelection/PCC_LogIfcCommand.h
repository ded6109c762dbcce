#pragma once

#include "ABL_TapMapCommand.h"

namespace PCC {

/// Writes the selected objects of the building model, or all of them, to IfcLogger.xml in the data folder.
class LogIfcCommand : public ABL::TapMapCommandC {
public:
    bool Execute() override;
    bool CanExecute() const override { return true; }
};

}  // namespace PCC
