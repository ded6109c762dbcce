#pragma once

#include "GUI_Controller.h"

namespace PCC {

class ColorScaleCtrl;

/// Page with a colour scale and its histogram.
class ColorScalePage : public GUI::ControllerC {
public:
    ColorScalePage();

    ColorScaleCtrl* GetColorScaleCtrl() const { return m_pColorScaleCtrl; }

    bool CanRun(WhereToRunFlagT where) override;

private:
    ColorScaleCtrl* m_pColorScaleCtrl;
};

}  // namespace PCC
