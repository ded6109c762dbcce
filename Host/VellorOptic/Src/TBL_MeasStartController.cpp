#include "TBL_MeasStartController.h"

#include "ABL_AppSystemInfo.h"
#include "API_HostTexts.h"
#include "GUI_ExitCode.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "TBL_Instrument.h"
#include "TBL_Measurement.h"
#include "TBL_StationSetup.h"
#include "TPI_Sensor.h"

#include <algorithm>

namespace TBL {
namespace {

bool Confirm(int number, const StringC& text)
{
    constexpr int patience = 60;
    return GUI::ShowMessageBox(GUI::MessageDialogC::MT_Question, number, text, 0, patience) ==
           GUI::MessageDialogC::MBR_Yes;
}

}  // namespace

bool ConfirmStation()
{
    TPI::InstrumentSetupC setup = TPI::Sensor()->GetSetup();
    if (setup.GetSetupStatus() == SDI::OPTSetupDataC::ISS_NullState) {
        return Confirm(HT_ConfirmNoStation, StringC(0, HT_ConfirmNoStation));
    }
    const StringC job = ABL::AppSystemInfoC::Instance()->GetJobName(ABL::AppSystemInfoC::JM_MeasJob);
    std::vector<StringC> jobs = setup.GetJobs();
    if (jobs.empty() || std::ranges::find(jobs, job) != jobs.end()) {
        return true;
    }
    // One station may serve two jobs, but mostly it was forgotten, and the points would lie kilometres away.
    const StringC text = GUI::FormatText(0, HT_ConfirmOtherStation, setup.GetStationId(), jobs.front());
    if (!Confirm(HT_ConfirmOtherStation, text)) {
        return false;
    }
    jobs.push_back(job);
    setup.SetJobs(jobs);
    setup.GiveBack();
    return true;
}

void MeasStartControllerC::OnControllerActivated()
{
    int exitCode = EC_KEY_CONT;
    if (!IsAvailable()) {
        CheckInstrument(true);  // which says so
    } else if ((m_uFlags & MSF_SetupReminder) != 0 && !ConfirmStation()) {
        exitCode = EC_KEY_ESC;
    }
    Close(exitCode);
}

}  // namespace TBL
