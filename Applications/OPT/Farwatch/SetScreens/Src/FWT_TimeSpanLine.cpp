/*
 * Offers an input line for time spans. Callers deal in whole seconds while the control works in
 * hours, so each way in or out converts.
 */
#include "FWT_TimeSpanLine.h"

#include "GUI_ComboLineCtrl.h"
#include "GUI_EditValueCtrl.h"
#include "UTLEx_TimeSpan.h"

namespace FWT {

GUI::ComboLineCtrlC* CreateTimeSpanLine(int id, const StringC& label, int shortest, int longest)
{
    auto* const line = new GUI::ComboLineCtrlC(id, label, GUI::IC_Time);
    line->GetTimeInputCtrl()->SetTimeSpan(true);
    // The limits are converted like the values: 600 seconds become a sixth of an hour.
    line->GetTimeInputCtrl()->SetRangeStd(UTLEx::SecondsToHours(static_cast<unsigned>(shortest)),
                                          UTLEx::SecondsToHours(static_cast<unsigned>(longest)));
    return line;
}

void ShowTimeSpan(GUI::ComboLineCtrlC& line, int seconds)
{
    line.SetValue(UTLEx::SecondsToHours(static_cast<unsigned>(seconds)));
}

int GetTimeSpan(const GUI::ComboLineCtrlC& line, int whenEmpty)
{
    // An empty line has no span to convert; the caller decides what it means, and 0 remains a
    // value that can be told from it.
    return line.IsEmpty() ? whenEmpty : static_cast<int>(UTLEx::HoursToSeconds(line.GetTimeInputCtrl()->GetValueStd()));
}

}  // namespace FWT
