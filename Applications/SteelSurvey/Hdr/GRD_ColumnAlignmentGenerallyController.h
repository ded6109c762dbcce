/*
 * Pairs the command for a column alignment task with the controller in which its columns are
 * chosen. The controller holds the command as a member, so both live equally long.
 */
#pragma once

#include "GRD_SelectController.h"
#include "GRD_TaskCommand.h"

namespace GRD {

/// How far a column stands off the line through two others.
class ColumnAlignmentGenerallyCmd : public TaskCmd {
public:
    bool Execute() override;
    bool CanExecute() const override;
    void Draw() override;
    bool ValidateBeforeStore() const override;
    double GetToleranceFor(double value) const override;
    using TaskCmd::StoreResults;
    // The using line above keeps the base class's other overloads visible, which this override
    // would hide.
    bool StoreResults() override;
};

class ColumnAlignmentGenerallyController : public SelectController {
public:
    void OnInitController() override;
    void OnContinue() override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnGsvShowEvent(int, int view) override;
    void OnUserEvent(int event, int ctrlId) override;

private:
    void PrepareColumnLists();
    void CreateInputControls();
    void Redraw();

    ColumnAlignmentGenerallyCmd m_cmd;
};

}  // namespace GRD
