#pragma once

#include "GRD_SelectController.h"
#include "GRD_TaskCommand.h"

namespace GRD {

/// How far a column's top lies east and north of its base.
class ColumnInclinationCmd : public TaskCmd {
public:
    bool Execute() override;
    bool CanExecute() const override;
    bool ValidateBeforeStore() const override;
    /// @param height from base to top
    double GetToleranceFor(double height) const override;
    using TaskCmd::StoreResults;
    bool StoreResults() override;

protected:
    /// @param heightPerMetre height over which a column may lean by a metre
    ColumnInclinationCmd(int descriptionToken, const char* record, double heightPerMetre)
        : m_iDescription(descriptionToken), m_szRecord(record), m_dHeightPerMetre(heightPerMetre)
    {
    }

private:
    void DrawResult(const Point& base, const Point& top) const;

    int m_iDescription;
    const char* m_szRecord;
    double m_dHeightPerMetre;
};

class ColumnInclinationGenerallyECmd : public ColumnInclinationCmd {
public:
    ColumnInclinationGenerallyECmd();
};

class ColumnInclinationPortalFrameCmd : public ColumnInclinationCmd {
public:
    ColumnInclinationPortalFrameCmd();
};

class ColumnInclinationController : public SelectController {
public:
    void OnInitController() override;
    void OnContinue() override;
};

class ColumnInclinationGenerallyEController : public ColumnInclinationController {
protected:
    TaskCmd& GetTaskCmd() override { return m_cmd; }

private:
    ColumnInclinationGenerallyECmd m_cmd;
};

class ColumnInclinationPortalFrameController : public ColumnInclinationController {
protected:
    TaskCmd& GetTaskCmd() override { return m_cmd; }

private:
    ColumnInclinationPortalFrameCmd m_cmd;
};

}  // namespace GRD
