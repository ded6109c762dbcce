/*
 * Turns a colour scale and two lists of classes into one JSON text and hands it to the QML page
 * through the property "bins". SetColorScale has to come before SetData, which takes intervals and
 * colours from the scale kept here and writes nothing without one.
 */
#include "PCC_HistogramCtrl.h"

#include "API_Assert.h"
#include "GMAT_Length.h"
#include "GUI_Resource.h"
#include "PCC_Tokens.h"
#include "UTL_UtilitySettings.h"

namespace PCC {

namespace {

/// "[item,item]"
template <class ContainerT, class FormatT>
StringC MakeList(const ContainerT& elements, FormatT format)
{
    StringC list;
    for (const auto& element : elements) {
        list += (list.IsEmpty() ? "" : ",") + format(element);
    }
    return "[" + list + "]";
}

template <class... ArgumentsT>
StringC Format(const char* format, const ArgumentsT&... arguments)
{
    StringC text;
    text.Format(format, arguments...);
    return text;
}

}  // namespace

HistogramCtrl::HistogramCtrl() : DeclarativeCtrlC(GUI::GetAppResourceUrl(AT_AppId, "Histogram.qml"))
{
    AddProperty(PR_Bins, "bins");
}

void HistogramCtrl::SetColorScale(const std::shared_ptr<ColorScale>& colorScale, double minimum, double maximum)
{
    // A class needs two stops, so a scale with fewer is refused and the one set before stays. The
    // scale is shared and not copied: changes to its stops show at the next SetData.
    if (VERIFY(colorScale != nullptr) && VERIFY(colorScale->StopCount() > 1)) {
        m_ColorScale = colorScale;
        m_dMinimum = minimum;
        m_dMaximum = maximum;
    }
}

void HistogramCtrl::SetData(const HistogramT& frequencies, const HistogramT& line)
{
    if (!VERIFY(m_ColorScale != nullptr)) {
        return;
    }
    const auto& stops = m_ColorScale->m_Stops;
    const auto& unit =
        GMAT::GetLengthUnitInfo(GMAT::GetUserLengthUnit(UTL::UtilitySettingsC::Get().GetDistanceUnit()).m_eUnit);
    // Nine decimals keep close units apart: the US survey foot gives 0.304800610, the
    // international foot 0.304800000.
    StringC text = Format("{\"units\":\"%s\",\"metres\":%.9f,\"frequencies\":", unit.m_szShortName, unit.m_dMetres) +
                   MakeList(frequencies, [](const HistogramBin& bin) { return Format("%d", bin.Count); });
    text += ",\"intervals\":" + MakeList(stops, [&](const ColorStop& stop) { return Format("%.4f", stop.m_dValue); });
    text += ",\"colors\":" +
            MakeList(stops, [](const ColorStop& stop) { return Format("\"%s\"", ColorToRgbText(stop.m_color)); });
    // One point makes no line, so the key is then left out.
    if (line.size() > 1) {
        text += ",\"line\":" + MakeList(line, [](const HistogramBin& bin) {
                    return Format("[%.3f,%d]", 1.0 - bin.Position, bin.Count);
                });
    }
    SetProperty(PR_Bins, text + "}");
}

}  // namespace PCC
