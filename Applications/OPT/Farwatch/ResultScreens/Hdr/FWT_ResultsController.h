#pragma once

#include "API_String.h"
#include "GUI_Controller.h"

namespace FWT {

class PositionSetListDynCtrl;
class ResultsModel;

/// What the job's sets have to tell: choice of a set and a time, the results in tables and on the map, then what is
/// done with them.
class ResultsController : public GUI::ControllerC {
public:
    ResultsController();

    /// The set on which the list stands when it opens.
    void SetLastSelectedSet(const StringC& name) { m_setToSelect = name; }
    StringC m_setToSelect;

    void OnInitController() override;
    void OnControllerActivated() override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnF1Pressed() override;

private:
    enum ControllerID { CTL_TimeRangeFilter = 1, CTL_SetResults = 2, CTL_ManageResults = 3 };

    ResultsModel& GetResultsModel() const;
    void Run(ControllerID id);
    bool LoadSetDefinition();
    void Calculate();

    PositionSetListDynCtrl* m_uxList;  ///< the dialog's
};

}  // namespace FWT
