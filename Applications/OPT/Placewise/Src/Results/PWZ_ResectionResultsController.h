#pragma once

#include "GUI_TabbedController.h"

namespace PWZ {

class AppModel;
class StationPage;

/// Shows the computed station and stores it.
class ResectionResultsController : public GUI::TabbedControllerC {
public:
    bool SetModel(GUI::ModelC* model) override;
    void OnInitController() override;
    void OnControllerActivated() override;
    void OnF1Pressed() override;
    void OnF5Pressed() override;  ///< back to measuring

    /// After every computation: without a position there is nothing to set.
    void UpdateKeys();
    /// After the settings changed.
    void RefreshStationPage();

private:
    AppModel* GetAppModel() const;
    void ShowResultMessages() const;
    void ShowQualityMessages() const;

    bool m_bStored = false;                 ///< this result, and the instrument has not taken it yet
    StationPage* m_pStationPage = nullptr;  ///< held by the tabs
};

}  // namespace PWZ
