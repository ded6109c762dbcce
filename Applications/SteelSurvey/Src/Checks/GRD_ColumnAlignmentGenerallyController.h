/*
 * Pairs the alignment command with the page that chooses its columns: the first two give the line
 * and the third is checked against it. The page hands its command to the base class through
 * GetTaskCmd.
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
    bool StoreResults() override;
};

class ColumnAlignmentGenerallyController : public SelectController {
public:
    void OnInitController() override;
    void OnContinue() override;

protected:
    TaskCmd& GetTaskCmd() override { return m_cmd; }

private:
    // Held by value, so the reference from GetTaskCmd lives as long as the controller.
    ColumnAlignmentGenerallyCmd m_cmd;
};

}  // namespace GRD
