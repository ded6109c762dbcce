#include "PCC_DeviationLine.h"

#include "GUI_EditValueCtrl.h"
#include "GUI_GModel.h"
#include "PCC_AppConfigModel.h"
#include "PCC_ColorScale.h"

namespace PCC {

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
    const ColorScale& scale = *m_settings.m_ColorScale;
    GetDistanceInputCtrl()->SetLimit(deviation < 0.0 ? -scale.m_dMinimum : scale.m_dMinimum + scale.m_dRange);
}

}  // namespace PCC
