/*
 * Asks for the two lengths of the auxiliary rod and keeps them in the model. OnInitController
 * fills the fields from m_auxiliaryRod, and OnF1Pressed checks the entries, stores them if they
 * changed and closes with EC_KEY_CONT. A refused entry leaves both the model and the screen as
 * they are.
 */
#include "OCL_AuxiliaryRod.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditValueCtrl.h"
#include "GUI_ExitCode.h"
#include "GUI_Message.h"
#include "GUI_StandardDialog.h"
#include "OCL_Model.h"

namespace OCL {

void AuxiliaryRodControllerC::OnInitController()
{
    const AuxiliaryRodC& rod = static_cast<OCLModelC&>(*GetModel()).m_auxiliaryRod;
    auto* page = new GUI::StandardDialogC(StringC(APP_ID, T_OCL_AUX_ROD));
    page->SetText(StringC(APP_ID, L_OCL_AUX_ROD_INFO));
    const auto add = [page](int id, int token, double value) {
        auto* line = new GUI::ComboLineCtrlC(id, StringC(APP_ID, token), GUI::IC_Distance);
        line->GetDistanceInputCtrl()->SetRangeStd(0.0, 100.0);
        line->SetEmptyAllowed(true);
        line->SetValue(value);
        page->AddCtrl(line);
    };
    add(CT_Length, P_OCL_AUX_ROD_LENGTH, rod.m_dLength);
    add(CT_ToPoint1, P_OCL_DIST_FROM_POINT_TO_R1, rod.m_dToPoint1);
    page->Group(CT_Length, CT_ToPoint1);
    VERIFY(AddDialog(1, page, true));
    SetKey(F1, StringC(0, HT_Continue));
    SetKey(SHIFT_F1, StringC());
    ControllerC::OnInitController();
}

double AuxiliaryRodControllerC::GetLength(int ctrlId) const
{
    const GUI::ComboLineCtrlC* line = GetComboLine(ctrlId);
    // An empty field counts as 0.0, which OnF1Pressed refuses just like a typed zero.
    return line->IsEmpty() ? 0.0 : line->GetDistanceInputCtrl()->GetValueStd();
}

void AuxiliaryRodControllerC::Refuse(unsigned number, int token) const
{
    GUI::Tell(number, StringC(APP_ID, token), GUI::MessageDialogC::MT_Error);
    GetCtrl(CT_Length)->SetFocus();
}

void AuxiliaryRodControllerC::OnF1Pressed()
{
    const double length = GetLength(CT_Length);
    const double toPoint1 = GetLength(CT_ToPoint1);
    // Written as a negated comparison so that a NaN is refused too.
    if (!(length > 0.0) || !(toPoint1 > 0.0)) {
        Refuse(5305, M_OCL_ERROR_5305);
        return;
    }
    // The model uses length minus toPoint1 as the distance between the two measured tips. With 2.0
    // and 0.5 they are 1.5 apart; with 2.0 and 2.0 the distance would be zero and give no
    // direction.
    if (length <= toPoint1) {  // as long as that, both places of the rod would be one
        Refuse(5311, M_OCL_AUX_ROD_LENGTH_FAILED);
        return;
    }
    AuxiliaryRodC& rod = static_cast<OCLModelC&>(*GetModel()).m_auxiliaryRod;
    // Unchanged values are not written to the archive again. The model gets the new ones before
    // Store, which saves what the object holds.
    if (length != rod.m_dLength || toPoint1 != rod.m_dToPoint1) {
        rod.m_dLength = length;
        rod.m_dToPoint1 = toPoint1;
        VERIFY(rod.Store());
    }
    Close(EC_KEY_CONT);
}

}  // namespace OCL
