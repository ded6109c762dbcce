/*
 * Measures a length with a meter while its camera picture is on the screen. F2 triggers the meter,
 * and the result comes back through the observer, which calls OnNewData. A good reading is kept in
 * m_dLength and closes the screen with EC_KEY_CONT; a failed one leaves it open for another try.
 */
#include "DCW_MeasureLength.h"

#include "ABL_RangeletCameraDlg.h"
#include "API_HostTexts.h"
#include "DCW_Message.h"
#include "RSC_VoicePromptManager.h"

namespace DCW {
namespace {

/// Of a meter that doesn't know it: from its rear edge, which touches the joint, to where it measures from.
constexpr double REFERENCE_OFFSET = 0.25538625;

}  // namespace

MeasureLengthControllerC::MeasureLengthControllerC() : m_observer([this](int error, int) { OnNewData(error); })
{
    SetKey(F2, StringC(0, HT_Distance));
}

void MeasureLengthControllerC::OnInitController()
{
    constexpr int helpId = 215;
    m_meter.Prepare();
    auto* dialog = new ABL::RangeletCameraDlgC;
    dialog->SetTitle(Text(TX_MeasureLengthTitle));
    dialog->SetHelpId(helpId, APP_ID);
    const bool canShow = dialog->CanShow();
    AddDialog(DLG_Camera, dialog, true);
    if (!canShow) {
        GUI::Tell(8530, Text(M_NoMeterPicture), GUI::MessageDialogC::MT_Error);
        Close(EC_KEY_ESC);
        return;
    }
    m_observer.Attach(m_meter.GetSubject());
    m_meter.SwitchMeasuring(true);
}

void MeasureLengthControllerC::OnF2Pressed()
{
    if (!m_meter.Trigger()) {
        GUI::Tell(8527, Text(M_MeterSilent), GUI::MessageDialogC::MT_Error);
    }
}

void MeasureLengthControllerC::OnNewData(int error)
{
    double values[4] = {};
    if (error != 0 || !m_meter.ReadLast(values) || !m_meter.IsValid()) {
        Tell(8528, M_LengthNotMeasured);
        return;
    }
    // A second value of exactly 0.0 counts as an offset the meter doesn't know, so
    // REFERENCE_OFFSET takes its place: a distance of 11.5 gives 11.75538625.
    m_dLength = m_meter.GetDistance() + (values[1] == 0.0 ? REFERENCE_OFFSET : values[1]);
    RSC::PlaySystemSound(L"MEAS_DIST_END");
    GUI::ShowInfoText(Text(M_LengthMeasured));
    Close(EC_KEY_CONT);
}

}  // namespace DCW
