/*
 * Asks whether to begin a new line or go on with an existing one, and gives the answer to the
 * model when F1 is pressed. The choice is preset from the model's list of lines on a new visit
 * only, so a selection made by the user survives when the dialog is merely activated again.
 */
#include "HRN_Welcome.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_ExitCode.h"
#include "GUI_RadioButtonCtrl.h"
#include "HRN_LineList.h"
#include "HRN_Model.h"
#include "HRN_Texts.h"

#include <utility>

namespace HRN {

WelcomeDialogC::WelcomeDialogC(ModelC& model)
    : StandardDialogC(Text(TX_Welcome), 2),
      m_model(model),
      m_pCreateNewLine(new GUI::RadioButtonCtrlC(Text(TX_StartNewLine), ModelC::WC_NewLine)),
      m_pSelectExistingLine(new GUI::RadioButtonCtrlC(Text(TX_GoOnWithLine), ModelC::WC_ExistingLine))
{
    SetText(Text(TX_WhatToDo));
    AddCtrl(m_pCreateNewLine, 1);
    AddCtrl(m_pSelectExistingLine, 2);
    VERIFY(Group(m_pCreateNewLine, m_pSelectExistingLine));
    SetKey(F1, StringC(0, HT_Continue));
}

void WelcomeDialogC::OnDialogActivated()
{
    StandardDialogC::OnDialogActivated();
    if (!std::exchange(m_bNewVisit, false)) {
        return;
    }
    // The model must have its list of lines before the dialog is activated.
    const bool hasLines = !m_model.GetLinesList()->IsEmpty();
    GUI::RadioButtonCtrlC* offered = hasLines ? m_pSelectExistingLine : m_pCreateNewLine;
    m_pSelectExistingLine->SetCtrlState(hasLines ? GUI::CS_ReadWrite : GUI::CS_Disabled);
    offered->SetSelected();
    offered->SetFocus();
}

void WelcomeDialogC::UpdateData()
{
    m_model.SetWelcomeChoice(m_pCreateNewLine->IsSelected() ? ModelC::WC_NewLine : ModelC::WC_ExistingLine);
}

void WelcomeDialogC::OnF1Pressed()
{
    UpdateData();
    // Makes the next activation preset the choice again, as the list may have changed by then.
    m_bNewVisit = true;
    Close(EC_KEY_CONT);
}

}  // namespace HRN
