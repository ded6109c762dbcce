/*
 * Turns a colour scale and a histogram into text properties that the QML drawing reads. Stops and
 * bins are written last to first, so the largest value comes out on top. The control keeps the
 * scale it was given, and when the system settings change it passes that same scale through
 * SetColorScale again to renew the value texts.
 */
#include "PCC_ColorScaleCtrl.h"

#include "ABL_AppSystemInfo.h"
#include "API_Assert.h"
#include "GUI_Format.h"
#include "GUI_Resource.h"

#include <ranges>

namespace PCC {

namespace {

/// "[item,item]", the last element first.
template <class ContainerT, class FormatT>
StringC MakeReversedList(const ContainerT& elements, FormatT format)
{
    // The comma goes before an element once the list has text, so no elements give "[]" and two
    // give "[b,a]".
    StringC list;
    for (const auto& element : elements | std::views::reverse) {
        list += (list.IsEmpty() ? "" : ",") + format(element);
    }
    return "[" + list + "]";
}

}  // namespace

ColorScaleCtrl::ColorScaleCtrl(int applicationId)
    : DeclarativeCtrlC(GUI::GetAppResourceUrl(applicationId, "ColorScale.qml")), m_settingsObserver([this](int, int) {
          // A settings change may come before there is a scale to show.
          if (m_pColorScale) {
              SetColorScale(m_pColorScale);
          }
      })
{
    AddProperty(PR_Stops, "stops");
    AddProperty(PR_StopsTexts, "stopsTexts");
    AddProperty(PR_Histogram, "histogram");
    m_settingsObserver.Attach(ABL::AppSystemInfoC::Instance()->GetSubject());
}

void ColorScaleCtrl::SetColorScale(const std::shared_ptr<ColorScale>& colorScale)
{
    // With fewer than two stops there is no range to draw, so the previous scale stays.
    if (!VERIFY(colorScale != nullptr) || !VERIFY(colorScale->StopCount() > 1)) {
        return;
    }
    m_pColorScale = colorScale;

    StringC texts;
    for (const ColorStop& stop : colorScale->m_Stops | std::views::reverse) {
        texts += (texts.IsEmpty() ? "" : "|") + GUI::FormatValue(stop.m_dValue);
    }
    SetProperty(PR_StopsTexts, texts);
    // Both properties run in the same reversed order, so the n-th text belongs to the n-th stop.
    SetProperty(PR_Stops, MakeReversedList(colorScale->m_Stops, [&](const ColorStop& stop) {
                    StringC item;
                    item.Format("[%.6f,\"%s\"]", colorScale->GetScalePosition(stop.m_dValue),
                                ColorToRgbText(stop.m_color));
                    return item;
                }));
}

void ColorScaleCtrl::SetHistogram(const HistogramT& histogram)
{
    SetProperty(PR_Histogram, MakeReversedList(histogram, [](const HistogramBin& bin) {
                    StringC item;
                    item.Format("[%.2f,%d]", bin.Position, bin.Count);
                    return item;
                }));
}

}  // namespace PCC
