#pragma once

#include "GUI_GController.h"

namespace ABL {
class JobComboBoxC;
}
namespace ODM {
class DbDatabaseC;
}

namespace FWT {

class ResultsModel;
struct PositionResults;

/// Stores the marked means as points of a job, under the names of their positions with a prefix or suffix.
class ResultsOutputToDbController : public GUI::GControllerC {
public:
    bool SetModel(GUI::ModelC* model) override;  ///< takes only a ResultsModel
    void OnInitController() override;
    void OnF1Pressed() override;

private:
    using PointsT = std::vector<std::pair<StringC, const PositionResults*>>;

    const ResultsModel& GetResultsModel() const;
    int StorePoints();
    /// With their new names, without those that stay as they are: known points, and what the user wants to keep.
    PointsT ChoosePoints(ODM::DbDatabaseC* job) const;

    ABL::JobComboBoxC* m_pJobs = nullptr;  ///< the dialog's
};

}  // namespace FWT
