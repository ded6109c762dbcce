#include "GUIEx_ProgressDialog.h"

#include "GUI_Screen.h"

namespace GUIEx {

void ProgressDialog::Show(bool canBeCanceled)
{
    m_dialog.ShowCancelKey(canBeCanceled);
    m_dialog.Show();
    GUI::ScreenC::Instance()->UpdateNow();
}

void ProgressDialog::SetProgress(float percentage)
{
    m_dialog.SetProgress(static_cast<int>(percentage));
}

}  // namespace GUIEx
