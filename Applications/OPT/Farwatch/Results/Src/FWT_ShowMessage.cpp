/*
 * Passes its arguments on to GUI::ShowMessageBox and adds a limit of 60 seconds.
 */
#include "FWT_ShowMessage.h"

#include "GUI_Message.h"

namespace FWT {

int ShowMessage(int type, unsigned number, const StringC& text, int answers)
{
    constexpr int seconds = 60;
    return GUI::ShowMessageBox(type, number, text, answers, seconds);
}

}  // namespace FWT
