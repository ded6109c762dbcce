/*
 * Lets the user enter a time span: callers deal in whole seconds, the input control in hours, and
 * every access converts between the two.
 */
#include "GUIEx_TimeSpanCtrl.h"

#include "API_Assert.h"
#include "GUI_EditValueCtrl.h"
#include "UTLEx_TimeSpan.h"

#include <algorithm>

namespace GUIEx {
namespace {
constexpr unsigned LONGEST = 359999999;
}

TimeSpanComboLineCtrl::TimeSpanComboLineCtrl() : ComboLineCtrlC(GUI::IC_Time)
{
    GetTimeInputCtrl()->SetTimeSpan(true);
    VERIFY(SetCtrlState(CS_ReadWrite));
    SetRange(0, LONGEST);
}

void TimeSpanComboLineCtrl::SetRange(unsigned minSeconds, unsigned maxSeconds)
{
    VERIFY(maxSeconds > minSeconds);
    m_uMin = minSeconds;
    m_uMax = std::min(maxSeconds, LONGEST);
    GetTimeInputCtrl()->SetRangeStd(UTLEx::SecondsToHours(m_uMin), UTLEx::SecondsToHours(m_uMax));
}

void TimeSpanComboLineCtrl::SetSeconds(unsigned seconds)
{
    // Values outside the range move to its nearer end: with 5 to 60, 3 becomes 5.
    GetTimeInputCtrl()->SetValueStd(UTLEx::SecondsToHours(std::clamp(seconds, m_uMin, m_uMax)));
}

unsigned TimeSpanComboLineCtrl::GetSeconds() const
{
    // An empty field counts as 0, even below the minimum. Negative values become 0 before the
    // cast, which would wrap them.
    const double hours = GetTimeInputCtrl()->IsEmpty() ? 0.0 : GetTimeInputCtrl()->GetValueStd();
    return static_cast<unsigned>(std::max(UTLEx::HoursToSeconds(hours), 0L));
}

}  // namespace GUIEx
