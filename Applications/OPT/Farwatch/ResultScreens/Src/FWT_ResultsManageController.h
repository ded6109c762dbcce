#pragma once

#include "GUI_Controller.h"

namespace FWT {

class ResultsModel;

/// What is done with the results: a report, their means as points of a job, or nothing more.
class ResultsManageController : public GUI::ControllerC {
public:
    bool SetModel(GUI::ModelC* model) override;  ///< takes only a ResultsModel
    void OnInitController() override;
    void OnActiveDialogClosed(int id, int exitCode) override;
    void OnActiveControllerClosed(int id, int exitCode) override;

private:
    enum ControllerIdT { CTL_Reporter = 1, CTL_StorePoints = 2 };
};

}  // namespace FWT
