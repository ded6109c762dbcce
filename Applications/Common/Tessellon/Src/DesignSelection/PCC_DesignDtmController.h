#pragma once

#include "GUI_GController.h"

namespace PCC {

class AppModel;

/// Makes a terrain model of the active DTM job the reference.
class DesignDtmController : public GUI::GControllerC {
public:
    void OnInitController() override;
    void OnF1Pressed() override;
    void OnF6Pressed() override;  ///< to the choice of another job

private:
    enum { DLG_Main = 1 };

    static bool CreateSurfaceFromDesign(AppModel& appModel, int terrainId);
    void StoreChoice();
};

}  // namespace PCC
