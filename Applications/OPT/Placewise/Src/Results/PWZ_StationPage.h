#pragma once

#include "GUI_GController.h"

namespace PWZ {

class AppModel;
class ResectionResultsController;

/// Id, instrument height and code of the station, and the scale of its distances.
class StationPage : public GUI::GControllerC {
public:
    StationPage(ResectionResultsController& results, AppModel* model);

    void OnInitController() override;
    void OnUserEvent(int event, int ctrlId) override;
    void OnF4Pressed() override;  ///< the instrument's scale
    void OnF5Pressed() override;  ///< factors or ppm
    void OnActiveControllerClosed(int id, int exitCode) override;

    void UpdateScaleLines();

private:
    enum ControllerIdT { CTL_Scale = 1 };

    AppModel* GetAppModel() const;

    ResectionResultsController& m_results;
};

}  // namespace PWZ
