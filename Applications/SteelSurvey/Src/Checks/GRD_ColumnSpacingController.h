#pragma once

#include "GRD_SelectController.h"
#include "GRD_TaskCommand.h"

namespace GRD {

/// How much the distances of two columns along both axes of the grid fall short of the design. Without a design point
/// for each only the distances.
class ColumnSpacingCmd : public TaskCmd {
public:
    ColumnSpacingCmd();

    bool Execute() override;
    bool CanExecute() const override;
    bool ValidateBeforeStore() const override;
    /// @param length the designed distance
    double GetToleranceFor(double length) const override;
    using TaskCmd::StoreResults;
    bool StoreResults() override;

protected:
    ColumnSpacingCmd(int descriptionToken, const char* record) : m_iDescription(descriptionToken), m_szRecord(record) {}

private:
    void DrawResult(const Point& first, const Point& second, const char* colourEast, const char* colourNorth) const;

    int m_iDescription;
    const char* m_szRecord;
};

/// The same from one end of the building to the other.
class ColumnBuildingLengthCmd : public ColumnSpacingCmd {
public:
    ColumnBuildingLengthCmd();

    double GetToleranceFor(double length) const override;
};

class ColumnSpacingController : public SelectController {
public:
    void OnInitController() override;
    void OnContinue() override;

protected:
    TaskCmd& GetTaskCmd() override { return m_cmd; }

private:
    ColumnSpacingCmd m_cmd;
};

class ColumnBuildingLengthController : public ColumnSpacingController {
public:
    void OnContinue() override;

protected:
    TaskCmd& GetTaskCmd() override { return m_cmd; }

private:
    ColumnBuildingLengthCmd m_cmd;
};

}  // namespace GRD
