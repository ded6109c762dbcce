#pragma once

#include "GUI_GController.h"

namespace GUI {
class ComboBoxCtrlC;
}

namespace FSL {

class FastsoilModelC;

/// First screen: the coordinate system that the ground system is built on.
class CoordSystemSelectionControllerC : public GUI::GControllerC {
public:
    explicit CoordSystemSelectionControllerC(FastsoilModelC* model);

    void OnInitController() override;
    void OnF1Pressed() override;

private:
    bool LoadCoordinateSystem(const StringC& name);

    FastsoilModelC& m_model;
    GUI::ComboBoxCtrlC* m_pSystems = nullptr;  ///< held by the dialog
};

/// Full path on the first device that has it in its geoid folder; false without one.
bool FindGeoidFile(const StringC& fileName, StringC& path);

}  // namespace FSL
