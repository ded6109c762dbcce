#pragma once

#include "GUI_GController.h"

namespace PCC {

class AppModel;

/// The statistics of the last comparison. Needs the application model.
class StatisticController : public GUI::GControllerC {
public:
    enum DialogT { DLG_Statistics = 1 };
    enum CtrlT { CI_Histogram = 87, CI_BeyondColours = 88 };

    void OnInitController() override;
    void OnControllerActivated() override;
    void OnF1Pressed() override;

private:
    AppModel* GetAppModel() const;
    void CreateDialog();
    void ShowCountBeyondColours();
};

}  // namespace PCC
