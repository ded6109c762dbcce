#pragma once

#include "API_String.h"
#include "PWZ_ResultsScreen.h"

#include <vector>

namespace PWZ {

class AppModel;

/// Shows the computed station, also on the map, and stores it.
class ResectionResultsController : public ResultsScreen {
public:
    bool SetModel(GUI::ModelC* model) override;
    void OnInitController() override;
    void OnTabChange(int entered, int left) override;
    void OnF1Pressed() override;
    void OnF5Pressed() override;  ///< back to measuring

private:
    AppModel* GetAppModel() const;
    bool FollowKnownPoints();
    /// The stored station and its targets, if the settings ask for a log.
    void LogPoints() const;
    /// The station's, then those of the targets.
    std::vector<StringC> GetPointIds() const;

    bool m_bStored = false;  ///< this result, and the instrument has not taken it yet
    StringC m_strOtherIds;   ///< which points were stored under another id, for the user
    OBS::ObserverC m_newResultObserver{[this](int, int) { m_bStored = false; }};
};

}  // namespace PWZ
