#include "PCC_DeviationLine.h"

#include "GMP_Undefined.h"
#include "GUI_EditValueCtrl.h"
#include "GUI_GModel.h"
#include "PCC_AppConfigModel.h"
#include "PCC_ColorScale.h"

#include <algorithm>
#include <ranges>

namespace PCC {

namespace {

/// Where the last colour begins, from the end of the scale on this side: with steps that is before the end. One that
/// reaches as far as 0 tells the sides apart, and is no limit. Undefined for a scale to the other side only.
template <class StopsT>
double FindLimit(const StopsT& inwards, double side)
{
    const ColorStop& end = *inwards.begin();
    const auto isLast = [&end](const ColorStop& stop) { return stop.m_color == end.m_color; };
    const ColorStop& start = *std::ranges::prev(std::ranges::find_if_not(inwards, isLast));
    const double limit = side * (side * start.m_dValue > 0.0 ? start : end).m_dValue;
    return limit > 0.0 ? limit : GMP::UNDEFINED;
}

}  // namespace

DeviationLine::DeviationLine(int item, const StringC& label, const AppConfigModel& settings)
    : ComboLineCtrlC(item, label, GUI::IC_Distance), m_settings(settings)
{
    SetCtrlState(GUI::CS_FocusUnable);
}

void DeviationLine::ShowItem(const GUI::GModelC& model, int itemId)
{
    ComboLineCtrlC::ShowItem(model, itemId);
    double deviation = 0.0;
    model.GetItemVal(itemId, deviation);
    // The scale may reach farther to one side, and is another one once the settings have changed.
    const auto& stops = m_settings.m_ColorScale->m_Stops;
    GetDistanceInputCtrl()->SetLimit(deviation < 0.0 ? FindLimit(stops, -1.0)
                                                     : FindLimit(stops | std::views::reverse, 1.0));
}

}  // namespace PCC
