/*
 * Asks what is to become of a line that is being left or ended and hands the answer to the model.
 * The choices depend on the station: if its foresight is missing there are four buttons, otherwise
 * three. The value of each button is the LineEndChoiceT itself, so UpdateData only casts it back;
 * the choice is recorded here, not carried out.
 */
#include "HRN_LineEndRequest.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_ExitCode.h"
#include "GUI_RadioButtonCtrl.h"
#include "HRN_Model.h"
#include "HRN_Texts.h"

namespace HRN {

LineEndRequestDialogC::LineEndRequestDialogC(ModelC& model, bool isLeaving)
    : StandardDialogC(Text(TX_LineEnd)), m_model(model), m_bLeaving(isLeaving)
{
}

void LineEndRequestDialogC::OnInitDialog()
{
    const bool isForesightMissing = m_model.HasIntermediateResults();
    const StringC lineEnd = m_model.DescribeLineEnd(m_model.GetApplication());
    const StringC question = Text(isForesightMissing ? TX_ForesightMissing : TX_WhatWithLine);
    SetText(lineEnd.IsEmpty() ? question : lineEnd + L" " + question);
    m_pKeepPoints = new GUI::RadioButtonCtrlC(Text(TX_KeepPoints), ModelC::LE_KeepPoints);
    // Both texts carry the same choice, LE_MeasureForesight; only the wording follows the state of
    // the station.
    auto* last = new GUI::RadioButtonCtrlC(Text(isForesightMissing ? TX_MeasureForesight : TX_GoOn),
                                           ModelC::LE_MeasureForesight);
    AddCtrl(m_pKeepPoints, 1);
    AddCtrl(new GUI::RadioButtonCtrlC(Text(TX_DeleteLastStation), ModelC::LE_DeleteLastStation), 2);
    AddCtrl(last, 3);
    if (isForesightMissing) {
        last = new GUI::RadioButtonCtrlC(Text(TX_GoOnLater), ModelC::LE_GoOnLater);
        AddCtrl(last, 4);
    }
    // By now last is the third or the fourth button, whichever was added last, so the group spans
    // them all.
    VERIFY(Group(m_pKeepPoints, last));
    (m_bLeaving ? last : m_pKeepPoints)->SetSelected();  // a line that was ended by mistake loses its last station

    SetKey(F1, StringC(0, HT_Continue));
    for (const int key : {F2, F3, F4, F5, F6, SHIFT_F2, SHIFT_F3, SHIFT_F4, SHIFT_F5, SHIFT_F6}) {
        SetKey(key, StringC());  // or those of the survey would come through
        ShowKey(key, false);
    }
    StandardDialogC::OnInitDialog();
}

void LineEndRequestDialogC::UpdateData()
{
    const GUI::RadioButtonCtrlC* chosen = m_pKeepPoints->GetSelectedSibling();
    if (VERIFY(chosen != nullptr)) {
        m_model.SetLineEndChoice(static_cast<ModelC::LineEndChoiceT>(chosen->GetValue()));
    }
}

void LineEndRequestDialogC::OnF1Pressed()
{
    UpdateData();
    Close(EC_KEY_CONT);
}

}  // namespace HRN
