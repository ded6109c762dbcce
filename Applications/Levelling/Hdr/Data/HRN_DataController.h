#pragma once

#include "GUI_TabbedController.h"

namespace HRN {

class DataPointsControllerC;
class ModelC;

/// What is stored of the current line. Leads to the export.
class DataControllerC : public GUI::TabbedControllerC {
public:
    explicit DataControllerC(ModelC* model);

    void OnInitController() override;
    void OnF1Pressed() override;
    void OnSHF4Pressed() override;
    void OnActiveControllerClosed(int id, int exitCode) override;

private:
    enum IdT { CTL_Export = 3 };
};

}  // namespace HRN
