#pragma once

#include "GRD_SelectController.h"
#include "GRD_TaskCommand.h"

namespace GRD {

/// From where the column stands to where the design has it, east and north.
class ColumnPositionAtBaseCmd : public TaskCmd {
public:
    bool Execute() override;
    bool CanExecute() const override;
    bool ValidateBeforeStore() const override;
    double GetToleranceFor(double value) const override;
    using TaskCmd::StoreResults;
    bool StoreResults() override;

private:
    void DrawResult(const ColumnPtrT& column, double east, double north) const;
};

class ColumnPositionAtBaseController : public SelectController {
public:
    void OnInitController() override;
    void OnContinue() override;

protected:
    TaskCmd& GetTaskCmd() override { return m_cmd; }

private:
    ColumnPositionAtBaseCmd m_cmd;
};

}  // namespace GRD
