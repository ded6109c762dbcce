#pragma once

#include "GUI_GController.h"

namespace PCC {

class AppModel;

/// Makes a layer of a road or tunnel the reference.
class DesignLayerController : public GUI::GControllerC {
public:
    void OnInitController() override;
    void OnF1Pressed() override;
    void OnF6Pressed() override;  ///< to the choice of another job

private:
    enum { DLG_Main = 1 };

    bool CreateSurfaceFromDesign(AppModel& appModel);
    void StoreChoice();
};

}  // namespace PCC
