/*
 * Fills the menu with measuring and uploading, and preselects measuring before the base class
 * initialises the dialog.
 */
#include "FWT_EntryMenu.h"

#include "FWT_Texts.h"

namespace FWT {

void EntryMenuDlg::OnInitDialog()
{
    SetTitle(StringC(AT_AppId, T_FWT_APPLICATION_NAME));
    SetText(StringC(AT_AppId, P_FWT_WORK_TODO_REQUEST));
    AddItem(StringC(AT_AppId, P_FWT_MEASURE_SET), MI_MeasureSet);
    AddItem(StringC(AT_AppId, P_FWT_VIGILUX), MI_Upload);
    SelectItem(MI_MeasureSet);
    RadioButtonMenuDialog::OnInitDialog();
}

}  // namespace FWT
