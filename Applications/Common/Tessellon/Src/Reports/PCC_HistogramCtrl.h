#pragma once

#include "GUI_DeclarativeCtrl.h"
#include "PCC_ColorScale.h"
#include "PCC_StatisticsCalculator.h"

namespace PCC {

/// The distribution of the deviations over the colours of a scale, with a finer one as a line. Drawn by Histogram.js.
class HistogramCtrl : public GUI::DeclarativeCtrlC {
public:
    enum PropertyT { PR_Bins = 1 };

    HistogramCtrl();

    /// The window is that of the statistics.
    void SetColorScale(const std::shared_ptr<ColorScale>& colorScale, double minimum, double maximum);
    /// @param frequencies one class for each interval of the colour scale
    /// @param line the classes that follow from the number of points
    void SetData(const HistogramT& frequencies, const HistogramT& line);

private:
    std::shared_ptr<ColorScale> m_ColorScale;
    double m_dMinimum = 0.0;
    double m_dMaximum = 0.0;
};

}  // namespace PCC
