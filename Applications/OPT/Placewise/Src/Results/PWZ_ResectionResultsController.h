#pragma once

#include "PWZ_ResultsScreen.h"

namespace PWZ {

class AppModel;

/// Shows the computed station, also on the map, and stores it.
class ResectionResultsController : public ResultsScreen {
public:
    bool SetModel(GUI::ModelC* model) override;
    void OnInitController() override;
    void OnF1Pressed() override;
    void OnF5Pressed() override;  ///< back to measuring

private:
    AppModel* GetAppModel() const;
    /// The stored station and its targets, if the settings ask for a log.
    void LogPoints() const;

    bool m_bStored = false;  ///< this result, and the instrument has not taken it yet
    OBS::ObserverC m_newResultObserver{[this](int, int) { m_bStored = false; }};
};

}  // namespace PWZ
