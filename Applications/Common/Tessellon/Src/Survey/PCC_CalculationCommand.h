#pragma once

#include "GUI_ModelHandler.h"
#include "UTL_Command.h"

namespace PCC {

class AppModel;

/// Compares the clouds of the application model with its reference. Made on the stack and given the model.
class CalculationCommand : public UTL::CommandI, public GUI::ModelHandlerC {
public:
    /// Both steps; the second only after the first.
    bool Execute() override;
    bool CanExecute() const override;

    /// Meshes a surface that has no triangles yet. False when that failed or was cancelled.
    bool CalculateMesh();
    /// True when nothing is missing any more.
    bool CalculateProjections();

private:
    AppModel* GetAppModel() const;
};

/// A comparison is complete. Says so when no point has a deviation within the limits.
void BeginResults(AppModel& model);

}  // namespace PCC
