/*
 * These lines show a stake-out value as a magnitude and put its sign into the label. The SetValue
 * of the way, left/right and turn lines picks the label from the signed value first, then hands it
 * to StoInfoComboLineC::SetValue, which drops the sign.
 */
#include "WP_StoInfoLines.h"

#include "API_Assert.h"
#include "API_HostTexts.h"

#include <cmath>
#include <numbers>

namespace WP {

StoInfoComboLineC::StoInfoComboLineC(int labelToken, int item, int kind) : RoadComboLineC(kind, item)
{
    SetLabel(StringC(0, labelToken));
    VERIFY(SetCtrlState(CS_FocusUnable));
    SetEmptyAllowed(true);
}

void StoInfoComboLineC::OnSetoutModelChanged(int item, int)
{
    if (item == GetItem()) {
        RefreshControl();
    }
}

void StoInfoComboLineC::SetValue(const RCL::DoubleC& value)
{
    RoadComboLineC::SetValue(value.Abs());
}

void StoInfoComboLineC::SetDirectionLabel(bool negative, int negativeToken, int positiveToken)
{
    SetLabel(StringC(0, negative ? negativeToken : positiveToken));
}

void StoInfoGoInOutC::SetValue(const RCL::DoubleC& value)
{
    SetDirectionLabel(value < 0.0, HT_WayBack, HT_WayAhead);
    StoInfoComboLineC::SetValue(value);
}

void StoInfoGoLftRgtC::SetValue(const RCL::DoubleC& value)
{
    SetDirectionLabel(value < 0.0, HT_GoLeft, HT_GoRight);
    StoInfoComboLineC::SetValue(value);
}

void StoInfoTurnLftRgtC::SetValue(const RCL::DoubleC& value)
{
    // Brings the angle into the range from -pi to pi, so that the shorter turn is shown: 1.5 pi
    // becomes -0.5 pi and reads as a left turn of 0.5 pi.
    const double turn = std::remainder(value.GetDbl(), 2.0 * std::numbers::pi);
    SetDirectionLabel(turn < 0.0, HT_TurnLeft, HT_TurnRight);
    StoInfoComboLineC::SetValue(turn);
}

}  // namespace WP
