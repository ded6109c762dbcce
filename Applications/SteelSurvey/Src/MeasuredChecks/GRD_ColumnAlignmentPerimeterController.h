#pragma once

#include "GRD_ReferenceSelectController.h"
#include "GRD_TaskCommand.h"

namespace GRD {

/// How far a measured point lies off the line through two columns, or off a line of the job.
class ColumnAlignmentPerimeterCmd : public TaskCmd {
public:
    bool Execute() override;
    bool CanExecute() const override;
    void Draw() override;
    bool ValidateBeforeStore() const override;
    double GetToleranceFor(double value) const override;
    using TaskCmd::StoreResults;
    bool StoreResults(GUI::ModelC* surveyModel) override;

private:
    /// Where the point belongs on the line.
    struct FootT {
        Point m_point;
        double m_dAlong = 0.0;
        double m_dOffset = 0.0;
    };
    Line GetColumnLine() const;
    bool ProjectOnColumns(const Point& point, FootT& foot) const;
    bool ProjectOnLine(const Point& point, FootT& foot) const;
    Line GetAlignment() const;
};

class ColumnAlignmentPerimeterController : public ReferenceSelectController {
public:
    ColumnAlignmentPerimeterController();

    void OnInitController() override;
    void OnContinue() override;

protected:
    TaskCmd& GetTaskCmd() override { return m_cmd; }

private:
    ColumnAlignmentPerimeterCmd m_cmd;
};

}  // namespace GRD
