#include "DCW_MeasureLength.h"

#include "ABL_RangeletCameraDlg.h"
#include "API_HostTexts.h"
#include "DCW_Message.h"
#include "RSC_VoicePromptManager.h"

namespace DCW {
namespace {

/// Of a meter that doesn't know it: from its rear edge, which touches the joint, to where it measures from.
constexpr double REFERENCE_OFFSET = 0.25538625;

void TellFault(unsigned number, int kind, TextT text)
{
    GUI::ShowMessageBox(kind, number, Text(text), GUI::MessageDialogC::MBR_Ok);
}

}  // namespace

MeasureLengthControllerC::MeasureLengthControllerC() : m_observer([this](int error, int) { TakeMeasurement(error); })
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
        TellFault(8530, GUI::MessageDialogC::MT_Error, M_NoMeterPicture);
        Close(EC_KEY_ESC);
        return;
    }
    m_observer.Attach(m_meter.GetSubject());
    m_meter.SwitchMeasuring(true);
}

void MeasureLengthControllerC::OnF2Pressed()
{
    if (!m_meter.Trigger()) {
        TellFault(8527, GUI::MessageDialogC::MT_Error, M_MeterSilent);
    }
}

void MeasureLengthControllerC::TakeMeasurement(int error)
{
    double values[4] = {};
    if (error != 0 || !m_meter.ReadLast(values) || !m_meter.IsValid()) {
        TellFault(8528, GUI::MessageDialogC::MT_Warning, M_LengthNotMeasured);
        return;
    }
    m_dLength = m_meter.GetDistance() + (values[1] == 0.0 ? REFERENCE_OFFSET : values[1]);
    RSC::PlaySystemSound(L"MEAS_DIST_END");
    GUI::ShowInfoText(Text(M_LengthMeasured));
    Close(EC_KEY_CONT);
}

}  // namespace DCW
