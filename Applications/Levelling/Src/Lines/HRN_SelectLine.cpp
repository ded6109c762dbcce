/*
 * Lets the user choose the line to work on and shows its details below the combo line. The cursor
 * of the model's line list decides what is shown and which keys are offered, so the dialog and the
 * keys are refreshed together whenever it may have moved. F1 and F5 make the line under the cursor
 * the selected one in the model, then close or open the data.
 */
#include "HRN_SelectLine.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_ExitCode.h"
#include "HRN_DataController.h"
#include "HRN_LineCombo.h"
#include "HRN_LineList.h"
#include "HRN_Model.h"
#include "HRN_Texts.h"

namespace HRN {

SelectLineDialogC::SelectLineDialogC(ModelC* model) : StandardDialogC(Text(TX_LevellingLine), 7), m_model(*model) {}

void SelectLineDialogC::OnInitDialog()
{
    m_pLineId = new LineComboLineC(LN_Line, Text(TX_Line), &m_model);
    AddCtrl(m_pLineId);
    // Counted up before use, so the first line added gets LN_Line + 1. The order of the calls
    // below thus sets both the ids and the places on the screen.
    int id = LN_Line;
    const auto add = [&](const StringC& label, int kind) {
        auto* line = new GUI::ComboLineCtrlC(++id, label, kind);
        line->SetCtrlState(GUI::CS_FocusUnable);
        line->SetEmptyAllowed(true);
        AddCtrl(line);
        return line;
    };
    m_pDescription = add(Text(TX_Description), GUI::IC_String);
    m_pOperator = add(Text(TX_Operator), GUI::IC_String);
    m_pDate = add(StringC(0, MD_DATE_TOK), GUI::IC_Date);
    m_pTime = add(StringC(0, MD_TIME_TOK), GUI::IC_Time);
    m_pStatus = add(Text(TX_Status), GUI::IC_String);
    m_pTotalDistance = add(Text(TX_TotalDistance), GUI::IC_Distance);
    m_pDistanceBalance = add(Text(TX_DistanceBalance), GUI::IC_Distance);
    VERIFY(Group(m_pLineId, m_pOperator));
    VERIFY(Group(m_pDate, m_pTime));
    VERIFY(Group(m_pStatus, m_pDistanceBalance));
    StandardDialogC::OnInitDialog();
}

void SelectLineDialogC::RefreshControls()
{
    // Stands in when no row is selected, so that the texts are emptied without a check for each.
    static const LineRowDataC none;
    const LineRowDataC* row = m_model.GetLinesList()->GetSelectedRow();
    const LineRowDataC& line = row != nullptr ? *row : none;
    static_cast<LineComboBoxC*>(m_pLineId->GetInputCtrl())->UpdateShownText();
    m_pDescription->SetText(line.m_strDescription);
    m_pOperator->SetText(line.m_strOperator);
    m_pStatus->SetText(line.m_strStatus);
    const auto show = [&](GUI::ComboLineCtrlC* ctrl, double value) {
        // Values need the check: without a row they are set undefined, so that no number or date
        // is shown as if it belonged to a line.
        ctrl->SetValue(row != nullptr ? value : GMP::UNDEFINED);
    };
    show(m_pDate, line.m_dTimeStamp);
    show(m_pTime, line.m_dTimeStamp);
    show(m_pTotalDistance, line.m_dTotalDistance);
    show(m_pDistanceBalance, line.m_dDistanceBalance);
    SetText(row != nullptr ? m_model.DescribeLineEnd(line.m_refLine) : StringC());
    StandardDialogC::RefreshControls();
}

SelectLineControllerC::SelectLineControllerC(ModelC* model) : m_model(*model)
{
    VERIFY(SetModel(model));
    SetApplicationId(APPLICATION_ID);
}

void SelectLineControllerC::OnInitController()
{
    m_pDialog = new SelectLineDialogC(&m_model);
    VERIFY(AddDialog(1, m_pDialog, true));
}

void SelectLineControllerC::OnControllerActivated()
{
    // On return from the data the rows are read again, and the dialog must follow because they are
    // new objects. On the first activation the cursor goes to the line of the session instead.
    if (IsReturning()) {
        m_model.GetLinesList()->Refresh(true);  // its last station may be gone
        m_pDialog->RefreshControls();
    } else {
        m_model.GetLinesList()->Search(m_model.m_session.m_strLineId);
    }
    ControllerC::OnControllerActivated();
    UpdateKeys();
}

void SelectLineControllerC::OnUserEvent(int event, int ctrlId)
{
    ControllerC::OnUserEvent(event, ctrlId);
    // The combo box also raises this event after the management was left without a choice, so the
    // details are reread even if the line is the same.
    if (event == EV_Chosen && ctrlId == SelectLineDialogC::LN_Line) {
        m_pDialog->RefreshControls();
        UpdateKeys();
    }
}

/// What was ended or adjusted isn't measured further.
void SelectLineControllerC::UpdateKeys()
{
    const LineRowDataC* line = m_model.GetLinesList()->GetSelectedRow();
    // A line that is closed but neither ended nor adjusted can still be measured. An ended one
    // loses F1 and keeps F5, and an adjusted one loses both, as does an empty list.
    const bool canMeasure = line != nullptr && !line->m_bEnded && !line->m_bAdjusted;
    SetKey(F1, canMeasure ? StringC(0, HT_Continue) : StringC());
    ShowKey(F1, canMeasure);
    const bool hasData = line != nullptr && !line->m_bAdjusted;
    SetKey(F5, hasData ? Text(TX_Data) : StringC());
    ShowKey(F5, hasData);
    RefreshKeys();
}

void SelectLineControllerC::OnF1Pressed()
{
    // Must come before closing, as the cursor alone doesn't tell the model which line was taken.
    m_model.SelectLine();
    Close(EC_KEY_CONT);
}

void SelectLineControllerC::OnF5Pressed()
{
    if (!m_model.GetLinesList()->IsEmpty()) {
        m_model.SelectLine();
        Open(CTL_Data, std::make_unique<DataControllerC>(&m_model));
    }
}

}  // namespace HRN
