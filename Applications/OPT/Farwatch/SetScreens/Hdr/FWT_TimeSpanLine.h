#pragma once

#include "API_String.h"

namespace GUI {
class ComboLineCtrlC;
}

namespace FWT {

// A line for a span of time, in seconds outside.

GUI::ComboLineCtrlC* CreateTimeSpanLine(int id, const StringC& label, int shortest, int longest);
void ShowTimeSpan(GUI::ComboLineCtrlC& line, int seconds);
int GetTimeSpan(const GUI::ComboLineCtrlC& line, int whenEmpty);

}  // namespace FWT
