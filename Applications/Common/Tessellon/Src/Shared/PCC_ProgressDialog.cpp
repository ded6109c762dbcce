/*
 * Shows the dialog, redraws the screen at once and cuts progress down to a whole number, 12.7 to
 * 12.
 */
#include "PCC_ProgressDialog.h"

#include "GUI_Screen.h"

namespace PCC {

void ProgressDialog::Show(bool canBeCancelled)
{
    m_dialog.ShowCancelKey(canBeCancelled);
    m_dialog.Show();
    GUI::ScreenC::Instance()->UpdateNow();
}

void ProgressDialog::SetProgress(float percentage)
{
    m_dialog.SetProgress(static_cast<int>(percentage));
}

}  // namespace PCC
