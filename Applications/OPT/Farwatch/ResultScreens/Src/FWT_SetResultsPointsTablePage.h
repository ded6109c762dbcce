#pragma once

#include "FWT_ResultsTable.h"

namespace FWT {

class ResultsModel;

/// One row for each position that was measured.
class SetResultsPointsTablePage : public ResultsTablePage {
public:
    explicit SetResultsPointsTablePage(ResultsModel& model);

    void OnInitController() override;
    void OnControllerActivated() override;
    void OnF3Pressed() override;

private:
    ResultsModel& m_model;
};

}  // namespace FWT
