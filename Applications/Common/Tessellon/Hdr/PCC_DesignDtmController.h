#pragma once

#include "GUI_GController.h"

namespace PCC {

class Surface;

/// Makes a terrain model of the active DTM job the reference.
class DesignDtmController : public GUI::GControllerC {
public:
    void OnInitController() override;
    void OnF1Pressed() override;

private:
    enum { DLG_Main = 1 };

    bool CreateSurfaceFromDesign();
};

}  // namespace PCC
