/*
 * Shows the table of lines and opens creating, editing and data as controllers of their own. F1 or
 * confirming a row closes with EC_KEY_CONT, and the choice is then the selected row of the model's
 * list. After one of the opened controllers closes, the list is read again and the cursor put back
 * on its line.
 */
#include "HRN_LineManagement.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_ExitCode.h"
#include "GUI_TableDialog.h"
#include "HRN_DataController.h"
#include "HRN_EditLine.h"
#include "HRN_LineList.h"
#include "HRN_Model.h"
#include "HRN_Texts.h"

namespace HRN {

LineManagementControllerC::LineManagementControllerC(ModelC* model)
    : m_model(*model), m_listObserver([this](int event, int) {
          if (event == EV_RowConfirmed) {
              OnF1Pressed();
          }
      })
{
    VERIFY(SetModel(model));
}

void LineManagementControllerC::OnInitController()
{
    m_pList = new LineListCtrlC(m_model.GetLinesList());
    auto* dialog = new GUI::TableDialogC(m_pList);
    dialog->SetTitle(Text(TX_Lines));
    m_listObserver.Attach(m_pList->GetSubject());
    VERIFY(AddDialog(DLG_Management, dialog, true));
}

void LineManagementControllerC::OnControllerActivated()
{
    // Set on each activation, as the first line may have been made or the last one removed in
    // between.
    UpdateKeys();
    ControllerC::OnControllerActivated();
}

void LineManagementControllerC::UpdateKeys()
{
    const bool hasLines = !m_model.GetLinesList()->IsEmpty();
    const auto set = [this](int key, const StringC& label, bool isShown) {
        SetKey(key, isShown ? label : StringC());
        ShowKey(key, isShown);
    };
    set(F1, StringC(0, HT_Continue), true);
    set(F2, StringC(0, HT_New), true);
    set(F3, StringC(0, HT_Edit), hasLines);
    set(F5, Text(TX_Data), hasLines);
    RefreshKeys();
}

void LineManagementControllerC::OnF1Pressed()
{
    Close(EC_KEY_CONT);
}

void LineManagementControllerC::OnF2Pressed()
{
    EditLine(true);
}

void LineManagementControllerC::OnF3Pressed()
{
    // Without a line there is no row that the dialog could copy.
    if (!m_model.GetLinesList()->IsEmpty()) {
        EditLine(false);
    }
}

void LineManagementControllerC::OnF5Pressed()
{
    if (!m_model.GetLinesList()->IsEmpty()) {
        // The data controller is given just the model, so the line must be selected there before
        // it opens.
        m_model.SelectLine();
        Open(CTL_Data, std::make_unique<DataControllerC>(&m_model));
    }
}

void LineManagementControllerC::EditLine(bool isNew)
{
    Open(CTL_Edit, std::make_unique<EditLineControllerC>(&m_model, isNew));
}

void LineManagementControllerC::OnActiveControllerClosed(int id, int exitCode)
{
    // Copied before the rows are replaced. The table can look for the id only after its own
    // refresh below.
    const StringC current = m_model.GetLinesList()->GetElementStr();  // also one that was just made
    m_model.GetLinesList()->Refresh(true);
    m_pList->Refresh(true);
    m_pList->SetSelectedStr(current);
    ControllerC::OnActiveControllerClosed(id, exitCode);
}

}  // namespace HRN
