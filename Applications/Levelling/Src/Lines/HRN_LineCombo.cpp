/*
 * An input line whose combo box opens the line management instead of a drop-down list, and which
 * raises EV_Chosen however that closes, since lines may have been edited there even if none was
 * chosen.
 */
#include "HRN_LineCombo.h"

#include "API_Assert.h"
#include "GUI_ExitCode.h"
#include "HRN_LineList.h"
#include "HRN_LineManagement.h"
#include "HRN_Model.h"

namespace HRN {

LineComboBoxC::LineComboBoxC(ModelC* model) : m_model(*model)
{
    VERIFY(ControllerC::SetModel(model));
}

GUI::ListIteratorC* LineComboBoxC::GetListIterator()
{
    return m_model.GetLinesList();
}

GUI::TableDialogC* LineComboBoxC::OpenSelection()
{
    // Kept as text, because a row or position may not survive the refreshes made meanwhile.
    m_strBefore = m_model.GetLinesList()->GetElementStr();
    // The id 0 is used for each opening, so the controller of the last one has to go first.
    RemoveController(0);
    Open(0, std::make_unique<LineManagementControllerC>(&m_model));
    return nullptr;
}

void LineComboBoxC::OnActiveControllerClosed(int id, int exitCode)
{
    if (exitCode != EC_KEY_CONT) {
        m_model.GetLinesList()->Search(m_strBefore);  // the list has the same rows, and its cursor was elsewhere
    }
    UpdateShownText();
    RaiseEvent(GUI::EV_Chosen);
    ControllerC::OnActiveControllerClosed(id, exitCode);
}

LineComboLineC::LineComboLineC(int id, const StringC& label, ModelC* model)
    : ComboLineCtrlC(id, label, GUI::IC_ComboBoxDyn)
{
    VERIFY(SetInputCtrl(new LineComboBoxC(model), GUI::IC_ComboBoxDyn));
}

}  // namespace HRN
