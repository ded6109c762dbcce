/*
 * Shows the last distance that RangeletHelperC measured, in a field that can't be focused, and is
 * available unless the simulated world refuses the camera.
 */
#include "ABL_RangeletCameraDlg.h"

#include "ABL_RangeletHelper.h"
#include "API_HostTexts.h"
#include "GUI_ComboLineCtrl.h"
#include "SIM_World.h"

namespace ABL {

RangeletCameraDlgC::RangeletCameraDlgC()
    : m_pDistance(new GUI::ComboLineCtrlC(1, StringC(0, HT_Distance), GUI::IC_Distance))
{
    m_pDistance->SetCtrlState(GUI::CS_FocusUnable);
    AddCtrl(m_pDistance);
}

bool RangeletCameraDlgC::CanShow() const
{
    return !SIM::WorldC::Get().IsRefused("Meter.Camera");
}

void RangeletCameraDlgC::RefreshControls()
{
    DialogC::RefreshControls();
    // Read at each refresh; it is GMP::UNDEFINED until a measurement succeeds.
    m_pDistance->SetValue(RangeletHelperC::GetLastDistance());
}

}  // namespace ABL
