/*
 * Shows the id of the nearest point in a disabled field and proposes its first characters as the
 * track, which the user may change. F1 closes the controller only when the track field holds text,
 * so EC_KEY_CONT comes with a track that isn't empty.
 */
#include "QKP_NearestTrack.h"

#include "API_HostTexts.h"
#include "GUI_CheckInputs.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditStringCtrl.h"
#include "GUI_ExitCode.h"
#include "GUI_StandardDialog.h"
#include "QKP_Model.h"
#include "QKP_Texts.h"

namespace QKP {

NearestTrackControllerC::NearestTrackControllerC(const QuakepinModelC* model, const StringC& present)
{
    constexpr int nearestTrackDialog = 0, longestTrack = 8;
    SetApplicationId(APP_ID);
    SetTitle(Text(T_QKP_NEAREST_TRACK));
    SetKey(F1, StringC(0, HT_Continue));

    auto* const dialog = new GUI::StandardDialogC;
    dialog->SetText(Text(L_QKP_NEAREST_TRACK));
    auto* const point = new GUI::ComboLineCtrlC(-1, Text(P_QKP_NEAREST_POINT), GUI::IC_String);
    point->SetText(model->m_strNearestPoint);
    point->SetCtrlState(GUI::CS_Disabled);
    dialog->AddCtrl(point);
    m_pTrack = new GUI::ComboLineCtrlC(-1, Text(P_QKP_TRACK), GUI::IC_String);
    m_pTrack->GetStringInputCtrl()->SetCharsCountMax(longestTrack);
    const int length = present.GetLength();
    // The proposal is as long as the present track where that is shorter than the id: with "120"
    // set and "1234-7" nearest it is "123". With nothing set, it is up to eight characters.
    const bool isShorter = length > 0 && length < model->m_strNearestPoint.GetLength();
    m_pTrack->SetText(isShorter ? model->m_strNearestPoint.Left(length) : model->m_strNearestPoint.Left(longestTrack));
    dialog->AddCtrl(m_pTrack);
    AddDialog(nearestTrackDialog, dialog, true);
}

StringC NearestTrackControllerC::GetTrack() const
{
    return m_pTrack->GetStringInputCtrl()->GetString();
}

void NearestTrackControllerC::OnF1Pressed()
{
    if (GetTrack().IsEmpty()) {
        GUI::TellMissing(*m_pTrack);
        return;
    }
    Close(EC_KEY_CONT);
}

}  // namespace QKP
