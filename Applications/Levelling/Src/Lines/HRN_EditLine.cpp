/*
 * Creates a levelling line or edits the texts of an existing one. The dialog works on its own copy
 * of the selected row and shows id, description and operator as inputs; a line already in the job
 * also gets fixed lines for date, status and distances. A null m_refLine in that copy marks the
 * line as new. On F1 the controller has the inputs checked, lets the dialog write them to the job
 * and closes only if that worked.
 */
#include "HRN_EditLine.h"

#include "ABL_AppConfigModel.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GMAT_DateTime.h"
#include "GUI_CheckInputs.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditStringCtrl.h"
#include "GUI_ExitCode.h"
#include "GUI_Message.h"
#include "HRN_LineList.h"
#include "HRN_Model.h"
#include "HRN_Records.h"
#include "HRN_Texts.h"
#include "ODM_DbApplication.h"

namespace HRN {
namespace {

ODM::DbApplicationRefC CreateLine(ODM::DbDatabaseC* job)
{
    constexpr unsigned hasPointResults = 1;
    ABL::VersionC version;
    ABL::AppConfigModelC::ReadAppVersion(APPLICATION_ID, version);
    const auto line =
        ODM::DbApplicationC::Create(job, L"Heightrun", ODM::DbApplicationC::RK_TotalStation, APPLICATION_ID);
    line->SetVersion(version.GetNumber());
    line->SetCreationTime(GMAT::Now());
    line->SetTimeStamp(GMAT::Now());
    line->SetFlags(hasPointResults);
    return line;
}

}  // namespace

EditLineDialogC::EditLineDialogC(ModelC& model, bool isNew)
    : StandardDialogC(Text(isNew ? TX_NewLine : TX_EditLine), 5), m_model(model)
{
    const LineRowDataC* current = model.GetLinesList()->GetSelectedRow();
    if (!isNew && VERIFY(current != nullptr)) {
        // Copied, because a refresh of the list replaces its rows and the pointer would not
        // outlive that.
        m_line = *current;
    }
}

void EditLineDialogC::OnInitDialog()
{
    AddText(LN_LineId, TX_Line, m_line.m_strLineId);
    AddText(LN_Description, TX_Description, m_line.m_strDescription);
    AddText(LN_Operator, TX_Operator, m_line.m_strOperator);
    VERIFY(Group(LN_LineId, LN_Operator));
    if (!m_line.m_refLine.IsNull()) {
        AddFixedLines();
    }
    StandardDialogC::OnInitDialog();
}

void EditLineDialogC::OnDialogActivated()
{
    StandardDialogC::OnDialogActivated();
    SetFocus(LN_LineId);
}

void EditLineDialogC::AddText(int line, int label, const StringC& text)
{
    auto* ctrl = new GUI::ComboLineCtrlC(line, Text(label), GUI::IC_String);
    ctrl->SetText(text);
    // Only the id is required; description and operator may stay empty.
    ctrl->SetEmptyAllowed(line != LN_LineId);
    if (line == LN_LineId) {
        ctrl->GetStringInputCtrl()->SetAllowedCharsDef(GUI::AC_FileName);  // exports are named after it
    }
    AddCtrl(ctrl);
}

void EditLineDialogC::AddFixedLines()
{
    const auto add = [this](int line, const StringC& label, int kind) {
        auto* ctrl = new GUI::ComboLineCtrlC(line, label, kind);
        ctrl->SetCtrlState(GUI::CS_FocusUnable);
        AddCtrl(ctrl);
        return ctrl;
    };
    // Date and time are two views of one value, the creation time that was read into the row.
    add(LN_Date, StringC(0, MD_DATE_TOK), GUI::IC_Date)->SetValue(m_line.m_dTimeStamp);
    add(LN_Time, StringC(0, MD_TIME_TOK), GUI::IC_Time)->SetValue(m_line.m_dTimeStamp);
    add(LN_Status, Text(TX_Status), GUI::IC_String)->SetText(m_line.m_strStatus);
    add(LN_Distance, Text(TX_TotalDistance), GUI::IC_Distance)->SetValue(m_line.m_dTotalDistance);
    add(LN_Balance, Text(TX_DistanceBalance), GUI::IC_Distance)->SetValue(m_line.m_dDistanceBalance);
    VERIFY(Group(LN_Date, LN_Time));
    VERIFY(Group(LN_Status, LN_Balance));
}

StringC EditLineDialogC::GetText(int line) const
{
    StringC text = static_cast<GUI::ComboLineCtrlC*>(GetCtrl(line))->GetStringInputCtrl()->GetString();
    // Blanks at the ends don't count, so " A1 " is the same id as "A1", and an id of blanks alone
    // is empty.
    text.Trim();
    return text;
}

// Both refusals here point ctrl at the id. Only the duplicate shows a message of its own. The
// checks of the base class come last, once the id is usable.
int EditLineDialogC::Validate(GUI::WidgetC*& ctrl)
{
    constexpr int isMissing = 1;
    constexpr int isRefused = 2;
    const StringC lineId = GetText(LN_LineId);
    if (lineId.IsEmpty()) {
        ctrl = GetCtrl(LN_LineId);
        return isMissing;
    }
    // Passing the line's own reference lets it keep its id while other texts are edited. For a new
    // line the reference is null, so a row with this id is a duplicate.
    if (m_model.GetLinesList()->HasLine(lineId, m_line.m_refLine)) {
        GUI::ShowHostMessage(HT_AlreadyExists, {lineId});
        ctrl = GetCtrl(LN_LineId);
        return isRefused;
    }
    return StandardDialogC::Validate(ctrl);
}

bool EditLineDialogC::Store()
{
    const StringC lineId = GetText(LN_LineId);
    const bool isStored = m_model.StoreInJob([&] {
        // A new record is created inside the stored step, together with its settings, and not when
        // the dialog opens. Leaving the dialog therefore adds no line to the job.
        const auto line = m_line.m_refLine.IsNull() ? CreateLine(m_model.GetMeasJobDatabase()) : m_line.m_refLine;
        ACS::DbApplSettingsAccessorC settings;
        settings.Attach(*line);
        settings.SetLineId(lineId);
        settings.SetDescription(GetText(LN_Description));
        settings.SetOperator(GetText(LN_Operator));
    });
    if (isStored) {
        // The rows must be read again before the search, as a new or changed id isn't in the old
        // ones. Refresh() itself looks for the id selected before, so the cursor has to be moved
        // to the stored one afterwards.
        m_model.GetLinesList()->Refresh(true);
        m_model.GetLinesList()->Search(lineId);
    }
    return isStored;
}

EditLineControllerC::EditLineControllerC(ModelC* model, bool isNew)
    : m_pEditLineDialog(new EditLineDialogC(*model, isNew))
{
    VERIFY(SetModel(model));
    SetKey(F1, StringC(0, HT_Continue));
    VERIFY(AddDialog(1, m_pEditLineDialog, true));
}

void EditLineControllerC::OnF1Pressed()
{
    if (GUI::CheckInputs(*m_pEditLineDialog) && m_pEditLineDialog->Store()) {
        Close(EC_KEY_CONT);
    }
}

bool EditLineControllerC::ConfirmClose(bool leaving)
{
    return !leaving || GUI::ConfirmLeaving(*m_pEditLineDialog);
}

}  // namespace HRN
