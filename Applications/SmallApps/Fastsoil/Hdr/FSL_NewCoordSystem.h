#pragma once

#include "GUI_GController.h"

namespace GUI {
class ComboLineCtrlC;
}

namespace FSL {

class FastsoilModelC;

/// Last screen: names the ground system and stores it in the job.
class NewCoordSystemControllerC : public GUI::GControllerC {
public:
    explicit NewCoordSystemControllerC(FastsoilModelC* model);

    void OnF1Pressed() override;
    bool ConfirmClose(bool leaving) override;

private:
    /// False after telling why not.
    bool BuildGroundCoordinateSystem(const StringC& name);

    FastsoilModelC& m_model;
    GUI::ComboLineCtrlC* m_pName = nullptr;  ///< held by the dialog
};

}  // namespace FSL
