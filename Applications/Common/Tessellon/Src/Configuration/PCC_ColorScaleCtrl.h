#pragma once

#include "GUI_DeclarativeCtrl.h"
#include "OBS_Observer.h"
#include "PCC_ColorScale.h"
#include "PCC_StatisticsCalculator.h"

namespace PCC {

/// A colour scale with its values, largest on top, and a histogram beside it. Drawn by ColorScale.js.
class ColorScaleCtrl : public GUI::DeclarativeCtrlC {
public:
    enum PropertyT { PR_Stops = 1, PR_StopsTexts = 2, PR_Histogram = 3 };

    explicit ColorScaleCtrl(int applicationId);

    /// Shares it, to show its values again in other units.
    void SetColorScale(const std::shared_ptr<ColorScale>& colorScale);
    void SetHistogram(const HistogramT& histogram);

private:
    std::shared_ptr<ColorScale> m_pColorScale;
    OBS::ObserverC m_settingsObserver;
};

}  // namespace PCC
